#pragma once

#include "Dialog.h"
#include "TabGroup.h"

enum class HelpPanelTabName {
    kLevelUp = 1,
    kBuildQueue,
    kProduction
};

// The help (帮助) about the player's buildings, with pages for upgrades, queues and production.
class HelpPanel : public Dialog {
public:
    struct Args {
        HelpPanelTabName index = HelpPanelTabName::kLevelUp;
        FIELDS(index);
    };
    explicit HelpPanel(Args args) : m_index(args.index) {
        fileName = "UI/HelpPanel";
        isQuickExit = true;
    }

protected:
    void initNode() override;

private:
    HelpPanelTabName m_index;
    TabGroup<HelpPanelTabName> m_tabs;
};
