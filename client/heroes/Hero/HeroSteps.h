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

// The ways to make a hero stronger. Those that cost nothing come first.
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

// Finds out how the player's heroes can become stronger now. The red dots, arrows and buttons for the ways in HeroStep
// use these functions; fates, refinement and tactics have checks of their own. Only the strongest heroes have these red
// dots, and heroes who would become one of them with a single tap. Otherwise there would always be a red dot, because a
// player has many heroes.
namespace HeroSteps {

bool canTake(const Hero& hero, HeroStep step);
// Returns the first possible step on a tab of HeroPanel. An empty `tab` means all tabs.
std::optional<HeroStep> nextOf(const Hero& hero, std::string_view tab = {});
// Returns a function that checks whether a piece of equipment would make the hero stronger. For one of the strongest
// heroes, this includes equipment that weaker heroes wear.
std::function<bool(const Equip&)> betterEquipsFor(const Hero& hero);
bool canWear(const Hero& hero, int equipPos = 0);  // true if a better piece exists for the slot; 0: any slot
bool canWearTreasure(const Hero& hero);
// Returns the best skill book in the bag that the hero can use, or null. He must not have the skill or a better one of
// the same family.
const HeroPsvSkill* findBook(const Hero& hero);
// Returns an open slot without a skill or rune. If there is none, returns a slot that the player can open and pay now,
// or null.
const PsvSkillSolt* findFreeSlot(const Hero& hero, HeroStep step);

bool isStrongest(const Hero& hero);  // true if he is one of the six strongest heroes
bool isAnyStrongest(const std::function<bool(const Hero&)>& check);
// Returns a hero who would become one of the strongest with a single tap on the button that raises his level, or null.
const Hero* getNextStrongest();
bool wearsDot(const Hero& hero, std::string_view tab = {});

std::vector<EventKey> events();  // after these events, the results of the functions can change

}  // namespace HeroSteps
