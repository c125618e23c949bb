/*
 * Plays back the results of a sweep as a list that grows by one row per timer tick. The visible
 * cover marks the playback as running, and `m_shown` is the index of the next row. After the last
 * row, the cover disappears and the notes and buttons are refreshed. A further sweep from this
 * dialog replaces the results and starts the playback again.
 */
#include "Campaign/StageSweepResultPanel.h"

#include <set>

#include "Bag/DepotManager.h"
#include "Bag/ItemModel.h"
#include "Item/ItemRow.h"
#include "Item/ItemUtil.h"
#include "Serialize.h"
#include "UI/ViewUtil.h"
#include "platform/Label.h"
#include "platform/Layout.h"
#include "platform/ScrollView.h"

REGISTER_DIALOG(StageSweepResultPanel, "Stage.StageSweepResultPanel");

StageSweepResultPanel::StageSweepResultPanel(Args args)
    : StageSweepPanel(args.stageId, args.type), m_sweeps(std::move(args.sweeps)) {
    fileName = "MenuScene/NodeUI/StageSweepSettlement";
}

void StageSweepResultPanel::initNode() {
    closeWith("confirmButton");
    initSweepTouchEvent();
    m_cover = &add(std::make_shared<Node>());
    m_cover->setName("mask");
    m_cover->fillScreen();
    m_cover->setTouch({
        .onEnded =
            [this](const Touch&) {
                while (m_cover->isVisible()) showNext();
            },
        .isScale = false,
    });
    start();
}

void StageSweepResultPanel::onStageSweep(const std::vector<StageSweep>& sweeps) {
    m_sweeps = sweeps;
    start();
}

void StageSweepResultPanel::start() {
    m_shown = 0;
    m_cover->setVisible(true);
    need<ScrollView>("scrollView").clear();
    for (const char* part : {"confirmButton", "sweep", "reset", "rewardnote1", "rewardnote2"})
        need(part).setVisible(false);
    showNext();
}

void StageSweepResultPanel::showNext() {
    constexpr float kPause = 0.8f, kMaxWidth = 480;
    // The last row also sets the timer, so the buttons follow 0.8 seconds after it. After a tap,
    // that timer is still pending and has to be removed. The cover must be hidden before the
    // refresh, which does nothing while it is visible.
    if (m_shown == m_sweeps.size()) {
        m_cover->setVisible(false);
        removeTimer("sweep");
        refreshSpallNotes();
        refreshSweepButtonUI();
        return;
    }
    auto& list = need<ScrollView>("scrollView");
    const std::shared_ptr<Node> row = Layout::load("MenuScene/NodeUI/StageSweepSettlementItem");
    row->need<Label>("title").setString(Serialize::format("Stage_sweepRow", static_cast<int>(m_shown) + 1));
    auto& items = row->need<ItemRow>("items");
    items.show(m_sweeps[m_shown++].rewards);
    ViewUtil::shrinkToWidth(items, kMaxWidth);
    list.pushNode(row);
    list.scrollToBottom(0.2f);
    row->setOpacity(0);
    row->runAction(fadeIn(0.2f));
    setTimer(kPause, [this] { showNext(); }, "sweep");
}

void StageSweepResultPanel::refreshSweepButtonUI() {
    // The observers of the base class also call this, for example when power changes during the
    // playback. The buttons must not appear before the last row.
    if (m_cover->isVisible()) return;
    need("confirmButton").setVisible(true);
    StageSweepPanel::refreshSweepButtonUI();
}

// If the sweep has brought hero fragments, shows how many the player has and how many he needs, for at most two heroes.
void StageSweepResultPanel::refreshSpallNotes() {
    // The set merges fragments of the same hero from several fights, so that each hero gets one
    // note.
    std::set<int> pieces;
    for (const StageSweep& sweep : m_sweeps) {
        for (const RewardItem& reward : sweep.rewards) {
            if (ItemUtil::getType(reward.id) == ItemCommonType::kSpall) pieces.insert(reward.id);
        }
    }
    int note = 0;
    for (const int id : pieces) {
        const int64_t needed = DepotManager::getSpallNeed(id);
        // A fragment with a need of 0 is skipped before it is counted. Needs of 0, 30, 50 and 80
        // fill note 1 with the second and note 2 with the third.
        if (needed == 0 || ++note > 2) continue;
        Node& node = need("rewardnote" + std::to_string(note));
        node.setVisible(true);
        node.need<Label>("text").setRichText(
            "<Q" + std::to_string(ItemUtil::getQuality(id)) + ">" + ItemUtil::getName(id) + ":<A2>" +
            std::to_string(DepotManager::instance().getItemCount(id)) + "<New3>/" + std::to_string(needed));
    }
}
