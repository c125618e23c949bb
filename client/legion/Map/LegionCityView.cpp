/*
 * Draws one city of a war map and offers what can be done there. The city is looked up anew
 * through city() on each use instead of being kept, and a null answer hides the view. refresh
 * brings the picture, labels and effects up to date; setSelected stores its flag first and then
 * relies on it. Taps go out through m_onTouch, and the menu built here is handed to the running
 * scene.
 */
#include "Map/LegionCityView.h"

#include <nlohmann/json.hpp>

#include "Map/CityPicture.h"
#include "Map/GameMapManager.h"
#include "Map/WarMapScene.h"
#include "Serialize.h"
#include "Util/NodeUtil.h"
#include "Util/Text.h"
#include "platform/Art.h"
#include "platform/Label.h"
#include "platform/Layout.h"

void LegionCityView::init() {
    View::init();
    Node& layout = loadLayout("LegionScene/NodeUI/LegionCity");
    layout.need("city").setTouch({.onEnded =
                                      [this](const Touch&) {
                                          // The handler is set separately after construction, so
                                          // it may still be empty.
                                          if (m_onTouch) m_onTouch();
                                      },
                                  .isSwallow = false,
                                  .isScale = false});
}

const LegionCity* LegionCityView::city() const { return warMap(m_args.map).getCity(m_args.city); }

void LegionCityView::refresh() {
    const LegionCity* shown = city();
    setVisible(shown != nullptr);
    if (!shown) return;
    m_csNode->need<CityPicture>("city").show(warMap(m_args.map), *shown);
    m_csNode->need<CityPlate>("plate").show(warMap(m_args.map), *shown);
    const LegionCity::Guard guard = shown->getGuardCountAndHp();
    auto& troops = m_csNode->need<Label>("armydetails");
    troops.setVisible(guard.count > 0);
    troops.setString(Serialize::format("LegionScene_guard", guard.count, Text::formatCount(guard.hp)));
    auto& building = m_csNode->need<Label>("buildname");
    // The building's name belongs to the selected city alone, which is why setSelected has to
    // refresh.
    building.setVisible(m_isSelected && !shown->getBuildName().empty());
    building.setString(shown->getBuildName());
    showEffect("Engagement", {0, 92}, shown->isFighting());
    showEffect("CityFire", {0, 30}, shown->isFighting());
    showEffect("Protection", {0, 57}, shown->isInProtected());
}

// The child's name is the record of whether the effect runs. A refresh in the middle of a fight
// therefore leaves the loop playing instead of adding a second one.
void LegionCityView::showEffect(const char* name, Vec place, bool show) {
    Node* effect = m_csNode->find(name);
    if (!show && effect) effect->removeFromParent();
    if (!show || effect) return;
    Node& added = m_csNode->add(createEffect(name, {.isLoop = true}));
    added.setName(name);
    added.setPosition(place);
}

void LegionCityView::setSelected(bool selected) {
    m_isSelected = selected;
    m_csNode->need("choose").setVisible(selected);
    refresh();
    if (WarMapScene* scene = WarMapScene::running())
        scene->showMenu(selected && city() ? makeMenu() : nullptr, m_args.city);
}

// Far cities fade to 140 of 255. The choose mark moves to the origin of the march, and goes back
// to the selected city once the reach is kNone.
void LegionCityView::showReach(Reach reach) {
    constexpr float kDim = 0.55f * 255;
    m_csNode->setOpacity(reach == Reach::kFar ? kDim : 255);
    m_csNode->need("choose").setVisible(reach == Reach::kOrigin || (reach == Reach::kNone && m_isSelected));
    // Removed for every reach, so repeated calls don't pile up marks and leaving the choice clears
    // the last one.
    if (Node* old = m_csNode->find("target")) old->removeFromParent();
    if (reach != Reach::kTarget || !city()) return;
    constexpr float kTime = 0.5f;
    // The mark starts 8 units below the top of the building and swings 10 up and back: with the
    // top at 100 it moves between 92 and 102.
    const Vec low{0, m_csNode->need("city").getBoundingBox().getMaxY() - 8}, high = low + Vec{0, 10};
    Node& mark = m_csNode->add(std::make_shared<Art>("target", city()->isOur() ? "jade" : "red"));
    mark.setName("target");
    mark.setPosition(low);
    mark.runAction(
        repeatForever(sequence(moveTo(kTime, high).eased(Ease::SineOut), moveTo(kTime, low).eased(Ease::SineOut))));
}

std::shared_ptr<Node> LegionCityView::makeMenu() const {
    const LegionCity& shown = *city();
    const nlohmann::json place{{"map", static_cast<int>(m_args.map)}, {"city", m_args.city}};
    // The tap handler copies place, because the menu outlives this method and its local variables.
    const auto opens = [&place](Node& button, const char* dialog) {
        button.onTap([dialog, place] { g_scene->openDialog(dialog, place); });
    };
    const auto watches = [this, place](Node& button) {
        // Keeps the ids rather than the city and looks it up on the tap, since the fight may have
        // ended while the menu was open.
        button.onTap([map = m_args.map, id = m_args.city, place] {
            const LegionCity* besieged = warMap(map).getCity(id);
            if (besieged && besieged->isFighting())
                g_scene->openDialog("Map.LegionBattleLogPanel", place);
            else
                g_scene->showTips(Serialize::text("LegionScene_noFight"));
        });
    };
    if (!shown.isOur()) {
        auto menu = Layout::load(shown.isEmpty() ? "LegionScene/NodeUI/LegionOtherSelect"
                                                 : "LegionScene/NodeUI/LegionEnemySelect");
        // The two layouts keep the same buttons under different names, so each path is chosen
        // along with its layout.
        watches(menu->need(shown.isEmpty() ? "otherclick.see" : "see"));
        opens(menu->need(shown.isEmpty() ? "otherclick.plan" : "ownclick.jice"), "Map.JunCeUsePanel");
        return menu;
    }
    auto menu = Layout::load("LegionScene/NodeUI/LegionMySelect");
    Node& buttons = menu->need("ownclick");
    // Two pairs of buttons exclude each other: troops or guanzhan by whether there is a fight,
    // keji or gaizao by whether a building stands.
    const bool isBuilt = shown.getBuildType() != LegionBuildType::kNone;
    buttons.need("troops").setVisible(!shown.isFighting());
    buttons.need("guanzhan").setVisible(shown.isFighting());
    buttons.need("keji").setVisible(isBuilt);
    buttons.need("gaizao").setVisible(!isBuilt);
    opens(buttons.need("troops"), "Map.LegionTroopsPanel");
    opens(buttons.need("jice"), "Map.JunCeUsePanel");
    opens(buttons.need("keji"), "Map.LegionCityConstructePanel");
    opens(buttons.need("gaizao"), "Map.LegionCityRemakePanel");
    watches(buttons.need("guanzhan"));
    return menu;
}
