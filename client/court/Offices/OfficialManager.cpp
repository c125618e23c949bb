/*
 * Keeps the client's copy of the court and links the dialogs to the server. Sending a request
 * leaves the court data as they are; they change when a reply or push arrives or when a prison
 * term runs out. Handlers that store data do so before they call observers or send
 * official_change, so whoever reacts reads the new state. The player's own office is derived from
 * the list of officials, and the questions about bows, salary, beatings and gifts are answered
 * from the stored counters and lists.
 */
#include "Offices/OfficialManager.h"

#include <algorithm>
#include <array>
#include <nlohmann/json.hpp>
#include <set>

#include "Legion/FamilyManager.h"
#include "Net/Socket.h"
#include "Player/DayEvents.h"
#include "Player/GamePlayer.h"
#include "Player/InitData.h"
#include "Player/PlayerFile.h"
#include "Scene.h"
#include "Serialize.h"
#include "UI/PopDialogManager.h"
#include "Util/FindIn.h"
#include "Util/ServerDate.h"
#include "Util/Text.h"
#include "Util/TextCheck.h"

namespace {

constexpr PlayerFile kNotices{"OfficialManager"};  // notices that were already shown; key: time of the event

// Asking also marks the event as shown, so a second call with the same time returns false. Call it
// last in a condition, when all other reasons to show the notice are met; otherwise the notice is
// lost.
bool isNewNotice(int64_t time) {
    const std::string key = std::to_string(time);
    if (kNotices.get(key, false)) return false;
    kNotices.set(key, true);
    return true;
}

// The notice is bound to the scene that is current at the time of this call.
void showNotice(const std::string& dialog, std::shared_ptr<nlohmann::json> arg = nullptr) {
    PopDialogManager::instance().addPopDialog({.name = dialog,
                                               .arg = std::move(arg),
                                               .level = DialogLevel::kSecLevel,
                                               .scenes = {g_scene->getName()},
                                               .bCheck = true});
}

}  // namespace

OfficialManager::OfficialManager() {
    // The full data are requested once the initial data are there and again on a new day, when the
    // daily counters need fresh values.
    listen(init_data_finish, &OfficialManager::onGetOfficialInfoRequest);
    listen(day_passed, &OfficialManager::onGetOfficialInfoRequest);
    // This handler and onSearchReply() call isRefused() themselves, because they also have work to
    // do when the server refuses. The handlers registered with listenReply() contain no such
    // check.
    listen(&OfficialManager::onGetOfficialInfoReply);
    listenReply(&OfficialManager::onModifyCountryNameReply);
    listenReply(&OfficialManager::onModifyOfficialReply);
    listenReply(&OfficialManager::onGetGiftReply);
    listenReply(&OfficialManager::onGetRewardReply);
    listenReply(&OfficialManager::onModifyPrisonReply);
    listenReply(&OfficialManager::onHitPrisonReply);
    listen(&OfficialManager::onSearchReply);
    listen(&OfficialManager::onRefreshPrisson);
}

// ---------------------------------------------------------------- requests

void OfficialManager::onGetOfficialInfoRequest() { Socket::instance().send(msg::msgc13300()); }

void OfficialManager::onModifyCountryNameRequest(const std::string& name) {
    Socket::instance().sendAndLock<msg::msgc13301>([&](auto& request) { request.set_country_code(name); });
}

void OfficialManager::onModifyOfficialRequest(OfficialSearchType kind, int64_t roleId, int office) {
    Socket::instance().sendAndLock<msg::msgc13302>([&](auto& request) {
        request.set_op_type(static_cast<int>(kind));
        request.set_role_id(roleId);
        // Without an office the field stays unset in the message, rather than being sent as 0.
        if (office) request.set_official_id(office);
    });
}

void OfficialManager::onGetGiftRequest(int giftId, int64_t roleId, const std::string& name) {
    Socket::instance().sendAndLock<msg::msgc13303>([&](auto& request) {
        request.set_gift_id(giftId);
        request.set_role_id(roleId);
        request.set_name(name);
    });
}

void OfficialManager::onGetRewardRequest(OfficialSearchType kind, int office) {
    Socket::instance().sendAndLock<msg::msgc13304>([&](auto& request) {
        request.set_op_type(static_cast<int>(kind));
        if (office) request.set_type_id(office);
    });
}

void OfficialManager::onModifyPrisonRequest(int cell, int64_t roleId) {
    Socket::instance().sendAndLock<msg::msgc13305>([&](auto& request) {
        request.set_id(cell);
        request.set_role_id(roleId);
    });
}

void OfficialManager::onHitPrisonRequest(int cell) {
    Socket::instance().sendAndLock<msg::msgc13306>([&](auto& request) { request.set_id(cell); });
}

// The server doesn't reply if it refuses the purchase. The player can then buy again when the requested data of the
// court have arrived.
void OfficialManager::onGetBuyHitTimeRequest(int cell) {
    // The purchase is sent without a lock, so this flag is what stops a second tap from buying
    // twice. Both onHitPrisonReply() and onGetOfficialInfoReply() clear it, whichever comes first.
    if (m_isBuyingHit) return;
    m_isBuyingHit = true;
    Socket::instance().send<msg::msgc13308>([&](auto& request) { request.set_id(cell); });
    onGetOfficialInfoRequest();
}

void OfficialManager::onSearchRequest(OfficialSearchType purpose, const std::string& name) {
    constexpr int kLongest = 7;
    if (name.empty()) {
        g_scene->showTipByKey("tip_5_c");
        return;
    }
    const int length = Text::utf8Len(name);
    // Length is counted in characters, not bytes: 7 Chinese characters pass and 8 are refused. A
    // name is also refused if filterSpecChars() changes its length.
    if (length > kLongest || Text::utf8Len(filterSpecChars(name)) != length) {
        g_scene->showTipByKey("tip_2_c");
        return;
    }
    Socket::instance().sendAndLock<msg::msgc13307>([&](auto& request) {
        request.set_op_type(static_cast<int>(purpose));
        request.set_name(name);
    });
}

// ---------------------------------------------------------------- replies

void OfficialManager::onGetOfficialInfoReply(const msg::msgs13300& reply) {
    // Cleared before the check for a refusal, so that a refused request can't block purchases for
    // good.
    m_isBuyingHit = false;
    // After a refusal the old data stay in place and nobody is notified.
    if (isRefused(reply)) return;
    m_country = reply.emperor_info();
    setPrisoners(reply.perisoner_list());
    setOfficialList(reply.member_list());
    m_salaryTimes = reply.salary_times();
    for (const auto& worship : reply.worship_times()) m_worshipTimes[worship.type_id()] = worship.worship_times();
    m_hitCount = reply.hit_times();
    m_leftHits = reply.left_hit_times();
    m_gifts = {reply.gift_list().begin(), reply.gift_list().end()};
    m_giftRecords = {reply.record_list().begin(), reply.record_list().end()};
    notifyObservers(&OfficialObserver::onGetOfficialInfo);
    EventDispatcher::instance().dispatcher(official_change);
}

void OfficialManager::onModifyCountryNameReply(const msg::msgs13301& reply) {
    // Without a stored name entry there is nothing to update, and the reply is dropped. Observers
    // get no call for a new name; views learn of it through official_change.
    if (!m_country.has_contry_code_info()) return;
    *m_country.mutable_contry_code_info() = reply.country_code_info();
    EventDispatcher::instance().dispatcher(official_change);
}

void OfficialManager::onModifyOfficialReply(const msg::msgs13302& reply) {
    // This also updates the player's own office, so after the throne is handed over myIsEmperor()
    // already gives the new answer when the observers are called.
    setOfficialList(reply.member_list());
    m_country = reply.emperor_info();
    notifyObservers(&OfficialObserver::onModifyOfficial, static_cast<OfficialSearchType>(reply.op_type()));
    EventDispatcher::instance().dispatcher(official_change);
}

void OfficialManager::onGetGiftReply(const msg::msgs13303& reply) {
    setOfficialList(reply.member_list());
    m_gifts = {reply.gift_list().begin(), reply.gift_list().end()};
    m_giftRecords = {reply.record_list().begin(), reply.record_list().end()};
    notifyObservers(&OfficialObserver::onGetGift);
    EventDispatcher::instance().dispatcher(official_change);
}

void OfficialManager::onGetRewardReply(const msg::msgs13304& reply) {
    const auto kind = static_cast<OfficialSearchType>(reply.op_type());
    // The same field of the reply feeds different counters: for a salary the single salary
    // counter, for a bow the counter of the office in type_id. For other kinds no counter changes.
    if (kind == OfficialSearchType::kSalary) m_salaryTimes = reply.left_times();
    if (kind == OfficialSearchType::kBow) m_worshipTimes[reply.type_id()] = reply.left_times();
    g_scene->showReward(rewardsOf(reply.reward_list()));
    notifyObservers(&OfficialObserver::onGetReward, kind);
    EventDispatcher::instance().dispatcher(official_change);
}

void OfficialManager::onModifyPrisonReply(const msg::msgs13305& reply) {
    // The entry is keyed by role, so jailing the same lord again replaces his old entry. An
    // expired prisoner of the same cell may remain until the next tick; getPrisonWithPrisonId()
    // skips him.
    m_prisoners[reply.prisoner().role_id()] = reply.prisoner();
    notifyObservers(&OfficialObserver::onModifyPrison);
    EventDispatcher::instance().dispatcher(official_change);
}

void OfficialManager::onHitPrisonReply(const msg::msgs13306& reply) {
    m_isBuyingHit = false;
    m_hitCount = reply.hit_times();
    m_leftHits = reply.left_hit_times();
    notifyObservers(&OfficialObserver::onHitPrison, reply.id());
    EventDispatcher::instance().dispatcher(official_change);
    g_scene->showReward(rewardsOf(reply.reward_list()));
}

void OfficialManager::onSearchReply(const msg::msgs13307& reply) {
    const auto purpose = static_cast<OfficialSearchType>(reply.op_type());
    // A result counts as found if there is no error and the role id isn't 0.
    const bool isFound = reply.err_code() == 0 && reply.member().role_id() != 0;
    // Observers are called even without a result, so a view can clear its old one. The pointer
    // leads into the reply, so an observer that keeps the lord must copy him.
    notifyObservers(&OfficialObserver::onSearchPlayer, isFound ? &reply.member() : nullptr, purpose);
    // If the server has refused the search, isRefused() shows the reason instead.
    if (!isRefused(reply) && !isFound) g_scene->showTipByKey("friend_SearchPanel_1");
}

void OfficialManager::onRefreshPrisson(const msg::msgs13309& push) {
    // The push carries the whole list, which replaces the stored one.
    setPrisoners(push.perisoner_list());
    notifyPrisoners();
}

void OfficialManager::notifyPrisoners() {
    notifyObservers(&OfficialObserver::onRefreshPrisson);
    EventDispatcher::instance().dispatcher(official_change);
}

// Releases prisoners whose time is over. The server doesn't send a message about this.
void OfficialManager::freePrisoners() {
    // Called by the second tick. Observers hear about it if at least one prisoner was removed;
    // otherwise the views would redraw each second for nothing.
    if (std::erase_if(m_prisoners, [](const auto& entry) { return !checkIsOnPrison(entry.second); }) > 0)
        notifyPrisoners();
}

void OfficialManager::setOfficialList(const MemberList& members) {
    // Replacing the list invalidates pointers from getPowerWithOfficialId() and getHolder(), so
    // don't keep them across a reply.
    m_officials = {members.begin(), members.end()};
    // The own office has to follow the list at once. A player who isn't in it gets id 0, which
    // means no office.
    m_power = GameOfficialPosition(getPowerWithPlayerId(GamePlayer::instance().getPlayerID()).id());
}

void OfficialManager::setPrisoners(const PrisonerList& prisoners) {
    // Prisoners missing from the new list must disappear. Pointers from getPrisonWithPrisonId()
    // become invalid here.
    m_prisoners.clear();
    for (const auto& prisoner : prisoners) m_prisoners[prisoner.role_id()] = prisoner;
}

// ---------------------------------------------------------------- the emperor and his country

std::string OfficialManager::getCountryName() const {
    // A time of 0 means that there is no emperor, and so no name.
    if (!m_country.time()) return {};
    const auto& name = m_country.contry_code_info();
    // During the day after effective_time the name comes from country_code2, before and after that
    // from country_code.
    return checkCountryNameIsEffect(name.effective_time()) ? name.country_code2() : name.country_code();
}

bool OfficialManager::checkCountryNameIsEffect(int64_t time) {
    // Both ends are excluded. With time = 1000 the result is false at 1000, true from 1001 and
    // false again at 1000 + kDaySeconds. A time of 0 is never in effect.
    return time && time < serverTime() && serverTime() < time + kDaySeconds;
}

// Shows at most one notice per call, and the new name goes first. If there is also a new emperor,
// his notice comes with the next call.
bool OfficialManager::showEditPanel() {
    if (!m_country.time()) return false;
    const int64_t proclaimed = m_country.contry_code_info().effective_time();
    // The order matters: isNewNotice() marks the edict as shown, so it may run only if the name is
    // in effect.
    if (checkCountryNameIsEffect(proclaimed) && isNewNotice(proclaimed)) {
        showNotice("Official.OfficialEdictPanel",
                   std::make_shared<nlohmann::json>(nlohmann::json{{"types", "kcreateInfor"}}));
        return true;
    }
    // There is no notice about an emperor who got the throne before the player's lord was created.
    if (m_country.time() < GamePlayer::instance().getRoleCreateTime() || !isNewNotice(m_country.time())) return false;
    showNotice("Official.OfficialNewEmperor");
    return true;
}

// ---------------------------------------------------------------- offices

OfficialManager::Powers OfficialManager::getAllPower(std::optional<OfficialSearchType> purpose) const {
    Powers powers;
    // These pointers lead into m_officials, which doesn't change during this method.
    std::map<int64_t, const msg::msgmember*> holders;
    for (const auto& holder : m_officials) {
        if (!holder.id()) continue;
        powers.offices[holder.id()] = holder;
        // A vacant office stays in the result but gets no entry here, since its role id is 0.
        if (holder.role_id()) holders[holder.role_id()] = &holder;
    }

    // The player may have no legion. Then the result holds the offices without members.
    const FamilyModel* family = FamilyManager::instance().getMyFamily();
    const std::array courts{OfficialType::kEmperor, OfficialType::kWenWang, OfficialType::kWuWang};
    const bool isAtCourt = family && std::ranges::any_of(courts, [&](int office) {
                               const auto found = powers.offices.find(office);
                               return found != powers.offices.end() && found->second.group_id() == family->getId();
                           });
    if (!isAtCourt) return powers;

    std::set<int64_t> gifted;
    for (const auto& record : m_giftRecords) gifted.insert(record.role_id());
    for (const auto& member : family->getMemberList()) {
        auto& row = powers.members.emplace_back();
        // Members without an office keep id 0 and times 0, the defaults of the message.
        if (const auto holder = holders.find(member.getId()); holder != holders.end()) {
            row.set_id(holder->second->id());
            row.set_times(holder->second->times());
        }
        row.set_role_id(member.getId());
        row.set_group_id(family->getId());
        row.set_name(member.getName());
        row.set_level(member.getLevel());
        row.set_icon(member.getIcon());
        row.set_title(static_cast<int>(member.getTitle()));
        // Here reward_times is a mark and not a count: 1 for a lord with any gift in the records,
        // even after several gifts. checkHaveGift() tests it for 0.
        row.set_reward_times(gifted.contains(member.getId()) ? 1 : 0);
    }
    // Low values come first: for kConfer members without an office, for kGift those without a
    // gift, otherwise the lowest title. The sort is stable, so equal members keep the legion's
    // order. For gifts, A (1), B (0), C (0) becomes B, C, A.
    std::ranges::stable_sort(powers.members, {}, [purpose](const msg::msgmember& row) {
        return purpose == OfficialSearchType::kConfer ? row.id()
               : purpose == OfficialSearchType::kGift ? row.reward_times()
                                                      : row.title();
    });
    return powers;
}

const msg::msgmember* OfficialManager::getPowerWithOfficialId(int office) const {
    return findIn(m_officials, office, &msg::msgmember::id);
}

msg::msgmember OfficialManager::getPowerWithPlayerId(int64_t roleId) const {
    const auto holder = std::ranges::find(m_officials, roleId, &msg::msgmember::role_id);
    // Vacant offices have role id 0, so a search for 0 would find a vacancy. The check of roleId
    // prevents this.
    if (roleId && holder != m_officials.end()) return *holder;
    msg::msgmember none;
    none.set_role_id(roleId);
    return none;
}

const msg::msgmember* OfficialManager::getHolder(int office) const {
    const auto* holder = getPowerWithOfficialId(office);
    return holder && holder->role_id() != 0 ? holder : nullptr;
}

// ---------------------------------------------------------------- what the player can still do today

bool OfficialManager::isCanWork(int office) const { return valueIn(m_worshipTimes, office) > 0 && isHaveKing(office); }

// Without an emperor this is false even if bows before a prince are left, whereas getWorkTimes()
// still counts those.
bool OfficialManager::isCanWork() const { return isHaveEmperor() && getWorkTimes() > 0; }

int OfficialManager::getWorkTimes() const {
    int sum = 0;
    // Bows for a vacant office are left out. With 1 bow left for the emperor and 2 for a vacant
    // prince's office, the sum is 1.
    for (const auto& [office, times] : m_worshipTimes) sum += isCanWork(office) ? times : 0;
    return sum;
}

bool OfficialManager::isHaveRedDot() const { return isCanWork() || isCanSalary() || isHitWaiting(); }

// ---------------------------------------------------------------- the prison

bool OfficialManager::checkIsOnPrison(const msg::msgprisoner& prisoner) {
    // The second of the release still counts as prison time.
    return serverTime() <= prisoner.release_time();
}

const msg::msgprisoner* OfficialManager::getPrisonWithPrisonId(int cell) const {
    // The map is keyed by role, so a cell has to be searched for. The time is checked too, because
    // an expired entry can remain until the next tick.
    for (const auto& [roleId, prisoner] : m_prisoners)
        if (prisoner.id() == cell && checkIsOnPrison(prisoner)) return &prisoner;
    return nullptr;
}

bool OfficialManager::isHavePrison() const {
    // Goes through the configured cells, so a prisoner in a cell without a row doesn't count.
    return std::ranges::any_of(PrisonConfig::rows(), [this](const auto& row) { return getPrisonWithPrisonId(row.id); });
}

// ---------------------------------------------------------------- gifts
const char* OfficialManager::getGiftRefusal() const {
    // The player's office is checked first, so a lord who may not give gifts sees that reason even
    // if none are left.
    if (!myIsEmperor() && !myIsQinWang()) return "Official_TipStr_10";
    return m_gifts.empty() || m_gifts.front().num() <= 0 ? "Official_AwardPane_8" : nullptr;
}
