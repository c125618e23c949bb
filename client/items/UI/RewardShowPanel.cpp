/*
 * Presents rewards together with their state: claimable, taken or not yet reached. The caller
 * supplies the texts, the claim handler and, if wanted, another layout file. initNode() fills the
 * contents once and leaves the parts that depend on the state to showState().
 */
#include "UI/RewardShowPanel.h"

#include "Bag/ItemNodes.h"
#include "Bag/ItemRow.h"
#include "platform/Label.h"
#include "platform/Marks.h"
#include "platform/ScrollView.h"

REGISTER_DIALOG(RewardShowPanel, "UI.RewardShowPanel");

RewardShowPanel::RewardShowPanel(Args args) : m_args(std::move(args)) {
    fileName = m_args.csFileName.empty() ? "MenuScene/NodeUI/TaskBattlefieldBox" : m_args.csFileName;
}

void RewardShowPanel::initNode() {
    constexpr size_t kMostInRow = 4;
    m_csNode->need<Label>("title").setString(m_args.title);
    // Four rewards fit in the fixed row; a fifth switches to the scrolling list.
    const bool isRow = m_args.rewards.size() <= kMostInRow;
    m_csNode->need("itemtipslist").setVisible(isRow);
    m_csNode->need("scrollView").setVisible(!isRow);
    if (isRow)
        m_csNode->need<ItemRow>("itemtipslist").show(m_args.rewards);
    else
        resetScoolItemNode(m_csNode->need<ScrollView>("scrollView"), m_args.rewards);
    m_csNode->need<Label>("condition").setRichText(m_args.text);
    // Looked up with find() because a layout passed in `csFileName` may lack this label. The same
    // goes for the rays and the chest below.
    if (auto* note = m_csNode->find<Label>("complex")) note->setString(m_args.complex);
    m_csNode->need("lingqu").onTap([this] {
        m_args.handler();
        close();
    });
    showState();
}

void RewardShowPanel::showState() {
    const bool isTaken = m_args.state == RewardState::kHasReward;
    // Without a handler the claim button stays hidden, so a tap can't call an empty one. The panel
    // then shows the condition, as for a reward that isn't reached.
    const bool canClaim = m_args.state == RewardState::kCanReward && m_args.handler;
    m_csNode->need("lingqu").setVisible(canClaim);
    m_csNode->need("yilingqu").setVisible(isTaken);
    m_csNode->need("condition").setVisible(!canClaim && !isTaken);
    if (Node* rays = m_csNode->find("rays")) rays->setVisible(canClaim);
    if (auto* chest = m_csNode->find<Chest>("chest"))
        chest->show(m_args.quality, isTaken    ? Chest::State::Taken
                                    : canClaim ? Chest::State::Ready
                                               : Chest::State::Closed);
}
