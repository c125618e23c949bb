/*
 * Decides from the player's progress which features are open, and keeps track of the rewards for
 * opening them. The rows of FunctionNoticeConfig give the conditions, and the current values come
 * from the player, building and match singletons at each question, so no open state is stored
 * here. A reward goes from request to reply, and the reply updates the player's list before
 * anybody is told. Upgrade checks register themselves by feature id and are asked only for open
 * features.
 */
#include "Unlocks/FunctionNoticeManager.h"

#include <algorithm>
#include <map>

#include "Buildings/TerrBuildManager.h"
#include "Match/MatchManager.h"
#include "Match/MatchTier.h"
#include "Metadatas/Table.h"
#include "Net/Socket.h"
#include "Player/GamePlayer.h"
#include "Scene.h"
#include "Serialize.h"
#include "Util/FindIn.h"
#include "platform/Sprite.h"
#include "platform/Theme.h"
#include "proto/Player.pb.h"

REGISTER_TABLE(FunctionNoticeConfig);

using Condition = FunctionNoticeConfig::Condition;

namespace {
int reached(Condition condition) {
    switch (condition) {
        case Condition::kLordLevel: return GamePlayer::instance().getLevel();
        case Condition::kMainHall: return TerrBuildManager::instance().getBuildLevel();
        case Condition::kMatchTier: return MatchManager::instance().getRankLv();
        case Condition::kServerDay: return GamePlayer::instance().getOpenServerDays();
        case Condition::kRoleDay: return GamePlayer::instance().getRoleCreateDays();
    }
    // A condition outside the enum counts as 0, so such a row opens only through its tier or with
    // an open_level of 0 or less.
    return 0;
}

// Either way is enough. With open_level 20 for the lord and open_tier 3, a lord of level 12 in
// tier 3 has the feature. An open_tier of 0 means that there is no second way.
bool isOpen(const FunctionNoticeConfig& row) {
    return reached(row.open_condition) >= row.open_level ||
           (row.open_tier > 0 && reached(Condition::kMatchTier) >= row.open_tier);
}
}  // namespace

void showFunctionIcon(Sprite& icon, const FunctionNoticeConfig& row) {
    icon.setImage(row.icon, Theme::entryButton(Theme::Tile::Feature, row.character, icon.getContentSize().width / 2));
}

static std::map<int, FeatureUpgrade::Check>& steps() {
    // Created at the first call, because FeatureUpgrade objects in other source files can register
    // before the statics of this file exist.
    static std::map<int, FeatureUpgrade::Check> all;
    return all;
}

FeatureUpgrade::FeatureUpgrade(FunctionOpenId id, Check check) { steps()[static_cast<int>(id)] = check; }

bool FeatureUpgrade::isAvailable(int id) {
    const Check check = findIn(steps(), id);
    // The order matters: an id without a check stops first, and the check itself doesn't run while
    // the feature is closed.
    return check && FunctionNoticeManager::instance().checkOpen(id) && check();
}

const FunctionNoticeConfig* FeatureUpgrade::largest() {
    const FunctionNoticeConfig* found = nullptr;
    for (const FunctionNoticeConfig& row : FunctionNoticeConfig::rows()) {
        // Comparing the order first avoids running checks for rows that can't win. If two rows
        // have the same order, the earlier one stays.
        if ((!found || row.order < found->order) && isAvailable(row.id)) found = &row;
    }
    return found;
}

FunctionNoticeManager::FunctionNoticeManager() { listenReply(&FunctionNoticeManager::onGetRewardReply); }

bool FunctionNoticeManager::checkOpen(int id) const {
    const auto row = FunctionNoticeConfig::find(id);
    return !row || isOpen(*row);
}

std::string FunctionNoticeManager::getOpenTips(int id) const {
    const auto row = FunctionNoticeConfig::find(id);
    if (!row) return {};
    switch (row->open_condition) {
        case Condition::kLordLevel: return Serialize::format("Function_lordLevel", row->open_level);
        case Condition::kMainHall: return Serialize::format("Function_mainHall", row->open_level);
        case Condition::kServerDay: return Serialize::format("Function_serverDay", row->open_level);
        case Condition::kRoleDay:
            return Serialize::format("Function_roleDay", row->open_level, MatchTier::nameOf(row->open_tier));
        // For this condition open_level is a tier, so the text after the switch shows its name
        // instead of a number.
        case Condition::kMatchTier: break;
    }
    return Serialize::format("Function_matchTier", MatchTier::nameOf(row->open_level));
}

int FunctionNoticeManager::getOpenLevel(int id) const {
    const auto row = FunctionNoticeConfig::find(id);
    return row ? row->open_level : 0;
}

const FunctionNoticeConfig* FunctionNoticeManager::getFunctionNoticeForHomeUI() const {
    const FunctionNoticeConfig* next = nullptr;
    for (const FunctionNoticeConfig& row : FunctionNoticeConfig::rows()) {
        // Rows that are already open through their tier are skipped too. At lord level 12, with
        // rows for 10, 15 and 20 and no tiers, the result is the row for 15.
        if (row.is_notice != 1 || row.open_condition != Condition::kLordLevel || isOpen(row)) continue;
        if (!next || row.open_level < next->open_level) next = &row;
    }
    return next;
}

bool FunctionNoticeManager::isRewarded(int id) const {
    return std::ranges::count(GamePlayer::instance().getSystemOpenReward(), id) > 0;
}

bool FunctionNoticeManager::canGetReward(const FunctionNoticeConfig& row) const {
    return !row.reward.empty() && isOpen(row) && !isRewarded(row.id);
}

void FunctionNoticeManager::onGetRewardRequest(int id) {
    Socket::instance().sendAndLock<msg::msgc10216>([&](auto& request) { request.set_id(id); });
}

void FunctionNoticeManager::onGetRewardReply(const msg::msgs10216& reply) {
    // Must come before the notifications, so that observers who call canGetReward see the reward
    // as taken.
    GamePlayer::instance().getSystemOpenReward().push_back(reply.id());
    if (const auto row = FunctionNoticeConfig::find(reply.id())) g_scene->showReward(rewardsOf(row->reward));
    notifyObservers(&FunctionNoticeObserver::onGetFunctionReward, reply.id());
    EventDispatcher::instance().dispatcher(function_reward_changed);
}
