#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "Metadatas/TableRows.h"
#include "RewardItem.h"

class Hero;
class HeroPsvSkill;
struct SoltRow;

// A hero's slot for a passive skill. The player has to open it first.
class PsvSkillSolt {
public:
    PsvSkillSolt(Hero& hero, int quality, int solt);
    virtual ~PsvSkillSolt() = default;
    PsvSkillSolt(const PsvSkillSolt&) = delete;
    PsvSkillSolt& operator=(const PsvSkillSolt&) = delete;

    Hero& getHero() const { return m_hero; }
    int getQualit() const { return m_quality; }  // the hero's quality in HeroConfig
    int getIndex() const { return m_solt; }
    bool isUnlock() const { return m_isUnlock; }
    void setIsUnlock(bool isUnlock) { m_isUnlock = isUnlock; }

    int64_t getPsvSkillId() const { return m_held; }  // a skill id, or the uid of a rune; 0: empty
    bool isEmpty() const { return m_held == 0; }
    HeroPsvSkill* getPsvSkill() const;
    // Puts a skill into the slot; 0 empties it. If the content changes, the lock on this slot ends.
    virtual void setPsvSkill(int64_t id);
    void removePsvSkill() { setPsvSkill(0); }

    // Returns a text for the player if the hero's level or stars are too low for opening the slot. The price doesn't
    // matter here.
    std::optional<std::string> getLockReason() const;
    bool isCanUnlock() const { return !getLockReason(); }
    RewardList getUnlockCost() const;
    bool isUnlockCostEnough() const;
    bool isFree() const;                // open and empty, or closed but the player can open and pay it
    RewardList getResetReturn() const;  // the items that closing the slot returns

    // Locks the skill in this slot, so that learning doesn't replace it. Each hero can have one locked skill.
    virtual void lock();
    virtual void unlock();
    struct LuckyLock {
        bool isHere = false, isAnywhere = false;
    };
    virtual LuckyLock hasLuckyLock() const;
    virtual bool isPsvSkill() const { return true; }
    bool isRune() const { return !isPsvSkill(); }

protected:
    virtual Found<SoltRow> findConfig() const;
    int64_t m_held = 0;

private:
    Hero& m_hero;
    const int m_quality, m_solt;
    bool m_isUnlock = false;
};

// A slot for a rune. It contains the rune's uid and has no lock.
class RuneSolt : public PsvSkillSolt {
public:
    using PsvSkillSolt::PsvSkillSolt;
    static int getMaxSolt();  // number of rune slots of each hero

    void setPsvSkill(int64_t uid) override { m_held = uid; }
    void lock() override {}
    void unlock() override {}
    LuckyLock hasLuckyLock() const override { return {}; }
    bool isPsvSkill() const override { return false; }

protected:
    Found<SoltRow> findConfig() const override;
};
