#pragma once

#include <memory>
#include <string>

#include "Match/MatchRoom.h"
#include "proto/Match.pb.h"

class Node;

enum class ResultState {
    kSecceed = 1,
    kFailed = 2,
    kDogfall = 3
};

// Functions that read the result of a match for the dialogs that show it.
namespace MatchResult {

// Returns the result of the match on this map. 0 is the last match. If the match isn't known, returns an empty result.
std::shared_ptr<const msg::msgmapresult> find(int64_t mapId);
inline ResultState stateOf(const msg::msgmapresult& result) { return static_cast<ResultState>(result.state()); }
inline bool isWon(const msg::msgmapresult& result) { return stateOf(result) == ResultState::kSecceed; }
// Returns the player's row, with his tier and stars before the match. If the result has no such row, returns a row with
// his tier and stars after the match.
msg::msgmatchscore ownScoreOf(const msg::msgmapresult& result);
const std::string& outcomeOf(const msg::msgmapresult& result);  // "胜利"
// Returns a text such as "3/1/12": defeated lords, assists, and the highest number of cities.
std::string countsOf(const msg::msgmatchscore& score);
// Returns the player's role in the match: lord, vassal or ally. A player who has no vassals, no lord and no ally counts
// as a lord.
MatchRelationType partOf(const msg::msgmapresult& result);
// Returns how many pieces of an item a list of rewards contains.
int countOf(const google::protobuf::RepeatedPtrField<msg::msgitemreward>& source, int itemId);
// Returns a rich text: how many lords the player has defeated, and the highest number of his cities.
std::string describeSuccess(const msg::msgmapresult& result);

// Sets the colours of the background `bg` and of the `silk` or `ribbon`. They are dull if the match wasn't won.
void showGround(const Node& view, const msg::msgmapresult& result);
// Shows the outcome in `result`. After a victory, the badge `part` shows the player's role.
void showOutcome(const Node& view, const msg::msgmapresult& result);

}  // namespace MatchResult
