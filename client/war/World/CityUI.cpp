/*
 * Draws the inside of one city and keeps it up to date. init() builds the layout and the tap
 * handlers, and onEnter() starts a timer that runs refresh() every second. The view stores only
 * the city's id and reads the city from WorldMapManager each time, so changes on the map show up
 * by themselves. A tap on a plot goes to touch(), which opens the dialog that fits the plot.
 */
#include "World/CityUI.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <nlohmann/json.hpp>

#include "Dialog.h"
#include "Player/SecondsUntil.h"
#include "Scene.h"
#include "Serialize.h"
#include "Util/FindIn.h"
#include "Util/TimeText.h"
#include "WarMap/CityPicture.h"
#include "World/WorldScene.h"
#include "platform/Art.h"
#include "platform/Widgets.h"

// The suffix follows the level: level 1 has none, levels 2 and 3 get "-2", and from level 4 on it
// is "-3". A dwelling of level 3 is thus "homestead-2". Types without a case of their own share
// one picture, whatever their level.
std::string pictureOf(const WorldBuild& build) {
    const char* size = build.level >= 4 ? "-3" : build.level >= 2 ? "-2" : "";
    switch (build.type) {
        case BuildType::kDwelling: return std::string("homestead") + size;
        case BuildType::kFarmland: return std::string("acres") + size;
        case BuildType::kMarket: return std::string("bazaar") + size;
        default: return "citadel-5";
    }
}

void CityUI::init() {
    View::init();
    fillScreen();
    loadLayout("GameScene/NodeUI/WorldTown");
    setTouch({.isScale = false});  // taps beside the plots and buttons do nothing
    // The mansion is the last position and has a plot node like the others, so the loop includes
    // it. The layout must hold a node "click" plus number for each position.
    for (int pos = kBuild1; pos <= kMainBuild; ++pos) {
        Node& plot = need("click" + std::to_string(pos));
        plot.onTap([this, pos] { touch(pos); });
        plot.setCareful();
    }
    letPeopleWalk();
    need("troops").onTap([city = m_city] { g_scene->openDialog("World.TroopPanel", {{"city", city}}); });
    // In any other kind of scene the cast gives null and the tap does nothing.
    need("map").onTap([] {
        if (auto* scene = dynamic_cast<WorldScene*>(g_scene)) scene->exitCity();
    });
}

// Lets the people in the streets walk back and forth.
void CityUI::letPeopleWalk() {
    constexpr float kSpeed = 11, kRest = 2;
    constexpr std::array kWays{-60.f, 45.f, -55.f, 50.f, -150.f, 160.f, 240.f, -230.f};
    const auto& people = need("people").getChildren();
    for (size_t i = 0; i < std::min(people.size(), kWays.size()); ++i) {
        // The time follows from the distance, so everyone walks at the same pace: 55 units take 5
        // seconds, 160 about 14.5.
        const float time = std::abs(kWays[i]) / kSpeed;
        // The second move is the exact opposite of the first, so each person is back at the start
        // after a round and never drifts away.
        people[i]->runAction(repeatForever(
            sequence(moveBy(time, {kWays[i], 0}), delay(kRest), moveBy(time, {-kWays[i], 0}), delay(kRest))));
    }
}

void CityUI::onEnter() {
    // The remaining building time changes without any event from the map, so the view has to ask
    // every second.
    setTimer(1, [this] { refresh(); }, "refresh", Timer::kForever);
    refresh();
}

void CityUI::refresh() {
    // refreshPlot() and refreshYield() insist that the city exists, so this check must come before
    // them.
    if (!WorldMapManager::instance().getCity(m_city)) return;
    for (int pos = kBuild1; pos <= kMainBuild; ++pos) refreshPlot(pos);
    refreshYield();
}

void CityUI::refreshPlot(int pos) {
    const WorldCity& city = mustExist(WorldMapManager::instance().getCity(m_city));
    const WorldBuild* build = city.getBuild(pos);
    Node& plot = need("click" + std::to_string(pos));
    plot.need("empty").setVisible(!build);
    plot.need("building").setVisible(build && pos != kMainBuild);
    // An end time above 0 means that work is going on. The plot then shows the progress in place
    // of the title.
    const bool isRising = build && build->endTime > 0;
    plot.need("title").setVisible(build && !isRising);
    plot.need("work").setVisible(isRising);
    // The visibility is set before this return, so that a plot without a building also hides what
    // it showed earlier.
    if (!build) return;
    const auto row = build->getConfig();
    const std::string name = row ? row->name : "";
    if (pos != kMainBuild) plot.need<Art>("building").setArt({.name = pictureOf(*build)});
    plot.need<Label>("title.name").setString(name);
    plot.need<Label>("title.level").setString(std::to_string(build->level));
    plot.need("title.up").setVisible(city.isCanUpgrade(*build));
    if (!isRising) return;
    // The full time is at least 1, which keeps the division for the bar from failing. With 50 of
    // 200 seconds left, the bar stands at 100 - 25 = 75 percent.
    const int64_t left = secondsUntil(build->endTime), whole = std::max(build->getNext()->time, 1);
    plot.need<Label>("work.name").setString(name);
    plot.need<Label>("work.time").setString(formatTime("H:M:S", left));
    plot.need<ProgressBar>("work.bar").setPercent(100 - static_cast<float>(left) / static_cast<float>(whole) * 100);
}

// Updates the panel with the production of the city. The panel belongs to the overlay (WorldMapUI).
void CityUI::refreshYield() {
    const WorldCity& city = mustExist(WorldMapManager::instance().getCity(m_city));
    const WorldRole* own = WorldMapManager::instance().getMainRole();
    // The view may have no parent yet, or one without this panel. Then there is nothing to update.
    Node* panel = getParent() ? getParent()->find("cityres") : nullptr;
    if (!panel || !own) return;
    const WorldCity::Product yield = city.getProduct();
    panel->need<CityPlate>("owner").show(own);
    panel->need<Label>("name").setString(city.getName());
    panel->need<Label>("level").setString(Serialize::format("World_levelOf", city.getLevel()));
    panel->need<Label>("food").setString(Serialize::format("World_perHour", yield.food));
    panel->need<Label>("copper").setString(Serialize::format("World_perHour", yield.copper));
    panel->need<Label>("soldiers").setString(Serialize::format("World_perHour", yield.soldiers));
}

void CityUI::touch(int pos) {
    const WorldCity* city = WorldMapManager::instance().getCity(m_city);
    if (!city) return;
    const nlohmann::json argument{{"city", m_city}, {"pos", pos}};
    if (city->getBuild(pos)) return void(g_scene->openDialog("World.BuildLvUpPanel", argument));
    // The city stays visible behind the dialog and marks the chosen plot.
    Dialog* choices = g_scene->openDialog("World.BuildCreatePanel", argument);
    if (!choices) return;
    // The handler shares ownership of the mark, so hiding it on close still works if this view has
    // been removed in the meantime.
    const auto mark = need("click" + std::to_string(pos) + ".empty.chosen").shared_from_this();
    mark->setVisible(true);
    choices->addCloseCallback([mark](Dialog&) { mark->setVisible(false); });
}
