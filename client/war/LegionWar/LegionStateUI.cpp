/*
 * Fills the slots "item1", "item2" and so on from the controller's list. This happens on entering,
 * on each change of the list and once per second, so the rings also move when no message arrives.
 */
#include "LegionWar/LegionStateUI.h"

#include "Item/ItemNodes.h"
#include "LegionWar/LegionMapManager.h"
#include "WarMap/WarMapScene.h"
#include "platform/DrawnNodes.h"
#include "platform/Label.h"
#include "platform/Sprite.h"

void LegionStateUI::onEnter() {
    observe(LegionMapManager::instance().getStateEntryController());
    setTimer(1, [this] { refresh(); }, "refresh", Timer::kForever);
    refresh();
}

void LegionStateUI::refresh() {
    int place = 0;
    for (const auto& entry : LegionMapManager::instance().getStateEntryController().getEntryList()) {
        Node& slot = m_slots.need("item" + std::to_string(++place));
        const int64_t left = entry ? entry->getLeftHoldTime() : 0;
        slot.setVisible(left > 0);
        if (left <= 0) continue;
        // At least 1, because the total is 0 without a config row. With 900 of 3600 seconds left,
        // the ring shows 100 - 25 = 75 percent.
        const auto max = static_cast<float>(std::max<int64_t>(1, entry->getMaxHoldTime()));
        slot.need<ProgressRing>("progress").setPercent(100 - static_cast<float>(left) / max * 100);
        showItemIcon(slot.need<Sprite>("item"), entry->type);
        slot.need<Label>("title").setString(entry->cityId > 0 ? entry->getCityName() : "");
        slot.onTap([city = entry->cityId] {
            WarMapScene* scene = WarMapScene::running();
            if (scene && city > 0) scene->focuseCity(city);
        });
    }
}
