#pragma once

#include <map>
#include <vector>

#include "battle/Fight.h"
#include "items/Items.h"
#include "legion/Legions.h"
#include "lord/Looks.h"

// A ladder of places, for both arenas. Place 1 is the best. Lords hold some places. All others have guards, which are
// opponents that the server generates. A lord who beats the holder of a better place gets this place.
//
//   const Ladder ladder({.level = 13, .places = [] ..., .climber = [] ..., .defence = [] ...});
//
//   const Rival rival = ladder.opponent(peer, request.rank_id(), request.role_id());   // refuses
//   const msg::MSGReport report = fight(own, rival.lineUps.front());
//   if (report.state() == 1) ladder.take(peer, rival.place);
//
// ladder.simulateNight() lets computer-controlled lords climb. Call it each night.

// The ids of the lords by place.
struct LadderPlaces {
    std::map<int, int64_t> holders;
    FIELDS(holders);
};

// What a ladder stores for a player.
struct Climber {
    int best = 0;              // the best place that he ever had; 0: none yet
    int64_t readyAt = 0;       // server time of his next possible challenge
    std::vector<int> offered;  // places whose holders he can challenge, the worst place first
    int64_t victor = 0;        // the last lord who has beaten him since his last challenge; 0: nobody
    FIELDS(best, readyAt, offered, victor);
};

// A lord or a guard, with his place and his line-ups.
struct Rival {
    int place = 0;
    Lord lord;  // id 0: a guard
    std::vector<FightSide> lineUps;
};

class Ladder {
public:
    struct Info {
        int level = 1;    // required level
        int lineUps = 1;  // number of line-ups per lord
        int offers = 3;   // maximum number of opponents to choose from
        LadderPlaces& (*places)() = nullptr;
        Climber& (*climber)(Peer&) = nullptr;
        std::vector<FightSide> (*defence)(Peer&) = nullptr;  // returns the line-ups that defend a player's place
        // Fights for the place of a player. Returns true if the attacker wins.
        bool (*fight)(const Rival& attacker, const Rival& defender) = nullptr;
        void (*tell)(Peer&) = nullptr;  // sends the player his current state
        std::string name;
    };
    explicit Ladder(Info info) : m_info(info) {}

    int placeOf(int64_t roleId) const;  // 0: none
    int placeOf(Peer& peer) const { return placeOf(peer.role().id); }
    const std::map<int, int64_t>& holders() const;
    Rival at(int place) const;
    std::vector<Rival> between(int first, int last) const;  // returns the holders of these places, at most 100

    // Chooses new opponents for the player. The last lord who has beaten him is always among them, until the player has
    // made a challenge.
    void offer(Peer& peer) const;
    // Offers the winner as an opponent to the player whom he has beaten, and sends this player his new state. Does
    // nothing for computer-controlled lords.
    void sendBeaten(int64_t roleId, int64_t victor) const;
    std::vector<Rival> offered(Peer& peer) const;
    // Returns an opponent for a challenge. Refuses opponents who weren't offered or have left the place. Also refuses
    // if the player's level is too low or if his pause hasn't ended.
    Rival opponent(Peer& peer, int place, int64_t roleId) const;
    // Gives the player this place if it is better than his own. The old holder gets the player's old place, or none if
    // the player had none. Returns the diamonds for a new best place, or 0.
    int take(Peer& peer, int place) const;
    void rest(Peer& peer) const;     // starts the pause before the next challenge
    void endRest(Peer& peer) const;  // ends the pause for diamonds
    // Computer-controlled lords challenge others above them. Players whom they challenge get a mail.
    void simulateNight() const;

private:
    Rival lordAt(int place, const Lord& lord) const;
    Rival guardAt(int place) const;
    int64_t powerHere(const Lord& lord) const;  // shown fight power of all his line-ups together
    int64_t guardPowerAt(int place) const;
    void challenge(const Lord& lord) const;
    void setVictor(int64_t roleId, int64_t victor) const;
    void swap(int64_t roleId, int place) const;
    Info m_info;
    mutable std::map<int, int64_t> m_guardPowers;  // by place; they never change
};

int arenaPlaceOf(Peer& peer);                // place in the arena with one line-up; 0: none
ItemCounts rewardOf(int place, bool isWon);  // reward for a challenge

// Fills the fields that the entries of both arenas have in common. Leaves out the cards, because their types differ.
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
