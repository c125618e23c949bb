/*
 * Draws the skill icon of a treasure from two stored numbers, the item id and the star count. Both
 * setters end in the same drawing code, and a later tap works out the skill again from the stored
 * numbers, so the list that opens belongs to the icon on screen. The element registered here lets
 * layouts create the view.
 */
#include "Treasures/FabaoSkillView.h"

#include <nlohmann/json.hpp>

#include "Figures/SkillCell.h"
#include "Hero/HeroDisplay.h"
#include "Item/ItemUtil.h"
#include "Scene.h"
#include "Serialize.h"
#include "Treasures/FabaoManager.h"
#include "platform/Label.h"
#include "platform/Layout.h"
#include "platform/LayoutElement.h"

static const Layout::NewElement fabaoSkillElement("FabaoSkill", [](LayoutElement& e) {
    return create<FabaoSkillView>(e.number("size", 66), e.flag("beside"));
});

FabaoSkillView::FabaoSkillView(float size, bool isLevelBeside) : m_size(size), m_isLevelBeside(isLevelBeside) {
    fileName = "GameScene/NodeUI/SpecialSkill";
}

void FabaoSkillView::initNode() {
    constexpr float kGap = 12;
    setContentSize({m_size, m_size});
    need<SkillCell>("icon").setCellSize(m_size);
    if (m_isLevelBeside) need("plate").setPlacement({.left = m_size + kGap});
    // The touch isn't swallowed, so the row behind the icon also receives the tap.
    setTouch({.onEnded = [this](const Touch&) { showLevels(); }, .isSwallow = false, .isScale = false});
}

// For a treasure that the player doesn't own, nothing is redrawn and the view keeps what it showed
// before.
void FabaoSkillView::setFabao(int64_t fabaoUid) {
    if (const Fabao* fabao = FabaoManager::instance().getFabao(fabaoUid))
        setFabaoData(fabao->getItemId(), fabao->getStarLevel());
}

void FabaoSkillView::setFabaoData(int fabaoItemId, int starLevel) {
    m_itemId = fabaoItemId;
    m_star = starLevel;
    showFabaoSkill();
}

void FabaoSkillView::showFabaoSkill() {
    const int skillId = FabaoUtil::getFabaoSkillId(m_itemId, m_star), quality = ItemUtil::getQuality(m_itemId);
    auto& icon = need<SkillCell>("icon");
    if (skillId > 0)
        icon.show(FabaoUtil::getSkillName(skillId), quality,
                  getSkillIcon(FabaoUtil::getFabaoSkillIconId(m_itemId, m_star)));
    else
        icon.showEmpty(quality);
    // Exactly one of the lock and the level plate is visible.
    need("lock").setVisible(skillId <= 0);
    need("plate").setVisible(skillId > 0);
    // The last digit of the skill id is its level, so id 1234 gives LV.4. Without a skill the text
    // isn't seen, because the plate is hidden.
    need<Label>("plate.level").setString("LV." + std::to_string(skillId % 10));
}

void FabaoSkillView::showLevels() {
    const int skillId = FabaoUtil::getFabaoSkillId(m_itemId, m_star);
    if (skillId <= 0) {
        g_scene->showTipByKey("fabao_skill_none");
        return;
    }
    // After hideActivationState(), `reached` stays 0, so the dialog highlights no line.
    const auto [lines, reached] = FabaoUtil::getSkillDescriptionList(m_itemId, skillId, m_hidesStars);
    g_scene->openDialog("Fabao.FabaoSkillInfoPanel", {{"skillName", FabaoUtil::getSkillName(skillId)},
                                                      {"skillDescriptionList", lines},
                                                      {"highlightIndex", reached}});
}
