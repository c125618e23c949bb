/*
 * Shows the current stage of the king way and sends the player's steps to the server. Replies,
 * item changes and gold changes lead to refresh(), which draws either the selected virtue or, once
 * the stage is complete, the break-through. refreshCost gives the buttons their handlers, and a
 * tap first asks getRefusal and then sends a request. The reply to a break-through takes another
 * path: playBreak locks the page and runs the animation, then endBreak resets the ring, unlocks
 * the page and refreshes it.
 */
#include <set>
#include <utility>

#include "Bag/DepotManager.h"
#include "Hero/HeroDisplay.h"
#include "Item/Balance.h"
#include "Item/ItemNodes.h"
#include "Item/ItemUtil.h"
#include "KingWay/GameKingWayManager.h"
#include "Lord/LordSteps.h"
#include "Lord/LordTabPage.h"
#include "Lord/MirrorDisc.h"
#include "Offices/Courtier.h"
#include "Player/GamePlayer.h"
#include "Scene.h"
#include "Serialize.h"
#include "Util/NodeUtil.h"
#include "platform/Audio.h"
#include "platform/Label.h"
#include "platform/Skeleton.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"
#include "shared/lord/PlayerAttr.h"

using Operation = GameKingWayManager::Operation;

// The page 王道 of the lord's dialog. The player activates the virtues of the current stage one after another and
// raises them. When all six are at their highest level, he can break through to the next stage.
class KingWayTab : public LordTabPage, public KingWayObserver, public DepotObserver, public PlayerObserver {
public:
    KingWayTab() { fileName = "MenuScene/NodeUI/KingWayKing"; }
    void refresh() override;
    std::string getHelp() const override { return Serialize::text("Awake_KingWayPanel_1"); }
    void onGetKingWay(bool isBreak) override;
    void onGetKingInfo() override { refresh(); }
    void itemUpdate(const RewardList&) override { refresh(); }
    // Items arrive through itemUpdate. Of the player's attributes, gold alone redraws the page.
    void onPlayerAttrChanged(PlayerAttr attrId, int64_t, int64_t) override {
        if (attrId == PlayerAttr::gold) refresh();
    }

protected:
    void initNode() override;
    void initListener() override;

private:
    // Looked up anew at each call, because after a break-through the manager already returns the
    // next stage.
    static const GameKingWay& stage() { return GameKingWayManager::instance().getKingWay(); }
    Node& circle(int virtue) const { return need("hero.btnNode.xiaoyuan" + std::to_string(virtue)); }
    void choose(int virtue);
    void refreshRing();
    void refreshVirtue();
    void refreshBreak();
    void refreshCost(const char* heading, const RewardList& costs, const std::set<std::string>& buttons);
    void turnRing();
    std::string getRefusal(Operation operation) const;
    void playBreak();
    void endBreak();

    int m_selectIndex = 0;  // the selected virtue; 0: the next one to activate
    // m_isTurning keeps the ring's endless actions from being started twice. m_isBreaking holds
    // back refresh() and choose() until endBreak().
    bool m_isTurning = false, m_isBreaking = false;
};
REGISTER_VIEW(KingWayTab, "Awake.KingWayTab");

void KingWayTab::initNode() {
    showLord(need<Sprite>("hero.icon"));
    for (int virtue = 1; virtue <= KingWayWorth::kVirtues; ++virtue)
        circle(virtue).onTap([this, virtue] { choose(virtue); });
    need("xiaohao.buttonshengji").countEachClick();
    need("buttonzonglan").onTap([] { g_scene->openDialog("Awake.KingWayValuePanel"); });
    GameKingWayManager::instance().onGetKingInfoRequest();
}

void KingWayTab::initListener() {
    observe(GameKingWayManager::instance());
    observe(DepotManager::instance());
    observe(GamePlayer::instance());
}

// ---------------------------------------------------------------- display

void KingWayTab::refresh() {
    // The manager already holds the new stage while the animation runs, so a redraw, after an item
    // change for example, would show it too early. endBreak catches up.
    if (m_isBreaking) return;
    // Resolves 0 before the code below uses it as the number of a virtue.
    if (m_selectIndex == 0) m_selectIndex = stage().getLvMaxCanLock();
    const bool isComplete = stage().isCanPo();
    need("info1").setVisible(!isComplete);
    need("info2").setVisible(isComplete);
    need<Label>("jie").setString(stage().getConfig().stage_name);
    need("steps").setVisible(!stage().isPassed());
    need("whole").setVisible(stage().isPassed());
    refreshRing();
    if (isComplete)
        refreshBreak();
    else
        refreshVirtue();
}

void KingWayTab::refreshRing() {
    using enum MirrorDisc::State;
    const bool isComplete = stage().isCanPo();
    for (int virtue = 1; virtue <= KingWayWorth::kVirtues; ++virtue) {
        const Node& disc = circle(virtue);
        // If getLvMaxCanLock() gives 3, virtues 1 to 3 are open and 4 to 6 closed. A full one is
        // shown as complete in either case.
        const bool isOpen = virtue <= stage().getLvMaxCanLock(), isFull = stage().getLvIsPass(virtue);
        disc.need<MirrorDisc>("disc").show(stage().getLvName(virtue), isFull ? Complete : isOpen ? Open : Closed);
        disc.need("chosen").setVisible(!isComplete && virtue == m_selectIndex);
        disc.need("lv").setVisible(isOpen && !isFull);
        disc.need<Label>("lv.number").setString(std::to_string(stage().getLvCurrent(virtue)));
        disc.need("jiantou").setVisible(isOpen && stage().getlvCanUpdate(virtue));
    }
    if (isComplete && !stage().isPassed()) turnRing();
}

// Turns the ring of virtues around the lord. Each virtue turns back at the same speed, so that its text stays upright.
void KingWayTab::turnRing() {
    constexpr float kRound = 5;
    Node& ring = need("hero.btnNode");
    // exchange sets the flag and returns its old value, so later refreshes leave the running
    // actions alone instead of adding more. 360 degrees in 5 seconds are 72 a second, and each
    // virtue's -72 cancels them.
    if (std::exchange(m_isTurning, true)) return;
    ring.runAction(repeatForever(rotateBy(kRound, 360)));
    for (int virtue = 1; virtue <= KingWayWorth::kVirtues; ++virtue)
        circle(virtue).runAction(repeatForever(rotateBy(kRound, -360)));
}

void KingWayTab::refreshVirtue() {
    const int level = stage().getLvCurrent(m_selectIndex), id = stage().getId();
    const bool isFull = stage().getLvIsPass(m_selectIndex), isLit = level > 0;
    const MoralityLevelConfig& next = stage().getNextLv(m_selectIndex);
    need<MirrorDisc>("info1.titlelittle1")
        .show(next.morality_name, isFull ? MirrorDisc::State::Complete : MirrorDisc::State::Open);
    need<Label>("info1.text").setString(next.des);

    AttributeMap now = KingWayWorth::ofVirtue(id, m_selectIndex, level);
    const AttributeMap coming = KingWayWorth::ofVirtue(id, m_selectIndex, next.morality_level);
    tableAdd(now, coming, 0);  // adds missing attributes with the value 0, so that both lists have the same rows
    showLordStep(need("steps.now"), Serialize::format("KingWay_level", level), now);
    // A full virtue has no next step, so this side gets the text for full and an empty list.
    showLordStep(need("steps.next"),
                 isFull ? Serialize::text("KingWay_full") : Serialize::format("KingWay_level", next.morality_level),
                 isFull ? AttributeMap() : coming);

    need("xiaohao").setVisible(!isFull);
    need("full").setVisible(isFull);
    // Level 0 offers the button to activate. From level 1 on, the two buttons to raise take its
    // place.
    if (isLit)
        refreshCost("KingWay_raiseCost", rewardsOf(next.need_item), {"buttonshengji", "buttonyijianshengji"});
    else
        refreshCost("KingWay_lightCost", rewardsOf(next.need_item), {"buttonjihuo"});
}

void KingWayTab::refreshBreak() {
    const GameKingWayManager& way = GameKingWayManager::instance();
    const KinglyWayConfig& row = stage().getConfig();
    const GameKingWay* next = way.getNexKingWay(stage());
    const std::string after = next ? next->getConfig().stage_name : Serialize::text("KingWay_last");
    need<Label>("info2.text1").setString(stage().getTitle());
    need<Label>("info2.text2").setString(row.talent_des);
    need("full").setVisible(false);
    need("xiaohao").setVisible(!stage().isPassed());
    // A current stage that is passed can only be the last one, since getKingWay returns it when no
    // other is left. The total then replaces the two steps, and refreshCost isn't reached.
    if (stage().isPassed()) return showLordStep(need("whole"), after, way.getCurentAtrr());
    // The two sides differ in this stage alone: its current attributes against its full ones.
    showLordStep(need("steps.now"), row.stage_name, way.getAttrUpTo(stage(), false));
    showLordStep(need("steps.next"), after, way.getAttrUpTo(stage(), true));
    refreshCost("KingWay_breakCost", rewardsOf(row.need_item), {"buttontupo"});
}

// Goes through all four buttons each time, so that those of the previous state are hidden. The
// handlers read m_selectIndex at the tap, not at the refresh.
void KingWayTab::refreshCost(const char* heading, const RewardList& costs, const std::set<std::string>& buttons) {
    const Node& area = need("xiaohao");
    area.need<Label>("titlelittle4").setString(Serialize::text(heading));
    showCosts(area, costs);
    for (const auto& [name, operation] :
         std::initializer_list<std::pair<const char*, Operation>>{{"buttonjihuo", Operation::kRaise},
                                                                  {"buttonshengji", Operation::kRaise},
                                                                  {"buttonyijianshengji", Operation::kRaiseFar},
                                                                  {"buttontupo", Operation::kBreak}}) {
        auto& button = area.need<Button>(name);
        button.setVisible(buttons.contains(name));
        onTapIf(
            button, [this, operation] { return getRefusal(operation); },
            [this, operation] { GameKingWayManager::instance().onGetKingWayRequest(operation, m_selectIndex); });
    }
}

// ---------------------------------------------------------------- actions of the player

void KingWayTab::choose(int virtue) {
    if (m_isBreaking || stage().isCanPo()) return;
    const int next = stage().getLvMaxCanLock();
    // If the next one is 3, a tap on 5 leaves the selection alone and shows a tip that names
    // virtue 3.
    if (virtue > next) return void(g_scene->showTips(Serialize::text("KingWay_lightFirst") + stage().getLvName(next)));
    m_selectIndex = virtue;
    need("xiaohao.buttonshengji").setCareful();
    refresh();
}

// An empty text lets the action go ahead. The reasons are tested in order (stage locked, virtue
// held back, cost lacking), and the first that applies is returned.
std::string KingWayTab::getRefusal(Operation operation) const {
    if (stage().isLock()) return Serialize::format("KingWay_openLevel", stage().getConfig().open_level);
    // A break-through concerns the whole stage, so the selected virtue isn't tested for it. For
    // virtue 4, the message names virtue 3.
    if (operation != Operation::kBreak && stage().isHeldBack(m_selectIndex))
        return Serialize::text("KingWay_raiseFirst") + stage().getLvName(m_selectIndex - 1);
    for (const char* name : {"cost1", "cost2"}) {
        const auto& cost = need("xiaohao").need<Cost>(name);
        // showCosts has run before the button gets this check, so the nodes hold the current
        // price. A hidden one doesn't count.
        if (cost.isVisible() && !cost.isEnough())
            return Serialize::format("KingWay_lacks", ItemUtil::getName(cost.getItem().id));
    }
    return {};
}

void KingWayTab::onGetKingWay(bool isBreak) {
    constexpr float kRow = 28;
    if (isBreak) return playBreak();
    refresh();
    // After 激活, the button 升级 lies at the same place, and players go on clicking.
    need("xiaohao.buttonshengji").setCareful(false);
    const size_t rows = KingWayWorth::ofVirtue(stage().getId(), m_selectIndex, 1).size();
    createAttrEffect(&need("effect"), static_cast<int>(rows), kRow);
}

// ---------------------------------------------------------------- the break-through (突破)

// Animates the break-through: the six virtues move to the lord in the centre.
void KingWayTab::playBreak() {
    constexpr float kWait = 1.7f, kGather = 0.3f;
    m_isBreaking = true;
    need("xiaohao").setVisible(false);  // the price has been paid
    const Size ring = need("hero.btnNode").getContentSize();
    // The circles are children of the ring, so their target is given in the ring's own
    // coordinates.
    const Vec center{ring.width / 2, ring.height / 2};
    const auto effect = createEffect("WangHuiJu");
    need("hero.anim").addChild(effect);
    for (int virtue = 1; virtue <= KingWayWorth::kVirtues; ++virtue)
        circle(virtue).runAction(sequence(delay(kWait), moveTo(kGather, center), hide()));
    // The sound starts at 1.7 s together with the gathering, the circles are hidden at 2.0 s, and
    // endBreak runs at 3.7 s.
    runAction(sequence(delay(kWait), call([] { Audio::playEffect("zhuanpan.mp3"); }), delay(kGather + kWait),
                       call([this, effect] {
                           effect->removeFromParent();
                           endBreak();
                       })));
}

void KingWayTab::endBreak() {
    Node& ring = need("hero.btnNode");
    // Stopping comes before the reset, or the endless rotation would go on from the new angle.
    ring.stopAllActions();
    ring.setRotation(0);
    for (int virtue = 1; virtue <= KingWayWorth::kVirtues; ++virtue) {
        Node& disc = circle(virtue);
        disc.stopAllActions();
        disc.setRotation(0);
        // Takes back the moveTo of playBreak, as the next line does with its hide.
        disc.setPosition(disc.getPlacedPosition());
        disc.setVisible(true);
    }
    // Both flags have to fall before refresh(): it returns at once while m_isBreaking is set, and
    // m_isTurning would keep the ring from starting again in a later stage. Index 0 then selects
    // the virtue to activate next in the new stage.
    m_isTurning = m_isBreaking = false;
    m_selectIndex = 0;
    refresh();
    // The player may have left the page during the animation.
    if (isShown()) g_scene->openDialog("Awake.KingWaySucessPanel");
}
