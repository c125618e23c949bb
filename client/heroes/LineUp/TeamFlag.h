#pragma once

#include <memory>
#include <string>

#include "platform/Art.h"
#include "platform/Label.h"

// The flag of a line-up, with its number and in its colour. The position of the node is the foot of the flagpole. In a
// layout:
//   <TeamFlag name="flag" number="2" size="1.25" mirrored="1"/>
class TeamFlag : public Node {
public:
    explicit TeamFlag(int number = 0, float size = 1, bool isMirrored = false);
    // If `text` isn't empty, it replaces the number.
    void show(int number, const std::string& text = {});

private:
    const float m_size;
    const bool m_isMirrored;
    std::shared_ptr<Art> m_cloth;
    std::shared_ptr<Label> m_text;
};

// Returns the Chinese numeral of a line-up or a fight, 一 to 十.
std::string teamNumeral(int number);
