#pragma once

#include "WarMap/LegionBianDuiNode.h"
#include "WarMap/LegionBianDuiView.h"

// The player's formations (编队) in the rescue war.

// Returns the name of a state. In the rescue war, a defeated formation recovers by itself, so kAddHp has another name
// here.
std::string getRescueTroopStateText(LegionTroopState state);

// The list of formations beside the map. It has three places; the server decides how many of them the player can use.
class RescuBianDuiNode : public LegionBianDuiNode {
public:
    static constexpr int kMaxBianDuiCount = 3;
    RescuBianDuiNode();

protected:
    void addTeams() override;
    void refreshNode() override;
};

// A row in the list of formations: leader, soldiers, state, and the time until the formation's march or recovery ends.
class RescuBianDuiView : public LegionBianDuiView {
public:
    explicit RescuBianDuiView(int biandui);
    void onAddMarch(int64_t) override { refreshNode(); }
    void onUpdateMarch(int64_t) override { refreshNode(); }
    void onDeleteMarch(int64_t) override { refreshNode(); }

protected:
    void initNode() override;
    void refreshState(const LegionTroop& troop) override;
    void openEditor() const override;
    void onNowhere(const LegionTroop&) const override {}

private:
    void refreshTime();
};
