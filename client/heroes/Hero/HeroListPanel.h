#pragma once

#include <array>
#include <memory>
#include <vector>

#include "Dialog.h"
#include "Hero/HeroManager.h"
#include "Queues/HeroListManager.h"

// The list of the player's heroes (武将), with the saint level (武圣) above it. The player can choose a hero queue, and
// whether the list contains deputies.
class HeroListPanel : public Dialog, public HeroObserver, public HeroListObserver {
public:
    HeroListPanel() { fileName = "GameScene/NodeUI/HeroList"; }

    void onObtainHero(const std::vector<int>&) override { refresh(); }
    void onDeputyChanged(int) override { refresh(); }
    void onUpdateHeroState() override;
    void onSaintHeroInfoChange(int64_t old, int64_t power) override;
    void onUpgradeSaintLev() override;
    void onPickupSaintLevReward() override { refreshSaint(); }
    void onGetListInfo() override { refresh(); }
    void onOpenList(int) override { refreshQueues(); }
    void onEditList(int index) override;

protected:
    void initNode() override;
    void initListener() override;

private:
    void initSwitch(const char* name, bool (HeroManager::*isOn)() const, void (HeroManager::*set)(bool));
    std::vector<int> shownHeroes() const;
    void refresh();
    void refreshSaint();
    void refreshQueues();
    void showQueues(bool shown);
    void selectQueue(int index);

    std::vector<int> m_shown;       // the heroes in the order of the rows
    bool m_waitsForStates = false;  // true while the list waits for the server to send the heroes' states
};
