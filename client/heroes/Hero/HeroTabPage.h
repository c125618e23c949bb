#pragma once

#include "Hero/HeroManager.h"
#include "NodeUI.h"

// Base class of the tabs in HeroPanel. The panel finds a tab by its class name, which the table in HeroPanel.cpp
// contains:
//
//   class SkillTabNode : public HeroTabPage { ... void show(const Hero& hero) override; };
//   REGISTER_VIEW(SkillTabNode, "PsvSkill.SkillTabNode");
//
// If a tab isn't registered, a tip tells the player that it is not open yet. The layout of a tab has the size 510 x
// 432.
class HeroTabPage : public NodeUI, public HeroObserver {
public:
    // Shows another hero. Called when the tab is opened, and when the player switches to another hero.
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
    // Updates the tab. Called when the tab shows another hero, and when the hero has changed.
    virtual void show(const Hero& hero) = 0;
    void refresh() {
        if (const Hero* shown = hero()) show(*shown);
    }
    const Hero* hero() const { return HeroManager::instance().getHero(m_heroId); }  // null before setModel()

    int m_heroId = 0;
};
