#include "Rune/RuneManager.h"

#include <algorithm>

#include "Depot/DepotManager.h"
#include "Depot/ItemModel.h"
#include "Metadatas/Table.h"
#include "Rune/RuneTables.h"
#include "Scene.h"
#include "Serialize.h"
#include "UI/CostConfirmPanel.h"

REGISTER_TABLE(RuneSkillConfig);

std::vector<std::shared_ptr<RuneItemModel>> RuneManager::getAllHaveBagRunesWithSort(bool sort) const {
    std::vector<std::shared_ptr<RuneItemModel>> runes;
    for (const auto& item : DepotManager::instance().getItemListByType(ItemCommonType::kRune)) {
        if (!item->isEquipped()) runes.push_back(std::static_pointer_cast<RuneItemModel>(item));
    }
    if (sort) {
        std::ranges::stable_sort(runes, std::greater(), [](const auto& rune) { return rune->getQuality(); });
    }
    return runes;
}

void RuneManager::runeSell(const RuneItemModel& rune, std::function<void()> closeFun) {
    const ItemReturnConfig* row = ItemReturnConfig::find(rune.getId());
    if (!row || row->returns.empty()) return;
    const auto& [item, count] = row->returns.front();
    g_scene->openDialog<CostConfirmPanel>(
        {.simple = Serialize::format("rune_sell", count, ItemUtil::getName(item)),
         .okHandler = [uid = rune.getUid(), closeFun = std::move(closeFun)] {
             DepotManager::instance().onSellItemNewRequest({{uid, 1}}, ItemOperation::kSell);
             if (closeFun) closeFun();
         }});
}
