#pragma once

#include <memory>
#include <string>

#include "platform/Art.h"
#include "platform/Label.h"

// The flag of one of several line-ups, by its number, in the line-up's colour. The foot of its pole stands on the given
// place. In a layout: <TeamFlag name="flag" number="2" size="1.25" mirrored="1"/>
class TeamFlag : public Node {
public:
    explicit TeamFlag(int number = 0, float size = 1, bool isMirrored = false);
    // Some line-ups have a character in place of the number.
    void show(int number, const std::string& text = {});

private:
    const float m_size;
    const bool m_isMirrored;
    std::shared_ptr<Art> m_cloth;
    std::shared_ptr<Label> m_text;
};

// 一 to 十, as line-ups and fights are counted.
std::string teamNumeral(int number);
