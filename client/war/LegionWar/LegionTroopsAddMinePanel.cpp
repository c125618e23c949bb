/*
 * Turns the refill dialog into one for loading ore. The inherited class keeps the planned amount
 * for each position, and the overrides supply the capacity, store and price for it. Confirming
 * doesn't send a request here: the plan becomes a march order, which the map scene receives in its
 * select mode.
 */
#include <nlohmann/json.hpp>

#include "LegionWar/LegionTroopsAddHpPanel.h"
#include "Serialize.h"
#include "WarMap/WarMapScene.h"
#include "platform/Widgets.h"

// The dialog for loading ore in a mine (矿场). Only formations without soldiers can load ore. They transport it to a
// warehouse.
class LegionTroopsAddMinePanel : public LegionTroopsAddHpPanel {
public:
    using LegionTroopsAddHpPanel::LegionTroopsAddHpPanel;

protected:
    void initNode() override {
        need<Label>("title").setString(Serialize::text("LegionTroops_oreTitle"));
        for (const auto& [label, text] :
             {std::pair("storetext", "LegionTroops_oreStore"), std::pair("amounttext", "LegionTroops_oreAmount"),
              std::pair("totaltext", "LegionTroops_oreTotal"), std::pair("cardpricetext", "LegionTroops_orePrice")})
            need<Label>(label).setString(Serialize::text(text));
        LegionTroopsAddHpPanel::initNode();
    }
    // Each hero starts from an empty load, so his whole capacity is free. It follows from his
    // maximum HP, not from his current soldiers.
    Load getLoad(const LegionCard& card) const override { return {0, legionWar().getTransMaxMineral(card.getMaxHp())}; }
    int64_t getStore() const override { return getCity() ? getCity()->getMineral() : 0; }
    // Ore leaves the store one for one: loading 300 uses up 300.
    int64_t getTaken(int64_t amount) const override { return amount; }
    int64_t getPrice(int64_t amount, int) const override { return legionWar().getTransMineralCostCoin(amount); }
    void refreshTexts() override {
        for (const char* part : {"left", "cardtimes", "times"}) need(part).setVisible(false);
        need<Label>("total").setString(std::to_string(getPlanned()));
        need<Button>("fill").setString(Serialize::text("LegionTroops_loadAll"));
        need<Button>("right").setString(Serialize::text("LegionTroops_go"));
    }
    void onRightButton() override {
        if (getPlanned() <= 0) return g_scene->showTipByKey("LegionTroops_noOre");
        // The order is built before the dialogs close, because it reads members of this dialog.
        // After closing, only the local order is used.
        const MarchOrder order{
            .biandui = m_biandui, .transType = LegionTransType::kMineral, .resList = getPlan(), .fromCity = m_cityId};
        g_scene->closeAllDialog();
        if (WarMapScene* scene = WarMapScene::running()) scene->enterSelectMode(order);
    }
};
REGISTER_DIALOG(LegionTroopsAddMinePanel, "Map.LegionTroopsAddMinePanel");
