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

    // Returns the `check` of a question about a price of the city. The price can rise while the question is open, for
    // example because another member of the legion pays for the same.
    std::function<bool()> makePriceCheck(int64_t asked, std::function<int64_t(const LegionCity&)> getPrice) const {
        return [id = m_cityId, asked, getPrice = std::move(getPrice)] {
            const LegionCity* city = legionWar().getCity(id);
            const int64_t price = city && city->isOur() ? getPrice(*city) : 0;
            if (price > asked) g_scene->showTipByKey("11531");
            return price > 0 && price <= asked;
        };
    }

    const int m_cityId;

private:
    void follow() { getCity() ? refresh() : close(); }
};
