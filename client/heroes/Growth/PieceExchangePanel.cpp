/*
 * Trades a general-purpose fragment item for one hero's own fragments, at a rate set by the hero's
 * quality. openFor() turns unsuitable heroes away before the dialog opens, and initNode() reads
 * the rate and hands it to the base class, which runs the counter and calls exchange() with the
 * chosen count. The dialog stays open after the request until onExchangePiece() brings the result.
 */
#include "Growth/PieceExchangePanel.h"

#include "Item/ItemNodes.h"
#include "Serialize.h"
#include "platform/Label.h"
#include "shared/heroes/HeroTables.h"
#include "shared/items/ItemIds.h"

REGISTER_DIALOG(PieceExchangePanel, "Hero.PieceExchangePanel");

PieceExchangePanel::PieceExchangePanel(Args args) : PieceSwapPanel("HeroExchange"), m_args(args) {}

bool PieceExchangePanel::isFor(const Hero& hero) { return hero.getQuality() >= Quality::kPurple && !hero.isGold(); }

void PieceExchangePanel::openFor(const Hero& hero) {
    if (isFor(hero))
        g_scene->openDialog<PieceExchangePanel>({.heroId = hero.getId()});
    else
        g_scene->showTipByKey("Awake_UpPanel_1");
}

void PieceExchangePanel::initNode() {
    const Hero* hero = HeroManager::instance().getHero(m_args.heroId);
    const auto row = hero ? UniversalConfig::of(hero->getQuality()) : nullptr;
    // The base class divides by the price, so a missing hero, a missing row or a price of zero or
    // less must end here, before start().
    if (!row || row->exchange_count <= 0) return addOpenCallBack([this] { close(); });
    m_price = row->exchange_count;

    showItemName(need<Label>("wannengbg.name"), ItemId::kAnyPiece);
    need<Label>("wujiangbg.name").setString(Serialize::format("HeroExchange_piece", hero->getName()));
    need<Label>("wujiangbg.name").setColorId("Q" + std::to_string(hero->getQuality()));
    need<Label>("text").setString(Serialize::format("HeroExchange_price", m_price));
    // With getStarPieces() at 30 and 12 fragments in the bag, 18 are lacking; from 30 in the bag
    // upwards the label is hidden.
    const int64_t lacking =
        hero->getStarPieces() - DepotManager::instance().getItemCount(HeroUtil::pieceOf(m_args.heroId));
    need("lack").setVisible(lacking > 0);
    if (lacking > 0) need<Label>("lack").setString(Serialize::format("HeroExchange_lack", lacking));
    observe(HeroManager::instance());
    start({.from = ItemId::kAnyPiece, .to = HeroUtil::pieceOf(m_args.heroId), .price = m_price});
}

void PieceExchangePanel::exchange(int64_t count) {
    m_asked = count;
    // The request counts the fragments paid, not those gained: 3 fragments at a price of 5 are
    // sent as 15.
    HeroManager::instance().onExchangePiecesRequest(m_args.heroId, static_cast<int>(m_asked * m_price));
}

void PieceExchangePanel::onExchangePiece(int, int) {
    // Zero means that this dialog hasn't requested anything, so the result isn't its own.
    if (m_asked == 0) return;
    g_scene->showTips(
        Serialize::format("HeroExchange_done", HeroManager::instance().getHero(m_args.heroId)->getName(), m_asked));
    close();
}
