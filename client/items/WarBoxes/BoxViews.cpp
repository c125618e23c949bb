/*
 * Shows war boxes by slot, as a small view and as a dialog with details. Neither keeps a box: both
 * hold a slot index and ask MatchManager for the box whenever they draw or react to a tap. Taps
 * send requests, and the display changes only when the manager notifies its observers. Both views
 * redraw completely on these calls, whichever box they concern.
 */
#include <algorithm>

#include "Dialog.h"
#include "Elements/Marks.h"
#include "Match/MatchManager.h"
#include "NodeView.h"
#include "Registry.h"
#include "Util/TimeText.h"
#include "platform/Label.h"
#include "platform/Theme.h"
#include "platform/Widgets.h"

// A small war box in a slot. A tap opens the box if it is ready, and otherwise shows its description. No screen
// contains this view at present.
class BoxView : public NodeView, public MatchObserver {
public:
    struct Args {
        int index = 1;
        FIELDS(index);
    };
    explicit BoxView(Args args) : m_index(args.index) { fileName = "MenuScene/NodeUI/MatchingMainBox"; }
    void onEnter() override;

    void getBoxInfo() override { refreshNode(); }
    void onOpenBox(const MatchBox&) override { refreshNode(); }
    void onUnlockBox(const MatchBox&) override { refreshNode(); }
    void onFinishBoxCD(const MatchBox&) override { refreshNode(); }
    void updateTime() override { refreshNode(); }

protected:
    void initNode() override;
    void refreshNode() override;

private:
    // Fixed for the lifetime of the view. Looking the box up by slot avoids a pointer that
    // outlives a removed or replaced box.
    const int m_index;
};

// The description of a war box: its contents, a button that starts the countdown, and one that opens the box at once.
class BoxDescPanel : public Dialog, public MatchObserver {
public:
    using Args = BoxView::Args;
    explicit BoxDescPanel(Args args) : m_index(args.index) { fileName = "MenuScene/NodeUI/MatchingBoxOpen"; }

    void onUnlockBox(const MatchBox&) override { refresh(); }
    void onFinishBoxCD(const MatchBox&) override { refresh(); }
    void updateTime() override { refresh(); }
    void onRemoveBox(const MatchBox& box) override {
        // Observers hear of removals in other slots too, so the index decides whether this dialog
        // has lost its box.
        if (box.index == m_index) close();
    }

protected:
    void initNode() override;

private:
    void refresh();
    const int m_index;
};
REGISTER_VIEW(BoxView, "Match.BoxView");
REGISTER_DIALOG(BoxDescPanel, "Match.BoxDescPanel");

void BoxView::onEnter() {
    NodeView::onEnter();
    observe(MatchManager::instance());
}

void BoxView::initNode() {
    need("icon").onTap([this] {
        const MatchBox* box = MatchManager::instance().getBox(m_index);
        // The slot can be empty, and then there is nothing to open or describe.
        if (!box) return;
        if (box->getState() == BoxState::kReceive)
            MatchManager::instance().onOpenBoxRequest(m_index);
        else
            g_scene->openDialog<BoxDescPanel>({.index = m_index});
    });
}

void BoxView::refreshNode() {
    const MatchBox* box = MatchManager::instance().getBox(m_index);
    // An empty slot hides these parts. For a filled one, the text and the countdown are then set
    // again below, where exactly one of them stays visible.
    for (const char* part : {"icon", "cd", "text"}) need(part).setVisible(box);
    if (!box) return;
    const BoxState state = box->getState();
    const bool isReady = state == BoxState::kReceive;
    need<Chest>("icon").show(box->getConfig().quality, isReady ? Chest::State::Ready : Chest::State::Closed);
    need("text").setVisible(isReady);
    need("cd").setVisible(!isReady);
    // A box that isn't being opened shows the full time it needs; one that is shows the time left.
    need<Label>("cd").setString(
        formatTime("H:M:S", state == BoxState::kOpening ? box->getLeftTime() : box->getConfig().need_time));
}

void BoxDescPanel::initNode() {
    // Neither button changes the dialog itself. It waits for onUnlockBox() to redraw it or
    // onRemoveBox() to close it.
    need("beginbutton").onTap([this] { MatchManager::instance().onUnlockBoxRequest(m_index); });
    need("openbutton").onTap([this] { MatchManager::instance().onOpenBoxAtOnceRequest(m_index); });
    refresh();
    observe(MatchManager::instance());
}

void BoxDescPanel::refresh() {
    const MatchBox* box = MatchManager::instance().getBox(m_index);
    // Supplies a config row when the slot is empty, so the labels below need no null checks. It is
    // a named local so that it lives as long as `row` is in use.
    const MatchBox none;
    const WarBoxConfig& row = (box ? box : &none)->getConfig();
    const BoxState state = box ? box->getState() : BoxState::kLock;
    need<Chest>("icon").show(row.quality, Chest::State::Closed);
    need<Label>("title").setString(row.name);
    need<Label>("credit").setString(std::to_string(row.min_merit) + "-" + std::to_string(row.max_merit));
    need<Label>("cardpiece").setString("x" + std::to_string(row.card_total));
    constexpr int kCommon = 2;
    std::string pieces;
    // The two lists belong together by position; the shorter one sets the limit, so lists of
    // unequal length aren't read past their end.
    for (size_t i = 0; i < std::min(row.card_quality.size(), row.card_num.size()); ++i) {
        // Only qualities above 2 are listed. Qualities 1, 3, 4 with counts 10, 2, 1 give "<Q3>x2
        // <Q4>x1  ".
        if (row.card_quality[i] > kCommon)
            pieces += "<Q" + std::to_string(row.card_quality[i]) + ">x" + std::to_string(row.card_num[i]) + "  ";
    }
    need<Label>("quality").setRichText(pieces);
    need("countdownbg").setVisible(state == BoxState::kOpening);
    need<Label>("countdownbg.time").setString(box ? formatTime("H:M:S", box->getLeftTime()) : "");
    // The progress is a fraction and the bar takes percent: 0.25 becomes 25.
    need<ProgressBar>("countdownbg.timebar").setPercent(box ? 100 * box->getProgress() : 0);
    need("beginbutton").setVisible(state == BoxState::kLock && MatchManager::instance().getIfCanOpen());
    need<Button>("openbutton")
        .setPrice(state == BoxState::kReceive ? nullptr : Theme::drawing("ingot"), std::to_string(row.cost));
}
