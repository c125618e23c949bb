/*
 * Sets the portrait, the marks and the door beast of a floor's guard from the hero's id and the
 * state of the floor.
 */
#include "RiverTower/TowerKeeper.h"

#include "Hero/HeroDisplay.h"
#include "Pictures/ThemePeople.h"
#include "platform/Art.h"
#include "platform/Sprite.h"
#include "shared/heroes/HeroTables.h"

void showTowerKeeper(const Node& keeper, int heroId, KeeperState state, bool isChosen) {
    // An id without a row in HeroConfig leaves the icon unchanged, while the marks below are still
    // set.
    if (const auto hero = HeroConfig::find(heroId)) {
        auto& icon = keeper.need<Sprite>("icon");
        icon.setImage("Icons/Item/" + std::to_string(heroId) + ".png",
                      Theme::portrait(personOf(*hero), icon.getContentSize().width));
    }
    keeper.need("glow").setVisible(state == KeeperState::kNext);
    keeper.need("shade").setVisible(state != KeeperState::kNext);
    // Locked floors get the darker shade. The 90 matters only for beaten ones, as the shade is
    // hidden for kNext.
    keeper.need("shade").setOpacity(state == KeeperState::kLocked ? 170 : 90);
    keeper.need("lock").setVisible(state == KeeperState::kLocked);
    keeper.need("tongguan").setVisible(state == KeeperState::kBeaten);
    keeper.need("selected").setVisible(isChosen);
    auto& beast = keeper.need<Art>("beast");
    beast.setArt({state == KeeperState::kLocked ? "door-beast-asleep" : "door-beast", "", 0.31f});
    beast.setGray(state == KeeperState::kBeaten);
}
