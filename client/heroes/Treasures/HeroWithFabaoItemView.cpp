/*
 * Supplies the treasure for the common row of a hero and his equipment, and adds the treasure's
 * skill to it. The base class draws the rest.
 */
#include "Treasures/HeroWithFabaoItemView.h"

#include "Bag/ItemModel.h"
#include "Hero/HeroManager.h"
#include "Item/ItemNode.h"
#include "Treasures/FabaoManager.h"
#include "Treasures/FabaoSkillView.h"

HeroWithFabaoItemView::HeroWithFabaoItemView(Handlers handlers)
    : WearerView("GameScene/NodeUI/TreasureHero", {"fabao"}, std::move(handlers)) {}

std::shared_ptr<BaseItemModel> HeroWithFabaoItemView::getWorn(const Hero& hero, int pos) const {
    const Fabao* fabao = FabaoManager::instance().getFabao(hero.getFabaoUid(pos));
    // Null means that the hero wears no treasure at this position.
    return fabao ? fabao->asItem() : nullptr;
}

void HeroWithFabaoItemView::refreshNode() {
    WearerView::refreshNode();
    const Hero* hero = HeroManager::instance().getHero(m_info.heroId);
    // A missing hero and a hero without a treasure are handled alike: the skill is hidden.
    const Fabao* fabao = hero ? FabaoManager::instance().getFabao(hero->getFabaoUid()) : nullptr;
    need("skill").setVisible(fabao != nullptr);
    if (fabao) need<FabaoSkillView>("skill.icon").setFabao(fabao->getUid());
}
