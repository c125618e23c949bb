#pragma once

#include <string>

#include "shared/lord/KingWayWorth.h"

namespace msg {
class msgkinglywayinfo;
}

// A stage of the king way (王道). It has six virtues. The player activates them one after another and raises their
// levels. When all are at their highest level, he can break through (突破) to the next stage.
class GameKingWay {
public:
    explicit GameKingWay(const KinglyWayConfig& row) : m_config(&row) {}
    void setData(const msg::msgkinglywayinfo& info);

    int getId() const { return m_config->id; }
    const KinglyWayConfig& getConfig() const { return *m_config; }
    bool isLock() const;  // the lord's level is too low
    bool isPassed() const { return m_isPass; }
    std::string getTitle() const;  // title of the stage's talent, and whether the talent is unlocked

    const KingWayWorth::Levels& getLevels() const { return m_levels; }
    int getLvCurrent(int virtue) const { return valueIn(m_levels, virtue); }
    int getLvMaxLv(int virtue) const { return KingWayWorth::topOf(getId(), virtue); }
    bool getLvIsPass(int virtue) const { return getLvCurrent(virtue) >= getLvMaxLv(virtue); }
    // Returns the row of the virtue's next level, or of its highest level.
    const MoralityLevelConfig& getNextLv(int virtue) const;
    const std::string& getLvName(int virtue) const {
        return MoralityLevelConfig::of(getId(), virtue, 1)->morality_name;
    }
    // Returns the next virtue to activate, or the last virtue if all are active. The virtues after it are locked.
    int getLvMaxCanLock() const;
    bool isHeldBack(int virtue) const;  // true if the virtue has already reached the level of the previous one
    bool getlvCanUpdate(int virtue) const;

    bool isCanPo() const { return KingWayWorth::isComplete(getId(), m_levels); }
    // True if there is a step that the player can pay for. Doesn't check isLock() and isPassed().
    bool isCanUp() const;

    AttributeMap getAttr() const { return KingWayWorth::ofStage(*m_config); }
    AttributeMap getCurentAtrr() const { return m_isPass ? getAttr() : KingWayWorth::ofVirtues(getId(), m_levels); }

private:
    const KinglyWayConfig* m_config;
    bool m_isPass = false;
    KingWayWorth::Levels m_levels;
};
