#include "Expedition/ExpeditionManager.h"

#include <algorithm>
#include <cmath>
#include <nlohmann/json.hpp>

#include "Activity/NewActivityManager.h"
#include "Expedition/ExpeditionTips.h"
#include "Fight/StageFailedPanel.h"
#include "Fight/StageVictoryPanel.h"
#include "Hero/HeroManager.h"
#include "Net/Socket.h"
#include "UI/PopDialogManager.h"
#include "Util/FindIn.h"
#include "Util/Number.h"
#include "proto/expedition.pb.h"

namespace {

template <class Message>
ExpeditionEventId eventOf(const Message& message) {
    return {message.level_config_id(), message.event_index()};
}

// Creates a request about an event.
template <class Request>
Request requestFor(const ExpeditionEventId& event) {
    Request request;
    request.set_level_config_id(event.level);
    request.set_event_index(event.index);
    return request;
}

// Returns how many soldiers each hero has without losses, so that the bars in the battle also show his earlier losses.
// The report contains the number with which he begins the fight.
BattleDataManager::Attributes maxOf(const msg::msgfightplayer& side, double share) {
    BattleDataManager::Attributes max;
    for (const auto& card : side.card_list()) {
        msg::msgreportcard& troops = *max.Add();
        troops.set_pos(card.init_pos());
        troops.add_index_list(AttrType::kMaxHp);
        troops.add_value_list(std::llround(static_cast<double>(card.force_num()) / (share > 0 ? share : 1)));
    }
    return max;
}

}  // namespace

ExpeditionManager::ExpeditionManager()
    : m_items(ExpeditionUtil::genExpItemInfoList()),
      m_fight([this](const StageFight::Result& result) { showResult(result); }) {
    listen(&ExpeditionManager::onGetExpeditionInfoReply);
    listen(&ExpeditionManager::onChallengeLevelReply);
    listenReply(&ExpeditionManager::onJumpNextChapterReply);
    listenReply(&ExpeditionManager::onUseExpItemReply);
    listen<msg::msgs14905>([this](const auto& push) { setContent(eventOf(push), ExpeditionQuiz(push)); });
    listen<msg::msgs14906>([this](const auto& push) {
        setContent(eventOf(push), ExpeditionOffer{RemainsPushConfig::find(push.talk_id())});
    });
    listen<msg::msgs14907>([this](const auto& push) {
        setContent(eventOf(push), ExpeditionCave{RemainsCaveConfig::find(push.hole_info().hole_id()),
                                                 static_cast<CaveSubEvent>(push.hole_info().hole_event_id())});
    });
    listen<msg::msgs14908>([this](const auto& push) {
        if (push.has_shop_info()) setContent(eventOf(push), ExpeditionMerchant(push.shop_info()));
    });
    listen<msg::msgs14910>([this](const auto& push) {
        ExpeditionEvent* event = findEvent(eventOf(push));
        const auto* known = event ? event->template getContent<ExpeditionTreasure>() : nullptr;
        ExpeditionTreasure treasure = known ? *known : ExpeditionTreasure();
        treasure.updateInfo(push.box_info());
        setContent(eventOf(push), std::move(treasure));
    });
    listenReply(&ExpeditionManager::onDialogEventReply);
    listenReply(&ExpeditionManager::onQuestionEventReply);
    listenReply(&ExpeditionManager::onCaveEventReply);
    listenReply(&ExpeditionManager::onPickupCaveRewardReply);
    listenReply(&ExpeditionManager::onBuyExpStoreItemReply);
    listenReply(&ExpeditionManager::onPickStorePrizeReply);
    listenReply(&ExpeditionManager::onOpenTreasureBoxReply);
    listen<msg::msgs14918>([this](const auto& push) { removeEvent(eventOf(push)); });
    listenReply(&ExpeditionManager::onPickupAchieveRewardReply);
    listen(&ExpeditionManager::onSyncSlotInfoReply);
}

// ---------------------------------------------------------------- the state

const ExpeditionEvent* ExpeditionManager::getEvent(const ExpeditionEventId& id) const {
    return m_chapter ? m_chapter->getEvent(id) : nullptr;
}

void ExpeditionManager::onGetExpeditionInfoRequest() {
    m_isFighting = false;  // a fight can end without a result
    Socket::instance().send(msg::msgc14900());
}

void ExpeditionManager::onGetExpeditionInfoReply(const msg::msgs14900& reply) {
    auto chapter = std::make_unique<ExpeditionChapter>(reply.chapter_info());
    if (m_chapter) chapter->takeContents(*m_chapter);
    m_chapter = std::move(chapter);
    // After a reset, the guards are alive again, and their next defeat must be shown again.
    for (const ExpeditionMonster& guard : m_chapter->getAllLevels()) {
        if (!guard.isDead()) m_records.erase({m_chapter->getId(), guard.getId()});
    }
    m_npcKilledCount = Number::toCount(reply.kill_npc_count());
    m_claimed = {reply.achievement_reward_list().begin(), reply.achievement_reward_list().end()};
    for (ExpeditionItem& item : m_items) item.use = 0;  // the message contains only items that were used in this week
    for (const msg::msg_item_use_info& used : reply.item_use_info()) {
        if (ExpeditionItem* item = findIn(m_items, used.id(), &ExpeditionItem::id))
            item->use = Number::toCount(used.use_times());
    }
    if (reply.card_info_size() > 0) m_slotList.clear();
    for (const msg::msg_card_info& card : reply.card_info()) noteHp(m_slotList.emplace_back(card.id(), card.hp()));
    notifyObservers(&ExpeditionObserver::onGetExpeditionInfo);
    EventDispatcher::instance().dispatcher(expedition_changed);
}

void ExpeditionManager::onJumpNextChapterRequest() { Socket::instance().sendAndLock(msg::msgc14902()); }

void ExpeditionManager::onJumpNextChapterReply(const msg::msgs14902&) {
    notifyObservers(&ExpeditionObserver::onJumpNextChapter);
    onGetExpeditionInfoRequest();
}

bool ExpeditionManager::hasFinRecord(int levelId) const {
    return m_chapter && m_records.contains({m_chapter->getId(), levelId});
}
void ExpeditionManager::recordFin(int levelId) {
    if (m_chapter) m_records.emplace(m_chapter->getId(), levelId);
}

// ---------------------------------------------------------------- the heroes

std::vector<ExpeditionHeroSlot> ExpeditionManager::getSlotList(bool asSeen) const {
    std::vector<ExpeditionHeroSlot> slots;
    std::ranges::copy_if(m_slotList, std::back_inserter(slots), &ExpeditionHeroSlot::getHero);
    const auto rank = [this, asSeen](const ExpeditionHeroSlot& slot) {
        const double hp = asSeen ? getSeenHp(slot.getHeroUid()) : slot.getHp();
        return std::tuple(hp > 0, slot.getFightPower(), hp, slot.getHeroUid());
    };
    std::ranges::sort(slots, std::greater(), rank);
    return slots;
}

const ExpeditionHeroSlot* ExpeditionManager::getSlot(int64_t heroUid) const {
    const ExpeditionHeroSlot* slot = findIn(m_slotList, heroUid, &ExpeditionHeroSlot::getHeroUid);
    return slot && slot->getHero() ? slot : nullptr;
}

void ExpeditionManager::noteHp(const ExpeditionHeroSlot& slot) {
    double& seen = m_seenHp.try_emplace(slot.getHeroUid(), slot.getHp()).first->second;
    seen = std::max(seen, slot.getHp());  // a gain counts as seen immediately, because only losses are highlighted
}

double ExpeditionManager::getSeenHp(int64_t heroUid) const { return valueIn(m_seenHp, heroUid); }
void ExpeditionManager::seeHp() {
    for (const ExpeditionHeroSlot& slot : m_slotList) m_seenHp[slot.getHeroUid()] = slot.getHp();
}

void ExpeditionManager::onSyncSlotInfoReply(const msg::msgs14920& push) {
    ExpeditionHeroSlot* slot = findIn(m_slotList, push.card_id(), &ExpeditionHeroSlot::getHeroUid);
    if (!slot) return;  // this hero wasn't in the server's last list
    const double before = slot->getHp();
    slot->setHp(push.hp_percent());
    noteHp(*slot);
    const Hero* hero = slot->getHero();
    if (!hero) return;
    const double change = hero->getAttr(AttrType::kMaxHp) * (slot->getHp() - before);
    // During a fight, the tip would reveal the result.
    if (!m_isFighting) showHeroInfoInExp(hero->getId(), static_cast<int64_t>(std::floor(change)));
    notifyObservers(&ExpeditionObserver::onSyncSlotInfo);
}

// ---------------------------------------------------------------- fights

void ExpeditionManager::onChallengeLevelRequest(int64_t heroUid, int levelId) {
    m_curLevelId = levelId;
    const ExpeditionHeroSlot* slot = getSlot(heroUid);
    m_shareSent = slot ? slot->getHp() : 1;
    m_isFighting = true;
    Socket::instance().sendAndLock<msg::msgc14901>([=](auto& request) {
        request.set_card_id(heroUid);
        request.set_level_config_id(levelId);
    });
}

void ExpeditionManager::onChallengeLevelReply(const msg::msgs14901& reply) {
    m_isFighting = !isRefused(reply);
    if (!m_isFighting) return;
    notifyObservers(&ExpeditionObserver::onChallengeLevel);
    constexpr int kGround = 2;
    const auto report = std::make_shared<const msg::MSGReport>(reply.fight_report());
    const ExpeditionMonster* guard = m_chapter ? m_chapter->getLevel(m_curLevelId) : nullptr;
    StageFight::Result result{.isWin = report->state() == static_cast<int>(BattleResult::kAttackerVictory)};
    if (guard) result.items = guard->getReward();
    m_fight.start(BattleLoadingScene::Args{.report = report,
                                           .attackers = maxOf(report->attack(), m_shareSent),
                                           .defenders = maxOf(report->defence(), guard ? guard->getHp() : 1),
                                           .playMode = PlayMode::kStage,
                                           .bgId = kGround},
                  std::move(result));
}

// Shows the result of the fight. Then the player returns home, where the map of the expedition opens, unless the
// expedition has ended.
void ExpeditionManager::showResult(const StageFight::Result& result) {
    m_isFighting = false;
    const auto goBack = [] {
        const auto* activity = NewActivityManager::instance().getActivity(NewActivityType::kExpedition);
        if (!activity || !activity->isUpdating()) return;
        PopDialogManager::instance().addPopDialog(
            {.name = activity->getPanelName(),
             .arg = std::make_shared<nlohmann::json>(nlohmann::json{{"queue", activity->getId()}}),
             .scenes = {"MenuScene"},
             .isWanted = true});
    };
    if (result.isWin)
        g_scene->openDialog<StageVictoryPanel>({.dropInfo = result.items, .callback = goBack});
    else
        g_scene->openDialog<StageFailedPanel>({.callback = goBack});
}

// ---------------------------------------------------------------- items

void ExpeditionManager::onUseExpItemRequest(int itemId, int64_t target) {
    Socket::instance().sendAndLock<msg::msgc14903>([=](auto& request) {
        request.set_item_id(itemId);
        request.set_target(target);
    });
}

void ExpeditionManager::onUseExpItemReply(const msg::msgs14903& reply) {
    notifyObservers(&ExpeditionObserver::onUseExpItem, reply.item_id());
    onGetExpeditionInfoRequest();
}

// ---------------------------------------------------------------- achievements

std::vector<RewardBox> ExpeditionManager::getAchieveList() const {
    std::vector<RewardBox> boxes;
    for (const RemainsAchievementConfig& row : RemainsAchievementConfig::rows())
        boxes.push_back({.id = row.id, .reward = rewardsOf(row.reward), .times = row.count});
    refreshRewardList(boxes, m_npcKilledCount, {m_claimed.begin(), m_claimed.end()});
    return boxes;
}

bool ExpeditionManager::canAchievePickup() const {
    return std::ranges::count(getAchieveList(), RewardBox::State::kOpen, &RewardBox::state) > 0;
}

void ExpeditionManager::onPickupAchieveRewardRequest(int id) {
    Socket::instance().sendAndLock<msg::msgc14919>([id](auto& request) { request.set_reward_id(id); });
}

void ExpeditionManager::onPickupAchieveRewardReply(const msg::msgs14919& reply) {
    m_claimed.insert(reply.reward_id());
    if (const auto row = RemainsAchievementConfig::find(reply.reward_id())) showRewardInExp(rewardsOf(row->reward));
    notifyObservers(&ExpeditionObserver::onPickupAchieveReward);
}

// ---------------------------------------------------------------- content of the events

void ExpeditionManager::onGetEventInfoRequest(const ExpeditionEventId& event) {
    Socket::instance().send(requestFor<msg::msgc14904>(event));
}

void ExpeditionManager::setContent(const ExpeditionEventId& id, ExpeditionEventContent content) {
    ExpeditionEvent* event = findEvent(id);
    if (!event) return;
    event->setContent(std::move(content));
    notifyObservers(&ExpeditionObserver::onGetEventInfo, id);
}

void ExpeditionManager::removeEvent(const ExpeditionEventId& id) {
    if (m_chapter && m_chapter->removeEvent(id)) notifyObservers(&ExpeditionObserver::onRemoveEvent);
}

// ---------------------------------------------------------------- offers, quizzes, caves

void ExpeditionManager::onDialogEventRequest(const ExpeditionEventId& event, bool isAccepted) {
    m_isOfferAccepted = isAccepted;
    auto request = requestFor<msg::msgc14911>(event);
    request.set_choose(isAccepted);
    Socket::instance().sendAndLock(request);
}

void ExpeditionManager::onDialogEventReply(const msg::msgs14911& reply) {
    ExpeditionEvent* event = findEvent(eventOf(reply));
    const auto* offer = event ? event->getContent<ExpeditionOffer>() : nullptr;
    if (offer && offer->row && m_isOfferAccepted) showRewardInExp(rewardsOf(offer->row->reward));
    removeEvent(eventOf(reply));
}

void ExpeditionManager::onQuestionEventRequest(const ExpeditionEventId& event, int questionId, int option) {
    auto request = requestFor<msg::msgc14912>(event);
    request.set_question_id(questionId);
    request.set_choose(option);
    Socket::instance().sendAndLock(request);
}

void ExpeditionManager::onQuestionEventReply(const msg::msgs14912& reply) {
    ExpeditionEvent* event = findEvent(eventOf(reply));
    auto* quiz = event ? event->getContent<ExpeditionQuiz>() : nullptr;
    if (!quiz) return;
    quiz->completeQuestionById(reply.question_id(), reply.result());
    const auto row = RemainsQuestionBankConfig::find(reply.question_id());
    if (row && reply.result() == ExpeditionQuiz::kRight) showRewardInExp(rewardsOf(row->reward));
    const bool isOver = quiz->isAllCompleted();
    notifyObservers(&ExpeditionObserver::onQuestionEvent, eventOf(reply));
    if (isOver) removeEvent(eventOf(reply));
}

void ExpeditionManager::onCaveEventRequest(const ExpeditionEventId& event, int64_t heroUid) {
    auto request = requestFor<msg::msgc14913>(event);
    request.set_card_id(heroUid);
    Socket::instance().sendAndLock(request);
}

// If there is a hermit in the cave, the event remains, so that the player can take the hermit's gift.
void ExpeditionManager::onCaveEventReply(const msg::msgs14913& reply) {
    ExpeditionEvent* event = findEvent(eventOf(reply));
    auto* cave = event ? event->getContent<ExpeditionCave>() : nullptr;
    if (!cave) return;
    cave->outcome = static_cast<CaveSubEvent>(reply.hole_event_id());
    if (cave->outcome == CaveSubEvent::kRecluse)
        return notifyObservers(&ExpeditionObserver::onCaveEvent, eventOf(reply));
    showRewardInExp(cave->getReward());
    removeEvent(eventOf(reply));
}

void ExpeditionManager::onPickupCaveRewardRequest(const ExpeditionEventId& event) {
    Socket::instance().sendAndLock(requestFor<msg::msgc14914>(event));
}

void ExpeditionManager::onPickupCaveRewardReply(const msg::msgs14914& reply) {
    const ExpeditionEvent* event = findEvent(eventOf(reply));
    if (const auto* cave = event ? event->getContent<ExpeditionCave>() : nullptr) showRewardInExp(cave->getReward());
    removeEvent(eventOf(reply));
}

// ---------------------------------------------------------------- merchants, treasure houses

void ExpeditionManager::onBuyExpStoreItemRequest(const ExpeditionEventId& event, int position) {
    auto request = requestFor<msg::msgc14915>(event);
    request.set_shop_item_id(position);
    Socket::instance().sendAndLock(request);
}

void ExpeditionManager::onBuyExpStoreItemReply(const msg::msgs14915& reply) {
    const ExpeditionEvent* event = findEvent(eventOf(reply));
    const auto* merchant = event ? event->getContent<ExpeditionMerchant>() : nullptr;
    if (const auto goods = merchant ? merchant->getGoods(reply.shop_item_id()) : nullptr)
        g_scene->showReward({goods->row->shop_item});
    onGetEventInfoRequest(eventOf(reply));
}

void ExpeditionManager::onPickStorePrizeRequest(const ExpeditionEventId& event, int prizeId) {
    auto request = requestFor<msg::msgc14916>(event);
    request.set_reward_id(prizeId);
    Socket::instance().sendAndLock(request);
}

void ExpeditionManager::onPickStorePrizeReply(const msg::msgs14916& reply) {
    if (const auto prize = RemainsSuperPrizeConfig::find(reply.reward_id()))
        g_scene->showReward(rewardsOf(prize->reward));
    onGetEventInfoRequest(eventOf(reply));
}

void ExpeditionManager::onOpenTreasureBoxRequest(const ExpeditionEventId& event, int box) {
    auto request = requestFor<msg::msgc14917>(event);
    request.set_box_index(box);
    Socket::instance().sendAndLock(request);
}

void ExpeditionManager::onOpenTreasureBoxReply(const msg::msgs14917& reply) {
    const auto prize = RemainsTreasureConfig::find(reply.reward_id());
    if (prize && prize->treasure.first > 0) showRewardInExp({prize->treasure});
    onGetEventInfoRequest(eventOf(reply));
}
