#pragma once

#include <optional>
#include <string>

#include "platform/Geometry.h"

// Decides which clicks count. Quick players must not lose clicks, but a second click must not pay for something that
// the player hasn't seen.
//
//   A click counts …                       on a careful button (Node::isCareful)   on anything else
//   elsewhere than the last one            0.3 s after a dialog has opened         as soon as it is visible
//   at the same place, on the same node    0.3 s after the last click              0.3 s after the last click
//   at the same place, on something known  0.7 s after the last click              0.3 s after the last click
//   at the same place, on something new    1.5 s after the last click              0.3 s after the last click
//
// If Node::countsEachClick() is true, the limit of 0.3 s after the last click doesn't apply. Only during a request, no
// click counts.
//
// "Something known" is the careful button that was clicked last, if the player has clicked on something harmless since
// then, or if a dialog has opened, even a question that he has switched off.
//
// At the same place, nothing counts until 0.3 s after a dialog has opened. If something has opened or ended by itself,
// each place counts as the one of the last click, and this moment counts as the time of this click. This ends with the
// next click that counts. A click opens one dialog. The next one has opened by itself.
class ClickGuard {
public:
    static constexpr float kPause = 0.3f, kKnownButton = 0.7f, kNewButton = 1.5f;  // in seconds

    struct Target {
        Vec place;
        std::string button;  // path and caption of the careful button there, or empty
        bool countsEachClick = false;
    };
    // `time` is the earliest time at which the player can have clicked.
    bool counts(const Target& target, double time) const;

    void onClick(const Target& target);  // called for clicks that count
    void onClickDuringRequest(Vec place);
    void setPlace(Vec place) { m_place = place; }
    // Called when something else has moved below the mouse, and the player knows it.
    void forgetPlace() { m_place.reset(); }
    double getTime() const { return m_time; }  // of the last click

    // Called when a dialog opens. The player sees it `delay` seconds later.
    void onDialogOpen(const std::string& path, float delay);
    bool isDialogOpening() const;
    // Called when something has opened or ended by itself, such as a dialog or an animation.
    void surprise();
    // Called when the buttons stay, but the next click on them means something else, for example when the next item is
    // selected. What opens next has opened by itself.
    void renewButtons();

private:
    std::optional<Vec> m_place;  // of the last click
    double m_time = 0;           // of the last click
    std::string m_button;        // the careful button that was clicked last; clicks on harmless things keep it
    double m_opened = 0;         // when the player began to see the last dialog
    // What has come after the last click on a careful button. After a surprise, each place counts as the one of the
    // last click.
    enum class Since {
        Nothing,
        Click,
        Dialog,
        Surprise
    };
    Since m_since = Since::Nothing;
};
