#pragma once

#include "Beasts/GodBeastManager.h"
#include "NodeUI.h"

// A tab of the dialog that improves a mythical beast (神兽): either its level or its stars.
class BeastGrowthTab : public NodeUI {
public:
    void setModel(int beastId);
    // Plays an effect over the changed values after the level or the stars have risen.
    virtual void celebrate() = 0;

protected:
    virtual void show(const GameBeast& beast) = 0;
    const GameBeast* getBeast() const { return GodBeastManager::instance().getBeast(m_beastId); }
    int m_beastId = 0;
};
