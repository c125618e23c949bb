/*
 * Shows the price of one slot against what the player holds, and sends the request to open it.
 * initNode() looks the slot up once and keeps a pointer that the dialog doesn't own; refresh() and
 * unlock() both rely on it. Changes to items or to the player's values redraw the price while the
 * dialog is open.
 */
#include "Skills/SoltUnlockPanel.h"

#include "Elements/Rows.h"
#include "Growth/PieceExchangePanel.h"
#include "Hero/HeroDisplay.h"
#include "Hero/HeroManager.h"
#include "Rune/RuneManager.h"
#include "Serialize.h"
#include "Skills/PsvSkillSolt.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"

REGISTER_DIALOG(SoltUnlockPanel, "PsvSkill.SoltUnlockPanel");

void SoltUnlockPanel::initNode() {
    const Hero* hero = HeroManager::instance().getHero(m_args.heroId);
    if (hero) m_solt = m_args.isRune ? hero->getRuneByPos(m_args.solt) : hero->getSoltByPos(m_args.solt);
    // Leaves before observe() is called, so no notification can reach refresh() while m_solt is
    // null.
    if (!m_solt) return addOpenCallBack([this] { close(); });
    need<Label>("title").setString(
        Serialize::format(m_args.isRune ? "PsvSkill_unlockRune" : "PsvSkill_unlockTitle", m_args.solt));
    showHeroPicture(need<Sprite>("card"), hero->getConfig(), hero->getQuality());
    const RewardList cost = m_solt->getUnlockCost();
    // The button for exchanging pieces belongs to the first row, and appears just when that row
    // asks for this hero's own pieces.
    if (!cost.empty() && cost.front().id == HeroUtil::pieceOf(m_args.heroId)) {
        need<Fact>("need1").addGotoButton(Serialize::text("HeroGrow_exchange"));
        need("need1.go").onTap([hero] { PieceExchangePanel::openFor(*hero); });
    }
    need("quxiao").onTap([this] { close(); });
    need("queding").onTap([this] { unlock(); });
    refresh();
    observe(DepotManager::instance());
    observe(GamePlayer::instance());
}

void SoltUnlockPanel::refresh() {
    const RewardList cost = m_solt->getUnlockCost();
    // The layout sets the number of rows: the loop ends at the first "needN" that doesn't exist.
    // Rows beyond the price are hidden.
    for (size_t i = 0; auto* row = find<Fact>("need" + std::to_string(i + 1)); ++i) {
        row->setVisible(i < cost.size());
        if (i >= cost.size()) continue;
        const auto& [id, count] = cost[i];
        const int64_t held = DepotManager::instance().getItemOrResCount(id);
        row->need<Label>("caption").setString(ItemUtil::getName(id));
        const bool isCurrency = ItemUtil::getType(id) == ItemCommonType::kGameRes;
        // With 12 held of 30 pieces the row reads "12/30" and counts as not met. A currency shows
        // the price alone, but is compared in the same way.
        row->show((isCurrency ? "" : std::to_string(held) + "/") + std::to_string(count), held >= count);
    }
    need<Button>("queding").setEnabledLook(m_solt->isUnlockCostEnough());
}

void SoltUnlockPanel::unlock() {
    // The lock reason goes before the price, so a player isn't told to collect items for a slot
    // that he can't open yet. After either tip the dialog stays open.
    if (const auto reason = m_solt->getLockReason()) return void(g_scene->showTips(*reason));
    if (!m_solt->isUnlockCostEnough()) return g_scene->showTipByKey("PsvSkill_cannotUnlock");
    if (m_args.isRune)
        RuneManager::instance().onUnlockRuneSoltRequest(*m_solt);
    else
        HeroManager::instance().onUnlockPsvSoltRequest(m_solt->getHero().getUid(), m_args.solt);
    close();
}
