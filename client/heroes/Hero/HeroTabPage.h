#pragma once

#include "Hero/HeroManager.h"
#include "NodeUI.h"

// A page of the hero panel. The panel finds it by its module path, so a page joins by being registered:
//
//   class SkillTabNode : public HeroTabPage { ... void show(const Hero& hero) override; };
//   REGISTER_VIEW(SkillTabNode, "PsvSkill.SkillTabNode");
//
// Until then the player is told that it isn't open yet. Its layout is 510 x 432, the size of the tray beside the tabs.
class HeroTabPage : public NodeUI, public HeroObserver {
public:
    // Turns the page to a hero: whenever it is opened, and while it is open and the player pages on.
    virtual void setModel(int heroId) {
        m_heroId = heroId;
        refresh();
    }
    void onEnter() override {
        NodeUI::onEnter();
        observe(HeroManager::instance());
        refresh();
    }
    void onValuesChanged(int heroId) override {
        if (heroId == m_heroId) refresh();
    }

protected:
    // Also whenever something of him has changed.
    virtual void show(const Hero& hero) = 0;
    void refresh() {
        if (const Hero* shown = hero()) show(*shown);
    }
    const Hero* hero() const { return HeroManager::instance().getHero(m_heroId); }  // null before setModel()

    int m_heroId = 0;
};
