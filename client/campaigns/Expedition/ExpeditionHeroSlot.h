#pragma once

#include <algorithm>
#include <cstdint>

class Hero;

// A hero of the expedition. What he has lost in one fight he lacks in the next.
class ExpeditionHeroSlot {
public:
    ExpeditionHeroSlot(int64_t heroUid, double hp) : m_heroUid(heroUid) { setHp(hp); }

    int64_t getHeroUid() const { return m_heroUid; }
    const Hero* getHero() const;  // null when the player doesn't have him any more, or he serves as a deputy
    int getImageId() const;
    int64_t getFightPower() const;

    // A share of all his men: 0 has fallen, 1 is unhurt.
    double getHp() const { return m_hp; }
    void setHp(double hp) { m_hp = hp > 0 ? std::min(hp, 1.0) : 0; }  // a server may send no number, too
    bool isDead() const { return m_hp <= 0; }
    bool isInjured() const { return m_hp > 0 && m_hp < 1; }

private:
    int64_t m_heroUid;
    double m_hp = 0;
};
