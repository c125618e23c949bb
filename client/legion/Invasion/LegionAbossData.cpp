/*
 * Holds the client's copy of the boss's state and works out from the clock and the config which
 * phase the day is in. The info message fills the values of the whole legion and the pool, the
 * role message the member's own values and the draw records; the replies to a fight or a draw then
 * overwrite just the parts they carry. The weekly and personal limits are set by the first two
 * messages alone, so until those arrive the remaining counts are worked out from the defaults.
 * Rights and time windows are static and depend on no message.
 */
#include "Invasion/LegionAbossData.h"

#include <algorithm>

#include "Legion/FamilyManager.h"
#include "Player/GamePlayer.h"
#include "Scene.h"
#include "Serialize.h"
#include "Util/FindIn.h"
#include "Util/Number.h"
#include "proto/Group1.pb.h"

// ---------------------------------------------------------------- data from the server

int LegionAbossData::getLeftOpenNum() const { return std::max(0, m_maxOpenNum - m_useOpenNum); }
int LegionAbossData::getMyLeftPlayNum() const { return std::max(0, m_maxMyPlayNum - m_useMyPlayNum); }

// Reads the level from the first row alone, so the rows of one pool must share it. An empty pool,
// as before the first message, counts as level 1.
int LegionAbossData::getRewardPoolLv() const {
    return m_rewardPool.empty() ? 1 : m_rewardPool.front().row->reward_pool;
}

int LegionAbossData::getRewardLeftNum() const {
    int sum = 0;
    for (const Reward& reward : m_rewardPool) sum += reward.remainNum;
    return sum;
}
// Sums the configured counts of the listed rewards, so draws lower getRewardLeftNum() but not this
// total.
int LegionAbossData::getRewardAllNum() const {
    int sum = 0;
    for (const Reward& reward : m_rewardPool) sum += reward.row->count;
    return sum;
}

void LegionAbossData::handlerLegionAbossInfoMsg(const msg::msgs12160& info) {
    m_isOpen = info.isopen();
    m_curActive = Number::toCount(info.active_num());
    m_useOpenNum = Number::toCount(info.week_challeng_times());
    m_allPeople = Number::toCount(info.challenge_num());
    m_allDamage = Number::toAmount(info.all_damage());
    // active_point has one entry for each summoning of the week. With three entries and one
    // summoning used, getLeftOpenNum() gives 2.
    m_maxOpenNum = static_cast<int>(getConfig().active_point.size());
    m_maxActive = mustExist(stepOf(getConfig().active_point, m_useOpenNum));
    updateHoard(info);
}

void LegionAbossData::handlerLegionAbossRoleInfoMsg(const msg::msgs12161& info) {
    m_leftFreeNum = Number::toCount(info.left_free_times());
    m_useMyPlayNum = Number::toCount(info.challenge_times());
    m_maxMyPlayNum = getConfig().challenge_times;
    m_usedHeroList = {info.used_card_list().begin(), info.used_card_list().end()};
    updateRecord(info);
}

// The reply carries new totals, not increments, so they replace the old values. The pool stays as
// it was until the next info message or draw.
void LegionAbossData::handlerLegionAbossChallengeMsg(const msg::msgs12163& reply) {
    m_leftFreeNum = Number::toCount(reply.left_free_times());
    m_allPeople = Number::toCount(reply.challenge_num());
    m_allDamage = Number::toAmount(reply.all_damage());
    m_useMyPlayNum = Number::toCount(reply.challenge_times());
    m_usedHeroList = {reply.used_card_list().begin(), reply.used_card_list().end()};
}

void LegionAbossData::handlerLegionAbossLuckyDrawMsg(const msg::msgs12164& reply) {
    m_leftFreeNum = Number::toCount(reply.left_free_times());
    updateHoard(reply);
    updateRecord(reply);
}

// A template because two unrelated messages carry the same two lists. Both lists are rebuilt from
// nothing, so a message without entries empties them.
template <class Message>
void LegionAbossData::updateHoard(const Message& message) {
    m_rewardPool.clear();
    for (const msg::aboss_reward_jackpot& place : message.jackpot()) {
        // Rewards that the config doesn't know are dropped, so every stored row is non-null and
        // readers use it without a check.
        if (const auto row = LegionActiveItemConfig::find(place.id()))
            m_rewardPool.push_back({row, Number::toCount(place.count())});
    }
    m_luckyDrawTimesList.clear();
    for (const msg::aboss_role_luckdary_times& member : message.luckdarytimes_list())
        m_luckyDrawTimesList.push_back({member.name(), member.rank(), member.icon(), Number::toCount(member.times())});
    // Readers take the position in this list as the place. Members of equal rank keep the server's
    // order.
    std::ranges::stable_sort(m_luckyDrawTimesList, {}, &Drawer::rank);
}

template <class Message>
void LegionAbossData::updateRecord(const Message& message) {
    m_record.clear();
    for (const msg::aboss_luckdary_record& draw : message.record()) {
        if (const auto row = LegionActiveItemConfig::find(draw.reward_id()))
            m_record.push_back({draw.time(), draw.name(), row});
    }
    // Draws of the same second stay in the order in which the server sent them.
    std::ranges::stable_sort(m_record, std::greater(), &Record::time);
}

// ---------------------------------------------------------------- rights and times

bool LegionAbossData::checkUnlock(bool isTips) {
    const bool hasFamily = FamilyManager::instance().hasFamily();
    const int level = getConfig().open_level;
    const bool isUnlocked = hasFamily && GamePlayer::instance().getLevel() >= level;
    // Without a legion the tip names that first, even if the level is too low as well.
    if (isTips && !isUnlocked)
        g_scene->showTips(hasFamily ? Serialize::format("LegionAboss_level", level)
                                    : Serialize::text("LegionAboss_noFamily"));
    return isUnlocked;
}

bool LegionAbossData::isHaveOpenPower() {
    return std::ranges::count(getConfig().open_title, static_cast<int>(FamilyManager::instance().getMySelfTitle())) > 0;
}

namespace {

DayWindow todays(int from, int to) { return *DayWindow::today({}, from, to, serverTime()); }

// Takes seconds since midnight and drops those below a full minute: 73800 becomes "20:30", and
// kDaySeconds becomes "24:00".
std::string hoursOf(const char* key, int from, int to) {
    const auto hour = [](int seconds) { return Serialize::fill("%02d:%02d", seconds / 3600, seconds % 3600 / 60); };
    return Serialize::format(key, hour(from), hour(to));
}

}  // namespace

bool LegionAbossData::isNow(const DayWindow& window) { return window.contains(serverTime()); }

DayWindow LegionAbossData::getCanOpenTime() { return todays(getConfig().open_time, getConfig().end_time); }
DayWindow LegionAbossData::getCanFreeLuckyDrawTime() { return todays(getConfig().end_time, kDaySeconds); }
DayWindow LegionAbossData::getCanMoneyLuckyDrawTime() { return todays(getConfig().yuanbao_cost_time, kDaySeconds); }

// The order of the checks decides where windows overlap. If fights end at 20:00 and paid draws
// begin at 20:30, both draw windows hold at 21:00 and the result is kFreeLuckyDraw. To learn
// whether paid draws are possible, ask isAtMoneyLuckyDrawTime() instead.
LegionAbossPhase LegionAbossData::calculatePhase() {
    if (isAtOpenTime()) return LegionAbossPhase::kOpen;
    if (isAtFreeLuckyDrawTime()) return LegionAbossPhase::kFreeLuckyDraw;
    return isAtMoneyLuckyDrawTime() ? LegionAbossPhase::kMoneyLuckyDraw : LegionAbossPhase::kNotStart;
}

std::string LegionAbossData::getOpenTimeTips() {
    return hoursOf("LegionAboss_openTime", getConfig().open_time, getConfig().end_time);
}
std::string LegionAbossData::getFreeLuckyDrawTimeTips() {
    return hoursOf("LegionAboss_freeTime", getConfig().end_time, kDaySeconds);
}
std::string LegionAbossData::getMoneyLuckyDrawTimeTips() {
    return hoursOf("LegionAboss_paidTime", getConfig().yuanbao_cost_time, kDaySeconds);
}
