#pragma once

#include "Equip/WearerView.h"

// A hero with his treasure and its skill.
class HeroWithFabaoItemView : public WearerView {
public:
    explicit HeroWithFabaoItemView(Handlers handlers);

protected:
    std::shared_ptr<BaseItemModel> getWorn(const Hero& hero, int pos) const override;
    void refreshNode() override;
};
