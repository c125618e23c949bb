/*
 * Offers packages of master uses for diamonds, either for fusions or for inscriptions depending on
 * isEquipMake. initNode() fills one card per offer, a tap leads through buy() to the diamond
 * payment, and its handler sends the matching request to the building. The dialog closes when the
 * forge reports a changed number of uses.
 */
#include "Smithy/TerrBlackSmithWorkerPanel.h"

#include "Item/ItemNodes.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "Store/StoreItemView.h"
#include "platform/Widgets.h"

REGISTER_DIALOG(TerrBlackSmithWorkerPanel, "Territory.TerrBlackSmithWorkerPanel");

void TerrBlackSmithWorkerPanel::initNode() {
    need<Label>("title").setString(Serialize::text(m_args.isEquipMake ? "Smith_engraver" : "Smith_melter"));
    constexpr int kHour = 3600;
    need<Label>("tips").setString(Serialize::format(m_args.isEquipMake ? "Smith_engraver_saves" : "Smith_melter_saves",
                                                    InscriptionCreatorConfig::find(1)->derate / kHour));
    // Both masters are offered for the same numbers of uses, so the numbers are read from only one table.
    for (const InscriptionCreatorConfig& offer : InscriptionCreatorConfig::rows()) {
        // The melter's row is looked up by the same id and is used without a check, so
        // WorkerFrequencyPriceConfig needs a row for each offer id when this dialog sells fusion
        // uses.
        const auto melter = WorkerFrequencyPriceConfig::find(offer.id);
        const auto& price = m_args.isEquipMake ? offer.price : melter->price;
        Node& card = need("item" + std::to_string(offer.id));
        showDiscount(card, m_args.isEquipMake ? offer.discount : melter->discount);
        card.need<Label>("name").setString(Serialize::format("Smith_times", offer.frequency));
        auto& button = card.need<Button>("button");
        showPrice(button, price);
        // The offer is captured by reference, so the table's rows must outlive the button.
        button.onTap([this, &offer, cost = price.second] { buy(offer, cost); });
    }
    observe(TerrBuildingTieJiangPu::get().forge());
}

void TerrBlackSmithWorkerPanel::buy(const InscriptionCreatorConfig& offer, int price) {
    GamePlayer::instance().costDiamond({
        .cost = price,
        .okHandler =
            [id = offer.id, isEquipMake = m_args.isEquipMake] {
                // The handler captures the id and the flag by value and fetches the building anew,
                // so it doesn't depend on this dialog still existing.
                auto& build = TerrBuildingTieJiangPu::get();
                if (isEquipMake)
                    build.onBuyHireTimesRequestForEquip(id);
                else
                    build.onBuyHireTimesRequest(id);
            },
        .title = Serialize::text("Smith_buy"),
        .desc = Serialize::format("Smith_buyTimes", offer.frequency),
    });
}
