#pragma once

#include "NodeUI.h"

// A page of the lord dialog (君主, LordPanel.cpp), 868 x 432. LordPanel creates the page by its registered name:
//
//   class DrumTab : public LordTabPage { ... void refresh() override; std::string getHelp() const override; };
//   REGISTER_VIEW(DrumTab, "Drum.DrumTab");
//
// The page also registers the red dot of its tab: static const RedDot tab({.node = "LordPanel.tep5", ...}).
class LordTabPage : public NodeUI {
public:
    // Called each time the player opens the page.
    virtual void refresh() = 0;
    // Returns the help text that the dialog's question mark shows while the page is open.
    virtual std::string getHelp() const = 0;
};
