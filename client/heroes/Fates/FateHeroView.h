#pragma once

#include <vector>

#include "Fates/HeroFate.h"
#include "View.h"

// The icon of a fate's condition: a hero, a troop type, or an item that the owner of the fate must wear.
class FateHeroView : public View {
public:
    void init() override;
    void setModel(const FateCondition& condition);
    // Shows the line from the previous icon, bright if `isLit`. The first icon has no line.
    void join(bool isFirst, bool isLit);

    // Fills a Row with the icons of all conditions. The owner of the fate is the first one.
    static void showAll(Node& row, const HeroFate& fate);

private:
    void showHero(const FateCondition& condition, bool isThere);
    void showItem(const FateCondition& condition, bool isThere);
    void showTroop(const FateCondition& condition);
};
