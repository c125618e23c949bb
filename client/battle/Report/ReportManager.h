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

// What was fought for one city of the legion war.
struct CityReports {
    int cityId = 0;
    int64_t startTime = 0;              // server seconds
    std::string originGroup, nowGroup;  // the legions that fought: who attacked, who held it
    int count = 0;                      // of fights
    std::vector<int64_t> reports;
};

struct ReportObserver {
    virtual void onAddReport(const Report&) {}  // it wasn't held before
    virtual void onNewReport(const Report&) {}  // the fight has just begun
    virtual void onFightEnded(const Report&) {}
    virtual void onReportReaded(int64_t /*id*/) {}                               // or no longer
    virtual void onGetArenaBattleReport(const std::vector<int64_t>& /*ids*/) {}  // the newest first
    virtual void onGetLegionSimpleReport(const std::vector<CityReports>&) {}
    virtual void onGetCityBattleReport(const msg::msgs14022&) {}

protected:
    ~ReportObserver() = default;
};

// The fights that the player can read about, which of them he has read, and the one road to a replay and back. Whoever
// shows a report asks for its replay by the report's id; the rest happens here:
//
//   ReportManager::instance().onGetReportDetailRequest(report.getId());
class ReportManager : public BaseModel<ReportObserver>, public Singleton<ReportManager> {
public:
    ReportManager();
    void clear();

    // --- the reports
    const Report& addReport(const msg::MSGReportSimple& info);  // one that is held stays as it is
    const Report* getReport(int64_t id) const;                  // null for one that isn't held
    using Reports = std::vector<const Report*>;
    Reports getReportList(const std::function<bool(const Report&)>& selector = nullptr) const;  // the newest first
    Reports getReportInFighting() const;
    Reports getReportEnded() const;             // the oldest first
    Reports getReportInCity(int cityId) const;  // in the order in which they came
    Reports getReportInfightingInCity(int cityId) const;
    bool isCityInFighting(int cityId) const { return !getReportInfightingInCity(cityId).empty(); }

    // --- what has been read; that outlasts the client
    bool isRead(int64_t id) const { return m_readList.contains(id); }
    void setIsRead(int64_t id, bool isRead = true);
    bool hasNoRead() const;  // fights of the player's own, beside those in arenas

    // --- lists
    void onGetReportInfoRequest();  // all; they come by themselves at the login
    void onGetArenaBattleReportRequest();
    void onGetLegionSimpleReportRequest();
    void onGetCityBattleReportRequest(int cityId);  // of the rescue war
    // One that somebody shares; its details open.
    void onGetBattleSimpleReportRequest(int64_t id);

    // --- replays
    void onGetReportDetailRequest(int64_t id);
    void onGetLegionDetailReportRequest(int64_t id);
    void onGetRescueDetailReportRequest(int64_t id);
    // To where the player watched the last one from, as far as he may still be there.
    void leaveReplay() const;

    // Asks the player, then posts it for everybody.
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
    std::map<int64_t, ReportPtr> m_fightReports;          // of the rescue war
    std::map<int, std::vector<ReportPtr>> m_cityReports;  // by city
    std::vector<ReportPtr> m_fighting;
    std::set<int64_t> m_readList;

    int64_t m_awaited = 0;  // the report whose course was asked for
    ReportPtr m_replayed;   // the last one; it is held until the next, whatever happens to the others
    StageFight m_replay;
    Pause m_sharePause{5};
    SecondTick m_tick{[this] { endFights(); }};
};

inline ReportManager& reports() { return ReportManager::instance(); }
