#pragma once

#include <cstdint>

#include "platform/Sprite.h"

enum class FigureType {
    kDamage,
    kCrit,
    kAddHp
};

// The number above a troop that has lost or gained soldiers. It removes itself after its animation.
class HpFigureChangeView : public Sprite {
public:
    HpFigureChangeView(int64_t number, FigureType type);
    void onEnter() override;

private:
    const FigureType m_type;
};
