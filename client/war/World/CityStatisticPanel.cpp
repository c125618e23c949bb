/*
 * Shows the player's cities as rows on two tabs and can send all his heroes away from them. Map
 * events and tab switches all end in refresh(), which asks the world map for the city list again
 * and fills the visible tab. Each row gets only a city id and looks the city up itself. dissolve()
 * sends one request per city after the player has confirmed, and onAddHeroHp() brings the reply
 * back to the panel.
 */
#include <algorithm>

#include "Dialog.h"
#include "Hero/HeroManager.h"
#include "Looks/LookPictures.h"
#include "NodeView.h"
#include "Player/GamePlayer.h"
#include "Questions/ChallengeConfirmPanel.h"
#include "Serialize.h"
#include "UI/ShowRows.h"
#include "WarMap/CityPicture.h"
#include "WarMap/MapScene.h"
#include "World/WorldMapManager.h"
#include "platform/Label.h"
#include "shared/lord/AppearanceTables.h"

namespace {

// Picks only the troops under the player's id. Troops of other lords in the same city are neither
// counted in the rows nor sent away by dissolve().
WorldTroops ownTroopsIn(const WorldCity& city) { return city.getRoleTroop(GamePlayer::instance().getPlayerID()); }

// A row with one of the player's cities. A tap on its name moves the map there.
class BattleCityItemView : public NodeView {
public:
    // If the city is gone from the map data, the row keeps what it showed before.
    void setModel(int cityId) {
        const WorldCity* city = worldMap().getCity(cityId);
        if (!city) return;
        const WorldRole* own = worldMap().getMainRole();
        Art::Picture picture = getCityPicture(kDefaultSkin, city->getLevel(), own ? own->getTones() : "");
        picture.scale = 0.4f;
        need<CityPicture>("picture").showArt(picture);
        need<Label>("city").setString(city->getName());
        need("main").setVisible(city->isMyMainCity());
        // The handler keeps the id and not the city pointer, because the tap comes long after this
        // call. The map scene and the dialog are also looked up at the tap, and either may be
        // missing by then.
        need("city").setTouch({
            .onEnded =
                [cityId](const Touch&) {
                    if (MapScene* map = MapScene::running()) map->focuseCity(cityId);
                    if (Dialog* panel = g_scene->getDialog("CityStatisticPanel")) panel->close();
                },
            .isScale = false,
        });
        showFigures(*city);
    }

protected:
    // setModel() calls this last and only with a city that exists, so subclasses need no check of
    // their own. The labels they write must be in the layout that their constructor names.
    virtual void showFigures(const WorldCity& city) = 0;
    void write(const char* label, int64_t value) { need<Label>(label).setString(std::to_string(value)); }
};

class CityBuildsView : public BattleCityItemView {
public:
    CityBuildsView() { fileName = "GameScene/NodeUI/BattleCityItem"; }

protected:
    void showFigures(const WorldCity& city) override {
        const WorldCity::Builds& builds = city.getAllBuild();
        const auto countOf = [&builds](BuildType type) {
            return std::ranges::count(builds, type, [](const auto& entry) { return entry.second.type; });
        };
        int levels = 0;
        for (const auto& [pos, build] : builds) levels += build.level;
        const WorldBuild* mansion = city.getBuild(kMainBuild);
        const auto count = static_cast<int>(builds.size());
        // Positions run up to kMainBuild, so that number doubles as the number of plots. The
        // mansion has a position too and counts as a used plot.
        write("space", kMainBuild - count);
        write("home", countOf(BuildType::kDwelling));
        write("shop", countOf(BuildType::kMarket));
        write("cropland", countOf(BuildType::kFarmland));
        write("citylevel", mansion ? mansion->level : 0);
        // The division drops the fraction: levels 3, 4 and 4 add up to 11, and 11 / 3 gives level
        // 3. A city without buildings shows 0 instead of dividing by zero.
        need<Label>("average").setString(Serialize::format("World_levelOf", count > 0 ? levels / count : 0));
    }
};

class CityTroopsView : public BattleCityItemView {
public:
    CityTroopsView() { fileName = "GameScene/NodeUI/BattleMilitaryItem"; }

protected:
    void showFigures(const WorldCity& city) override {
        const WorldTroops troops = ownTroopsIn(city);
        // The sum covers only soldiers under heroes. The reserve has its own label and is not part
        // of it.
        int64_t soldiers = 0;
        for (const auto& [pos, troop] : troops) soldiers += troop.hp;
        write("troops", static_cast<int64_t>(city.getReserveHp()));
        write("hero", static_cast<int64_t>(troops.size()));
        write("herotroops", soldiers);
        need<Label>("troopsoutput").setString(Serialize::format("World_hour", city.getReserveHpProduct()));
    }
};

}  // namespace

// The player's cities in numbers (城池统计): buildings on one tab, troops on the other. A button (一键解散) removes the
// player's heroes from these cities. Their soldiers join the reserve (预备兵).
class CityStatisticPanel : public Dialog, public WorldMapObserver {
public:
    CityStatisticPanel() { fileName = "GameScene/NodeUI/BattleCity"; }

    // The reply to dissolve().
    void onAddHeroHp() override {
        refresh();
        g_scene->showTipByKey("World_dissolved");
    }
    void onGetMapInfo() override { refresh(); }
    // The arguments are ignored because refresh() rebuilds the whole list anyway.
    void onCityChanged(int, bool) override { refresh(); }
    void onMapRoleChanged() override { refresh(); }
    void onResChanged() override { refresh(); }
    void onExitWorldMap() override { close(); }

protected:
    void initNode() override;

private:
    void refresh();
    // The heroes by city, each with 0 soldiers, for the request that removes them.
    static std::map<int, WorldMapManager::HeroHp> getOwnHeroes();
    void dissolve();
};
REGISTER_DIALOG(CityStatisticPanel, "World.CityStatisticPanel");

void CityStatisticPanel::initNode() {
    need("dissolve").onTap([this] { dissolve(); });
    // Registers a button that shows one list and hides the other. The visibility must change
    // before refresh() runs, since refresh() decides by it which kind of row to build.
    const auto tab = [this](const char* button, const char* shown, const char* hidden) {
        addTabButton(button, need(button), [this, shown, hidden] {
            need(shown).setVisible(true);
            need(hidden).setVisible(false);
            refresh();
            return true;
        });
    };
    tab("tab2", "BattleCityInformation", "BattleMilitaryInformation");
    tab("tab1", "BattleMilitaryInformation", "BattleCityInformation");
    // This names a button that was registered just above, so it has to follow both tab() calls.
    selectTabButton("tab2");
    observe(worldMap());
}

void CityStatisticPanel::refresh() {
    const std::vector<int> towns = worldMap().getMyCitys();
    need<Label>("citynumber").setString(std::to_string(towns.size()));
    constexpr float kAround = 242, kRow = 54, kHighest = 508;
    // The panel grows with the list until it reaches the limit: 3 cities give 242 + 3 * 54 = 404,
    // while 5 would give 512 and are cut to 508. Further rows have to be reached through the
    // scroll view.
    const float height = kAround + kRow * static_cast<float>(towns.size());
    m_csNode->setContentSize({m_csNode->getContentSize().width, std::min(height, kHighest)});
    // Only the visible list is filled. The hidden one may be out of date, which does no harm
    // because its tab button calls refresh() when it is shown.
    if (need("BattleCityInformation").isVisible())
        showRows<CityBuildsView>(need("BattleCityInformation.ScrollView"), towns);
    else
        showRows<CityTroopsView>(need("BattleMilitaryInformation.ScrollView"), towns);
}

// Cities without heroes get no entry, so an empty map means that there is nobody to send away, and
// no request goes out for an empty city.
std::map<int, WorldMapManager::HeroHp> CityStatisticPanel::getOwnHeroes() {
    std::map<int, WorldMapManager::HeroHp> heroes;
    for (const int id : worldMap().getMyCitys()) {
        const WorldCity* city = worldMap().getCity(id);
        WorldMapManager::HeroHp home;
        // A city that is no longer found counts as one without troops. The temporary troops live
        // until the loop ends.
        for (const auto& [pos, troop] : city ? ownTroopsIn(*city) : WorldTroops()) {
            home.heros.push_back(troop.uid);
            // heros and hp belong together by index, so each hero added needs exactly one number
            // here.
            home.hp.push_back(0);
        }
        if (!home.heros.empty()) heroes[id] = std::move(home);
    }
    return heroes;
}

void CityStatisticPanel::dissolve() {
    if (getOwnHeroes().empty()) return g_scene->showTipByKey("World_none");
    openDialog<ChallengeConfirmPanel>({
        .simple = Serialize::text("World_dissolveAsk"),
        .okHandler =
            [] {
                // The heroes are collected again at the confirmation, because troops may have left
                // or arrived while the question was open.
                for (const auto& [town, heroes] : getOwnHeroes()) worldMap().onAddHeroHpRequest(town, heroes);
            },
    });
}
