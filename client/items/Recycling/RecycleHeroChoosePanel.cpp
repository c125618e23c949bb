/*
 * Lists the heroes who are not deputies and passes the id of the tapped one to the caller's
 * handler. A single tap decides, so the controls for sorting and confirming are hidden.
 */
#include "Recycling/RecycleHeroChoosePanel.h"

#include "Hero/HeroDisplay.h"
#include "Hero/HeroManager.h"
#include "UI/ShowRows.h"
#include "Util/NodeUtil.h"
#include "platform/ScrollView.h"

REGISTER_DIALOG(RecycleHeroChoosePanel, "Depot.RecycleHeroChoosePanel");

void RecycleHeroItemView::init() {
    ItemNode::init();
    onTap([this] { m_selectHandler(getItemId()); });
}

void RecycleHeroItemView::setModel(int heroId) {
    // An id without a hero leaves the cell unchanged.
    if (const Hero* hero = HeroManager::instance().getHero(heroId)) showHeroItem(*this, *hero);
}

void RecycleHeroChoosePanel::initNode() {
    for (const char* child : {"sort", "confirm"}) need(child).setVisible(false);
    need("hint").setVisible(true);
    std::vector<int> heroes;
    for (const Hero* hero :
         HeroManager::instance().getAllHeroGotWithSort([](const Hero& hero) { return !hero.isDeputy(); }))
        heroes.push_back(hero->getId());
    showRows<RecycleHeroItemView>(need("scrollView"), std::move(heroes), [this](int heroId) {
        // The handler comes first, so the slot is filled before the dialog closes.
        m_args.selectHandler(heroId);
        close();
    });
    fitToList(*m_csNode, need<ScrollView>("scrollView"));
}
