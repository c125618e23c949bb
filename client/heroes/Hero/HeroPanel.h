#pragma once

#include <nlohmann/json.hpp>
#include <string>
#include <vector>

#include "Dialog.h"
#include "Hero/HeroManager.h"

// HeroPanel shows another hero, or the same one with other values. Used by the red dots of its tabs.
inline constexpr Event<int> hero_panel_changed{"hero_panel_changed"};

// Sent when the player goes to the expedition (遗迹) from the dialog that describes a tactics item.
inline constexpr Event<> tactics_goto_get{"tactics_goto_get"};

class AttrListNode;

// The dialog for one hero (武将). It shows his card or his attributes, and tabs for his growth, skills, troops,
// deputies, fates, refinement and tactics. Two arrows switch to the previous and the next hero.
class HeroPanel : public Dialog, public HeroObserver {
public:
    struct Args {
        // The hero type. 0: the first hero in `heroList`. If that is empty, the panel looks for one of the strongest
        // heroes who can improve on the tab now, and then for any hero who can use the tab.
        int heroId = 0;
        std::string tab = "equip";  // equip, skill, armType, legion, fate, refine or tactics
        std::string step;           // points, equip or treasure: the default hero should be able to do this now
        std::vector<int> heroList;  // the heroes that the arrows show; by default the player's heroes
        // A dialog that opens on top of this one.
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
    // Returns the hero in the open panel. Null if no panel is open or the player doesn't own the hero.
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
