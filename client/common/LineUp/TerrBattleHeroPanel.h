#pragma once

#include <functional>
#include <optional>

#include "LineUp/FormationPanel.h"

// What a line-up is for.
enum class TerrBattleTarget {
    kRobber,      // bandits: it begins the fight
    kWarfareNpc,  // a campaign that is fought in a room: it is saved, and so is that for a tower
    kTower,
    kLegionAboss  // the legion's boss: it begins the fight
};

// The line-up of fights that are no stages of the campaign. Who opens it says what becomes of it:
//
//   openDialog<TerrBattleHeroPanel>({.targetType = TerrBattleTarget::kTower,
//                                    .attacker = floorName,
//                                    .heroSource = m_lineUp,
//                                    .battleHandler = [this](const LineUp& lineUp) { save(lineUp); return true; }});
class TerrBattleHeroPanel : public FormationPanel {
public:
    struct Args {
        TerrBattleTarget targetType = TerrBattleTarget::kRobber;
        std::string attacker;                                // whom it is for, as the player reads it
        LineUp heroSource;                                   // who stands there at first
        std::optional<std::vector<int>> heroList;            // who alone may fight, the first to be taken first
        std::function<bool(const LineUp&)> battleHandler;    // true: the dialog closes
        std::function<void(const LineUp&)> emBattleHandler;  // after each change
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
