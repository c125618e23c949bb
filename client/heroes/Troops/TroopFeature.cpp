/*
 * Draws a troop feature from its row in StarUpConfig. A layout creates the icon, init() loads its
 * content and tooltip, and show() selects the feature and its mark. showAll() does this for all
 * slots of a troop.
 */
#include "Troops/TroopFeature.h"

#include <algorithm>

#include "Figures/SkillCell.h"
#include "Hero/HeroDisplay.h"
#include "Scene.h"
#include "Serialize.h"
#include "Troops/Soilder.h"
#include "platform/Label.h"
#include "platform/Layout.h"
#include "platform/LayoutElement.h"
#include "shared/heroes/HeroTables.h"

static const Layout::NewElement troopFeatureElement("TroopFeature",
                                                    [](LayoutElement&) { return create<TroopFeature>(); });

void TroopFeature::init() {
    Layout::loadInto(*this, "GameScene/NodeUI/HeroArmsFeature");
    // The row is looked up when the tooltip is needed, so it follows the last show(). Without a
    // row there is no tooltip.
    Scene::handleHelpTips(*this, [this]() -> std::optional<HelpTip> {
        const auto row = StarUpConfig::find(m_id);
        if (!row) return {};
        return HelpTip{.text = row->name + ":\n" + row->desc};
    });
}

void TroopFeature::show(int featureId, Mark mark) {
    constexpr int kFirstQuality = 2, kBestQuality = 6;
    m_id = featureId;
    const auto row = StarUpConfig::find(featureId);
    setVisible(row != nullptr);
    if (!row) return;
    // The quality grows with the level up to a limit: level 1 gives 3, level 4 gives 6, and level
    // 5 stays at 6.
    need<SkillCell>("icon").show(row->name, std::min(kFirstQuality + row->level, kBestQuality),
                                 getSkillIcon(row->icon));
    auto& level = need<Label>("level");
    level.setString(Serialize::format("Troops_level", row->level));
    level.setColorId(mark == Mark::Raised ? "A7" : mark == Mark::Next ? "Gray" : "A0");
    need("next").setVisible(mark == Mark::Next);
    need("raised").setVisible(mark == Mark::Raised);
}

void TroopFeature::showAll(const Node& parent, const Soilder& troop) {
    // Only `now` is a reference; `next` is a vector of its own.
    const std::vector<int>&now = troop.getAttrFeatures(), next = troop.getNextPhaseAttrFeatures();
    for (size_t i = 0; i < now.size(); ++i) {
        auto& feature = parent.need<TroopFeature>("feature" + std::to_string(i + 1));
        // An id of 0 means that the slot is still empty. If the next phase has no entry for it, 0
        // is passed on and the icon is hidden.
        if (now[i] > 0)
            feature.show(now[i]);
        else
            feature.show(i < next.size() ? next[i] : 0, Mark::Next);
    }
}
