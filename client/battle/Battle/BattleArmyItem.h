#pragma once

#include "Battle/BattleDataManager.h"
#include "NodeUI.h"

// A row in the list of armies that wait for their fight.
class BattleArmyItem : public NodeUI {
public:
    BattleArmyItem(BattleArmy army, int place);  // `place` counts from 1
    void setArmy(const BattleArmy& army, int place);

protected:
    void initNode() override;

private:
    BattleArmy m_army;
    int m_place;
};
