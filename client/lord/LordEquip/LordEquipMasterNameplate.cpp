/*
 * Shows one inscription next to the range that each attribute can reach at its position, and sends
 * the requests to lock it, set it or take it out. initNode fills the dialog once from the item and
 * the position named in Args, and nothing is redrawn afterwards. Instead, the dialog closes: right
 * after a lock request, or when LordEquipManager reports that an inscription was modified.
 * getRefusal supplies the reason why the set button can't be used, as an empty text if there is
 * none.
 */
#include "Bag/DepotManager.h"
#include "Dialog.h"
#include "Elements/Backgrounds.h"
#include "Hero/HeroDisplay.h"
#include "Item/ItemNode.h"
#include "Item/ItemNodes.h"
#include "LordEquip/LordEquipManager.h"
#include "NodeUI.h"
#include "Serialize.h"
#include "UI/ShowRows.h"
#include "Util/FindIn.h"
#include "Util/NodeUtil.h"
#include "platform/Label.h"
#include "platform/Widgets.h"
#include "shared/lord/InscriptionTables.h"

// The dialog of an inscription (铭文). The player can lock it, set it into the lord's equipment or take it out.
class LordEquipMasterNameplate : public Dialog, public LordEquipObserver {
public:
    struct Args {
        // The unique id of the item in the depot, not its id in the tables: initNode looks it up
        // with getItemByUid.
        int64_t inScriptItemid = 0;
        int m_selectPos = 1;           // the position that the inscription fits
        int m_equipMakeSelectPos = 0;  // the slot for the inscription, or the slot that has it; 0: none
        bool isReplace = false;        // shows the button that sets the inscription or takes it out
        bool isPutOut = false;         // true: the button takes the inscription out
        FIELDS(inScriptItemid, m_selectPos, m_equipMakeSelectPos, isReplace, isPutOut);
    };
    explicit LordEquipMasterNameplate(Args args) : m_args(args) {
        fileName = "MenuScene/NodeUI/LordEquipMasterNameplate";
        isQuickExit = true;
    }
    // Closes whichever id is reported, because the slot's state was read in initNode and may be
    // outdated now.
    void onModifyLordEquipInScription(int64_t) override { close(); }

protected:
    void initNode() override;

private:
    void showAttributes(const InscriptionItemModel& stone);
    std::string getRefusal() const;
    const Args m_args;
};
REGISTER_DIALOG(LordEquipMasterNameplate, "Awake.LordEquipMasterNameplate");

namespace {

struct AttributeRange {
    int attrId = 0;
    double min = 0, max = 0, now = 0;  // now 0: the inscription doesn't have the attribute
};

// An attribute that inscriptions of this position can have, with its range of values and the value of this inscription.
class LordEquipNameAttributeNode : public NodeUI {
public:
    LordEquipNameAttributeNode() { fileName = "MenuScene/NodeUI/LordEquipMasterNameplateAttributeItem"; }
    void setModel(const AttributeRange& range) {
        const auto [name, min] = getAttrStr(range.attrId, range.min, true);
        need<Label>("txt1").setString(name);
        need<Label>("txt2").setString(min + "~" + getAttrStr(range.attrId, range.max, true).value);
        auto& now = need<Label>("txt3");
        now.setString(range.now == 0
                          ? Serialize::text("LordEquip_stoneNone")
                          : Serialize::format("LordEquip_stoneNow", getAttrStr(range.attrId, range.now, true).value));
        now.setColorId(range.now == 0 ? "New8" : "G2");
    }
};

// Merges the table rows of a position into one range per attribute, in the order in which the
// attributes first appear. For example, rows of 10 to 20 and 15 to 40 for the same attribute give
// 10 to 40.
std::vector<AttributeRange> rangesOf(int pos, const InscriptionItemModel& stone) {
    std::vector<AttributeRange> ranges;
    for (const auto& row : InscriptionAttributeValueConfig::rows()) {
        if (row.solt != pos) continue;
        // Searched again for each row, because emplace_back can move the elements and would leave
        // an older pointer dangling.
        AttributeRange* range = findIn(ranges, row.type, &AttributeRange::attrId);
        // A new range starts with the bounds of its own row. If it started at 0, std::min would
        // keep 0 as the lower bound.
        if (!range) range = &ranges.emplace_back(AttributeRange{row.type, row.min_range, row.max_range});
        range->min = std::min(range->min, row.min_range);
        range->max = std::max(range->max, row.max_range);
    }
    for (const auto& attribute : stone.getAttributes()) {
        // An attribute without a row for this position is left out here, though showAttributes
        // still lists it among the inscription's own lines. If an attribute occurs twice, the
        // later value stays.
        if (auto* range = findIn(ranges, attribute.id, &AttributeRange::attrId)) range->now = attribute.value;
    }
    return ranges;
}

}  // namespace

void LordEquipMasterNameplate::initNode() {
    // The cast gives null if the item is no longer there, and also if it is another kind of item.
    const auto stone = std::dynamic_pointer_cast<const InscriptionItemModel>(
        DepotManager::instance().getItemByUid(m_args.inScriptItemid));
    const GameLordEquipPos* pos = LordEquipManager::instance().getPos(m_args.m_selectPos);
    // Closing waits for the open callback, as the dialog is still being built here. The return
    // keeps the code below from using a null stone or position, and leaves the dialog without
    // handlers and observers.
    if (!stone || !pos) return addOpenCallBack([this] { close(); });
    need<Shine>("ground").setQuality(stone->getQuality());
    stone->showIn(need<ItemNode>("fuwen"));
    showItemName(need<Label>("equipname"), stone->getId());
    need<Label>("equipdes").setString(Serialize::text("Awake_MasterContrast_3") + "：" + pos->getName());
    need("suo").setVisible(stone->isLocked());
    showAttributes(*stone);
    need<Button>("suoding").setString(Serialize::text(stone->isLocked() ? "LordEquip_unlock" : "LordEquip_lock"));
    // Closes without waiting for the answer, so the lock mark and the button's text needn't change
    // while the dialog is open.
    need("suoding").onTap([this] {
        LordEquipManager::instance().onMwenLockRequest(m_args.inScriptItemid);
        close();
    });
    auto& set = need<Button>("genghuan");
    set.setVisible(m_args.isReplace);
    // The button is less prominent if the slot loses the inscription that it has.
    if (pos->getEquipUid() != 0 && pos->getInscriptionKeyItem(m_args.m_equipMakeSelectPos) != 0) {
        set.setString(Serialize::text(m_args.isPutOut ? "LordEquip_takeOff" : "LordEquip_replace"));
        set.setKind(Button::Kind::Secondary);
    }
    onTapIf(
        set, [this] { return getRefusal(); },
        [this] {
            // Item id 0 stands for an empty slot, which is how an inscription is taken out. The
            // dialog stays open until onModifyLordEquipInScription closes it.
            LordEquipManager::instance().onModifyLordEquipInScriptionRequest(
                m_args.isPutOut ? 0 : m_args.inScriptItemid, m_args.m_selectPos, m_args.m_equipMakeSelectPos);
        });
    observe(LordEquipManager::instance());
}

void LordEquipMasterNameplate::showAttributes(const InscriptionItemModel& stone) {
    const auto& attributes = stone.getAttributes();
    // The layout decides how many lines there are: the loop ends at the first slot number without
    // a node. With three lines and two attributes, slot3 is hidden; attributes beyond the last
    // line aren't shown.
    for (size_t i = 0; Node* line = find("clear.slot" + std::to_string(i + 1)); ++i) {
        line->setVisible(i < attributes.size());
        // Has to come before attributes[i] is read. It continues rather than breaks so that the
        // remaining lines are hidden too.
        if (i >= attributes.size()) continue;
        const auto [name, value] = getAttrStr(attributes[i].id, attributes[i].value, true);
        line->need<Label>("text").setString(name + "   " + value);
        // The colour follows the quality of the single attribute, so quality 3 gives "Q3".
        line->need<Label>("text").setColorId("Q" + std::to_string(attributes[i].quality));
    }
    showRows<LordEquipNameAttributeNode>(need("ranges"), rangesOf(m_args.m_selectPos, stone));
}

// The order of the checks matters: taking out needs no further condition, and slot 0 has to be
// ruled out before isSlotOpen is asked about it. Missing equipment is reported last, once the slot
// is known to be open.
std::string LordEquipMasterNameplate::getRefusal() const {
    // The position exists here, since initNode sets up the button only after it has found it.
    const GameLordEquipPos& pos = mustExist(LordEquipManager::instance().getPos(m_args.m_selectPos));
    const int slot = m_args.m_equipMakeSelectPos;
    if (m_args.isPutOut) return {};
    if (slot == 0) return Serialize::text("LordEquip_noSlot");
    if (!pos.isSlotOpen(slot)) return Serialize::format("LordEquip_slotShut", pos.getSlotBreakLv(slot).value_or(0));
    return pos.getEquipUid() == 0 ? Serialize::text("LordEquip_wearFirst") : std::string();
}
