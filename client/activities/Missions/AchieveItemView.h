#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "Missions/Achieve.h"
#include "NodeView.h"

class CommonBox;

// A mission in a list, whatever points it brings: how far it is, its rewards, and the way there. Once it is done, the
// way is the claim.
//
//   showRows<AchieveItemView>(need("scrollView"), vitality.getAchieveWithSort(AchieveType::kWeekly));
class AchieveItemView : public NodeView {
public:
    explicit AchieveItemView(const std::string& layout = "MenuScene/NodeUI/TakeForWeekItem") { fileName = layout; }
    void setModel(const Achieve& achieve);

protected:
    void initData() override;

private:
    std::optional<Achieve> m_achieve;
};

// The boxes of a table on a bar: a tap shows what one holds, and lets the player take it. `condition` says what it
// takes while it is closed.
void showBoxes(CommonBox& bar, std::vector<const BoxRow*> boxes, std::function<std::string(const BoxRow&)> condition,
               std::function<void(const BoxRow&)> claim);
template <class Row>
std::vector<const BoxRow*> boxesOf() {
    std::vector<const BoxRow*> boxes;
    for (const Row& row : Row::rows()) boxes.push_back(&row);
    return boxes;
}
