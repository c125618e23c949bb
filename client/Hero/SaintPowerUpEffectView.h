#pragma once

#include <cstdint>

#include "NodeView.h"

// The power of the heroes, as it counts to a new value over everything else on the screen.
class SaintPowerUpEffectView : public NodeView {
public:
    // Only at home and on the world map.
    static void showStrongPower(int64_t old, int64_t power) { showPower(old, power, true); }
    static void showPower(int64_t old, int64_t power, bool isStrong);  // of the strongest, or of all that count

    SaintPowerUpEffectView(int64_t old, int64_t power, bool isStrong);

protected:
    void initData() override;
    void initNode() override;

private:
    void showViewEffect();
    const int64_t m_old, m_power;
    const bool m_isStrong;
};
