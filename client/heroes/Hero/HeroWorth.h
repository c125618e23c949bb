#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <map>
#include <vector>

#include "Hero/AttributeMap.h"

class AttributeHelper;
struct ArmConfig;
struct FetterConfig;
struct HeroConfig;
struct TechnologyUpgradeConfig;
struct TerrBuildConfig;
struct TerrTechnsConfig;

// What each thing that makes a hero strong is worth, by the tables alone. The client's models add this up, and so does
// the game server for development, so that a battle begins with the men that the line-up promised.
namespace HeroWorth {

// The growth of one of the four base stats; the factor is that of the hero's quality and stars.
double growthOf(const HeroConfig& hero, int attrId, int level, double factor);
double growFactorOf(int quality, int star);
double firstOf(const HeroConfig& hero, int level, int star);  // who acts first
// All from level, quality and stars; `star` counts phases, five of them a star.
AttributeMap ofGrowth(const HeroConfig& hero, int level, int quality, int star);
// Those of one who begins with nothing else. Growth values that stars give count once.
AttributeHelper valuesOf(const HeroConfig& hero, int level, int quality, int star);
// Adds what any other source gives. Growth values count for each level.
void add(AttributeHelper& hero, const AttributeMap& given, int level);

// For all three pieces of equipment together: the lowest strengthening, and all stars of their washing.
AttributeMap ofMasters(int strength, int clear);
// The share that a deputy lends, of his growth.
double deputyShareOf(const HeroConfig& primary, int deputyId);
AttributeMap ofTroop(const ArmConfig& troop, const std::array<int, 4>& points);
// All that training has cost, phase by phase, and the steps between the phases.
std::map<int, int64_t> costOfTroop(int type, int phase, int points);
// Of each family of passive skills only the best counts. `power` is a factor on the fight power alone.
struct Skills {
    AttributeMap attributes;
    double power = 0;
};
Skills ofSkills(const std::vector<int>& skillIds, int level);
// A plain bond adds to what its hero has of the attribute already.
double ofBond(const FetterConfig& bond, const AttributeHelper& hero);
AttributeMap ofFates(const std::map<int, int>& levels);
AttributeMap ofSaint(int level);

AttributeMap ofBuilding(const TerrBuildConfig& level);
AttributeMap ofTechn(const TerrTechnsConfig& techn, int level, int soilderType);
double ofScience(const TechnologyUpgradeConfig& science, int level);
// The sciences of the legion for who leads these troops, by the level of each that counts.
AttributeMap ofSciences(int soilderType, const std::function<int(int id)>& levelOf);
int scienceLayerOf(const std::function<int(int id)>& levelOf);  // TechnologyAdditionConfig; 0: none yet

}  // namespace HeroWorth
