#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "LineUp/TerrBattleHeroPanel.h"

// The boss in the header of the line-up dialog.
struct BossTarget {
    std::string name;
    std::optional<int64_t> troops;  // remaining soldiers; empty: they are not shown
    // Heroes who can fight him, the strongest first. Without a list, all heroes of the player except deputies can
    // fight.
    std::optional<std::vector<int>> heroes;
    FIELDS(name);
};

// The dialog in which the player chooses six heroes for a fight against a boss. The player can't confirm fewer than
// six. The dialog sends nothing itself, but calls battleHandler. This class is for the legion boss and starts with the
// six strongest heroes. PrincipalBossEmbattlePanel and BossCrossEmbattlePanel are derived from it.
//
//   openDialog<BossEmbattlePanel>({.stage = {.name = "左先锋", .troops = 5000},
//                                  .battleHandler = [](const LineUp& lineUp) { ... }});
class BossEmbattlePanel : public TerrBattleHeroPanel {
public:
    struct Args {
        BossTarget stage;
        // Called when the player has confirmed; then the dialog closes.
        std::function<void(const LineUp&)> battleHandler;
        FIELDS(stage);
    };
    explicit BossEmbattlePanel(Args args);

protected:
    LineUp getHeroSource() const override;
    void initBaseInfo() override;
    std::string getRefusal() const override;
    void onConfirm() override;
    // Fills the header with a caption, the boss and his soldiers. `lord` is the name beside the name of the boss: the
    // player's legion, or the player in derived classes.
    void showHead(const std::string& caption, const std::string& lord);

private:
    const Args m_args;
};
