#pragma once

#include <memory>
#include <string>

#include "View.h"

class Sprite;

// A skill in a cell as items have it, 87 wide. In layouts: <SkillCell size="66"/>
class SkillCell : public View {
public:
    void init() override;
    // `picture`: its file.
    void show(const std::string& name, int quality, const std::string& picture);
    void setCellSize(float size) { setScale(size / kSize); }

protected:
    static constexpr float kSize = 87;

private:
    std::shared_ptr<Sprite> m_frame, m_icon;
};
