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

// What the screens of a match's end read from its record.
namespace MatchResult {

// By its map, 0 being the last one; an empty record for one that isn't known.
std::shared_ptr<const msg::msgmapresult> find(int64_t mapId);
inline ResultState stateOf(const msg::msgmapresult& result) { return static_cast<ResultState>(result.state()); }
inline bool isWon(const msg::msgmapresult& result) { return stateOf(result) == ResultState::kSecceed; }
// The player's own line, with his place on the ladder before the match. Without one nothing has changed.
msg::msgmatchscore ownScoreOf(const msg::msgmapresult& result);
const std::string& outcomeOf(const msg::msgmapresult& result);  // "胜利"
// "3/1/12": forces destroyed, help given, cities.
std::string countsOf(const msg::msgmatchscore& score);
// As what he fought: lord, vassal or ally; who was alone is a lord.
MatchRelationType partOf(const msg::msgmapresult& result);
// How many of an item a source has paid.
int countOf(const google::protobuf::RepeatedPtrField<msg::msgitemreward>& source, int itemId);
// What he did, with colour tags.
std::string describeSuccess(const msg::msgmapresult& result);

// The place where a match ends, `bg`, is grey after one that wasn't won, and so is the `ribbon`.
void showGround(const Node& view, const msg::msgmapresult& result);
// The outcome on the ribbon, `result`, and over it, `part`, as what he won.
void showOutcome(const Node& view, const msg::msgmapresult& result);

}  // namespace MatchResult
