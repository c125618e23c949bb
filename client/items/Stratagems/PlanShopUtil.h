#pragma once

#include <cstdint>
#include <optional>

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
inline constexpr int kPlanTypes = 11;

// What a city of the open world can be under.
enum class JiCeState {
    kQMBG = 1,
    kKCJ,
    kDRGH,
    kHide,
    kAppear,
    kHDSY
};

struct PlanShopConfig : Table<PlanShopConfig> {
    int id = 0;  // a JiCeType
    int itemId = 0;
    int gold = 0;   // diamonds for one that is used without being held
    int value = 0;  // copper or food that one of these two brings
    int time = 0;   // seconds that a study takes
    int unlock_nobilitytitle = 0;
    FIELDS(id, named("item_id", itemId), gold, value, time, unlock_nobilitytitle);
};

namespace PlanShopUtil {
// Offers to use a stratagem, or to buy it for that; on a city or an army of the open world, if it takes one.
Dialog* usePlan(JiCeType plan, int num = 1, int64_t argId = 0);
// Offers as many as bring what lacks of food or copper; false when there is enough. `lacks`: where it is known.
bool needUsePlan(JiCeType plan, int64_t needNum, std::optional<int64_t> lacks = {});
int getPlanIdByItemId(int itemId);  // 0: no stratagem
bool isPlanCanUsed(int itemId);     // from the bag: only food and copper
int64_t getPlanNumInDepot(JiCeType plan);
}  // namespace PlanShopUtil
