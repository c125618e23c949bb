#pragma once

#include <cstdint>
#include <string>

#include "Battle/BattleReport.h"
#include "shared/battle/BattleUtil.h"

struct ReportSide : BattleSide {
    std::string legion;  // empty if the lord has no legion
    int rankChange = 0;  // places won or lost in the arena; never negative

    static ReportSide of(const msg::msgfightplayer& side);
};

// The summary of a fight (战报): both sides, place, time and result. The data doesn't change, but isInFighting()
// depends on the current time.
class Report {
public:
    // `Info` is a summary (MSGReportSimple) or a complete report (MSGReport).
    template <class Info>
    explicit Report(const Info& info);
    // Creates a report of which only the id and the type are known.
    Report(int64_t id, ReportType type) : m_id(id), m_type(type) {}

    int64_t getId() const { return m_id; }
    ReportType getType() const { return m_type; }
    BattleResult getResult() const { return m_result; }
    int getCityId() const { return m_cityId; }
    std::string getPlace() const;  // the name of the city, or the arena; empty for other fights
    int64_t getStartTime() const { return m_startTime; }
    const ReportSide& getAttackerInfo() const { return m_attack; }
    const ReportSide& getDefencerInfo() const { return m_defence; }

    // A draw counts as a victory of the defender.
    bool isAttackerVictory() const { return m_result == BattleResult::kAttackerVictory; }
    const ReportSide& getLoserInfo() const { return isAttackerVictory() ? m_defence : m_attack; }
    bool isInFighting() const;

    // --- from the player's point of view
    bool isAttacker() const;
    bool isDefender() const;
    bool isMy() const { return isAttacker() || isDefender(); }
    // True if isWon() refers to the defender: if the player himself defends, or if he doesn't take part and his legion
    // defends against others. Otherwise isWon() refers to the attacker.
    bool isOfDefence() const;
    bool isWon() const { return isAttackerVictory() != isOfDefence(); }
    RewardList getMyReward() const;
    int64_t getGotReserveExpCount() const;  // 储备经验: experience for the player's heroes

private:
    int64_t m_id = 0;
    ReportType m_type = ReportType::kNone;
    BattleResult m_result = BattleResult::kNone;
    int m_cityId = 0;
    int64_t m_startTime = 0, m_endTime = 0;  // server time in seconds
    ReportSide m_attack, m_defence;
};
