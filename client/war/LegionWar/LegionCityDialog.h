#pragma once

#include "Dialog.h"
#include "LegionWar/LegionMapManager.h"
#include "Util/Text.h"
#include "platform/Widgets.h"

// Base class for dialogs about one of our cities in the legion war. The dialog is refreshed when the city, the player's
// troops or his stores change. It closes when our legion loses the city, or if the city doesn't exist. initNode() can
// also run without a city.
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
    virtual void refresh() = 0;  // this class calls it only if the city exists
    // Shows the player's ore and the price, and makes the button grey if he has too little.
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
