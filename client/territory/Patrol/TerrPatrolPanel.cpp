/*
 * Shows the patrol queues as cells and, below them, one section for the selected queue: a plan if
 * it is empty, or else its gains and the events. Each queue has its own plan of hero, time and
 * type, which the player edits here and begin() sends through the building. The dialog doesn't
 * change a queue when it sends a request; it waits for the queue to report the change and then
 * redraws the cell and the section. The second dialog lists the patrol types for a time and
 * returns the chosen one through a callback.
 */
#include "Patrol/TerrPatrolPanel.h"

#include "Buildings/TerrBuildManager.h"
#include "Hero/HeroDisplay.h"
#include "Hero/HeroManager.h"
#include "Item/Balance.h"
#include "Item/ItemNode.h"
#include "Item/ItemNodes.h"
#include "Item/ItemRow.h"
#include "LineUp/StageSelectHeroPanel.h"
#include "Player/GamePlayer.h"
#include "Questions/CostConfirmPanel.h"
#include "Serialize.h"
#include "Util/FindIn.h"
#include "Util/Number.h"
#include "Util/TimeText.h"
#include "Vip/VipManager.h"
#include "platform/Label.h"
#include "platform/Layout.h"
#include "platform/ScrollView.h"
#include "platform/Theme.h"
#include "platform/Widgets.h"
#include "shared/items/ItemIds.h"

REGISTER_DIALOG(TerrPatrolPanel, "Territory.TerrPatrolPanel");
REGISTER_DIALOG(TerrPatrolSelectModePanel, "Territory.TerrPatrolSelectModePanel");

namespace {

constexpr int kQueueTotalNum = 4;  // number of queues for which the dialog has space

std::string typeName(int patrolType) { return Serialize::text("Patrol_type" + std::to_string(patrolType)); }
std::string cardName(int level) {
    const auto card = VipConfig::find(level);
    return card ? card->name : "";
}

// An unknown type costs 0 and is therefore shown as free.
int priceOf(int patrolType) {
    const auto row = TerrPatrolTypeConfig::find(patrolType);
    return row ? row->cost : 0;
}

// The list is taken by value, so cutting it to four items leaves the list of the queue unchanged.
void showItems(ItemRow& row, RewardList items) {
    constexpr size_t kItemTotalNum = 4;
    if (items.size() > kItemTotalNum) items.resize(kItemTotalNum);
    row.show(items);
}

}  // namespace

// An id without a queue, such as 0, selects queue 1. The initializer of m_selected already uses
// m_build, so m_build must stay declared before it in the class.
TerrPatrolPanel::TerrPatrolPanel(Args args)
    : m_build(dynamic_cast<TerrBuildingJiangJunFu&>(
          mustExist(TerrBuildManager::instance().getBuildByType(TerrBuildType::kJiangJunFu)))),
      m_selected(m_build.getPatrolQueueBy(args.patrolIndex) ? args.patrolIndex : 1) {
    fileName = "MenuScene/NodeUI/TerrPatrol";
}

void TerrPatrolPanel::initNode() {
    // Stops at the first id without a queue, so the ids must run from 1 without gaps.
    for (int id = 1; id <= kQueueTotalNum && m_build.getPatrolQueueBy(id); ++id)
        initQueue(id, need("queue" + std::to_string(id)));
    for (const TerrPatrolTimeConfig& row : TerrPatrolTimeConfig::rows()) {
        auto* button = find<TabButton>("plan.time" + std::to_string(row.id));
        // The layout decides how many times can be offered: the first row without a button ends
        // the loop.
        if (!button) break;
        button->setString(Serialize::format("Patrol_hours", Number::formatFloat(row.patrol_time, 1)));
        m_times.addTabButton(row.id, *button, [this, id = row.id] { return selectTime(id); });
    }
    need("gains.claim").onTap([this] {
        // The button only looks disabled while the patrol is away, so the tap checks the state
        // again.
        if (getQueue(m_selected).isFinished()) m_build.onGetPatrolRewardRequest(m_selected);
    });
    need("plan.type").onTap([this] {
        openDialog<TerrPatrolSelectModePanel>(
            {.timeType = getPlan().timeType, .patrolType = getPlan().patrolType, .callback = [this](int patrolType) {
                 getPlan().patrolType = patrolType;
                 refreshPlan();
             }});
    });
    need("plan.begin").onTap([this] { begin(); });
    // select() ignores a locked queue, which would leave the section below without content. So the
    // dialog falls back to the first queue before the call.
    if (getQueue(m_selected).isLocked()) m_selected = 1;
    select(m_selected);
    // Observing starts after all cells exist, because a report leads to refreshQueue(), which
    // looks up the cell and the plan of the queue.
    for (const auto& [id, cell] : m_cells) observe(getQueue(id));
    m_build.onGetPatrolQueueRequest();
}

void TerrPatrolPanel::onQueueInfoChanged(int queueId) {
    refreshQueue(queueId);
    // The section is redrawn even if another queue has changed, because its event list covers all
    // patrols.
    refreshSection();
}

void TerrPatrolPanel::updateQueueTime(int64_t leftTime, int queueId) {
    // Only the selected queue has its remaining time on the screen.
    if (queueId == m_selected) need<Label>("gains.time").setString(formatTime("H:M:S", leftTime));
}

// ---------------------------------------------------------------- patrol queues

void TerrPatrolPanel::initQueue(int queueId, Node& cell) {
    TerrPatrolQueue& queue = getQueue(queueId);
    queue.updateState();
    // Starts with the default time and type. Values of a patrol that the queue already holds
    // replace them, so the next plan for this queue proposes the same hero, time and type again.
    Plan& plan = m_plans[queueId];
    if (const Hero* hero = queue.getHero()) plan.heroId = hero->getId();
    if (queue.getPatrolTimeType() > 0) plan.timeType = queue.getPatrolTimeType();
    if (queue.getPatrolType() > 0) plan.patrolType = queue.getPatrolType();
    m_cells[queueId] = &cell;
    // In the selected queue, a tap chooses another hero until the hero has left.
    cell.onTap([this, queueId] {
        if (queueId == m_selected && getQueue(queueId).isEmpty())
            chooseHero(queueId);
        else
            select(queueId);
    });
    // Otherwise the picture of the hero could take the taps that are meant for the cell.
    cell.need<ItemNode>("hero").setTouchEnable(false);
    cell.need("add").onTap([this, queueId] { chooseHero(queueId); });
    cell.need("hero.cancel").onTap([this, queueId] { setHero(queueId, 0); });
    cell.need("lock.unlock").onTap([this, queueId] {
        // The condition of the queue may be met while the question is open, so the check tells
        // whether it is still locked and there is something to buy.
        openDialog<CostConfirmPanel>({.cost = getQueue(queueId).getBuyCost(),
                                      .desc = Serialize::text("Patrol_askUnlock"),
                                      .okHandler = [this, queueId] { m_build.onBuyPatrolQueueRequest(queueId); },
                                      .check = [this, queueId] { return getQueue(queueId).isLocked(); }});
    });
    // Must come last, because it reads the plan and the cell that were stored above.
    refreshQueue(queueId);
}

void TerrPatrolPanel::refreshQueue(int queueId) {
    const TerrPatrolQueue& queue = getQueue(queueId);
    Node& cell = *m_cells.at(queueId);
    const int heroId = m_plans.at(queueId).heroId;
    const bool isOut = !queue.isEmpty(), isLocked = queue.isLocked();
    // A patrol that is out shows the hero of the queue, whatever the plan says. Otherwise the
    // planned hero is shown, or none if the id is 0.
    const Hero* hero = isOut ? queue.getHero() : heroId > 0 ? HeroManager::instance().getHero(heroId) : nullptr;
    cell.need<Label>("name").setString(queue.getName());
    cell.need("hero").setVisible(hero);
    if (hero) showHeroItem(cell.need<ItemNode>("hero"), *hero);
    cell.need("hero.cancel").setVisible(!isOut);
    // Offered only if a hero can be chosen now: the queue is empty and open, and its plan has no
    // hero yet.
    cell.need("add").setVisible(!isOut && !hero && !isLocked);
    cell.need("lock").setVisible(isLocked);
    cell.need<Label>("lock.condition").setString(queue.getConditionDesc());
    cell.need("state").setVisible(isOut);
    auto& state = cell.need<Label>("state.text");
    state.setString(Serialize::text(queue.isFinished() ? "Patrol_back" : "Patrol_away"));
    state.setColorId(queue.isFinished() ? "A7" : "B1");
    cell.need("selected").setVisible(queueId == m_selected);
}

void TerrPatrolPanel::select(int queueId) {
    // A locked queue can't be selected, so the section always keeps showing the earlier one.
    if (getQueue(queueId).isLocked()) return;
    m_selected = queueId;
    for (const auto& [id, cell] : m_cells) cell->need("selected").setVisible(id == queueId);
    refreshSection();
}

void TerrPatrolPanel::refreshSection() {
    const TerrPatrolQueue& queue = getQueue(m_selected);
    need("gains").setVisible(!queue.isEmpty());
    need("events").setVisible(!queue.isEmpty());
    // The plan and the two other areas exclude each other: the plan appears only for an empty
    // queue.
    need("plan").setVisible(queue.isEmpty());
    if (queue.isEmpty()) return refreshPlan();
    refreshGains(queue);
    refreshEvents();
}

void TerrPatrolPanel::refreshGains(const TerrPatrolQueue& queue) {
    showItems(need<ItemRow>("gains.items"), queue.getRewardList());
    const bool isBack = queue.isFinished();
    need<Label>("gains.state").setString(Serialize::text(isBack ? "Patrol_back" : "Patrol_away"));
    need<Label>("gains.time").setString(isBack ? "" : formatTime("H:M:S", queue.getLeftTime()));
    auto& claim = need<Button>("gains.claim");
    claim.setKind(isBack ? Button::Kind::Primary : Button::Kind::Secondary);
    claim.setEnabledLook(isBack);
}

// Lists the latest events of all patrols, the newest first. If the player has scrolled down, the list keeps its
// position.
void TerrPatrolPanel::refreshEvents() {
    constexpr size_t kMax = 21;
    constexpr float kGap = 10;
    // A multimap keeps events that happened at the same time, and std::greater puts the newest
    // first.
    std::multimap<int64_t, std::string, std::greater<>> events;
    for (const auto& [id, queue] : m_build.getPatrolQueues())
        events.insert(queue->getEventList().begin(), queue->getEventList().end());
    // The number of events serves as the sign of a change: with the same total as last time, the
    // list stays as it is. The total is taken before the list is cut to 21 lines, so it also grows
    // when the list is full.
    if (std::exchange(m_listedEvents, events.size()) == events.size()) return;
    auto& list = need<ScrollView>("events.list");
    // The position must be read before the list is cleared. Example: with a content height of 500
    // in a view of 200, the top is at y = -300, since 500 - 300 = 200. At y = -100 the sum is 400,
    // so the player has scrolled down and the position is restored.
    const Vec place = list.getInnerPosition();
    const bool isAtTop = list.getInnerSize().height + place.y <= list.getContentSize().height;
    list.clear();
    for (const auto& [time, event] : events) {
        if (list.getItems().size() == kMax) break;
        const float width = list.getContentSize().width;
        auto text = std::make_shared<Label>("", Label::Style{.size = 17, .width = width});
        text->setRichText("<Gray>" + formatDate("H:M", time) + "  <A0>" + event);
        auto line = std::make_shared<Node>();
        // The height is taken from the finished text, because a long event wraps at the given
        // width and needs several lines.
        line->setContentSize({width, text->getContentSize().height + kGap});
        line->add(text).setPlacement({.left = 0});
        list.pushNode(line);
    }
    if (isAtTop)
        list.scrollToTop();
    else
        list.setInnerPosition(place);
}

// ---------------------------------------------------------------- planning a patrol

void TerrPatrolPanel::refreshPlan() {
    const Plan& plan = getPlan();
    const int price = priceOf(plan.patrolType);
    const bool hasHero = plan.heroId > 0, isFree = price <= 0;
    m_times.lightTabButton(plan.timeType);
    need<Label>("plan.type.name").setString(typeName(plan.patrolType));
    need("plan.items").setVisible(hasHero);
    need("plan.hint").setVisible(!hasHero);
    if (hasHero) showItems(need<ItemRow>("plan.items"), getQueue(m_selected).getConfigRewardList(plan.heroId));
    auto& begin = need<Button>("plan.begin");
    // The word for a free patrol and the price both depend on a chosen hero. Without one, the
    // button shows neither and only looks disabled; a tap still reaches begin(), which explains
    // what is missing.
    begin.setString(Serialize::text(hasHero && isFree ? "Patrol_beginFree" : "Patrol_begin"));
    begin.setPrice(hasHero && !isFree ? Theme::drawing("ingot") : nullptr, std::to_string(price));
    begin.setEnabledLook(hasHero);
}

bool TerrPatrolPanel::selectTime(int timeType) {
    const auto row = TerrPatrolTimeConfig::find(timeType);
    // Returns whether the player's card is sufficient. With need_vip 2 and a highest level of 1, a
    // tip names the needed card, the plan goes back to the default time, and the result is false.
    // The time must be the id of a row, as the row is used unchecked.
    const bool isOpen = row->need_vip <= VipManager::instance().getMaxMemberLevel();
    if (!isOpen) g_scene->showTips(Serialize::format("Patrol_needCard", cardName(row->need_vip)));
    getPlan().timeType = isOpen ? timeType : kTerrDefaultPatrolTimeType;
    refreshPlan();
    return isOpen;
}

void TerrPatrolPanel::setHero(int queueId, int heroId) {
    // The id 0 removes the hero from the plan, as the cancel button does.
    m_plans.at(queueId).heroId = heroId;
    refreshQueue(queueId);
    select(queueId);
}

void TerrPatrolPanel::chooseHero(int queueId) {
    select(queueId);
    StageSelectHeroPanel::Args args{.excludeRedHero = true,
                                    .selectHandler = [this, queueId](int heroId) { setHero(queueId, heroId); }};
    // The heroes planned for all queues are passed on, including this one, so that the selection
    // knows who is already in use. A queue without a hero adds a 0.
    for (const auto& [id, plan] : m_plans) args.haveSelected.insert(plan.heroId);
    openDialog<StageSelectHeroPanel>(std::move(args));
}

void TerrPatrolPanel::begin() {
    const Plan& plan = getPlan();
    const auto duration = TerrPatrolTimeConfig::find(plan.timeType);
    if (plan.heroId == 0) return g_scene->showTipByKey("Patrol_noHero");
    // selectTime() has already checked the card, but a plan can also take its time from an earlier
    // patrol in initQueue(), which skips that check.
    if (duration->need_vip > VipManager::instance().getMaxMemberLevel())
        return void(g_scene->showTips(Serialize::format("Patrol_timeLocked", cardName(duration->need_vip))));
    if (!GamePlayer::instance().isEnoughDiamond(priceOf(plan.patrolType)))
        return void(GamePlayer::instance().checkDiamond(0, true));
    if (getQueue(m_selected).isLocked()) return g_scene->showTipByKey("Patrol_locked");
    // Only the request is sent here. The section changes from the plan to the gains when the queue
    // reports that the patrol has begun.
    m_build.requestHeroSelect(m_selected, plan);
}

// ---------------------------------------------------------------- patrol types

void TerrPatrolSelectModePanel::initNode() {
    const auto duration = TerrPatrolTimeConfig::find(m_args.timeType);
    // Without a row for the time there is nothing to choose, and the list stays empty.
    if (!duration) return;
    auto& list = need<ScrollView>("list");
    for (const int type : duration->patrol_type) {
        const auto row = TerrPatrolTypeConfig::find(type);
        if (!row) continue;
        constexpr int kMinute = 60;
        const auto view = Layout::load("MenuScene/NodeUI/TerrPatrolModeItem");
        view->need<ThemeBox>("bg").setLook(type == m_args.patrolType ? Look::ListRowSelected : Look::ListRow);
        view->need<Label>("name").setString(typeName(type));
        // The seconds are turned into whole minutes, rounded down: 300 gives 5 and 90 gives 1. A
        // speed above 1 selects the other description.
        view->need<Label>("desc").setRichText(
            Serialize::format(row->speed > 1 ? "Patrol_desc2" : "Patrol_desc1", row->time / kMinute));
        view->need("free").setVisible(row->cost <= 0);
        view->need("price").setVisible(row->cost > 0);
        view->need<Price>("price").show({ItemId::kDiamond, row->cost});
        view->onTap([this, type] {
            // A second tap while the dialog is closing must not call the callback again.
            if (isClosing()) return;
            if (m_args.callback) m_args.callback(type);
            close();
        });
        list.pushNode(view);
    }
}
