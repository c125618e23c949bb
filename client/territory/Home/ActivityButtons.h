#pragma once

#include "platform/Flow.h"

// The home screen's ways to what goes on: one line of buttons, what can be claimed first, then what runs out. Those
// that have no room there lie in a drawer below it, always in the order of their rows in OpenLevelConfig. It is the
// element ActivityButtons of a layout, and MenuBtnHelper fills it like any other group.
class ActivityButtons : public Flow {
public:
    static constexpr float kStep = 62, kLine = 70;  // from one button to the next, and to the line below
    static constexpr size_t kColumns = 7;           // of a line

    ActivityButtons();
    // Buttons of other groups that share the line and the drawer; `last` ones always lie in the drawer, which is then
    // as narrow as the line. Each group has its upper right corner where this has its own.
    void setOthers(std::vector<Node*> first, std::vector<Node*> last);
    // Dots came or went. Nothing moves under a finger: the buttons find their places after it was lifted, and never
    // between the moment at which a frame began and that at which it hears of touches.
    void refresh();
    void onEnter() override;
    void onExit() override;
    // For what lies round the buttons.
    void setPlacedHandler(std::function<void()> handler) { m_onPlaced = std::move(handler); }
    void setOpen(bool open);
    bool isOpen() const { return m_isOpen; }

    size_t getHidden() const { return m_hidden; }  // in the drawer
    size_t getCalls() const { return m_calls; }    // and how many of these have a dot

protected:
    void onChildChanged() override { refresh(); }

private:
    void place();
    void lift();
    std::shared_ptr<Node> m_ground;  // of the drawer
    std::function<void()> m_onPlaced;
    std::vector<Node*> m_first, m_last;
    size_t m_hidden = 0, m_calls = 0;
    bool m_isOpen = false, m_isPlacing = false, m_isStale = false;
    int m_listener = 0, m_fingers = 0;
};
