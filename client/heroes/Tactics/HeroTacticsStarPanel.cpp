/*
 * Raises the stars of a tactics item and shows it before and after. refresh() redraws the whole
 * dialog from the current data: when it opens, when the player taps another item, after a reply to
 * an upgrade and after a change of items. Two uids steer it: m_from settles which items are
 * listed, and m_selected which of them is shown and raised. The price is checked again at the
 * moment of the tap.
 */
#include <ranges>

#include "Bag/DepotItemView.h"
#include "Bag/DepotManager.h"
#include "Dialog.h"
#include "Elements/Backgrounds.h"
#include "Hero/HeroDisplay.h"
#include "Hero/HeroManager.h"
#include "Item/Balance.h"
#include "Item/ItemNodes.h"
#include "Serialize.h"
#include "Tactics/TacticsUtil.h"
#include "UI/ShowRows.h"
#include "Util/NodeUtil.h"
#include "platform/Widgets.h"

// Returns how many items the player has as material. The item that gets the star doesn't count.
static int64_t countFor(const TacticsItemModel& card, int itemId) {
    // Subtracts 1 if the item lies unworn among its own material. With three equal unworn items,
    // one gets the star and two count. For a worn item or another id, such as a currency, nothing
    // is subtracted.
    const bool isItself = !card.isWear() && card.getId() == itemId;
    return DepotManager::instance().getItemOrResCount(itemId) - isItself;
}

// The dialog "战法升星". It raises the stars of a tactics item. If a hero wears the item, the list also contains his
// other tactics items.
class HeroTacticsStarPanel : public Dialog, public HeroObserver, public DepotObserver {
public:
    struct Args {
        int64_t uid = 0;
        FIELDS(uid);
    };
    explicit HeroTacticsStarPanel(Args args) : m_from(args.uid), m_selected(args.uid) {
        fileName = "GameScene/NodeUI/HeroTacticsStar";
    }
    void onTacticsUpgradeStarReply(int64_t) override { refresh(); }
    void itemUpdate(const RewardList&) override { refresh(); }

protected:
    void initNode() override;

private:
    void refresh();
    DepotManager::ItemList getItems() const;
    void showSide(Node& side, int cardId);
    std::string getRefusal() const;

    // Stays the same while the player taps other items, or the list could change under his hand.
    const int64_t m_from;
    int64_t m_selected;
};
REGISTER_DIALOG(HeroTacticsStarPanel, "HeroTactics.HeroTacticsStarPanel");

void HeroTacticsStarPanel::initNode() {
    if (!TacticsUtil::getItem(m_from)) return addOpenCallBack([this] { close(); });
    // The first drawing comes before observe(), and neither happens if the item is missing.
    refresh();
    observe(HeroManager::instance());
    observe(DepotManager::instance());
}

// Looks the wearer up anew on each call. A worn item brings in the items of his slots in order,
// without the empty ones. An unworn item is listed alone, and an item that is gone gives an empty
// list.
DepotManager::ItemList HeroTacticsStarPanel::getItems() const {
    const auto card = TacticsUtil::getItem(m_from);
    const Hero* wearer = card ? HeroManager::instance().getHeroByUid(card->getEquipCardId()) : nullptr;
    if (!wearer) return card ? DepotManager::ItemList{card} : DepotManager::ItemList();
    DepotManager::ItemList items;
    for (int pos = 1; pos <= HeroTactics::kSlots; ++pos) {
        if (const auto worn = TacticsUtil::getItem(*wearer, pos)) items.push_back(worn);
    }
    return items;
}

void HeroTacticsStarPanel::refresh() {
    const auto infoOf = [this](const auto& item) {
        return DepotItemView::Info{.item = item, .aloneMode = true, .isSelected = item->getUid() == m_selected};
    };
    showRows<DepotItemView>(need("scrollview"), getItems() | std::views::transform(infoOf),
                            [this](DepotItemView& view) {
                                m_selected = view.getItem()->getUid();
                                refresh();
                            });
    const auto card = TacticsUtil::getItem(m_selected);
    need("chosen").setVisible(card != nullptr);
    if (!card) return;
    const bool isTop = card->isMaxStar();
    showSide(need("chosen.before"), card->getId());
    // The next version, the arrow, the price and the button make no sense at the most stars, so a
    // notice takes their place.
    for (const char* child : {"after", "jiantou", "costs", "button"}) need("chosen").need(child).setVisible(!isTop);
    need("chosen.tips").setVisible(isTop);
    const Hero* wearer = HeroManager::instance().getHeroByUid(card->getEquipCardId());
    // True if a hero wears the item and the star wouldn't bring him a gain. It shows a warning and
    // makes the button secondary, but the upgrade remains possible.
    const bool loses = !isTop && wearer && !TacticsUtil::gainsByStar(*wearer, *card);
    need("chosen.loses").setVisible(loses);
    need<Button>("chosen.button").setKind(loses ? Button::Kind::Secondary : Button::Kind::Primary);
    // Must come before the next version and the price are asked for, as neither is shown for an
    // item with the most stars.
    if (isTop) return;
    showSide(need("chosen.after"), card->getNextStarTargetId());
    const ItemPairs costs = card->getUpgradeStarCost();
    // Relies on a fixed order: the material first, then the part that the Cost element shows. at()
    // throws if the price has fewer than two entries.
    const auto [material, needed] = costs.at(0);
    const int64_t held = countFor(*card, material);
    need<ItemNode>("chosen.costs.nowitem").initItem(material);
    showItemName(need<Label>("chosen.costs.nowitemname"), material);
    need<Label>("chosen.costs.nowitemnum").setString(std::to_string(held) + "/" + std::to_string(needed));
    // With 2 held of 3 needed, the label reads "2/3" in colour R0. From 3 on it is A7.
    need<Label>("chosen.costs.nowitemnum").setColorId(held < needed ? "R0" : "A7");
    need<Cost>("chosen.costs.icon").show(costs.at(1));
    // Both functions read m_selected at the tap, so the item that is checked is also the one in
    // the request.
    onTapIf(
        need<Button>("chosen.button"), [this] { return getRefusal(); },
        [this] { HeroManager::instance().onTacticsUpgradeStarRequest(m_selected); });
}

void HeroTacticsStarPanel::showSide(Node& side, int cardId) {
    const auto row = TacticsConfig::find(cardId);
    side.need<Shine>("ground").setQuality(ItemUtil::getQuality(cardId));
    side.need<ItemNode>("item").initItem(cardId);
    side.need<Label>("star").setString(row ? Serialize::format("HeroTactics_stars", row->star) : "");
    showAttributeLines(side.need("attributes"), row ? getAttrTexts(row->attributes, true) : std::vector<AttrText>());
}

std::string HeroTacticsStarPanel::getRefusal() const {
    const auto card = TacticsUtil::getItem(m_selected);
    // Goes through the price in order and names the first item that is short, so missing material
    // is reported before the second entry. If the item is gone, the price is empty and so is the
    // reason.
    for (const auto& [id, needed] : card ? card->getUpgradeStarCost() : ItemPairs()) {
        // Uses countFor() like the label does, so the button never accepts the item as material
        // for itself.
        if (countFor(*card, id) < needed) return Serialize::format("HeroTactics_lack", ItemUtil::getName(id));
    }
    return {};
}
