#pragma once

#include "WarMap/WarMapUI.h"

// The overlay of the rescue war's map. RescuBoxAndRank fills three nodes of the layout: "kills", "rank" and
// "smallmap.timetips".
class RescueEmperorUI : public WarMapUI {
public:
    RescueEmperorUI() : WarMapUI(GameMapType::kRescueMap) {}
    void init() override;

protected:
    const char* getLayoutFile() const override { return "RescueEmperor/RescueEmperorBuildMain"; }
    Size getMapFrame() const override { return {95, 50}; }
    std::shared_ptr<Node> createFormationList() const override;
    std::vector<const char*> getNormalGroups() const override;
    float getWidthBesideDangers() const override;
    const char* getSideList() const override { return "rank"; }
};
