#pragma once

#include "Dialog.h"
#include "LegionWar/LegionMapManager.h"
#include "Util/Text.h"
#include "platform/Widgets.h"

// Base of the dialogs of one of our cities in the legion war: they follow the city, the player's troops and his stores,
// and close when the city is lost or isn't there. initNode() may run without it.
class LegionCityDialog : public Dialog, public WarMapObserver {
public:
    void onEnter() override {
        Dialog::onEnter();
        if (!getCity()) close();
    }
    void initListener() override {
        observe(legionWar());
        follow();
    }
    void onCityInfoChanged(const CityChange& change) override {
        if (change.cityId != m_cityId) return;
        if (getCity() && !getCity()->isOur()) return close();
        follow();
    }
    void onUpdateTroop(int64_t id) override {
        const LegionTroop* troop = legionWar().getTroop(id);
        if (troop && troop->isMy()) follow();
    }
    void onDeleteTroop(int64_t) override { follow(); }
    void onLegionResChanged(LegionMapResType) override { follow(); }
    void onGeRenInfoChanged() override { follow(); }
    void onGetLegionMapInfo() override { follow(); }

protected:
    explicit LegionCityDialog(int cityId) : m_cityId(cityId) {}
    const LegionCity* getCity() const { return legionWar().getCity(m_cityId); }
    virtual void refresh() = 0;  // only while there is the city
    // The player's ore beside what something takes, and whether its button works.
    void showOre(const std::string& label, const std::string& button, int64_t cost) {
        const int64_t ore = legionWar().getRes(LegionMapResType::kOre);
        need<Label>(label).setRichText((ore >= cost ? "<A7>" : "<R0>") + Text::formatCount(ore) + "<A0>/" +
                                       Text::formatCount(cost));
        need<Button>(button).setEnabledLook(ore >= cost);
    }

    const int m_cityId;

private:
    void follow() { getCity() ? refresh() : close(); }
};
