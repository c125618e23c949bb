#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Arena/BasePlayer.h"
#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "Fight/StageFight.h"
#include "LineUp/LineUp.h"
#include "RewardItem.h"
#include "proto/Competitive.names.h"

// The server has told the player's state in the arena anew.
inline constexpr Event<> refresh_arena_info{"refresh_arena_info"};

// What a challenge has changed.
struct ArenaResult {
    int oldRank = 0, oldMaxRank = 0;  // 0: none yet
    int curRank = 0, maxRank = 0;
    RewardList rewardList;
};

struct ArenaObserver {
    virtual void onRefreshArenaInfo() {}
    virtual void onRefreshChallengePlayer() {}
    virtual void onSetCardList() {}
    virtual void onBuyChallengeTimes() {}
    virtual void onGetArenaRank(const std::vector<BasePlayer>& /*players*/) {}  // by place
    virtual void onChallengeArena() {}
    virtual void onClearChallenge() {}
    virtual void onGetArenaPlayerInfo() {}  // who is first

protected:
    ~ArenaObserver() = default;
};

// The arena with one line-up: lords hold numbered places, 1 is the best, and challenge those above them.
class ArenaManager : public BaseModel<ArenaObserver>, public Singleton<ArenaManager> {
public:
    static constexpr int kMaxFreeChallengeTimes = 5, kBuyOnceTimesNum = 5;  // a day, and by each purchase
    static constexpr int kMaxRankIndex = 2000;
    static constexpr int kCostClearChallengeCD = 30;  // seconds of a pause that a diamond ends, in the peak arena too
    static int getCostForCd(int64_t seconds) {
        return static_cast<int>((seconds + kCostClearChallengeCD - 1) / kCostClearChallengeCD);
    }
    static int64_t powerOf(const LineUp& lineUp);
    ArenaManager();

    bool isArenaOpened(bool warns = false) const;     // `warns`: the player is told what it takes
    int getRankIndex() const { return m_rankIndex; }  // the player's place; 0: none yet
    int getRankIndexInHistory() const;                // the best that he ever had; 0: none yet
    int64_t getPower() const { return m_power; }      // of his defence
    LineUp getDefence() const { return lineUpOf(m_cardList); }
    bool hasDefendCards() const { return !getDefence().empty(); }
    int getLeftChallengeTimes() const;
    int getBuyTimes() const { return m_buyTimes; }  // purchases today
    int getCostForBuyChallengeTime() const;         // of the next one
    int64_t getLeftChallengeCd() const;             // seconds; 0: he may fight
    const std::vector<BasePlayer>& getChallengePlayers() const { return m_challengePlayers; }  // whom he may challenge
    const std::string& getFirstPlayerName() const { return m_firstPlayerName; }  // "" before the server has told it

    // --- requests
    void onGetArenaInfoRequest();
    void onRefreshChallengePlayerRequest(bool isTapped = true);
    void onSetCardListRequest(const LineUp& lineUp);
    void onBuyChallengeTimesRequest();
    void onGetArenaRankInfoRequest(int startIndex, int endIndex);
    void onChallengeArenaRequest(const BasePlayer& player, const LineUp& lineUp);
    void onClearChallengeCDRequest();
    void onGetFristRankRoleRequest();

private:
    void onGetArenaInfoReply(const msg::msgs12200& reply);
    void onRefreshChallengePlayerReply(const msg::msgs12201& reply);
    void onSetCardListReply(const msg::msgs12202& reply);
    void onBuyChallengeTimesReply(const msg::msgs12203& reply);
    void onGetArenaRankInfoReply(const msg::msgs12204& reply);
    void onChallengeArenaReply(const msg::msgs12205& reply);
    void onClearChallengeCDReply(const msg::msgs12211& reply);
    void onGetFristRankRoleReply(const msg::msgs12212& reply);
    void showResult(bool isWin) const;

    int m_rankIndex = 0, m_maxRankIndex = 0;
    HeroCardList m_cardList;
    int64_t m_power = 0;
    int m_challengeTimes = 0, m_buyTimes = 0;
    int64_t m_nextChallengeTime = 0;  // server time
    std::vector<BasePlayer> m_challengePlayers;
    std::string m_firstPlayerName;
    ArenaResult m_battleResult;
    StageFight m_fight;
};
