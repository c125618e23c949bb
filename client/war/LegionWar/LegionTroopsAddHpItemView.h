#pragma once

#include "LineUp/StageHeroItemView.h"

class ThemeBox;

// A hero in the refill dialog. His bar shows his current soldiers and those that the player wants to add. The dialog
// for loading ore uses this class, too.
class LegionTroopsAddHpItemView : public StageHeroItemView {
public:
    void init() override;
    void showLoad(int heroId, int64_t now, int64_t planned, int64_t max);
    void setIsSelect(bool selected);

private:
    std::shared_ptr<ThemeBox> m_frame;
};
