/*
 * Fills the rental dialog of a build queue with two offers, each with its price and a button that
 * requests that number of days, and then waits for the purchase event that closes it.
 */
#include "Buildings/TerrBuildQueueUnlockPanel.h"

#include "Serialize.h"
#include "platform/Label.h"

REGISTER_DIALOG(TerrBuildQueueUnlockPanel, "Territory.TerrBuildQueueUnlockPanel");

void TerrBuildQueueUnlockPanel::initNode() {
    const TerrBuildQueue* queue = TerrBuildManager::instance().getBuildQueueBy(m_index);
    need<Label>("tips").setString(Serialize::format("Territory_queue_open", m_index));
    constexpr std::pair<const char*, int> kWays[] = {{"FangShi1", 1}, {"FangShi2", 7}};
    for (const auto& [name, days] : kWays) {
        Node& way = need(name);
        // If the queue isn't found, both prices read 0.
        way.need<Label>("price").setString(
            Serialize::format("Territory_queue_price", queue ? queue->getBuyCost(days) : 0, days));
        way.need("button").onTap([days] { TerrBuildManager::instance().onBuildQueueBuyRequest(days); });
    }
    observe(TerrBuildManager::instance());
}
