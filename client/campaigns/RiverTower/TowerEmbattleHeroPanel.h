#pragma once

#include <set>

#include "LineUp/TerrBattleHeroPanel.h"

// The line-up for a seat in the river tower, or against the weakest winners of a floor in the war tower. Nothing is
// asked or saved before the button; then it closes.
//
//   g_scene->openDialog<TowerEmbattleHeroPanel>({.initHeros = defenders, .targetStr = "12层", .allChoseHero = barred,
//                                                .saveHeroCallBack = [](const LineUp& lineUp) { ... }});
class TowerEmbattleHeroPanel : public TerrBattleHeroPanel {
public:
    struct Args {
        LineUp initHeros;            // who stands there at first
        std::string targetStr;       // what it is for, as the player reads it
        std::string okStr;           // the button; "": it saves
        std::set<int> allChoseHero;  // who is needed elsewhere
        bool wantsLeast = false;     // the weaker it wins, the better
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
