#pragma once

#include "Bag/DepotManager.h"
#include "Beasts/GodBeastManager.h"
#include "NodeUI.h"

// One way in which a beast grows: a page of the growth dialog. What it costs follows the bag.
class BeastGrowthTab : public NodeUI, public DepotObserver {
public:
    void onEnter() override;
    void itemUpdate(const RewardList&) override { refresh(); }

    void setModel(int beastId);
    // It has risen: a flash runs over what has changed.
    virtual void celebrate() = 0;

protected:
    virtual void show(const GameBeast& beast) = 0;
    const GameBeast* getBeast() const { return GodBeastManager::instance().getBeast(m_beastId); }
    int m_beastId = 0;

private:
    void refresh();
};
