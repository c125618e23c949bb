#pragma once

#include "Dialog.h"
#include "LineUp/TeamExchange.h"
#include "PeakArena/PeakContestManager.h"
#include "proto/SuperCompete.pb.h"

// Before a challenge: which of the player's line-ups meets which of the other lord's. He can change their order and
// their heroes, and begins the fights.
class PeakContestDefenseFightPanel : public Dialog, public PeakContestObserver {
public:
    struct Args {
        msg::msgsupercompete player;  // whom he challenges
    };
    explicit PeakContestDefenseFightPanel(Args args = {});

protected:
    void initNode() override;
    void updateTroopData(TroopType type) override;

private:
    void showOther();
    void readTroops();
    void refresh();
    void fight();
    void save();

    const msg::msgsupercompete m_player;
    TroopList m_troops;  // a draft: it becomes known by being saved
    TeamExchange m_exchange;
};
