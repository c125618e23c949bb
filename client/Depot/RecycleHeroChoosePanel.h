#pragma once

#include <functional>

#include "Dialog.h"

// The player's heroes, deputies left out, for the slot of the one that is reborn.
class RecycleHeroChoosePanel : public Dialog {
public:
    struct Args {
        std::function<void(int heroId)> selectHandler;
    };
    explicit RecycleHeroChoosePanel(Args args) : m_args(std::move(args)) {
        fileName = "MenuScene/NodeUI/RebornChooseHero";
    }

protected:
    void initNode() override;

private:
    Args m_args;
};
