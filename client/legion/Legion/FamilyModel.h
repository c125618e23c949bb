#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "Grades/GameRatingData.h"
#include "RewardItem.h"
#include "Sciences/GameScienceData.h"
#include "proto/Group.names.h"
#include "shared/legion/FamilyTypes.h"

// Whether a member may do something.
enum class FamilyGrant {
    kAllowed,
    kDenied,
    kNotApplicable  // the question makes no sense, for example giving a post to oneself
};

// The details of an action, for rights that depend on them.
struct FamilyAction {
    int64_t target = 0;                     // the member whom the action affects
    FamilyTitle post = FamilyTitle::kNone;  // the post that the member would get
};

// A member of the player's legion, or a lord who asks to join it.
class FamilyMemberModel {
public:
    explicit FamilyMemberModel(const msg::msggroupmember& member);
    explicit FamilyMemberModel(const msg::msggrouprequest& request);

    int64_t getId() const { return m_id; }
    const std::string& getName() const { return m_name; }
    int getLevel() const { return m_level; }
    int getIcon() const { return m_icon; }
    int getRankLv() const { return m_rankLv; }  // tier in the ranked match
    FamilyTitle getTitle() const { return m_title; }
    std::string getTitleDesc() const;
    void setTitle(FamilyTitle title) { m_title = title; }
    bool isMengZhu() const { return m_title == FamilyTitle::kMengZhu; }
    int getMilitary() const { return m_military; }  // a row of LegionMilitaryConfig; 0: no rank
    std::string getMilitaryDesc() const;
    void setMilitary(int rank) { m_military = rank; }
    int64_t getScore() const { return m_score; }
    int64_t getContribution() const { return m_contribution; }
    void addContribution(int64_t count) { m_contribution += count; }
    int getVitality() const { return m_vitality; }
    void setVitality(int vitality) { m_vitality = vitality; }
    bool isOnline() const { return m_isOnline; }
    int64_t getLastOnlineTime() const { return m_lastOnlineTime; }  // in server seconds; 0: unknown

    // Returns whether the member's post allows an action.
    FamilyGrant hasPower(FamilyPower power, const FamilyAction& action = {}) const;

private:
    int64_t m_id = 0;
    std::string m_name;
    int m_level = 1, m_icon = 0, m_rankLv = 0;
    FamilyTitle m_title = FamilyTitle::kNone;
    int m_military = 0, m_vitality = 0;
    int64_t m_score = 0, m_contribution = 0, m_lastOnlineTime = 0;
    bool m_isOnline = false;
};

enum class FamilyCondition {
    kLevel = 1,  // level of the lord
    kTier = 2    // tier in the ranked match
};

// A legion in the list of all legions.
class FamilySimpleModel {
public:
    explicit FamilySimpleModel(const msg::msggroupsimple& info);

    int64_t getId() const { return m_id; }
    const std::string& getName() const { return m_name; }
    int getLevel() const { return m_level; }
    int64_t getScore() const { return m_score; }
    std::string getMemberPeple() const;  // for example "28/32"
    bool isFull() const;

    // Returns the value that a lord needs to join the legion; 0: no condition.
    int getConditionValue(FamilyCondition condition) const;
    bool isQualified() const;  // whether the player meets the conditions
    std::string getConditionDesc() const;

protected:
    FamilySimpleModel() = default;
    template <class Info>
    void read(const Info& info);
    template <class Info>
    void readConditions(const Info& info);

    std::string m_name;
    int m_level = 1, m_memberNum = 0;

private:
    int64_t m_id = 0, m_score = 0;
    std::map<int, int> m_conditions;
};

// The player's own legion. Use FamilyManager::changeFamily() to change it, because this notifies the observers.
class FamilyModel : public FamilySimpleModel {
public:
    explicit FamilyModel(const msg::msggroup& info) { update(info); }
    void update(const msg::msggroup& info);

    const std::string& getDescription() const { return m_description; }
    // True if lords who meet the conditions join without being accepted by a member.
    bool getAutoJoin() const { return m_autoJoin; }
    int64_t getFunds() const { return m_funds; }
    int64_t getLoong() const { return m_loong; }
    int64_t getAllPower() const { return m_allPower; }
    int getDonationScore() const { return m_donationScore; }  // score of today's donations
    const GameRatingData& getRatingData() const { return m_rating; }
    GameRatingData& getRatingData() { return m_rating; }
    const GameScienceData& getScienceData() const { return m_science; }
    GameScienceData& getScienceData() { return m_science; }
    // True if the player has taken today's dividend, and until the server has sent the state.
    bool getBonusState() const { return m_isBonusTaken.value_or(true); }

    // Sorted by post, the highest first, and then by score.
    const std::vector<FamilyMemberModel>& getMemberList() const { return m_members; }
    const std::vector<FamilyMemberModel>& getAllRequestInfo() const { return m_requests; }
    // The next three functions return null if there is no such member.
    const FamilyMemberModel* getMember(int64_t roleId) const;
    const FamilyMemberModel* getSelfMemberInfo() const;
    const FamilyMemberModel* getLeaderInfo() const;

    // A post, how many members hold it, and its limit. Plain members can take all places that are left. The table's
    // limit for them is lower, but doesn't count.
    struct Post {
        FamilyTitle title = FamilyTitle::kNone;
        std::string name;
        int holders = 0, limit = 0;
    };
    std::vector<Post> getTitleList() const;
    bool isReachTitleLimit(FamilyTitle title) const;
    // A military rank, how many members hold it, and how many can hold it.
    struct Military {
        int rank = 0;
        std::string name;
        int holders = 0, limit = 0;
    };
    // The ranks that the legion's grade allows, the highest first.
    std::vector<Military> getMilitaryList() const;

    // Returns the score for the next level, or nothing at the highest level.
    std::optional<int> getNextLevelCond() const;
    bool isLevelUpLocked() const;
    // Returns a request with the current conditions and declaration. The caller changes some of them and sends it.
    msg::msgc12108 getSetting() const;
    static void addCondition(msg::msgc12108& setting, FamilyCondition condition, int value);

    // --- changes; use them in FamilyManager::changeFamily()
    // Returns true if the whole legion must be requested again, because the member is new or his contribution has
    // changed.
    bool updateMember(const msg::msggroupmember& info);
    void removeMember(int64_t roleId);
    void removeRequest(int64_t roleId, bool isAccepted);
    void setMemberTitle(int64_t roleId, FamilyTitle title);
    void setMemberMilitary(int64_t roleId, int rank);
    void setAllMemberMilitary(int rank);
    void setSelfVitality(int vitality);
    // Adds a donation to the legion's funds and to the player's contribution, and returns both amounts.
    RewardList addDonateReward(int kind, double factor);
    void addDonationScore(int score) { m_donationScore += score; }
    void costFunds(int64_t count);
    void setName(std::string name) { m_name = std::move(name); }
    void updateCondition(const msg::msgs12108& setting);
    void setBonusState(bool isTaken) { m_isBonusTaken = isTaken; }
    void increaseLevel();

private:
    FamilyMemberModel* findMember(int64_t roleId);
    void arrangeMembers();

    std::string m_description;
    bool m_autoJoin = false;
    int64_t m_funds = 0, m_loong = 0, m_allPower = 0;
    int m_donationScore = 0;
    std::vector<FamilyMemberModel> m_members, m_requests;
    GameRatingData m_rating;
    GameScienceData m_science;
    std::optional<bool> m_isBonusTaken;
};
