/*
 * Keeps one rule for each building type and applies it to the buildings that are entries to a
 * feature. Constructing a TerrSign registers a rule, and TerrEntryBuild looks it up by type name
 * for its count, text and refusals. The events are read only in the building's constructor, so a
 * rule must be registered before its building is created. A building without a rule still opens
 * its panel.
 */
#include "Territory/TerrSign.h"

#include <map>
#include <stdexcept>

#include "Metadatas/ArgConfig.h"
#include "Scene.h"
#include "Serialize.h"
#include "Territory/TerrBuild.h"
#include "Util/FindIn.h"

// The map is created on first use, so signs that are constructed during static initialisation in
// other files find it ready.
static std::map<std::string, TerrSign::Rule>& signs() {
    static std::map<std::string, TerrSign::Rule> all;
    return all;
}

TerrSign::TerrSign(const std::string& typeName, Rule rule) {
    // emplace() keeps an existing rule, so a duplicate name throws instead of replacing the first
    // one.
    if (!signs().emplace(typeName, std::move(rule)).second)
        throw std::logic_error("a second sign for the building " + typeName);
}

const TerrSign::Rule* TerrSign::find(const std::string& typeName) { return findIn(signs(), typeName); }

// ---------------------------------------------------------------- the buildings

TerrEntryBuild::TerrEntryBuild(const TerrBuildTypeConfig& config, const TerrBuildManager& manager)
    : TerrBuild(config, manager) {
    const auto* sign = TerrSign::find(getTypeName());
    if (!sign) return;
    for (const EventKey event : sign->events)
        listen(event, [this] { notifyObservers(&TerrUpgradeObserver::onInfoChanged, *this); });
}

// Some features keep their level with their other constants.
int TerrEntryBuild::getOpenLevel() const {
    static const std::map<std::string, std::string> kConstants{{"YiJi", "remains_openlevel"},
                                                               {"ZhanYiTa", "drum_open_level"}};
    // For the types listed above, the constant replaces the table's open_level.
    const auto constant = kConstants.find(getTypeName());
    return constant == kConstants.end() ? m_descConfig.open_level
                                        : static_cast<int>(ArgConfig::getNumber(constant->second));
}

int TerrEntryBuild::getHelpListCount() const {
    const auto* sign = TerrSign::find(getTypeName());
    // The rule's count is optional, and it isn't called while the building is locked.
    return sign && sign->count && !isLocked() ? sign->count() : 0;
}

std::string TerrEntryBuild::getHelpListText() const {
    const auto* sign = TerrSign::find(getTypeName());
    return sign ? Serialize::text(sign->text) : "";
}

Dialog* TerrEntryBuild::request(TerrBuildRequestMode) {
    const auto* sign = TerrSign::find(getTypeName());
    const std::string closed = sign ? sign->closed : TerrSign::Rule().closed;
    // The lock is checked first, so the rule's own refusal runs only for an open building. An
    // empty text means that nothing stands in the way; otherwise the text is shown and the caller
    // gets null.
    const std::string refusal = isLocked()              ? Serialize::format(closed, getOpenLevel())
                                : sign && sign->refusal ? sign->refusal()
                                                        : "";
    if (refusal.empty()) return g_scene->openDialog(m_descConfig.panel);
    g_scene->showTips(refusal);
    return nullptr;
}
