#pragma once

#include "Dialog.h"
#include "Store/StoreTypes.h"

// The shops, each for a currency of its own. A mystery shop takes the place of the one whose tab it shares.
class StoreMainPanel : public Dialog {
public:
    struct Args {
        StoreType tabs = StoreType::kZhangong;
    };
    explicit StoreMainPanel(Args args) : m_args(args) { fileName = "MenuScene/NodeUI/QualifyingShop"; }

protected:
    void initNode() override;

private:
    void refreshPurses(StoreType store);
    const Args m_args;
};
void from_json(const nlohmann::json& json, StoreMainPanel::Args& args);

// The two shops of the arena.
class StoreArenaPanel : public Dialog {
public:
    StoreArenaPanel() { fileName = "MenuScene/NodeUI/ArenaShop"; }

protected:
    void initNode() override;
};
