#pragma once

#include "Equip/WearerView.h"

// A row in the list of heroes in EquipStrengthPanel: a hero with his equipment.
class EquipStrengthItemView : public WearerView {
public:
    explicit EquipStrengthItemView(Handlers handlers);

protected:
    std::shared_ptr<BaseItemModel> getWorn(const Hero& hero, int pos) const override;
};
