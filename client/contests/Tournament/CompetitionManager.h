#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "Base/BaseModel.h"
#include "Base/SecondTick.h"
#include "Base/Singleton.h"
#include "LineUp/LineUp.h"
#include "Tournament/CompetitionBracket.h"
#include "proto/BetsHonor.names.h"
#include "proto/type.names.h"
#include "shared/contests/CompetitionCalendar.h"

class Dialog;
class Hero;
class StageFight;

// Sent when the server has sent the champions or has accepted a like for one of them. The red dot of the hall of honour
// (荣誉殿) listens to this event.
inline constexpr Event<> competition_honor_refresh{"competition_honor_refresh"};

// A bet on a match of the tournament.
struct CompetitionBet {
    enum class State {
        kbeforeFight = 1,
        kFightWin,
        kFightFail
    };
    int64_t orderId = 0, roleId = 0;  // roleId: the lord on whom the player bets
    std::string roleName;
    int betNum = 0;   // tokens
    int betType = 0;  // the level of the match: 16, 8, 4 or 2
    State state = State::kbeforeFight;
    int64_t time = 0;
    int index = 0, battleIndex = 1;  // number of the match within its level, and zone
};

struct CompetitionChampion {
    int64_t roleId = 0;  // 0: there is no champion
    std::string roleName;
    int icon = 0;
    bool isLiked = false;  // true if the player has liked this champion
    bool canLike() const { return roleId > 0 && !isLiked; }
};

struct CompetitionObserver {
    virtual void onGetSelfCompetitionInfo() {}
    virtual void onSignUp() {}  // also called when the server has accepted changed line-ups
    virtual void updateTroopData(const TroopList&) {}
    virtual void onCompetionStageChange() {}
    virtual void battlIndexChange() {}  // the player looks at another zone
    virtual void onGetFightInfoWithBattleIndex() {}
    virtual void onGetRankListData(const std::vector<msg::msgauditionroleinfo>& /*the best first*/) {}
    virtual void onGetRoleReportListData(const std::vector<msg::rolereport>&) {}
    virtual void getTeamShortReportInfo(const std::vector<msg::MSGReportSimple>&) {}
    virtual void onGetCrossServer(int /*zones*/) {}
    virtual void onGetBatInfo() {}
    virtual void onBetPlayer(const CompetitionBet&) {}
    virtual void onHonorInfo() {}
    virtual void onHonorInfos() {}
    virtual void onSupportPlayer(int64_t /*roleId*/) {}

protected:
    ~CompetitionObserver() = default;
};

// The weekly tournament (演武争霸). Lords fight with five line-ups each: first in preliminaries, then the best sixteen
// in a knockout. On the next day, the best lords of several servers fight in the cross-server tournament (跨服演武),
// which is divided into zones.
class CompetitionManager : public BaseModel<CompetitionObserver>, public Singleton<CompetitionManager> {
public:
    static constexpr int kTroops = 5;
    CompetitionManager();
    ~CompetitionManager();

    // --- the weekly schedule; unknown until the first reply to onGetSelfInfoRequest()
    bool isOpen(CompetitionType type) const;
    // Returns kbutton for the own server's tournament while the cross-server tournament takes place.
    CompetitionState getNowStage(CompetitionType type = CompetitionType::kOwn) const;
    bool isCrossSever() const { return m_stage && m_stage->type == CompetitionType::kCross; }
    struct Countdown {
        std::string stage;
        int64_t left = 0;
    };
    Countdown getCountdown(CompetitionType type) const;

    // --- the player's participation
    bool getIsSignUp() const { return m_isSignUp; }  // true if the player has signed up and isn't knocked out
    // Returns the draft that the player has saved last, or the line-ups from the server if there is no draft.
    TroopList getMyTroop() const { return m_draft.value_or(m_troops); }
    bool isSubmitted(const TroopList& troops) const { return m_isSignUp && troops == m_troops; }
    // Saves a draft in the client; onSignUpRequest() submits line-ups.
    void reqSaveTroopData(const TroopList& troopList);

    // --- the tournament and the zone that the player looks at
    void setServerType(CompetitionType type) { m_serverType = type; }
    CompetitionType getServerType() const { return m_serverType; }
    int getBattleIndex() const;
    void setNowBattleIndex(int index);
    const CompetitionBracket& getBattleRank() const;

    // --- bets on this tournament
    int getBateState() const;  // the level on which players can bet now; 0: none
    const std::vector<CompetitionBet>& getBetInfo() const { return m_bets; }
    bool canAddTo(const CompetitionBet& bet) const;
    // Returns the player's bet on one of these lords in an undecided match of this level, or null.
    const CompetitionBet* getBetInfoWithRoleIds(const std::vector<int64_t>& roles, int betType) const;
    int getCurentBetNum() const { return m_tokensBought; }
    static int getMaxBetBuyNum();
    int getBetNumLeft() const;
    static int64_t getBetOneCost(int64_t betNum);  // price in diamonds
    // What a bet returns: count and name of an item, as texts.
    using Return = std::pair<std::string, std::string>;
    static Return getSucessBetReturn(int64_t betNum);
    static Return getFailBetReturn(int64_t betNum);

    // --- the champions
    const CompetitionChampion& getHonors() const { return m_champion; }  // champion of the own server
    const std::vector<CompetitionChampion>& getOtherHonors() const { return m_otherChampions; }
    const CompetitionChampion* findHonor(int64_t roleId) const;
    bool isHaveHonorRed() const;

    // --- requests
    void onGetSelfInfoRequest();
    void onSignUpRequest(const TroopList& cardList);
    void onGetTeamInfoRequest();
    void onGetRoleReportInfoRequest();
    void onGetTeamFightDataRequest(bool isTap = false);
    void onGetTeamFightShortReportDataRequest(int level, int index);
    void onGetRankReportDataRequest(int64_t reportId);
    void onGetWarZoneRequest();
    void onGetBatInfoRequest();
    // Places a bet, or adds tokens to the player's bet on the same lord in the same match.
    void onBetPlayerRequest(const CompetitionBet& bet);
    void onHonorInfoRequest();
    void onSupportPlayerRequest(int64_t roleId);

    // Opens an invitation to the tournament if the player can still sign up. Does so only once after each start of the
    // client.
    void showInvite();

private:
    void onGetSelfInfoReply(const msg::msgs14600& reply);
    void onSignUpReply(const msg::msgs14601& reply);
    void onGetTeamFightDataReply(const msg::msgs14604& reply);
    void onGetRankReportDataReply(const msg::msgs14606& reply);
    void onGetBatInfoReply(const msg::msgs14500& reply);
    void onBetPlayerReply(const msg::msgs14501& reply);
    void onHonorInfoReply(const msg::msgs14502& reply);
    void onHonorInfosReply(const msg::msgs14503& reply);
    void onSupportPlayerReply(const msg::msgs14504& reply);
    void listenToBets();

    void refreshStageTime();
    void readTroops(const google::protobuf::RepeatedPtrField<msg::msgformation>& formations);

    std::optional<SecondTick> m_clock;
    const CompetitionTimeConfig* m_stage = nullptr;
    int64_t m_monday = 0;  // server time at which the current week began

    bool m_isSignUp = false, m_isInvited = false;
    TroopList m_troops = TroopList(kTroops);
    std::optional<TroopList> m_draft;

    CompetitionType m_serverType = CompetitionType::kOwn;
    int m_ownZone = 0, m_shownZone = 0;  // zones of the cross-server tournament; 0: none
    std::map<std::pair<CompetitionType, int>, CompetitionBracket> m_brackets;
    std::unique_ptr<StageFight> m_replay;

    std::vector<CompetitionBet> m_bets;
    int m_tokensBought = 0;  // tokens that the player has bought in the current betting stage
    CompetitionChampion m_champion;
    std::vector<CompetitionChampion> m_otherChampions;
};

inline CompetitionManager& tournament() { return CompetitionManager::instance(); }
