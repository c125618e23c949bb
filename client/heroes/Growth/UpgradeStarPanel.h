#pragma once

#include "Dialog.h"

class Hero;

// What a star or a phase has made of a hero, beside what he was before. The new star lands after a while.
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
    bool m_isReady = false;  // before that a touch closes nothing
};

// The same for a quality.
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
