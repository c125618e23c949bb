#pragma once

#include <functional>
#include <optional>
#include <string_view>
#include <vector>

#include "EventDispatcher.h"

class Equip;
class Hero;
class HeroPsvSkill;
class PsvSkillSolt;

// Ways to make a hero stronger, in the order in which HeroSteps::nextOf() tries them.
enum class HeroStep {
    kWear,    // better equipment, or a treasure if he has none
    kPoints,  // free attribute points
    kStar,    // a star or a phase
    kLevel,
    kTroop,  // the next phase of his troops
    kDeputy,
    kSkill,  // a skill book for a free slot
    kRune
};

// Finds out how the player's heroes can become stronger now. Red dots show this for the strongest heroes, and for
// heroes who would become one of them with a single tap for up to ten levels.
namespace HeroSteps {

bool canTake(const Hero& hero, HeroStep step);
// Returns the first possible step on a tab of HeroPanel. An empty `tab` means all tabs.
std::optional<HeroStep> nextOf(const Hero& hero, std::string_view tab = {});
// Returns a function that checks whether the hero would become stronger with a piece of equipment. Pieces that are
// already worn count only if the hero is one of the strongest and the wearer isn't.
std::function<bool(const Equip&)> betterEquipsFor(const Hero& hero);
bool canWear(const Hero& hero, int equipPos = 0);  // true if a better piece is available for the slot; 0: any slot
bool canWearTreasure(const Hero& hero);
// Returns the best skill book in the bag that would improve the hero, or null. Books don't count if he already has an
// equal or better skill of the same type.
const HeroPsvSkill* findBook(const Hero& hero);
// Returns an open slot without a skill or rune. If there is none, returns a slot that the player can open and pay now,
// or null.
const PsvSkillSolt* findFreeSlot(const Hero& hero, HeroStep step);

bool isStrongest(const Hero& hero);  // true if he is one of the six strongest heroes
bool isAnyStrongest(const std::function<bool(const Hero&)>& check);
// Returns a hero who would become one of the strongest with a single tap that raises up to ten levels, or null.
const Hero* getNextStrongest();
bool wearsDot(const Hero& hero, std::string_view tab = {});

std::vector<EventKey> events();  // after these events, the results of the functions can change

}  // namespace HeroSteps
