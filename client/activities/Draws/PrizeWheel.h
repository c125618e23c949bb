#pragma once

#include <memory>
#include <vector>

#include "RewardItem.h"
#include "platform/Node.h"

class Art;
class ItemNode;
class RunningLight;

// A wheel with 12 or 14 prizes and a light that runs over them. Children of the element in the layout are drawn on the
// wheel. An Image with the name "best" shows the best prize:
//
//   <PrizeWheel name="wheel" places="14" left="10" top="9"><Image name="best" w="130" h="130"/></PrizeWheel>
class PrizeWheel : public Node {
public:
    explicit PrizeWheel(int places) : m_count(places) {}
    void init() override;

    struct Prize {
        RewardItem item;
        bool isPrecious = false;
    };
    // Places without a prize stay empty.
    void show(const std::vector<Prize>& prizes);
    RunningLight& light() const { return *m_light; }

private:
    struct Place {
        std::shared_ptr<Node> mark;  // marks a precious prize
        std::shared_ptr<Art> pot;
        std::shared_ptr<ItemNode> item;
    };
    Place makePlace(Vec middle, float radius);

    const int m_count;
    std::vector<Place> m_places;
    std::shared_ptr<RunningLight> m_light;
};
