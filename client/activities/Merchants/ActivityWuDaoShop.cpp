/*
 * Joins the four evenings of the martial-way shop into one activity and sells the skill books of
 * the current one. Each update of the schedule needs the order preWork, setTime for each listed
 * evening, then work, which picks one evening and hands its times to the base class. The requests
 * for goods and purchases carry the id of that evening, m_evening, and are not sent without it.
 * Replies replace the list of goods and tell the observers of the shop.
 */
#include "Merchants/ActivityWuDaoShop.h"

#include <algorithm>
#include <array>

#include "Activity/NewActivityManager.h"
#include "Net/Socket.h"
#include "Player/GamePlayer.h"
#include "Player/SecondsUntil.h"
#include "Scene.h"
#include "Serialize.h"
#include "Setting.h"
#include "Util/FindIn.h"
#include "Util/Number.h"
#include "Util/ServerDate.h"
#include "proto/Activity1.pb.h"
#include "shared/activities/ActivityShopTables.h"

static const TimedActivity<ActivityWuDaoShop> evenings({105, 106, 107, 108}, true);

int64_t WuDaoGoods::getLeftTime() const { return secondsUntil(endTime); }

ActivityWuDaoShop::ActivityWuDaoShop(int id) : ActivityBase(id) {
    listenReply<msg::msgs12033>([this](const msg::msgs12033& reply) {
        // Each reply is the full list, so goods that are no longer offered disappear.
        m_goods.clear();
        for (const msg::msgwudaoshopitem& entry : reply.item_list()) {
            const auto row = BudoShopConfig::find(entry.config_id());
            m_goods.push_back({.place = entry.grid_id(),
                               .configId = entry.config_id(),
                               .book = row ? row->item : entry.item_id(),
                               .item = {entry.item_id(), Number::toCount(entry.item_num())},
                               .price = {entry.price_type(), Number::toAmount(entry.price_num())},
                               .discount = entry.discount(),
                               .endTime = entry.remain_seconds() > 0 ? serverTime() + entry.remain_seconds() : 0});
        }
        std::ranges::sort(m_goods, {}, &WuDaoGoods::place);
        updateState();
        m_shop.notifyObservers(&WuDaoShopObserver::onRefreshActivityInfo);
    });
    listen(&ActivityWuDaoShop::onBuyShowItemReply);
}

// ---------------------------------------------------------------- opening times

std::optional<int> ActivityWuDaoShop::getConfigId() {
    constexpr std::array kDays{4, 6, 7, 1};  // days of the week; Sunday is 1
    const auto day = std::ranges::find(kDays, ServerDate(serverTime()).wday);
    if (day == kDays.end()) return {};
    // The position in kDays is the offset of the id: Saturday is day 7 at position 2, which gives
    // kWuDaoShop1 + 2. The order of the days must therefore match that of the ids, and the ids
    // must be consecutive.
    return NewActivityType::kWuDaoShop1 + static_cast<int>(day - kDays.begin());
}

void ActivityWuDaoShop::setTime(int64_t startTime, int64_t endTime, int activityId) {
    // The window is only collected here. The base class gets its times in work, after all evenings
    // are known.
    m_windows[activityId] = {startTime, endTime};
}

void ActivityWuDaoShop::work() {
    const int64_t now = serverTime();
    // The end no longer belongs to the window: one from 100 to 200 runs at 199 but not at 200.
    const auto isNow = [now](const auto& entry) { return entry.second.start <= now && now < entry.second.end; };
    const auto running = std::ranges::find_if(m_windows, isNow);
    // A running window goes before the day of the week, so an evening that lasts past midnight
    // stays the current one.
    m_evening = running == m_windows.end() ? getConfigId() : running->first;
    const Window* window = m_evening ? findIn(m_windows, *m_evening) : nullptr;
    // From here on, m_evening has a value only if the server has listed a window for it. Otherwise
    // the times passed on are 0.
    if (!window) m_evening.reset();
    const Window times = window ? *window : Window();
    // The call names the base class, because the override would only store another window.
    ActivityBase::setTime(times.start, times.end, getId());
}

std::string ActivityWuDaoShop::getClosedReason() const {
    const int level = getConfig().open_level;
    // The level is checked before the times, so a player below it learns of the level on days
    // without the shop, too. The result is empty if no reason applies.
    if (GamePlayer::instance().getLevel() < level) return Serialize::format("Activity_openLevel", level);
    if (!isUpdating()) {
        if (!m_evening) return Serialize::text("WuDaoShop_days");
        const bool isToday = isSameDay(getStartTime(), serverTime());
        // Only a start later today counts as ahead; in the other cases with a known evening the
        // shop is reported as over.
        const bool isAhead = isToday && getState() == NewActivityState::kNotStart;
        return Serialize::text(isAhead ? "WuDaoShop_today" : "WuDaoShop_over");
    }
    return getConfig().audit >= 0 && isAuditVersion() ? Serialize::text("Activity_notOpen") : "";
}

// ---------------------------------------------------------------- goods

void ActivityWuDaoShop::onGetActivityInfoRequest(int activityId) {
    // An empty m_evening equals no id, so nothing is requested on a day without the shop.
    if (activityId == m_evening) updateInfo();
}

void ActivityWuDaoShop::updateInfo() {
    if (!m_evening) return;
    Socket::instance().send<msg::msgc12033>([this](auto& request) { request.set_activity_id(*m_evening); });
}

void ActivityWuDaoShop::onBuyShowItemRequest(const WuDaoGoods& goods) {
    if (!m_evening) return;
    Socket::instance().sendAndLock<msg::msgc12034>([&](auto& request) {
        request.set_activity_id(*m_evening);
        request.set_config_id(goods.configId);
        // The price goes along as it stood in the list that the player bought from, since sales to
        // others can change it meanwhile.
        request.set_price_type(goods.price.id);
        request.set_price_num(static_cast<int>(goods.price.count));
    });
}

// The goods are requested again even after an error, because the prices may have changed.
void ActivityWuDaoShop::onBuyShowItemReply(const msg::msgs12034& reply) {
    WuDaoGoods* goods = findIn(m_goods, reply.config_id(), &WuDaoGoods::configId);
    if (!isRefused(reply) && goods) {
        // The list gets the price from the reply before the observers are told. The pointer leads
        // into m_goods and is void once the next list arrives.
        goods->price = {reply.price_type(), Number::toAmount(reply.price_num())};
        g_scene->showReward({goods->item});
        m_shop.notifyObservers(&WuDaoShopObserver::onBuyShopItem, *goods);
    }
    updateInfo();
}
