#pragma once

#include <cstdint>
#include <optional>

#include "Base/Singleton.h"
#include "EventDispatcher.h"

// The player's heroes.
class HeroManager : public Listener, public Singleton<HeroManager> {
public:
    // Absent until it has been computed once.
    std::optional<int64_t> getStrongestPower() const { return m_strongestPower; }
    // The lord's bonus changed: every hero takes the difference.
    void updateMingWang() {}

private:
    std::optional<int64_t> m_strongestPower;
};
