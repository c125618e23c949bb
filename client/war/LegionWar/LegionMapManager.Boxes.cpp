/*
 * Keeps the client's copy of the legion war's boxes, points, barracks shop, silk bags and capital
 * owner, and tells observers when one of them changes. A request method sends a message, and the
 * server's answer arrives later in a handler that listenToBoxes registers, which stores the data
 * first and notifies afterwards. The state of the city box is not stored: it is worked out on
 * demand from the server time, the config rows and the id and cities last sent. Timers set by
 * scheduleBox and onWarShopReply cover the moments at which something changes without a push.
 */
#include <algorithm>

#include "Legion/FamilyManager.h"
#include "LegionWar/LegionMapManager.h"
#include "Net/Socket.h"
#include "Player/GamePlayer.h"
#include "Player/PlayerFile.h"
#include "RewardItem.h"
#include "Scene.h"
#include "Serialize.h"
#include "Util/FindIn.h"
#include "Util/Number.h"
#include "proto/LegionMap1.pb.h"

// Boxes, points, the barracks shop, silk bags and the capital in the legion war.

namespace {

constexpr PlayerFile kBoxFile{"LegionMapManagerBoxStateFileName"};
constexpr const char* kBoxAppears = "appear";
constexpr size_t kBoxCitys = 3;

// A template because the personal and the shared goods arrive in different messages. It needs only
// records with solt() and num(), and an empty list gives an empty vector.
template <class Records>
std::vector<GameWarShopData::Slot> slotsOf(const Records& records) {
    std::vector<GameWarShopData::Slot> slots;
    for (const auto& record : records) slots.push_back({record.solt(), record.num()});
    return slots;
}
template <class Records>
std::vector<GameWarShopData::ScoreReward> scoreRewardsOf(const Records& records) {
    std::vector<GameWarShopData::ScoreReward> rewards;
    for (const auto& record : records) rewards.push_back({record.id(), record.is_get()});
    return rewards;
}

}  // namespace

// --- the box that appears in cities

Found<LegionWarBoxConfig> LegionMapManager::getWarBox() const {
    // An id set through setWarBox wins over the table, even outside the time window of its row.
    // The search below serves only while that id is 0.
    if (m_warBoxId != 0) return LegionWarBoxConfig::find(m_warBoxId);
    const int64_t past = serverTime() - getStartTime();
    const LegionWarBoxConfig* current = nullptr;
    for (const LegionWarBoxConfig& row : LegionWarBoxConfig::rows()) {
        const bool isHere = row.type == static_cast<int>(getMapType()) && row.map_level == getMapLevel();
        // The window includes notice_time and excludes settling_time. Where windows overlap, the
        // row with the highest order wins, and between equal orders the earlier row stays. With
        // windows 0 to 600 (order 1) and 500 to 900 (order 2), a past of 550 picks the second row
        // and a past of 499 the first.
        if (isHere && row.notice_time <= past && past < row.settling_time && (!current || row.order > current->order))
            current = &row;
    }
    return current;
}

// Returns a default BoxTime when there is nothing to show, otherwise the state together with the
// time left until the next change. Both are computed from the server time at each call, so callers
// have to ask again as time passes.
LegionMapManager::BoxTime LegionMapManager::getWarBoxLeftTime() const {
    const auto row = getWarBox();
    const int64_t past = serverTime() - getStartTime();
    // The window is tested again here because getWarBox returns the row of a set id without
    // looking at the clock.
    if (!row || !isInit() || getMapType() != GameMapType::kLegionMap || past < row->notice_time ||
        past >= row->settling_time)
        return {};
    if (past < row->appear_time) return {LegionBoxState::kFuture, row->appear_time - past};
    // The time has come, but the box counts as appeared only when its three cities are known.
    // Until then the state stays kFuture with no time left, so a reader can't take an incomplete
    // city list for a finished one.
    if (m_warBoxCitys.size() != kBoxCitys) return {LegionBoxState::kFuture, 0};
    // With settling_time 900 and past 700, this reports an appeared box with 200 left.
    return {LegionBoxState::kAppear, row->settling_time - past};
}

// Replaces id and cities together, so the cities never belong to another box. An id of 0 with no
// cities hands the choice back to the config table.
void LegionMapManager::setWarBox(int id, std::vector<int> cities) {
    m_warBoxId = id;
    m_warBoxCitys = std::move(cities);
}

// Notifies the observers when the box is announced, when it appears and when it disappears.
void LegionMapManager::scheduleBox() {
    for (const LegionWarBoxConfig& row : LegionWarBoxConfig::rows()) {
        if (row.type != static_cast<int>(getMapType()) || row.map_level != getMapLevel()) continue;
        // These two timers change no data. They only wake the observers, who then get the new
        // state from getWarBoxLeftTime.
        for (const int time : {row.notice_time, row.appear_time})
            schedule(getStartTime() + time, [this] { notifyObservers(&WarMapObserver::onLegionBoxInfo); });
        schedule(getStartTime() + row.settling_time, [this] {
            // The clearing has to come before the notification, or observers would still read the
            // id and cities of the settled box.
            setWarBox(0, {});
            notifyObservers(&WarMapObserver::onLegionBoxInfo);
        });
    }
}

// The mark is tied to the fight time of the war instead of a plain flag. Setting it to unseen
// writes 0 in place of that time.
bool LegionMapManager::getBoxIsHaveAppear() const { return kBoxFile.isSeen(kBoxAppears, getFightTime()); }
void LegionMapManager::setBoxIsHaveAppear(bool seen) { kBoxFile.setSeen(kBoxAppears, seen ? getFightTime() : 0); }

// --- points

void LegionMapManager::buildJifenBoxes() {
    // The list is built again with each map reply, so the old boxes must go first or each one
    // would appear twice.
    m_jifenBoxes.clear();
    auto row = LegionWarLegionIntegralConfig::firstOf(getConfig());
    while (row) {
        m_jifenBoxes.emplace_back(*row);
        // The rows form a chain through next_id. Following only larger ids guarantees an end even
        // if a row points to itself or backwards: ids 1, 4, 7 with a next_id of 0 on the last give
        // three boxes. A next_id without a row ends the chain too.
        row = row->next_id > row->id ? LegionWarLegionIntegralConfig::find(row->next_id) : nullptr;
    }
}

void LegionMapManager::setJifen(int64_t jifen, const Records<msg::score_detail>& details) {
    m_jifen = Number::toAmount(jifen);
    // The details are a complete set, so a type that is absent from the new list must not keep its
    // old score.
    m_jifenDetail.clear();
    for (const msg::score_detail& detail : details)
        m_jifenDetail[static_cast<LegionIntegralType>(detail.type())] = Number::toAmount(detail.score());
}

int64_t LegionMapManager::getJifenDetail(LegionIntegralType type) const { return valueIn(m_jifenDetail, type); }
int64_t LegionMapManager::getJifenMax(LegionIntegralType type) const {
    const auto row = LegionWarPrestigeIntegralConfig::of(getConfig(), type);
    return row ? row->integral_max : 0;
}

// The rank is the player's position in m_ranking counted from 1, so the third entry gives 3. A
// result of 0 means that the player isn't in the list.
int LegionMapManager::getJiFenRank() const {
    const auto own = std::ranges::find(m_ranking, GamePlayer::instance().getPlayerID(), &IntegralRank::roleId);
    return own == m_ranking.end() ? 0 : static_cast<int>(own - m_ranking.begin()) + 1;
}

void LegionMapManager::onGetIntegralRankInfoReply(const msg::msgs13069& push) {
    // The push replaces the whole ranking. Its order must be kept as received, because
    // getJiFenRank derives the rank from the position alone.
    m_ranking.clear();
    for (const msg::legionrankrole& role : push.rank_info().list())
        m_ranking.push_back({role.roleid(), Number::toAmount(role.value()), role.role_name(), role.group_name()});
    notifyObservers(&WarMapObserver::onGetIntegralRankInfo);
}

// Finds the box among those made by buildJifenBoxes, since the reply carries only the id and the
// reward comes from the local box. For an unknown id nothing is shown, marked or notified.
void LegionMapManager::onPickupJifenBoxReply(const msg::msgs13065& reply) {
    const auto box = std::ranges::find(m_jifenBoxes, reply.reward_id(), &LegionIntegralBox::getId);
    if (box == m_jifenBoxes.end()) return;
    g_scene->showReward(rewardsOf(box->getReward()));
    box->setState(true);
    notifyObservers(&WarMapObserver::onPickupJifenBox);
}

// --- the capital

std::string LegionMapManager::getLuoyangOwnerName() const {
    const LegionGroup* owner = getLegion(m_luoYangOwnerId);
    return owner ? owner->getName() : Serialize::text("legion_noOwner");
}

// Stores the owner and also tells m_states whether the capital is ours. Changes of owner have to
// go through here, or the two would disagree.
void LegionMapManager::setLuoYangOwner(int64_t legionId) {
    m_luoYangOwnerId = legionId;
    m_states.setSeizedCity(isOurs(legionId));
}

// --- the barracks shop

void LegionMapManager::onWarShopReply(const msg::msgs13060& reply) {
    using enum FamilyWarShopType;
    // A key of 0 stands for a closed shop, as the notifications at the end of this method show.
    m_shop.setWarShopkey(static_cast<int>(reply.shop_key()));
    m_shop.setWarShopList(kPersonal, slotsOf(reply.role_solt_list()));
    m_shop.setWarShopList(kShare, slotsOf(reply.share_solt_list()));
    // The comparison must come before setOverTime, which would make both times equal and so
    // prevent the next request from being scheduled.
    const bool isNewTime = m_shop.getOverTime() != reply.over_time();
    m_shop.setOverTime(reply.over_time());
    m_shop.setRoleScoreReward(scoreRewardsOf(reply.role_jifen_rewarded()));
    m_shop.setWarShareShopIntegral(reply.jifen());
    // The server doesn't send the state of the shop when the shop opens or closes, so the client asks for it at that
    // time. The replies for several merchants contain the same time, which is scheduled only once.
    if (isNewTime) schedule(reply.over_time(), [this] { onWarShopRequest(false); });
    // An open shop ends here with one notification. A closed one sends onWarShopEnd, and
    // onWarShopOver after it when there is no further time either.
    if (reply.shop_key() != 0) return notifyObservers(&WarMapObserver::onWarShopStart);
    notifyObservers(&WarMapObserver::onWarShopEnd);
    if (reply.over_time() == 0) notifyObservers(&WarMapObserver::onWarShopOver);
}

// --- requests

void LegionMapManager::onWarShopRequest(bool isTap) {
    // A request from the player's tap uses the locking send. The refreshes made by the timer and
    // after a refused purchase pass false and use the plain one.
    if (isTap) return Socket::instance().sendAndLock(msg::msgc13060());
    Socket::instance().send(msg::msgc13060());
}

void LegionMapManager::onWarShopBuyRequest(int itemId, int solt, FamilyWarShopType shopType, int cityId) {
    // Both purchase messages have the same three setters but different types, so a generic lambda
    // fills either of them.
    const auto fill = [&](auto& request) {
        request.set_item_id(itemId);
        request.set_solt(solt);
        request.set_city_id(cityId);
    };
    const auto goods = m_shop.getGoods(shopType, solt);
    // The price is noted at the time of the order, because the reply handler for shared goods
    // takes the cost from here. Goods that are unknown or paid for in another way leave 0, so
    // nothing is deducted from the funds for them.
    m_orderedFunds = goods && goods->cost_type == kFamilyFunds ? m_shop.getBuyPrice(shopType, solt) : 0;
    if (shopType == FamilyWarShopType::kPersonal) Socket::instance().sendAndLock<msg::msgc13061>(fill);
    if (shopType == FamilyWarShopType::kShare) Socket::instance().sendAndLock<msg::msgc13062>(fill);
}

void LegionMapManager::onGetBarracksScoreAwardRequest(int awardId) {
    Socket::instance().sendAndLock<msg::msgc13063>([&](auto& request) { request.set_id(awardId); });
}
void LegionMapManager::onPickupJifenBoxRequest(int boxId) {
    Socket::instance().sendAndLock<msg::msgc13065>([&](auto& request) { request.set_reward_id(boxId); });
}
void LegionMapManager::onPickupJifenSpecialBoxRequest() { Socket::instance().sendAndLock(msg::msgc13066()); }

// --- replies and pushes

void LegionMapManager::listenToBoxes() {
    using enum FamilyWarShopType;
    using Observer = WarMapObserver;
    listenReply(&LegionMapManager::onWarShopReply);
    // The personal purchase replaces only the role's slots. The list is stored before the
    // notification so that observers read the new numbers.
    listenReply<msg::msgs13061>([this](const auto& reply) {
        m_shop.setWarShopList(kPersonal, slotsOf(reply.role_solt_list()));
        notifyObservers(&Observer::onShopItem, kPersonal);
        g_scene->showReward(rewardsOf(reply.reward()));
    });
    // Uses listen instead of listenReply because this handler deals with a refusal itself.
    listen<msg::msgs13062>([this](const msg::msgs13062& reply) {
        if (isRefused(reply)) {  // other members may have bought the goods or spent the legion's funds
            onWarShopRequest(false);
            return FamilyManager::instance().onGetMyFamilyInfoRequest();
        }
        m_shop.setWarShopList(kShare, slotsOf(reply.share_solt_list()));
        m_shop.setWarShareShopIntegral(reply.jifen());
        // Deducts the cost from the local family model. The exchange sets m_orderedFunds back to
        // 0, so one order is charged at most once.
        FamilyManager::instance().changeFamily(
            [cost = std::exchange(m_orderedFunds, 0)](FamilyModel& family) { family.costFunds(cost); });
        notifyObservers(&Observer::onShopItem, kShare);
        g_scene->showReward(rewardsOf(reply.reward()));
    });
    listenReply<msg::msgs13063>([this](const auto& reply) {
        m_shop.setRoleScoreReward(scoreRewardsOf(reply.role_jifen_rewarded()));
        g_scene->showReward(rewardsOf(reply.reward()));
        notifyObservers(&Observer::onReceiveBarracksScoreAwards);
    });
    listen<msg::msgs13064>([this](const auto& push) {
        // Here id and cities come from the server and replace the choice made from the config
        // table.
        setWarBox(static_cast<int>(push.box_id()), {push.city_list().begin(), push.city_list().end()});
        notifyObservers(&Observer::onLegionBoxInfo);
    });
    listenReply(&LegionMapManager::onPickupJifenBoxReply);
    listenReply<msg::msgs13066>([this](const auto&) {
        m_isSpecialBoxRewarded = true;
        notifyObservers(&Observer::onPickupJifenSpecialBox);
    });
    listen<msg::msgs13067>([this](const auto& push) {
        // The number of silk bags is kept on the player's own legion. If that legion isn't on the
        // map, there is nowhere to store it and nobody is notified.
        LegionGroup* legion = findLegion(getMyLegionId());
        if (!legion) return;
        legion->setSilkBagNum(Number::toCount(push.trick_value()));
        notifyObservers(&Observer::onGetJinNangInfo);
    });
    listen<msg::msgs13068>([this](const auto& push) {
        setJifen(push.score(), push.score_detail_list());
        notifyObservers(&Observer::onGetIntegral);
    });
    listen(&LegionMapManager::onGetIntegralRankInfoReply);
    listen<msg::msgs13070>([this](const auto& push) {
        setLuoYangOwner(push.owner_group_id());
        notifyObservers(&Observer::onGetLuoYangBuffStateChange);
    });
}
