#pragma once

#include "Dialog.h"

class Hero;

// Announces a new star (升星) or phase (升阶) of a hero, and compares his values before and after. A new star appears
// after a delay.
class UpgradeStarPanel : public Dialog {
public:
    struct Args {
        int heroId = 0;
        FIELDS(heroId);
    };
    explicit UpgradeStarPanel(Args args);

protected:
    void initNode() override;
    void runOpenAnimation() override;
    void onTouchMask(const Touch&) override;

private:
    void landStar(int star);
    Args m_args;
    bool m_isReady = false;  // before this is true, touches don't close the panel
};

// Announces a new quality of a hero (品质提升), and compares his values before and after.
class UpgradeQualityPanel : public Dialog {
public:
    using Args = UpgradeStarPanel::Args;
    explicit UpgradeQualityPanel(Args args);

protected:
    void initNode() override;
    void onTouchMask(const Touch&) override { close(); }

private:
    Args m_args;
};
