/*
 * Turns the server's messages into legions, members and requests to join, and answers questions
 * about rights, posts, limits and levels by combining this data with the config tables. A full
 * message goes through update(), which calls read() for the part that the list of all legions
 * shares, and then replaces members and requests. Between full messages, small changes edit the
 * same data in place. Changes to the membership or to posts end in arrangeMembers(), which keeps
 * the order of the list and m_memberNum in step with m_members.
 */
#include "Legion/FamilyModel.h"

#include <algorithm>
#include <tuple>

#include "Match/MatchManager.h"
#include "Match/MatchTier.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "Util/FindIn.h"
#include "Util/Number.h"
#include "proto/Group.pb.h"
#include "shared/legion/FamilyPowerConfig.h"
#include "shared/legion/LegionWorth.h"
#include "shared/legion/RatingTables.h"

namespace {

const std::string& nothing() { return Serialize::text("family_none"); }

// Returns the row of a right in LegionWarPowerConfig, or null for the rights in FamilyPowerConfig.
Found<LegionWarPowerConfig, std::string> findWarPower(FamilyPower power) {
    if (power == FamilyPower::kLegionWarChangeCity) return LegionWarPowerConfig::find("legion_war_change_city");
    if (power == FamilyPower::kLegionTechnologyLevelUp) return LegionWarPowerConfig::find("legion_technology_level_up");
    return nullptr;
}

FamilyGrant grant(bool isAllowed) { return isAllowed ? FamilyGrant::kAllowed : FamilyGrant::kDenied; }

}  // namespace

// ---------------------------------------------------------------- members

FamilyMemberModel::FamilyMemberModel(const msg::msggroupmember& member)
    : m_id(member.id()),
      m_name(member.name()),
      m_level(Number::toCount(member.level())),
      m_icon(member.icon()),
      m_rankLv(member.rank_level()),
      m_title(static_cast<FamilyTitle>(member.title())),
      m_military(member.military_rank()),
      m_vitality(Number::toCount(member.active_num())),
      m_score(member.jifen()),
      m_contribution(Number::toAmount(member.contribution())),
      m_lastOnlineTime(member.last_offline_time()),
      m_isOnline(member.on_line()) {}

// A request carries no post, rank or contribution, so these keep their defaults. With kNone as
// title, hasPower() finds no post to judge by until removeRequest() makes the lord a plain member.
FamilyMemberModel::FamilyMemberModel(const msg::msggrouprequest& request)
    : m_id(request.id()),
      m_name(request.name()),
      m_level(Number::toCount(request.level())),
      m_icon(request.icon()),
      m_rankLv(request.rank_level()) {}

std::string FamilyMemberModel::getTitleDesc() const {
    const auto post = FamilyPowerConfig::find(static_cast<int>(m_title));
    return post ? post->title : nothing();
}

std::string FamilyMemberModel::getMilitaryDesc() const {
    const auto rank = LegionMilitaryConfig::find(m_military);
    return rank ? rank->name : nothing();
}

FamilyGrant FamilyMemberModel::hasPower(FamilyPower power, const FamilyAction& action) const {
    // These cases come before the look at the post, because they don't depend on it. The target is
    // compared with the player's id, not with m_id, and 0 means that the caller named no target.
    if (action.target != 0 && action.target == GamePlayer::instance().getPlayerID()) {
        if (power == FamilyPower::kKickOff) return FamilyGrant::kAllowed;  // every member may leave
        if (power == FamilyPower::kAppoint) return FamilyGrant::kNotApplicable;
    }
    if (m_title == FamilyTitle::kNone) return FamilyGrant::kNotApplicable;
    const auto holds = [](const std::vector<int>& posts, FamilyTitle post) {
        return grant(std::ranges::find(posts, static_cast<int>(post)) != posts.end());
    };
    // The rights with a row in LegionWarPowerConfig list the posts that hold them, so the member's
    // own post is looked up there and FamilyPowerConfig isn't asked.
    if (const auto war = findWarPower(power)) return holds(war->power_list, m_title);
    const auto post = FamilyPowerConfig::find(static_cast<int>(m_title));
    if (!post) return FamilyGrant::kDenied;
    if (power != FamilyPower::kAppoint) return grant(post->allows(power));
    // Here the list holds the posts that this member may give away, so the post to be given is
    // looked up, not the member's own. Without a post in the action there is nothing to decide.
    return action.post == FamilyTitle::kNone ? FamilyGrant::kNotApplicable : holds(post->appoint, action.post);
}

// ---------------------------------------------------------------- FamilySimpleModel

template <class Info>
void FamilySimpleModel::read(const Info& info) {
    m_id = info.group_id();
    m_name = info.group_name();
    // Keeps the level between 1 and kFamilyMaxLevel, whatever the server sends, because member
    // limits and table rows are looked up with it.
    m_level = std::clamp(info.level(), 1, kFamilyMaxLevel);
    m_score = Number::toAmount(info.jifen());
    m_memberNum = Number::toCount(info.member_num());
    readConditions(info);
}

template <class Info>
void FamilySimpleModel::readConditions(const Info& info) {
    // Conditions that the server no longer sends must disappear, so the old ones are dropped
    // first.
    m_conditions.clear();
    // Types and values come as two parallel lists. Entries without a partner are ignored, and if a
    // type comes twice, the last value counts.
    for (int i = 0; i < std::min(info.condition_type_size(), info.condition_value_size()); ++i)
        m_conditions[info.condition_type(i)] = info.condition_value(i);
}

FamilySimpleModel::FamilySimpleModel(const msg::msggroupsimple& info) { read(info); }

std::string FamilySimpleModel::getMemberPeple() const {
    return std::to_string(m_memberNum) + "/" + std::to_string(LegionWorth::maxMembersAt(m_level));
}

bool FamilySimpleModel::isFull() const { return m_memberNum >= LegionWorth::maxMembersAt(m_level); }

int FamilySimpleModel::getConditionValue(FamilyCondition condition) const {
    // A negative value counts as no condition, just like 0.
    return std::max(valueIn(m_conditions, static_cast<int>(condition)), 0);
}

bool FamilySimpleModel::isQualified() const {
    // Both conditions must hold. One that isn't set is 0, so it doesn't keep out a player whose
    // level or tier is 0 or more.
    return GamePlayer::instance().getLevel() >= getConditionValue(FamilyCondition::kLevel) &&
           MatchManager::instance().getRankLv() >= getConditionValue(FamilyCondition::kTier);
}

std::string FamilySimpleModel::getConditionDesc() const {
    std::string desc;
    if (const int level = getConditionValue(FamilyCondition::kLevel); level > 0)
        desc = Serialize::format("family_needLevel", level);
    if (const int tier = getConditionValue(FamilyCondition::kTier); tier > 0) {
        if (!desc.empty()) desc += "  ";
        desc += Serialize::format("family_needTier", MatchTier::nameOf(tier));
    }
    return desc;
}

// ---------------------------------------------------------------- the player's legion

void FamilyModel::update(const msg::msggroup& info) {
    // The science data and the state of the dividend aren't part of this message. They are left
    // alone here and survive a refresh.
    read(info);
    m_description = info.desc();
    m_autoJoin = info.auto_join();
    m_funds = Number::toAmount(info.money());
    m_loong = Number::toAmount(info.loong());
    m_allPower = Number::toAmount(info.all_power());
    m_donationScore = Number::toCount(info.donation_score());
    m_members = {info.member_list().begin(), info.member_list().end()};
    // New requests come last, so that they don't move the rows that an officer is tapping.
    std::vector<FamilyMemberModel> requests(info.request_list().begin(), info.request_list().end());
    // Sorts by the position in the old list; a request that isn't in it gets the old size, which
    // puts it last. With old requests A, B and new ones C, B, A, the keys are 2, 1, 0 and the
    // result is A, B, C. The sort is stable, so several new requests keep the server's order.
    // m_requests must stay untouched until this is done.
    std::ranges::stable_sort(requests, {}, [this](const FamilyMemberModel& request) {
        return std::ranges::find(m_requests, request.getId(), &FamilyMemberModel::getId) - m_requests.begin();
    });
    m_requests = std::move(requests);
    arrangeMembers();
    m_rating.init(info.rating());
    m_rating.setScore(Number::toAmount(info.junwei()));
}

void FamilyModel::arrangeMembers() {
    // Replaces the number that read() took from the message, so that isFull() and getTitleList()
    // agree with the list after local changes too.
    m_memberNum = static_cast<int>(m_members.size());
    std::ranges::sort(m_members, [](const FamilyMemberModel& a, const FamilyMemberModel& b) {
        // Scores and ids are swapped between the two sides, so they sort downwards while the
        // title's number sorts upwards. The id settles ties, which keeps the order the same from
        // one sort to the next.
        return std::tuple(a.getTitle(), b.getScore(), b.getId()) < std::tuple(b.getTitle(), a.getScore(), a.getId());
    });
}

const FamilyMemberModel* FamilyModel::getMember(int64_t roleId) const {
    return findIn(m_members, roleId, &FamilyMemberModel::getId);
}
// The cast is sound because this function isn't const, so the list can be changed. The pointer
// leads into m_members: don't use it after arrangeMembers() or after adding or removing a member.
FamilyMemberModel* FamilyModel::findMember(int64_t roleId) { return const_cast<FamilyMemberModel*>(getMember(roleId)); }

const FamilyMemberModel* FamilyModel::getSelfMemberInfo() const {
    return getMember(GamePlayer::instance().getPlayerID());
}

const FamilyMemberModel* FamilyModel::getLeaderInfo() const {
    return findIn(m_members, true, &FamilyMemberModel::isMengZhu);
}

std::vector<FamilyModel::Post> FamilyModel::getTitleList() const {
    std::vector<Post> posts;
    for (const auto& [number, limit] : FamilyLevelConfig::of(getLevel()).title_limit) {
        const auto title = static_cast<FamilyTitle>(number);
        const auto row = FamilyPowerConfig::find(number);
        const int holders = static_cast<int>(std::ranges::count(m_members, title, &FamilyMemberModel::getTitle));
        // The free places plus those that holders of this post already take. With room for 30, 20
        // members and 12 of them plain, this gives 30 - 20 + 12 = 22, as the other 8 hold higher
        // posts.
        const int places = LegionWorth::maxMembersAt(getLevel()) - m_memberNum + holders;
        posts.push_back({title, row ? row->title : "", holders, title == FamilyTitle::kChengYuan ? places : limit});
    }
    return posts;
}

bool FamilyModel::isReachTitleLimit(FamilyTitle title) const {
    // Plain members are left out, since their number is bounded by the size of the legion. A post
    // without an entry for the current level counts as not reached.
    return title < FamilyTitle::kChengYuan &&
           std::ranges::any_of(
               getTitleList(), [title](const Post& post) { return post.title == title && post.holders >= post.limit; });
}

std::vector<FamilyModel::Military> FamilyModel::getMilitaryList() const {
    std::vector<Military> ranks;
    for (const auto& [rank, limit] : m_rating.getRankScoreModel().getConfig().impact) {
        const auto row = LegionMilitaryConfig::find(rank);
        const auto holders = std::ranges::count(m_members, rank, &FamilyMemberModel::getMilitary);
        ranks.push_back({rank, row ? row->name : "", static_cast<int>(holders), limit});
    }
    return ranks;
}

std::optional<int> FamilyModel::getNextLevelCond() const {
    const auto next = FamilyLevelConfig::find(getLevel() + 1);
    return next ? std::optional(next->type) : std::nullopt;
}

bool FamilyModel::isLevelUpLocked() const {
    const auto needed = getNextLevelCond();
    // Reaching the needed score exactly is enough: with 500 needed, 499 is locked and 500 isn't.
    // At the highest level there is no next row, so it stays locked.
    return !needed || getScore() < *needed;
}

void FamilyModel::addCondition(msg::msgc12108& setting, FamilyCondition condition, int value) {
    // A condition that isn't set is left out of the message. Type and value are added together,
    // because the two lists are matched by index.
    if (value <= 0) return;
    setting.add_condition_type(static_cast<int>(condition));
    setting.add_condition_value(value);
}

msg::msgc12108 FamilyModel::getSetting() const {
    msg::msgc12108 setting;
    for (const auto condition : {FamilyCondition::kLevel, FamilyCondition::kTier})
        addCondition(setting, condition, getConditionValue(condition));
    // In this message 1 means on and 2 means off; updateCondition() reads the answer the same way.
    setting.set_auto_(m_autoJoin ? 1 : 2);
    setting.set_desc(m_description);
    return setting;
}

bool FamilyModel::updateMember(const msg::msggroupmember& info) {
    FamilyMemberModel* member = findMember(info.id());
    // Must be worked out before the member is overwritten, as it compares the old contribution
    // with the new one. A change from 100 to 150 returns true; a new level alone returns false.
    const bool isNews = !member || member->getContribution() != info.contribution();
    if (member)
        *member = FamilyMemberModel(info);
    else
        m_members.emplace_back(info);
    arrangeMembers();
    return isNews;
}

void FamilyModel::removeMember(int64_t roleId) {
    std::erase_if(m_members, [roleId](const FamilyMemberModel& member) { return member.getId() == roleId; });
    arrangeMembers();
}

void FamilyModel::removeRequest(int64_t roleId, bool isAccepted) {
    const auto found = std::ranges::find(m_requests, roleId, &FamilyMemberModel::getId);
    if (found == m_requests.end()) return;
    // The lord may already be in the list, for example through updateMember(). Then only the
    // request is removed, so that he isn't listed twice.
    if (isAccepted && !getMember(roleId)) {
        found->setTitle(FamilyTitle::kChengYuan);
        m_members.push_back(*found);
        arrangeMembers();
    }
    m_requests.erase(found);
}

void FamilyModel::setMemberTitle(int64_t roleId, FamilyTitle title) {
    if (FamilyMemberModel* member = findMember(roleId)) member->setTitle(title);
    // The title is the first sort key, so the list must be sorted again. A military rank isn't a
    // key, which is why the setters below don't do this.
    arrangeMembers();
}

void FamilyModel::setMemberMilitary(int64_t roleId, int rank) {
    if (FamilyMemberModel* member = findMember(roleId)) member->setMilitary(rank);
}
void FamilyModel::setAllMemberMilitary(int rank) {
    for (FamilyMemberModel& member : m_members) member.setMilitary(rank);
}
void FamilyModel::setSelfVitality(int vitality) {
    if (FamilyMemberModel* self = findMember(GamePlayer::instance().getPlayerID())) self->setVitality(vitality);
}

RewardList FamilyModel::addDonateReward(int kind, double factor) {
    const auto row = ContributeConfig::find(kind);
    FamilyMemberModel* self = findMember(GamePlayer::instance().getPlayerID());
    // For an unknown kind, or while the player isn't in the member list, nothing changes and the
    // result is empty.
    if (!row || !self) return {};
    // The factor raises only the funds, not the contribution, and never lowers them. With 100 in
    // the row, a factor of 1.5 gives 150, and 0.5 still gives 100.
    const int64_t funds = Number::round(row->funds * std::max(factor, 1.0));
    m_funds += funds;
    self->addContribution(row->contribution);
    return {{kFamilyFunds, funds}, {kFamilyContribution, row->contribution}};
}

void FamilyModel::costFunds(int64_t count) {
    // A cost above the funds is ignored as a whole: with 50 left, a cost of 80 leaves 50.
    if (m_funds >= count) m_funds -= count;
}

// An empty declaration means that it hasn't changed.
void FamilyModel::updateCondition(const msg::msgs12108& setting) {
    readConditions(setting);
    m_autoJoin = setting.auto_() == 1;
    if (!setting.desc().empty()) m_description = setting.desc();
}

// Stops at the same upper limit that read() applies, so a repeated call at the highest level
// changes nothing.
void FamilyModel::increaseLevel() { m_level = std::min(m_level + 1, kFamilyMaxLevel); }
