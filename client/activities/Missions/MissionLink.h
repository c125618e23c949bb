#pragma once

#include <nlohmann/json_fwd.hpp>
#include <string>

class Node;

// The way to where a mission or a task is done, by the columns of its row: guide_data, a hint that leads there, else
// panel, the screen; without either, warming says what to do.
//
//   need("goto").onTap([this] { MissionLink(row).go(*this); });
class MissionLink {
public:
    template <class Row>
    explicit MissionLink(const Row& row) : m_guide(row.guide_data), m_panel(row.panel), m_warming(row.warming) {}

    bool exists() const;
    // True when nothing opened, because there is nothing to do now: the player was told.
    bool open() const;
    // The same for a tap in a dialog, which closes then, or shows what to do.
    void go(Node& view) const;

private:
    const nlohmann::json &m_guide, &m_panel;
    const std::string& m_warming;
};
