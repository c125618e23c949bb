#pragma once

#include "Dialog.h"
#include "LineUp/TeamExchange.h"
#include "PeakArena/PeakContestManager.h"

// Shows the player's three line-ups for defence or attack. He can change their order and their heroes.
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
    TroopList m_troops;  // a draft until the player saves
    TeamExchange m_exchange;
};
