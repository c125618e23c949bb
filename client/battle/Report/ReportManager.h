#pragma once

#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "Base/Pause.h"
#include "Base/SecondTick.h"
#include "Base/Singleton.h"
#include "Fight/StageFight.h"
#include "Report/Report.h"
#include "proto/Competitive.names.h"
#include "proto/Fight.names.h"
#include "proto/LegionMap.names.h"
#include "proto/RescueMap.names.h"
#include "proto/type.names.h"

// The fights of one siege in the legion war.
struct CityReports {
    int cityId = 0;
    int64_t startTime = 0;              // server time in seconds
    std::string originGroup, nowGroup;  // names of the attackers and of the defenders
    int count = 0;                      // number of fights
    std::vector<int64_t> reports;
};

struct ReportObserver {
    // A report has been added. Also called for each report when the server sends the whole list again.
    virtual void onAddReport(const Report&) {}
    virtual void onNewReport(const Report&) {}  // the server has announced the fight in a push
    virtual void onFightEnded(const Report&) {}
    virtual void onReportReaded(int64_t /*id*/) {}                               // marked as read, or as unread
    virtual void onGetArenaBattleReport(const std::vector<int64_t>& /*ids*/) {}  // the newest first
    virtual void onGetLegionSimpleReport(const std::vector<CityReports>&) {}
    virtual void onGetCityBattleReport(const msg::msgs14022&) {}

protected:
    ~ReportObserver() = default;
};

// Stores the reports of fights (战报) and which of them the player has read. It also shows replays and their results: a
// view only passes the id of a report.
//
//   ReportManager::instance().onGetReportDetailRequest(report.getId());
class ReportManager : public BaseModel<ReportObserver>, public Singleton<ReportManager> {
public:
    ReportManager();
    void clear();

    // --- the reports
    const Report& addReport(const msg::MSGReportSimple& info);  // returns the existing report if the id is known
    const Report* getReport(int64_t id) const;                  // null if the id is unknown
    using Reports = std::vector<const Report*>;
    Reports getReportList(const std::function<bool(const Report&)>& selector = nullptr) const;  // the newest first
    Reports getReportInFighting() const;
    Reports getReportEnded() const;             // the oldest first
    Reports getReportInCity(int cityId) const;  // in order of arrival
    Reports getReportInfightingInCity(int cityId) const;
    bool isCityInFighting(int cityId) const { return !getReportInfightingInCity(cityId).empty(); }

    // --- read reports; stored in a file on this device
    bool isRead(int64_t id) const { return m_readList.contains(id); }
    void setIsRead(int64_t id, bool isRead = true);
    // True if a fight of the player himself has ended and is unread; ignores fights in the arenas.
    bool hasNoRead() const;

    // --- lists
    void onGetReportInfoRequest();  // the player's own fights; at login, the server sends them without a request
    void onGetArenaBattleReportRequest();
    void onGetLegionSimpleReportRequest();
    void onGetCityBattleReportRequest(int cityId);  // fights for a city in the rescue war
    // Requests a report that a player has shared in the chat. The reply opens its details.
    void onGetBattleSimpleReportRequest(int64_t id);

    // --- replays
    void onGetReportDetailRequest(int64_t id);
    void onGetLegionDetailReportRequest(int64_t id);
    void onGetRescueDetailReportRequest(int64_t id);
    // Leaves the battle after a replay. Depending on the fight, this opens for example the arena, a war map or the home
    // screen.
    void leaveReplay() const;

    // Posts the report in the chat after the player has confirmed it.
    void share(int64_t id);

private:
    using ReportPtr = std::shared_ptr<const Report>;

    void onGetReportInfoReply(const msg::msgs10301& list);
    void onGetNewReportNotify(const msg::msgs10303& push);
    void onGetBattleSimpleReportReply(const msg::msgs10304& reply);
    void onGetArenaBattleReportReply(const msg::msgs12210& reply);
    void onGetLegionSimpleReportReply(const msg::msgs13026& list);
    void onGetCityBattleReportReply(const msg::msgs14022& list);
    template <class Request>
    void askDetail(int64_t id);
    template <class Reply>
    void onGetDetailReply(const Reply& reply);

    ReportPtr find(int64_t id) const;
    void showEnd();
    void endFights();

    std::map<int64_t, ReportPtr> m_reports;
    std::map<int64_t, ReportPtr> m_fightReports;          // reports of the rescue war
    std::map<int, std::vector<ReportPtr>> m_cityReports;  // by city
    std::vector<ReportPtr> m_fighting;
    std::set<int64_t> m_readList;

    int64_t m_awaited = 0;  // id of the report whose replay was requested; 0: none
    ReportPtr m_replayed;   // the last replayed report; it remains valid even if m_reports is cleared
    StageFight m_replay;
    Pause m_sharePause{5};
    SecondTick m_tick{[this] { endFights(); }};
};

inline ReportManager& reports() { return ReportManager::instance(); }
