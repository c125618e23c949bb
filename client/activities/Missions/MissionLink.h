#pragma once

#include <nlohmann/json_fwd.hpp>
#include <string>

class Node;

// Opens the screen where the player can do a mission or task. The row's column guide_data starts tutorial hints that
// lead there, and `panel` opens the screen directly. If both are empty, `warming` is a text that says what to do.
//
//   need("goto").onTap([this] { MissionLink(row).go(*this); });
class MissionLink {
public:
    template <class Row>
    explicit MissionLink(const Row& row) : m_guide(row.guide_data), m_panel(row.panel), m_warming(row.warming) {}

    bool exists() const;
    // Returns true if nothing was opened because there is nothing to do now. The player has then seen a tip.
    bool open() const;
    // For a button in a dialog: calls open() and closes the dialog, or shows the text of `warming`.
    void go(Node& view) const;

private:
    const nlohmann::json &m_guide, &m_panel;
    const std::string& m_warming;
};
