/*
 * Shows the prizes that a merchant gives for diamonds spent with him. Each refresh joins the rows
 * of the prize table with the spent amount and the taken prizes from the event's content, and
 * showRows passes the results to the item views. A view works out its look from these values and
 * sends the pick request on a tap. It doesn't mark the prize as taken itself; that needs a refresh
 * with changed content.
 */
#include "Expedition/ExpeditionEventDialog.h"
#include "Item/ItemNode.h"
#include "Item/ItemNodes.h"
#include "NodeView.h"
#include "Serialize.h"
#include "UI/ShowRows.h"
#include "platform/Widgets.h"

// One of the merchant's prizes (商人的珍藏), for players who have spent enough with him.
class ExpeditionSuperAwardsItem : public NodeView {
public:
    explicit ExpeditionSuperAwardsItem(const ExpeditionEventId& event) : m_event(event) {
        fileName = "MenuScene/NodeUI/RuinsSuperAwardsItem";
    }
    struct Prize {
        const RemainsSuperPrizeConfig* row;
        int64_t spent;
        bool isTaken;
    };
    void setModel(const Prize& prize);

private:
    const ExpeditionEventId m_event;
};

void ExpeditionSuperAwardsItem::setModel(const Prize& prize) {
    const auto& [row, spent, isTaken] = prize;
    // Reaching the cost exactly is enough: at a cost of 500, 500 spent earns the prize and 499
    // doesn't.
    const bool isEarned = spent >= row->yuanbao_cost;
    // The view has room for one item, so just the first pair of the reward is shown.
    if (!row->reward.empty()) {
        const auto& [item, count] = row->reward.front();
        need<ItemNode>("item").initItem(item, count);
        showItemName(need<Label>("name"), item);
    }
    need<Label>("num").setString(std::to_string(spent) + "/" + std::to_string(row->yuanbao_cost));
    need<Label>("num").setColorId(isEarned ? "A7" : "A0");
    need("yilingqu").setVisible(isTaken);
    auto& button = need<Button>("button");
    button.setVisible(!isTaken);
    button.setKind(isEarned ? Button::Kind::Primary : Button::Kind::Secondary);
    button.setEnabledLook(isEarned);
    // The handler outlives the prize argument, so it holds copies of the id and of isEarned. It
    // checks isEarned itself and doesn't rely on the look set above.
    button.onTap([this, id = row->id, isEarned] {
        if (isEarned) ExpeditionManager::instance().onPickStorePrizeRequest(m_event, id);
    });
}

class ExpeditionSuperAwardsPanel : public ExpeditionEventDialog {
public:
    explicit ExpeditionSuperAwardsPanel(const Args& event) : ExpeditionEventDialog(event) {
        fileName = "MenuScene/NodeUI/RuinsSuperAwards";
    }

protected:
    std::string getTitle() const override { return Serialize::text("Expedition_prizes"); }
    void refresh() override;
};
REGISTER_DIALOG(ExpeditionSuperAwardsPanel, "Expedition.ExpeditionSuperAwardsPanel");

void ExpeditionSuperAwardsPanel::refresh() {
    const auto* merchant = getContent<ExpeditionMerchant>();
    if (!merchant) return;
    std::vector<ExpeditionSuperAwardsItem::Prize> prizes;
    for (const RemainsSuperPrizeConfig& row : RemainsSuperPrizeConfig::rows())
        prizes.push_back({&row, merchant->spent, merchant->takenPrizes.contains(row.id)});
    showRows<ExpeditionSuperAwardsItem>(need("ScrollView"), std::move(prizes), m_event);
}
