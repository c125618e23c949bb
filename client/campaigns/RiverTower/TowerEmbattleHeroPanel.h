#pragma once

#include <set>

#include "LineUp/TerrBattleHeroPanel.h"

// The line-up dialog for a master's seat in the river tower, and for the lowest-power record of a floor in the war
// tower. The daily copies use a subclass. The button calls `saveHeroCallBack` and closes the dialog.
//
//   g_scene->openDialog<TowerEmbattleHeroPanel>({.initHeros = defenders, .targetStr = "12层", .allChoseHero = barred,
//                                                .saveHeroCallBack = [](const LineUp& lineUp) { ... }});
class TowerEmbattleHeroPanel : public TerrBattleHeroPanel {
public:
    struct Args {
        LineUp initHeros;            // the line-up when the dialog opens
        std::string targetStr;       // name of the seat, floor or daily copy, shown in the dialog
        std::string okStr;           // caption of the button; empty: the default caption
        std::set<int> allChoseHero;  // heroes who can't be chosen
        bool wantsLeast = false;     // true if the player tries to win with as little fight power as possible
        std::function<void(const LineUp&)> saveHeroCallBack;
    };
    explicit TowerEmbattleHeroPanel(Args args);

protected:
    void initBaseInfo() override;
    std::vector<int> getAllHeroList() const override;
    void onEmbattleOnceKey() override;
    bool gainsByFilling() const override { return !m_args.wantsLeast && TerrBattleHeroPanel::gainsByFilling(); }
    void onConfirm() override;

private:
    const Args m_args;
};
