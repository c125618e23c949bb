#pragma once

#include <functional>
#include <set>

#include "Skills/PsvSoltView.h"

// A hero's card beside his six slots for passive skills. `flipped` puts the card at the right. In layouts:
//   <PsvSide name="source"/> <PsvSide name="target" flipped="1"/>
class PsvSideView : public Node {
public:
    explicit PsvSideView(bool isFlipped) : m_isFlipped(isFlipped) {}
    void init() override;

    // If `hero` is null, the view shows no slots. After letChoose(), it shows a "+" in place of the missing hero.
    void show(const Hero* hero, PsvSoltView::Use use);
    PsvSoltsView& getSolts() const { return need<PsvSoltsView>("solts"); }
    // Lets the player choose a hero for this view. The list leaves out deputies and the heroes in `taken`. Calls
    // `choose` with 0 when the player removes the hero.
    void letChoose(std::function<void(int heroId)> choose, std::function<std::set<int>()> taken);

private:
    const bool m_isFlipped;
    bool m_isChoice = false;
};
