#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

class LoginServer;

// A competition area (赛区) is a group of game servers whose players fight each other.
namespace CompetitionArea {
struct Area {
    int id = 0;
    int minServerId = 0, maxServerId = 0;  // inclusive
    // The area's servers in the list of the login server, sorted by id.
    std::vector<std::shared_ptr<LoginServer>> serverList;
};
// Returns the area with this id, or the area of the player's server if no id is given. Returns nothing if there is no
// such area.
std::optional<Area> getCompetitionAreaInfo(std::optional<int> areaId = {});
int getMyAreaId();  // 0 if the player's server has no area

int getMergeServerId();             // the id of the player's server; 0 if no server is chosen
std::string getMyAreaRegionText();  // the names of the first and the last server; "" without an area
std::string getMyAreaLine();        // for example "本赛区：D1区-D2区"; "本赛区：暂无" without an area
}  // namespace CompetitionArea
