#pragma once

#include <nlohmann/json_fwd.hpp>
#include <string>

class Node;

// Opens the screen where the player can do a mission or task. The row's column `panel` names the screen. If the row has
// `guide_data`, the player gets to the ranked match (争霸赛) instead. If both are empty, `warming` is a text that says
// what to do.
//
//   need("goto").onTap([this] { MissionLink(m_achieve->getConfig()).go(*this); });
class MissionLink {
public:
    template <class Row>
    explicit MissionLink(const Row& row) : m_guide(row.guide_data), m_panel(row.panel), m_warming(row.warming) {}

    bool exists() const;
    // Returns true if nothing was opened because there is nothing to do now. The player has then seen a tip.
    bool open() const;
    // For a button in a dialog: opens the screen and closes the dialog. The dialog stays open if open() returns true.
    // If there is no screen, shows the text of `warming`.
    void go(Node& view) const;

private:
    const nlohmann::json &m_guide, &m_panel;
    const std::string& m_warming;
};
