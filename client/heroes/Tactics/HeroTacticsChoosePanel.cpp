/*
 * Lets the player pick a free tactics item for one slot of a hero. initNode() collects the items
 * once; after that, sorting changes the order of m_items and a tap changes m_selected. showItems()
 * draws the list from these two, and refreshItemInfo() draws the details of the chosen item and
 * sets up its buttons. Both ways out, wearing the item and raising its stars, close the dialog.
 */
#include <ranges>
#include <tuple>

#include "Bag/DepotItemView.h"
#include "Bag/DepotManager.h"
#include "Dialog.h"
#include "Hero/HeroDisplay.h"
#include "Hero/HeroPlace.h"
#include "Item/ItemNodes.h"
#include "Serialize.h"
#include "Tactics/TacticsUtil.h"
#include "UI/ShowRows.h"
#include "Util/FindIn.h"
#include "Util/NodeUtil.h"
#include "platform/Widgets.h"

// The dialog "选择战法". It lists the tactics items that no hero wears, and puts the chosen one into the slot.
class HeroTacticsChoosePanel : public Dialog {
public:
    using Args = HeroPlace;
    explicit HeroTacticsChoosePanel(Args args) : m_slot(args) { fileName = "GameScene/NodeUI/HeroTacticsReplace"; }

protected:
    void initNode() override;

private:
    enum class Sort {
        Quality,
        Star,
        Type
    };
    void sortBy(Sort sort);
    void showItems();
    void refreshItemInfo();
    std::string whyNotWear() const;

    const HeroPlace m_slot;
    DepotManager::ItemList m_items;
    // The uid of the chosen item. It stays 0 if there is no free item, and the details are hidden
    // then.
    int64_t m_selected = 0;
};
REGISTER_DIALOG(HeroTacticsChoosePanel, "HeroTactics.HeroTacticsChoosePanel");

void HeroTacticsChoosePanel::initNode() {
    need("closebg").onTap([this] { close(); });
    if (!m_slot.getHero()) return addOpenCallBack([this] { close(); });
    auto &star = need<CheckBox>("select1"), &type = need<CheckBox>("select2");
    // The two boxes exclude each other, and switching one off brings back the order by quality.
    // The captured references stand for the child nodes themselves, so they stay valid after
    // initNode() returns.
    star.setHandler([this, &type](bool isOn) {
        type.setSelected(false);
        sortBy(isOn ? Sort::Star : Sort::Quality);
    });
    type.setHandler([this, &star](bool isOn) {
        star.setSelected(false);
        sortBy(isOn ? Sort::Type : Sort::Quality);
    });
    for (const auto& item : DepotManager::instance().getItemListByType(ItemCommonType::kTactics)) {
        if (item->getEquipCardId() == 0) m_items.push_back(item);
    }
    sortBy(Sort::Quality);
    // Has to follow the sorting: the front is now the item with the highest quality and, among
    // equals, the most stars. The list was drawn with no choice yet, so it is drawn again to mark
    // this item.
    if (!m_items.empty()) m_selected = m_items.front()->getUid();
    showItems();
    refreshItemInfo();
}

void HeroTacticsChoosePanel::sortBy(Sort sort) {
    // Negated keys put high values first, while ids ascend. By quality, (-4, -2) for quality 4
    // with two stars comes before (-4, -1). By star, quality 3 with five stars gives (-5, -3) and
    // comes before quality 4 with two stars, (-2, -4). Copies of the same item have equal keys and
    // keep their order.
    std::ranges::stable_sort(m_items, {}, [sort](const auto& item) {
        // The cast holds because initNode() puts nothing but items of the type kTactics into
        // m_items.
        const auto& card = static_cast<const TacticsItemModel&>(*item);
        const int quality = -card.getQuality(), star = -card.getStar(), type = -card.getTacticsType();
        switch (sort) {
            case Sort::Star: return std::tuple(star, quality, type, card.getId());
            case Sort::Type: return std::tuple(type, quality, star, card.getId());
            default: return std::tuple(quality, star, type, card.getId());
        }
    });
    need<ScrollView>("scrollview").scrollToTop();
    showItems();
}

void HeroTacticsChoosePanel::showItems() {
    const auto infoOf = [this](const auto& item) {
        return DepotItemView::Info{.item = item, .aloneMode = true, .isSelected = item->getUid() == m_selected};
    };
    showRows<DepotItemView>(need("scrollview"), m_items | std::views::transform(infoOf), [this](DepotItemView& view) {
        // m_selected must change before showItems(), which compares each uid with it to set the
        // mark.
        m_selected = view.getItem()->getUid();
        showItems();
        refreshItemInfo();
    });
}

void HeroTacticsChoosePanel::refreshItemInfo() {
    const auto card = TacticsUtil::getItem(m_selected);
    Node& chosen = need("chosen");
    chosen.setVisible(card != nullptr);
    if (!card) return;
    card->showIn(chosen.need<ItemNode>("item"));
    showItemName(chosen.need<Label>("itemname"), card->getId());
    chosen.need<Label>("comment").setString(card->getComment());
    showAttributeLines(chosen.need("shuxing"), getAttrTexts(card->getAttrs(), true));
    auto& wear = chosen.need<Button>("btnWear");
    // The button is primary if the hero gains by wearing this item in this slot. Otherwise it only
    // looks less important and still works.
    wear.setKind(TacticsUtil::gains(mustExist(m_slot.getHero()), m_slot.pos, *card) ? Button::Kind::Primary
                                                                                    : Button::Kind::Secondary);
    onTapIf(
        wear, [this] { return whyNotWear(); },
        [this] {
            HeroManager::instance().onTacticsWearRequest(m_selected, m_slot.getHero()->getUid(), m_slot.pos);
            close();
        });
    // An empty string means that nothing stands in the way, the same rule as in whyNotWear().
    const auto whyNotRaise = [isTop = card->isMaxStar()] {
        return isTop ? Serialize::text("HeroTactics_maxStar") : std::string();
    };
    onTapIf(chosen.need<Button>("btnStar"), whyNotRaise, [this] {
        g_scene->openDialog("HeroTactics.HeroTacticsStarPanel", {{"uid", m_selected}});
        close();
    });
}

// Returns a reason if the hero already wears an item of the same type in another slot. Otherwise returns "".
std::string HeroTacticsChoosePanel::whyNotWear() const {
    const auto card = TacticsUtil::getItem(m_selected);
    for (int pos = 1; card && pos <= HeroTactics::kSlots; ++pos) {
        // Skips the slot that is being filled, since its item gets replaced. For slot 2, a type
        // that is worn in slot 1 is refused, but the type now in slot 2 is fine.
        const auto other = pos == m_slot.pos ? nullptr : TacticsUtil::getItem(mustExist(m_slot.getHero()), pos);
        if (other && other->getTacticsType() == card->getTacticsType()) return Serialize::text("HeroTactics_typeLimit");
    }
    return {};
}
