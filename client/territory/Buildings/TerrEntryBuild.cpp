/*
 * Connects a building that can't be upgraded with the feature it opens. The sign found under the
 * building's type name supplies the events, the count, the text and the reason for a refusal, and
 * each method also works without a sign. An event only tells the observers that something has
 * changed; they then ask for the count and text again. Requests lead either to the feature's panel
 * or to a tip.
 */
#include "Buildings/TerrEntryBuild.h"

#include <map>

#include "Buildings/TerrSign.h"
#include "Metadatas/ArgConfig.h"
#include "Scene.h"
#include "Serialize.h"

TerrEntryBuild::TerrEntryBuild(const TerrBuildTypeConfig& config, const TerrBuildManager& manager)
    : TerrBuild(config, manager) {
    const auto* sign = TerrSign::find(getTypeName());
    if (!sign) return;
    for (const EventKey event : sign->events)
        listen(event, [this] { notifyObservers(&TerrUpgradeObserver::onInfoChanged, *this); });
}

// Returns the lord's level from which the feature is open. Some features have it in ArgConfig instead of the table of
// buildings.
int TerrEntryBuild::getOpenLevel() const {
    static const std::map<std::string, std::string> kConstants{{"YiJi", "remains_openlevel"},
                                                               {"ZhanYiTa", "drum_open_level"}};
    const auto constant = kConstants.find(getTypeName());
    return constant == kConstants.end() ? m_descConfig.open_level
                                        : static_cast<int>(ArgConfig::getNumber(constant->second));
}

int TerrEntryBuild::getHelpListCount() const {
    const auto* sign = TerrSign::find(getTypeName());
    // The sign's count is called only if the building is open, so a locked feature isn't asked for
    // its state.
    return sign && sign->count && !isLocked() ? sign->count() : 0;
}

std::string TerrEntryBuild::getHelpListText() const {
    const auto* sign = TerrSign::find(getTypeName());
    return sign ? Serialize::text(sign->text) : "";
}

Dialog* TerrEntryBuild::request(TerrBuildRequestMode) {
    const auto* sign = TerrSign::find(getTypeName());
    const std::string closed = sign ? sign->closed : TerrSign::Rule().closed;
    // The lock is checked first, so the feature's own refusal is asked for only when the level
    // suffices. An empty text means that nothing prevents the opening.
    const std::string refusal = isLocked()              ? Serialize::format(closed, getOpenLevel())
                                : sign && sign->refusal ? sign->refusal()
                                                        : "";
    if (refusal.empty()) return g_scene->openDialog(m_descConfig.panel);
    g_scene->showTips(refusal);
    // Callers get null after a refusal and must expect it.
    return nullptr;
}
