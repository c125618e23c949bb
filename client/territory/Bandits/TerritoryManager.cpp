/*
 * Holds the bandits and chiefs of the territory and runs the fights against ordinary bandits. The
 * server's list updates both maps, and the observers learn whether a new group has come. A fight
 * goes from onFightRobbersRequest to its reply, which stores the outcome in m_fought and starts
 * the replay; showResult then takes the outcome out and opens the dialog for victory or defeat.
 * Fights against chiefs belong to WarfareManager, which reports their end through
 * onExitAnimalTeam.
 */
#include "Bandits/TerritoryManager.h"

#include "Bandits/TerrRobberPanel.h"
#include "Campaign/GameStageManager.h"
#include "Fight/StageFailedPanel.h"
#include "Fight/StageVictoryPanel.h"
#include "Home/MenuScene.h"
#include "Net/Socket.h"
#include "Player/InitData.h"
#include "Util/FindIn.h"
#include "Util/Number.h"
#include "proto/Building.pb.h"
#include "shared/campaigns/StageTables.h"

// When the replay calls back, it leads to showResult, the same method that a late reply and the
// bandits' dialog use.
TerritoryManager::TerritoryManager() : m_replay([this](const auto&) { showResult(); }) {
    listen(&TerritoryManager::onGetRobbersReply);
    listenReply(&TerritoryManager::onFightRobbersReply);
    listen(init_data_finish, [] { Socket::instance().send(msg::msgc11515()); });
    WarfareManager::instance().addObserver(*this);
}

const TerrRobber* TerritoryManager::getRobberBy(int posId, bool isBoss) const {
    return findIn(isBoss ? m_bossRobbers : m_robbers, posId);
}

int TerritoryManager::getBossLeftRewardTimes() const {
    constexpr int kTimes = 5;
    // With 2 rewards used, 3 are left. The result stays at 0 if the server reports more than 5.
    return std::max(0, kTimes - m_usedRewardTimes);
}

template <class Records>
static bool takeOver(const Records& records, TerritoryManager::Robbers& robbers, bool isBoss) {
    bool hasNew = false;
    // The list is complete: a place that it doesn't name has no bandits any more. Erasing destroys
    // the TerrRobber, so callers should keep the number of the place and not the pointer from
    // getRobberBy.
    std::erase_if(robbers, [&](const auto& robber) {
        return std::ranges::none_of(records, [&](const auto& record) { return record.pos_id() == robber.first; });
    });
    for (const msg::msgzeikou& record : records) {
        auto& robber = robbers[record.pos_id()];
        // For a new place, operator[] has just inserted a null pointer, which tells it from a
        // known one.
        if (robber) {
            // Unlike ||, the |= always calls updateInfo, so later groups are updated even after a
            // new one was found.
            hasNew |= robber->updateInfo(record);
        } else {
            robber = std::make_unique<TerrRobber>(record, isBoss);
            hasNew = true;
        }
    }
    return hasNew;
}

void TerritoryManager::onGetRobbersReply(const msg::msgs11515& reply) {
    m_foughtBosses.clear();
    const bool hasNewRobbers = takeOver(reply.zeikou(), m_robbers, false);
    // Both lists are taken over before the results are combined. Calling takeOver inside the ||
    // would skip the chiefs whenever there are new bandits.
    const bool hasNewBosses = takeOver(reply.boss_list(), m_bossRobbers, true);
    m_usedRewardTimes = Number::toCount(reply.reward_times());
    notifyObservers(&TerritoryObserver::onGetRobbersInfo, hasNewRobbers || hasNewBosses);
}

// ---------------------------------------------------------------- fights

LineUp TerritoryManager::getEmbattleHero() const {
    // Until a fight reply has brought a line-up, the one from the campaign is proposed.
    return m_lineUp.empty() ? GameStageManager::instance().getEmbattleHero() : lineUpOf(m_lineUp);
}

void TerritoryManager::onFightRobbersRequest(const LineUp& lineUp, int posId) {
    Socket::instance().sendAndLock<msg::msgc11516>([&](auto& request) {
        *request.mutable_card_list() = cardsOf(lineUp);
        request.set_pos_id(posId);
    });
}

void TerritoryManager::onFightRobbersReply(const msg::msgs11516& reply) {
    m_lineUp = reply.card_list();
    const bool isWin = reply.report().state() == static_cast<int>(BattleResult::kAttackerVictory);
    // Must be stored before the replay starts or the result is shown, because showResult and
    // isWonFight read it.
    m_fought = {reply.pos_id(), {.isWin = isWin, .items = rewardsOf(reply.item())}};
    // If the reply arrives late, a short fight may already be over.
    if (reply.report().end_time() < serverTime()) return showResult();
    // The group may already be gone or its stage unknown. The replay then uses background 1.
    const TerrRobber* robber = getRobberBy(reply.pos_id());
    const auto stage = robber ? StageConfig::find(robber->getKind().battleId) : nullptr;
    m_replay.start(reply, m_fought->result, PlayMode::kStage, stage ? stage->bgId : 1);
}

bool TerritoryManager::isWonFight(int posId) const {
    // A defeat doesn't count, so the dialog keeps offering the fight.
    return m_fought && m_fought->posId == posId && m_fought->result.isWin;
}

// Shows the reward after a victory. After a defeat, opens StageFailedPanel, from which the player returns to the place
// of the bandits on the home screen.
void TerritoryManager::showResult() {
    // Takes the result out first, so a second call finds nothing and can't show the same reward
    // twice.
    const auto fight = std::exchange(m_fought, std::nullopt);
    if (!fight) return;
    if (fight->result.isWin) return void(g_scene->openDialog<StageVictoryPanel>({.dropInfo = fight->result.items}));
    const auto focuse = [posId = fight->posId] {
        if (auto* home = dynamic_cast<MenuScene*>(g_scene)) home->focuseRobber(posId, false);
    };
    // Stays empty if the bench has no better heroes, so the dialog receives a line-up action only
    // when a change could help.
    std::function<void()> embattle;
    if (hasBetterOnBench(getEmbattleHero())) {
        embattle = [posId = fight->posId, focuse] {
            // Moves the home screen to the bandits first and then opens the line-up above it.
            focuse();
            TerrRobberPanel::openLineUp(*g_scene, posId);
        };
    }
    g_scene->openDialog<StageFailedPanel>({.embattle = std::move(embattle), .callback = focuse});
}

// ---------------------------------------------------------------- bandit chiefs

// Called when the server has decided the team's fight against a chief or a beast, whichever screen is open. After a
// fight against a chief, the player leaves the team, so that he can join another one.
void TerritoryManager::onExitAnimalTeam(const WarfareTeam& team, bool isWin) {
    // A team without the place of a chief, such as one that fought a beast, is left alone.
    if (team.getBossPosId() <= 0) return;
    // Remembers the defeated chief until the next list from the server clears the set.
    if (isWin) m_foughtBosses.insert(team.getBossPosId());
    WarfareManager::instance().onRemoveTeamRequest();
    g_scene->showTipByKey("Warfare_fights");
}
