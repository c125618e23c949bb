#pragma once

#include <memory>
#include <set>
#include <vector>

#include "Base/BaseModel.h"
#include "Base/SecondTick.h"
#include "Base/Singleton.h"
#include "Quests/QuestTables.h"
#include "Quests/QuestTypes.h"
#include "proto/Quest.names.h"

// Quests or crusades changed, or one is over.
inline constexpr Event<> daily_achieve_refresh{"daily_achieve_refresh"};
inline constexpr Event<> crusade_info_refresh{"crusade_info_refresh"};

struct DailyAchieveObserver {
    virtual void onDailyAchieveRefresh() {}  // quests and how many were done
    virtual void onGetCrusadeInfo() {}       // crusades and cards
    virtual void onAchieveUpdate() {}        // once a second: countdowns

protected:
    ~DailyAchieveObserver() = default;
};

// A daily quest or a crusade.
struct DailyAchieve {
    int id = 0;
    DailyAchieveState state = DailyAchieveState::kNotStart;
    int64_t endTime = 0;        // on the server's clock
    double duration = 0;        // seconds
    std::vector<int> heroes;    // who is on the crusade
    const DispatchRow* config;  // its row of MissionConfig or CrusadeConfig

    bool isRunning() const { return state == DailyAchieveState::kUpdating; }
    int64_t getLeftTime() const;
    float getProgress() const;  // 0 to 1
};

// The daily quests, which run one at a time, and the daily crusade, which sends heroes out and takes a card each. Both
// change with the server's lists alone.
class DailyAchieveManager : public BaseModel<DailyAchieveObserver>, public Singleton<DailyAchieveManager> {
public:
    using Achieves = std::vector<DailyAchieve>;  // the best first

    DailyAchieveManager();

    // --- quests
    const Achieves& getAllAchieves() const { return m_quests; }
    int getFinishCount() const { return m_finished; }    // today
    int getMaxFinishCount() const { return m_maxADay; }  // 0 before the first list
    int64_t getLeftRefreshTime() const;                  // until a refresh is free
    bool isCanStartAchieve() const;                      // none runs
    bool areQuestsDone() const;                          // each waits for its reward: there is no place for others
    void onGetDailyAchieveRequest();
    void onStartDailyAchieveRequest(int id);
    void onFinishAchieveFastlyRequest(int id);
    void onRefreshDailyAchieveRequest();
    void onGetDailyAchieveRewardRequest(int id);

    // --- the crusade
    const Achieves& getCrusades() const { return m_crusades; }
    const DailyAchieve* getCrusade(int id) const;
    int getCrusadeNum() const { return m_cards; }
    int64_t getNextCardTime() const;        // seconds; 0 when none is to come
    int64_t getCrusadeRefreshTime() const;  // until a refresh is free
    bool isCanRefreshCrusades() const;      // none runs
    bool areCrusadesDone() const;           // as with quests
    bool achieveHasReward() const;          // of a crusade
    std::set<int> getBusyHeroes() const;    // out, or back with a reward that waits
    void onGetCrusadeInfoRequest();         // nothing below its level
    void onGetCrusadeTaskRequest(int id, const std::vector<int>& heroes);
    void onFinishCrusadeRequest(int id);
    void onGetCrusadeRewardRequest(int id);
    void onGetCrusadeRefreshRequest();
    void onGetCrusadeSSvipRequest();  // all cards at once

private:
    void onGetDailyAchieveReply(const msg::msgs10500& reply);
    void onFinishAchieveFastlyReply(const msg::msgs10502& reply);
    void onGetDailyAchieveRewardReply(const msg::msgs10504& reply);
    void onGetCrusadeInfoReply(const msg::msgs10505& reply);
    void onGetCrusadeTaskReply(const msg::msgs10506& reply);
    void onGetCrusadeRefreshReply(const msg::msgs10507& reply);
    void onGetCrusadeSSvipReply(const msg::msgs10508& reply);
    template <class List>
    void setCrusades(const List& records);
    void notifyQuests();
    void notifyCrusades();
    void everySecond();

    Achieves m_quests, m_crusades;
    int m_finished = 0, m_maxADay = 0;
    int64_t m_freeRefresh = 0;  // server times
    int m_cards = 0;
    int64_t m_nextCard = 0, m_freeCrusades = 0;
    int m_askedCrusade = 0;  // in the last request; replies don't name it
    int m_overdue = 0;       // seconds that something has been over without a word from the server
    SecondTick m_tick{[this] { everySecond(); }};
};
