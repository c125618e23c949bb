#pragma once

#include "RescueWar/RescueMapManager.h"
#include "WarMap/WarMapScene.h"

// The map can be touched.
inline constexpr Event<> resue_emperor_init_finish{"resue_emperor_init_finish"};

// The map of the rescue war. Who is protected can't be marched to, whoever he belongs to.
class RescueEmperorScene : public WarMapScene {
public:
    void init() override;
    WarMap& getMap() const override { return m_map; }
    static const std::vector<WarGround::River>& rivers();
    void onInvestigateCity(int cityId) override;
    void onCityInfoChanged(const CityChange& change) override {
        WarMapScene::onCityInfoChanged(change);
        refreshTargets();  // peace may have ended
    }

protected:
    const char* getLayoutFile() const override { return "RescueEmperor/RescueEmperorScene"; }
    std::shared_ptr<WarCityView> makeCity(int cityId) const override;
    std::shared_ptr<WarMapUI> makeOverlay() const override;
    const char* getMarchPanel() const override { return "RescueEmperor.RescuEmbattlePanel"; }
    bool isTarget(const LegionCity& city) const override { return !city.isInProtected(); }
    const Event<>& getLoadedEvent() const override { return resue_emperor_init_finish; }
    const std::vector<WarGround::River>& getRivers() const override { return rivers(); }

private:
    RescueMapManager& m_map = RescueMapManager::instance();
};
