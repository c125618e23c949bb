#pragma once

#include "Battle/AttrType.h"
#include "platform/Node.h"

class Soilder;

// What troops are trained in, in the order in which their screens show it.
inline constexpr int kTroopStats[] = {AttrType::kPower, AttrType::kDfs, AttrType::kIntelligence, AttrType::kChiefValue};

// One of the three features that its phase gives to a troop; a finger that rests on it is told what it does. In
// layouts: <TroopFeature name="feature" times="3"/>
class TroopFeature : public Node {
public:
    enum class Mark {
        None,
        Next,   // comes with the next phase
        Raised  // new or better than before
    };
    void init() override;
    // By its id in StarUpConfig; without one the place is empty.
    void show(int featureId, Mark mark = Mark::None);
    // `feature1` to `feature3`. What a free place will have is shown already.
    static void showAll(const Node& parent, const Soilder& troop);

private:
    int m_id = 0;
};
