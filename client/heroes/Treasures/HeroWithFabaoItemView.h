#pragma once

#include "Equip/WearerView.h"

// A row with a hero, his treasure and the skill of the treasure.
class HeroWithFabaoItemView : public WearerView {
public:
    explicit HeroWithFabaoItemView(Handlers handlers);

protected:
    std::shared_ptr<BaseItemModel> getWorn(const Hero& hero, int pos) const override;
    void refreshNode() override;
};
