/*
 * Lays out a hero's card and his slots, and turns taps on the card into calls of the owner's
 * `choose`. The view doesn't store the choice: the owner has to call show() again.
 */
#include "Skills/PsvSideView.h"

#include "LineUp/StageSelectHeroPanel.h"
#include "platform/Layout.h"
#include "platform/LayoutElement.h"

namespace {
const Layout::NewElement psvSideElement("PsvSide",
                                        [](LayoutElement& e) { return create<PsvSideView>(e.flag("flipped")); });
}  // namespace

void PsvSideView::init() {
    constexpr float kCard = 18, kSolts = 22, kCardTop = 20, kSoltsTop = 18;  // distances from the edges
    Layout::loadInto(*this, "MenuScene/NodeUI/PassiveSide");
    setAnchorPoint({0.5f, 0.5f});
    if (!m_isFlipped) return;
    // The "+" takes the card's place, so both move together.
    for (const char* place : {"card", "need"}) need(place).setPlacement({.right = kCard, .top = kCardTop});
    getSolts().setPlacement({.left = kSolts, .top = kSoltsTop});
}

void PsvSideView::show(const Hero* hero, PsvSoltView::Use use) {
    auto& card = need<StageHeroItemView>("card");
    card.setModel(hero);
    card.need("cancel").setVisible(hero && m_isChoice);
    need("need").setVisible(!hero && m_isChoice);
    getSolts().show(hero, use);
}

void PsvSideView::letChoose(std::function<void(int heroId)> choose, std::function<std::set<int>()> taken) {
    m_isChoice = true;
    need<StageHeroItemView>("card").setCancelHandler([choose](int) { choose(0); });
    // `taken` is called at each tap, so the list leaves out the heroes that are chosen at that
    // moment.
    need("need").onTap([this, choose, taken = std::move(taken)] {
        dialogOwnerOf(*this).openDialog<StageSelectHeroPanel>({.haveSelected = taken(), .selectHandler = choose});
    });
}
