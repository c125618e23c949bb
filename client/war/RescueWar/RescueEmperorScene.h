#pragma once

#include "RescueWar/RescueMapManager.h"
#include "WarMap/WarMapScene.h"

// Sent when the scene of the rescue war has finished loading.
inline constexpr Event<> resue_emperor_init_finish{"resue_emperor_init_finish"};

// The scene with the map of the rescue war. Protected cities can't be the target of a march, even if they are our own.
class RescueEmperorScene : public WarMapScene {
public:
    void init() override;
    WarMap& getMap() const override { return m_map; }
    void onInvestigateCity(int cityId) override;
    void onCityInfoChanged(const CityChange& change) override {
        WarMapScene::onCityInfoChanged(change);
        refreshTargets();  // the protection of a city may have ended
    }

protected:
    const char* getLayoutFile() const override { return "RescueEmperor/RescueEmperorScene"; }
    std::shared_ptr<WarCityView> makeCity(int cityId) const override;
    std::shared_ptr<WarMapUI> makeOverlay() const override;
    const char* getMarchPanel() const override { return "RescueEmperor.RescuEmbattlePanel"; }
    bool isTarget(const LegionCity& city) const override { return !city.isInProtected(); }
    const Event<>& getLoadedEvent() const override { return resue_emperor_init_finish; }
    bool isRealm() const override { return false; }

private:
    RescueMapManager& m_map = RescueMapManager::instance();
};
