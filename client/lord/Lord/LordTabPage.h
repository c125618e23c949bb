#pragma once

#include "NodeUI.h"

// A page of the lord's panel, 868 x 432. The panel finds it by its module path, so a page joins by being registered:
//
//   class DrumTab : public LordTabPage { ... void refresh() override; std::string getHelp() const override; };
//   REGISTER_VIEW(DrumTab, "Drum.DrumTab");
//
// Its red dot is its own, too: static const RedDot tab({.node = "LordPanel.tep5", ...}).
class LordTabPage : public NodeUI {
public:
    // Whenever the page is opened.
    virtual void refresh() = 0;
    // What the panel's question mark explains while the page is open.
    virtual std::string getHelp() const = 0;
};
