#pragma once

#include "Dialog.h"
#include "Expedition/ExpeditionHeroSlotView.h"

// 选择武将: lets the player choose one of several heroes. Each card shows how many soldiers the hero has left.
class ExpeditionHeroChoosePanel : public Dialog {
public:
    struct Args {
        std::vector<ExpeditionTarget> list;
        int64_t selected = 0;                        // 0: none
        std::function<void(int64_t)> selectHandler;  // called with Hero::getUid()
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
