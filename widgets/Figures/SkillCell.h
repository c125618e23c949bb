#pragma once

#include <memory>
#include <string>

#include "platform/Node.h"

class Sprite;

// A cell with the picture of a skill. In layouts: <SkillCell name="skill" size="58"/>
class SkillCell : public Node {
public:
    static constexpr float kSize = 87;

    void init() override;
    // If the picture is missing, the cell shows an emblem that fits the name, or the first character of the name.
    void show(const std::string& name, int quality, const std::string& picture);
    void showEmpty(int quality);
    void setCellSize(float size);

private:
    std::shared_ptr<Sprite> m_frame, m_icon;
};
