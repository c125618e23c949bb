#pragma once

#include <memory>
#include <string>

#include "platform/Node.h"

class Sprite;

// A skill as a cell. In layouts: <SkillCell name="skill" size="58"/>
class SkillCell : public Node {
public:
    static constexpr float kSize = 87;

    void init() override;
    // Without the picture an emblem of the name stands for it, or its first character.
    void show(const std::string& name, int quality, const std::string& picture);
    void showEmpty(int quality);
    void setCellSize(float size);

private:
    std::shared_ptr<Sprite> m_frame, m_icon;
};
