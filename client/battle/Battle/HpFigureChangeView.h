#pragma once

#include <cstdint>

#include "platform/Sprite.h"

enum class FigureType {
    kDamage,
    kCrit,
    kAddHp
};

// Men lost or won, as a number that leaps up from a troop and is gone.
class HpFigureChangeView : public Sprite {
public:
    HpFigureChangeView(int64_t number, FigureType type);
    void onEnter() override;

private:
    const FigureType m_type;
};
