/*
 * Adapts the general march dialog to the legion war, where a march costs food and can carry ore.
 * showCost() stores the price in m_cost, and getRefusal() later compares it with the legion's
 * food.
 */
#include "LegionWar/LegionMapManager.h"
#include "Serialize.h"
#include "WarMap/WarEmbattlePanel.h"
#include "platform/Widgets.h"

// The last dialog before a march in the legion war, with soldiers or with ore. In addition to WarEmbattlePanel, it
// shows the price in food.
class LegionEmbattlePanel : public WarEmbattlePanel {
public:
    using Args = MarchOrder;
    explicit LegionEmbattlePanel(const Args& args) : WarEmbattlePanel(GameMapType::kLegionMap, args) {}

protected:
    void initBaseInfo() override;
    // For ore, the limit is converted from the card's full health by getTransMaxMineral(); for
    // soldiers, that health is itself the limit.
    int64_t getMaxLoad(const LegionCard& card) const override {
        return isOre() ? legionWar().getTransMaxMineral(card.getMaxHp()) : card.getMaxHp();
    }
    void showCost(const MapPath* path) override;
    std::string getRefusal() const override;
    void onLegionResChanged(LegionMapResType) override { refreshButtons(); }

private:
    bool isOre() const { return m_order.transType == LegionTransType::kMineral; }

    int64_t m_cost = 0;  // in food
};
REGISTER_DIALOG(LegionEmbattlePanel, "Map.LegionEmbattlePanel");

void LegionEmbattlePanel::initBaseInfo() {
    WarEmbattlePanel::initBaseInfo();
    if (isOre()) need<Label>("bg3.troopstext").setString(Serialize::text("LegionTroops_carryOre"));
    need<Label>("bg3.consume").setString(Serialize::text("LegionTroops_food"));
}

void LegionEmbattlePanel::showCost(const MapPath* path) {
    // Without a path the price is 0, so food is no obstacle and the base class decides about the
    // refusal.
    m_cost = path ? path->getCostFood(getTotalHp()) : 0;
    need<Label>("bg3.cost").setString(std::to_string(m_cost));
}

std::string LegionEmbattlePanel::getRefusal() const {
    const LegionCity* target = legionWar().getCity(m_order.toCity);
    // A lost target is reported before missing food, and both before the reasons of the base
    // class. Soldiers may march to a city that isn't ours, ore may not. With a price of 120, a
    // store of 120 is enough and 119 isn't.
    if (isOre() && target && !target->isOur()) return Serialize::text("LegionTroops_lostTarget");
    const bool isEnough = legionWar().getRes(LegionMapResType::kFood) >= m_cost;
    return isEnough ? WarEmbattlePanel::getRefusal() : Serialize::text("LegionTroops_noFood");
}
