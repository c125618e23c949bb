#pragma once

#include <string>

#include "KingWay/KingWayWorth.h"

namespace msg {
class msgkinglywayinfo;
}

// A stage of the king way: six virtues, which are lit one after the other and raised, then the break-through.
class GameKingWay {
public:
    explicit GameKingWay(const KinglyWayConfig& row) : m_config(&row) {}
    void setData(const msg::msgkinglywayinfo& info);

    int getId() const { return m_config->id; }
    const KinglyWayConfig& getConfig() const { return *m_config; }
    bool isLock() const;  // the lord's level is too low
    bool isPassed() const { return m_isPass; }
    std::string getTitle() const;  // its talent's, and when it counts

    const KingWayWorth::Levels& getLevels() const { return m_levels; }
    int getLvCurrent(int virtue) const { return valueIn(m_levels, virtue); }
    int getLvMaxLv(int virtue) const { return KingWayWorth::topOf(getId(), virtue); }
    bool getLvIsPass(int virtue) const { return getLvCurrent(virtue) >= getLvMaxLv(virtue); }
    // Another level, or the highest.
    const MoralityLevelConfig& getNextLv(int virtue) const;
    const std::string& getLvName(int virtue) const {
        return MoralityLevelConfig::of(getId(), virtue, 1)->morality_name;
    }
    int getLvMaxCanLock() const;        // the next virtue to be lit; those after it are closed
    bool isHeldBack(int virtue) const;  // by the one before it
    bool getlvCanUpdate(int virtue) const;

    bool isCanPo() const { return KingWayWorth::isComplete(getId(), m_levels); }
    bool isCanUp() const;  // there is something to do, and the lord can pay it

    AttributeMap getAttr() const { return KingWayWorth::ofStage(*m_config); }
    AttributeMap getCurentAtrr() const { return m_isPass ? getAttr() : KingWayWorth::ofVirtues(getId(), m_levels); }

private:
    const KinglyWayConfig* m_config;
    bool m_isPass = false;
    KingWayWorth::Levels m_levels;
};
