#pragma once

#include "Dialog.h"
#include "LineUp/TeamExchange.h"
#include "PeakArena/PeakContestManager.h"
#include "proto/SuperCompete.pb.h"

// Shown before a challenge (对阵): which of the player's line-ups fights against which line-up of the other lord. The
// player can change the order and the heroes, and starts the fights.
class PeakContestDefenseFightPanel : public Dialog, public PeakContestObserver {
public:
    struct Args {
        msg::msgsupercompete player;  // the lord who is challenged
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
    TroopList m_troops;  // a draft; sent to the server by save()
    TeamExchange m_exchange;
};
