/*
 * Shows a march that has already been put together and sends it once the player confirms. The
 * order arrives as JSON; refreshRoute works out its way anew and stores the food cost that the
 * confirm button later checks. Changes in the war go through followRoute, which closes the panel
 * when no way is left. Confirming only sends the request: the panel stays open until onCreateMarch
 * reports the march, then leads the player back to the city it starts from.
 */
#include <algorithm>
#include <cmath>
#include <nlohmann/json.hpp>
#include <numeric>
#include <optional>

#include "Map/LegionMapManager.h"
#include "Map/WarMapScene.h"
#include "Serialize.h"
#include "Stage/EmbattleHeroPanel.h"
#include "Stage/StageHeroItemView.h"
#include "Util/TimeText.h"
#include "platform/Widgets.h"

// The last step of a march: who goes where with how much, and what the way costs.
class LegionEmbattlePanel : public EmbattleHeroPanel, public WarMapObserver {
public:
    struct Args {
        MarchOrder order;
    };
    explicit LegionEmbattlePanel(Args args) : EmbattleHeroPanel(Setup{.isFixed = true}), m_order(args.order) {}
    void initListener() override;
    void onCreateMarch(int64_t marchId) override;
    void onCityInfoChanged(const CityChange& change) override {
        if (change.isOwnerNew) followRoute();
    }
    void onLegionMapStartJueZhan() override { followRoute(); }

protected:
    LineUp getHeroSource() const override;
    void initBaseInfo() override;
    // On an ore march the amounts are ore, not soldiers. The sum then stands for the load, which
    // is what refreshRoute needs for the food cost.
    int64_t getTotalHp() const override {
        return std::accumulate(m_order.resList.begin(), m_order.resList.end(), int64_t{0});
    }
    std::shared_ptr<StageHeroItemView> getHeroView(int heroId) const override;
    void onConfirmBtnClick() override;

private:
    static LegionMapManager& war() { return LegionMapManager::instance(); }
    void followRoute();
    bool refreshRoute();

    MarchOrder m_order;
    // Kept with its fraction, though shown rounded up; 0 when there is no way.
    double m_cost = 0;  // in food
};
REGISTER_DIALOG(LegionEmbattlePanel, "Map.LegionEmbattlePanel");

void from_json(const nlohmann::json& json, LegionEmbattlePanel::Args& args) {
    MarchOrder& order = args.order;
    order.biandui = json.value("biandui", order.biandui);
    order.fromCity = json.value("fromCity", order.fromCity);
    order.toCity = json.value("toCity", order.toCity);
    order.transType = static_cast<LegionTransType>(json.value("transType", static_cast<int>(order.transType)));
    const auto amounts = json.value("resList", std::vector<int64_t>());
    // Amounts beyond the places of resList are dropped, and a shorter list leaves the remaining
    // places as they were.
    std::copy_n(amounts.begin(), std::min(amounts.size(), order.resList.size()), order.resList.begin());
}

void LegionEmbattlePanel::initListener() {
    observe(war());
    // The check waits until the panel has opened, because followRoute may close it straight away.
    if (war().getCity(m_order.toCity)) addOpenCallBack([this] { followRoute(); });
}

// Heroes are keyed by their position in the formation. Without the formation the line-up is empty.
LineUp LegionEmbattlePanel::getHeroSource() const {
    LineUp heroes;
    if (const LegionBianDui* team = war().getBianDui(m_order.biandui)) {
        for (const LegionCard& card : team->getCardList()) heroes[card.getPos()] = card.getHeroId();
    }
    return heroes;
}

// Expects a hero from getHeroSource: the formation must exist and hold him, as neither lookup is
// checked.
std::shared_ptr<StageHeroItemView> LegionEmbattlePanel::getHeroView(int heroId) const {
    const auto& cards = war().getBianDui(m_order.biandui)->getCardList();
    const LegionCard& card = *std::ranges::find(cards, heroId, &LegionCard::getHeroId);
    // The limit shown beside the amount: a card's full strength for soldiers, or the ore that this
    // strength can carry.
    const int64_t most =
        m_order.transType == LegionTransType::kMineral ? war().getTransMaxMineral(card.getMaxHp()) : card.getMaxHp();
    return create<StageHeroItemView>(
        heroId, StageHeroItemView::Troops{m_order.resList.at(static_cast<size_t>(card.getPos() - 1)), most});
}

void LegionEmbattlePanel::initBaseInfo() {
    const bool isOre = m_order.transType == LegionTransType::kMineral;
    const auto write = [this](const char* label, const std::string& text) { need<Label>(label).setString(text); };
    write("title", Serialize::text("LegionTroops_march"));
    write("bg3.tagettext", Serialize::text("LegionTroops_target"));
    write("bg3.lordtext", Serialize::text("LegionTroops_legion"));
    write("bg3.troopstext", Serialize::text(isOre ? "LegionTroops_carryOre" : "LegionTroops_carrySoldiers"));
    write("bg3.consume", Serialize::text("LegionTroops_food"));
    write("bg3.taget", war().getCityName(m_order.toCity));
    write("bg3.name", war().getMyLegion() ? war().getMyLegion()->getName() : "");
    need<Button>("Battlebutton").setString(Serialize::text("LegionTroops_march"));
    need("helpbutton").setVisible(false);
    // Only fills in cost and time; the result is left aside because closing is up to followRoute.
    refreshRoute();
}

// False when no way leads there any more.
bool LegionEmbattlePanel::refreshRoute() {
    // A target that is no longer on the map counts as no way, and getPath isn't asked.
    const auto path = war().getCity(m_order.toCity)
                          ? MapPath::getPath(war(), m_order.fromCity, m_order.toCity, m_order.transType)
                          : std::nullopt;
    m_cost = path ? path->getCostFood(getTotalHp()) : 0;
    // A cost of 12.1 is shown as 13. llround only makes it an integer, as to_string would write a
    // double with six decimals.
    need<Label>("bg3.cost").setString(std::to_string(std::llround(std::ceil(m_cost))));
    need<Label>("march.time").setString(formatTime("H:M:S", path ? path->getCostTime() : 0));
    return path.has_value();
}

// A city on the way may have fallen; the player then goes on choosing.
void LegionEmbattlePanel::followRoute() {
    if (refreshRoute()) return;
    g_scene->showTips(Serialize::text("LegionScene_noWay"));
    close();
}

void LegionEmbattlePanel::onConfirmBtnClick() {
    const LegionCity* target = war().getCity(m_order.toCity);
    if (!target) return;
    // Ore goes to our own cities alone, and the target may have changed hands since the order was
    // made. Soldiers may march on any owner's city.
    if (m_order.transType == LegionTransType::kMineral && !target->isOur())
        return void(g_scene->showTips(Serialize::text("LegionTroops_lostTarget")));
    // Compares with the exact cost, which agrees with the rounded figure: for 12.1, 12 food is too
    // little and 13 is enough.
    if (static_cast<double>(war().getRes(LegionMapResType::kFood)) < m_cost)
        return void(g_scene->showTips(Serialize::text("LegionTroops_noFood")));
    war().onCreateMarchRequest(m_order);
}

void LegionEmbattlePanel::onCreateMarch(int64_t) {
    close();
    WarMapScene* scene = WarMapScene::running();
    // The march can be reported while no war scene runs; closing the panel is then all there is to
    // do.
    if (!scene) return;
    scene->exitSelectMode();
    scene->focuseCity(m_order.fromCity);  // the troop leaves
}
