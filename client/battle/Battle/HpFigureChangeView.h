#pragma once

#include <cstdint>
#include <string>

#include "platform/Sprite.h"

enum class FigureType {
    kDamage,
    kCrit,
    kCritAmongOthers,  // one of several critical hits at the same time; smaller, so that the numbers don't overlap
    kAddHp
};

// The number above a troop that has lost or gained soldiers. It removes itself after its animation.
class HpFigureChangeView : public Sprite {
public:
    HpFigureChangeView(int64_t number, FigureType type);
    void onEnter() override;

private:
    bool isCrit() const { return m_type == FigureType::kCrit || m_type == FigureType::kCritAmongOthers; }
    void appear();

    const std::string m_text;
    FigureType m_type;
    Vec m_foot;  // the position that the troop has given
};
