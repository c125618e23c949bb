/*
 * Runs the dialog for one hero, from the choice of the hero to the tabs, the arrows and the
 * effects after an upgrade. initNode() settles m_heroId and the hero list first, because the tabs,
 * paging and drawing read them. Paging and changed values both lead to refresh(), which redraws
 * the card, recomputes the locks and sends hero_panel_changed. The red dots of the tabs listen to
 * that event and find the hero through getShownHero().
 */
#include "Hero/HeroPanel.h"

#include <algorithm>

#include "Growth/UpgradeStarPanel.h"
#include "Hero/AttrListNode.h"
#include "Hero/HeroDisplay.h"
#include "Hero/HeroSteps.h"
#include "Hero/HeroTabPage.h"
#include "Player/DayEvents.h"
#include "RedDot/RedDotManager.h"
#include "Refinement/RefineUtil.h"
#include "Serialize.h"
#include "Tactics/TacticsUtil.h"
#include "UI/HelpTips.h"
#include "UI/Shine.h"
#include "Util/FindIn.h"
#include "Util/NodeUtil.h"
#include "platform/Audio.h"
#include "platform/Widgets.h"
#include "shared/battle/AttrType.h"

REGISTER_DIALOG(HeroPanel, "Hero.HeroPanel");

namespace {

// `name` is the key that Args::tab, lockOf() and HeroSteps use. `page` is the node that
// openTabNode() opens.
struct Tab {
    const char *name, *page;
};
// The tabs in the order of their buttons, teb1 to teb7.
constexpr Tab kTabs[] = {{"equip", "GrowTabNode"},         {"skill", "SkillTabNode"}, {"armType", "SoilderTabNode"},
                         {"legion", "LegionTabNode"},      {"fate", "FateTabNode"},   {"refine", "HeroRefineTabNode"},
                         {"tactics", "HeroTacticsTabNode"}};
// Counts from 1 like the buttons, so it stands for kTabs[6].
constexpr int kTacticsTab = 7;

std::string buttonOf(int tab) { return "teb" + std::to_string(tab); }

// Button numbers start at 1 and the array at 0, so tab 4 reads kTabs[3], "legion".
// hero_panel_changed is among the events because turning to another hero changes the answer
// although no hero has changed. Without an open panel or with a hero the player doesn't own, the
// check is false.
const RedDots tabDots([] {
    std::vector<RedDotConfig> dots;
    std::vector<EventKey> events = HeroSteps::events();
    events.emplace_back(hero_panel_changed);
    for (const int tab : {1, 2, 3, 4}) {
        dots.push_back({
            .node = "HeroPanel." + buttonOf(tab),
            .events = events,
            .check =
                [tab] {
                    const Hero* hero = HeroPanel::getShownHero();
                    return hero && HeroSteps::wearsDot(*hero, kTabs[tab - 1].name);
                },
        });
    }
    return dots;
});

// Returns true if the hero can take the requested step now. Without a requested step, returns true if he can improve on
// the requested tab. The tab "fate" is checked by serves() instead.
bool hasStepOn(const HeroPanel::Args& args, const Hero& hero) {
    // A known step decides alone, whatever the tab is. The tab counts only if the step is empty or
    // unknown.
    const std::string& tab = args.tab;
    if (args.step == "points") return HeroSteps::canTake(hero, HeroStep::kPoints);
    if (args.step == "equip") return HeroSteps::canWear(hero);
    if (args.step == "treasure") return HeroSteps::canWearTreasure(hero);
    if (tab == "refine") return RefineUtil::isRedDot(hero);
    if (tab == "tactics") return TacticsUtil::isRedDot(hero);
    return HeroSteps::nextOf(hero, tab).has_value();
}

}  // namespace

HeroPanel::HeroPanel(Args args) : m_args(std::move(args)) { fileName = "GameScene/NodeUI/HeroMain"; }

const Hero* HeroPanel::getShownHero() {
    const auto* panel = g_scene->getDialog<HeroPanel>();
    const Hero* hero = panel ? HeroManager::instance().getHero(panel->m_heroId) : nullptr;
    // getHero() also returns heroes that the player doesn't own, so isGot() has to filter them
    // out.
    return hero && hero->isGot() ? hero : nullptr;
}

void HeroPanel::initNode() {
    // A list from the caller skips this search. Otherwise the strongest group is tried with the
    // strict test hasStepOn(), and then the same group followed by all owned heroes with the
    // milder serves(). Heroes that occur twice do no harm, because the first match wins. The
    // insertion can invalidate `served`, so it is assigned again before it is read.
    if (m_args.heroList.empty()) {
        HeroManager& heroes = HeroManager::instance();
        const auto all = heroes.getAllHeroGotWithSort();
        for (const Hero* hero : all) m_args.heroList.push_back(hero->getId());
        auto candidates = heroes.getSaintInfo().getStrongestGroup();
        auto served = std::ranges::find_if(candidates, [this](const Hero* hero) { return hasStepOn(m_args, *hero); });
        if (served == candidates.end()) {
            candidates.insert(candidates.end(), all.begin(), all.end());
            served = std::ranges::find_if(candidates, [this](const Hero* hero) { return serves(*hero); });
        }
        // A requested hero takes precedence over the search. If nobody passed either test, the
        // first candidate is shown.
        if (m_args.heroId <= 0 && !candidates.empty())
            m_args.heroId = (served == candidates.end() ? candidates.front() : *served)->getId();
    }
    // With heroId 0 and the list {12, 7}, this gives 12. With heroId 0 and an empty list, it gives
    // 0.
    m_heroId = m_args.heroId > 0 ? m_args.heroId : m_args.heroList.empty() ? 0 : m_args.heroList.front();
    if (!m_heroId || !HeroManager::instance().getHero(m_heroId)) {
        m_heroId = 0;
        return addOpenCallBack([this] { close(); });  // there is no hero to show
    }
    // The arrows need the shown hero as their starting point in the list. A requested hero may be
    // absent from it, for example if the player doesn't own him.
    if (std::ranges::count(m_args.heroList, m_heroId) == 0) m_args.heroList.insert(m_args.heroList.begin(), m_heroId);

    need("zuo").onTap([this] { page(-1); });
    need("you").onTap([this] { page(1); });
    need("attrBtn").onTap([this] { switchAttributes(); });
    need("reset").onTap([this] { openReset(); });
    HelpTips::explainOnTap(need("help"), Serialize::text("hero_panel_help_tips"));
    initTabs();
    // Step 0 draws the chosen hero without turning. It comes after initTabs(), so the tab
    // callbacks are already in place.
    page(0);
}

void HeroPanel::initListener() {
    listen(tactics_goto_get, [this] { close(); });
    // Some tabs have an opening day, and refresh() recomputes their locks.
    listen(day_counts_changed, [this] { refresh(); });
}

void HeroPanel::onEnter() {
    Dialog::onEnter();
    observe(HeroManager::instance());
    const auto& [name, arg] = m_args.openDialog;
    // The name is cleared as the dialog opens, so entering the scene again doesn't open it a
    // second time.
    if (!name.empty()) g_scene->openDialog(std::exchange(m_args.openDialog.name, ""), arg);
}

void HeroPanel::onExit() {
    Audio::stopEffect(m_voice);
    Dialog::onExit();
}

// Returns true if the requested tab is useful for the hero.
bool HeroPanel::serves(const Hero& hero) const {
    if (m_args.tab == "legion") return !!hero.isUnlockAtDeputyPos(DeputyPos::kPos1);
    if (m_args.tab == "fate")
        return std::ranges::any_of(HeroManager::instance().getFateInfo().getFateByHero(hero.getId()),
                                   &HeroFate::invitesUpgrade);
    if (m_args.tab == "skill") return HeroSteps::findFreeSlot(hero, HeroStep::kRune);
    // Tabs without a test above, such as "equip" or "refine", suit any hero, so the first
    // candidate is taken.
    return m_args.tab != "tactics" || TacticsUtil::isTacticsFuncOpen(hero);
}

// --- tabs

// Returns the condition that opens a locked tab. Empty if the tab is open.
std::string HeroPanel::lockOf(const std::string& tab) const {
    // Of these conditions, only the one for "tactics" depends on the shown hero, so the locks must
    // be computed again after paging. Names without a condition count as open.
    const HeroManager& heroes = HeroManager::instance();
    if (tab == "armType" && !heroes.isSoilderFuncOpen())
        return getOpenStr(HeroUtil::kSoilderFuncOpenDay, HeroUtil::kSoilderFuncOpenRank);
    if (tab == "legion" && !heroes.isDeputyFuncOpen())
        return getOpenStr(HeroUtil::kDeputyFuncOpenDay, HeroUtil::kDeputyFuncOpenRank);
    if (tab == "fate" && !heroes.isFateFuncOpen())
        return Serialize::format("HeroMain_lockLord", HeroUtil::kFateFuncOpenLevel);
    if (tab == "refine" && !heroes.isRefineFuncOpen()) return HeroManager::getRefineLockTips();
    if (tab == "tactics" && !TacticsUtil::isTacticsFuncOpen(mustExist(HeroManager::instance().getHero(m_heroId))))
        return TacticsUtil::getTacticsLockTips();
    return "";
}

void HeroPanel::initTabs() {
    int number = 0;
    for (const Tab& tab : kTabs) {
        auto& button = need<TabButton>(buttonOf(++number));
        // The lock is checked at each selection because it can change while the panel is open. A
        // locked tab shows its condition and returns false before its page is opened.
        addTabButton(tab.name, button, [this, tab] {
            const std::string lock = lockOf(tab.name);
            if (!lock.empty()) g_scene->showTips(lock);
            return lock.empty() && openTabNode(tab.page);
        });
    }
    selectTabButton(m_args.tab);
    if (getCurSelectTab().empty()) selectTabButton(kTabs[0].name);  // the requested tab is locked or unknown
}

void HeroPanel::onAddTabNode(Node& page, const std::string&) { page.setPlacement({.left = 374, .top = 62}); }

void HeroPanel::onTabNodeSwitchIn(Node& page, const std::string&) {
    // This is how a page learns which hero to show. page() calls it too, for the page that is
    // already visible.
    if (auto* content = dynamic_cast<HeroTabPage*>(&page)) content->setModel(m_heroId);
}

// --- the hero

void HeroPanel::page(int step) {
    const int old = std::exchange(m_heroId, turnToHero(*this, m_args.heroList, m_heroId, step));
    // If turning leads back to the same hero, for example in a list of one, his voice doesn't
    // start again.
    if (step != 0 && m_heroId == old) return;
    playVoice();
    refresh();
    if (step == 0) return;
    if (m_attributes) m_attributes->setModel(m_heroId);
    for (const Tab& tab : kTabs) {
        Node* content = getTabNode(tab.page);
        // Hidden pages keep their old hero for now and get the current one when they are switched
        // in.
        if (content && content->isVisible()) onTabNodeSwitchIn(*content, tab.page);
    }
}

void HeroPanel::playVoice() {
    // The handle is reset to 0 first, so that a hero without a voice doesn't leave a stale one for
    // onExit() to stop.
    Audio::stopEffect(std::exchange(m_voice, 0));
    const std::string& voice = HeroManager::instance().getHero(m_heroId)->getSound();
    if (!voice.empty()) m_voice = Audio::playEffect(voice);
}

void HeroPanel::refresh() {
    const Hero* hero = HeroManager::instance().getHero(m_heroId);
    if (!hero) return;
    Node& card = need("left.HeroCard");
    auto& level = card.need<Label>("level");
    // Must be read before the label gets its new text, or the comparison below would find no
    // change.
    const std::string levelBefore = level.getString();
    showHeroCard(card, *hero);
    // True only if the previous refresh showed the same hero. Changes are highlighted then, but
    // not on opening or paging: going from 0 to 12 gives false, 12 to 12 true, and 12 to 7 false.
    const bool isSame = std::exchange(m_shownHero, m_heroId) == m_heroId;
    const auto show = [&](const char* label, const std::string& text) {
        showChange(card.need<Label>(label), text, isSame);
    };
    level.setString(Serialize::format("Hero_saintLevel", hero->getLevel()));
    if (isSame && level.getString() != levelBefore) shine(level);
    show("ability", std::to_string(hero->getFightPower()));
    // The cast drops the fraction, so 1520.9 appears as 1520.
    show("hp", std::to_string(static_cast<int64_t>(hero->getAttr(AttrType::kMaxHp))));
    need<Button>("reset").setEnabledLook(HeroManager::getResetLockTips().empty());
    need(buttonOf(kTacticsTab)).setVisible(TacticsUtil::isHasTacticsSystem(*hero));
    int number = 0;
    for (const Tab& tab : kTabs) need<TabButton>(buttonOf(++number)).setLocked(!lockOf(tab.name).empty());
    // Comes last, when the card and the locks already match m_heroId.
    EventDispatcher::instance().dispatcher(hero_panel_changed, m_heroId);
}

void HeroPanel::switchAttributes() {
    AttrListNode::turnCard(m_attributes, need("left"), "HeroCard", need<Button>("attrBtn"), m_heroId);
}

void HeroPanel::openReset() {
    const std::string lock = HeroManager::getResetLockTips();
    if (lock.empty())
        g_scene->openDialog("Hero.ResetPanel", {{"heroId", m_heroId}});
    else
        g_scene->showTips(lock);
}

// --- changes of the hero

void HeroPanel::onValuesChanged(int heroId) {
    // The manager reports changes of all heroes, so those that aren't shown are ignored here and
    // in the functions below.
    if (heroId == m_heroId) refresh();
}

void HeroPanel::onUpgradeStarLv(int heroId) {
    if (heroId == m_heroId) g_scene->openDialog<UpgradeStarPanel>({.heroId = heroId});
}

void HeroPanel::onUpgradeQuality(int heroId) {
    if (heroId == m_heroId) g_scene->openDialog<UpgradeQualityPanel>({.heroId = heroId});
}

void HeroPanel::onUpgradeLevel(int heroId) {
    if (heroId != m_heroId) return;
    const auto effect = createEffect("KaPaiShengJi");
    Node& card = need("left");
    effect->setPosition(card.getContentSize().width / 2, card.getContentSize().height / 2);
    // The effect lasts for one run of its animation and then removes itself. Otherwise effects
    // would pile up on the card with each level.
    effect->runAction(sequence(delay(effect->getDuration("animation")), removeSelf()));
    card.addChild(effect);
    g_scene->showTipByKey("HeroMain_levelUp");
}
