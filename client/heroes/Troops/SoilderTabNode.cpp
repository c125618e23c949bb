/*
 * Keeps two choices of the player, the troop type (m_type) and the ticked awakened troop (m_arm),
 * and draws the page from them and the hero's data. A carousel button reports its selection to
 * select(), which stores the type and refreshes the page. show() then updates the buttons and
 * fills one of two blocks, "troop" before the first awakening and "arms" after it. The page
 * doesn't change the hero itself: its buttons open dialogs, or lead() sends a request to
 * HeroManager.
 */
#include <nlohmann/json.hpp>

#include "Elements/Marks.h"
#include "Elements/Stone.h"
#include "Hero/HeroManager.h"
#include "Hero/HeroTabPage.h"
#include "Serialize.h"
#include "Troops/SoilderBtnView.h"
#include "Troops/TroopFeature.h"
#include "Troops/TroopStand.h"
#include "UI/ConfirmPanel.h"
#include "Util/Number.h"
#include "platform/Widgets.h"
#include "shared/heroes/ArmTables.h"
#include "shared/heroes/HeroTables.h"

// The page of the hero panel with the hero's four troop types (兵种). The player selects one in a carousel. Below it,
// the page shows the training of this type or, after its first awakening, the awakened troops.
class SoilderTabNode : public HeroTabPage {
public:
    SoilderTabNode() { fileName = "GameScene/NodeUI/HeroArms"; }
    void setModel(int heroId) override;
    void onUpdateSoilderAttr() override { refresh(); }  // the barracks may have unlocked another type

protected:
    void initNode() override;
    void show(const Hero& hero) override;

private:
    // Compares addresses. getCurSoilder() can be null if the hero leads no troop, and then the
    // result is false for each type.
    bool isLed() const { return hero()->getCurSoilder() == &hero()->getSoilder(m_type); }
    void select(int type);
    void showTroop(const Soilder& troop);
    void showArms(const AwakeSoilser& awakening);

    void grow();
    void lead(int arm);
    void open(const char* dialog, int armId = 0);

    DragSelectContainer* m_row = nullptr;
    std::vector<SoilderBtnView*> m_buttons;
    int m_type = SoilderType::kShield;
    int m_arm = 0;  // the awakened troop that the player has ticked; 0: none yet
};
REGISTER_VIEW(SoilderTabNode, "Hero.SoilderTabNode");

// The layout has the nodes "arm1" and "arm2" for them. Both loops over the awakened troops count
// from 1, as getSelectSkill() does, so an index into unlock_arm is one less.
static constexpr int kArms = 2;

void SoilderTabNode::initNode() {
    Node& stone = need("parade");
    const auto [width, height] = stone.getContentSize();
    m_row = &stone.add(create<DragSelectContainer>(DragSelectContainer::Info{.width = width,
                                                                             .height = height,
                                                                             .space = 10,
                                                                             .isRound = true,
                                                                             .maxScale = 1.2f,
                                                                             .minScale = 0.65f,
                                                                             .initSpeed = 300}));
    // The buttons are added in the order of the type ids. The page later passes such an id to
    // setItemToCenter().
    for (int type = SoilderType::kShield; type <= SoilderType::kSapperCar; ++type) {
        auto button = create<SoilderBtnView>(type);
        button->setSelectHandler([this, type] { select(type); });
        // The plain pointer keeps nothing alive. The button has to stay in the carousel for as
        // long as show() uses this list.
        m_buttons.push_back(button.get());
        m_row->addItemNode(button);
    }
    need("left").onTap([this] { m_row->setPreItemToCenter(); });
    need("right").onTap([this] { m_row->setNexItemToCenter(); });

    // Troop number 0 stands for a type without a chosen awakened troop. This button belongs to the
    // block that is visible before the first awakening.
    need("troop.change").onTap([this] { lead(0); });
    need("troop.side.grow").onTap([this] { grow(); });
    for (int i = 1; i <= kArms; ++i) {
        Node& arm = need("arms.arm" + std::to_string(i));
        arm.onTap([this, i] {
            // The row is read at the time of the tap, so it fits the current awakening level.
            // Button i needs an entry i - 1, or at() throws; showArms() hides the slot if the list
            // is too short.
            const std::vector<int>& arms = hero()->getAwakeSoilder(m_type).getConfig().unlock_arm;
            open("Awake.ArmsDetailsPanel", arms.at(static_cast<size_t>(i - 1)));
        });
        arm.need("choose").onTap([this, i] {
            // The tick is only a local choice. The hero gets the troop when the player taps
            // "lead".
            m_arm = i;
            refresh();
        });
    }
    need("arms.awaken").onTap([this] { open("Awake.ArmsAwakePanel"); });
    // Without a tick, the troop that is already stored for this type is used. For example, m_arm 0
    // and a stored 2 give lead(2).
    need("arms.lead").onTap([this] { lead(m_arm ? m_arm : hero()->getAwakeSoilder(m_type).getSelectSkill()); });
}

void SoilderTabNode::setModel(int heroId) {
    // Has to be read before the next line overwrites m_heroId. The carousel moves to the hero's
    // own troop type only for the first hero; later the player's choice of type stays.
    const bool isFirst = m_heroId == 0;
    // A tick belongs to one hero and one type, so it is dropped if the hero changes. select() does
    // the same for the type.
    if (std::exchange(m_heroId, heroId) != heroId) m_arm = 0;
    const Hero* shown = hero();
    if (isFirst && shown) m_row->setItemToCenter(shown->getCurSoilder() ? shown->getCurSoilder()->getId() : m_type);
    refresh();
}

void SoilderTabNode::select(int type) {
    // Selecting the same type again keeps the tick.
    if (std::exchange(m_type, type) != type) m_arm = 0;
    refresh();
}

// --- display

void SoilderTabNode::show(const Hero& hero) {
    // All buttons are redrawn, because a new selection changes the old button as well as the new
    // one.
    for (SoilderBtnView* button : m_buttons) button->setModel(hero);
    const AwakeSoilser& awakening = hero.getAwakeSoilder(m_type);
    need("troop").setVisible(!awakening.hasAwake());
    need("arms").setVisible(awakening.hasAwake());
    if (awakening.hasAwake())
        showArms(awakening);
    else
        showTroop(hero.getSoilder(m_type));
}

void SoilderTabNode::showTroop(const Soilder& troop) {
    Node& view = need("troop");
    // These two flags decide about the button and the note below. An unlocked troop before its
    // last phase has only the button, and a locked one only the note. In the last phase both are
    // visible.
    const bool isOpen = troop.isUnlock(), isLast = troop.getPhase() >= HeroUtil::kSoilderMaxPhase;
    view.need<Badge>("phase").show(LevelStar::qualityOf(troop.getPhase()), Number::numberToWord(troop.getPhase()));
    view.need<Label>("name").setString(HeroUtil::SoilderTypeName(m_type));
    view.need<Label>("desc").setString(troop.getDesc());
    view.need("lock").setVisible(!isOpen);
    view.need("led").setVisible(isOpen && isLed());
    view.need("change").setVisible(isOpen && !isLed());
    // kTroopStats has another order than the array of training points, so the points are looked up
    // by attribute id and not by index.
    for (size_t i = 0; i < std::size(kTroopStats); ++i) {
        const int own = troop.getAttrPoint(kTroopStats[i]);
        // getAttr() returns training and barracks together, so the training is subtracted. The
        // cast drops the fraction first: 20 points and a bonus of 3.6 give 23 - 20 = 3, shown as
        // "20+3". A bonus below 1 isn't shown.
        const int barracks = static_cast<int>(troop.getAttr(kTroopStats[i])) - own;
        view.need<Label>("stat" + std::to_string(i + 1) + ".value")
            .setRichText(std::to_string(own) + (barracks > 0 ? "<A7>+" + std::to_string(barracks) : ""));
    }
    TroopFeature::showAll(view, troop);

    Node& side = view.need("side");
    side.need<Label>("cost").setString(std::to_string(troop.getConfig().arms_cost));
    auto& button = side.need<Button>("grow");
    button.setVisible(isOpen || isLast);
    // The tests have the same order as in grow(), so that text and action fit together. The last
    // phase comes first, because no promotion can follow it even if all points are reached.
    button.setString(Serialize::text(isLast                     ? "Troops_awaken"
                                     : troop.isToMaxAttrPoint() ? "Troops_promote"
                                                                : "Troops_train"));
    auto& note = side.need<Label>("note");
    note.setVisible(!isOpen || isLast);
    note.setString(
        isOpen ? Serialize::text("Troops_lastPhase")
               : Serialize::format("Troops_locked", HeroUtil::SoilderTypeName(m_type), troop.getUnlockBarrackLevel()));
}

void SoilderTabNode::showArms(const AwakeSoilser& awakening) {
    Node& view = need("arms");
    // `chosen` is what the hero has stored, `ticked` what the page marks. They are equal until the
    // player ticks the other troop.
    const int level = awakening.getPhase(), chosen = awakening.getSelectSkill(), ticked = m_arm ? m_arm : chosen;
    view.need<Badge>("level").show(LevelStar::qualityOf(level), Number::numberToWord(level));
    view.need<Label>("name").setString(HeroUtil::SoilderTypeName(m_type));
    const std::vector<int>& arms = awakening.getConfig().unlock_arm;
    for (int i = 1; i <= kArms; ++i) {
        auto& arm = view.need<Slab>("arm" + std::to_string(i));
        // A slot without an entry or without a table row is hidden. With one entry, i = 2 fails
        // the test 2 <= 1 and gives null.
        const auto row =
            i <= static_cast<int>(arms.size()) ? ArmDetailsConfig::find(arms[static_cast<size_t>(i - 1)]) : nullptr;
        arm.setVisible(row != nullptr);
        if (!row) continue;
        arm.setChosen(i == ticked);
        arm.need<TroopStand>("men").show(TroopStand::infoOf(*row, i == ticked));
        arm.need<Label>("name").setString(row->arm_name);
        arm.need<Label>("name").setColorId(i == ticked ? "A2" : "A0");
        arm.need<Label>("cost").setString(std::to_string(row->arm_cost));
        arm.need("choose.tick").setVisible(i == ticked);
    }
    // The "lead" button disappears only if both the type and the awakened troop are already in
    // use. If the hero leads this type with troop 1 and the player ticks 2, the button is there
    // and sends 2.
    const bool isDone = isLed() && ticked == chosen;
    view.need("led").setVisible(isDone);
    view.need("lead").setVisible(!isDone);
}

// --- buttons

void SoilderTabNode::grow() {
    const Soilder& troop = hero()->getSoilder(m_type);
    // A troop that isn't in its last phase is trained until the phase has all its points, and only
    // then promoted.
    open(troop.getPhase() >= HeroUtil::kSoilderMaxPhase ? "Awake.ArmsAwaKenPanel"
         : troop.isToMaxAttrPoint()                     ? "Hero.SoilderUpgradePanel"
                                                        : "Hero.SoilderTrainPanel");
}

void SoilderTabNode::open(const char* dialog, int armId) {
    // The dialogs get ids instead of pointers and look up the hero themselves. `detailId` is 0 if
    // the dialog isn't about one awakened troop.
    g_scene->openDialog(dialog, {{"heroId", m_heroId}, {"type", m_type}, {"detailId", armId}});
}

// The hero can change to another troop type only once per match, so the player has to confirm it. A change to another
// awakened troop of the same type needs no confirmation.
void SoilderTabNode::lead(int arm) {
    // Hero, type and troop are copied now, because the confirmation runs later. The request then
    // still means what the player was asked about, even if the page has moved to another type.
    const auto ask = [uid = hero()->getUid(), type = m_type, arm] {
        HeroManager::instance().onAttachSoilderRequest(uid, type, arm);
    };
    // The type stays the same here, so neither the state of the hero nor a confirmation matters.
    // Below, a hero who isn't free gets a tip and no question.
    if (isLed()) return ask();
    if (hero()->getState() != HeroState::kInFree)
        g_scene->showTipByKey("Troops_busy");
    else
        g_scene->openDialog<ConfirmPanel>({.text = Serialize::text("Troops_change"), .okHandler = ask});
}
