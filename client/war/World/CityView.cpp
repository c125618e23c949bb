/*
 * Draws one city on the world map and builds the menu for it. refresh() derives the whole picture
 * from WorldMapManager each time, and the blinking outline around the plate is the only thing
 * remembered between two calls. makeMenu() decides from the present state which buttons are
 * visible. Their handlers carry the city's id and ask for current data when they need it.
 */
#include "World/CityView.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "Looks/LookPictures.h"
#include "Player/GamePlayer.h"
#include "Report/ReportManager.h"
#include "Serialize.h"
#include "Util/NodeUtil.h"
#include "Util/Text.h"
#include "WarMap/CityPicture.h"
#include "World/WorldScene.h"
#include "platform/DrawnNodes.h"
#include "platform/Label.h"
#include "platform/Layout.h"
#include "platform/Palette.h"
#include "shared/lord/AppearanceTables.h"

void CityView::init() {
    MapCityView::init();
    loadCity("GameScene/NodeUI/WorldCity");
}

void CityView::refresh() {
    const WorldMapManager& map = WorldMapManager::instance();
    const WorldCity* shown = city();
    // A city that is missing from the map data only hides the view. A later refresh() shows it
    // again once the data is there.
    setVisible(shown != nullptr);
    if (!shown) return;
    const WorldRole* owner = map.getRole(shown->getOwnerId());
    // A city without a known owner gets the default skin and no tones.
    need<CityPicture>("city").showArt(
        getCityPicture(owner ? owner->citySkin : kDefaultSkin, shown->getLevel(), owner ? owner->getTones() : ""));
    need<CityPlate>("plate").show(owner, shown->getName(), shown->isMy());
    const WorldCity::Guard guard = shown->getGuard();
    auto& troops = need<Label>("armydetails");
    // The text below is set in any case, so an unknown garrison is kept from the player only by
    // hiding the label.
    troops.setVisible(shown->isKnown() && guard.count > 0);
    troops.setString(Serialize::format("World_guards", guard.count, Text::formatCount(guard.hp)));
    troops.setColorId(shown->isOur() ? "A7" : "R0");
    need("main").setVisible(owner && owner->mainCity == shown->getCityId());
    showEffect("Engagement", {0, 92}, shown->isFighting());
    showEffect("CityFire", {0, 30}, shown->isFighting());
    // Two stratagems share this effect, so it stays as long as either of them is active.
    refreshEffect(need("city"), "Protection", shown->hasStg(JiCeState::kKCJ) || shown->hasStg(JiCeState::kHDSY));
    showEffect("BaGua2", {0, 0}, shown->hasStg(JiCeState::kQMBG));
    const auto enemies = map.getEnemyMarchArmyToMyCity();
    // Several marches to the same city give one warning, and it goes away when the last of them is
    // no longer listed.
    showWarning(std::ranges::count(enemies, shown->getCityId(), &MarchArmy::toCity) > 0);
}

void CityView::showWarning(bool isThreatened) {
    // Both sides are equal when the outline is already as it should be: threatened with an
    // outline, or neither. Without this check, each refresh() during a threat would add another
    // outline.
    if (!isThreatened == !m_warning) return;
    // The pointer is cleared in the same step, since the plate owns the outline and the pointer
    // would be left dangling after the removal.
    if (!isThreatened) return std::exchange(m_warning, nullptr)->removeFromParent();
    constexpr float kTime = 0.5f, kFrame = 8;
    Node& plate = need("plate");
    const Size size = plate.getContentSize();
    // The outline is 8 units larger than the plate in both directions, so a plate of 100 by 24
    // gets one of 108 by 32. The size is read once, when the warning starts.
    m_warning = &plate.add(
        std::make_shared<RectOutline>(Size{size.width + kFrame, size.height + kFrame}, Palette::cinnabar3, 2.4f));
    m_warning->setPosition(size.width / 2, size.height / 2);
    m_warning->runAction(repeatForever(sequence(fadeTo(kTime, 70), fadeTo(kTime, 255))));
}

// ---------------------------------------------------------------- the menu

std::shared_ptr<Node> CityView::makeMenu() const {
    if (!city()) return nullptr;
    // The handlers take this copy of the id, so they depend neither on this view nor on a city
    // pointer that may be outdated at the tap.
    const int id = getCityId();
    auto menu = Layout::load(city()->isMy() ? "GameScene/NodeUI/WorldMySelect" : "GameScene/NodeUI/WorldOtherSelect");
    menu->setName("m_menu");
    Node& buttons = menu->need(city()->isMy() ? "ownclick" : "otherclick");
    buttons.need("plan").onTap([id] { g_scene->openDialog("World.StgPanel", {{"city", id}}); });
    buttons.need("watch").setVisible(city()->isFighting() && city()->getReportId() > 0);
    buttons.need("watch").onTap([id] {
        // The fight can end while the menu is open, so the report is checked again and a tip takes
        // its place if there is none.
        const WorldCity* besieged = WorldMapManager::instance().getCity(id);
        if (besieged && besieged->getReportId() > 0)
            ReportManager::instance().onGetReportDetailRequest(besieged->getReportId());
        else
            g_scene->showTipByKey("LegionScene_noFight");
    });
    if (city()->isMy()) {
        // During a fight, the troops of the own city cannot be opened from here.
        buttons.need("troops").setVisible(!city()->isFighting());
        buttons.need("troops").onTap([id] { g_scene->openDialog("World.TroopPanel", {{"city", id}}); });
        buttons.need("gototown").onTap([id] {
            if (auto* scene = dynamic_cast<WorldScene*>(g_scene)) scene->enterCity(id);
        });
        return menu;
    }
    // The player's troops in the city of another lord on his side can march on from there.
    buttons.need("troops").setVisible(!city()->isFighting() &&
                                      !city()->getRoleTroop(GamePlayer::instance().getPlayerID()).empty());
    buttons.need("troops").onTap([id] {
        if (auto* scene = dynamic_cast<WorldScene*>(g_scene)) scene->enterSelectMode(id);
    });
    buttons.need("search").setVisible(!city()->isKnown());
    buttons.need("search").onTap([id] { WorldMapManager::instance().onSearchCityRequest(id); });
    buttons.need("search").setCareful();
    // The button is hidden only for a fight in a city that is not on the player's side. He can
    // still send help to a besieged city of his own side.
    buttons.need("march").setVisible(!city()->isFighting() || city()->isOur());
    buttons.need("march").onTap([id] {
        const WorldMapManager& map = WorldMapManager::instance();
        const WorldCity* target = map.getCity(id);
        const int from = map.getOrigin(id);
        // Only a positive number is a city to march from. Without one, the tip names the
        // protection time as the reason if the target is on another side, and otherwise says that
        // there is no starting point.
        if (from > 0)
            g_scene->openDialog("World.TroopEmbattlePanel", {{"fromCity", from}, {"toCity", id}});
        else if (target && !target->isOur() && map.isInProtected())
            g_scene->showTipByKey("11160");
        else
            g_scene->showTipByKey("World_noOrigin");
    });
    return menu;
}
