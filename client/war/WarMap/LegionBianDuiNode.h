#pragma once

#include "NodeView.h"
#include "WarMap/WarMap.h"

// The player's formations over the map of a war, one in each row. It can be slid aside.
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
    void initTouchEvent() override;
    // A row for each of the first formations, in views of this name.
    void addRows(int count, const std::string& view);

private:
    const Args m_args;
};
