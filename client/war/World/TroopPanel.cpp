/*
 * Shows who is stationed at each position of a city and turns the player's taps into requests to
 * the world map. refresh() reads the city again: the cards show the troops of everyone, while
 * m_troopList holds the player's own, on which refilling and marching depend. The requests don't
 * change these lists themselves, so a new state appears only with a later refresh().
 */
#include <algorithm>
#include <set>

#include "Hero/HeroManager.h"
#include "LineUp/StageSelectHeroPanel.h"
#include "Serialize.h"
#include "Util/FindIn.h"
#include "Util/NodeUtil.h"
#include "Util/Text.h"
#include "World/WorldCityDialog.h"
#include "World/WorldScene.h"
#include "platform/Widgets.h"

namespace {

// The troops in one of the player's cities. He can add heroes, refill their soldiers and send them on a march. Heroes
// of allies who help in the city are also shown, and he can remove them, too.
class TroopPanel : public WorldCityDialog {
public:
    explicit TroopPanel(Args args) : WorldCityDialog(args) { fileName = "GameScene/NodeUI/WorldTroops"; }

protected:
    void initNode() override;
    void refresh() override;

private:
    void refreshOrders();
    void station(int pos);
    WorldMapManager::HeroHp getRefill() const;  // the heroes who get soldiers, and the number that each has afterwards
    std::string whyNoRefill() const;

    WorldTroops m_troopList;                    // only the player's own troops
    // The pointers don't own the cards, which are children of their places. Null means that the
    // position hasn't needed a card yet.
    std::map<int, StageHeroItemView*> m_cards;  // by position
};
REGISTER_DIALOG(TroopPanel, "World.TroopPanel");

}  // namespace

void TroopPanel::initNode() {
    // Positions start at 1, as in the names of the nodes. The tap belongs to the child "need",
    // which refresh() hides while the place is taken.
    for (int pos = 1; pos <= WorldRules::kTroops; ++pos)
        need("Cardbg" + std::to_string(pos) + ".need").onTap([this, pos] { station(pos); });
    need("transportationbutton").onTap([this] {
        g_scene->openDialog("World.TroopHpTransPanel", {{"city", m_args.city}});
    });
    need("buytroopsbutton").onTap([this] { PlanShopUtil::usePlan(JiCeType::kZhaoBinMaima, 1, m_args.city); });
    need<CheckBox>("auto").setHandler([this](bool isOn) { worldMap().onAutoFillRequest(m_args.city, isOn); });
    refreshOrders();
    WorldCityDialog::initNode();
}

void TroopPanel::refresh() {
    m_troopList = city()->getRoleTroop(GamePlayer::instance().getPlayerID());
    const WorldTroops all = city()->getTroops();
    need<Label>("title").setString(city()->getName());
    need<Label>("reserve").setString(Text::formatCount(static_cast<int64_t>(city()->getReserveHp())));
    need<Label>("product").setString(Serialize::format("World_perHour", city()->getReserveHpProduct()));
    need<CheckBox>("auto").setSelected(city()->isAutoFill());
    refreshOrders();
    for (int pos = 1; pos <= WorldRules::kTroops; ++pos) {
        Node& place = need("Cardbg" + std::to_string(pos));
        const WorldTroop* troop = findIn(all, pos);
        const bool isTaken = troop && HeroManager::instance().getHero(troop->heroId);
        const bool isOwn = m_troopList.contains(pos);
        place.need("need").setVisible(!isTaken);
        place.need("help").setVisible(isTaken && !isOwn);
        // A reference into the map, so that a card created below is remembered for the next
        // refresh. A card whose place becomes free is only hidden and is used again later.
        StageHeroItemView*& card = m_cards[pos];
        if (card) card->setVisible(isTaken);
        if (!isTaken) continue;
        if (!card) {
            card = &place.add(create<StageHeroItemView>());
            card->setPlacement({});
        }
        const StageHeroItemView::Troops soldiers{troop->hp, troop->maxHp};
        // For the player's own hero the id is enough. For an ally's hero, the level, stars and
        // power come from the troop.
        if (isOwn)
            card->setModel(troop->heroId, soldiers);
        else
            card->setModel({troop->heroId, troop->level, troop->star / HeroUtil::kPhases, troop->power}, soldiers);
        // Names the hero by city and position, so the same request serves for own heroes and those
        // of allies.
        card->setCancelHandler([this, pos](int) { worldMap().onDismissRequest(m_args.city, pos); });
    }
}

void TroopPanel::refreshOrders() {
    // The first function returns the reason for a refusal, or an empty string if the order is
    // possible.
    onTapIf(
        need<Button>("creepsbutton"), [this] { return whyNoRefill(); },
        [this] { worldMap().onAddHeroHpRequest(m_args.city, getRefill()); });
    onTapIf(
        need<Button>("battlebutton"),
        [this] { return m_troopList.empty() ? Serialize::text("World_noTroops") : std::string(); },
        [this] {
            if (auto* scene = dynamic_cast<WorldScene*>(g_scene)) scene->enterSelectMode(m_args.city);
        });
}

// Lets the player choose a hero who isn't in any city or on a march.
void TroopPanel::station(int pos) {
    if (!city()) return;
    if (city()->getReserveHp() < 1) return g_scene->showTipByKey("World_noReserve");
    // Collects the player's heroes from three places: the troops in all cities, the armies queued
    // for an attack and the marches under way. Leaving one out would offer a hero who is already
    // in use.
    std::set<int> busy;
    const auto add = [&busy](const WorldTroops& troops) {
        for (const auto& [place, troop] : troops) busy.insert(troop.heroId);
    };
    const int64_t own = GamePlayer::instance().getPlayerID();
    for (const auto& [id, other] : worldMap().getAllCity()) {
        add(other.getRoleTroop(own));
        for (const MarchArmy& army : other.getAttackQueue()) {
            if (army.isMy()) add(army.troops);
        }
    }
    for (const MarchArmy& march : worldMap().getMarchArmyList(own)) add(march.troops);
    openDialog<StageSelectHeroPanel>({
        .haveSelected = std::move(busy),
        .selectHandler =
            [this, pos](int heroId) {
                // The list works with hero ids, but the request needs the uid, so the hero is
                // looked up when he is chosen.
                const Hero* hero = HeroManager::instance().getHero(heroId);
                if (hero) worldMap().onStationHeroRequest(m_args.city, pos, hero->getUid());
            },
    });
}

// Serves the heroes in the order of the list until the reserve is used up. With a reserve of 500,
// a hero with 800 of 1000 gets 200, and the next with 400 of 1000 gets the remaining 300. The
// result for them is 1000 and 700, the new totals and not the added soldiers. Entries with the
// same index in heros and hp belong together.
WorldMapManager::HeroHp TroopPanel::getRefill() const {
    WorldMapManager::HeroHp full;
    auto reserve = city() ? static_cast<int64_t>(city()->getReserveHp()) : 0;
    for (const auto& [pos, troop] : m_troopList) {
        const int64_t more = std::min(troop.maxHp - troop.hp, reserve);
        // Skips full heroes, and everyone once the reserve is empty.
        if (more <= 0) continue;
        reserve -= more;
        full.heros.push_back(troop.uid);
        full.hp.push_back(troop.hp + more);
    }
    return full;
}

std::string TroopPanel::whyNoRefill() const {
    // Must come first, because all_of is true for an empty list and the reason would then be that
    // all are full.
    if (m_troopList.empty()) return Serialize::text("World_noTroops");
    if (!getRefill().heros.empty()) return "";
    const bool isFull =
        std::ranges::all_of(m_troopList, [](const auto& at) { return at.second.hp >= at.second.maxHp; });
    return Serialize::text(isFull ? "World_allFull" : "World_noReserve");
}
