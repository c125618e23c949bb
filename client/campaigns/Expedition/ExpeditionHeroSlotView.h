#pragma once

#include <functional>

#include "Expedition/ExpeditionUtil.h"
#include "NodeView.h"

class ProgressBar;

// What is left of a hero's or a guard's men.
void showHpLeft(ProgressBar& bar, double hp);

// The card of a hero with what he has left, or of a guard. Given a choice, it can be tapped:
//
//   showRows<ExpeditionHeroSlotView>(need("list"), heroes, m_choice);
class ExpeditionHeroSlotView : public NodeView {
public:
    struct Choice {
        std::function<void(const ExpeditionTarget&)> choose;
        std::function<bool(const ExpeditionTarget&)> isChosen;
        bool showsPower = false;  // below each, where the list has room for it
    };
    ExpeditionHeroSlotView() : ExpeditionHeroSlotView(Choice()) {}
    explicit ExpeditionHeroSlotView(Choice choice) : m_choice(std::move(choice)) {
        fileName = "MenuScene/NodeUI/RuinsMainHero";
    }
    void setModel(const ExpeditionTarget& target);

protected:
    void initTouchEvent() override;

private:
    void showHp(double hp, double seenHp);
    const Choice m_choice;
    std::optional<ExpeditionTarget> m_target;
};
