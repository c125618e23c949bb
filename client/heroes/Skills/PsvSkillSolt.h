#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "RewardItem.h"

class Hero;
class HeroPsvSkill;
struct SoltRow;

// A slot of a hero for a passive skill. It is closed until the player opens it.
class PsvSkillSolt {
public:
    PsvSkillSolt(Hero& hero, int quality, int solt);
    virtual ~PsvSkillSolt() = default;
    PsvSkillSolt(const PsvSkillSolt&) = delete;
    PsvSkillSolt& operator=(const PsvSkillSolt&) = delete;

    Hero& getHero() const { return m_hero; }
    int getQualit() const { return m_quality; }  // with which its hero began
    int getIndex() const { return m_solt; }
    bool isUnlock() const { return m_isUnlock; }
    void setIsUnlock(bool isUnlock) { m_isUnlock = isUnlock; }

    int64_t getPsvSkillId() const { return m_held; }  // of a rune: its uid; 0 when empty
    bool isEmpty() const { return m_held == 0; }
    HeroPsvSkill* getPsvSkill() const;
    // Another skill ends the lucky lock. 0 empties the slot.
    virtual void setPsvSkill(int64_t id);
    void removePsvSkill() { setPsvSkill(0); }

    // Why the slot can't be opened yet, for the player; absent when it can.
    std::optional<std::string> getLockReason() const;
    bool isCanUnlock() const { return !getLockReason(); }
    RewardList getUnlockCost() const;
    bool isUnlockCostEnough() const;
    bool isFree() const;                // or can be opened and paid now
    RewardList getResetReturn() const;  // for closing it again

    // The one skill of a hero that learning another doesn't replace.
    virtual void lock();
    virtual void unlock();
    struct LuckyLock {
        bool isHere = false, isAnywhere = false;
    };
    virtual LuckyLock hasLuckyLock() const;
    virtual bool isPsvSkill() const { return true; }
    bool isRune() const { return !isPsvSkill(); }

protected:
    virtual const SoltRow* findConfig() const;
    int64_t m_held = 0;

private:
    Hero& m_hero;
    const int m_quality, m_solt;
    bool m_isUnlock = false;
};

// A slot for a rune stone, named by its uid. It knows no lucky lock.
class RuneSolt : public PsvSkillSolt {
public:
    using PsvSkillSolt::PsvSkillSolt;
    static int getMaxSolt();  // of every hero

    void setPsvSkill(int64_t uid) override { m_held = uid; }
    void lock() override {}
    void unlock() override {}
    LuckyLock hasLuckyLock() const override { return {}; }
    bool isPsvSkill() const override { return false; }

protected:
    const SoltRow* findConfig() const override;
};
