#pragma once

#include <array>
#include <string>
#include <utility>

#include "Dialog.h"
#include "TabGroup.h"
#include "WarMap/WarMap.h"

class LegionBianDuiEditItemView;

// The formation editor (编队). It opens with a tap on a formation beside the map. A formation has six heroes, and each
// hero can be in only one formation. Changes take effect when the player saves them.
class LegionBianDuiEditPanel : public Dialog, public WarMapObserver {
public:
    struct Args {
        GameMapType map = GameMapType::kLegionMap;
        int pos = 1;  // the formation that is shown first
        FIELDS(map, pos);
    };
    explicit LegionBianDuiEditPanel(Args args);
    void onUpdateBianDuiTroop(int biandui) override;
    void onUpdateTroop(int64_t) override;
    void onGeRenInfoChanged() override { refreshLocks(); }

protected:
    void initNode() override;
    virtual bool showsTeamNumbers() const { return false; }  // shows each hero's formation number in the list

private:
    using Draft = std::pair<std::array<int, 6>, std::string>;  // the heroes and the formation's name
    bool isOpen(int pos) const;  // true if the player has this formation; the server sets how many he has
    void refreshLocks();
    const LegionBianDui* getSaved(int pos) const;
    bool isBusy() const;
    int getTeamOf(int heroId) const;  // 0 if the hero is in no formation
    void showHeroes();
    void selectBianDui(int pos);
    void add(int heroId);
    void remove(size_t slot);
    void refresh();
    Draft getDraft() const;
    void leave();
    void rename();
    std::string getRefusal() const;  // why the changes can't be saved; "" if they can
    void save() const;

    Args m_args;
    int m_pos = 0;
    std::array<int, 6> m_heroes{};  // heroes in the six slots of the editor; 0 for an empty slot
    Draft m_saved;                  // the draft without unsaved changes
    std::array<LegionBianDuiEditItemView*, 6> m_places{};
    TabGroup<int> m_tabs;
};
