/*
 * Keeps the reports that arrive from the server, remembers which ones are read, and runs replays.
 * Replies with summaries pass through addReport(), which fills the maps and informs the observers.
 * A replay starts with askDetail(), continues in onGetDetailReply() when the data arrives, and
 * ends in showEnd() and leaveReplay(), which both rely on m_replayed. Views should keep ids
 * instead of pointers, because a new list replaces the stored objects.
 */
#include "Report/ReportManager.h"

#include <algorithm>
#include <cstdlib>
#include <nlohmann/json.hpp>

#include "Arena/ArenaManager.h"
#include "Chat/ChatManager.h"
#include "Home/MenuScene.h"
#include "Net/Socket.h"
#include "PeakArena/PeakContestManager.h"
#include "Player/GamePlayer.h"
#include "Report/ArenaReportEndPanel.h"
#include "Report/ReportDetailPanel.h"
#include "Serialize.h"
#include "UI/ConfirmPanel.h"
#include "WarMap/GameMapManager.h"
#include "World/WorldMapManager.h"
#include "platform/Files.h"
#include "proto/Competitive.pb.h"
#include "proto/Fight.pb.h"
#include "proto/LegionMap.pb.h"
#include "proto/Match.pb.h"
#include "proto/RescueMap.pb.h"

namespace {

constexpr const char* kReadFile = "ReportReaded";

template <class Request>
void askForRange(int last) {
    Socket::instance().sendAndLock<Request>([&](auto& request) {
        request.set_start_index(1);
        request.set_end_index(last);
    });
}

}  // namespace

// The first callback shows the result of a replay. The second one quits the replay and goes
// straight to the next scene, without a result.
ReportManager::ReportManager()
    : m_replay([this](const auto&) { showEnd(); },
               [this] {
                   m_replay.quit();
                   leaveReplay();
               }) {
    const nlohmann::json record = Files::loadRecord(kReadFile);
    // The ids are the keys of the record, for example "42" for the report 42. Only the keys
    // matter; an id that is absent counts as unread.
    for (const auto& [id, isRead] : record.items()) m_readList.insert(std::strtoll(id.c_str(), nullptr, 10));
    listen(&ReportManager::onGetReportInfoReply);
    listen(&ReportManager::onGetNewReportNotify);
    listenReply(&ReportManager::onGetBattleSimpleReportReply);
    listenReply(&ReportManager::onGetArenaBattleReportReply);
    listen(&ReportManager::onGetLegionSimpleReportReply);
    listenReply(&ReportManager::onGetCityBattleReportReply);
    listen(&ReportManager::onGetDetailReply<msg::msgs10302>);
    listen(&ReportManager::onGetDetailReply<msg::msgs10305>);
    listen(&ReportManager::onGetDetailReply<msg::msgs14030>);
    listen<msg::msgs11207>([this](const auto&) { clear(); });
}

// This also overwrites the record on the device, so the read marks don't come back at the next
// start. m_replayed stays, because leaveReplay() still needs it to choose the next scene.
void ReportManager::clear() {
    m_reports.clear();
    m_fightReports.clear();
    m_cityReports.clear();
    m_readList.clear();
    Files::saveRecord(kReadFile, nlohmann::json::object());
}

// ---------------------------------------------------------------- the reports

const Report& ReportManager::addReport(const msg::MSGReportSimple& info) {
    // The index operator creates an empty slot for an unknown id, which is filled below. For a
    // known id the stored report wins: the new data is ignored, and onAddReport() isn't called.
    ReportPtr& place = m_reports[info.id()];
    if (place) return *place;
    const ReportPtr report = place = std::make_shared<const Report>(info);
    if (report->getCityId() > 0) m_cityReports[report->getCityId()].push_back(report);
    if (report->isInFighting()) m_fighting.push_back(report);
    // Called after the report is in all lists, so that observers can already find it by its id or
    // its city.
    notifyObservers(&ReportObserver::onAddReport, *report);
    return *report;
}

// The maps are searched first. The last replayed report is the fallback, since it may come from a
// detail reply and be in neither map.
ReportManager::ReportPtr ReportManager::find(int64_t id) const {
    for (const auto* reports : {&m_reports, &m_fightReports}) {
        if (const auto found = reports->find(id); found != reports->end()) return found->second;
    }
    return m_replayed && m_replayed->getId() == id ? m_replayed : nullptr;
}

const Report* ReportManager::getReport(int64_t id) const { return find(id).get(); }

// The map is ordered by id, so the list has to be sorted by time. Reports with the same start time
// have no guaranteed order. The pointers don't own the reports and become invalid when m_reports
// is cleared and nothing else holds them.
ReportManager::Reports ReportManager::getReportList(const std::function<bool(const Report&)>& selector) const {
    Reports list;
    for (const auto& [id, report] : m_reports) {
        if (!selector || selector(*report)) list.push_back(report.get());
    }
    std::ranges::sort(list, std::greater(), &Report::getStartTime);
    return list;
}

ReportManager::Reports ReportManager::getReportInFighting() const { return getReportList(&Report::isInFighting); }

// getReportList() puts the newest first, and reversing gives the oldest first. Fights of the
// legion war and the peak contest are included at once, because isInFighting() is false for them.
ReportManager::Reports ReportManager::getReportEnded() const {
    Reports list = getReportList(std::not_fn(&Report::isInFighting));
    std::ranges::reverse(list);
    return list;
}

ReportManager::Reports ReportManager::getReportInCity(int cityId) const {
    Reports list;
    if (const auto found = m_cityReports.find(cityId); found != m_cityReports.end())
        std::ranges::transform(found->second, std::back_inserter(list), &ReportPtr::get);
    return list;
}

ReportManager::Reports ReportManager::getReportInfightingInCity(int cityId) const {
    return getReportList([cityId](const Report& r) { return r.getCityId() == cityId && r.isInFighting(); });
}

// m_fighting can also contain reports that are no longer in m_reports.
void ReportManager::endFights() {
    // The observers are called only after erase_if() has finished. One of them could add a report,
    // and addReport() would then change m_fighting in the middle of the loop.
    std::vector<ReportPtr> ended;
    std::erase_if(m_fighting, [&ended](const ReportPtr& report) {
        if (!report->isInFighting()) ended.push_back(report);
        return !report->isInFighting();
    });
    for (const ReportPtr& report : ended) notifyObservers(&ReportObserver::onFightEnded, *report);
}

// ---------------------------------------------------------------- read reports

void ReportManager::setIsRead(int64_t id, bool isRead) {
    // Without a change, neither the observers are called nor the file is written.
    if (isRead == this->isRead(id)) return;
    if (isRead)
        m_readList.insert(id);
    else
        m_readList.erase(id);
    notifyObservers(&ReportObserver::onReportReaded, id);
    auto record = nlohmann::json::object();
    // The file is rewritten as a whole from m_readList, so an id that was erased above also
    // disappears from the record.
    for (const int64_t read : m_readList) record[std::to_string(read)] = true;
    Files::saveRecord(kReadFile, record);
}

bool ReportManager::hasNoRead() const {
    return std::ranges::any_of(m_reports, [this](const auto& entry) {
        const Report& report = *entry.second;
        const bool isOfArena = report.getType() == ReportType::kArena || report.getType() == ReportType::kPeakContest;
        return !isOfArena && report.isMy() && !report.isInFighting() && !isRead(report.getId());
    });
}

// ---------------------------------------------------------------- lists

void ReportManager::onGetReportInfoRequest() { askForRange<msg::msgc10301>(112); }
void ReportManager::onGetArenaBattleReportRequest() { askForRange<msg::msgc12210>(100); }
// Doesn't block touches: the dialog is already open, and the player can close it before the reply arrives.
void ReportManager::onGetLegionSimpleReportRequest() { Socket::instance().send(msg::msgc13026()); }

void ReportManager::onGetBattleSimpleReportRequest(int64_t id) {
    Socket::instance().sendAndLock<msg::msgc10304>([&](auto& request) { request.set_report_id(id); });
}
void ReportManager::onGetCityBattleReportRequest(int cityId) {
    Socket::instance().sendAndLock<msg::msgc14022>([&](auto& request) { request.set_city_id(cityId); });
}

void ReportManager::onGetReportInfoReply(const msg::msgs10301& list) {
    // The list replaces the old one. Without clearing, addReport() would keep the old objects for
    // known ids. Both maps are cleared together, because otherwise m_cityReports would list the
    // same fights twice.
    m_reports.clear();
    m_cityReports.clear();
    for (const msg::MSGReportList& entry : list.report_list()) {
        for (const msg::MSGReportSimple& info : entry.report_list()) addReport(info);
    }
}

void ReportManager::onGetNewReportNotify(const msg::msgs10303& push) {
    // For an unknown id, observers get onAddReport() first and then onNewReport(). For a known id
    // they get only onNewReport().
    for (const msg::MSGReportSimple& info : push.report_list())
        notifyObservers(&ReportObserver::onNewReport, addReport(info));
}

void ReportManager::onGetBattleSimpleReportReply(const msg::msgs10304& reply) {
    // The panel receives only the id and looks the report up again, so it must be stored first.
    g_scene->openDialog<ReportDetailPanel>({.reportId = addReport(reply.report_list()).getId()});
}

void ReportManager::onGetArenaBattleReportReply(const msg::msgs12210& reply) {
    Reports reports;
    for (const msg::MSGReportList& entry : reply.report_list()) {
        // Only the first report of each entry is used, and empty entries are skipped.
        if (!entry.report_list().empty()) reports.push_back(&addReport(entry.report_list(0)));
    }
    std::ranges::sort(reports, std::greater(), &Report::getStartTime);
    std::vector<int64_t> ids;
    std::ranges::transform(reports, std::back_inserter(ids), &Report::getId);
    notifyObservers(&ReportObserver::onGetArenaBattleReport, ids);
}

void ReportManager::onGetLegionSimpleReportReply(const msg::msgs13026& list) {
    std::vector<CityReports> cities;
    for (const msg::legionbattle& entry : list.report_list()) {
        CityReports& city = cities.emplace_back(CityReports{
            entry.city_id(), entry.start_time(), entry.origin_group(), entry.now_group(), entry.count(), {}});
        // The summary is copied because the city id is written into it. addReport() needs this id
        // to file the fight under its city, and getPlace() needs it for the name.
        for (msg::MSGReportSimple info : entry.report_list()) {
            info.set_city_id(entry.city_id());
            city.reports.push_back(addReport(info).getId());
        }
    }
    notifyObservers(&ReportObserver::onGetLegionSimpleReport, cities);
}

void ReportManager::onGetCityBattleReportReply(const msg::msgs14022& list) {
    for (const msg::msgfightinfo& fight : list.fight_list())
        m_fightReports[fight.report_id()] = std::make_shared<const Report>(fight.report_id(), ReportType::kRescue);
    notifyObservers(&ReportObserver::onGetCityBattleReport, list);
}

// ---------------------------------------------------------------- replays

template <class Request>
void ReportManager::askDetail(int64_t id) {
    // A second request replaces the awaited id, so a successful reply to the first one is then
    // ignored.
    m_awaited = id;
    Socket::instance().sendAndLock<Request>([&](auto& request) { request.set_report_id(id); });
}
void ReportManager::onGetReportDetailRequest(int64_t id) { askDetail<msg::msgc10302>(id); }
void ReportManager::onGetLegionDetailReportRequest(int64_t id) { askDetail<msg::msgc10305>(id); }
void ReportManager::onGetRescueDetailReportRequest(int64_t id) { askDetail<msg::msgc14030>(id); }

// Other features request reports too. While the manager waits for a report, it ignores reports with another id, but
// treats every error as the reply to its own request.
template <class Reply>
void ReportManager::onGetDetailReply(const Reply& reply) {
    // While 7 is awaited, a successful reply for 9 is dropped, but a reply for 7 or an error goes
    // on. With 0, nothing is awaited and every reply is dropped.
    if (m_awaited == 0 || (reply.err_code() == 0 && reply.report().id() != m_awaited)) return;
    // Reset before the check for a refusal, so that a failed request doesn't leave the manager
    // waiting.
    const int64_t id = std::exchange(m_awaited, 0);
    if (isRefused(reply)) return;
    const ReportPtr held = find(id);
    const bool isRescue = held && held->getType() == ReportType::kRescue;
    // For a fight of the rescue war, the stored report may contain only the id and the type.
    m_replayed = held && !isRescue ? held : std::make_shared<const Report>(reply.report());
    if (isRescue) m_fightReports[id] = m_replayed;
    // If the fight for a city on the world map is still going on, it is shown live, followed by the next fights for
    // this city.
    const WorldCity* town = WorldMapManager::instance().getCity(m_replayed->getCityId());
    // The town must be fighting this very fight. If it is already fighting the next one, the
    // requested fight is shown as an ordinary replay.
    const bool isLive = town && town->isFighting() && town->getReportId() == id;
    auto args = BattleLoadingScene::argsOf(reply, isRescue ? PlayMode::kRescu
                                                  : isLive ? PlayMode::kWorld
                                                           : PlayMode::kReport);
    args.isImmediate = isLive;
    if (isLive) args.attackQueue = WorldMapManager::instance().getBattleQueue(town->getAttackQueue());
    m_replay.start(std::move(args), {});
}

void ReportManager::showEnd() {
    const BattleDataManager& battle = BattleDataManager::instance();
    // After several fights for a city, the end shows the result of the last one.
    if (const ReportPtr last = find(battle.getBattleId())) m_replayed = last;
    const char* panel = "World.BattleEndPanel";
    switch (m_replayed->getType()) {
        case ReportType::kArena:
            if (m_replayed->isWon())
                g_scene->openDialog<ArenaReportEndPanel<StageVictoryPanel>>(
                    {.note = Serialize::format("Report_beaten", m_replayed->getLoserInfo().name)});
            else
                g_scene->openDialog<ArenaReportEndPanel<StageFailedPanel>>();
            return;
        case ReportType::kPeakContest: panel = "PeakContest.PeakContestReportEndPanel"; break;
        case ReportType::kLegion:
        case ReportType::kEmperor: panel = "Map.LegionBattleEndPanel"; break;
        case ReportType::kRescue: panel = "RescueEmperor.RescuBattleEndPanel"; break;
        default: break;
    }
    // Without this dialog, the player would have no way to leave the battle.
    if (!Registry::find(panel)) return leaveReplay();
    // The panels are opened by name with the id as JSON, so this file doesn't depend on their
    // classes.
    g_scene->openDialog(panel, {{"reportId", m_replayed->getId()}});
}

void ReportManager::leaveReplay() const {
    const GamePlayer& player = GamePlayer::instance();
    const GameMapManager& maps = GameMapManager::instance();
    const auto enterWorld = [this] {
        switchScene("World.WorldScene", {{"focuseCityId", m_replayed ? m_replayed->getCityId() : 0}});
    };
    // Without a replayed report, the type kNone leads to the default case: the world map if the
    // player is there, otherwise the home screen.
    switch (m_replayed ? m_replayed->getType() : ReportType::kNone) {
        case ReportType::kEmperor:
            // Outside the king map, a fight of this type is left like one of the legion war.
            if (player.isInKingMap()) return enterWorld();
            [[fallthrough]];
        case ReportType::kLegion:
        // enterMap() returns home if the player no longer takes part in a war.
        case ReportType::kRescue: return maps.enterMap(player.getLegionMapId());
        case ReportType::kArena:
            // The dialog is registered before the change to MenuScene at the end of this method.
            if (ArenaManager::instance().isArenaOpened()) Scene::addDelayDialog("Arena.ArenaPanel", nullptr);
            break;
        case ReportType::kPeakContest:
            if (player.isInWorld() && PeakContestManager::instance().isOpen())
                Scene::addDelayDialog("PeakContest.PeakContestPanel", nullptr);
            break;
        default:
            if (player.isInWorld()) return enterWorld();
    }
    switchScene<MenuScene>();
}

void ReportManager::share(int64_t id) {
    if (const auto reason = ChatManager::instance().isCanChatInWorld()) return void(g_scene->showTips(*reason));
    // The remaining pause is checked before the question appears, so the player isn't asked in
    // vain.
    if (const int left = m_sharePause.getLeft(); left > 0)
        return void(g_scene->showTips(Serialize::format("Report_shareAgain", left)));
    g_scene->openDialog<ConfirmPanel>({
        .text = Serialize::text("Report_askShare"),
        .okHandler =
            [this, id] {
                // The pause begins only with the confirmation, so cancelling doesn't delay the
                // next attempt. Sharing also marks the report as read.
                m_sharePause.begin();
                ChatManager::instance().onShareBattleReportRequest(id);
                setIsRead(id);
            },
    });
}
