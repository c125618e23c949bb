#pragma once

#include "LegionWar/LegionMapManager.h"
#include "WarMap/WarMapScene.h"

// Sent when the scene of the legion war has finished loading.
inline constexpr Event<> legion_init_finish{"legion_init_finish"};

class YunKuangView;

// The scene with the map of the legion war. Carts bring ore from the ore caves to some of the cities until the caves
// are empty.
class LegionScene : public WarMapScene {
public:
    void init() override;
    WarMap& getMap() const override { return m_map; }

    void refreshMapPaoMa(bool small) override;
    void onLegionBoxInfo() override { refreshCitys(); }
    void onLegionJunCeChanged(LegionStrategyType, int cityId) override;

protected:
    const char* getLayoutFile() const override { return "LegionScene/NodeUI/LegionScene"; }
    std::shared_ptr<WarCityView> makeCity(int cityId) const override;
    std::shared_ptr<WarMapUI> makeOverlay() const override;
    const char* getMarchPanel() const override { return "Map.LegionEmbattlePanel"; }
    bool isTarget(const LegionCity& city) const override { return city.isOur() || !city.isInProtected(); }
    const Event<>& getLoadedEvent() const override { return legion_init_finish; }

private:
    void addOreCarts();

    LegionMapManager& m_map = LegionMapManager::instance();
    std::vector<YunKuangView*> m_carts;
};
