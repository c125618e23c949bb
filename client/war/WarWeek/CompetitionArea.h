#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

class LoginServer;

// The game servers that fight each other, as the player's own server belongs to them.
namespace CompetitionArea {
struct Area {
    int id = 0;
    int minServerId = 0, maxServerId = 0;                  // both belong to it
    std::vector<std::shared_ptr<LoginServer>> serverList;  // those that the login server lists, by id
};
// The player's own without an id. Nothing when there is no such area.
std::optional<Area> getCompetitionAreaInfo(std::optional<int> areaId = {});
int getMyAreaId();  // 0: none

int getMergeServerId();             // the player's server, which a merger doesn't change; 0 before the login
std::string getMyAreaRegionText();  // its area by the first and the last server; "" without one
std::string getMyAreaLine();        // the same as a sentence, also when there is none
}  // namespace CompetitionArea
