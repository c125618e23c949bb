#pragma once

#include <algorithm>
#include <cstdint>

class Hero;

// A hero in the expedition. Soldiers that he has lost in one fight are missing in the next one.
class ExpeditionHeroSlot {
public:
    ExpeditionHeroSlot(int64_t heroUid, double hp) : m_heroUid(heroUid) { setHp(hp); }

    int64_t getHeroUid() const { return m_heroUid; }
    const Hero* getHero() const;  // null if the player no longer has this hero, or uses him as a deputy
    int getImageId() const;
    int64_t getFightPower() const;

    // The share of his soldiers that is left: 0 means fallen, 1 means unhurt.
    double getHp() const { return m_hp; }
    void setHp(double hp) { m_hp = hp > 0 ? std::min(hp, 1.0) : 0; }  // NaN from the server becomes 0
    bool isDead() const { return m_hp <= 0; }
    bool isInjured() const { return m_hp > 0 && m_hp < 1; }

private:
    int64_t m_heroUid;
    double m_hp = 0;
};
