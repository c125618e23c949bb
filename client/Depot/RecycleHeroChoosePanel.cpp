/*
 * Fills a scrolling grid, six to a row, with the heroes that are not deputies, passes the id of
 * the tapped one to selectHandler and closes.
 */
#include "Depot/RecycleHeroChoosePanel.h"

#include "Bag/ItemNode.h"
#include "Hero/HeroManager.h"
#include "platform/ScrollView.h"

REGISTER_DIALOG(RecycleHeroChoosePanel, "Depot.RecycleHeroChoosePanel");

void RecycleHeroChoosePanel::initNode() {
    constexpr int kColumns = 6;
    // A tap on a cell chooses at once, so these two stay hidden.
    for (const char* child : {"sort", "confirm"}) m_csNode->need(child).setVisible(false);
    m_csNode->need("hint").setVisible(true);
    m_csNode->need("close").onTap([this] { close(); });
    auto& list = m_csNode->need<ScrollView>("scrollView");
    list.setGap(6);
    const auto heroes =
        HeroManager::instance().getAllHeroGotWithSort([](const Hero& hero) { return !hero.isDeputy(); });
    m_csNode->need("empty").setVisible(heroes.empty());
    for (const Hero* hero : heroes) {
        const auto cell = create<ItemNode>(hero->getId(), std::nullopt, false, false);
        cell->setToFabao(hero->getLevel(), 0, hero->getStarLv());
        // Captures the id and not the Hero pointer, so a later tap doesn't depend on that object.
        // The handler runs before close(), while m_args is surely still there.
        cell->onTap([this, heroId = hero->getId()] {
            m_args.selectHandler(heroId);
            close();
        });
        list.pushNode(cell, cell->getContentSize(), kColumns);
    }
}
