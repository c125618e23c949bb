#pragma once

#include <vector>

#include "Fates/HeroFate.h"
#include "View.h"

// One of the things that a fate hangs on: a hero, a troop, or what the owner wears.
class FateHeroView : public View {
public:
    void init() override;
    void setModel(const FateCondition& condition);
    // The thread from the one before it.
    void join(bool isFirst, bool isLit);

    // Fills a Row with all of a fate's, the owner first.
    static void showAll(Node& row, const HeroFate& fate);

private:
    void showHero(const FateCondition& condition, bool isThere);
    void showItem(const FateCondition& condition, bool isThere);
    void showTroop(const FateCondition& condition);
};
