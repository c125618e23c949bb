/*
 * Draws the tactics tab of a hero in two modes that share one set of slot nodes: the worn cards,
 * or the slot levels to strengthen. Depot changes and a switch of mode ask for a refresh. The
 * method show replaces the stored tactics and attributes with the hero's present ones, draws the
 * chosen mode, and then compares old with new to flash slots and show gains. The buttons for
 * wearing, taking off and strengthening only send requests and leave the stored state alone.
 */
#include <algorithm>
#include <array>

#include "Bag/DepotManager.h"
#include "Hero/HeroDisplay.h"
#include "Hero/HeroPanel.h"
#include "Hero/HeroPlace.h"
#include "Hero/HeroSteps.h"
#include "Hero/HeroTabPage.h"
#include "Item/Balance.h"
#include "Item/ItemNode.h"
#include "Item/ItemNodes.h"
#include "RedDot/RedDotManager.h"
#include "Serialize.h"
#include "Tactics/TacticsUtil.h"
#include "UI/ShowRows.h"
#include "Unlocks/FunctionNoticeManager.h"
#include "Util/FindIn.h"
#include "Util/NodeUtil.h"
#include "Util/Number.h"
#include "Util/Text.h"
#include "platform/Widgets.h"

// One of the five slots for tactics items. It shows its item, or its level on the page "强化".
class HeroTacticsSlotNode : public NodeUI {
public:
    HeroTacticsSlotNode() { fileName = "GameScene/NodeUI/HeroTacticsSlot"; }
    void showCard(const HeroPlace& slot);
    void showLevel(int level, bool isNext);
    // The position of "item" is used even while that child is hidden, so the effect also works on
    // the page "强化".
    void flash() { playEffect(*this, "FSHC_Icon", need("item").getPosition()); }

protected:
    void initNode() override;

private:
    void showOnly(const char* part);
    void open() const;
    // Set by showCard and cleared by showLevel. The tap handler reads it and does nothing if it
    // yields no hero.
    HeroPlace m_slot;
};

// A row with an attribute that the hero's tactics items and tactics skill give him.
class HeroTacticsMainAttrItemView : public NodeUI {
public:
    HeroTacticsMainAttrItemView() { fileName = "GameScene/NodeUI/HeroTacticsMainItem"; }
    void setModel(const AttrText& attribute) {
        need<Label>("text").setRichText("<New3>" + attribute.name + " <A0>" + attribute.value);
    }
};

class HeroTacticsTabNode : public HeroTabPage, public DepotObserver {
public:
    HeroTacticsTabNode() { fileName = "GameScene/NodeUI/HeroTacticsMain"; }
    void onEnter() override;
    void setModel(int heroId) override;
    // The rewards themselves don't matter: a depot change can affect the red dots, the best list
    // to wear and the costs, so the page is drawn again as a whole.
    void itemUpdate(const RewardList&) override { refresh(); }

protected:
    void initNode() override;
    void show(const Hero& hero) override;

private:
    void switchTo(bool isForge);
    void refreshCards(const Hero& hero);
    void refreshForge(const Hero& hero);
    void showGrowth(const HeroTactics& before, const AttributeMap& had);
    void wearAll(const std::array<int64_t, HeroTactics::kSlots>& uids);
    void strengthen();

    bool m_isForge = false;  // the page "强化" is shown, where slots are strengthened
    // The state that was drawn last. Together with m_attributes it is the base against which show
    // detects growth, so both must be replaced at the same time.
    HeroTactics m_shown;
    AttributeMap m_attributes;
    // Pointers to child nodes, null until initNode has run. Slot 1 is at index 0.
    std::array<HeroTacticsSlotNode*, HeroTactics::kSlots> m_slots{};
};
REGISTER_VIEW(HeroTacticsTabNode, "HeroTactics.HeroTacticsTabNode");

static const RedDot tabDot({
    .node = "HeroPanel.teb7",
    .events = {hero_panel_changed, bag_changed},
    .check =
        [] {
            const Hero* hero = HeroPanel::getShownHero();
            return hero && TacticsUtil::isRedDot(*hero);
        },
});
static const FeatureUpgrade tacticsStep(FunctionOpenId::kTactics,
                                        [] { return HeroSteps::isAnyStrongest(TacticsUtil::isRedDot); });

// ---------------------------------------------------------------- slot

void HeroTacticsSlotNode::initNode() {
    // The item node ignores touches so that the tap goes to the slot, which decides what to open.
    need<ItemNode>("item").setTouchEnable(false);
    onTap([this] { open(); });
}

void HeroTacticsSlotNode::showOnly(const char* part) {
    for (const char* child : {"add", "suo", "item", "qianghua"})
        need(child).setVisible(child == std::string_view(part));
}

void HeroTacticsSlotNode::showCard(const HeroPlace& slot) {
    m_slot = slot;
    const Hero& hero = mustExist(slot.getHero());
    const auto card = TacticsUtil::getItem(hero, slot.pos);
    // A worn card takes precedence over the lock, so it stays visible even if the hero's level is
    // below the slot's unlock level.
    showOnly(card ? "item" : TacticsUtil::isUnlock(hero, slot.pos) ? "add" : "suo");
    if (card) need<ItemNode>("item").initItem(card->getId());
    need<Label>("suo.lv").setString(Serialize::format("HeroTactics_level", TacticsWorth::getUnlockLv(slot.pos)));
}

void HeroTacticsSlotNode::showLevel(int level, bool isNext) {
    // Drops the slot that showCard stored, because the same node serves both modes and a tap must
    // not use the old one.
    m_slot = {};
    showOnly("qianghua");
    need<Label>("qianghua.qianghuanum").setString("+" + std::to_string(level));
    need<Label>("qianghua.qianghuanum").setColorId(isNext ? "A2" : "A0");
    Node& frame = need("qianghua.xuanzhong");
    frame.setVisible(isNext);
    // A refresh can come while the frame is already blinking. Without the check each one would add
    // another endless fade. One cycle takes 0.6 + 0.6 = 1.2 seconds.
    if (isNext && !frame.hasRunningActions()) frame.runAction(repeatForever(sequence(fadeOut(0.6f), fadeIn(0.6f))));
}

void HeroTacticsSlotNode::open() const {
    const Hero* hero = m_slot.getHero();
    if (!hero) return;
    // The slot is looked up again at the tap, not remembered from the last drawing. A worn card
    // leads to its info dialog, an empty open slot to the choice of a card, and an empty locked
    // slot only to a tip with the level it needs.
    const bool isWorn = TacticsUtil::getItem(*hero, m_slot.pos) != nullptr;
    if (!isWorn && !TacticsUtil::isUnlock(*hero, m_slot.pos)) {
        g_scene->showTips(Serialize::format("HeroTactics_slotLock", TacticsWorth::getUnlockLv(m_slot.pos)));
        return;
    }
    g_scene->openDialog(isWorn ? "HeroTactics.HeroTacticsInfoPanel" : "HeroTactics.HeroTacticsChoosePanel",
                        {{"heroId", m_slot.heroId}, {"pos", m_slot.pos}});
}

// ---------------------------------------------------------------- page

void HeroTacticsTabNode::initNode() {
    for (size_t i = 0; i < m_slots.size(); ++i) {
        // The nodes "item1" onwards are the holders; index 0 belongs to "item1".
        m_slots[i] = &need("item" + std::to_string(i + 1)).add(create<HeroTacticsSlotNode>());
        m_slots[i]->setPlacement({});
    }
    need<ItemNode>("skill.hero").setTouchEnable(false);
    need("skill").onTap([this] { g_scene->openDialog("HeroTactics.HeroTacticsSkillPanel", {{"heroId", m_heroId}}); });
    need("buttonzf").onTap([this] { switchTo(false); });
    need("buttonjl").onTap([this] { switchTo(true); });
    need("buttonyilan").onTap([] { g_scene->openDialog("HeroTactics.HeroTacticsAllPanel"); });
    need("buttonzh").onTap([this] { g_scene->openDialog("HeroTactics.HeroTacticsSuitPanel", {{"heroId", m_heroId}}); });
    need("jinglianhuafei.button").onTap([this] { strengthen(); });
}

void HeroTacticsTabNode::onEnter() {
    HeroTabPage::onEnter();
    observe(DepotManager::instance());
}

void HeroTacticsTabNode::setModel(int heroId) {
    // Another hero starts on the page with cards, since his level may not allow strengthening. The
    // same hero keeps the page. The test has to come before the base class takes over the new id.
    if (m_heroId != heroId) m_isForge = false;
    if (const Hero* next = HeroManager::instance().getHero(heroId)) {
        // Sets the base for the comparison to the new hero's own state. Otherwise a change of hero
        // would look like growth, and slots would flash for cards he has worn all along.
        m_shown = next->getTactics();
        m_attributes = TacticsUtil::getMainPanelAttr(*next);
    }
    HeroTabPage::setModel(heroId);
}

void HeroTacticsTabNode::switchTo(bool isForge) {
    // Only the way into strengthening is guarded. It opens together with the last slot, so the tip
    // names that slot's level.
    if (isForge && !TacticsUtil::isRefineUnlock(*hero())) {
        g_scene->showTips(Serialize::format("HeroMain_lockHero", TacticsWorth::getUnlockLv(HeroTactics::kSlots)));
        return;
    }
    m_isForge = isForge;
    refresh();
}

void HeroTacticsTabNode::show(const Hero& hero) {
    // Both exchanges come before the early return below, so the base stays current even while the
    // page is locked for this hero.
    const HeroTactics before = std::exchange(m_shown, hero.getTactics());
    const AttributeMap had = std::exchange(m_attributes, TacticsUtil::getMainPanelAttr(hero));
    const bool hasSystem = TacticsUtil::isHasTacticsSystem(hero);
    const bool isOpen = hasSystem && TacticsUtil::isTacticsFuncOpen(hero);
    // This loop also covers "tips", so the label's own visibility must be set after it. When the
    // page is open, everything becomes visible here first, and the lines below hide what belongs
    // to the other mode.
    for (const auto& child : getChildren()) child->setVisible(isOpen);
    auto& tips = need<Label>("tips");
    tips.setVisible(!isOpen);
    // Two reasons can close the page: a quality that is too low, which has its own text, or a
    // level that is too low, whose text names the level.
    tips.setString(hasSystem ? TacticsUtil::getTacticsLockTips() : Serialize::text("HeroTactics_noSystem"));
    if (!isOpen) return;

    for (const char* child : {"skill", "buttonyilan", "buttonzh", "shuxing", "buttonpeidai", "buttonyuxie"})
        need(child).setVisible(!m_isForge);
    for (const char* child : {"heart", "jinglianhuafei"}) need(child).setVisible(m_isForge);
    need("noneWorn").setVisible(!m_isForge && m_attributes.empty());
    need<TabButton>("buttonzf").setLight(!m_isForge);
    need<TabButton>("buttonjl").setLight(m_isForge);
    refreshRedDot(need("buttonjl"), TacticsUtil::isRefineRedDot(hero));
    m_isForge ? refreshForge(hero) : refreshCards(hero);
    // Growth that happens while the tab is hidden is taken into the base without an effect, and
    // isn't shown later.
    if (isShown()) showGrowth(before, had);
}

void HeroTacticsTabNode::showGrowth(const HeroTactics& before, const AttributeMap& had) {
    for (int pos = 1; pos <= HeroTactics::kSlots; ++pos) {
        // A slot that becomes empty doesn't count as new. A change of uid from 0 to 7 or from 7 to
        // 9 flashes, one from 7 to 0 does not.
        const bool isNew = m_shown.getItemUid(pos) != 0 && m_shown.getItemUid(pos) != before.getItemUid(pos);
        if (isNew || m_shown.getPosLv(pos) > before.getPosLv(pos)) m_slots[static_cast<size_t>(pos - 1)]->flash();
    }
    showGains(had, m_attributes);
}

void HeroTacticsTabNode::refreshCards(const Hero& hero) {
    const TacticsWorth::Cards cards = TacticsUtil::getCards(hero);
    for (int pos = 1; pos <= HeroTactics::kSlots; ++pos) {
        const auto i = static_cast<size_t>(pos - 1);
        m_slots[i]->showCard({m_heroId, pos});
        // The line of a slot marks a card that counts towards waking the hero's skill.
        need("line" + std::to_string(pos)).setVisible(TacticsWorth::isActivate(cards[i]));
        refreshRedDot(*m_slots[i], TacticsUtil::isUpgradeStarRedDot(hero, pos));
    }
    auto& skill = need<ItemNode>("skill.hero");
    skill.setVisible(TacticsWorth::getSkillConfig(m_heroId) != nullptr);
    skill.initItem(m_heroId);
    // A skill that is not yet active stays visible but grey; only a hero without one hides the
    // node.
    skill.setShowGray(!TacticsWorth::isSkillActivate(cards));
    showRows<HeroTacticsMainAttrItemView>(need("shuxing.scrollview"), getAttrTexts(m_attributes, true));
    const bool isBetter = TacticsUtil::getBestWearList(hero).isBetter;
    auto& wearBest = need<Button>("buttonpeidai");
    refreshRedDot(wearBest, isBetter);
    wearBest.setKind(isBetter ? Button::Kind::Primary : Button::Kind::Secondary);
    // An empty text means that the tap may go ahead. The handlers capture only this and work out
    // the list again at the tap, because the hero and the depot may have changed since the
    // drawing. The explicit this-> is needed, as the parameter hides the method hero().
    const auto whyNotWear = [this] {
        return TacticsUtil::getBestWearList(*this->hero()).isBetter ? "" : Serialize::text("HeroTactics_noneBetter");
    };
    onTapIf(wearBest, whyNotWear, [this] { wearAll(TacticsUtil::getBestWearList(*this->hero()).uids); });
    const auto whyNotTakeOff = [this] {
        // Compares with the items of a default HeroTactics, which stands for a hero who wears
        // nothing.
        return this->hero()->getTactics().items == HeroTactics().items ? Serialize::text("HeroTactics_wearsNone") : "";
    };
    // An empty list has uid 0 for every slot, so the same request that wears cards takes them all
    // off.
    onTapIf(need<Button>("buttonyuxie"), whyNotTakeOff, [this] { wearAll({}); });
}

void HeroTacticsTabNode::refreshForge(const Hero& hero) {
    // m_shown already holds the present tactics, because show replaces it before calling this
    // method.
    const int next = TacticsWorth::getRefineIdx(m_shown), level = m_shown.getPosLv(next);
    for (int pos = 1; pos <= HeroTactics::kSlots; ++pos) {
        HeroTacticsSlotNode& slot = *m_slots[static_cast<size_t>(pos - 1)];
        slot.showLevel(m_shown.getPosLv(pos), pos == next);
        // The red dots and lines may be left from the page with cards, which uses the same nodes,
        // so they are switched off here.
        refreshRedDot(slot, false);
        need("line" + std::to_string(pos)).setVisible(false);
    }
    need<Label>("heart.surname").setString(Text::splitName(hero.getName()).first);
    // Turns the share into a percentage: 0.05 becomes 5. The slot is fixed to the next one to
    // strengthen, so the two labels below differ only by level.
    const auto share = [&](int at) { return Number::formatFloat(TacticsUtil::getAddition(hero, next, at) * 100, 4); };
    Node& box = need("jinglianhuafei");
    const RewardItem cost = TacticsUtil::getCost(hero);
    // At the highest level there is no next share and no price, so a fixed text replaces the one
    // and the cost and the button disappear.
    const bool isTop = level >= TacticsWorth::getMaxPosLv();
    box.need<Label>("now").setString(Serialize::format("HeroTactics_now", share(level)));
    box.need<Label>("next").setString(isTop ? Serialize::text("HeroTactics_top")
                                            : Serialize::format("HeroTactics_next", share(level + 1)));
    box.need("cost").setVisible(!isTop);
    auto& button = box.need<Button>("button");
    button.setVisible(!isTop);
    // An empty slot can still be strengthened, but the button is then less prominent, since the
    // level has no effect without a card.
    button.setKind(TacticsUtil::hasCardToRefine(hero) ? Button::Kind::Primary : Button::Kind::Secondary);
    box.need<Cost>("cost").show(cost);
}

// ---------------------------------------------------------------- requests

void HeroTacticsTabNode::wearAll(const std::array<int64_t, HeroTactics::kSlots>& uids) {
    // The uid at index 0 is for slot 1, and 0 stands for an empty slot.
    HeroManager::instance().onTacticsOneKeyWearRequest(uids, hero()->getUid());
}

void HeroTacticsTabNode::strengthen() {
    const RewardItem cost = TacticsUtil::getCost(*hero());
    // At the highest level the cost has no id, and the first test ends the method before canPay.
    // The request names only the hero, not the slot.
    if (cost.id > 0 && canPay({cost}, "HeroTactics_lack"))
        HeroManager::instance().onTacticsUpgradeSlotRequest(hero()->getUid());
}
