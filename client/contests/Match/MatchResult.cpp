/*
 * Reads match results for the dialogs that show them. find() takes a result from the reports in
 * MatchManager, and the other functions derive the player's row, the outcome, his role and the
 * texts from it. showGround() and showOutcome() put these into a view, which must contain the
 * nodes they ask for.
 */
#include "Match/MatchResult.h"

#include <algorithm>

#include "Elements/Marks.h"
#include "Match/MatchManager.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "platform/Art.h"
#include "platform/Label.h"
#include "platform/Sprite.h"
#include "platform/Theme.h"

std::shared_ptr<const msg::msgmapresult> MatchResult::find(int64_t mapId) {
    const auto& reports = MatchManager::instance().getBattleReports();
    // The map is sorted by id, so its last entry has the highest map id, which is taken as the
    // last match. With reports 41, 57 and 58, id 0 gives 58 and id 57 gives 57. Id 60 gives an
    // empty message, as does id 0 when there are no reports.
    const auto found = mapId == 0 && !reports.empty() ? std::prev(reports.end()) : reports.find(mapId);
    return found == reports.end() ? std::make_shared<const msg::msgmapresult>() : found->second;
}

msg::msgmatchscore MatchResult::ownScoreOf(const msg::msgmapresult& result) {
    const auto& scores = result.score_list();
    const auto own = std::ranges::find(scores, GamePlayer::instance().getPlayerID(), &msg::msgmatchscore::id);
    if (own != scores.end()) return *own;
    // Only tier, stars and score are filled in here. The counts of this row, such as kill and
    // city_num, keep their defaults.
    msg::msgmatchscore same;
    same.set_rank_level(result.rank_level());
    same.set_star(result.star());
    same.set_score(result.score());
    return same;
}

const std::string& MatchResult::outcomeOf(const msg::msgmapresult& result) {
    const ResultState state = stateOf(result);
    // Every state other than victory and defeat is shown as a draw, even a number that ResultState
    // doesn't list.
    return Serialize::text(state == ResultState::kSecceed  ? "Match_won"
                           : state == ResultState::kFailed ? "Match_lost"
                                                           : "Match_drawn");
}

std::string MatchResult::countsOf(const msg::msgmatchscore& score) {
    return std::to_string(score.kill()) + "/" + std::to_string(score.assist()) + "/" + std::to_string(score.city_num());
}

MatchRelationType MatchResult::partOf(const msg::msgmapresult& result) {
    // The order decides when several flags are set: a player who has vassals and also an ally
    // counts as kJun.
    return result.is_master()      ? MatchRelationType::kJun
           : result.is_colleague() ? MatchRelationType::kChen
           : result.is_ally()      ? MatchRelationType::kAlly
                                   : MatchRelationType::kJun;
}

int MatchResult::countOf(const google::protobuf::RepeatedPtrField<msg::msgitemreward>& source, int itemId) {
    const auto reward = std::ranges::find(source, itemId, &msg::msgitemreward::id);
    // The number comes from the first entry with this id. An item that isn't in the list counts as
    // 0.
    return reward == source.end() ? 0 : reward->num();
}

std::string MatchResult::describeSuccess(const msg::msgmapresult& result) {
    const msg::msgmatchscore own = ownScoreOf(result);
    return Serialize::format("Match_deeds", own.kill(), own.city_num());
}

void MatchResult::showGround(const Node& view, const msg::msgmapresult& result) {
    view.need<Sprite>("bg").setTexture(Theme::drawing(isWon(result) ? "dusk" : "dusk-lost"));
    // A view has either `silk` or `ribbon`. If `silk` is found, the function ends here, so such a
    // view needs no `ribbon`.
    if (auto* silk = view.find<Art>("silk")) return silk->setTones(isWon(result) ? "" : "6B645B/8F887C/2A2622");
    constexpr float kSmall = 0.72f;
    view.need<Art>("ribbon").setArt({.name = isWon(result) ? "ribbon" : "ribbon-lost", .scale = kSmall});
}

void MatchResult::showOutcome(const Node& view, const msg::msgmapresult& result) {
    view.need<Label>("result").setString(outcomeOf(result));
    constexpr int kGold = 7;
    const MatchRelationType part = partOf(result);
    auto& badge = view.need<Badge>("part");
    // The badge is filled in after a defeat or a draw too, but it stays hidden.
    badge.setVisible(isWon(result));
    badge.show(kGold, Serialize::text(part == MatchRelationType::kJun    ? "Match_partLord"
                                      : part == MatchRelationType::kChen ? "Match_partVassal"
                                                                         : "Match_partAlly"));
}
