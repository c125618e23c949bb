/*
 * Works out which weekly run of a war is current and keeps the data of that run. Phases are
 * computed from PlayTypeConfig and the server's times on each call and aren't stored. The getters
 * for the data go through selectPlayType() as well, so a store is replaced as soon as another run
 * becomes current. Replies first update the store through these getters and then notify observers,
 * who read the new values back. The constructor connects the message handlers, including those of
 * the rescue war and the emperor war.
 */
#include "WarWeek/EntrantManager.h"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <vector>

#include "EmperorWar/KingWarData.h"
#include "LegionWar/LegionWarData.h"
#include "Net/Socket.h"
#include "Player/GamePlayer.h"
#include "RescueWar/RescueWarData.h"
#include "Scene.h"
#include "Serialize.h"
#include "UI/PopDialogManager.h"
#include "Util/Text.h"
#include "proto/Activity1.pb.h"
#include "proto/KingWarSignUp.pb.h"
#include "proto/LegionMap1.pb.h"
#include "shared/war/PlayTypeConfig.h"

EntrantManager::EntrantManager() {
    FamilyManager::instance().addObserver(*this);
    listen(&EntrantManager::onLegionWarInfoReply);  // processed even if the reply contains an error code
    // Also receives refusals, because the handler answers them by requesting the full data again.
    listen(&EntrantManager::onLegionWarResponseReply);
    listenReply(&EntrantManager::onLegionWarResultReply);
    listen(&EntrantManager::onLegionWarSettlementNotify);
    listenRescueWar();
    listenKingWar();
}
EntrantManager::~EntrantManager() = default;

// The result of the legion war opens on the home screen.
void EntrantManager::onLegionWarSettlementNotify(const msg::msgs13071& push) {
    const auto ids = [](const auto& list) { return std::vector<int64_t>(list.begin(), list.end()); };
    nlohmann::json record{{"group_rank_list", ids(push.group_rank_list())},
                          {"wakuang_list", ids(push.wakuang_list())},
                          {"shadi_list", ids(push.shadi_list())},
                          {"jianshe_list", ids(push.jianshe_list())},
                          {"my_rank_list", ids(push.my_rank_list())}};
    // The first push_back turns the missing entry into an array. With no legions or roles, the
    // keys "group_list" and "role_list" are therefore absent, whereas the id lists above are
    // stored even when empty.
    for (const auto& legion : push.group_list())
        record["group_list"].push_back(
            {{"group_id", legion.group_id()}, {"group_name", legion.group_name()}, {"score", legion.score()}});
    for (const auto& role : push.role_list()) record["role_list"].push_back({{"id", role.id()}, {"name", role.name()}});
    const nlohmann::json arg{{"map", static_cast<int>(GameMapType::kLegionMap)}, {"msg", record}};
    PopDialogManager::instance().addPopDialog({.name = "Map.LegionSettlementPanel",
                                               .arg = std::make_shared<nlohmann::json>(arg),
                                               .scenes = {"MenuScene"},
                                               .bCheck = true});
}

// The data of the legion war and the rescue war belongs to the legion that the player has left.
void EntrantManager::onGetFamilyInfoChange(bool hasFamily) {
    if (hasFamily) return;
    // This destroys the objects, so references from the getters must not be kept across a change
    // of legion. The next getter call creates empty data for the current run. The emperor war's
    // data stays.
    m_legionWarData.reset();
    m_rescueWarData.reset();
}

// ---------------------------------------------------------------- phases

static WarPhase phaseNow(const PlayTypeConfig& row) {
    const GamePlayer& player = GamePlayer::instance();
    return WarCalendar::phaseOf(row, player.getOpenServerTime(), player.getServerTime());
}

EntrantManager::ButtonInfo EntrantManager::getButtonInfo(int playType) {
    const auto row = PlayTypeConfig::find(playType);
    // An unknown play type, such as the 0 from selectPlayType(), gets a default phase instead of
    // failing.
    const WarPhase phase = row ? phaseNow(*row) : WarPhase();
    return {playType, phase.state, phase.endTime,
            Serialize::text("Entrant_state_" + std::to_string(static_cast<int>(phase.state)))};
}

int EntrantManager::selectPlayType(GameMapType mapType) {
    std::vector<const PlayTypeConfig*> runs;
    for (const PlayTypeConfig& row : PlayTypeConfig::rows()) {
        if (row.map_type == mapType) runs.push_back(&row);
    }
    // Puts the runs in the order of the week, so that the search below takes the earliest one if
    // several are running.
    std::ranges::stable_sort(runs, {}, &PlayTypeConfig::preview_start_time);
    const auto runsNow = [](const PlayTypeConfig* row) { return phaseNow(*row).state > KingWarBtnState::kNotStart; };
    auto run = std::ranges::find_if(runs, runsNow);
    // If none is running, the run whose waiting phase ends first comes next: of runs that wait
    // until 500 and 300, the second is chosen. Equal end times, for instance 0 for each before the
    // opening date is known, leave the earliest run of the week. Without a row for this map type,
    // the result is 0.
    if (run == runs.end())
        run = std::ranges::min_element(runs, {}, [](const auto* row) { return phaseNow(*row).endTime; });
    return run == runs.end() ? 0 : (*run)->id;
}

int64_t EntrantManager::getFightTime(GameMapType mapType, EntrantState phase) {
    const auto row = PlayTypeConfig::find(selectPlayType(mapType));
    if (!row) return 0;
    const int64_t now = serverTime();
    const int64_t monday = WarCalendar::getMondayZeroTime(now);
    if (phase != EntrantState::kFinish) return monday + WarCalendar::convertToSecond(row->fight_start_time);
    const int64_t end = monday + WarCalendar::convertToSecond(row->fight_end_time);
    // Compares whole minutes. With an end of 7200, a time of 7259 gives 120 < 120, so this week's
    // end is returned; at 7260 it is 120 < 121, and a week is added.
    const bool isPast = end / 60 < now / 60;  // a war that has ended in the current minute isn't past yet
    return isPast ? end + WarCalendar::kWeekSeconds : end;
}

std::string EntrantManager::getFightDay(const PlayTypeConfig& run) {
    const auto [weekday, hour, minute, second] = run.fight_start_time;
    // The weekday is used as an index into a text that holds one character for each day.
    return Serialize::format("LegionWar_day", Text::getChar(Serialize::text("LegionScene_weekdays"), weekday), hour,
                             minute);
}

std::pair<int64_t, int64_t> EntrantManager::getEventBookPreviewTime(GameMapType mapType) {
    int64_t first = 0;
    for (const PlayTypeConfig& row : PlayTypeConfig::rows()) {
        if (row.map_type != mapType) continue;
        const int64_t preview = WarCalendar::firstPreviewOf(row, GamePlayer::instance().getOpenServerTime());
        // Here 0 means that no row has matched yet. Previews at 900000 and 800000 give the pair
        // {195200, 800000}, as a week has 604800 seconds.
        if (first == 0 || preview < first) first = preview;
    }
    return {first - WarCalendar::kWeekSeconds, first};
}

template <class Data>
Data& EntrantManager::dataOfCurrentRun(std::unique_ptr<Data>& held, GameMapType mapType) {
    // Evaluated on each access, so a getter call can discard the data of an earlier run. A reply
    // is thus stored for the run that is current when it arrives, not the one that was current
    // when it was requested.
    const WarRun run = WarData::currentRun(selectPlayType(mapType));
    if (!held)
        held = std::make_unique<Data>(run);
    else if (held->getRun() != run)
        *held = Data(run);  // existing references then refer to the new data
    return *held;
}
LegionWarData& EntrantManager::getLegionWarData() { return dataOfCurrentRun(m_legionWarData, GameMapType::kLegionMap); }
RescueWarData& EntrantManager::getRescueWarData() { return dataOfCurrentRun(m_rescueWarData, GameMapType::kRescueMap); }
KingWarData& EntrantManager::getKingWarData() { return dataOfCurrentRun(m_kingWarData, GameMapType::kEmperorMap); }

bool EntrantManager::hasFamilyEntrant() {
    const bool has = FamilyManager::instance().hasFamily();
    if (!has) g_scene->showTipByKey("Entrant_noFamily");
    return has;
}

// ---------------------------------------------------------------- the legion war

void EntrantManager::onLegionWarInfoRequest() { Socket::instance().send(msg::msgc13517()); }
void EntrantManager::onLegionWarResponseRequest() { Socket::instance().sendAndLock(msg::msgc13518()); }

void EntrantManager::onLegionWarInfoReply(const msg::msgs13517& reply) {
    getLegionWarData().handlerLegionWarInfoMsg(reply);
    notifyObservers(&EntrantObserver::onLegionWarInfoReply);
}

void EntrantManager::onLegionWarResponseReply(const msg::msgs13518& reply) {
    // A refusal suggests that the local data is out of date, so nothing is applied. Observers are
    // notified later, when the requested info arrives.
    if (isRefused(reply)) return onLegionWarInfoRequest();
    getLegionWarData().handlerLegionWarResponseMsg(reply);
    notifyObservers(&EntrantObserver::onLegionWarResponseReply);
}

void EntrantManager::onLegionWarResultReply(const msg::msgs13519& reply) {
    getLegionWarData().handlerLegionWarResultMsg(reply);
    notifyObservers(&EntrantObserver::onLegionWarResultReply);
}

// ---------------------------------------------------------------- the rescue war

void EntrantManager::listenRescueWar() {
    // The message type is given explicitly because it can't be deduced from a generic lambda.
    listen<msg::msgs13514>([this](const auto& reply) {
        getRescueWarData().handlerRescueInfoMsg(reply);
        notifyObservers(&EntrantObserver::onRescueInfoReply);
    });
    listen(&EntrantManager::onRescueResponseReply);
    listenReply<msg::msgs13516>([this](const auto& reply) {
        getRescueWarData().handlerRescueResultMsg(reply);
        notifyObservers(&EntrantObserver::onRescueResultReply);
    });
    listenReply<msg::msgs12057>([this](const auto& reply) {
        getRescueWarData().handlerRescueAreaRankMsg(reply);
        notifyObservers(&EntrantObserver::onRescueAreaRankReply);
    });
}

void EntrantManager::onRescueInfoRequest() { Socket::instance().send(msg::msgc13514()); }
void EntrantManager::onRescueResponseRequest() { Socket::instance().sendAndLock(msg::msgc13515()); }
void EntrantManager::onRescueAreaRankRequest() { Socket::instance().send(msg::msgc12057()); }

void EntrantManager::onRescueResponseReply(const msg::msgs13515& reply) {
    // Handled like a refusal in the legion war: the full data is requested, and its reply notifies
    // the observers.
    if (isRefused(reply)) return onRescueInfoRequest();
    getRescueWarData().handlerRescueResponseMsg(reply);
    notifyObservers(&EntrantObserver::onRescueResponseReply);
}
