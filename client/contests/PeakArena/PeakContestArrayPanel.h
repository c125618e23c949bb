#pragma once

#include "LineUp/TeamsPanel.h"
#include "PeakArena/PeakContestManager.h"

// The editor for the player's three line-ups in the peak arena, for attack or for defence.
class PeakContestArrayPanel : public TeamsPanel {
public:
    struct Args {
        TroopType type = TroopType::Defened;
        FIELDS(type);
    };
    explicit PeakContestArrayPanel(Args args);

protected:
    TroopList getTroopSource() const override { return peakArena().getMyTroop(m_args.type); }
    void saveTroops(const TroopList& troops) override { peakArena().reqSaveTroopData(m_args.type, troops); }

private:
    const Args m_args;
};
