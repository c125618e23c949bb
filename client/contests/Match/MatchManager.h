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

// Sent when the player has reached a higher tier than ever before. The argument is his previous highest tier.
inline constexpr Event<int> rank_level_history_change{"rank_level_history_change"};
inline constexpr Event<> rank_level_change{"rank_level_change"};  // the tier has changed after a match
// The player has taken his daily salary.
inline constexpr Event<> match_daily_reward_changed{"match_daily_reward_changed"};
// Sent when the player has taken the reward box of a tier, when the server has sent his tier, and when the rewards for
// recharges in the season have changed.
inline constexpr Event<> match_rank_reward_changed{"match_rank_reward_changed"};
// The server has sent which rewards are taken.
inline constexpr Event<> match_rank_reward_refresh{"match_rank_reward_refresh"};
inline constexpr Event<> match_boxes_changed{"match_boxes_changed"};

struct MatchObserver {
    // --- tier and rewards
    virtual void onGetMatchInfo() {}
    virtual void onMatchRankLvChanged(int /*old*/, int /*now*/) {}
    virtual void onGetBattleList() {}
    virtual void onGetRewardInfo() {}  // the server has sent which rewards are taken
    virtual void onPickUpDailyReward() {}
    virtual void onPickUpLevelReward(int /*tier*/) {}

    // --- the team
    virtual void onApplyTeamMatch() {}  // the player's team exists now
    virtual void onRoomChanged() {}
    virtual void onInviteFriend(int64_t /*id*/) {}
    // The server has accepted or refused the player's answer.
    virtual void onReponseTeamMatch(int64_t /*inviterId*/) {}
    // The member who left, and who caused it: the leader, or the member himself.
    virtual void onExitTeamBattle(int64_t /*targetId*/, int64_t /*sourceId*/) {}
    virtual void onDissolveTeam() {}

    // --- war boxes
    virtual void getBoxInfo() {}  // the complete list has arrived
    virtual void onAddBox(const MatchBox&) {}
    virtual void onRemoveBox(const MatchBox&) {}
    virtual void onOpenBox(const MatchBox&) {}
    virtual void onUnlockBox(const MatchBox&) {}    // the countdown has started
    virtual void onFinishBoxCD(const MatchBox&) {}  // the countdown has ended, by itself or for diamonds
    virtual void updateTime() {}                    // called every second while a countdown is running

protected:
    ~MatchObserver() = default;
};

// The match (争霸赛): the player's tier, its rewards, his team and his war boxes.
class MatchManager : public BaseModel<MatchObserver>, public Singleton<MatchManager> {
public:
    MatchManager();

    // --- tier
    int getRankLv() const;            // the player's tier (官职); 0 before the server has sent it
    std::string getRankName() const;  // name of the player's tier
    int getStar() const { return m_star; }
    int getScore() const { return m_score; }
    int getMaxRankLvInHistory() const;  // the highest tier ever; 0 before the server has sent it
    int getCurSeasonMaxRankLv() const;  // the highest tier of this season; at least 1
    int getSeasonId() const { return m_seasonId; }
    int64_t getSeasonEndTime() const { return m_seasonEndTime; }
    int getHeroResetOpenRankLv() const;
    // Returns the value of a privilege at the player's highest tier ever:
    // getPrivilegeNumBy(&MatchingConfig::automaticbuild).
    double getPrivilegeNumBy(double MatchingConfig::* column) const;
    // Returns true if the emperor war (皇帝战) doesn't keep the player from matches. Otherwise shows a tip with the
    // reason.
    bool checkKingWar() const;
    // The results of matches by map id. GamePlayer::onMatchEndNotify() and the reply to onGetBattleListRequest() add
    // them.
    using Reports = std::map<int64_t, std::shared_ptr<const msg::msgmapresult>>;
    Reports& getBattleReports() { return m_battleReports; }
    void onGetMatchInfoRequest();
    void onGetBattleListRequest();

    // --- rewards: a salary every day, and a box for each tier that the player has reached
    bool isGotDailyReward() const { return m_isGotDailyReward; }
    bool canPickUpLevelReward(int tier) const;
    bool hasGotLevelReward(int tier) const { return m_levelListGotReward.contains(tier); }
    void onPickUpDailyRewardRequest();
    void onPickUpLevelRewardRequest(int tier);

    // --- the team
    const MatchRoom* getRoom() const { return m_room ? &*m_room : nullptr; }
    bool isInRoom() const { return m_room && m_room->getMainRole(); }
    // Returns the player's friends, or the other members of his legion. Those for whom canInvite() is true are first.
    std::vector<MatchInvite> getCanInviteList(InviteType type) const;
    // True if this lord is online, isn't in another match, has the right level and isn't a member yet.
    bool canInvite(const MatchInvite& one) const;
    int64_t getInviteLeftTime(int64_t id) const;  // seconds until this lord can be invited again
    // Requests a team of this kind. With kSingle, the match starts immediately without a team.
    void onApplyTeamMatchRequest(MatchRelationType relation);
    void onReponseTeamMatchRequest(int64_t inviterId, bool isAgreed);
    void onPrepareMatchRequest(bool isReady);
    void onMatchBattleRequest();
    void onExitTeamMatchRequest(int64_t targetId);  // the player himself, or another member of his team
    void onInviteFriendRequest(int64_t id);
    void onChangeRoomOwnerRequest(int64_t targetId);

    // --- war boxes
    static constexpr int kBoxSlots = 6;
    const std::vector<MatchBox>& getAllBox() const { return m_boxes; }
    bool hasBoxSlot() const { return std::ssize(m_boxes) < kBoxSlots; }
    const MatchBox* getBox(int index) const;  // `index` is the slot; null if the slot is empty
    // Returns true if the countdown of another box can start. Membership cards allow several countdowns at the same
    // time.
    bool getIfCanOpen() const;
    bool hasBoxRed() const;
    void onGetBoxInfoRequest();
    void onUnlockBoxRequest(int index);
    void onFinishBoxCDRequest(int index);
    void onOpenBoxRequest(int index);
    // Opens a box immediately. If its countdown hasn't ended, this costs diamonds and takes up to three requests. Each
    // of them is sent after the previous one has succeeded.
    void onOpenBoxAtOnceRequest(int index);
    // Returns the number of boxes won in the last match, by quality.
    std::map<int, int> getNewBoxQualityList() const;
    // False if the client wasn't running when the match ended, and so can't tell which boxes are new.
    bool knowsNewBoxes() const { return m_collectsNewBoxes; }
    // If true, the next call of showBattleEndReward() shows the new boxes.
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
    std::map<int64_t, int64_t> m_invited;  // key: lord's id; value: server time when he can be invited again
    std::pair<int64_t, bool> m_answered;   // id of the leader of the inviting team, and the player's answer
    // The team that the player has requested; waits for the current list of his friends.
    std::optional<MatchRelationType> m_wantedTeam;
    bool m_isJoining = false;  // true while the client waits for the team that the player joins
    std::shared_ptr<const msg::msgs11205> m_invitation;  // the latest invitation
    int64_t m_invitationEnd = 0;

    std::vector<MatchBox> m_boxes;
    std::set<int> m_countingSlots;
    std::vector<int> m_newBoxIds;
    bool m_hasBoxInfo = false, m_collectsNewBoxes = false;
    bool m_isEnableShowReward = false;
    int m_atOnce = 0;  // slot of the box that is being opened for diamonds; 0: none
};
