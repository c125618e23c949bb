#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "proto/CrossServerBattle.names.h"

// The knockout of a zone as it stands: who stands where, and who has gone up. Its levels are called by how many lords
// they have: 16, 8, 4, 2, and 1, the champion.
class CompetitionBracket {
public:
    struct Player {
        int64_t id = 0;  // 0: nobody yet
        std::string name;
        int icon = 0;
    };
    // Two neighbours meet: the places 2k-1 and 2k are those of match k.
    struct Place {
        Player player;
        int count = 0;      // fights that he has won in this match
        int64_t winId = 0;  // who has won the match; 0: nobody yet
        int index = 0;      // the match within its level, from 1
    };
    using Places = std::vector<Place>;

    CompetitionBracket() = default;  // before the server has told of it
    explicit CompetitionBracket(const msg::msgs14604& reply);

    // As many as the level has, or none at all before the server has told of them.
    const Places& getRank(int level) const;
    bool isEmpty() const { return m_ranks.empty(); }
    // A match's two players, if it has both.
    struct Match {
        const Place &first, &second;
        bool isComplete() const { return first.player.id > 0 && second.player.id > 0; }
        bool has(int64_t roleId) const { return first.player.id == roleId || second.player.id == roleId; }
    };
    Match getMatch(int level, int index) const;

private:
    std::map<int, Places> m_ranks;
};
