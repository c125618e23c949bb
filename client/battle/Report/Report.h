#pragma once

#include <cstdint>
#include <string>

#include "Battle/BattleReport.h"

// The kinds of fights, as reports number them.
enum class ReportType {
    kNone = 0,
    kWorld = 1,
    kStage = 2,
    kArena = 3,
    kPeakContest = 4,
    kLegion = 7,
    kEmperor = 8,  // for a city too, in the war for the throne
    kRescue = 9
};

struct ReportSide : BattleSide {
    std::string legion;  // empty: none
    int rankChange = 0;  // places in the arena, without a sign

    static ReportSide of(const msg::msgfightplayer& side);
};

// A fight in short: who, where, when, with what result. It doesn't change, but a fight that goes on ends by the clock.
class Report {
public:
    // From a summary, or from the whole report of the fight.
    template <class Info>
    explicit Report(const Info& info);
    // One of which only this is known.
    Report(int64_t id, ReportType type) : m_id(id), m_type(type) {}

    int64_t getId() const { return m_id; }
    ReportType getType() const { return m_type; }
    BattleResult getResult() const { return m_result; }
    int getCityId() const { return m_cityId; }
    std::string getPlace() const;  // the city, of whichever map, or the arena; else empty
    int64_t getStartTime() const { return m_startTime; }
    const ReportSide& getAttackerInfo() const { return m_attack; }
    const ReportSide& getDefencerInfo() const { return m_defence; }

    // Who doesn't win as the attacker has lost: a draw is the defender's.
    bool isAttackerVictory() const { return m_result == BattleResult::kAttackerVictory; }
    const ReportSide& getLoserInfo() const { return isAttackerVictory() ? m_defence : m_attack; }
    bool isInFighting() const;

    // --- the player's part
    bool isAttacker() const;
    bool isDefender() const;
    bool isMy() const { return isAttacker() || isDefender(); }
    // Whose result it is: his, else that of his legion's side, else the attacker's.
    bool isOfDefence() const;
    bool isWon() const { return isAttackerVictory() != isOfDefence(); }
    RewardList getMyReward() const;
    int64_t getGotReserveExpCount() const;  // for his heroes

private:
    int64_t m_id = 0;
    ReportType m_type = ReportType::kNone;
    BattleResult m_result = BattleResult::kNone;
    int m_cityId = 0;
    int64_t m_startTime = 0, m_endTime = 0;  // server seconds
    ReportSide m_attack, m_defence;
};
