#pragma once

#include "WarMap/WarMapUI.h"

// What lies over the map of the rescue war. Kills, their rankings and the phase of the war are shown by
// RescuBoxAndRank, in "kills", "rank" and "smallmap.timetips" of this layout.
class RescueEmperorUI : public WarMapUI {
public:
    RescueEmperorUI() : WarMapUI(GameMapType::kRescueMap) {}
    void init() override;

protected:
    const char* getLayoutFile() const override { return "RescueEmperor/RescueEmperorBuildMain"; }
    Size getMapFrame() const override { return {95, 50}; }
    std::shared_ptr<Node> makeTeams() const override;
    std::vector<const char*> getNormalGroups() const override;
    float getWidthBesideDangers() const override;
    const char* getSideList() const override { return "rank"; }
};
