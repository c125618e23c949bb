#pragma once

#include <optional>
#include <set>
#include <vector>

#include "Dialog.h"
#include "LineUp/StageHeroItemView.h"

class Hero;

// Lets the player choose one of his heroes; deputies are out of play. Other pickers derive from it and say who can be
// chosen.
//
//   openDialog<StageSelectHeroPanel>({.haveSelected = {10051}, .selectHandler = [this](int heroId) { ... }});
class StageSelectHeroPanel : public Dialog {
public:
    struct Args {
        std::set<int> haveSelected;  // who is left out
        bool excludeRedHero = false;
        std::optional<std::vector<int>> pick;      // who alone can be chosen
        StageHeroItemView::Handler selectHandler;  // runs once, then the picker closes
    };
    explicit StageSelectHeroPanel(Args args);
    void setSelectHandler(StageHeroItemView::Handler handler) { m_args.selectHandler = std::move(handler); }

protected:
    void initNode() override;
    virtual bool canSelect(const Hero& hero) const;

private:
    Args m_args;
};
