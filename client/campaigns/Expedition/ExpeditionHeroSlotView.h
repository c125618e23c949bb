#pragma once

#include <functional>

#include "Expedition/ExpeditionUtil.h"
#include "NodeView.h"

// The card of a hero with what he has left, or of a guard. Given a choice, it can be tapped:
//
//   showRows<ExpeditionHeroSlotView>(need("list"), heroes, m_choice);
class ExpeditionHeroSlotView : public NodeView {
public:
    struct Choice {
        std::function<void(const ExpeditionTarget&)> choose;
        std::function<bool(const ExpeditionTarget&)> isChosen;
    };
    explicit ExpeditionHeroSlotView(Choice choice = {}) : m_choice(std::move(choice)) {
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
