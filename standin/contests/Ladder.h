#pragma once

#include <map>
#include <vector>

#include "Util/FindIn.h"
#include "battle/Fight.h"
#include "items/Items.h"
#include "legion/Legions.h"
#include "lord/Looks.h"

// What both arenas have in common: a ladder of places, the first at its top. Lords hold some of them, the computer's
// men all others. Who beats somebody above him changes places with him.
//
//   const Ladder ladder({.level = 13, .places = [] ..., .climber = [] ..., .defence = [] ...});
//
//   const Rival rival = ladder.opponent(peer, request.rank_id(), request.role_id());   // refuses
//   const msg::MSGReport report = fight(own, rival.lineUps.front());
//   if (report.state() == 1) ladder.take(peer, rival.place);
//
// Each night the others climb, too: ladder.simulateNight().

// Lords by their places.
struct LadderPlaces {
    std::map<int, int64_t> holders;
    FIELDS(holders);
};

// A lord's way up.
struct Climber {
    int best = 0;              // the best place that he ever had; 0: none yet
    int64_t readyAt = 0;       // when he may challenge again
    std::vector<int> offered;  // the places whose holders he may challenge, the nearest first
    FIELDS(best, readyAt, offered);
};

// Who holds a place, and with whom he defends it.
struct Rival {
    int place = 0;
    Lord lord;  // without an id it is one of the computer's men
    std::vector<FightSide> lineUps;
};

class Ladder {
public:
    struct Info {
        int level = 1;    // that a lord needs
        int lineUps = 1;  // of each holder
        int offers = 3;   // opponents at a time
        LadderPlaces& (*places)() = nullptr;
        Climber& (*climber)(Peer&) = nullptr;
        std::vector<FightSide> (*defence)(Peer&) = nullptr;  // of a player
        // Fights for a player's place. Gives whether it is lost.
        bool (*fight)(const Rival& attacker, const Rival& defender) = nullptr;
        void (*tell)(Peer&) = nullptr;  // how he stands
        std::string name;
    };
    explicit Ladder(Info info) : m_info(info) {}

    int placeOf(int64_t roleId) const;  // 0: none
    int placeOf(Peer& peer) const { return placeOf(peer.role().id); }
    const std::map<int, int64_t>& holders() const;
    Rival at(int place) const;
    std::vector<Rival> between(int first, int last) const;  // as many as there are, 100 at most

    void offer(Peer& peer) const;  // other opponents
    // After a victory over a lord, who may challenge the victor in return.
    void sendBeaten(int64_t roleId, int64_t victor) const;
    std::vector<Rival> offered(Peer& peer) const;
    // Refuses who isn't offered or doesn't stand there any more, and a lord who still rests.
    Rival opponent(Peer& peer, int place, int64_t roleId) const;
    // Gives him the place if it is above his own, and whoever held it that which he had. Tells what a new best place
    // earns him in diamonds.
    int take(Peer& peer, int place) const;
    void rest(Peer& peer) const;     // before his next challenge
    void endRest(Peer& peer) const;  // for diamonds
    // Lords whom nobody plays challenge those above them. Players whom they meet find a letter.
    void simulateNight() const;

private:
    Rival lordAt(int place, const Lord& lord) const;
    Rival guardAt(int place) const;
    int64_t powerHere(const Lord& lord) const;  // of all his line-ups
    int64_t guardPowerAt(int place) const;
    void challenge(const Lord& lord) const;
    void offerToo(Peer& peer, int64_t roleId) const;  // him in the place of the nearest
    void swap(int64_t roleId, int place) const;
    Info m_info;
    mutable std::map<int, int64_t> m_guardPowers;  // by place; they stay as they are
};

int arenaPlaceOf(Peer& peer);                // on the ladder of one line-up; 0: none
ItemCounts rewardOf(int place, bool isWon);  // for a challenge
int64_t powerOf(const std::vector<FightSide>& lineUps);
int64_t powerOf(Peer& peer, const std::vector<FightSide>& lineUps);  // as his client shows it: without their bonds
int64_t powerOf(Peer& peer);                                         // of his strongest line-up
std::vector<FightSide> armiesOf(const Lord& lord, int count = 1);    // his heroes, dealt out to so many
// What one deals a boss with his best line-up, about: twice as strong is four times as much.
int64_t strikeOf(const Lord& lord);
// Refuses heroes who aren't his, who serve as deputies, or who stand there twice. 0 is an empty position.
void checkLineUp(Peer& peer, const std::vector<int64_t>& cards);
// For a fight that the lord pays for. Refuses a line-up in which nobody can fight any more.
FightSide fightersOf(Peer& peer, const google::protobuf::RepeatedField<int64_t>& cards);
// The lord's strongest heroes, dealt out in turn to so many line-ups.
std::vector<std::vector<int64_t>> strongestLineUps(Peer& peer, int count);
// The same, as messages that have a card_list.
template <class LineUp>
std::vector<LineUp> strongestLineUps(Peer& peer, int count) {
    std::vector<LineUp> lineUps;
    for (const std::vector<int64_t>& cards : strongestLineUps(peer, count))
        lineUps.emplace_back().mutable_card_list()->Assign(cards.begin(), cards.end());
    return lineUps;
}

namespace LadderError {
enum : int {
    kNoTries = 10711,
    kUsedUp = 10502,
    kNotOpen = 10216,
    kResting = 12251,
    kMoved = 12252,
    kNoDefence = 12253,
    kTwice = 12254
};
}  // namespace LadderError

// Into an entry of either arena; their cards differ.
template <class Entry>
void describe(const Rival& rival, Entry& out) {
    out.set_role_id(rival.lord.id);
    out.set_rank_id(rival.place);
    out.set_name(rival.lord.name);
    out.set_icon(rival.lord.icon);
    out.set_effect(frameOf(rival.lord.id));
    out.set_level(rival.lord.level);
    out.set_rank_level(rival.lord.tier);
    out.set_power(rival.lord.power);
    if (const LegionState* legion = legionOf(rival.lord.id)) {
        out.set_group_id(legion->id);
        out.set_group_name(legion->name);
    }
}
template <class List>
void describe(const FightSide& side, List& cards) {
    for (const FightHero& hero : side.heroes) {
        auto& card = *cards.Add();
        card.set_card_id(hero.heroId);
        card.set_card_type(hero.heroId);
        card.set_star(hero.star);
        card.set_level(hero.level);
        card.set_awake(hero.skill > 0);
    }
}
