/*
 * Shows one place of a line-up or list: a hero's card, a question mark or an empty frame, with
 * marks for the line-up he is in. The setters store their state and call refreshNode(), which
 * works out the look from the hero, the two switches and the owner's answers. The owner isn't
 * owned here and must outlive the view.
 */
#include "LineUp/PeakContestTeamItemView.h"

#include <string>

#include "LineUp/TeamFlag.h"
#include "Pictures/ThemeItems.h"
#include "platform/Art.h"
#include "platform/Canvas.h"
#include "platform/Sprite.h"

PeakContestTeamItemView::PeakContestTeamItemView(const TeamOwner* owner) : m_owner(owner) {
    fileName = "MenuScene/NodeUI/PeakContestTeam";
}

void PeakContestTeamItemView::initNode() {
    need<Sprite>("wenhao.frame").setTexture(Theme::itemFrame(1));
    need("x1").setVisible(false);
    need("wenhao").setVisible(false);
    setModel(m_hero);
}

void PeakContestTeamItemView::setModel(const Info& hero) {
    m_hero = hero;
    refreshNode();
}

void PeakContestTeamItemView::refreshNode() {
    const bool isFilled = m_hero.heroId != 0;
    // The card is created for the first hero and then reused; an empty place hides it.
    if (isFilled && !m_card) {
        m_card = create<ArenaHeroView>(m_hero);
        m_card->setAnchorPoint({});
        need("item").addChild(m_card);
    } else if (isFilled) {
        m_card->setModel(m_hero);
    }
    if (m_card) m_card->setVisible(isFilled);
    need("footing").setVisible(isFilled || m_isHidden);
    // The frame gives way to both a hero and the question mark.
    need("gap").setVisible(!isFilled && m_showsGap && !m_isHidden);

    const int troop = m_owner && isFilled ? m_owner->getCardTroop(m_hero.id) : 0;
    // Without troop > 0, a hero in no line-up would match the default getSelectTroop() of 0. The
    // check also keeps a null owner from being used, as troop is 0 then.
    const bool isCurrent = troop > 0 && troop == m_owner->getSelectTroop();
    need<TeamFlag>("troop").show(troop, troop > 0 ? m_owner->getTroopMark(troop) : "");
    need("troop").setVisible(troop > 0);
    // Heroes who are already in a line-up are darkened. The shade is lighter for the selected line-up.
    need("goubg").setVisible(troop > 0);
    need("goubg").setOpacity(isCurrent ? 77 : 148);
    need("gou").setVisible(isCurrent);
    if (isCurrent) need("gou").setColor(mix(Art::colorOf("team" + std::to_string(troop)), kWhite, 0.35f));
}

void PeakContestTeamItemView::setSelectHandler(Handler handler) {
    m_handler = std::move(handler);
    // m_hero is read at the time of the tap, so the handler gets the hero shown then, even if
    // setModel() was called after this.
    need("itembg").setTouch(
        {.onEnded = [this](const Touch&) { m_handler(m_hero); }, .isSwallow = false, .isScale = false});
}

void PeakContestTeamItemView::showX(bool isShow) { need("x1").setVisible(isShow); }

void PeakContestTeamItemView::setHide(bool isHidden) {
    m_isHidden = isHidden;
    // Hides the card's parent, so the card stays out of sight even though refreshNode() makes it
    // visible for a filled place.
    need("item").setVisible(!isHidden);
    need("wenhao").setVisible(isHidden);
    refreshNode();
}

void PeakContestTeamItemView::showGap(bool isShow) {
    m_showsGap = isShow;
    refreshNode();
}
