#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "LineUp/TerrBattleHeroPanel.h"

// A boss, as the line-up against him shows him.
struct BossTarget {
    std::string name;
    std::optional<int64_t> troops;           // what he has left; nothing: it doesn't show
    std::optional<std::vector<int>> heroes;  // who may fight him, the best first; nothing: all whom the lord has
    FIELDS(name);
};

// Six heroes against a boss, never fewer. It sends nothing by itself. This one is the legion's and begins with the best
// six; the line-ups of other bosses derive from it.
//
//   openDialog<BossEmbattlePanel>({.stage = {.name = "左先锋", .troops = 5000, .heroes =
//   stage.getCanEmbattleHeroList()},
//                                  .battleHandler = [](const LineUp& lineUp) { ... }});
class BossEmbattlePanel : public TerrBattleHeroPanel {
public:
    struct Args {
        BossTarget stage;
        std::function<void(const LineUp&)> battleHandler;  // the player has confirmed; the dialog closes
        FIELDS(stage);
    };
    explicit BossEmbattlePanel(Args args);

protected:
    LineUp getHeroSource() const override;
    void initBaseInfo() override;
    std::string getRefusal() const override;
    void onConfirm() override;
    // Whom the line-up is against and who leads it.
    void showHead(const std::string& caption, const std::string& lord);

private:
    const Args m_args;
};
