#pragma once

#include "Dialog.h"

// The best war box of a match flies into the bag.
class DepotBoxEffect : public Dialog {
public:
    struct Args {
        int level = 0;  // its quality
        FIELDS(level);
    };
    explicit DepotBoxEffect(Args args) : m_level(args.level) { maskOpacity = 0; }

protected:
    void onOpen() override;

private:
    const int m_level;
};
