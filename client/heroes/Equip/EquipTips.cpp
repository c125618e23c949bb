/*
 * Shows one worn piece of equipment and leads to the panels that improve or replace it. Hero and
 * slot are turned into the uid of the piece once, when the dialog opens; after that the uid is the
 * key, and refresh() and grow() ask EquipManager for the piece again, because it may be gone by
 * then. Notices from the two managers keep the dialog in step: an update of this piece redraws it,
 * while its removal or another content of the slot closes the dialog.
 */
#include <algorithm>

#include "Bag/ItemModel.h"
#include "Dialog.h"
#include "Elements/Backgrounds.h"
#include "Equip/EquipChoosePanel.h"
#include "Equip/EquipDisplay.h"
#include "Equip/EquipManager.h"
#include "Equip/EquipStrengthPanel.h"
#include "Hero/HeroDisplay.h"
#include "Hero/HeroManager.h"
#include "Hero/HeroSteps.h"
#include "Item/ItemNode.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "Util/NodeUtil.h"
#include "platform/Label.h"
#include "platform/Widgets.h"

// The details of a piece of equipment that a hero wears, with buttons to improve or replace it. A tap outside closes
// the dialog.
class EquipTips : public Dialog, public EquipObserver, public HeroObserver {
public:
    struct Args {
        int heroId = 0;
        int pos = 0;
        FIELDS(heroId, pos);
    };
    explicit EquipTips(Args args) : m_args(args) {
        fileName = "GameScene/NodeUI/EquipTips";
        isQuickExit = true;
    }
    void onUpdateEquip(int64_t uid) override;
    void onRemoveEquip(int64_t uid) override;
    void onEquipChanged(int heroId) override;

protected:
    void initNode() override;

private:
    void refresh();
    void showWashing(const Equip& equip);
    void grow(bool washes);
    Args m_args;
    // Set once in initNode; 0 if the hero isn't found. It isn't moved on to a new piece in the
    // slot: onEquipChanged closes the dialog instead.
    int64_t m_equipUid = 0;
};
REGISTER_DIALOG(EquipTips, "Equip.EquipTips");

void EquipTips::initNode() {
    const Hero* hero = HeroManager::instance().getHero(m_args.heroId);
    m_equipUid = hero ? hero->getEquipUid(m_args.pos) : 0;
    need("strengthenbotton").onTap([this] { grow(false); });
    need("replace").onTap([args = m_args, this] {
        g_scene->openDialog<EquipChoosePanel>({.pos = args.pos, .heroId = args.heroId});
        close();
    });
    need("unload").onTap([this] {
        // The 0 stands where the uid of a new piece would, so the slot is left empty. The dialog
        // closes at once and doesn't wait for the outcome.
        HeroManager::instance().onUpdateEquipRequest(m_args.heroId, m_args.pos, 0);
        close();
    });
    refresh();
    observe(EquipManager::instance());
    observe(HeroManager::instance());
}

// Draws everything from the present state, so it can run after any update. If the piece is gone,
// the nodes keep what they showed.
void EquipTips::refresh() {
    const Equip* equip = EquipManager::instance().getEquip(m_equipUid);
    if (!equip) return;
    const Hero* hero = HeroManager::instance().getHero(m_args.heroId);
    refreshRedDot(need("replace"), HeroSteps::isStrongest(*hero) && HeroSteps::canWear(*hero, m_args.pos));
    need<Shine>("ground").setQuality(equip->getQuality());
    equip->getItem()->showIn(need<ItemNode>("fabao"));
    auto& name = need<Label>("equipname");
    name.setString(equip->getConfig().name);
    name.setColorId("Q" + std::to_string(equip->getQuality()));
    need<Label>("equipdes").setString(equip->getConfig().desp);

    // If the piece has more than two attributes, the level's attributes below them move down.
    constexpr float kLine = 27, kLevelTop = 208;
    const Equip::Attributes base = equip->getAddAttr();
    // Two attributes fit without a shift. With four, `more` is 27 * (4 - 2) = 54, so "up" moves
    // from 208 to 262 and "upvalue" from 234 to 288. The size becomes a float before 2 is taken
    // off, since an unsigned size below 2 would wrap to a huge number; max then turns the negative
    // result into 0.
    const float more = kLine * std::max(0.f, static_cast<float>(base.size()) - 2);
    showAttributeLines(need("jishushuxing"), base);
    const bool isUpgraded = equip->getLevel() > 0;
    need("up").setVisible(isUpgraded);
    need("upvalue").setVisible(isUpgraded);
    showAttributeLines(need("upvalue"), equip->getUpLevelAttr());
    need("up").setPlacement({.left = 20, .top = kLevelTop + more});
    need("upvalue").setPlacement({.left = 35, .top = kLevelTop + 26 + more});

    // Exactly one of the two buttons is visible: a piece that can serve for strengthening offers
    // that, any other one offers washing.
    const bool canStrengthen = equip->getItem()->canUsedForStrength();
    need("strengthenbotton").setVisible(canStrengthen);
    need("clearbotton").setVisible(!canStrengthen);
    // Looks the piece up by uid instead of capturing `equip`, because the function is kept for
    // later taps, when that pointer may no longer be valid.
    const auto getRefusal = [this] {
        const Equip* now = EquipManager::instance().getEquip(m_equipUid);
        return now ? EquipWash::getRefusal(*now) : std::string();
    };
    onTapIf(need<Button>("clearbotton"), getRefusal, [this] { grow(true); });
    const bool isClearOpen = GamePlayer::instance().getLevel() >= HeroUtil::ClearOpenLevel;
    // A piece that can't be washed still shows attributes from earlier washing.
    const bool hasSlots = isClearOpen && (equip->isWashable() || !equip->getClearList().empty());
    auto& note = need<Label>("tips");
    note.setVisible(!hasSlots);
    note.setString(getRefusal());
    need("clear").setVisible(hasSlots);
    showWashing(*equip);
    // The dialog is shorter if it shows neither attributes of a level nor washing slots.
    constexpr float kHeight = 440, kLess = 136;
    // Two cases: 440 with level attributes or washing slots, otherwise 440 - 136 = 304 plus the
    // shift. A piece with four attributes and neither of those gets 304 + 54 = 358.
    m_csNode->setContentSize(
        {m_csNode->getContentSize().width, isUpgraded || hasSlots ? kHeight : kHeight - kLess + more});
}

// Gives each slot either its washed attribute or a line that says why it is empty. A filled slot
// shows its attribute even if its number is above `open`.
void EquipTips::showWashing(const Equip& equip) {
    const int open = AffinationFactorConfig::getOpenSlots(equip.getStrengthLv());
    for (int slot = 1; slot <= AffinationFactorConfig::kSlots; ++slot) {
        Node& node = need("clear.slot" + std::to_string(slot));
        const auto washed = equip.getClearList().find(slot);
        const bool isFilled = washed != equip.getClearList().end();
        node.need("now").setVisible(isFilled);
        node.need("closed").setVisible(!isFilled);
        if (isFilled) EquipWash::showAttribute(node.need("now"), washed->second);
        // The order of the cases matters: a piece that can't be washed says so for each empty
        // slot, before the number of open slots counts. With two slots open, an empty slot 2 shows
        // the text for a random attribute, and an empty slot 3 names the strengthening that opens
        // it.
        node.need<Label>("closed").setString(
            !equip.isWashable() ? Serialize::text("equip_wash_never")
            : slot <= open      ? Serialize::text("equip_wash_random")
                                : Serialize::format("equip_wash_locked", AffinationFactorConfig::getStrengthFor(slot)));
    }
}

// Opens the strengthening panel on the tab for washing or strengthening. This dialog stays open
// meanwhile, so what changes there comes back through onUpdateEquip. Only strengthening is checked
// here; for washing, getRefusal is handed to onTapIf along with the tap.
void EquipTips::grow(bool washes) {
    const Equip* equip = EquipManager::instance().getEquip(m_equipUid);
    if (!equip) return;
    if (!washes && !equip->getItem()->canUsedForStrength(true)) return;
    using SubTab = EquipStrengthPanel::EquipSubTabType;
    g_scene->openDialog<EquipStrengthPanel>({.subTab = washes ? SubTab::Clear : SubTab::Strength,
                                             .equipUid = m_equipUid,
                                             .equipType = m_args.pos,
                                             .heroId = m_args.heroId});
}

void EquipTips::onUpdateEquip(int64_t uid) {
    if (uid == m_equipUid) refresh();
}

void EquipTips::onRemoveEquip(int64_t uid) {
    if (uid == m_equipUid) close();
}

// Compares the slot with the uid from the opening, so a change in another slot of the same hero
// leaves the dialog open. It closes if the slot is now empty, holds another piece, or the hero no
// longer exists.
void EquipTips::onEquipChanged(int heroId) {
    const Hero* hero = HeroManager::instance().getHero(m_args.heroId);
    if (heroId == m_args.heroId && (!hero || hero->getEquipUid(m_args.pos) != m_equipUid)) close();
}
