/*
 * Offers the player's heroes, except deputies, in a grid and hands the tapped one to the caller.
 * The list works on hero ids: setModel() looks the hero up again when a cell is filled, and a tap
 * passes the cell's id to selectHandler and closes the dialog.
 */
#include "Depot/RecycleHeroChoosePanel.h"

#include "Hero/HeroManager.h"
#include "UI/RankPageListLayer.h"

REGISTER_DIALOG(RecycleHeroChoosePanel, "Depot.RecycleHeroChoosePanel");

void RecycleHeroItemView::init() {
    ItemNode::init();
    // The id is read at the time of the tap, so the cell answers for the hero it shows then.
    onTap([this] { m_selectHandler(getItemId()); });
}

void RecycleHeroItemView::setModel(int heroId) {
    // A hero who can't be found leaves the cell as it was.
    if (const Hero* hero = HeroManager::instance().getHero(heroId)) initItem(*hero);
}

void RecycleHeroChoosePanel::initNode() {
    for (const char* child : {"sort", "confirm"}) m_csNode->need(child).setVisible(false);
    m_csNode->need("hint").setVisible(true);
    std::vector<int> heroes;
    for (const Hero* hero :
         HeroManager::instance().getAllHeroGotWithSort([](const Hero& hero) { return !hero.isDeputy(); }))
        heroes.push_back(hero->getId());
    m_csNode->need("empty").setVisible(heroes.empty());
    auto& list = RankPageListLayer::addTo(m_csNode->need<ScrollView>("scrollView"),
                                          {.itemWidth = 87, .itemHeight = 87, .spaceX = 6, .spaceY = 6, .column = 6});
    list.setDataList(std::move(heroes), [this] {
        return create<RecycleHeroItemView>([this](int heroId) {
            m_args.selectHandler(heroId);
            close();
        });
    });
}
