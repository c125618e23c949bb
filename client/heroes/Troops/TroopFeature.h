#pragma once

#include "platform/Node.h"
#include "shared/battle/AttrType.h"

class Soilder;

// The attributes that training can raise, in the order in which SoilderTabNode shows them.
inline constexpr int kTroopStats[] = {AttrType::kPower, AttrType::kDfs, AttrType::kIntelligence, AttrType::kChiefValue};

// The icon of a troop's feature (兵种特性). A troop has up to three features, which depend on its phase. The tooltip
// describes the feature. In layouts: <TroopFeature name="feature" times="3"/>
class TroopFeature : public Node {
public:
    enum class Mark {
        None,
        Next,   // the troop gets this feature with the next phase
        Raised  // new, or at a higher level than before
    };
    void init() override;
    // `featureId` is an id in StarUpConfig. Without a row the icon is hidden.
    void show(int featureId, Mark mark = Mark::None);
    // Fills the icons `feature1` to `feature3`. If the troop doesn't have a feature yet, its icon shows the one of the
    // next phase. If that phase has none either, the icon is hidden.
    static void showAll(const Node& parent, const Soilder& troop);

private:
    int m_id = 0;
};
