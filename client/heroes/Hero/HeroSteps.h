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

// What a hero can do and pay now to grow stronger; what costs nothing comes first.
enum class HeroStep {
    kWear,    // better equipment, or a treasure in an empty place
    kPoints,  // that he hasn't spent
    kStar,    // or the next phase of one
    kLevel,
    kTroop,  // all that is missing to its next phase
    kDeputy,
    kSkill,  // a book for a free slot
    kRune
};

// Every dot, arrow and button that leads to a hero's growth asks here. Only the strongest group wears dots, and who
// would join it after one tap: of forty heroes somebody always could do something.
namespace HeroSteps {

bool canTake(const Hero& hero, HeroStep step);
// The first on a tab of the hero panel, or on any.
std::optional<HeroStep> nextOf(const Hero& hero, std::string_view tab = {});
// Pieces that would make him stronger: what lies free, and for one of the strongest also what others wear. Deputies
// lend nothing of theirs.
std::function<bool(const Equip&)> betterEquipsFor(const Hero& hero);
bool canWear(const Hero& hero, int equipPos = 0);  // one of them, in any place if none is named
bool canWearTreasure(const Hero& hero);
// The book in the bag that gives him most: he doesn't know the skill, nor a better one of its family. Null for none.
const HeroPsvSkill* findBook(const Hero& hero);
// Where the next skill or rune replaces nothing: an open slot, else one that he can open and pay now. Null for none.
const PsvSkillSolt* findFreeSlot(const Hero& hero, HeroStep step);

bool isStrongest(const Hero& hero);  // one of the group
bool isAnyStrongest(const std::function<bool(const Hero&)>& check);
// By the levels that one tap brings, somebody else comes into the group. Null for nobody.
const Hero* getNextStrongest();
bool wearsDot(const Hero& hero, std::string_view tab = {});

std::vector<EventKey> events();  // after which the answers may be others

}  // namespace HeroSteps
