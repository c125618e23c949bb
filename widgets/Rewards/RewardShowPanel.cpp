/*
 * Shows the rewards in a plain row or, if there are more than four, in a scroll view. initNode()
 * fills in what stays fixed and ends with showState(), which picks between the button, the taken
 * mark and the condition. Derived classes can call setState() later to repeat only that last step.
 */
#include "Rewards/RewardShowPanel.h"

#include "Elements/Marks.h"
#include "Item/ItemNodes.h"
#include "Item/ItemRow.h"
#include "platform/Label.h"
#include "platform/ScrollView.h"

REGISTER_DIALOG(RewardShowPanel, "UI.RewardShowPanel");

RewardShowPanel::RewardShowPanel(Args args) : m_args(std::move(args)) {
    fileName = m_args.csFileName.empty() ? "MenuScene/NodeUI/TaskBattlefieldBox" : m_args.csFileName;
}

void RewardShowPanel::initNode() {
    constexpr size_t kMaxInRow = 4;
    need<Label>("title").setString(m_args.title);
    const bool isRow = m_args.rewards.size() <= kMaxInRow;
    need("itemtipslist").setVisible(isRow);
    need("scrollView").setVisible(!isRow);
    if (isRow)
        need<ItemRow>("itemtipslist").show(m_args.rewards);
    else
        resetScoolItemNode(need<ScrollView>("scrollView"), m_args.rewards, false, 20);
    need<Label>("condition").setRichText(m_args.text);
    // A layout may lack this label, as well as `rays` and `chest` in showState(), so they are
    // looked up with find().
    if (auto* note = find<Label>("complex")) note->setString(m_args.complex);
    need("lingqu").onTap([this] {
        // The button is visible only if there is a handler, so there is no check here; calling an
        // empty std::function would throw.
        m_args.handler();
        if (closesAtTap()) close();
    });
    showState();
}

void RewardShowPanel::setState(RewardState state) {
    m_args.state = state;
    showState();
}

void RewardShowPanel::showState() {
    const bool isTaken = m_args.state == RewardState::kHasReward;
    // Without a handler, a box in the state kCanReward shows its condition instead of the button.
    const bool canClaim = m_args.state == RewardState::kCanReward && m_args.handler;
    need("lingqu").setVisible(canClaim);
    need("yilingqu").setVisible(isTaken);
    need("condition").setVisible(!canClaim && !isTaken);
    if (Node* rays = find("rays")) rays->setVisible(canClaim);
    if (auto* chest = find<Chest>("chest"))
        chest->show(m_args.quality, isTaken    ? Chest::State::Taken
                                    : canClaim ? Chest::State::Ready
                                               : Chest::State::Closed);
}
