#pragma once

#include "Dialog.h"
#include "Match/MatchManager.h"
#include "NodeView.h"

// A war box in little, by its slot. A tap opens one that is ready, and describes another.
class BoxView : public NodeView, public MatchObserver {
public:
    struct Args {
        int index = 1;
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
    const int m_index;
};

// What lies in a war box, and how it is opened.
class BoxDescPanel : public Dialog, public MatchObserver {
public:
    using Args = BoxView::Args;
    explicit BoxDescPanel(Args args) : m_index(args.index) { fileName = "MenuScene/NodeUI/MatchingBoxOpen"; }

    void onUnlockBox(const MatchBox&) override { refresh(); }
    void onFinishBoxCD(const MatchBox&) override { refresh(); }
    void updateTime() override { refresh(); }
    void onRemoveBox(const MatchBox& box) override {
        if (box.index == m_index) close();
    }

protected:
    void initNode() override;

private:
    void refresh();
    const int m_index;
};
void from_json(const nlohmann::json& json, BoxView::Args& args);
