#pragma once

#include "Dialog.h"
#include "LineUp/TeamExchange.h"
#include "PeakArena/PeakContestManager.h"

// The player's three line-ups that defend him, or attack: their order can be changed, and their heroes.
class PeakContestDefensePanel : public Dialog, public PeakContestObserver {
public:
    struct Args {
        TroopType type = TroopType::Defened;
        FIELDS(type);
    };
    explicit PeakContestDefensePanel(Args args);

protected:
    void initNode() override;
    void updateTroopData(TroopType type) override;

private:
    void readTroops();
    void refresh();

    const TroopType m_type;
    TroopList m_troops;  // a draft: it becomes known by being saved
    TeamExchange m_exchange;
};
