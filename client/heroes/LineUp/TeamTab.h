#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "platform/Theme.h"

// A tab in TeamsPanel for one of the line-ups. It shows the flag, the number of heroes and their portraits. In small
// tabs, the portraits show only the colours of the heroes' qualities.
class TeamTab : public Node {
public:
    TeamTab(int number, Size size);
    void init() override;
    // `mark` replaces the number on the flag. `isLocked` shows that the player can't choose heroes for this line-up
    // yet.
    void setTitle(const std::string& mark, const std::string& name, bool isLocked = false);
    void show(const std::vector<int64_t>& heroes, bool isCurrent);

private:
    const int m_number;
    const std::shared_ptr<ThemeBox> m_ground;
};
