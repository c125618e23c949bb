#pragma once

#include "NodeUI.h"

// A page of the hero panel. The panel finds it by its module path, so a page joins by being registered:
//
//   class SkillTabNode : public HeroTabPage { ... void setModel(int heroId) override; };
//   REGISTER_VIEW(SkillTabNode, "Hero.SkillTabNode");
//
// Until then the player is told that it isn't open yet. Its layout is 510 x 432, the size of the tray beside the tabs.
class HeroTabPage : public NodeUI {
public:
    // Turns the page to a hero: whenever it is opened, and while it is open and the player pages on.
    virtual void setModel(int heroId) = 0;
};
