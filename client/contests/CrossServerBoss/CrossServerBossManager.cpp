/*
 * Keeps the state of the cross-server boss, works out when he can be fought, and exchanges
 * messages with the server. Replies to msgc12415 replace m_info, from which the ranking, the
 * player's damage and the used heroes are read, and then the observers are told. A fight reply
 * starts the playback and requests that data again.
 */
#include "CrossServerBoss/CrossServerBossManager.h"

#include <algorithm>

#include "CrossServerBoss/CrossServerBossPanel.h"
#include "Fight/StageVictoryPanel.h"
#include "Hero/Fighters.h"
#include "LineUp/LineUp.h"
#include "Net/Socket.h"
#include "Player/GamePlayer.h"
#include "Rewards/SumRewards.h"
#include "Serialize.h"
#include "Util/DayWindow.h"

CrossServerBossManager::CrossServerBossManager()
    : m_fight([this](const StageFight::Result& result) {
          // A player can fight the boss only once per evening, so his damage of the evening is the damage of this
          // fight.
          g_scene->openDialog<StageVictoryPanel>({.dropInfo = result.items,
                                                  .callback = [] { Scene::addDelayDialog<CrossServerBossPanel>(); },
                                                  .damage = getSelfDamage()});
      }) {
    listen(&CrossServerBossManager::onGetBossInfoReply);
    listenReply(&CrossServerBossManager::onFightBossReply);
}

// Only the first row of the table is used, so the table must not be empty.
const CrossServerBossConfig& CrossServerBossManager::getBossConfig() { return CrossServerBossConfig::rows().front(); }

// The closing second itself still counts as open, with 0 seconds left. Before today's opening, the
// loop finds today's window at once. On other days it moves on by whole days until the config has
// a window, so the config must name at least one day.
CrossServerBossManager::Time CrossServerBossManager::getTime() {
    const auto& row = getBossConfig();
    const int64_t now = serverTime();
    const auto today = DayWindow::today(row.week, row.open_time, row.close_time, now);
    if (today && now > today->to) return {0, CrossServerBossState::kEnd};
    if (today && now >= today->from) return {today->to - now, CrossServerBossState::kOpen};
    for (int64_t day = now;; day += kDaySeconds) {
        if (const auto next = DayWindow::today(row.week, row.open_time, row.close_time, day))
            return {next->from - now, CrossServerBossState::kNotOpen};
    }
}

bool CrossServerBossManager::isShow() {
    const auto& row = getBossConfig();
    return DayWindow::today(row.week, row.open_time, row.close_time, serverTime()).has_value();
}

int CrossServerBossManager::getSelfRank() const {
    const auto own =
        std::ranges::find(getHurtList(), GamePlayer::instance().getPlayerID(), &msg::msgcsbossdamageinfo::role_id);
    // The list is sorted, so the position gives the place: index 2 is rank 3.
    return own == getHurtList().end() ? 0 : static_cast<int>(own - getHurtList().begin()) + 1;
}

std::vector<Hero*> CrossServerBossManager::getCanEmbattleHeroList() const {
    return getFighters([this](const Hero& hero) {
        // Leaves out heroes below the required star and those in the card_list of the last info
        // reply. Until the first reply that list is empty and excludes nobody.
        return hero.getTotalPhase() >= getBossConfig().star &&
               std::ranges::count(m_info.card_list(), hero.getUid()) == 0;
    });
}

void CrossServerBossManager::reqSaveTroopData(TroopList teams) {
    std::erase_if(teams, [](const auto& team) { return team.empty(); });
    m_teams = std::move(teams);
}

// Empty teams are allowed only after the last filled one. Sizes 6, 0, 6 give the gap text, while
// 6, 0, 4 give the text for a short team 3, since the size is checked first.
std::string CrossServerBossManager::getRefusal(const TroopList& teams) {
    for (size_t i = 0; i < teams.size(); ++i) {
        if (teams[i].empty()) continue;
        if (teams[i].size() < kLineUpSize) return Serialize::format("CrossBoss_short", i + 1);
        if (i > 0 && teams[i - 1].empty()) return Serialize::text("CrossBoss_gap");
    }
    return teams.empty() || teams.front().empty() ? Serialize::text("CrossBoss_noTeam") : "";
}

void CrossServerBossManager::onGetBossInfoRequest() {
    Socket::instance().send<msg::msgc12415>([](auto& request) { request.set_id(getBossConfig().id); });
}

void CrossServerBossManager::onFightBossRequest(const TroopList& teams, const std::vector<bool>& isRaised) {
    Socket::instance().sendAndLock<msg::msgc12416>([&](auto& request) {
        request.set_id(getBossConfig().id);
        // The heroes of all teams go into one flat list without separators. With two teams,
        // entries 7 to 12 are the second, which works only if each team is full. The morale flags
        // follow the same team order.
        for (const auto& team : teams) request.mutable_card_list()->Add(team.begin(), team.end());
        request.mutable_user_gold()->Add(isRaised.begin(), isRaised.end());
    });
}

void CrossServerBossManager::onGetBossInfoReply(const msg::msgs12415& reply) {
    m_info = reply;
    notifyObservers(&CrossServerBossObserver::onGetBossInfo);
}

// The result always counts as a victory, because the player gets a reward for each team.
void CrossServerBossManager::onFightBossReply(const msg::msgs12416& reply) {
    m_fight.in("chapter-4")
        .start(reply, {.isWin = true, .items = sumRewards(rewardsOf(reply.item_list()))}, PlayMode::kCrossServBoss,
               getBossConfig().bgId);
    // Brings getSelfDamage() and getChangeTime() up to date after the fight. The victory dialog
    // reads the damage from there.
    onGetBossInfoRequest();
}
