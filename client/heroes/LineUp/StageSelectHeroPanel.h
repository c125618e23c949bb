#pragma once

#include <map>
#include <optional>
#include <set>
#include <vector>

#include "Dialog.h"
#include "LineUp/StageHeroItemView.h"

class Hero;

// A dialog in which the player selects one of his heroes. Deputies (副将) can't be selected.
//
//   openDialog<StageSelectHeroPanel>({.haveSelected = {10051}, .selectHandler = [this](int heroId) { ... }});
class StageSelectHeroPanel : public Dialog {
public:
    struct Args {
        std::set<int> haveSelected;  // heroes that can't be selected
        bool excludeRedHero = false;
        std::optional<std::vector<int>> pick;  // if set, only these heroes can be selected
        // The soldiers of some heroes, by hero id. The other heroes are shown with their maximum.
        std::map<int, StageHeroItemView::Troops> troops;
        StageHeroItemView::Handler selectHandler;  // called once; then the dialog closes
    };
    explicit StageSelectHeroPanel(Args args);
    void setSelectHandler(StageHeroItemView::Handler handler) { m_args.selectHandler = std::move(handler); }

protected:
    void initNode() override;
    virtual bool canSelect(const Hero& hero) const;

private:
    Args m_args;
};
