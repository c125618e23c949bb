#pragma once

#include "Dialog.h"
#include "Expedition/ExpeditionHeroSlotView.h"

// Lets the player choose one of some heroes, each with what he has left.
class ExpeditionHeroChoosePanel : public Dialog {
public:
    struct Args {
        std::vector<ExpeditionTarget> list;
        int64_t selected = 0;                        // 0: nobody yet
        std::function<void(int64_t)> selectHandler;  // gets the hero's own id
    };
    explicit ExpeditionHeroChoosePanel(Args args) : m_args(std::move(args)) {
        fileName = "MenuScene/NodeUI/RuinsChooseHero";
    }

protected:
    void initNode() override;

private:
    void refresh();
    Args m_args;
};
