#pragma once

#include "Dialog.h"
#include "shared/items/StoreTypes.h"

// The main shops (商店), one tab per shop. While a mystery shop (神秘商人) is open, it replaces the shop of its tab.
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

// The two shops of the arena (竞技商店).
class StoreArenaPanel : public Dialog {
public:
    StoreArenaPanel() { fileName = "MenuScene/NodeUI/ArenaShop"; }

protected:
    void initNode() override;
};
