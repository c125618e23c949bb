#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "proto/CrossServerBattle.names.h"

// The knockout bracket of a zone: the lords in their places, and the winners of the matches. A level is named after its
// number of lords: 16, 8, 4, 2, and 1 for the champion.
class CompetitionBracket {
public:
    struct Player {
        int64_t id = 0;  // 0: not known yet
        std::string name;
        int icon = 0;
    };
    // The places 2k-1 and 2k of a level are the two lords of match k.
    struct Place {
        Player player;
        int count = 0;      // fights that the lord has won in this match
        int64_t winId = 0;  // id of the lord who has won the match; 0: not decided yet
        int index = 0;      // number of the match within its level, from 1
    };
    using Places = std::vector<Place>;

    CompetitionBracket() = default;  // empty, until the server has sent the bracket
    explicit CompetitionBracket(const msg::msgs14604& reply);

    // Returns all places of a level, or an empty list if the server hasn't sent the bracket yet.
    const Places& getRank(int level) const;
    bool isEmpty() const { return m_ranks.empty(); }
    // The two places of a match. Either of them can be empty.
    struct Match {
        const Place &first, &second;
        bool isComplete() const { return first.player.id > 0 && second.player.id > 0; }
        bool has(int64_t roleId) const { return first.player.id == roleId || second.player.id == roleId; }
    };
    Match getMatch(int level, int index) const;

private:
    std::map<int, Places> m_ranks;
};
