#pragma once

#include <cstdint>

#include "NodeView.h"

// A strip at the lower edge of the screen that shows how the fight power of the heroes has changed. The number counts
// from the old value to the new one.
class SaintPowerUpEffectView : public NodeView {
public:
    // Both functions show the strip only on the home screen and on the world map.
    static void showStrongPower(int64_t old, int64_t power) { showPower(old, power, true); }
    static void showPower(int64_t old, int64_t power, bool isStrong);  // isStrong: 最强战力, else 总战力

    struct Args {
        int64_t old = 0, power = 0;
        bool isStrong = true;
    };
    explicit SaintPowerUpEffectView(const Args& args);

protected:
    void initNode() override;

private:
    void showViewEffect();
    const Args m_args;
};
