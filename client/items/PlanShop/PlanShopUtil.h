#pragma once

#include "Metadatas/TableRows.h"

class Dialog;

// The stratagems.
enum class JiCeType {
    kCaiYuanGunGun = 1,  // copper
    kWuGuFengDeng,       // food
    kZhaoBinMaima,
    kXingJunJiaSu,
    kNengGongQiaoJiang,
    kLuBanZaiShi,
    kQianDuLing,
    kQiMenBaGua,
    kDongRuoGuanHuo,
    kKongChengJi,
    kHanDiShouYu
};

struct PlanShopConfig : Table<PlanShopConfig> {
    int id = 0;  // a JiCeType
    int itemId = 0;
    int gold = 0;   // diamonds for one that is used without being held
    int value = 0;  // copper or food that one of these two brings
    static constexpr const char* kName = "PlanShopConfig";
    static void bind(Columns<PlanShopConfig>& c) {
        c("id", &PlanShopConfig::id)("item_id", &PlanShopConfig::itemId)("gold", &PlanShopConfig::gold)(
            "value", &PlanShopConfig::value);
    }
};

namespace PlanShopUtil {
// Offers to use a stratagem, or to buy it for that.
Dialog* usePlan(JiCeType plan, int num = 1);
int getPlanIdByItemId(int itemId);  // 0: no stratagem
bool isPlanCanUsed(int itemId);     // from the bag: only food and copper
}  // namespace PlanShopUtil
