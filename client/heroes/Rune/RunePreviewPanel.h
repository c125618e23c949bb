#pragma once

#include "Dialog.h"
#include "TabGroup.h"

// All skills that runes can carry, by their quality.
class RunePreviewPanel : public Dialog {
public:
    RunePreviewPanel() { fileName = "GameScene/NodeUI/HeroSkillLook"; }

protected:
    void initNode() override;

private:
    void show(int quality);
    TabGroup<int> m_tabs;
};

// What a rune of a kind can come out as. A tap beside it closes it.
class RuneInfoPanel : public Dialog {
public:
    struct Args {
        int runeId = 0;  // of its item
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
