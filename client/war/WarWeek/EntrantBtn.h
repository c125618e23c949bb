#pragma once

#include <tuple>

#include "Fields.h"
#include "Home/MenuButton.h"
#include "WarWeek/WarCalendar.h"

class Dialog;

// A button of the home screen that opens one of the weekly wars: the legion war (军团战), the war for the throne
// (皇帝战) or the rescue war (勤王战). It shows the current phase and the remaining time. The rows of OpenLevelConfig
// define these buttons. With "auto_close", the button and its dialog disappear between two wars; such a row also needs
// "reddot": 1.
//
//   "uiclass": {"name": "EntrantBtn", "map_type": 1, "auto_close": 1}
class EntrantBtn : public MenuButton {
public:
    struct Args {
        int playType = 1;  // a row of PlayTypeConfig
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
    std::weak_ptr<Node> m_panel;  // the dialog that this button opened
    bool m_hasTime = false;       // the button has a time to show: the end of the phase or the day of the next war
    std::pair<int, int64_t> m_urgency;  // sort key; only the button with the lowest value is shown with its text
};
