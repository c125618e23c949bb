/*
 * Turns the arguments of the chooser into the callbacks with which PropChoosePanel works: a filter
 * for the bag, an order and a reaction to the choice. The constructor hands them to the base
 * class, and initNode afterwards adapts the texts for treasures and for the caller's hint. The
 * callbacks own copies of what they need from the arguments, so they stay valid after the
 * constructor's parameter is gone.
 */
#include "Equip/EquipChoosePanel.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "Equip/EquipManager.h"
#include "Hero/HeroManager.h"
#include "Hero/HeroSteps.h"
#include "Serialize.h"
#include "Util/NodeUtil.h"
#include "platform/Label.h"
#include "platform/ScrollView.h"
#include "shared/heroes/FabaoUtil.h"

REGISTER_DIALOG(EquipChoosePanel, "Equip.EquipChoosePanel");

namespace {

// Does nothing for an unknown hero. The two requests name the hero differently: equipment goes by
// hero id and slot, a treasure by the hero's uid and without a slot.
void wear(int heroId, ItemCommonType type, int pos, int64_t uid) {
    const Hero* hero = HeroManager::instance().getHero(heroId);
    if (!hero) return;
    if (type == ItemCommonType::kEquip)
        HeroManager::instance().onUpdateEquipRequest(heroId, pos, uid);
    else
        HeroManager::instance().onEquipFabaoRequest(hero->getUid(), uid);
}

PropChoosePanel::Args argsOf(const EquipChoosePanel::Args& args) {
    const Hero* hero = HeroManager::instance().getHero(args.heroId);
    const auto isBetter = hero ? HeroSteps::betterEquipsFor(*hero) : nullptr;
    const auto isOffered = [args, isBetter](const BaseItemModel& item) {
        if (!item.checkCommonType(args.type)) return false;
        const Equip* equip = EquipManager::instance().getEquip(item.getUid());
        // Worn items pass only if a hero is given, betterEquipsFor yields a test for this hero and
        // the test accepts the piece. A worn item that isn't found as equipment is refused.
        if (item.isEquipped() && !(isBetter && equip && isBetter(*equip))) return false;
        // A list of uids replaces the check of the slot, so `pos` has no effect then. A list that
        // is set but empty offers nothing.
        if (args.uids) return std::ranges::count(*args.uids, item.getUid()) > 0;
        return !equip || args.pos == 0 || equip->getWearPos() == args.pos;
    };
    const auto select = [args](const BaseItemModel& item, int, bool) {
        if (args.selectHandler)
            args.selectHandler(item.getUid());
        else
            wear(args.heroId, args.type, args.pos, item.getUid());
        return PropChoosePanel::Answer{.closes = true};
    };
    // If the caller has passed a list of items, they keep its order.
    const auto inOrder = [uids = args.uids](const BaseItemModel& a, const BaseItemModel& b) {
        // Compares positions in the list. The dereference needs `uids` to be set, which holds
        // because this order is chosen only in that case.
        return std::ranges::find(*uids, a.getUid()) < std::ranges::find(*uids, b.getUid());
    };
    return {.checkHandler = isOffered,
            .compare = args.uids ? inOrder : DepotManager::Order(FabaoUtil::equipmentAndFabaoSortFunc),
            .spaceX = 32,
            .fileName = "GameScene/NodeUI/EquipChooseList",
            .selectHandler = select};
}

}  // namespace

EquipChoosePanel::EquipChoosePanel(Args args)
    : PropChoosePanel(argsOf(args)), m_emptyHint(args.emptyHint), m_isTreasure(args.type == ItemCommonType::kFaBao) {}

void EquipChoosePanel::initNode() {
    PropChoosePanel::initNode();
    if (m_isTreasure) {
        need<Label>("title").setString(Serialize::text("equip_choose_treasure"));
        need<Label>("empty.text").setString(Serialize::text("equip_choose_noTreasure"));
        need<Label>("empty.note").setString(Serialize::text("equip_choose_treasureWays"));
    }
    // Comes after the texts for treasures, so that the caller's hint wins for both types.
    if (!m_emptyHint.empty()) {
        need<Label>("empty.text").setString(m_emptyHint);
        need<Label>("empty.note").setString("");
    }
    fitToList(*m_csNode, need<ScrollView>("scrollView"));
}
