/*
 * Works out what a draw on a prize wheel costs, how many draws are left and which prizes were won,
 * from a config row and the counters that the server sends. Info replies and draw replies both
 * pass through takeCounts(); after that, the first kind calls changed(), while the second turns
 * its positions into prizes and calls notifyDrawn(). Nothing is counted on the client. The
 * config's subcmd decides which pair of messages a wheel uses for its draws.
 */
#include "Draws/ActivityPrizeDraw.h"

#include <algorithm>

#include "Activity/ActivityManager.h"
#include "Bag/DepotManager.h"
#include "Equip/EquipManager.h"
#include "Item/ItemUtil.h"
#include "Net/Socket.h"
#include "Serialize.h"
#include "Util/Number.h"
#include "proto/Activity.pb.h"
#include "proto/Activity1.pb.h"
#include "proto/Bag.pb.h"

namespace {
using namespace NewActivityType;
// The constructor dereferences DrawInfoConfig::find(), so an id in this list needs a row in that
// table.
const TimedActivity<ActivityPrizeDraw> wheels({kYuanxiaoDraw, kNormalDraw, kLuckyDraw, kFabaoDraw, kCelebration,
                                               kActiveTable});
}  // namespace

ActivityPrizeDraw::ActivityPrizeDraw(int id) : WheelActivity(id), m_info(*DrawInfoConfig::find(id)) {
    listenToInfo<msg::msgs12021>();
    listenToInfo<msg::msgs12031>();
    listenToDraw<msg::msgs12020>();
    listenToDraw<msg::msgs12032>();
    askAfterRecharge();
    listen(equip_changed, &ActivityPrizeDraw::onGetBagDataChange);
}

std::string ActivityPrizeDraw::getCSFileName(int tab) const {
    const std::string own = ActivityBase::getCSFileName(tab);
    return own.empty() ? m_info.csbFileName : own;
}

std::vector<PrizeWheel::Prize> ActivityPrizeDraw::getPrizes() const {
    std::vector<PrizeWheel::Prize> prizes;
    // The index of a row is its place on the wheel; prizesAt() looks up prizes in the same order.
    for (const PrizeDrawRow& row : getDrawItemList()) prizes.push_back({{row.item_id, row.num}, row.times > 0});
    return prizes;
}

// ---------------------------------------------------------------- cost of a draw

int ActivityPrizeDraw::getLeftFreeTimes(ActPrizeDrawType type) const {
    // Free draws apply to single draws: with 3 free and 1 used, kOnce has 2 left and the other
    // types have 0.
    return type == ActPrizeDrawType::kOnce ? std::max(0, m_info.freeTimes - m_usedFreeTimes) : 0;
}

// Counts down for useResource (a limit of 100 and 30 draws today give 70) but up for the other
// wheels, where it is the number of keys gained.
int ActivityPrizeDraw::getCurProgress() const {
    return m_info.useResource ? std::max(0, m_info.keyItemNumLimit - m_drawsToday) : m_gainedKeys;
}

bool ActivityPrizeDraw::checkHasLeftTimes(int draws) const { return !m_info.useResource || getCurProgress() >= draws; }

RewardItem ActivityPrizeDraw::getCost(ActPrizeDrawType type) const {
    // At a price of 10, a type with five draws costs 50, and a single draw costs 0 while a free
    // one is left. Widening to int64_t before the multiplication keeps the product from
    // overflowing an int.
    const int paid = std::max(0, drawsOf(type) - getLeftFreeTimes(type));
    return {m_info.keyItemId, int64_t{paid} * m_info.getPrice(type)};
}

std::string ActivityPrizeDraw::getCurKeyItemNumDescr() const {
    return std::to_string(getCurProgress()) + " / " + std::to_string(m_info.keyItemNumLimit);
}

// Controls the red dot. It is shown for a free draw or if the player has enough keys, but not for draws that cost
// diamonds.
bool ActivityPrizeDraw::isCanPrizeDraw() const {
    if (!checkHasLeftTimes(1)) return false;
    return getLeftFreeTimes() > 0 ||
           (!m_info.useResource && DepotManager::instance().getItemOrResCount(m_info.keyItemId) >= m_info.price);
}

std::string ActivityPrizeDraw::getHelpTips() const {
    std::vector<PrizeDrawRow> sure = getDrawItemList();
    // The help lists the rows with a positive `times`, sorted by that number and then by id. Rows
    // with 50 and 10 give "10、50".
    std::erase_if(sure, [](const PrizeDrawRow& row) { return row.times <= 0; });
    std::ranges::sort(sure, {}, [](const PrizeDrawRow& row) { return std::pair(row.times, row.id); });
    std::string times, prizes;
    for (const PrizeDrawRow& row : sure) {
        times += (times.empty() ? "" : "、") + std::to_string(row.times);
        prizes += Serialize::format("Draw_sure", row.times,
                                    ItemUtil::getName(row.item_id) + ItemUtil::formatItemCount(row.num));
    }
    const std::string& key = ItemUtil::getName(m_info.keyItemId);
    if (m_info.sourceCostNum > 0)
        return Serialize::format(m_info.tipsWord, m_info.sourceCostNum, ItemUtil::getName(m_info.sourceItemId),
                                 m_info.sourceGainNum, key, m_info.keyItemNumLimit, key, times, prizes);
    const auto price = [&](ActPrizeDrawType type) {
        return std::to_string(m_info.getPrice(type) * drawsOf(type)) + key;
    };
    using enum ActPrizeDrawType;
    return Serialize::format(m_info.tipsWord, price(kOnce), drawsOf(kOnce), price(kFiveTimes), drawsOf(kFiveTimes),
                             m_info.freeTimes, m_info.keyItemNumLimit, times, prizes);
}

// ---------------------------------------------------------------- requests

void ActivityPrizeDraw::onGetActivityInfoRequest(int) {
    ActivityManager::instance().requestActivityInfoBy(getConfig().cmd, getId());
}

void ActivityPrizeDraw::onActivityPrizeDrawRequest(ActPrizeDrawType type) {
    if (!isUpdating()) return;
    const auto fill = [&](auto& request) {
        request.set_activity_id(getId());
        request.set_type(static_cast<int>(type));
    };
    // listenToDraw() checks the reply against the same subcmd, so both places must agree if a pair
    // of messages is added.
    if (getConfig().subcmd == commandOf<msg::msgc12032>())
        Socket::instance().sendAndLock<msg::msgc12032>(fill);
    else
        Socket::instance().sendAndLock<msg::msgc12020>(fill);
}

// ---------------------------------------------------------------- replies

template <class Reply>
void ActivityPrizeDraw::takeCounts(const Reply& reply) {
    // The fields of the reply type pick the branch at compile time. Replies with a key count have
    // a single number of draws, used for both counters, and leave m_usedFreeTimes as it was.
    if constexpr (requires { reply.get_key_num(); }) {
        m_gainedKeys = Number::toCount(reply.get_key_num());
        m_drawsToday = m_allDraws = Number::toCount(reply.buy_time());
    } else {
        m_drawsToday = Number::toCount(reply.draw_time());
        m_allDraws = Number::toCount(reply.all_draw_time());
        m_usedFreeTimes = Number::toCount(reply.free_draw_time());
    }
}

template <class Reply>
void ActivityPrizeDraw::listenToInfo() {
    listenReply<Reply>([this](const Reply& reply) {
        if (reply.activity_id() != getId()) return;
        takeCounts(reply);
        changed();
    });
}

// A reply with an error contains no activity id.
template <class Reply>
void ActivityPrizeDraw::listenToDraw() {
    listen<Reply>([this](const Reply& reply) {
        const bool isOurs = reply.activity_id() == getId() || reply.activity_id() == 0;
        // An error with id 0 reaches the wheels that share this subcmd, and each of them reports a
        // null draw. ActivityPrizeDrawUI ignores that unless it waits for a reply.
        if (!isOurs || getConfig().subcmd != commandOf<Reply>()) return;
        if (isRefused(reply)) return notifyDrawn(nullptr);
        takeCounts(reply);
        const PrizeDraw draw = prizesAt(reply.reward_list());
        notifyDrawn(&draw);
    });
}

template <class List>
PrizeDraw ActivityPrizeDraw::prizesAt(const List& positions) const {
    const std::vector<PrizeDrawRow> rows = getDrawItemList();
    PrizeDraw draw;
    for (const int position : positions) {
        // Positions start at 1 and wrap after kPlaces: 14 stays 14, 15 becomes 1. A place without
        // a row is still landed on but adds no prize, so `places` can be longer than `prizes`.
        if (position < 1) continue;
        const auto place = static_cast<size_t>((position - 1) % kPlaces);
        draw.places.push_back(static_cast<int>(place) + 1);
        if (place < rows.size()) draw.prizes.emplace_back(rows[place].item_id, rows[place].num);
    }
    return draw;
}

void ActivityPrizeDraw::onGetBagDataChange(const msg::msgs10601* push) {
    // Other items in the push do not matter here, as isCanPrizeDraw() depends on the number of
    // keys.
    const auto isKey = [this](const msg::msgbagitem& item) { return item.type_id() == m_info.keyItemId; };
    if (isUpdating() && std::ranges::any_of(push->bag_item_list(), isKey)) changed();
}
