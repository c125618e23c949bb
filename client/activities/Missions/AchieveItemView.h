#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "Missions/Achieve.h"
#include "NodeView.h"

class CommonBox;

// A row with a mission: progress, rewards, and a button that opens the screen where the player can complete the
// mission, or takes the reward. Used in the lists for merit, prestige and vitality, and for the tasks of a legion.
//
//   showRows<AchieveItemView>(need("scrollView"), vitality.getAchieveWithSort(AchieveType::kWeekly));
class AchieveItemView : public NodeView {
public:
    explicit AchieveItemView(const std::string& layout = "MenuScene/NodeUI/TakeForWeekItem") { fileName = layout; }
    void setModel(const Achieve& achieve);

protected:
    void initNode() override;

private:
    std::optional<Achieve> m_achieve;
};

// Shows the reward boxes of a table on a progress bar. A tap on a box opens a dialog with its content, where the player
// can take it. `condition` returns the text for a box that is still closed, and `claim` takes a box.
void showBoxes(CommonBox& bar, std::vector<const BoxRow*> boxes, std::function<std::string(const BoxRow&)> condition,
               std::function<void(const BoxRow&)> claim);
template <class Row>
std::vector<const BoxRow*> boxesOf() {
    std::vector<const BoxRow*> boxes;
    for (const Row& row : Row::rows()) boxes.push_back(&row);
    return boxes;
}
