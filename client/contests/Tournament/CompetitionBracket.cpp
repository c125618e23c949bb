/*
 * Builds the bracket from the server's reply and answers queries about it. The constructor works
 * from the champion down to the sixteen lords, since a level's winners are found by looking at the
 * level above, which must be complete by then. Queries for unknown levels or matches return empty
 * places instead of failing.
 */
#include "Tournament/CompetitionBracket.h"

#include <algorithm>

#include "Util/FindIn.h"
#include "proto/CrossServerBattle.pb.h"

namespace {
CompetitionBracket::Player playerOf(const msg::msgrolebase& role) {
    return {role.id(), role.name(), static_cast<int>(role.icon())};
}
}  // namespace

// The messages don't contain the winner of a match. A lord has won if he also appears on the next level.
CompetitionBracket::CompetitionBracket(const msg::msgs14604& reply) {
    m_ranks[1] = {{.player = playerOf(reply.chamption()), .winId = reply.chamption().id(), .index = 1}};
    const std::pair<int, const google::protobuf::RepeatedPtrField<msg::msgweedout_teaminfo>&> levels[] = {
        {2, reply.rank_2_list()}, {4, reply.rank_4_list()}, {8, reply.rank_8_list()}, {16, reply.rank_16_list()}};
    for (const auto& [level, matches] : levels) {
        const Places& above = m_ranks.at(level / 2);
        Places& places = m_ranks[level];
        places.resize(static_cast<size_t>(level));
        // Numbers the matches even where the reply has none: the elements 0 and 1 get 1, the
        // elements 2 and 3 get 2.
        for (size_t i = 0; i < places.size(); ++i) places[i].index = static_cast<int>(i) / 2 + 1;
        for (const msg::msgweedout_teaminfo& match : matches) {
            // An index outside the level would write past the end of places.
            if (match.index() < 1 || match.index() > level / 2) continue;
            const auto second = static_cast<size_t>(match.index()) * 2 - 1;
            Place &one = places[second - 1], &other = places[second];
            one.player = playerOf(match.role1());
            other.player = playerOf(match.role2());
            one.count = match.role1_win_count();
            other.count = match.role2_win_count();
            for (const Place* place : {&one, &other}) {
                const int64_t id = place->player.id;
                // Unknown lords have the id 0 on both levels, so without the first check they
                // would match each other. Both places get the winner's id.
                if (id > 0 && std::ranges::any_of(above, [id](const Place& up) { return up.player.id == id; }))
                    one.winId = other.winId = id;
            }
        }
    }
}

const CompetitionBracket::Places& CompetitionBracket::getRank(int level) const {
    static const Places none;
    const Places* places = findIn(m_ranks, level);
    return places ? *places : none;
}

CompetitionBracket::Match CompetitionBracket::getMatch(int level, int index) const {
    static const Place nobody;
    const Places& places = getRank(level);
    // For match 3 this is element 5. Index 0 wraps around to a huge number, which fails the size
    // check and gives an empty match.
    const auto second = static_cast<size_t>(index) * 2 - 1;
    return second < places.size() ? Match{places[second - 1], places[second]} : Match{nobody, nobody};
}
