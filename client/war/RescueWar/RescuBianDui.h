#pragma once

#include "WarMap/LegionBianDuiNode.h"
#include "WarMap/LegionBianDuiView.h"

// The player's squads in the rescue war.

// Who is beaten there comes back to life by himself.
std::string getRescueTroopStateText(LegionTroopState state);

// The strip beside the map: three places, of which the server opens as many as it likes.
class RescuBianDuiNode : public LegionBianDuiNode {
public:
    static constexpr int kMaxBianDuiCount = 3;
    RescuBianDuiNode();

protected:
    void initNode() override;
    void refreshNode() override;
};

// A squad in the strip: who leads it, how many soldiers are left, where it is, and when it is free again.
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
