#pragma once

#include <functional>

#include "Bag/DepotManager.h"
#include "Hero/HeroManager.h"
#include "NodeView.h"

// A card of the hero list. It follows its hero and his deputies.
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
    void initTouchEvent() override;
    void refreshNode() override { refresh(); }

private:
    void refresh();
    void showEquipment(const Hero& hero);
    void showPlace(const Hero& hero);
    void followSteps();
    void showNextStep(const Hero& hero);  // marks who can take it now: the strongest any step, the others a star

    std::function<void(int)> m_onSelect;
    int m_heroId = 0;
};
