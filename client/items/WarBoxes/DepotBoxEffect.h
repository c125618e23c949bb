#pragma once

#include "Dialog.h"

// An animation after a match: the best war box (宝箱) that the player won flies into the bag.
class DepotBoxEffect : public Dialog {
public:
    struct Args {
        int level = 0;  // quality of the war box
        FIELDS(level);
    };
    explicit DepotBoxEffect(Args args) : m_level(args.level) { maskOpacity = 0; }

protected:
    void onOpen() override;

private:
    const int m_level;
};
