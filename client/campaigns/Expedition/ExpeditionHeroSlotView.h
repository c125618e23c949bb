#pragma once

#include <functional>

#include "Expedition/ExpeditionUtil.h"
#include "NodeView.h"

class ProgressBar;

// Shows how many soldiers a hero or a guard has left; `hp` is a share from 0 to 1.
void showHpLeft(ProgressBar& bar, double hp);

// The card of a hero with his remaining soldiers, or the card of a guard. With a Choice, the player can select it:
//
//   showRows<ExpeditionHeroSlotView>(need("list"), heroes, m_choice);
class ExpeditionHeroSlotView : public NodeView {
public:
    struct Choice {
        std::function<void(const ExpeditionTarget&)> choose;
        std::function<bool(const ExpeditionTarget&)> isChosen;
        bool showsPower = false;  // shows the fight power below the card; the list needs room for it
    };
    ExpeditionHeroSlotView() : ExpeditionHeroSlotView(Choice()) {}
    explicit ExpeditionHeroSlotView(Choice choice) : m_choice(std::move(choice)) {
        fileName = "MenuScene/NodeUI/RuinsMainHero";
    }
    void setModel(const ExpeditionTarget& target);

protected:
    void initNode() override;

private:
    void showHp(double hp, double seenHp);
    const Choice m_choice;
    std::optional<ExpeditionTarget> m_target;
};
