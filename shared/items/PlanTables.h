#pragma once

#include "Metadatas/TableRows.h"

// The stratagems (计策).
enum class JiCeType {
    kCaiYuanGunGun = 1,  // 财源滚滚: brings silver
    kWuGuFengDeng,       // 五谷丰登: brings food
    kZhaoBinMaima,       // 招兵买马: adds soldiers to a city of the player
    kXingJunJiaSu,       // 行军加速: makes a march faster
    kNengGongQiaoJiang,  // 能工巧匠: makes construction in a city faster
    kLuBanZaiShi,        // 鲁班在世: finishes construction in a city at once
    kQianDuLing,         // 迁都令: moves the capital to another city of the player
    kQiMenBaGua,         // 奇门八卦: a maze weakens the defenders of a city that isn't the player's own
    kDongRuoGuanHuo,     // 洞若观火: shows whether a city is the capital of its owner
    kKongChengJi,        // 空城计: enemies can't march to a city for ten minutes
    kHanDiShouYu         // 汉帝手谕: protects a city
};
inline constexpr int kPlanTypes = 11;

// Effects of stratagems on a city of the world map.
enum class JiCeState {
    kQMBG = 1,  // 奇门八卦
    kKCJ,       // 空城计
    kDRGH,      // 洞若观火
    kHide,
    kAppear,
    kHDSY  // 汉帝手谕
};

struct PlanShopConfig : Table<PlanShopConfig> {
    int id = 0;  // a JiCeType
    int itemId = 0;
    int gold = 0;   // price in diamonds to use the stratagem without having one
    int value = 0;  // silver or food that the stratagem brings, or 0
    int time = 0;   // seconds that a study adds to the cooldown
    int unlock_nobilitytitle = 0;
    FIELDS(id, named("item_id", itemId), gold, value, time, unlock_nobilitytitle);
};
