#pragma once

#include <nlohmann/json.hpp>
#include <string>
#include <vector>

#include "Dialog.h"
#include "Hero/HeroManager.h"

// Another hero stands in the panel, or the same with other values: for the dots of its tabs.
inline constexpr Event<int> hero_panel_changed{"hero_panel_changed"};

class AttrListNode;

// One hero: his card or his attributes, and in tabs all that makes him stronger. Two arrows page on to the next ones.
class HeroPanel : public Dialog, public HeroObserver {
public:
    struct Args {
        int heroId = 0;             // by default the strongest whom the tab serves
        std::string tab = "equip";  // skill, armType, legion, fate, refine, tactics
        std::string step;           // points, equip, treasure: of all that serves him on the tab only this
        std::vector<int> heroList;  // whom the arrows show; by default all, the best first
        // Another dialog that opens over this one.
        struct {
            std::string name;
            nlohmann::json arg;
            FIELDS(name, arg);
        } openDialog;
        FIELDS(heroId, tab, step, heroList, openDialog);
    };
    explicit HeroPanel(Args args);
    void onEnter() override;
    void onExit() override;
    int getHeroId() const { return m_heroId; }
    // Of the open panel, if the player owns him: whom its dots are about.
    static const Hero* getShownHero();

    void onValuesChanged(int heroId) override;
    void onUpgradeStarLv(int heroId) override;
    void onUpgradeQuality(int heroId) override;
    void onUpgradeLevel(int heroId) override;

protected:
    void initNode() override;
    void initListener() override;
    void onAddTabNode(Node& page, const std::string& name) override;
    void onTabNodeSwitchIn(Node& page, const std::string& name) override;

private:
    void initTabs();
    bool serves(const Hero& hero) const;
    std::string lockOf(const std::string& tab) const;
    void page(int step);
    void switchAttributes();
    void openReset();
    void playVoice();
    void refresh();

    Args m_args;
    int m_heroId = 0, m_shownHero = 0;
    int m_voice = 0;
    AttrListNode* m_attributes = nullptr;
};
