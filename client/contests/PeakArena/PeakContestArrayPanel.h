#pragma once

#include "LineUp/TeamsPanel.h"
#include "PeakArena/PeakContestManager.h"

// The peak arena's three line-ups that attack, or defend.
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
