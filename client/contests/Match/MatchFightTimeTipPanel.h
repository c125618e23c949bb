#pragma once

#include <functional>

#include "Dialog.h"

// When the next fight on the match's map begins.
class MatchFightTimeTipPanel : public Dialog {
public:
    struct Args {
        int64_t time = 0;  // in server seconds
        std::function<void()> callback;
        FIELDS(time);
    };
    explicit MatchFightTimeTipPanel(Args args);

protected:
    void initNode() override;

private:
    const int64_t m_time;
};
