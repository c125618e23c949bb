/*
 * Shows what the piece at the selected position turns into when advanced, with the cost and a note
 * on what happens to other bonuses. refreshRight switches between two groups of nodes: "have" with
 * a before and an after card, and "stay" with the reason why there is nothing to advance. The
 * request goes out from the button in "have", and the base class refreshes the page when the
 * manager reports the result.
 */
#include "Elements/Backgrounds.h"
#include "Hero/HeroDisplay.h"
#include "Item/ItemNode.h"
#include "Item/ItemNodes.h"
#include "LordEquip/LordOverviewTab.h"
#include "Registry.h"
#include "Serialize.h"
#include "platform/Label.h"
#include "platform/Widgets.h"
#include "shared/lord/LordEquipWorth.h"

// The page for advancing worn pieces to better ones (升阶).
class LordEquipUpTab : public LordOverviewTab {
public:
    LordEquipUpTab() { fileName = "MenuScene/NodeUI/LordEquipUp"; }

protected:
    void initNode() override;
    Mark getMark(const GameLordEquipPos& pos) const override {
        return {.hasDot = LordEquipManager::instance().getAdvances().contains(pos.getPos())};
    }
    void refreshRight(bool hasGrown) override;
};
REGISTER_VIEW(LordEquipUpTab, "Awake.LordEquipUpTab");

// Serves three cards, and the background is optional among them: find tolerates its absence, while
// need is used for the parts that a card must have.
static void showPiece(const Node& card, int equipId) {
    if (auto* ground = card.find<Shine>("ground")) ground->setQuality(ItemUtil::getQuality(equipId));
    card.need<ItemNode>("icon").initItem(equipId);
    showItemName(card.need<Label>("name"), equipId);
    showAttributeLines(card.need("attributes"), LordEquipWorth::ofPiece(equipId));
}

void LordEquipUpTab::initNode() {
    LordOverviewTab::initNode();
    // The selection is read on the tap, so this one handler serves whichever position is selected
    // by then.
    need("have.button").onTap([this] { LordEquipManager::instance().onEquipUpRequest(getSelected().getEquipUid()); });
}

void LordEquipUpTab::refreshRight(bool hasGrown) {
    constexpr float kRow = 28;
    // Null if nothing is worn, so each later use of worn depends on a check.
    const auto worn = getSelected().getEquipData();
    const bool canAdvance = worn && worn->target_item > 0;
    need("have").setVisible(canAdvance);
    need("stay").setVisible(!canAdvance);
    // The null check has to come first, as the next case reads worn. A piece outside any suit
    // can't be advanced at all; a suit piece without a target is the best one.
    need<Label>("stay.locktxt")
        .setString(Serialize::text(!worn                ? "LordEquip_nothingWorn"
                                   : worn->suit_id == 0 ? "LordEquip_noAdvance"
                                                        : "LordEquip_best"));
    if (!canAdvance) {
        need("stay.attributes").setVisible(worn != nullptr);
        // showPiece fills the card for an example piece too. The next two calls then replace name
        // and icon, so that an empty position shows its own name and a grey icon; they must stay
        // behind it.
        showPiece(need("stay"), worn ? worn->id : getSelected().getNormalEquipId());
        showWornName(need<Label>("stay.name"), getSelected());
        return showWorn(need<ItemNode>("stay.icon"), getSelected());
    }
    showPiece(need("have.before"), worn->id);
    showPiece(need("have.after"), worn->target_item);
    showCosts(need("have.need"), rewardsOf(worn->advanced_item));
    const LordEquipManager& equips = LordEquipManager::instance();
    const int pos = getSelected().getPos();
    const std::set<int> together = equips.getAdvances();
    const bool loses = equips.losesByAdvance(pos), isTogether = together.contains(pos);
    // The button is less prominent if advancing this piece alone loses something. If the position
    // is in the set from getAdvances, it stays primary, and the note gives the size of that set,
    // such as 4.
    need<Button>("have.button").setKind(loses && !isTogether ? Button::Kind::Secondary : Button::Kind::Primary);
    need("have.alone").setVisible(loses);
    need<Label>("have.alone")
        .setString(isTogether ? Serialize::format("LordEquip_advanceTogether", together.size())
                              : Serialize::text("LordEquip_advanceLoses"));
    // By now worn is the piece after the advance, so its own attributes give the number of rows
    // for the effect.
    if (hasGrown) createAttrEffect(&need("have.after.anim"), static_cast<int>(worn->attribute.size()), kRow);
}
