#pragma once

#include <optional>
#include <vector>

#include "Dialog.h"

class ItemNode;

// A pack that lets the player choose one of its rewards.
class ItemSelectPanel : public Dialog {
public:
    struct Args {
        int64_t uid = 0;  // of the packs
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
