/*
 * Keeps the recruiting counters that the server reports, sends the requests and tells observers
 * and event listeners what has changed. A draw goes from draw() through its reply to showCards(),
 * which passes the heroes to the observers. It ends in endDraw(), be it after the cards, after a
 * refusal or when the connection is lost. Until then, whenIdle() puts work aside. Prices, open
 * countries and boxes are worked out from the tables together with these counters.
 */
#include "Recruit/RecruitManager.h"

#include <algorithm>
#include <cmath>

#include "Bag/DepotManager.h"
#include "Hero/HeroManager.h"
#include "Metadatas/Table.h"
#include "Net/Socket.h"
#include "Player/GamePlayer.h"
#include "Player/SecondsUntil.h"
#include "Recruit/RecruitView.h"
#include "Serialize.h"
#include "Util/ServerDate.h"
#include "Vip/PrivilegeManager.h"
#include "Vip/VipManager.h"
#include "proto/Recruit.pb.h"
#include "shared/heroes/RecruitTables.h"

REGISTER_TABLE(CountryConfig);
REGISTER_TABLE(RecruitPriceConfig);
REGISTER_TABLE(RecruitBoxConfig);

RecruitManager::RecruitManager() {
    // Fills the box list from the table, so that it can be shown before the first push has
    // arrived.
    resetBoxes();
    listen(&RecruitManager::onGetRecruitInfoNotify);
    listen(&RecruitManager::onRecruitCommonReply);
    listen(&RecruitManager::onRecruitSpecialReply);
    listenReply(&RecruitManager::onRecruitFavoursReply);
    listenReply(&RecruitManager::onGetBoxRewardReply);
    listen(vip_end, &RecruitManager::onGetRecruitInfoRequest);
    listen(recruit_end, &RecruitManager::endDraw);
    listen(connect_lost, [this] {  // the reply to a draw won't arrive
        // draw() has turned the tips off and a reply would turn them on again. Without this line
        // they would stay off.
        g_scene->setIsEnableShowTips(true);
        endDraw();
    });
    // At the change of day, score and taken boxes are cleared without asking the server. The
    // discount needs no reset, because isCanDiscount() compares the days itself.
    listen(day_passed_withoutnet, [this] {
        resetBoxes();
        notifyObservers(&RecruitObserver::onGetBoxReward);
        EventDispatcher::instance().dispatcher(recruit_zhongjin_cd_changed);
    });
}

int64_t RecruitManager::getRecruitmentOrder() const { return DepotManager::instance().getItemCount(kRecruitToken); }

// --- the free draw

int64_t RecruitManager::getLeftTime() const { return secondsUntil(m_cdDeadline); }

// Sends the event once, at the change from waiting to ready. A deadline 60 seconds ahead sets
// m_isCounting and sends nothing. When it has passed, the next call finds the old value true and
// the new one false, and sends the event. Further calls with a past deadline are silent.
void RecruitManager::setCdDeadline(int64_t deadline) {
    m_cdDeadline = deadline;
    const bool waits = getLeftTime() > 0;
    if (std::exchange(m_isCounting, waits) && !waits)
        EventDispatcher::instance().dispatcher(recruit_zhongjin_cd_changed);
}

void RecruitManager::tick() {
    if (!m_isCounting) return;
    notifyObservers(&RecruitObserver::onRecruitCDUpdate, getLeftTime());
    // Setting the same deadline again looks odd, but it is what clears m_isCounting and sends the
    // event. The observers have already received the 0 by then.
    if (getLeftTime() == 0) setCdDeadline(m_cdDeadline);
}

// --- prices

bool RecruitManager::isCanDiscount(ExtractType type) const {
    // Holds for the first multiple special draw of a server day, if the player has the privilege.
    return type == ExtractType::kMultiSpecial && !isSameDay(m_lastMultiSpecialTime, serverTime()) &&
           PrivilegeManager::instance().getPrivilegeNumBy(Privilege::kFiveRecruitCost) > 0;
}

RewardItem RecruitManager::getRecruitCost(ExtractType type) const {
    const auto row = RecruitPriceConfig::find(static_cast<int>(type));
    if (!row) return {};
    RewardItem cost = row->price;
    if (isCanDiscount(type)) {
        const double saved = PrivilegeManager::instance().getPrivilegeNumBy(Privilege::kFiveRecruitCost);
        // The privilege is the fraction saved: with 0.2, a price of 1000 becomes 1000 * (1 - 0.2)
        // = 800. Rounding keeps a product just below a whole number from losing 1.
        cost.count = std::llround(static_cast<double>(cost.count) * (1 - saved));
    }
    return cost;
}

// --- countries

int RecruitManager::getCountryHero(int country) {
    // The manager's list also contains heroes whom the player doesn't own, hence the check of
    // isGot().
    return static_cast<int>(std::ranges::count_if(HeroManager::instance().getAllHero(), [country](const auto& entry) {
        return entry.second->isGot() && entry.second->getCountry() == country;
    }));
}

bool RecruitManager::isCountryOpen(int country) {
    const auto row = CountryConfig::find(country);
    if (!row) return false;
    const GamePlayer& lord = GamePlayer::instance();
    // One fulfilled condition is enough. The pair holds a country and a number: {1, 10} asks for
    // 10 owned heroes of country 1, which may be another country than the one to be opened.
    return lord.getLevel() >= row->level || lord.getRoleCreateDays() >= row->day ||
           getCountryHero(row->card_num.first) >= row->card_num.second;
}

// --- boxes

void RecruitManager::resetBoxes() {
    m_score = 0;
    m_takenBoxes.clear();
    m_boxes.clear();
    for (const RecruitBoxConfig& row : RecruitBoxConfig::rows())
        m_boxes.push_back({.id = row.id, .reward = rewardsOf(row.reward), .times = row.integral});
    refreshBoxes();
}

// Has to run after every change of the score, the taken boxes or the list, because the progress
// that the getters return is stored and not worked out on demand.
void RecruitManager::refreshBoxes() { m_boxProgress = refreshRewardList(m_boxes, m_score, m_takenBoxes); }

// --- requests

void RecruitManager::onGetRecruitInfoRequest() { Socket::instance().send(msg::msgc11800()); }

// The server sends the new heroes twice: in a push and in the reply. The push would show cards, too, so the scene shows
// none until the reply.
template <class Request>
void RecruitManager::draw(int country, ExtractType type) {
    // The owned heroes are noted before the request leaves. The push with the new heroes comes
    // before the reply, so a look at isGot() in showCards() would count all of them as owned.
    m_heroGot.clear();
    for (const auto& [id, hero] : HeroManager::instance().getAllHero()) {
        if (hero->isGot()) m_heroGot.insert(id);
    }
    // Without a connection no reply will come, so the draw doesn't count as running and the tips
    // stay on.
    m_isDrawing = Socket::instance().isConnected();
    g_scene->setIsEnableShowTips(!m_isDrawing);
    Request request;
    request.set_country_id(country);
    request.set_type(static_cast<int>(type));
    Socket::instance().sendAndLock(request);
}

void RecruitManager::whenIdle(std::function<void()> work) {
    if (!m_isDrawing) return work();
    m_waiting.push_back(std::move(work));
}

void RecruitManager::endDraw() {
    m_isDrawing = false;
    // The list is taken out before the loop. Work that starts a new draw can therefore queue more
    // work without changing the list that is being walked through, and a second call finds nothing
    // to do.
    for (const auto& work : std::exchange(m_waiting, {})) guarded(work);
}

// The tips return in either case, but only a refusal ends the draw here. After a success,
// showCards() or the end of the view does it.
bool RecruitManager::isDrawRefused(int errorCode) {
    g_scene->setIsEnableShowTips(true);
    if (errorCode == 0) return false;
    g_scene->handleErrorCode(errorCode);
    endDraw();
    return true;
}

void RecruitManager::onRecruitCommonRequest(int country, ExtractType type) { draw<msg::msgc11801>(country, type); }
void RecruitManager::onRecruitSpecialRequest(int country, ExtractType type) { draw<msg::msgc11802>(country, type); }

void RecruitManager::onRecruitFavoursRequest(int country) {
    msg::msgc11803 request;
    request.set_country_id(country);
    Socket::instance().sendAndLock(request);
}

void RecruitManager::onGetBoxRewardRequest(int boxId) {
    msg::msgc11804 request;
    request.set_id(boxId);
    Socket::instance().sendAndLock(request);
}

// --- replies

void RecruitManager::onGetRecruitInfoNotify(const msg::msgs11800& push) {
    m_progressTime = push.buy_time();
    setCdDeadline(push.refresh_interval());
    m_lastMultiSpecialTime = push.five_refresh_time();
    m_favours = push.favours();
    m_score = push.jifen();
    m_takenBoxes.assign(push.jifen_reward_list().begin(), push.jifen_reward_list().end());
    refreshBoxes();
    notifyObservers(&RecruitObserver::onGetRecruitInfo);
    // setCdDeadline() may have sent this event already, but before the new score was stored. The
    // listeners also check the boxes, so they have to look again now.
    EventDispatcher::instance().dispatcher(recruit_zhongjin_cd_changed);
}

template <class Cards>
void RecruitManager::showCards(const Cards& queues, int favours) {
    std::vector<HeroCard> heroes;
    ExtractType type = ExtractType::kSingleCommon;
    for (const msg::msgzhaomuqueue& queue : queues) {
        for (const int heroId : queue.card_id()) {
            // If a draw contains a hero twice, the second one counts as owned.
            heroes.push_back({heroId, !m_heroGot.insert(heroId).second});
            type = static_cast<ExtractType>(queue.type());
        }
    }
    // The reply holds the new total, and the gain is the difference: from 480 to 500 it is 20. A
    // total that is equal or lower shows no tip.
    const int gained = favours - std::exchange(m_favours, favours);
    if (!heroes.empty()) notifyObservers(&RecruitObserver::onRecruitCard, heroes, type);
    if (gained > 0) g_scene->showMoneyTips(Serialize::format("Recruit_favours", gained));  // shown after the cards
    // The check has to follow the notification, because an observer opens the view in it. If there
    // is a view, its recruit_end event ends the draw.
    if (!g_scene->getDialog("RecruitView")) endDraw();                                     // no view shows the cards
}

void RecruitManager::onRecruitCommonReply(const msg::msgs11801& reply) {
    if (isDrawRefused(reply.err_code())) return;
    showCards(reply.card_list(), reply.favours());
}

// All counters are stored before showCards(), so observers who are told about the cards already
// read the new values.
void RecruitManager::onRecruitSpecialReply(const msg::msgs11802& reply) {
    if (isDrawRefused(reply.err_code())) return;
    m_progressTime = reply.buy_time();
    setCdDeadline(reply.refresh_interval());
    m_lastMultiSpecialTime = reply.five_refresh_time();
    m_score = reply.jifen();
    refreshBoxes();
    showCards(reply.card_list(), reply.favours());
    EventDispatcher::instance().dispatcher(recruit_zhongjin_cd_changed);
}

void RecruitManager::onRecruitFavoursReply(const msg::msgs11803& reply) {
    // Choosing a pack uses up the whole fortune. The 0 is set here, as the code takes no new total
    // from this reply.
    m_favours = 0;
    g_scene->showReward({{reply.drop_id(), 1}});
    notifyObservers(&RecruitObserver::onRecruitFavours, reply.drop_id());
}

void RecruitManager::onGetBoxRewardReply(const msg::msgs11804& reply) {
    // The reward shown comes from the table, not from the reply. For an unknown box nothing is
    // shown, but the taken boxes are still updated.
    if (const auto row = RecruitBoxConfig::find(reply.id())) g_scene->showReward(rewardsOf(row->reward));
    m_takenBoxes.assign(reply.jifen_reward_list().begin(), reply.jifen_reward_list().end());
    refreshBoxes();
    notifyObservers(&RecruitObserver::onGetBoxReward);
    EventDispatcher::instance().dispatcher(recruit_zhongjin_cd_changed);
}
