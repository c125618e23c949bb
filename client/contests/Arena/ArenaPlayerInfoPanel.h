#pragma once

#include "Arena/BasePlayer.h"
#include "Dialog.h"

// Shows another lord of the arena: his rank, his legion and his line-up.
class ArenaPlayerInfoPanel : public Dialog {
public:
    struct Args {
        BasePlayer player;
    };
    explicit ArenaPlayerInfoPanel(Args args = {});

protected:
    void initNode() override;

private:
    const Args m_args;
};
