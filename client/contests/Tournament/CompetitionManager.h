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
#include "Tournament/CompetitionCalendar.h"
#include "proto/BetsHonor.names.h"
#include "proto/type.names.h"

class Dialog;
class Hero;
class StageFight;

// The champions, or what the player thinks of them, are others now; red dots hear it.
inline constexpr Event<> competition_honor_refresh{"competition_honor_refresh"};

// A bet on a match of the tournament.
struct CompetitionBet {
    enum class State {
        kbeforeFight = 1,
        kFightWin,
        kFightFail
    };
    int64_t orderId = 0, roleId = 0;  // whom the player backs
    std::string roleName;
    int betNum = 0;   // tokens
    int betType = 0;  // the match's level: 16, 8, 4, 2
    State state = State::kbeforeFight;
    int64_t time = 0;
    int index = 0, battleIndex = 1;  // the match within its level, and its zone
};

struct CompetitionChampion {
    int64_t roleId = 0;  // 0: there is none
    std::string roleName;
    int icon = 0;
    bool isLiked = false;  // by the player
    bool canLike() const { return roleId > 0 && !isLiked; }
};

struct CompetitionObserver {
    virtual void onGetSelfCompetitionInfo() {}
    virtual void onSignUp() {}  // or his line-ups were taken over
    virtual void updateTroopData(const TroopList&) {}
    virtual void onCompetionStageChange() {}
    virtual void battlIndexChange() {}  // another zone is on show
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

// The tournament. Sixteen lords fight with five line-ups each for their server, and on the next day the best of many
// servers for all of them, in zones.
class CompetitionManager : public BaseModel<CompetitionObserver>, public Singleton<CompetitionManager> {
public:
    static constexpr int kTroops = 5;
    CompetitionManager();
    ~CompetitionManager();

    // --- the week: nobody knows of it before the server has told how the player takes part
    bool isOpen(CompetitionType type) const;
    // The own server's tournament stays at its end while the other one is fought.
    CompetitionState getNowStage(CompetitionType type = CompetitionType::kOwn) const;
    bool isCrossSever() const { return m_stage && m_stage->type == CompetitionType::kCross; }
    struct Countdown {
        std::string stage;
        int64_t left = 0;
    };
    Countdown getCountdown(CompetitionType type) const;

    // --- the player's part in it
    bool getIsSignUp() const { return m_isSignUp; }  // and he isn't out
    // What he has changed last, else what the server has.
    TroopList getMyTroop() const { return m_draft.value_or(m_troops); }
    bool isSubmitted(const TroopList& troops) const { return m_isSignUp && troops == m_troops; }
    void reqSaveTroopData(const TroopList& troopList);  // here only: onSignUpRequest() submits them

    // --- what is on show: one of both tournaments, and a zone of it
    void setServerType(CompetitionType type) { m_serverType = type; }
    CompetitionType getServerType() const { return m_serverType; }
    int getBattleIndex() const;
    void setNowBattleIndex(int index);
    const CompetitionBracket& getBattleRank() const;

    // --- bets on it
    int getBateState() const;  // the level that one can bet on now; 0: none
    const std::vector<CompetitionBet>& getBetInfo() const { return m_bets; }
    bool canAddTo(const CompetitionBet& bet) const;
    // Undecided, on either of a match's players; null without one.
    const CompetitionBet* getBetInfoWithRoleIds(const std::vector<int64_t>& roles, int betType) const;
    int getCurentBetNum() const { return m_tokensBought; }
    static int getMaxBetBuyNum();
    int getBetNumLeft() const;
    static int64_t getBetOneCost(int64_t betNum);  // in diamonds
    // How much of what so many tokens bring.
    using Return = std::pair<std::string, std::string>;
    static Return getSucessBetReturn(int64_t betNum);
    static Return getFailBetReturn(int64_t betNum);

    // --- the champions
    const CompetitionChampion& getHonors() const { return m_champion; }  // of the own server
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
    // With an order it adds so many tokens to that.
    void onBetPlayerRequest(const CompetitionBet& bet);
    void onHonorInfoRequest();
    void onSupportPlayerRequest(int64_t roleId);

    // Once a run, while lords sign up and the player hasn't: invites him.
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
    int64_t m_monday = 0;  // of the week that the player's part belongs to

    bool m_isSignUp = false, m_isInvited = false;
    TroopList m_troops = TroopList(kTroops);
    std::optional<TroopList> m_draft;

    CompetitionType m_serverType = CompetitionType::kOwn;
    int m_ownZone = 0, m_shownZone = 0;  // of the many servers' tournament; 0: none
    std::map<std::pair<CompetitionType, int>, CompetitionBracket> m_brackets;
    std::unique_ptr<StageFight> m_replay;

    std::vector<CompetitionBet> m_bets;
    int m_tokensBought = 0;  // in this stage
    CompetitionChampion m_champion;
    std::vector<CompetitionChampion> m_otherChampions;
};

inline CompetitionManager& tournament() { return CompetitionManager::instance(); }
