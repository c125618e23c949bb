/*
 * Runs the dialog with the player's heroes, the menu of hero queues and the saint area. The chosen
 * queue and both switches are kept in the managers, so each change is written there first and then
 * read back by refresh(), which works out the ids and gives them to the rows. In the world, the
 * rows are built only when the heroes' states have arrived. The saint area and the queue menu have
 * their own refresh functions and don't touch the rows.
 */
#include "Hero/HeroListPanel.h"

#include <algorithm>

#include "Elements/Marks.h"
#include "Hero/HeroItemView.h"
#include "Hero/HeroPanel.h"
#include "Hero/HeroSteps.h"
#include "Player/GamePlayer.h"
#include "RedDot/RedDotManager.h"
#include "Saint/SaintUpgradePanel.h"
#include "Serialize.h"
#include "UI/ShowRows.h"
#include "UI/ViewUtil.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"

REGISTER_DIALOG(HeroListPanel, "Hero.HeroListPanel");

// A static object, so the dot on the hero button of the scene doesn't depend on this dialog being
// open. It is lit if one of the strongest heroes has a next step, or if getNextStrongest() finds
// something.
static const RedDot doorDot({
    .node = "sceneUI.panel_btns.hero",
    .events = HeroSteps::events(),
    .check =
        [] {
            return HeroSteps::isAnyStrongest([](const Hero& hero) { return HeroSteps::nextOf(hero).has_value(); }) ||
                   HeroSteps::getNextStrongest();
        },
});

void HeroListPanel::initNode() {
    initSwitch("select", &HeroManager::isShowDeputy, &HeroManager::setIsShowDeputy);
    initSwitch("select1", &HeroManager::isShowEquip, &HeroManager::setIsShowEquip);

    const auto open = [this](const char* child, const char* dialog) {
        // The handler keeps only the pointer `dialog`, so callers must pass text that stays alive,
        // such as the literals below.
        need(child).onTap([dialog] { g_scene->openDialog(dialog); });
    };
    open("recruite", "RecruitPanel");
    open("book", "HeroRecruitListPanel");
    open("listbutton", "ListDescPanel");
    need("wusheng.button").onTap(openSaint);
    need("wusheng.box").onTap([] {
        if (HeroManager::instance().getSaintInfo().hasSanitReward())
            g_scene->openDialog("SaintBoxRewardPanel");
        else
            g_scene->showTipByKey("List_saintBoxLocked");
    });
    need("listbtnxiala").onTap([this] { showQueues(!need("queue_list").isVisible()); });
    need("queue_list.mask").onTap([this] { showQueues(false); });
    // Row 0 stands for all heroes and has no queue behind it; the queues start at 1, and so does
    // the loop in refreshQueues().
    for (int i = 0; i <= HeroListManager::kMaxListCount; ++i)
        need("queue_list.rows.selectbg" + std::to_string(i)).onTap([this, i] { selectQueue(i); });

    refreshQueues();
    refreshSaint();
    // While the flag is set, refresh() updates only the count. onUpdateHeroState() clears it and
    // builds the rows, so the cards start with the new states.
    m_waitsForStates = GamePlayer::instance().isInWorld();
    if (m_waitsForStates)
        HeroManager::instance().onUpdateHeroStateRequest();
    else
        refresh();
    observe(HeroManager::instance());
    observe(HeroListManager::instance());
}

void HeroListPanel::initListener() {
    listen(tactics_goto_get, [this] { close(); });
}

void HeroListPanel::initSwitch(const char* name, bool (HeroManager::*isOn)() const, void (HeroManager::*set)(bool)) {
    Node& box = need(name);
    const auto tick = [&box, isOn] { box.need("selected").setVisible((HeroManager::instance().*isOn)()); };
    tick();
    // The setter gets the opposite of what the getter returns, then tick() reads the stored value
    // back. The rows must be rebuilt for both switches: one changes which heroes are listed, the
    // other what their cards show.
    box.onTap([this, tick, isOn, set] {
        HeroManager& heroes = HeroManager::instance();
        (heroes.*set)(!(heroes.*isOn)());
        tick();
        refresh();
    });
}

// --- the heroes

// The strongest heroes come first, then all others. Deputies follow their primary hero.
static std::vector<int> allHeroes(bool showsDeputies) {
    HeroManager& heroes = HeroManager::instance();
    const auto fighters = heroes.getSaintInfo().getStrongestGroup();
    std::vector<int> all = heroes.getHeroList(showsDeputies);
    // The sort key is the position in the strongest group, and a deputy takes the position of his
    // primary hero. Heroes outside the group get its size as the key. With the group {A, B}, A and
    // his deputies get 0, B gets 1 and the others get 2. The sort is stable, so heroes with equal
    // keys keep the order of getHeroList().
    std::ranges::stable_sort(all, {}, [&](int id) {
        const Hero* hero = heroes.getHero(id);
        return std::ranges::find(fighters, hero->isDeputy() ? heroes.getHero(hero->getPrimaryHero()) : hero) -
               fighters.begin();
    });
    return all;
}

std::vector<int> HeroListPanel::shownHeroes() const {
    const bool showsDeputies = HeroManager::instance().isShowDeputy();
    const HeroQueue* queue = HeroListManager::instance().getList(HeroListManager::instance().getSelected());
    if (!queue) return allHeroes(showsDeputies);
    // A copy, because the deputies are removed from it and the queue must stay as it is. The
    // queue's own order is kept.
    std::vector<int> shown = queue->getHeroList();
    std::erase_if(shown, [&](int id) { return !showsDeputies && HeroManager::instance().getHero(id)->isDeputy(); });
    return shown;
}

void HeroListPanel::refresh() {
    need<Label>("count").setString(Serialize::format("List_count", HeroManager::instance().getHeroGotCount()));
    if (m_waitsForStates) return;
    m_shown = shownHeroes();
    // m_shown is read at the tap, so HeroPanel turns the pages in the order of the rows.
    showRows<HeroItemView>(need("heroList"), m_shown, [this](int heroId) {
        g_scene->openDialog<HeroPanel>({.heroId = heroId, .heroList = m_shown});
    });
}

void HeroListPanel::onUpdateHeroState() {
    // Only the first update after opening builds the rows. Later ones reach each HeroItemView
    // directly, as it observes the same event.
    if (std::exchange(m_waitsForStates, false)) refresh();
}

// --- queues

void HeroListPanel::refreshQueues() {
    const HeroListManager& lists = HeroListManager::instance();
    const HeroQueue* selected = lists.getList(lists.getSelected());
    need<Label>("name").setString(selected ? selected->getName() : Serialize::text("List_all"));
    for (int i = 1; i <= HeroListManager::kMaxListCount; ++i) {
        Node& row = need("queue_list.rows.selectbg" + std::to_string(i));
        row.setVisible(lists.getList(i)->isOpen());
        row.need<Label>("teamname").setString(lists.getList(i)->getName());
    }
}

void HeroListPanel::showQueues(bool shown) {
    refreshQueues();
    need("queue_list").setVisible(shown);
}

void HeroListPanel::selectQueue(int index) {
    // The choice must be stored first, because both showQueues(), through the name label, and
    // refresh() read it.
    HeroListManager::instance().setSelected(index);
    showQueues(false);
    need<ScrollView>("heroList").scrollToTop();
    refresh();
}

void HeroListPanel::onEditList(int index) {
    // A queue that isn't selected can change only the menu, so the rows stay.
    refreshQueues();
    if (index == HeroListManager::instance().getSelected()) refresh();
}

// --- the saint level

void HeroListPanel::refreshSaint() {
    const SaintInfo& saint = HeroManager::instance().getSaintInfo();
    const Node& area = need("wusheng");
    // Without a further target, the target is the current level, so the box shows for example
    // "7/7" with a full bar. Level 7 with target 10 gives "7/10" and 70%.
    const int level = saint.getSaintLevel(), target = saint.getTargetLevel().value_or(level);
    // With 300 of 500 points, 200 are missing and the bar is at 60%. A width of 0 leaves nothing
    // missing and gives a full bar, without a division by zero.
    const auto [done, width] = saint.getSaintProgress();
    const int64_t missing = width - done;
    area.need<Label>("number").setString(std::to_string(saint.getSaintPower()));
    area.need<Label>("level").setString(Serialize::format("Hero_saintLevel", level));
    auto& state = area.need<Label>("zhanlizhi");
    state.setString(missing > 0 ? Serialize::format("List_saintMissing", missing)
                                : Serialize::text(saint.getTargetLevel() ? "List_saintReady" : "List_saintFull"));
    state.setColorId(missing > 0 ? "New3" : "A7");
    area.need<ProgressBar>("jindu").setPercent(width > 0 ? static_cast<float>(done) * 100 / static_cast<float>(width)
                                                         : 100);
    area.need<Label>("box_jindu").setString(std::to_string(level) + "/" + std::to_string(target));
    area.need<ProgressBar>("jindu2").setPercent(
        saint.getTargetLevel() && target > 0 ? static_cast<float>(level) * 100 / static_cast<float>(target) : 100);
    area.need<Button>("button").setString(
        Serialize::text(saint.isFullSaintLevel() ? "List_saintLook" : "List_saintRaise"));
    area.need<Button>("button").setKind(saint.canUpgradeSaintLev() ? Button::Kind::Primary : Button::Kind::Secondary);
    area.need<Chest>("box").setState(saint.hasSanitRewardOpen() ? Chest::State::Ready : Chest::State::Closed);
}

void HeroListPanel::onSaintHeroInfoChange(int64_t old, int64_t power) {
    refreshSaint();
    // Must follow refreshSaint(), which writes the final number at once and would overwrite the
    // start of the count.
    ViewUtil::startCountUp(need<Label>("wusheng.number"), {.startNum = old, .endNum = power, .interval = 0.5f});
}

// On the home screen, HomeUI also opens SaintUpgradePanel, so the dialog can be open already.
void HeroListPanel::onUpgradeSaintLev() {
    refreshSaint();
    if (!g_scene->getDialog<SaintUpgradePanel>()) g_scene->openDialog<SaintUpgradePanel>();
}
