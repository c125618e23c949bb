#pragma once

#include <memory>
#include <set>
#include <vector>

#include "Base/BaseModel.h"
#include "Base/SecondTick.h"
#include "Base/Singleton.h"
#include "proto/Quest.names.h"
#include "shared/activities/QuestTables.h"
#include "shared/activities/QuestTypes.h"

// Sent when the daily quests or the crusades have changed.
inline constexpr Event<> daily_achieve_refresh{"daily_achieve_refresh"};
inline constexpr Event<> crusade_info_refresh{"crusade_info_refresh"};

struct DailyAchieveObserver {
    virtual void onDailyAchieveRefresh() {}  // the list of daily quests, or getFinishCount()
    virtual void onGetCrusadeInfo() {}       // the crusades, or the number of cards
    virtual void onAchieveUpdate() {}        // every second, for countdowns

protected:
    ~DailyAchieveObserver() = default;
};

// A daily quest or a crusade.
struct DailyAchieve {
    int id = 0;
    DailyAchieveState state = DailyAchieveState::kNotStart;
    int64_t endTime = 0;        // server time in seconds
    double duration = 0;        // seconds
    std::vector<int> heroes;    // the heroes on the crusade; empty for a quest
    const DispatchRow* config;  // the row of MissionConfig or CrusadeConfig

    bool isRunning() const { return state == DailyAchieveState::kUpdating; }
    int64_t getLeftTime() const;
    float getProgress() const;  // 0 to 1
};

// Stores the daily quests (内政) and the crusades (讨伐), and sends their requests. Only one quest can run at a time. A
// crusade needs heroes and one card (出征令).
class DailyAchieveManager : public BaseModel<DailyAchieveObserver>, public Singleton<DailyAchieveManager> {
public:
    using Achieves = std::vector<DailyAchieve>;  // the best quality first

    DailyAchieveManager();

    // --- quests
    const Achieves& getAllAchieves() const { return m_quests; }
    int getFinishCount() const { return m_finished; }    // quests that were started and finished today
    int getMaxFinishCount() const { return m_maxADay; }  // quests per day; 0 until the server has sent the list
    int64_t getLeftRefreshTime() const;                  // seconds until the next free refresh
    bool isCanStartAchieve() const;                      // true if no quest is running
    // True if all quests are done, but their rewards aren't taken; a refresh would change nothing.
    bool areQuestsDone() const;
    void onGetDailyAchieveRequest();
    void onStartDailyAchieveRequest(int id);
    void onFinishAchieveFastlyRequest(int id);
    void onRefreshDailyAchieveRequest();
    void onGetDailyAchieveRewardRequest(int id);

    // --- crusades
    const Achieves& getCrusades() const { return m_crusades; }
    const DailyAchieve* getCrusade(int id) const;
    int getCrusadeNum() const { return m_cards; }
    int64_t getNextCardTime() const;        // seconds until a card is restored; 0 if none is missing
    int64_t getCrusadeRefreshTime() const;  // seconds until the next free refresh
    bool isCanRefreshCrusades() const;      // true if no crusade is running
    bool areCrusadesDone() const;           // like areQuestsDone()
    bool achieveHasReward() const;          // true if the reward of a crusade can be taken
    std::set<int> getBusyHeroes() const;  // heroes on a crusade, also on one that is done but whose reward isn't taken
    void onGetCrusadeInfoRequest();       // does nothing until the player has reached the required level
    void onGetCrusadeTaskRequest(int id, const std::vector<int>& heroes);
    void onFinishCrusadeRequest(int id);
    void onGetCrusadeRewardRequest(int id);
    void onGetCrusadeRefreshRequest();
    void onGetCrusadeSSvipRequest();  // uses all cards at once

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
    int64_t m_freeRefresh = 0;  // server times in seconds, like m_nextCard and m_freeCrusades
    int m_cards = 0;
    int64_t m_nextCard = 0, m_freeCrusades = 0;
    int m_askedCrusade = 0;  // id in the last msgc10502 or msgc10504 for a crusade; the replies don't contain it
    int m_overdue = 0;       // seconds for which a new list from the server has been overdue
    SecondTick m_tick{[this] { everySecond(); }};
};
