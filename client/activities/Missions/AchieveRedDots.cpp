/*
 * Declares when the red dots of the mission dialog's tabs and of its home screen button light up.
 * Each dot names a node, the events that concern it and a check that reads the current state from
 * the managers, so nothing is stored here. The button's dot combines the checks and events of all
 * four tabs; an event or check added to a tab has to be added there as well.
 */
#include <algorithm>

#include "Match/MatchManager.h"
#include "Metadatas/ArgConfig.h"
#include "Missions/AchieveManager.h"
#include "Missions/VitalityManager.h"
#include "Player/GamePlayer.h"
#include "Quests/DailyAchieveManager.h"
#include "RedDot/RedDotManager.h"

// The red dots of the mission dialog (任务) and of its button on the home screen.

namespace {

bool hasQuest() {
    return std::ranges::count(DailyAchieveManager::instance().getAllAchieves(), DailyAchieveState::kFinish,
                              &DailyAchieve::state) > 0;
}

// True for a finished weekly mission, or for a weekly or daily box whose points are reached and
// that hasn't been taken. A box of 100 points counts from exactly 100 on.
bool hasVitality() {
    const VitalityManager& vitality = VitalityManager::instance();
    return vitality.hasAchieveFinish(AchieveType::kWeekly) ||
           std::ranges::any_of(WeekMissionBoxConfig::rows(),
                               [&](const auto& box) {
                                   return vitality.getVitalityInWeek() >= box.points && !vitality.isBoxReward(box.id);
                               }) ||
           std::ranges::any_of(DayMissionBoxConfig::rows(), [&](const auto& box) {
               return vitality.getVitalityInDay() >= box.points && !vitality.isDailyBoxReward(box.id);
           });
}

// A box that needs attention is enough by itself. A finished mission counts only with a free slot
// and the required level, since its reward is another box.
bool hasRecord() {
    return MatchManager::instance().hasBoxRed() ||
           (MatchManager::instance().hasBoxSlot() &&  // there is a free slot for the box that the mission gives
            GamePlayer::instance().getLevel() >= ArgConfig::getNumber("achievements_box_open_level") &&
            AchieveManager::instance().hasAchieveFinish(AchieveType::kZhengJi));
}

bool hasCrusade() { return DailyAchieveManager::instance().achieveHasReward(); }

// Has to stand above weeklyDot, which reads it while being constructed: globals of one source file
// are initialized from top to bottom.
const std::vector<EventKey> kVitalityEvents{weekly_achieve_refresh, weekly_achieve_changed, weekly_box_reward};

const RedDot dailyDot({.node = "AchieveMainPanel.daily", .events = {daily_achieve_refresh}, .check = hasQuest});
const RedDot weeklyDot({.node = "AchieveMainPanel.weekly", .events = kVitalityEvents, .check = hasVitality});
// gongxun_achieve_changed is needed because AchieveManager sends it when a political record reward
// is claimed.
const RedDot recordDot({.node = "AchieveMainPanel.box",
                        .events = {match_boxes_changed, zhengji_achieve_refresh, gongxun_achieve_changed},
                        .check = hasRecord});
const RedDot crusadeDot({.node = "AchieveMainPanel.crusade", .events = {crusade_info_refresh}, .check = hasCrusade});
const RedDot doorDot({.node = "sceneUI.panel_btns.task",
                      .events = {daily_achieve_refresh, weekly_achieve_refresh, weekly_achieve_changed,
                                 weekly_box_reward, crusade_info_refresh, match_boxes_changed, zhengji_achieve_refresh,
                                 gongxun_achieve_changed},
                      .check = [] { return hasQuest() || hasVitality() || hasRecord() || hasCrusade(); }});

}  // namespace
