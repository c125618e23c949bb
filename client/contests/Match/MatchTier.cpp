/*
 * Looks up tiers, calculates steps between them and draws their names and badges. Lookups go
 * through rowOf(), which is why the other functions accept numbers outside the table. The tables
 * of the match are registered here too.
 */
#include "Match/MatchTier.h"

#include <fmt/format.h>

#include <algorithm>

#include "Elements/Marks.h"
#include "Metadatas/Table.h"
#include "Util/Number.h"
#include "platform/Label.h"
#include "shared/contests/MatchTables.h"
#include "shared/contests/MatchingConfig.h"

REGISTER_TABLE(MatchingConfig);
REGISTER_TABLE(MatchingAreaConfig);
REGISTER_TABLE(MatchingRoomConfig);
REGISTER_TABLE(SeasonConfig);
REGISTER_TABLE(SeasonRewardConfig);

const MatchingConfig& MatchTier::rowOf(int64_t tier) {
    // An empty row that outlives the call, so a reference can be returned even if the table has no
    // such tier.
    static const MatchingConfig none;
    const auto row = MatchingConfig::find(std::clamp<int64_t>(tier, 1, kMaxMatchRankLv));
    return row ? *row : none;
}

MatchTier::Place MatchTier::placeOf(int64_t tier, int64_t stars) { return {rowOf(tier).id, Number::toCount(stars)}; }

MatchTier::Place MatchTier::nextOf(Place from, Place to) {
    // If tier 3 has 4 stars, one star more than (3, 3) is (4, 0), and one less than (4, 0) is (3,
    // 3). A full tier thus becomes the next one without stars. The highest tier just counts on.
    auto [tier, star] = from;
    // The result never goes beyond `to`, even if the server's table has a different number of stars.
    if (to > from)
        return std::min(
            to, tier < kMaxMatchRankLv && star + 1 >= rowOf(tier).star ? Place(tier + 1, 0) : Place(tier, star + 1));
    return std::max(to, star > 0 ? Place(tier, star - 1) : Place(tier - 1, std::max(0, rowOf(tier - 1).star - 1)));
}

const std::string& MatchTier::nameOf(int64_t tier) { return rowOf(tier).rank_level; }

void MatchTier::showBadge(Badge& badge, int64_t tier) {
    const MatchingConfig& row = rowOf(tier);
    badge.show(row.matching_area, row.character, fmt::format("Common/dw/dw{}.png", row.id));
}

void MatchTier::show(const Node& view, int64_t tier) {
    view.need<Label>("marquis").setString(nameOf(tier));
    showBadge(view.need<Badge>("marquisicon"), tier);
}

void MatchTier::land(const Node& view, int64_t tier) {
    show(view, tier);
    // show() has already set the new tier, so the falling copy carries the new badge.
    landBadge(view.need<Badge>("marquisicon"));
}

void landBadge(const Badge& badge) {
    // Only the copy moves. It starts invisible at triple size, lands, fades and removes itself
    // after 1.43 seconds.
    auto& falling = badge.getParent()->add(badge.copy());
    falling.setPosition(badge.getPosition());
    falling.setScale(3);
    falling.setOpacity(0);
    falling.runAction(sequence(parallel(scaleTo(0.18f, 0.8f), fadeIn(0.18f)), scaleTo(0.1f, 0.95f),
                               scaleTo(0.15f, 0.85f), scaleTo(0.2f, 0.9f), fadeOut(0.8f), removeSelf()));
}
