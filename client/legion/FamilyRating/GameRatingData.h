#pragma once

#include <cstdint>

// How a legion stands among all: its grade, which its prestige of the season has earned.
class GameRatingData {
public:
    void init(int grade) { m_grade = grade; }
    int getId() const { return m_grade; }  // 0: it has none yet
    void setScore(int64_t prestige) { m_prestige = prestige; }
    int64_t getScore() const { return m_prestige; }

private:
    int m_grade = 0;
    int64_t m_prestige = 0;
};
