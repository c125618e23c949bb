#include "Equip/EquipStrengthItemView.h"

#include "Bag/ItemNode.h"
#include "Depot/ItemModel.h"
#include "Equip/EquipManager.h"
#include "Hero/HeroManager.h"
#include "platform/Label.h"
#include "platform/Theme.h"

namespace {
constexpr const char* kSlots[] = {"weaponslot", "clothesslot", "horseslot"};  // by EquipPos
}  // namespace

void EquipStrengthItemView::setModel(const Info& info) {
    m_info = info;
    refreshNode();
}

void EquipStrengthItemView::initNode() {
    for (int pos = EquipPos::kWeapons; pos <= EquipPos::kMax; ++pos) {
        Node& slot = need(kSlots[pos - 1]);
        slot.onTap([this, pos] { m_handlers.tap(m_info.heroId, pos); });
        slot.need("jianhao").onTap([this, pos] { m_handlers.takeOff(m_info.heroId, pos); });
    }
}

void EquipStrengthItemView::refreshNode() {
    const Hero* hero = HeroManager::instance().getHero(m_info.heroId);
    if (!hero) return;
    need<ThemeBox>("bg").setLook(m_info.selectedPos > 0 ? Look::ListRowSelected : Look::ListRow);
    need<ItemNode>("hero").initItem(hero->getId());
    auto& name = need<Label>("name");
    name.setString(hero->getName());
    name.setColorId("Q" + std::to_string(hero->getQuality()));
    for (int pos = EquipPos::kWeapons; pos <= EquipPos::kMax; ++pos) {
        Node& slot = need(kSlots[pos - 1]);
        const Equip* equip = EquipManager::instance().getEquip(hero->getEquipUid(pos));
        slot.need("add").setVisible(!equip);
        slot.need("jianhao").setVisible(equip && pos == m_info.selectedPos);
        auto& cell = slot.need<ItemNode>("icon");
        cell.setVisible(equip != nullptr);
        if (!equip) continue;
        cell.initItem(*equip->getItem());
        cell.setSelected(pos == m_info.selectedPos);
    }
}
