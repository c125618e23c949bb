#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "Grades/GameRatingData.h"
#include "Legion/FamilyTypes.h"
#include "RewardItem.h"
#include "Sciences/GameScienceData.h"
#include "proto/Group.names.h"

// Whether somebody may do something.
enum class FamilyGrant {
    kAllowed,
    kDenied,
    kNotApplicable  // the question makes no sense, as giving oneself a post
};

struct FamilyAction {
    int64_t target = 0;                     // to whom it would be done
    FamilyTitle post = FamilyTitle::kNone;  // which one he would be given
};

// One who belongs to the player's legion, or asks to join it.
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
    int getMilitary() const { return m_military; }  // a row of LegionMilitaryConfig; 0: none
    std::string getMilitaryDesc() const;
    void setMilitary(int rank) { m_military = rank; }
    int64_t getScore() const { return m_score; }
    int64_t getContribution() const { return m_contribution; }
    void addContribution(int64_t count) { m_contribution += count; }
    int getVitality() const { return m_vitality; }
    void setVitality(int vitality) { m_vitality = vitality; }
    bool isOnline() const { return m_isOnline; }
    int64_t getLastOnlineTime() const { return m_lastOnlineTime; }  // 0: unknown

    // What his post allows him.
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
    kLevel = 1,  // of the lord
    kTier = 2    // in the ranked match
};

// A legion, as the list of all shows it.
class FamilySimpleModel {
public:
    explicit FamilySimpleModel(const msg::msggroupsimple& info);

    int64_t getId() const { return m_id; }
    const std::string& getName() const { return m_name; }
    int getLevel() const { return m_level; }
    int64_t getScore() const { return m_score; }
    std::string getMemberPeple() const;  // 28/32
    bool isFull() const;

    // What it asks of who wants to join; 0: nothing.
    int getConditionValue(FamilyCondition condition) const;
    bool isQualified() const;  // the player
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

// The player's own legion. Only its manager changes it: FamilyManager::changeFamily().
class FamilyModel : public FamilySimpleModel {
public:
    explicit FamilyModel(const msg::msggroup& info) { update(info); }
    void update(const msg::msggroup& info);

    const std::string& getDescription() const { return m_description; }
    bool getAutoJoin() const { return m_autoJoin; }  // who meets the conditions needs no consent
    int64_t getFunds() const { return m_funds; }
    int64_t getLoong() const { return m_loong; }
    int64_t getAllPower() const { return m_allPower; }
    int getDonationScore() const { return m_donationScore; }  // today's
    const GameRatingData& getRatingData() const { return m_rating; }
    GameRatingData& getRatingData() { return m_rating; }
    const GameScienceData& getScienceData() const { return m_science; }
    GameScienceData& getScienceData() { return m_science; }
    // Whether the player has taken the dividend; so it seems until the server has told.
    bool getBonusState() const { return m_isBonusTaken.value_or(true); }

    // The highest posts first, in them by score.
    const std::vector<FamilyMemberModel>& getMemberList() const { return m_members; }
    const std::vector<FamilyMemberModel>& getAllRequestInfo() const { return m_requests; }
    // Null for somebody else.
    const FamilyMemberModel* getMember(int64_t roleId) const;
    const FamilyMemberModel* getSelfMemberInfo() const;
    const FamilyMemberModel* getLeaderInfo() const;

    // The posts of which there are only so many.
    struct Post {
        FamilyTitle title = FamilyTitle::kNone;
        std::string name;
        int holders = 0, limit = 0;
    };
    std::vector<Post> getTitleList() const;
    bool isReachTitleLimit(FamilyTitle title) const;
    // The military ranks that the legion's grade allows, the highest first.
    struct Military {
        int rank = 0;
        std::string name;
        int holders = 0, limit = 0;
    };
    std::vector<Military> getMilitaryList() const;

    // The score that the next level takes; nothing at the highest one.
    std::optional<int> getNextLevelCond() const;
    bool isLevelUpLocked() const;
    // Its conditions and its declaration as they are, for a request that changes some.
    msg::msgc12108 getSetting() const;
    static void addCondition(msg::msgc12108& setting, FamilyCondition condition, int value);

    // --- changes
    // True when the rest of the legion has changed too: he is new, or has given something.
    bool updateMember(const msg::msggroupmember& info);
    void removeMember(int64_t roleId);
    void removeRequest(int64_t roleId, bool isAccepted);
    void setMemberTitle(int64_t roleId, FamilyTitle title);
    void setMemberMilitary(int64_t roleId, int rank);
    void setAllMemberMilitary(int rank);
    void setSelfVitality(int vitality);
    // A donation of a kind; gives what it has brought.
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
