#pragma once

#include "Dialog.h"
#include "World/WorldMapManager.h"

// Base class for dialogs about one of the player's cities or a plot in it. The dialog closes when the player loses the
// city or leaves the map.
class WorldCityDialog : public Dialog, public WorldMapObserver {
public:
    struct Args {
        int city = 0, pos = kMainBuild;
        FIELDS(city, pos);
    };
    explicit WorldCityDialog(Args args) : m_args(args) {}

    void onCityChanged(int cityId, bool) override {
        if (cityId == m_args.city) refreshOrClose();
    }
    void onResChanged() override { refreshOrClose(); }
    void onExitWorldMap() override { close(); }

protected:
    const WorldCity* city() const { return worldMap().getCity(m_args.city); }
    void initNode() override {
        observe(worldMap());
        if (city()) refresh();
    }
    virtual void refresh() = 0;  // called only if the city exists

    const Args m_args;

private:
    void refreshOrClose() {
        if (!city() || isClosing()) return;
        if (city()->isMy())
            refresh();
        else
            close();
    }
};
