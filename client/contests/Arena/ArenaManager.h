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

// Sent when the server has sent the player's state in the arena.
inline constexpr Event<> refresh_arena_info{"refresh_arena_info"};

// The result of a challenge: the player's ranks before and after it, and the rewards.
struct ArenaResult {
    int oldRank = 0, oldMaxRank = 0;  // 0: no rank
    int curRank = 0, maxRank = 0;
    RewardList rewardList;
};

struct ArenaObserver {
    virtual void onRefreshArenaInfo() {}
    virtual void onRefreshChallengePlayer() {}
    virtual void onSetCardList() {}
    virtual void onBuyChallengeTimes() {}
    virtual void onGetArenaRank(const std::vector<BasePlayer>& /*players*/) {}  // sorted by rank
    virtual void onChallengeArena() {}
    virtual void onClearChallenge() {}
    virtual void onGetArenaPlayerInfo() {}  // the name of the lord with rank 1 has arrived

protected:
    ~ArenaObserver() = default;
};

// The arena (竞技场) with one line-up. Rank 1 is the best. A lord who wins a challenge against a lord with a better
// rank takes over this rank. The server decides whom the player can challenge.
class ArenaManager : public BaseModel<ArenaObserver>, public Singleton<ArenaManager> {
public:
    static constexpr int kMaxFreeChallengeTimes = 5, kBuyOnceTimesNum = 5;  // per day; per purchase
    static constexpr int kMaxRankIndex = 2000;
    // The price for ending the pause between challenges is one diamond for this number of remaining seconds, also in
    // the peak arena.
    static constexpr int kCostClearChallengeCD = 30;
    static int getCostForCd(int64_t seconds) {
        return static_cast<int>((seconds + kCostClearChallengeCD - 1) / kCostClearChallengeCD);
    }
    static int64_t powerOf(const LineUp& lineUp);
    ArenaManager();

    bool isArenaOpened(bool warns = false) const;     // `warns`: shows a tip with the reason if the arena is closed
    int getRankIndex() const { return m_rankIndex; }  // 0: no rank
    int getRankIndexInHistory() const;                // the best rank ever; 0: no rank yet
    LineUp getDefence() const { return lineUpOf(m_cardList); }
    bool hasDefendCards() const { return !getDefence().empty(); }
    int getLeftChallengeTimes() const;
    int getBuyTimes() const { return m_buyTimes; }  // purchases today
    int getCostForBuyChallengeTime() const;         // price of the next purchase
    int64_t getLeftChallengeCd() const;             // remaining seconds of the pause after a challenge; 0: no pause
    // The lords whom the player can challenge.
    const std::vector<BasePlayer>& getChallengePlayers() const { return m_challengePlayers; }
    const std::string& getFirstPlayerName() const { return m_firstPlayerName; }  // "" before the server has sent it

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
    int m_challengeTimes = 0, m_buyTimes = 0;
    int64_t m_nextChallengeTime = 0;  // server time
    std::vector<BasePlayer> m_challengePlayers;
    std::string m_firstPlayerName;
    ArenaResult m_battleResult;
    StageFight m_fight;
};
