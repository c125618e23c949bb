#pragma once

#include <functional>

#include "Dialog.h"

// How long a legion's war still lasts, and whose the capital is by now.
class LegionWarSpecificActivityPanel : public Dialog {
public:
    struct Args {
        std::function<std::string()> getOwner;  // the legion's name, empty for nobody
    };
    explicit LegionWarSpecificActivityPanel(Args args) : m_args(std::move(args)) {
        fileName = "LegionScene/NodeUI/LegionWarSpecificActivity";
    }
    void onEnter() override;

private:
    void refresh();
    const Args m_args;
};
