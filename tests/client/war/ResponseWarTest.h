#pragma once

#include "Dialog.h"
#include "client/legion/FamilyTest.h"

constexpr int64_t kHour = 3600, kWeek = 7 * kDaySeconds;
constexpr int64_t kMonday = 1699804800;  // 2023-11-13

// A fixture for the wars in which a legion takes part if enough members respond: the legion war and the rescue war. The
// player is lord 7 of legion 3.
class ResponseWarTest : public FamilyTest {
protected:
    explicit ResponseWarTest(int64_t begin) : m_begin(begin) {}
    void SetUp() override {
        FamilyTest::SetUp();
        enterFamily();
        GamePlayer::instance().setOpenServerTime(kMonday - 30 * kDaySeconds);
        setTime(m_begin);
    }
    static std::string stageOf(const Dialog& panel) { return panel.need("stage").getChildren().front()->getName(); }

private:
    const int64_t m_begin;
};
