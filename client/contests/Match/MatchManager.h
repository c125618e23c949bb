#pragma once

#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "Match/MatchRoom.h"
#include "WarBoxes/MatchBox.h"
#include "proto/Match.names.h"

struct MatchingConfig;
class Dialog;

// The highest tier that the player ever held has risen; with the one before it.
inline constexpr Event<int> rank_level_history_change{"rank_level_history_change"};
inline constexpr Event<> rank_level_change{"rank_level_change"};                    // a match has changed the tier
inline constexpr Event<> match_daily_reward_changed{"match_daily_reward_changed"};  // the salary was taken
inline constexpr Event<> match_rank_reward_changed{"match_rank_reward_changed"};    // a tier's box was taken
inline constexpr Event<> match_rank_reward_refresh{"match_rank_reward_refresh"};    // the server told of all pay
inline constexpr Event<> match_boxes_changed{"match_boxes_changed"};

struct MatchObserver {
    // --- the ladder
    virtual void onGetMatchInfo() {}
    virtual void onMatchRankLvChanged(int /*old*/, int /*now*/) {}
    virtual void onGetBattleList() {}
    virtual void onGetRewardInfo() {}  // what of the pay was taken
    virtual void onPickUpDailyReward() {}
    virtual void onPickUpLevelReward(int /*tier*/) {}

    // --- the team
    virtual void onApplyTeamMatch() {}  // the player has one of his own
    virtual void onRoomChanged() {}
    virtual void onInviteFriend(int64_t /*id*/) {}
    virtual void onReponseTeamMatch(int64_t /*inviterId*/) {}                     // answered, or refused by the server
    virtual void onExitTeamBattle(int64_t /*targetId*/, int64_t /*sourceId*/) {}  // who left, and by whose hand
    virtual void onDissolveTeam() {}

    // --- war boxes
    virtual void getBoxInfo() {}  // all of them were told anew
    virtual void onAddBox(const MatchBox&) {}
    virtual void onRemoveBox(const MatchBox&) {}
    virtual void onOpenBox(const MatchBox&) {}
    virtual void onUnlockBox(const MatchBox&) {}    // its countdown has begun
    virtual void onFinishBoxCD(const MatchBox&) {}  // it is over, by itself or for diamonds
    virtual void updateTime() {}                    // every second while a box counts down

protected:
    ~MatchObserver() = default;
};

// The ranked match: the player's place on its ladder, what that pays, his team, his war boxes.
class MatchManager : public BaseModel<MatchObserver>, public Singleton<MatchManager> {
public:
    MatchManager();

    // --- the ladder
    int getRankLv() const;            // the player's tier, 0 before the server has told it
    std::string getRankName() const;  // of the player's tier
    int getStar() const { return m_star; }
    int getScore() const { return m_score; }
    int getMaxRankLvInHistory() const;  // the highest that he ever held, 0 before the server has told it
    int getCurSeasonMaxRankLv() const;  // at least 1
    int getSeasonId() const { return m_seasonId; }
    int64_t getSeasonEndTime() const { return m_seasonEndTime; }
    int getHeroResetOpenRankLv() const;
    // What the highest tier that he ever held grants: getPrivilegeNumBy(&MatchingConfig::automaticbuild).
    double getPrivilegeNumBy(double MatchingConfig::* column) const;
    // Whether the war of kings leaves him free for it. If not, he hears why.
    bool checkKingWar() const;
    // How matches ended, by their maps; the player record enters them.
    using Reports = std::map<int64_t, std::shared_ptr<const msg::msgmapresult>>;
    Reports& getBattleReports() { return m_battleReports; }
    void onGetMatchInfoRequest();
    void onGetBattleListRequest();

    // --- its pay: a salary every day, and a box for each tier that was ever reached
    bool isGotDailyReward() const { return m_isGotDailyReward; }
    bool canPickUpLevelReward(int tier) const;
    bool hasGotLevelReward(int tier) const { return m_levelListGotReward.contains(tier); }
    void onPickUpDailyRewardRequest();
    void onPickUpLevelRewardRequest(int tier);

    // --- the team
    const MatchRoom* getRoom() const { return m_room ? &*m_room : nullptr; }
    bool isInRoom() const { return m_room && m_room->getMainRole(); }
    // Without himself; who can be invited now comes first, and other players before those of the computer.
    std::vector<MatchInvite> getCanInviteList(InviteType type) const;
    bool canInvite(const MatchInvite& one) const;  // he is free, and fits the room
    int64_t getInviteLeftTime(int64_t id) const;   // seconds until he can be invited again
    // A team of this kind, or a match alone, which then begins.
    void onApplyTeamMatchRequest(MatchRelationType relation);
    void onReponseTeamMatchRequest(int64_t inviterId, bool isAgreed);
    void onPrepareMatchRequest(bool isReady);
    void onMatchBattleRequest();
    void onExitTeamMatchRequest(int64_t targetId);  // himself, or another member of his team
    void onInviteFriendRequest(int64_t id);
    void onChangeRoomOwnerRequest(int64_t targetId);

    // --- war boxes
    static constexpr int kBoxSlots = 6;
    const std::vector<MatchBox>& getAllBox() const { return m_boxes; }
    bool hasBoxSlot() const { return std::ssize(m_boxes) < kBoxSlots; }
    const MatchBox* getBox(int index) const;  // by its slot; null for an empty one
    // Whether one more may begin to count down. Who has a membership may let several do so.
    bool getIfCanOpen() const;
    bool hasBoxRed() const;
    void onGetBoxInfoRequest();
    void onUnlockBoxRequest(int index);
    void onFinishBoxCDRequest(int index);
    void onOpenBoxRequest(int index);
    // Opens one that is still locked or counts down, for its diamonds: each step when the one before has succeeded.
    void onOpenBoxAtOnceRequest(int index);
    // Those won in the match that was fought last, how many of each quality.
    std::map<int, int> getNewBoxQualityList() const;
    bool knowsNewBoxes() const { return m_collectsNewBoxes; }  // not when the client was started during the match
    // The next showBattleEndReward() tells of them.
    void setEnableShowReward(bool enable) { m_isEnableShowReward = enable; }
    void showBattleEndReward();

private:
    void listenToBoxes();
    void listenToTeams();
    void raiseHighestTier(int tier);
    void askRewardInfo();
    void applyTeam(const msg::msgs11200& reply);
    void takeRoom(const msg::msgroominfo& info);
    void leaveRoom();
    void apply(MatchRelationType relation);
    void beginMatch();
    Dialog* openInvitation();
    void countBoxes();
    void tickBoxes();
    void setEndTime(int index, int64_t endTime);
    void notifyBox(int index, void (MatchObserver::*notice)(const MatchBox&));

    void onGetMatchInfoReply(const msg::msgs11200& reply);
    void onBattleSettlementNotify(const msg::msgs11207& push);
    void onGetBattleListReply(const msg::msgs11214& reply);
    void onPickUpDailyRewardReply(const msg::msgs11215& reply);
    void onPickUpLevelRewardReply(const msg::msgs11216& reply);
    void onGetRewardInfoReply(const msg::msgs11217& reply);

    void onApplyTeamMatchReply(const msg::msgs11201& reply);
    void onRefusal(int64_t id);
    void onReponseTeamMatchReply(const msg::msgs11202& reply);
    void onPrepareMatchReply(const msg::msgs11203& reply);
    void onInvitateMatchNotify(const msg::msgs11205& push);
    void onExitTeamMatchReply(const msg::msgs11206& reply);
    void onRoomChangedNotify(const msg::msgs11208& push);
    void onInviteFriendReply(const msg::msgs11209& reply);

    void onOpenBoxReply(const msg::msgs11211& reply);
    void onGetBoxInfoReply(const msg::msgs11212& reply);
    void onUnlockBoxReply(const msg::msgs11213& reply);
    void onFinishBoxCDReply(const msg::msgs11218& reply);

    int m_rankLv = 0, m_star = 0, m_score = 0;
    int m_maxRankLvInHistory = 0, m_seasonMaxRankLv = 0;
    int m_seasonId = 0;
    int64_t m_seasonEndTime = 0;
    bool m_isGotDailyReward = false;
    std::set<int> m_levelListGotReward;
    Reports m_battleReports;

    std::optional<MatchRoom> m_room;
    std::map<InviteType, std::vector<MatchInvite>> m_invites;
    std::map<int64_t, int64_t> m_invited;                // until when, in server seconds
    std::pair<int64_t, bool> m_answered;                 // who invited, and whether the player comes
    std::optional<MatchRelationType> m_wantedTeam;       // which he asked for, until the server has told of his friends
    bool m_isJoining = false;                            // a team whose room opens once the server has told of it
    std::shared_ptr<const msg::msgs11205> m_invitation;  // the newest
    int64_t m_invitationEnd = 0;

    std::vector<MatchBox> m_boxes;
    std::set<int> m_countingSlots;
    std::vector<int> m_newBoxIds;
    bool m_hasBoxInfo = false, m_collectsNewBoxes = false;
    bool m_isEnableShowReward = false;
    int m_atOnce = 0;  // the slot whose box is opened for diamonds
};
