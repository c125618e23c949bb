#pragma once

#include <functional>
#include <optional>

#include "LineUp/FormationPanel.h"

// The purpose of a line-up. It decides which texts TerrBattleHeroPanel shows.
enum class TerrBattleTarget {
    kRobber,      // bandits; the button starts the fight
    kWarfareNpc,  // the fight of a team; the button saves the line-up
    kTower,       // a tower or a daily copy; the button usually saves the line-up
    kLegionAboss  // the boss of the invasion (南蛮入侵); the button starts the fight
};

// The line-up dialog for the fights in TerrBattleTarget. The caller decides what happens with the line-up:
//
//   openDialog<TerrBattleHeroPanel>({.targetType = TerrBattleTarget::kTower,
//                                    .attacker = floorName,
//                                    .heroSource = m_lineUp,
//                                    .battleHandler = [this](const LineUp& lineUp) { save(lineUp); return true; }});
class TerrBattleHeroPanel : public FormationPanel {
public:
    struct Args {
        TerrBattleTarget targetType = TerrBattleTarget::kRobber;
        std::string attacker;  // the name of the target, or the difficulty of bandits
        LineUp heroSource;     // the line-up when the dialog opens
        // If set, only these heroes can be chosen; the one-key fill begins with the first.
        std::optional<std::vector<int>> heroList;
        // Called when the player confirms; the dialog closes if it returns true.
        std::function<bool(const LineUp&)> battleHandler;
        // Called after each change by the player, unless the line-up is empty.
        std::function<void(const LineUp&)> emBattleHandler;
    };
    explicit TerrBattleHeroPanel(Args args) : m_args(std::move(args)) {}

protected:
    LineUp getHeroSource() const override { return withoutUnavailable(m_args.heroSource); }
    void initBaseInfo() override;
    std::vector<int> getAllHeroList() const override;
    void openSelectPanel(int pos) override;
    void onChange() override;
    std::string getRefusal() const override;
    void onConfirm() override;

private:
    const Args m_args;
};
