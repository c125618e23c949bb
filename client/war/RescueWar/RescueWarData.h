#pragma once

#include <map>

#include "LegionWar/LegionWarData.h"
#include "proto/Activity1.names.h"
#include "shared/war/RescueRankType.h"

// The server's data about one rescue war.
class RescueWarData : public ResponseWarData {
public:
    explicit RescueWarData(WarRun run) : ResponseWarData(run, "response_member") {}

    void handlerRescueInfoMsg(const msg::msgs13514& reply);
    void handlerRescueResponseMsg(const msg::msgs13515& reply);
    void handlerRescueResultMsg(const msg::msgs13516& reply);
    void handlerRescueAreaRankMsg(const msg::msgs12057& reply);

    using Rankings = std::map<RescueRankType, std::vector<WarRole>>;
    const std::vector<WarRole>& getRoleRankByType(RescueRankType type) const;  // of this war
    const std::vector<WarRole>& getAreaRoleRankByType(
        RescueRankType type) const;  // of all servers in the competition area

private:
    Rankings m_roleRanks, m_areaRoleRanks;
};
