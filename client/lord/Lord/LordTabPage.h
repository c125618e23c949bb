#pragma once

#include "NodeUI.h"

// A page of the lord dialog (君主, LordPanel.cpp), 868 x 432. LordPanel creates the page by its registered name:
//
//   class DrumTab : public LordTabPage { ... void refresh() override; std::string getHelp() const override; };
//   REGISTER_VIEW(DrumTab, "Drum.DrumTab");
//
// The feature also registers the tab's red dot: static const RedDot tabDot({.node = "LordPanel.tep5", ...}).
class LordTabPage : public NodeUI {
public:
    // LordPanel calls this each time the player opens the page.
    virtual void refresh() = 0;
    // Returns the text that the dialog's help button shows while the page is open.
    virtual std::string getHelp() const = 0;
};
