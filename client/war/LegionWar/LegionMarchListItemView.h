#pragma once

#include "NodeView.h"
#include "WarMap/WarMap.h"

// A march of the player in the march list: start, target, heroes and remaining time. He can accelerate the march for
// diamonds.
class LegionMarchListItemView : public NodeView, public WarMapObserver {
public:
    LegionMarchListItemView();
    void onEnter() override;
    void setModel(int64_t marchId);
    void onUpdateMarch(int64_t id) override { follow(id); }
    void onMarchAddSpeed(int64_t id) override { follow(id); }
    void onUpdateTroop(int64_t) override { refreshNode(); }
    void onCityInfoChanged(const CityChange&) override;

protected:
    void initNode() override;
    void refreshNode() override;

private:
    void follow(int64_t id) {
        if (id == m_marchId) refreshNode();
    }
    void refreshTime();
    void speedUp() const;
    int64_t m_marchId = 0;
};
