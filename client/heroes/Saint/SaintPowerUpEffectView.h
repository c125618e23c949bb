#pragma once

#include <cstdint>

#include "NodeView.h"

// The power of the heroes, as it counts to a new value over everything else on the screen.
class SaintPowerUpEffectView : public NodeView {
public:
    // Only at home and on the world map.
    static void showStrongPower(int64_t old, int64_t power) { showPower(old, power, true); }
    static void showPower(int64_t old, int64_t power, bool isStrong);  // of the strongest, or of all that count

    struct Args {
        int64_t old = 0, power = 0;
        bool isStrong = true;
    };
    explicit SaintPowerUpEffectView(const Args& args);

protected:
    void initData() override;
    void initNode() override;

private:
    void showViewEffect();
    const Args m_args;
};
