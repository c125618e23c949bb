#pragma once

#include "NodeView.h"
#include "WarMap/WarMap.h"

// The list of the player's formations (编队) beside the map of a war. The player can slide it out of the screen.
class LegionBianDuiNode : public NodeView, public WarMapObserver {
public:
    struct Args {
        GameMapType map = GameMapType::kLegionMap;
    };
    explicit LegionBianDuiNode(Args args) : m_args(args) { fileName = "LegionScene/NodeUI/LegionTroopsPreview"; }
    void onEnter() override;
    void onUpdateTroop(int64_t) override { refreshNode(); }
    void onUpdateBianDuiTroop(int) override { refreshNode(); }
    void onGeRenInfoChanged() override { refreshNode(); }
    void onDeleteTroop(int64_t) override { refreshNode(); }

protected:
    void initNode() override;
    void refreshNode() override;
    virtual void addTeams();
    // Adds rows for the first `count` formations. `view` is the name of the registered view for a row, without "Map."
    // in front.
    void addRows(int count, const std::string& view);

private:
    const Args m_args;
};
