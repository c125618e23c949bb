#pragma once

#include <optional>
#include <vector>

#include "Dialog.h"

class ItemNode;

// The dialog for a pack that contains one reward of the player's choice (自选奖励).
class ItemSelectPanel : public Dialog {
public:
    struct Args {
        int64_t uid = 0;  // uid of the stack of packs
        FIELDS(uid);
    };
    explicit ItemSelectPanel(Args args) : m_args(args) { fileName = "MenuScene/NodeUI/OptionBox"; }

protected:
    void initNode() override;

private:
    void select(size_t option);
    Args m_args;
    std::vector<std::shared_ptr<ItemNode>> m_options;
    std::optional<size_t> m_selected;
};
