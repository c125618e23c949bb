#pragma once

#include "platform/Flow.h"

// The activity buttons of the home screen. One line shows the buttons that must always be visible, then those with a
// red dot, and then those whose activity ends first. The others are in a drawer below the line. From the player's first
// tap until he leaves the screen, the buttons in the line keep their order, so that his next tap doesn't hit another
// button. Only a button that isn't offered any more makes room for the others. Layouts contain this class as the
// element ActivityButtons, and MenuBtnHelper fills it like any other group.
class ActivityButtons : public Flow {
public:
    // Distance from one button to the next, and from one line of the drawer to the next.
    static constexpr float kStep = 62, kLine = 70;
    static constexpr size_t kColumns = 7;  // buttons in the line; the drawer can be wider

    ActivityButtons();
    // Adds buttons of other groups. Those in `first` can get a place in the line. Those in `last` are always in the
    // drawer; if there are any, the drawer is only as wide as the line. The upper right corner of each group must be
    // that of this node.
    void setOthers(std::vector<Node*> first, std::vector<Node*> last);
    // Rearranges the buttons, for example after a change of a red dot. While a finger is on the screen, this waits, so
    // that no button moves away from under the finger.
    void refresh();
    void onEnter() override;
    void onExit() override;
    // The handler is called after the buttons have been rearranged.
    void setPlacedHandler(std::function<void()> handler) { m_onPlaced = std::move(handler); }
    void setOpen(bool open);
    bool isOpen() const { return m_isOpen; }

    size_t getHidden() const { return m_hidden; }  // number of buttons in the drawer
    size_t getCalls() const { return m_calls; }    // number of buttons in the drawer that have a red dot

protected:
    void onChildChanged() override { refresh(); }

private:
    void place();
    void fillLine(std::vector<Node*> buttons);
    void lift();
    std::shared_ptr<Node> m_ground;  // background of the drawer
    std::function<void()> m_onPlaced;
    std::vector<Node*> m_first, m_last;
    std::vector<Node*> m_line;  // from left to right
    size_t m_hidden = 0, m_calls = 0;
    bool m_isOpen = false, m_isPlacing = false, m_isStale = false, m_isFixed = false;
    int m_listener = 0, m_fingers = 0;
};
