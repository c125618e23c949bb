#pragma once

#include "Battle/BattleDataManager.h"
#include "NodeUI.h"

// A row of the armies that wait for their turn.
class BattleArmyItem : public NodeUI {
public:
    BattleArmyItem(BattleArmy army, int place);  // counted from 1
    void setArmy(const BattleArmy& army, int place);

protected:
    void initNode() override;

private:
    BattleArmy m_army;
    int m_place;
};
