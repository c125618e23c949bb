#include <algorithm>

#include "Hero/HeroManager.h"
#include "LineUp/FormationPanel.h"
#include "LineUp/StageHeroItemView.h"
#include "LineUp/StageSelectHeroPanel.h"
#include "Serialize.h"
#include "Stratagems/PlanShopUtil.h"
#include "Util/Text.h"
#include "WarMap/CityPicture.h"
#include "World/WorldScene.h"
#include "platform/Widgets.h"

// The dialog for sending a march from a city (出征 or 增援). The player chooses the heroes and their positions. The map
// above the dialog shows the way.
class TroopEmbattlePanel : public FormationPanel, public WorldMapObserver {
public:
    struct Args {
        int fromCity = 0, toCity = 0;
        FIELDS(fromCity, toCity);
    };
    explicit TroopEmbattlePanel(Args args)
        : FormationPanel(Setup{.fileName = "GameScene/NodeUI/WorldMarchOut"}), m_args(args) {
        maskOpacity = 0;
    }
    void onExit() override;
    void onCityChanged(int cityId, bool) override;
    void onAddMarchArmy(const MarchArmy& march) override;
    void onExitWorldMap() override { close(); }

protected:
    void initListener() override { observe(WorldMapManager::instance()); }
    LineUp getHeroSource() const override;
    void initBaseInfo() override;
    void refreshBaseInfo() override;
    std::vector<int> getAllHeroList() const override;
    // The button that fills in all heroes has no red dot, because heroes may stay in the city as defenders.
    bool gainsByFilling() const override { return false; }
    int64_t getTotalHp() const override;
    std::shared_ptr<StageHeroItemView> getHeroView(int heroId) const override;
    void openSelectPanel(int pos) override;
    void onEmbattleOnceKey() override;
    std::string getRefusal() const override;
    bool isFillNext() const override {
        return getLineUp().empty() && getGuards().empty() && FormationPanel::isFillNext();
    }
    void onConfirm() override;

private:
    static WorldScene* scene() { return dynamic_cast<WorldScene*>(g_scene); }
    WorldTroops getTroops() const;  // the player's troops in the city
    std::optional<WorldTroop> getTroop(int heroId) const;
    bool isFromMainTown() const;
    // Returns the names of the heroes in the main city if there are at most kGuards of them and the player has chosen
    // none. Otherwise, and for other cities, returns "".
    std::string getGuards() const;
    void refreshTarget();

    const Args m_args;
};
REGISTER_DIALOG(TroopEmbattlePanel, "World.TroopEmbattlePanel");

// If the main city has at most this many heroes, none of them is chosen when the dialog opens.
static constexpr size_t kGuards = 3;

WorldTroops TroopEmbattlePanel::getTroops() const {
    const WorldCity* from = worldMap().getCity(m_args.fromCity);
    WorldTroops troops = from ? from->getRoleTroop(GamePlayer::instance().getPlayerID()) : WorldTroops();
    std::erase_if(troops, [](const auto& entry) { return !HeroManager::instance().getHero(entry.second.heroId); });
    return troops;
}
std::optional<WorldTroop> TroopEmbattlePanel::getTroop(int heroId) const {
    for (const auto& [pos, troop] : getTroops()) {
        if (troop.heroId == heroId) return troop;
    }
    return std::nullopt;
}

LineUp TroopEmbattlePanel::getHeroSource() const {
    LineUp heroes;
    for (const auto& [pos, troop] : getTroops()) heroes[pos] = troop.heroId;
    // A player who loses his main city is defeated. So for a march from the main city, at most half of its heroes are
    // chosen at first, and none if there are three or fewer.
    if (!isFromMainTown()) return heroes;
    const std::vector<int> all = getAllHeroList();
    if (all.size() <= kGuards) return {};
    for (size_t i = all.size() / 2; i < all.size(); ++i)
        std::erase_if(heroes, [heroId = all[i]](const auto& entry) { return entry.second == heroId; });
    return heroes;
}
std::vector<int> TroopEmbattlePanel::getAllHeroList() const {
    std::vector<const WorldTroop*> troops;
    const WorldTroops all = getTroops();
    for (const auto& [pos, troop] : all) troops.push_back(&troop);
    std::ranges::stable_sort(troops, std::greater(), &WorldTroop::hp);
    std::vector<int> heroes;
    for (const WorldTroop* troop : troops) heroes.push_back(troop->heroId);
    return heroes;
}

bool TroopEmbattlePanel::isFromMainTown() const {
    const WorldCity* from = worldMap().getCity(m_args.fromCity);
    return from && from->isMyMainCity();
}
std::string TroopEmbattlePanel::getGuards() const {
    const WorldTroops troops = getTroops();
    std::string names;
    if (!isFromMainTown() || !getLineUp().empty() || troops.size() > kGuards) return names;
    for (const auto& [pos, troop] : troops)
        names += (names.empty() ? "" : "、") + HeroManager::instance().getHero(troop.heroId)->getName();
    return names;
}

std::string TroopEmbattlePanel::getRefusal() const {
    if (const std::string guards = getGuards(); !guards.empty()) return Serialize::format("World_lastGuard", guards);
    if (getLineUp().empty() && !getTroops().empty()) return FormationPanel::getRefusal();
    const WorldCity* target = worldMap().getCity(m_args.toCity);
    const int room = target && target->isOur() ? WorldRules::kTroops - target->getGuard().count : kLineUpSize;
    if (std::ssize(getLineUp()) > room)
        return room > 0 ? Serialize::format("World_room", room) : Serialize::text("11158");
    return getTotalHp() > 0 ? "" : Serialize::text("World_noTroops");
}

int64_t TroopEmbattlePanel::getTotalHp() const {
    int64_t sum = 0;
    for (const auto& [pos, heroId] : getLineUp()) {
        if (const auto troop = getTroop(heroId)) sum += troop->hp;
    }
    return sum;
}
std::shared_ptr<StageHeroItemView> TroopEmbattlePanel::getHeroView(int heroId) const {
    const auto troop = getTroop(heroId);
    return troop ? create<StageHeroItemView>(heroId, StageHeroItemView::Troops{troop->hp, troop->maxHp})
                 : create<StageHeroItemView>(heroId);
}

void TroopEmbattlePanel::refreshTarget() {
    const auto name = [this](const char* node, int id) {
        const WorldCity* town = worldMap().getCity(id);
        const WorldRole* owner = town ? worldMap().getRole(town->getOwnerId()) : nullptr;
        need<CityPlate>(node).show(owner, WorldCity::getNameOf(id), town && town->isMy());
    };
    name("from", m_args.fromCity);
    name("to", m_args.toCity);
    const WorldCity* target = worldMap().getCity(m_args.toCity);
    const bool isKnown = target && target->isKnown(), isOur = target && target->isOur();
    need<Label>("guard").setString(isKnown ? Text::formatCount(target->getGuard().hp)
                                           : Serialize::text("World_unknown"));
    need<Label>("guard").setColorId(isOur ? "A7" : "R0");
    const std::string caption = Serialize::text(isOur ? "World_support" : "World_attack");
    need<Label>("title").setString(caption);
    need<Button>("Battlebutton").setString(caption);
}

void TroopEmbattlePanel::initBaseInfo() {
    refreshTarget();
    need("helpbutton").setVisible(false);
    // The dialog is at the bottom of the screen, so that the way stays visible.
    constexpr float kFoot = 8;
    m_csNode->setAnchorPoint({0.5f, 0});
    m_csNode->setPlacement({.bottom = kFoot});
    if (scene()) scene()->showWay(m_args.fromCity, m_args.toCity);
}

void TroopEmbattlePanel::refreshBaseInfo() {
    const int64_t soldiers = getTotalHp(), food = WorldRules::marchFood(soldiers);
    need<Label>("bg3.totalhp").setString(Text::formatCount(soldiers));
    const WorldCity* from = worldMap().getCity(m_args.fromCity);
    const int64_t stays = (from ? from->getGuard().hp : 0) - soldiers;
    need<Label>("stays").setRichText(stays > 0 ? Text::formatCount(stays)
                                               : "<R0>" + Serialize::text("World_staysNobody"));
    need<Label>("food").setRichText((food > worldMap().getFood() ? "<R0>" : "") + std::to_string(food));
    need<Label>("store").setString("/" + Text::formatCount(worldMap().getFood()));
}

void TroopEmbattlePanel::openSelectPanel(int pos) {
    const LineUp chosen = getLineUp();
    std::vector<int> others = getAllHeroList();
    std::erase_if(others, [&chosen](int heroId) {
        return std::ranges::any_of(chosen, [heroId](const auto& entry) { return entry.second == heroId; });
    });
    if (others.empty()) return g_scene->showTipByKey("World_stationFirst");
    std::map<int, StageHeroItemView::Troops> troops;
    for (const auto& [place, troop] : getTroops()) troops[troop.heroId] = {troop.hp, troop.maxHp};
    openDialog<StageSelectHeroPanel>({.pick = std::move(others),
                                      .troops = std::move(troops),
                                      .selectHandler = [this, pos](int heroId) { setHero(pos, heroId); }});
}

// The hero with the fewest soldiers stays in the main city, because a player who loses it is defeated. The player can
// still choose him.
void TroopEmbattlePanel::onEmbattleOnceKey() {
    FormationPanel::onEmbattleOnceKey();
    if (isFromMainTown()) removeHero(static_cast<int>(getLineUp().size()));
    if (getLineUp().empty()) g_scene->showTips(getRefusal());
}

void TroopEmbattlePanel::onConfirm() {
    std::map<int, int64_t> heroes;
    for (const auto& [pos, heroId] : getLineUp()) {
        if (const auto troop = getTroop(heroId)) heroes[pos] = troop->uid;
    }
    if (PlanShopUtil::needUsePlan(JiCeType::kWuGuFengDeng, WorldRules::marchFood(getTotalHp()))) return;
    worldMap().onMarchRequest(m_args.fromCity, m_args.toCity, heroes);
}

void TroopEmbattlePanel::onAddMarchArmy(const MarchArmy& march) {
    if (!march.isMy() || march.fromCity != m_args.fromCity || march.toCity != m_args.toCity) return;
    if (scene() && scene()->getShowMode() == ShowMode::kSelect) scene()->exitSelectMode();
    close();
}

void TroopEmbattlePanel::onCityChanged(int cityId, bool) {
    const WorldCity* from = worldMap().getCity(m_args.fromCity);
    // The city in which the march starts has been conquered or attacked. The map reports a conquest itself.
    if (cityId == m_args.fromCity && (!from || !from->isOur() || from->isFighting())) {
        if (from && from->isFighting() && !isClosing()) g_scene->showTipByKey("11152");
        return close();
    }
    if (cityId != m_args.fromCity && cityId != m_args.toCity) return;
    refreshTarget();
    refreshBaseInfo();
    refreshButtons();
}

void TroopEmbattlePanel::onExit() {
    if (scene()) scene()->showWay(0, 0);
    FormationPanel::onExit();
}
