#pragma once

#include <tuple>

#include "Fields.h"
#include "Home/MenuButton.h"
#include "WarWeek/WarCalendar.h"

class Dialog;

// The home screen's way to a war between legions: its phase, and how long that lasts. A row of OpenLevelConfig says
// which run it follows, and whether it goes between two of them; such a row has "reddot": 1.
//
//   "uiclass": {"name": "EntrantBtn", "map_type": 1, "auto_close": 1}
class EntrantBtn : public MenuButton {
public:
    struct Args {
        int playType = 1;  // a row of PlayTypeConfig: a run of the war
        bool autoClose = false;
        FIELDS(named("map_type", playType), named("auto_close", autoClose));
    };
    explicit EntrantBtn(Args args) : m_args(args) {}

protected:
    void initTouchEvent() override;
    void addCustomListener() override;
    std::optional<bool> getDefaultVisible() const override { return m_state > KingWarBtnState::kNotStart; }
    std::optional<bool> getRedDotValue() const override;

private:
    void open();
    void tick();
    void refreshCountDown();
    void writeOutOne();
    void writeOut(bool isWhole);

    const Args m_args;
    KingWarBtnState m_state = KingWarBtnState::kNotStart;
    std::weak_ptr<Node> m_panel;        // that it opened
    bool m_hasTime = false;             // to its next phase, or when it is fought
    std::pair<int, int64_t> m_urgency;  // the least goes first
};
