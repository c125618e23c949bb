#pragma once

#include <cstdint>
#include <set>
#include <string>
#include <vector>

#include "Util/DayWindow.h"
#include "proto/Group1.names.h"
#include "shared/legion/LegionAbossTables.h"

// The phases of a day. Free draws begin when the fights end, and paid draws a little later. Both are possible until
// midnight, so kMoneyLuckyDraw doesn't occur.
enum class LegionAbossPhase {
    kNotStart = 0,
    kOpen = 1,  // the time for summoning and fighting the boss
    kFreeLuckyDraw = 2,
    kMoneyLuckyDraw = 3
};

// The activity boss of a legion (活动首领, 南蛮入侵). The leader or vice leader can summon him when the members have
// earned enough activity points in this week. The number of fighters and their damage decide the level of the reward
// pool (奖池), from which the members draw in the evening.
class LegionAbossData {
public:
    // A reward in the pool, and how many times it can still be drawn.
    struct Reward {
        const LegionActiveItemConfig* row = nullptr;
        int remainNum = 0;
    };
    struct Record {
        int64_t time = 0;  // server seconds
        std::string name;  // name of the member who drew the reward
        const LegionActiveItemConfig* row = nullptr;
    };
    struct Drawer {
        std::string name;
        int rank = 0, icon = 0, times = 0;
    };

    static const LegionActiveBossConfig& getConfig() { return LegionActiveBossConfig::rows().front(); }

    // --- data from the server
    bool getIsOpen() const { return m_isOpen; }
    int getCurActive() const { return m_curActive; }
    int getMaxActive() const { return m_maxActive; }  // activity points that the next summoning requires
    int getLeftOpenNum() const;                       // how often the boss can still be summoned this week
    int getMaxOpenNum() const { return m_maxOpenNum; }
    int getMyLeftPlayNum() const;
    int getMyMaxPlayNum() const { return m_maxMyPlayNum; }
    int getAllPeople() const { return m_allPeople; }  // members who have fought the boss
    int64_t getAllDamage() const { return m_allDamage; }
    int getRewardPoolLv() const;
    const std::vector<Reward>& getRewardPool() const { return m_rewardPool; }
    int getRewardLeftNum() const;
    int getRewardAllNum() const;
    int getLeftFreeNum() const { return m_leftFreeNum; }
    const std::vector<Record>& getRecord() const { return m_record; }  // the newest first
    // The member with the most draws first.
    const std::vector<Drawer>& getLuckyDrawTimesList() const { return m_luckyDrawTimesList; }
    bool isHeroUsed(int64_t uid) const { return m_usedHeroList.contains(uid); }

    void handlerLegionAbossInfoMsg(const msg::msgs12160& info);
    void handlerLegionAbossRoleInfoMsg(const msg::msgs12161& info);
    void handlerLegionAbossChallengeMsg(const msg::msgs12163& reply);
    void handlerLegionAbossLuckyDrawMsg(const msg::msgs12164& reply);

    // --- rights and times
    static bool checkUnlock(bool isTips);  // with isTips, a tip explains what is missing
    static bool isHaveOpenPower();
    static DayWindow getCanOpenTime();
    static DayWindow getCanFreeLuckyDrawTime();
    static DayWindow getCanMoneyLuckyDrawTime();
    static bool isAtOpenTime() { return isNow(getCanOpenTime()); }
    static bool isAtFreeLuckyDrawTime() { return isNow(getCanFreeLuckyDrawTime()); }
    static bool isAtMoneyLuckyDrawTime() { return isNow(getCanMoneyLuckyDrawTime()); }
    static LegionAbossPhase calculatePhase();
    // Return texts such as "开启时间 10:00-20:00".
    static std::string getOpenTimeTips();
    static std::string getFreeLuckyDrawTimeTips();
    static std::string getMoneyLuckyDrawTimeTips();

private:
    static bool isNow(const DayWindow& window);
    template <class Message>
    void updateHoard(const Message& message);
    template <class Message>
    void updateRecord(const Message& message);

    bool m_isOpen = false;
    int m_curActive = 0, m_maxActive = 1;
    int m_useOpenNum = 0, m_maxOpenNum = 1;
    int m_useMyPlayNum = 0, m_maxMyPlayNum = 1;
    int m_allPeople = 0;
    int64_t m_allDamage = 0;
    std::vector<Reward> m_rewardPool;
    std::vector<Drawer> m_luckyDrawTimesList;
    int m_leftFreeNum = 0;
    std::vector<Record> m_record;
    std::set<int64_t> m_usedHeroList;
};
