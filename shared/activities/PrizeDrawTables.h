#pragma once

#include <algorithm>
#include <vector>

#include "Metadatas/Table.h"
#include "shared/activities/ActivityTypes.h"
#include "shared/activities/ActivityUtil.h"
#include "shared/items/ItemIds.h"

// The prizes and costs of the prize wheels, except for the wishing wheels (WishTables.h).

enum class ActPrizeDrawType {
    kOnce = 1,
    kFiveTimes,
    kTenTimes
};
constexpr int drawsOf(ActPrizeDrawType type) {
    return type == ActPrizeDrawType::kOnce ? 1 : type == ActPrizeDrawType::kFiveTimes ? 5 : 10;
}

// A prize. The rows of an activity are in the order of the wheel's places.
struct PrizeDrawRow {
    int id = 0, activity_id = 0;
    int level_min = 0, level_max = 0;  // the lord's level when he got the activity; 0: any
    int item_id = 0, num = 0;
    int times = 0;  // the number of the draw that surely wins this prize; 0: none
    FIELDS(id, activity_id, level_min, level_max, item_id, num, times);

    bool isSuitable(int activityId, int startLevel) const {
        return (activity_id == 0 || activity_id == activityId) &&
               ActivityUtil::isForLevel(startLevel, level_min, level_max);
    }
};
struct YuanxiaoDrawConfig : PrizeDrawRow, Table<YuanxiaoDrawConfig> {};
struct YuanBaoDrawConfig : PrizeDrawRow, Table<YuanBaoDrawConfig> {};

// The costs and limits of an activity's draws.
struct DrawInfoConfig {
    static constexpr const char* kLayout = "MenuScene/NodeUI/ActivityFestivalLabourTask";

    int activityId = 0;
    int keyItemId = 0;  // the item that a draw costs: a key or diamonds
    // true: draws cost diamonds and their number per day is limited; false: draws cost keys from the bag.
    bool useResource = false;
    int keyItemNumLimit = 0;         // limit per day, for draws or for gained keys
    int price = 1, priceOfMany = 1;  // price of each draw; priceOfMany is for several draws at once
    int freeTimes = 0;               // free single draws per day
    bool asksFirst = false;
    // For each sourceCostNum of the item sourceItemId that the player spends on a day, he gains sourceGainNum keys.
    int sourceItemId = 0, sourceCostNum = 0, sourceGainNum = 0;
    const char* csbFileName = kLayout;
    const char* tipsWord = "activity_prizedraw_help_tips";

    static const std::vector<DrawInfoConfig>& rows() {
        using namespace NewActivityType;
        static const std::vector<DrawInfoConfig> all{
            forKeys(kYuanxiaoDraw, 228, {ItemId::kDiamond, 200}, "MenuScene/NodeUI/ActivityFestivalLanternTask"),
            forKeys(kLuckyDraw, 240, {ItemId::kGold, 50000}),
            forKeys(kFabaoDraw, 261, {ItemId::kDiamond, 200}, "MenuScene/NodeUI/ActivityTreasure"),
            forDiamonds(kNormalDraw, false),
            forDiamonds(kCelebration, true, "MenuScene/NodeUI/SevenDayCelebrationNode5"),
            {.activityId = kActiveTable,
             .keyItemId = ItemId::kTurntableTicket,
             .keyItemNumLimit = 100,
             .asksFirst = true,
             .csbFileName = "MenuScene/NodeUI/ActivityLivelyTurnTable",
             .tipsWord = "activity_ticketdraw_help_tips"},
        };
        return all;
    }
    static const DrawInfoConfig* find(int activityId) {
        const auto& all = rows();
        const auto row = std::ranges::find(all, activityId, &DrawInfoConfig::activityId);
        return row == all.end() ? nullptr : &*row;
    }

    int getPrice(ActPrizeDrawType type) const { return type == ActPrizeDrawType::kOnce ? price : priceOfMany; }
    std::vector<PrizeDrawRow> getPrizes(int startLevel) const {
        std::vector<PrizeDrawRow> prizes;
        const auto add = [&](const auto& table) {
            for (const PrizeDrawRow& row : table) {
                if (row.isSuitable(activityId, startLevel)) prizes.push_back(row);
            }
        };
        if (useResource)
            add(YuanBaoDrawConfig::rows());
        else
            add(YuanxiaoDrawConfig::rows());
        return prizes;
    }

private:
    static DrawInfoConfig forKeys(int activityId, int keyItemId, std::pair<int, int> source,
                                  const char* layout = kLayout) {
        return {.activityId = activityId,
                .keyItemId = keyItemId,
                .keyItemNumLimit = 162,
                .sourceItemId = source.first,
                .sourceCostNum = source.second,
                .sourceGainNum = 1,
                .csbFileName = layout};
    }
    static DrawInfoConfig forDiamonds(int activityId, bool asksFirst, const char* layout = kLayout) {
        return {.activityId = activityId,
                .keyItemId = ItemId::kDiamond,
                .useResource = true,
                .keyItemNumLimit = 100,
                .price = 2000,
                .priceOfMany = 1900,
                .freeTimes = 1,
                .asksFirst = asksFirst,
                .csbFileName = layout,
                .tipsWord = "activity_normalprizedraw_help_tips"};
    }
};
