#pragma once

#include <array>

#include "Dialog.h"
#include "TabGroup.h"
#include "WarMap/WarMap.h"

class LegionBianDuiEditItemView;

// The player forms his troops: six heroes each, and nobody in two of them. What is shown is a draft until it is saved,
// whatever the map says meanwhile.
class LegionBianDuiEditPanel : public Dialog, public WarMapObserver {
public:
    struct Args {
        GameMapType map = GameMapType::kLegionMap;
        int pos = 1;  // which formation is shown first
        FIELDS(map, pos);
    };
    explicit LegionBianDuiEditPanel(Args args);
    void onUpdateBianDuiTroop(int biandui) override;
    void onUpdateTroop(int64_t) override;
    void onGeRenInfoChanged() override { refreshLocks(); }

protected:
    void initNode() override;
    virtual bool showsTeamNumbers() const { return false; }  // on the heroes in the list

private:
    bool isOpen(int pos) const;  // the server gives the player so many
    void refreshLocks();
    const LegionBianDui* getSaved(int pos) const;
    bool isBusy() const;
    int getTeamOf(int heroId) const;  // 0: he is free
    void showHeroes();
    void selectBianDui(int pos);
    void add(int heroId);
    void remove(size_t slot);
    void refresh();
    void rename();
    std::string getRefusal() const;  // why the draft can't be saved; "": it can
    void save() const;

    Args m_args;
    int m_pos = 0;
    std::array<int, 6> m_heroes{};  // the draft, 0 for an empty place
    std::array<LegionBianDuiEditItemView*, 6> m_places{};
    TabGroup<int> m_tabs;
};
