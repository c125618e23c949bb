#pragma once

#include <functional>

#include "Bag/DepotManager.h"
#include "Hero/HeroManager.h"
#include "NodeView.h"

// A hero's card in the list of heroes. It is updated when the hero or his deputies change.
class HeroItemView : public NodeView, public HeroObserver, public DepotObserver {
public:
    explicit HeroItemView(std::function<void(int heroId)> onSelect = nullptr);
    void onEnter() override;
    void setModel(int heroId);
    int getHeroId() const { return m_heroId; }

    void onValuesChanged(int heroId) override;
    void onUpdateHeroState() override { refresh(); }
    void itemUpdate(const RewardList&) override { followSteps(); }

protected:
    void initNode() override;
    void refreshNode() override { refresh(); }

private:
    void refresh();
    void showEquipment(const Hero& hero);
    void showPlace(const Hero& hero);
    void followSteps();
    // Shows an arrow if the hero can get a phase or star, or if HeroSteps::wearsDot() is true. Deputies have no arrow.
    void showNextStep(const Hero& hero);

    std::function<void(int)> m_onSelect;
    int m_heroId = 0;
};
