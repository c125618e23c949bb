/*
 * Adapts the shared cultivation dialog to treasures by supplying its three tabs, its list of
 * heroes, its bag and its actions on slots. The constructor only stores the uid to open with;
 * initNode turns it into a choice. Choosing or taking off a treasure only sends a request to
 * HeroManager. The lists and the open tab are refreshed later, when the observed managers report a
 * change.
 */
#include "Treasures/FabaoCultivatePanel.h"

#include <algorithm>
#include <tuple>

#include "Bag/ItemModel.h"
#include "Equip/EquipChoosePanel.h"
#include "Treasures/FabaoCultivateJingLianView.h"
#include "Treasures/FabaoCultivateUpgradeLevelView.h"
#include "Treasures/FabaoCultivateUpgradeStarView.h"
#include "Treasures/HeroWithFabaoItemView.h"
#include "Util/FindIn.h"

REGISTER_DIALOG(FabaoCultivatePanel, "Fabao.FabaoCultivatePanel");

FabaoCultivatePanel::FabaoCultivatePanel(Args args)
    : CultivatePanel("GameScene/NodeUI/TreasureMain",
                     {{"FabaoCultivateUpgradeLevelView", "equip_tab_level", make<FabaoCultivateUpgradeLevelView>},
                      {"FabaoCultivateJingLianView", "fabao_tab_refine", make<FabaoCultivateJingLianView>},
                      {"FabaoCultivateUpgradeStarView", "fabao_tab_star", make<FabaoCultivateUpgradeStarView>}},
                     "fabao_choose_hint", args.sourceType, 1) {
    m_choice.uid = args.fabaoUid;
}

void FabaoCultivatePanel::initNode() {
    observe(FabaoManager::instance());
    observe(HeroManager::instance());
    const Fabao* fabao = FabaoManager::instance().getFabao(m_choice.uid);
    const Hero* wearer = fabao ? HeroManager::instance().getHeroByUid(fabao->getHeroUid()) : nullptr;
    // A worn treasure is chosen through the slot of its wearer, an unworn one by its uid alone,
    // and a uid without a treasure empties the choice. This has to be settled before the base
    // class's initNode runs.
    if (!fabao) m_choice = {};
    if (wearer) m_choice = slotOf(wearer->getId(), FabaoPos::kFirst);
    CultivatePanel::initNode();
}

std::vector<int> FabaoCultivatePanel::getHeroIds(bool wearersOnly) const {
    const auto isListed = [wearersOnly](const Hero& hero) { return !wearersOnly || hero.isWearFabao(); };
    auto heroes = HeroManager::instance().getAllHeroGotWithSort(isListed);
    // Since false sorts before true and the numbers are negated, wearers come first, then higher
    // quality, then higher fighting power. A wearer of quality 3 stands before a hero of quality 5
    // without a treasure. The id settles ties.
    std::ranges::sort(heroes, {}, [](const Hero* hero) {
        return std::tuple(!hero->isWearFabao(), -hero->getQuality(), -hero->getFightPower(), hero->getId());
    });
    std::vector<int> ids;
    for (const Hero* hero : heroes) ids.push_back(hero->getId());
    return ids;
}

std::vector<std::shared_ptr<BaseItemModel>> FabaoCultivatePanel::getBag() const {
    const auto items = FabaoManager::instance().getAllUnequippedFabaoItemList();
    std::vector<std::shared_ptr<BaseItemModel>> sorted(items.begin(), items.end());
    // The sort function ignores the uid, so treasures of the same kind with equal stars compare as
    // equal. The stable sort keeps them in the order of the manager's list.
    std::ranges::stable_sort(sorted, [](const auto& a, const auto& b) { return FabaoUtil::fabaoSortFunc(*a, *b); });
    return sorted;
}

std::shared_ptr<WearerView> FabaoCultivatePanel::createHeroRow(WearerView::Handlers handlers) const {
    return create<HeroWithFabaoItemView>(std::move(handlers));
}

void FabaoCultivatePanel::openChooser(int heroId, int pos) {
    if (!FabaoManager::checkOpen()) return;
    openDialog<EquipChoosePanel>(
        {.pos = pos, .type = ItemCommonType::kFaBao, .selectHandler = [this, heroId, pos](int64_t uid) {
             // Noted before the request goes out, so that it is in place when the answer arrives.
             m_given = {heroId, pos, uid};
             HeroManager::instance().onEquipFabaoRequest(HeroManager::instance().getHero(heroId)->getUid(), uid);
         }});
}

void FabaoCultivatePanel::takeOff(int heroId, int pos) {
    const Hero& hero = mustExist(HeroManager::instance().getHero(heroId));
    HeroManager::instance().onTakeOffFabaoRequest(hero.getUid(), hero.getFabaoUid(pos));
}

// A treasure that the player takes off stays selected.
CultivatePanel::Choice FabaoCultivatePanel::followed(Choice slot) const {
    return slot.uid > 0 ? slot : Choice{.uid = m_choice.uid};
}

void FabaoCultivatePanel::onEquipChanged(int heroId) {
    // The heroes are loaded first because getHeroIds puts wearers at the top, so a change of
    // equipment can move a hero.
    loadHeroes();
    CultivatePanel::onEquipChanged(heroId);
}

void FabaoCultivatePanel::onUnequippedFabaosChanged() {
    // The chosen treasure may be gone, for example used up as material for a star. The choice is
    // emptied before the lists and the tab are drawn again.
    if (!FabaoManager::instance().getFabao(m_choice.uid)) m_choice = {};
    refreshLists();
    refreshTab();
}
