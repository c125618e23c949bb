/*
 * Draws the refinement page of a hero: four item positions, his skills and one button that either
 * raises the level or wears items. Changes in the bag or in coins refresh the page, and show()
 * then redraws everything from the hero's current progress. `m_shown` keeps the progress from the
 * previous drawing, so show() can tell which positions gained items and animate them. Taps on
 * positions and skills open dialogs, while the button sends its requests through HeroManager. The
 * red dot and the upgrade hint at the top work without a page.
 */
#include <array>

#include "Bag/DepotManager.h"
#include "Hero/HeroDisplay.h"
#include "Hero/HeroManager.h"
#include "Hero/HeroPanel.h"
#include "Hero/HeroPlace.h"
#include "Hero/HeroSteps.h"
#include "Hero/HeroTabPage.h"
#include "Item/ItemNode.h"
#include "Player/GamePlayer.h"
#include "RedDot/RedDotManager.h"
#include "Refinement/RefineDisplay.h"
#include "Refinement/RefineUtil.h"
#include "Serialize.h"
#include "UI/ShowRows.h"
#include "Unlocks/FunctionNoticeManager.h"
#include "Util/FindIn.h"
#include "Util/NodeUtil.h"
#include "platform/Widgets.h"
#include "shared/heroes/RefineWorth.h"
#include "shared/lord/PlayerAttr.h"

// One of the four positions for refinement items.
class HeroRefineSlotNode : public NodeUI {
public:
    HeroRefineSlotNode() { fileName = "GameScene/NodeUI/HeroTrainItem"; }
    void setModel(const HeroPlace& place);
    void flash() { playEffect(*this, "FSHC_Icon", need("item").getPosition()); }

protected:
    void initNode() override;

private:
    void open();
    HeroPlace m_place;
};

// A skill that the hero has, or will get at a higher refinement level.
class HeroRefineSkillNode : public NodeUI {
public:
    HeroRefineSkillNode() { fileName = "GameScene/NodeUI/HeroTrainSkill"; }
    void setModel(const HeroPlace& skill);

protected:
    void initNode() override;

private:
    HeroPlace m_skill;
};

class HeroRefineTabNode : public HeroTabPage, public DepotObserver, public PlayerObserver {
public:
    HeroRefineTabNode() { fileName = "GameScene/NodeUI/HeroTrain"; }
    void onEnter() override;
    void setModel(int heroId) override;

    void onRefineUpgradeReply(int heroId) override {
        if (heroId == m_heroId && isShown()) g_scene->showTipByKey("HeroRefine_upDone");
    }
    void itemUpdate(const RewardList&) override { refresh(); }
    void onPlayerAttrChanged(PlayerAttr attrId, int64_t, int64_t) override {
        if (attrId == PlayerAttr::gold) refresh();  // making an item costs coins
    }

protected:
    void initNode() override;
    void show(const Hero& hero) override;

private:
    void showGrowth(const HeroRefine& before);
    void raise();

    // The progress drawn last, with which show() compares the new one. setModel() resets it for a
    // newly chosen hero.
    HeroRefine m_shown;
    // Index 0 holds position 1. initNode() fills the array, so show() must not run before it.
    std::array<HeroRefineSlotNode*, HeroRefine::kPositions> m_slots{};
};
REGISTER_VIEW(HeroRefineTabNode, "HeroRefine.HeroRefineTabNode");

// This check has no page to ask, so it takes the hero from HeroPanel; he may be null.
static const RedDot tabDot(
    {.node = "HeroPanel.teb6", .events = {hero_panel_changed, bag_changed, player_attr_changed}, .check = [] {
         const Hero* hero = HeroPanel::getShownHero();
         return hero && HeroManager::instance().isRefineFuncOpen() && RefineUtil::isRedDot(*hero);
     }});
static const FeatureUpgrade refineStep(FunctionOpenId::kRefine, [] {
    return HeroManager::instance().isRefineFuncOpen() && HeroSteps::isAnyStrongest(RefineUtil::isRedDot);
});

// ---------------------------------------------------------------- a position

void HeroRefineSlotNode::initNode() {
    // The item must not take the touch itself, or a tap on it wouldn't reach open().
    need<ItemNode>("item").setTouchEnable(false);
    onTap([this] { open(); });
}

void HeroRefineSlotNode::setModel(const HeroPlace& place) {
    m_place = place;
    const Hero& hero = mustExist(place.getHero());
    const auto [itemId, needed] = RefineWorth::getConfigItem(hero.getRefine().level, place.pos);
    const int worn = hero.getRefine().getItemNum(place.pos);
    const bool canWear = static_cast<bool>(RefineUtil::isCanWear(hero, place.pos));
    // Wearing takes precedence over making, so at most one of the three marks is visible. A
    // position that already holds an item and allows neither shows none of them.
    const bool canMerge = !canWear && RefineUtil::isCanMerge(hero, place.pos);
    need("wear").setVisible(canWear);
    need("merge").setVisible(canMerge);
    need("empty").setVisible(!canWear && !canMerge && worn == 0);
    auto& item = need<ItemNode>("item");
    item.initItem(itemId);
    need("shade").setVisible(worn == 0);
    // With 1 worn of 3 needed, the text is "(1/3)". The flag is false when a single item is
    // enough.
    item.setCustomCount("(" + std::to_string(worn) + "/" + std::to_string(needed) + ")", needed > 1);
}

void HeroRefineSlotNode::open() {
    const Hero& hero = mustExist(m_place.getHero());
    const bool canWear = static_cast<bool>(RefineUtil::isCanWear(hero, m_place.pos));
    // A full position has nothing left to make, so the tap does nothing.
    if (!canWear && RefineWorth::isWearFull(hero.getRefine(), m_place.pos)) return;
    g_scene->openDialog(canWear ? "HeroRefine.HeroRefineWearPanel" : "HeroRefine.HeroRefineMergePanel",
                        {{"heroId", m_place.heroId}, {"pos", m_place.pos}});
}

// ---------------------------------------------------------------- a skill

void HeroRefineSkillNode::initNode() {
    onTap([this] {
        g_scene->openDialog("HeroRefine.HeroRefineSkillInfoPanel", {{"heroId", m_skill.heroId}, {"pos", m_skill.pos}});
    });
}

void HeroRefineSkillNode::setModel(const HeroPlace& skill) {
    m_skill = skill;
    const Hero& hero = mustExist(skill.getHero());
    const int level = hero.getRefine().level, unlockLv = RefineUtil::getUnlockLv(hero, skill.pos);
    // `pos` counts from 1; at() throws if the number lies outside the skill list.
    const auto id = RefineWorth::getSkillList(hero.getId(), level).at(static_cast<size_t>(skill.pos - 1));
    const auto row = RefinementSkillTypeConfig::find(id);
    if (!row) return;
    // Reaching the unlock level is enough: with `unlockLv` 3, level 2 shows the lock and the
    // unlock text, level 3 shows the skill's level.
    const bool isUnlocked = level >= unlockLv;
    showRefineSkill(*this, *row);
    need("lock").setVisible(!isUnlocked);
    need("lv").setVisible(isUnlocked);
    need<Label>("lv").setString("Lv." + std::to_string(row->level));
    need("unlock").setVisible(!isUnlocked);
    need<Label>("unlock").setString(Serialize::format("HeroRefine_unlock", unlockLv));
}

// ---------------------------------------------------------------- the page

void HeroRefineTabNode::initNode() {
    for (size_t i = 0; i < m_slots.size(); ++i) {
        m_slots[i] = &need("slot" + std::to_string(i + 1)).add(create<HeroRefineSlotNode>());
        m_slots[i]->setPlacement({});
    }
    need("button").onTap([this] { raise(); });
}

void HeroRefineTabNode::onEnter() {
    HeroTabPage::onEnter();
    observe(DepotManager::instance());
    observe(GamePlayer::instance());
}

void HeroRefineTabNode::setModel(int heroId) {
    // Must come before the base call. Otherwise the next drawing would compare this hero with the
    // previous one and could animate gains that never happened.
    if (const Hero* next = HeroManager::instance().getHero(heroId)) m_shown = next->getRefine();
    HeroTabPage::setModel(heroId);
}

void HeroRefineTabNode::show(const Hero& hero) {
    const HeroRefine before = std::exchange(m_shown, hero.getRefine());
    const bool isMax = m_shown.level >= RefineWorth::getMaxRefineLv();
    need<Label>("level").setString(Serialize::format("HeroRefine_level", m_shown.level));
    for (int pos = 1; pos <= HeroRefine::kPositions; ++pos) {
        // One item is enough for the thread, even if the position needs more. At the maximum level
        // all threads show and the slots disappear.
        need("thread" + std::to_string(pos)).setVisible(isMax || m_shown.getItemNum(pos) > 0);
        HeroRefineSlotNode& slot = *m_slots[static_cast<size_t>(pos - 1)];
        slot.setVisible(!isMax);
        if (!isMax) slot.setModel({m_heroId, pos});
    }
    need<Button>("button").setString(Serialize::text(isMax                                ? "HeroRefine_buttonMax"
                                                     : RefineWorth::isCanUpgrade(m_shown) ? "HeroRefine_buttonUp"
                                                                                          : "HeroRefine_buttonWear"));
    // Follows the same conditions as raise(), so the button looks enabled when a tap would send a
    // request.
    need<Button>("button").setEnabledLook(!isMax &&
                                          (RefineWorth::isCanUpgrade(m_shown) || RefineUtil::isCanWear(hero)));
    std::vector<HeroPlace> skills(RefineWorth::getSkillList(m_heroId, m_shown.level).size());
    // Turns indexes into skill numbers: three skills give the places 1, 2 and 3.
    for (size_t i = 0; i < skills.size(); ++i) skills[i] = {m_heroId, static_cast<int>(i) + 1};
    showRows<HeroRefineSkillNode>(need("skills"), skills);
    // After a level change the positions ask for the items of another level, so the old and new
    // counts can't be compared.
    if (isShown() && before.level == m_shown.level) showGrowth(before);
}

void HeroRefineTabNode::showGrowth(const HeroRefine& before) {
    for (int pos = 1; pos <= HeroRefine::kPositions; ++pos) {
        // Going from {1, 0, 0, 0} to {1, 2, 0, 0} flashes only the second slot. Wearing everything
        // at once can flash several.
        if (m_shown.getItemNum(pos) > before.getItemNum(pos)) m_slots[static_cast<size_t>(pos - 1)]->flash();
    }
    showGains(RefineWorth::getTotalItemAttr(before), RefineWorth::getTotalItemAttr(m_shown));
}

void HeroRefineTabNode::raise() {
    HeroManager& heroes = HeroManager::instance();
    const Hero* shown = hero();
    if (!shown) return;
    // Raising the level comes first, then wearing all that fits. `check` is still in scope in the
    // last branch, which shows why nothing can be worn.
    if (RefineWorth::isCanUpgrade(shown->getRefine()))
        heroes.onRefineUpgradeRequest(m_heroId);
    else if (const HeroCheck check = RefineUtil::isCanWear(*shown))
        heroes.onRefineOneKeyWearRequest(m_heroId);
    else
        g_scene->showTipByKey(check.error);
}
