/*
 * Shows a hero as a card, with a bond mark and an optional flag that says why he may not be free.
 * setModel() must come before showFlag(), which reads the stored id and whose flag setModel()
 * hides again. The handlers can be set at any time, because they read the id only when tapped.
 */
#include "Deputies/LegionItemView.h"

#include "Hero/HeroDisplay.h"
#include "Hero/HeroManager.h"
#include "Registry.h"
#include "Serialize.h"
#include "platform/Label.h"

REGISTER_VIEW(LegionItemView, "Hero.LegionItemView");

LegionItemView::LegionItemView(Args args) : m_args(args) { fileName = "GameScene/NodeUI/HeroLegionTips"; }

void LegionItemView::initNode() {
    setContentSize(m_args.size);
    need("statebg").setVisible(false);
}

void LegionItemView::setModel(int heroId) {
    m_heroId = heroId;
    const Hero* hero = HeroManager::instance().getHero(heroId);
    // The id is stored even if the hero isn't found; the card then keeps what it showed before.
    if (!hero) return;
    showHeroCard(*this, *hero);
    need("statebg").setVisible(false);
    const Hero* primary = HeroManager::instance().getHero(m_args.primaryId);
    // If the primary hero isn't found, for example because none was given, the mark is hidden.
    need("isfetter").setVisible(primary && primary->isFetterHero(heroId));
}

void LegionItemView::showFlag() {
    const Hero* hero = HeroManager::instance().getHero(m_heroId);
    if (!hero) return;
    // The answer is a function that may not have been set, so it is tested below before it is
    // called.
    const auto& isInEmbattle = HeroManager::instance().answers().isInEmbattle;
    // The first case that applies wins, so a deputy is shown as chosen whatever else holds for
    // him. A free hero for whom no case applies gets an empty text, which hides the flag.
    const std::string text = hero->isDeputy()                         ? Serialize::text("Legion_chosen")
                             : !hero->isGot()                         ? Serialize::text("Legion_missing")
                             : isInEmbattle && isInEmbattle(m_heroId) ? Serialize::text("Legion_inLineUp")
                             : hero->isPrimary()                      ? Serialize::text("Legion_isPrimary")
                             : hero->getState() != HeroState::kInFree ? HeroUtil::HeroStateDesp(hero->getState())
                                                                      : std::string();
    need<Label>("statebg.state1").setString(text);
    need("statebg").setVisible(!text.empty());
}

void LegionItemView::setCancelHandler(std::function<void(int)> handler) {
    need("close").setVisible(true);
    // Reading m_heroId at the tap gives the hero shown at that time, even if setModel() has run
    // since.
    need("close").onTap([this, handler = std::move(handler)] { handler(m_heroId); });
}

void LegionItemView::setSelectHandler(std::function<void(int)> handler) {
    setCareful();
    onTap([this, handler = std::move(handler)] { handler(m_heroId); });
}
