#pragma once

#include <cstdint>

#include "Dialog.h"

// How a ranked match ended.
class MatchBattleEndPanel : public Dialog {
public:
    struct Args {
        int64_t mapId = 0;
    };
    explicit MatchBattleEndPanel(Args) { fileName = "MenuScene/NodeUI/MatchBattleEnd"; }

protected:
    void initNode() override;
};
