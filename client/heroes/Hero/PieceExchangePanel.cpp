/*
 * Trades pieces that fit every hero for pieces of one hero, at a price read from the
 * configuration. The buttons change the chosen number through add(), which keeps it within what
 * the depot can pay for, and refresh() redraws everything from that number and the depot.
 * exchange() sends the request and leaves the dialog open; onExchangePiece() reports the result
 * and closes it.
 */
#include "Hero/PieceExchangePanel.h"

#include <algorithm>

#include "Bag/ItemNode.h"
#include "Bag/ItemNodes.h"
#include "Depot/ItemIds.h"
#include "Hero/HeroTables.h"
#include "Serialize.h"
#include "platform/Widgets.h"

REGISTER_DIALOG(PieceExchangePanel, "Hero.PieceExchangePanel");

PieceExchangePanel::PieceExchangePanel(Args args) : m_args(args) { fileName = "GameScene/NodeUI/HeroExchange"; }

void PieceExchangePanel::openFor(const Hero& hero) {
    if (hero.getQuality() < Quality::kPurple || hero.isGold())
        g_scene->showTips(Serialize::text("Awake_UpPanel_1"));
    else
        g_scene->openDialog<PieceExchangePanel>({.heroId = hero.getId()});
}

void PieceExchangePanel::initNode() {
    const Hero* hero = HeroManager::instance().getHero(m_args.heroId);
    // The row's key joins item and quality, so the price depends on the hero's quality: an item id
    // of 12 and quality 4 would give 1204.
    const UniversalConfig* row = hero ? UniversalConfig::find(ItemId::kAnyPiece * 100 + hero->getQuality()) : nullptr;
    // Without a price the dialog closes as soon as it has opened. m_price then stays 0, which
    // refresh() checks before most() divides by it.
    if (!row || row->exchange_count <= 0) return addOpenCallBack([this] { close(); });
    m_price = row->exchange_count;

    showItemName(need<Label>("wannengbg.name"), ItemId::kAnyPiece);
    need<Label>("wujiangbg.name").setString(Serialize::format("HeroExchange_piece", hero->getName()));
    need<Label>("wujiangbg.name").setColorId("Q" + std::to_string(hero->getQuality()));
    need<Label>("text").setString(Serialize::format("HeroExchange_price", m_price));

    need("reduce").onTap([this] {
        m_count = std::max<int64_t>(0, m_count - 1);
        refresh();
    });
    need("increase").onTap([this] { add(1); });
    need("jia10").onTap([this] { add(10); });
    need("Max").onTap([this] { add(most()); });
    need("exchange").onTap([this] { exchange(); });
    refresh();
    observe(HeroManager::instance());
    observe(DepotManager::instance());
}

// Rounds down, so a remainder buys nothing: 25 pieces at a price of 10 give 2. m_price must not be
// 0 here.
int64_t PieceExchangePanel::most() const { return DepotManager::instance().getItemCount(ItemId::kAnyPiece) / m_price; }

void PieceExchangePanel::add(int64_t count) {
    if (most() <= 0) return void(g_scene->showTips(Serialize::text("HeroExchange_noneLeft")));
    if (m_count >= most()) return void(g_scene->showTips(Serialize::text("HeroExchange_isMost")));
    // Cut to what can be paid: with 3 chosen and 8 possible, adding 10 gives 8. That is why "Max"
    // can simply add most().
    m_count = std::min(m_count + count, most());
    refresh();
}

void PieceExchangePanel::exchange() {
    // The pieces may have gone elsewhere meanwhile.
    if (m_count <= 0 || m_count > most())
        return void(g_scene->showTips(Serialize::text(most() > 0 ? "HeroExchange_choose" : "HeroExchange_tooFew")));
    // Kept apart from m_count, which refresh() lowers when the pieces leave the depot.
    m_asked = m_count;
    // The request carries the pieces to be paid, not those gained: 3 at a price of 10 sends 30.
    HeroManager::instance().onExchangePiecesRequest(m_args.heroId, static_cast<int>(m_asked * m_price));
}

void PieceExchangePanel::refresh() {
    if (!m_price) return;
    // If the depot has shrunk, the choice shrinks too: 5 chosen with 2 possible becomes 2.
    m_count = std::min(m_count, std::max<int64_t>(0, most()));
    const int64_t held = DepotManager::instance().getItemCount(ItemId::kAnyPiece);
    auto& paid = need<ItemNode>("wannengbg.icon");
    paid.initItem(ItemId::kAnyPiece);
    paid.setCustomCount(std::to_string(m_count * m_price) + "/" + std::to_string(held));
    auto& gained = need<ItemNode>("wujiangbg.icon");
    gained.initItem(HeroUtil::pieceOf(m_args.heroId));
    gained.setCustomCount(std::to_string(m_count));
    need<Label>("changecount").setString(std::to_string(m_count));
    need<Button>("exchange").setEnabledLook(most() > 0);
}

void PieceExchangePanel::onExchangePiece(int, int) {
    // 0 means that this dialog hasn't asked for anything, so the exchange isn't its own.
    if (m_asked == 0) return;
    g_scene->showTips(
        Serialize::format("HeroExchange_done", HeroManager::instance().getHero(m_args.heroId)->getName(), m_asked));
    close();
}
