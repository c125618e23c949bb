#pragma once

#include <functional>
#include <set>

#include "Skills/PsvSoltView.h"

// A hero's card beside his six slots, on stone. In layouts, with the card at the left or at the right:
//   <PsvSide name="source"/> <PsvSide name="target" flipped="1"/>
class PsvSideView : public Node {
public:
    explicit PsvSideView(bool isFlipped) : m_isFlipped(isFlipped) {}
    void init() override;

    // Null: the place is empty.
    void show(const Hero* hero, PsvSoltView::Use use);
    PsvSoltsView& getSolts() const { return need<PsvSoltsView>("solts"); }
    // Lets the player fill the empty place with one of his heroes, but for those that are taken, and empty it again: 0.
    void letChoose(std::function<void(int heroId)> choose, std::function<std::set<int>()> taken);

private:
    const bool m_isFlipped;
    bool m_isChoice = false;
};
