/*
 * Fills the nodes that show one side of a fight; showSide() sets the names and leaves the numbers
 * to showSoldiers(). The player's own name gets a different color.
 */
#include "Report/ReportNodes.h"

#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "platform/Widgets.h"

void showSoldiers(const Node& view, const std::string& label, const std::string& bar, int64_t left, int64_t total) {
    auto& number = view.need<Label>(label);
    number.setString(std::to_string(left) + "/" + std::to_string(total));
    number.setColorId(left > 0 ? "A0" : "R0");
    // With 30 of 120 soldiers left, the bar shows 25 percent. A total of 0 gives an empty bar
    // instead of a division by zero.
    view.need<ProgressBar>(bar).setPercent(total > 0 ? static_cast<float>(left) * 100 / static_cast<float>(total) : 0);
}

void showSide(const Node& view, const ReportSideNodes& nodes, const ReportSide& side) {
    auto& name = view.need<Label>(nodes.name);
    name.setString(side.name);
    name.setColorId(side.id == GamePlayer::instance().getPlayerID() ? "G2" : "A0");
    view.need<Label>(nodes.legion).setString(side.legion.empty() ? Serialize::text("Report_noLegion") : side.legion);
    showSoldiers(view, nodes.hp, nodes.bar, side.leftHp, side.initHp);
    constexpr float kBeaten = 90;
    if (nodes.men) view.need(nodes.men).setOpacity(side.leftHp > 0 ? 255 : kBeaten);
}
