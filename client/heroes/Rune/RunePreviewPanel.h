#pragma once

#include "Dialog.h"
#include "TabGroup.h"

// Shows all skills that runes can have, by quality (技能预览).
class RunePreviewPanel : public Dialog {
public:
    RunePreviewPanel() { fileName = "GameScene/NodeUI/HeroSkillLook"; }

protected:
    void initNode() override;

private:
    void show(int quality);
    TabGroup<int> m_tabs;
};

// Shows which attributes and which combinations of skill qualities (可能的技能组合) a kind of rune can have. A tap
// outside closes the dialog.
class RuneInfoPanel : public Dialog {
public:
    struct Args {
        int runeId = 0;  // item id
        FIELDS(runeId);
    };
    explicit RuneInfoPanel(Args args) : m_args(args) {
        fileName = "GameScene/NodeUI/HeroSkillRuneInfo";
        isQuickExit = true;
    }

protected:
    void initNode() override;

private:
    Args m_args;
};
