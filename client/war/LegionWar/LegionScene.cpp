/*
 * Adds to the general war map scene what the legion war needs: its city views, its overlay and the
 * ore carts. init lets the base class set up the scene first and then adds a task that creates the
 * carts from the map's data and the layout's nodes. The pointers in m_carts don't own the carts,
 * which belong to the node tree.
 */
#include "LegionWar/LegionScene.h"

#include "LegionWar/LegionCityView.h"
#include "LegionWar/LegionUI.h"
#include "LegionWar/YunKuangView.h"
#include "Metadatas/ArgConfig.h"
#include "platform/Art.h"

REGISTER_SCENE(LegionScene, "Map.LegionScene");

void LegionScene::init() {
    WarMapScene::init();
    setType(SceneType::kLegionScene);
    addTask([this] { addOreCarts(); });
}

std::shared_ptr<WarCityView> LegionScene::makeCity(int cityId) const {
    return create<LegionCityView>(LegionCityView::Args{m_map.getMapType(), cityId});
}
std::shared_ptr<WarMapUI> LegionScene::makeOverlay() const { return create<LegionUI>(); }

void LegionScene::addOreCarts() {
    // Each pair is the number of a cave and the id of the city that its carts go to. The layout
    // needs a node "ore_hole" for each of the caves 1 to 8.
    constexpr std::pair<int, int> kWays[] = {{1, 108}, {1, 22}, {2, 66}, {2, 32},  {3, 5},   {4, 39},
                                             {5, 75},  {5, 65}, {6, 99}, {6, 131}, {7, 104}, {8, 98}};
    if (!m_map.isInit()) return;
    const auto [smallEnd, end] = m_map.getKuangdongTime();
    const int64_t now = serverTime();
    const std::vector<double> small = ArgConfig::getList("legion_war_small_ore_hole");
    for (const auto& [hole, city] : kWays) {
        Node &from = need("ore_hole" + std::to_string(hole)), &to = *getCityNode(city);
        // Some caves have two ways, so the picture is added just for the first one. This comes
        // before the check of the time, so a cave keeps its picture when it is empty.
        if (from.getChildren().empty()) from.add(std::make_shared<Art>("mine")).setScale(kFigures);
        const bool isSmall = std::ranges::count(small, city) > 0;
        if (now >= (isSmall ? smallEnd : end)) continue;
        m_carts.push_back(
            &m_csNode->add(create<YunKuangView>(YunKuangView::Args{from.getBoundingBox().getCenterXY(),
                                                                   to.getBoundingBox().getCenterXY(), isSmall}),
                           kTroops));
    }
}

void LegionScene::refreshMapPaoMa(bool small) {
    std::erase_if(m_carts, [small](YunKuangView* cart) {
        if (cart->isSmall() == small) cart->removeFromParent();
        return cart->isSmall() == small;
    });
}

void LegionScene::onLegionJunCeChanged(LegionStrategyType, int cityId) {
    refreshCity(cityId);
    if (cityId > 0) refreshTargets();  // some legion strategies open or close ways
}
