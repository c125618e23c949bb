#pragma once

#include <tuple>

#include "Fields.h"
#include "Home/MenuButton.h"
#include "shared/war/WarCalendar.h"

class Dialog;

// A button of the home screen that opens the dialog of a weekly war: the legion war (军团战), the emperor war (皇帝战)
// or the rescue war (勤王战). The button of the most urgent war also shows a text, see writeOutOne(). The rows of
// OpenLevelConfig define these buttons:
//
//   "uiclass": {"name": "EntrantBtn", "map_type": 1}
class EntrantBtn : public MenuButton {
public:
    struct Args {
        int playType = 1;  // a row of PlayTypeConfig
        // Hides the button and closes its dialog between two wars. No row of OpenLevelConfig uses this. Such a row
        // would also need "reddot": 1.
        bool autoClose = false;
        FIELDS(named("map_type", playType), named("auto_close", autoClose));
    };
    explicit EntrantBtn(Args args) : m_args(args) {}

protected:
    void initTap() override;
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
    std::weak_ptr<Node> m_panel;        // the dialog that this button opened
    bool m_hasTime = false;             // the button has a time to show: a countdown or the day of the next war
    std::pair<int, int64_t> m_urgency;  // sort key; only the button with the lowest value is shown with its text
};
