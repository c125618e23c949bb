#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "platform/Theme.h"

// One of several line-ups in their editor: its flag, how many heroes it has and who they are. Without room for a name
// the heroes are only colours.
class TeamTab : public Node {
public:
    TeamTab(int number, Size size);
    void init() override;
    // A character in place of the number on its flag, a name, and whether heroes can be chosen for it yet.
    void setTitle(const std::string& mark, const std::string& name, bool isLocked = false);
    void show(const std::vector<int64_t>& heroes, bool isCurrent);

private:
    const int m_number;
    const std::shared_ptr<ThemeBox> m_ground;
};
