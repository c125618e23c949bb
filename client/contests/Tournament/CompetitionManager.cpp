/*
 * Holds the client's state of the tournament and connects the server's messages with the dialogs.
 * When the initial data is complete, it requests the player's own information, and the first reply
 * starts a clock that follows the weekly schedule. From then on, a new stage or week is noticed by
 * comparing with the last one seen. Line-ups and brackets are stored, while rankings and reports
 * are only passed on to observers. The chosen type of tournament and the shown zone decide what
 * most of the requests ask for.
 */
#include "Tournament/CompetitionManager.h"

#include <algorithm>

#include "Fight/StageFight.h"
#include "Hero/HeroManager.h"
#include "Home/MenuScene.h"
#include "Metadatas/ArgConfig.h"
#include "Net/Socket.h"
#include "Player/GamePlayer.h"
#include "Player/InitData.h"
#include "Player/SecondsUntil.h"
#include "Serialize.h"
#include "UI/PopDialogManager.h"
#include "Util/FindIn.h"
#include "proto/CrossServerBattle.pb.h"

namespace {

// The server sends 0 if the lord has no zone. The client then shows zone 1.
int zoneOf(int index) { return std::max(index, 1); }

template <class Request>
void askForZone(int zone) {
    Socket::instance().sendAndLock<Request>([zone](auto& request) { request.set_battle_index(zone); });
}

// Copies a repeated field of a message into a vector, so that observers deal with plain lists and
// not with protobuf containers.
template <class List>
auto listOf(const List& list) {
    return std::vector<typename List::value_type>(list.begin(), list.end());
}

}  // namespace

CompetitionManager::CompetitionManager()
    : m_replay(std::make_unique<StageFight>([](const StageFight::Result&) {
          // Runs when a replay ends. The dialog with the fights is queued before the scene is
          // switched, so that the player returns to where he started the replay. The type is read
          // at that moment and not when the manager is created.
          const auto type = static_cast<int>(CompetitionManager::instance().getServerType());
          Scene::addDelayDialog("Competition.CompetitionAllBattleInfoPanel", {{"type", type}});
          switchScene<MenuScene>();
      })) {
    listen(init_data_finish, &CompetitionManager::onGetSelfInfoRequest);
    listenReply(&CompetitionManager::onGetSelfInfoReply);
    listenReply(&CompetitionManager::onSignUpReply);
    // The rankings and reports below aren't kept. A dialog must already be observing when the
    // reply arrives, or it has to ask again.
    listenReply<msg::msgs14602>([this](const auto& reply) {
        notifyObservers(&CompetitionObserver::onGetRankListData, listOf(reply.rank_list()));
    });
    listenReply<msg::msgs14603>([this](const auto& reply) {
        notifyObservers(&CompetitionObserver::onGetRoleReportListData, listOf(reply.rolereport_list()));
    });
    listenReply(&CompetitionManager::onGetTeamFightDataReply);
    listenReply<msg::msgs14605>([this](const auto& reply) {
        notifyObservers(&CompetitionObserver::getTeamShortReportInfo, listOf(reply.simplereport_list()));
    });
    listenReply(&CompetitionManager::onGetRankReportDataReply);
    listenReply<msg::msgs14607>(
        [this](const auto& reply) { notifyObservers(&CompetitionObserver::onGetCrossServer, reply.teamcount()); });
    listenToBets();
}
// Defined here, where StageFight is a complete type, because std::unique_ptr needs that to delete
// it.
CompetitionManager::~CompetitionManager() = default;

// ---------------------------------------------------------------- the weekly schedule

void CompetitionManager::refreshStageTime() {
    // Runs once for the first reply and then from m_clock. On the first run m_clock is empty, so
    // the week and the stage are stored silently: the player's information has just arrived, and a
    // request would repeat it. Both std::exchange calls stand left of "&& m_clock" because the
    // values must be stored in either case.
    const int64_t now = serverTime();
    // In a new week, the player has to sign up again.
    if (const int64_t monday = WarCalendar::getMondayZeroTime(now);
        std::exchange(m_monday, monday) != monday && m_clock)
        onGetSelfInfoRequest();
    // The row belongs to the table of the schedule, so comparing the addresses is enough to notice
    // a new stage.
    const CompetitionTimeConfig* stage = &CompetitionCalendar::rowAt(now);
    if (std::exchange(m_stage, stage) != stage && m_clock)
        notifyObservers(&CompetitionObserver::onCompetionStageChange);
    // The clock is created last, since its presence is what turns on the requests and
    // notifications above.
    if (!m_clock) m_clock.emplace([this] { refreshStageTime(); });
}

bool CompetitionManager::isOpen(CompetitionType type) const {
    const GamePlayer& player = GamePlayer::instance();
    // m_stage is null until the first reply with the player's information, and until then no
    // tournament counts as open.
    return m_stage && CompetitionCalendar::isOpen(type, player.getOpenServerTime(), player.getServerTime());
}

CompetitionState CompetitionManager::getNowStage(CompetitionType type) const {
    // The schedule has one current row for both tournaments. While the one of many servers runs,
    // that row must not be taken for a stage of the own server's, so the latter reports kbutton.
    const bool isOver = !m_stage || (type == CompetitionType::kOwn && isCrossSever());
    return isOver ? CompetitionState::kbutton : m_stage->stage_id;
}

CompetitionManager::Countdown CompetitionManager::getCountdown(CompetitionType type) const {
    const bool isOver = type == CompetitionType::kOwn && isCrossSever();
    // Once the own server's tournament is over, its countdown uses the closing row and not the
    // current one, which belongs to the other tournament. Without a row the result is empty.
    const auto stage = isOver ? CompetitionTimeConfig::find(CompetitionCalendar::kOwnEnd) : Found(m_stage);
    if (!stage) return {};
    return {stage->stage_name, secondsUntil(CompetitionCalendar::timeOf(stage->end_time, m_monday))};
}

void CompetitionManager::showInvite() {
    const GamePlayer& player = GamePlayer::instance();
    // If one condition fails, m_isInvited stays false and a later call can still invite. After
    // that the flag prevents a second invitation.
    if (m_isInvited || m_isSignUp || isCrossSever() || !isOpen(CompetitionType::kOwn) ||
        getNowStage() != CompetitionState::kSignUp ||
        player.getLevel() < ArgConfig::getNumber("competition_open_level"))
        return;
    m_isInvited = true;
    PopDialogManager::instance().addPopDialog(
        {.name = "Competition.CompetitionNoticePanel", .scenes = {"MenuScene"}, .onlyone = true, .bCheck = true});
}

// ---------------------------------------------------------------- the player's participation

void CompetitionManager::onGetSelfInfoRequest() { Socket::instance().send(msg::msgc14600()); }

void CompetitionManager::onGetSelfInfoReply(const msg::msgs14600& reply) {
    // Starts the schedule before anything is stored, so the observers below already find a valid
    // stage. The shown zone follows only a change of the own zone: if that is 3 and the player
    // looks at 5, another reply with 3 leaves 5 on the screen, but a reply with 4 switches to 4.
    if (!m_clock) refreshStageTime();
    m_isSignUp = reply.is_signup() == 1;
    readTroops(reply.formation_list());
    // Shows the player's own zone until he chooses another one.
    if (std::exchange(m_ownZone, reply.battle_index()) != reply.battle_index()) setNowBattleIndex(m_ownZone);
    notifyObservers(&CompetitionObserver::onGetSelfCompetitionInfo);
}

void CompetitionManager::readTroops(const google::protobuf::RepeatedPtrField<msg::msgformation>& formations) {
    // Line-ups beyond kTroops are ignored, and those that the message lacks keep their old heroes.
    // With 3 formations, the indices 0 to 2 are replaced and the rest stay.
    const int count = std::min(kTroops, formations.size());
    for (int i = 0; i < count; ++i) {
        const auto& cards = formations[i].card_list();
        m_troops[static_cast<size_t>(i)] = {cards.begin(), cards.end()};
    }
}

// Saves only in the client; no message is sent. The draft lasts until a sign-up is confirmed, and
// the server learns of the line-ups only through onSignUpRequest.
void CompetitionManager::reqSaveTroopData(const TroopList& troopList) {
    m_draft = troopList;
    g_scene->showTipByKey("Competition_saved");
    notifyObservers(&CompetitionObserver::updateTroopData, getMyTroop());
}

void CompetitionManager::onSignUpRequest(const TroopList& cardList) {
    constexpr int kSignUp = 1, kChange = 2;
    Socket::instance().sendAndLock<msg::msgc14601>([&](auto& request) {
        // The same message signs up and changes line-ups later; m_isSignUp decides which of the
        // two it is.
        request.set_type(m_isSignUp ? kChange : kSignUp);
        size_t troop = 0;
        // The message has one field per line-up instead of a list, so the loop pairs each field
        // with an index. Fields without a line-up in the list stay empty.
        for (auto* cards : {request.mutable_card_list1(), request.mutable_card_list2(), request.mutable_card_list3(),
                            request.mutable_card_list4(), request.mutable_card_list5()}) {
            if (troop < cardList.size()) cards->Assign(cardList[troop].begin(), cardList[troop].end());
            ++troop;
        }
    });
}

void CompetitionManager::onSignUpReply(const msg::msgs14601& reply) {
    // The server's line-ups are now the valid ones, so the draft is dropped. The observers come
    // last because they may read all of this.
    readTroops(reply.formation_list());
    m_draft.reset();
    m_isSignUp = true;
    notifyObservers(&CompetitionObserver::onSignUp);
}

// ---------------------------------------------------------------- zones and brackets

// The tournament of the own server has only one zone.
int CompetitionManager::getBattleIndex() const {
    return m_serverType == CompetitionType::kOwn ? 1 : zoneOf(m_shownZone);
}

void CompetitionManager::setNowBattleIndex(int index) {
    // Compares the zones that are really shown, not the raw numbers. A change from 0 to 1 shows
    // zone 1 both times and notifies nobody, and neither does any change while the own server's
    // tournament is chosen.
    const int before = getBattleIndex();
    m_shownZone = index;
    if (getBattleIndex() != before) notifyObservers(&CompetitionObserver::battlIndexChange);
}

const CompetitionBracket& CompetitionManager::getBattleRank() const {
    // Returned while no bracket has arrived for this type and zone. It is static because the
    // method returns a reference, which must outlive the call.
    static const CompetitionBracket none;
    const CompetitionBracket* bracket = findIn(m_brackets, std::pair(m_serverType, getBattleIndex()));
    return bracket ? *bracket : none;
}

void CompetitionManager::onGetTeamFightDataRequest(bool isTap) {
    msg::msgc14604 request;
    request.set_battle_type(static_cast<int>(m_serverType));
    request.set_battle_index(getBattleIndex());
    isTap ? Socket::instance().sendAndLock(request) : Socket::instance().send(request);
}

void CompetitionManager::onGetTeamFightDataReply(const msg::msgs14604& reply) {
    const auto type = static_cast<CompetitionType>(reply.battle_type());
    // Stored under the type and zone in the reply, not under those on the screen, so a late reply
    // for zone 2 can't overwrite zone 3. A zone of 0 is stored as 1, which is where getBattleRank
    // looks for it.
    m_brackets[{type, zoneOf(reply.battle_index())}] = CompetitionBracket(reply);
    notifyObservers(&CompetitionObserver::onGetFightInfoWithBattleIndex);
}

void CompetitionManager::onGetTeamInfoRequest() { askForZone<msg::msgc14602>(getBattleIndex()); }
void CompetitionManager::onGetWarZoneRequest() { Socket::instance().sendAndLock(msg::msgc14607()); }

// ---------------------------------------------------------------- fights

void CompetitionManager::onGetRoleReportInfoRequest() {
    Socket::instance().sendAndLock<msg::msgc14603>([this](auto& request) {
        request.set_battle_index(getBattleIndex());
        request.set_role_id(GamePlayer::instance().getPlayerID());
    });
}

void CompetitionManager::onGetTeamFightShortReportDataRequest(int level, int index) {
    Socket::instance().sendAndLock<msg::msgc14605>([=, this](auto& request) {
        request.set_battle_type(static_cast<int>(m_serverType));
        request.set_battle_index(getBattleIndex());
        request.set_weed_out_type(level);
        request.set_team_index(index);
    });
}

void CompetitionManager::onGetRankReportDataRequest(int64_t reportId) {
    Socket::instance().sendAndLock<msg::msgc14606>([=, this](auto& request) {
        request.set_battle_type(static_cast<int>(m_serverType));
        request.set_battle_index(getBattleIndex());
        request.set_report_id(reportId);
    });
}

void CompetitionManager::onGetRankReportDataReply(const msg::msgs14606& reply) {
    // The report is copied into a shared pointer because the replay may go on after the reply is
    // gone. When it ends, the function given to m_replay in the constructor leads back to the
    // menu.
    m_replay->start({.report = std::make_shared<const msg::MSGReport>(reply.report_detail()),
                     .playMode = PlayMode::kReport,
                     .isImmediate = false},
                    {});
}
