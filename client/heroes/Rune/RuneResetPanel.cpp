/*
 * Recasts one rune in two steps, each with a request and an answer. cast() checks the costs and
 * sends the first request; onRuneReset() keeps the answer in m_after, and refresh() shows it
 * beside the present rune. The player can then cast again, which replaces m_after, or save, which
 * sends the second request. onRuneSave() clears m_after, and the next round can begin.
 */
#include "Rune/RuneResetPanel.h"

#include "Bag/DepotManager.h"
#include "Item/Balance.h"
#include "Item/ItemNodes.h"
#include "Item/Owned.h"
#include "Rune/RuneDisplay.h"
#include "Rune/RunePreviewPanel.h"
#include "Serialize.h"
#include "UI/HelpTips.h"
#include "platform/Widgets.h"
#include "shared/heroes/RuneTables.h"

REGISTER_DIALOG(RuneResetPanel, "Rune.RuneResetPanel");

void RuneResetPanel::initNode() {
    for (const char* button : {"reset", "again"}) need(button).onTap([this] { cast(); });
    need("save").onTap([this] { save(); });
    for (const char* side : {"before.preview", "after.preview"})
        need(side).onTap([this] { openDialog<RunePreviewPanel>(); });
    HelpTips::explainOnTap(need("help"), Serialize::text("Awake_RuneMake_2"));
    const auto rune = RuneManager::instance().getRune(m_args.uid);
    // If the rune or its row is gone, row is null. The dialog then shows an empty list of costs
    // and hides the option of a rare item.
    const auto row = rune ? RuneSynthesisConfig::find(rune->getId()) : nullptr;
    showCosts(*this, row ? rewardsOf(row->cost) : RewardList());
    const bool hasRare = row && !row->rareItem.empty();
    for (const char* child : {"tick", "cost3"}) need(child).setVisible(hasRare);
    if (hasRare) need<Cost>("cost3").show(row->rareItem.front());
    need<CheckBox>("tick").setHandler([this](bool) { refresh(); });
    listen(owned_changed, [this] { refresh(); });
    refresh();
    observe(RuneManager::instance());
}

void RuneResetPanel::refresh() {
    if (const auto rune = RuneManager::instance().getRune(m_args.uid)) showRune(need("before"), *rune);
    need("after").setVisible(m_after != nullptr);
    need("nothing").setVisible(!m_after);
    if (m_after) showRune(need("after"), *m_after);
    need<Button>("save").setEnabledLook(m_after != nullptr);
    // Only the rare item decides how the buttons look. The ordinary costs are checked in cast(),
    // when the player taps.
    const bool lacksRare = need<CheckBox>("tick").isSelected() && !need<Cost>("cost3").isEnough();
    for (const char* button : {"reset", "again"}) need<Button>(button).setEnabledLook(!lacksRare);
}

void RuneResetPanel::cast() {
    const auto rune = RuneManager::instance().getRune(m_args.uid);
    const auto row = rune ? RuneSynthesisConfig::find(rune->getId()) : nullptr;
    if (!row) return;
    RewardList costs = rewardsOf(row->cost);
    const bool usesRare = need<CheckBox>("tick").isSelected();
    // The rare item joins the ordinary costs, so that one check covers both. For example, two
    // costs and the rare item are checked as a list of three.
    if (usesRare && !row->rareItem.empty()) costs.emplace_back(row->rareItem.front());
    if (DepotManager::instance().getItemOrResEnought(costs, true))
        RuneManager::instance().onRuneResetRequest(m_args.uid, usesRare);
}

void RuneResetPanel::onRuneReset(const std::shared_ptr<RuneItemModel>& result) {
    // The observer can hear of other runes too. The result has the uid of the rune it was cast
    // from, which tells whether it belongs here.
    if (result->getUid() != m_args.uid) return;
    m_after = result;
    need("reset").setVisible(false);
    for (const char* button : {"save", "again"}) need(button).setVisible(true);
    refresh();
}

void RuneResetPanel::save() {
    // m_after stays until onRuneSave() confirms the request, so the new version remains visible
    // while the answer is pending.
    if (m_after) RuneManager::instance().onRuneSaveRequest(m_args.uid);
}

void RuneResetPanel::onRuneSave(int64_t uid) {
    if (uid != m_args.uid) return;
    m_after = nullptr;
    refresh();
}
