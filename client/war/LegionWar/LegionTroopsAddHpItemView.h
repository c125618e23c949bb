#pragma once

#include "LineUp/StageHeroItemView.h"

class ThemeBox;

// A hero who is to get soldiers, or ore: what he has, and what is planned for him.
class LegionTroopsAddHpItemView : public StageHeroItemView {
public:
    void init() override;
    void showLoad(int heroId, int64_t now, int64_t planned, int64_t max);
    void setIsSelect(bool selected);

private:
    std::shared_ptr<ThemeBox> m_frame;
};
