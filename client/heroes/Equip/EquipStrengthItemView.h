#pragma once

#include "Equip/WearerView.h"

// A hero with his equipment.
class EquipStrengthItemView : public WearerView {
public:
    explicit EquipStrengthItemView(Handlers handlers);

protected:
    std::shared_ptr<BaseItemModel> getWorn(const Hero& hero, int pos) const override;
};
