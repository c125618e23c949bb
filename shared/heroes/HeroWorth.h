#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <map>
#include <vector>

#include "shared/heroes/AttributeMap.h"

class AttributeHelper;
struct ArmConfig;
struct FetterConfig;
struct HeroConfig;
struct TechnologyUpgradeConfig;
struct TerrBuildConfig;
struct TerrTechnsConfig;

// Calculates from the tables which attributes a hero gets from the sources below. The client and the development server
// both use these functions.
namespace HeroWorth {

// Returns one of the four base attributes: the initial value and its growth by level, quality and stars, without
// HeroConfig::extra_attribute. `factor` is the result of growFactorOf().
double growthOf(const HeroConfig& hero, int attrId, int level, double factor);
double growFactorOf(int quality, int star);
double firstOf(const HeroConfig& hero, int level, int star);  // the hero with the highest value acts first
// All attributes from level, quality and stars. `star` counts phases, five for each star.
AttributeMap ofGrowth(const HeroConfig& hero, int level, int quality, int star);
// The same attributes for a hero without any other bonuses. Growth values from stars are added once, not for each
// level.
AttributeHelper valuesOf(const HeroConfig& hero, int level, int quality, int star);
// Adds the bonuses of any other source. Growth values are multiplied by the level.
void add(AttributeHelper& hero, const AttributeMap& given, int level);

// The bonuses for all equipment together. `strength` is the lowest strengthening of the three pieces, `clear` the sum
// of their washed stars.
AttributeMap ofMasters(int strength, int clear);
// The share of a deputy's base attributes that his primary hero gets.
double deputyShareOf(const HeroConfig& primary, int deputyId);
AttributeMap ofTroop(const ArmConfig& troop, const std::array<int, 4>& points);
// The price of all training up to this phase and these points, including the steps between the phases.
std::map<int, int64_t> costOfTroop(int type, int phase, int points);
// The effect of a hero's passive skills. If he has several skills of the same type, only the best one counts. `power`
// is the share by which the skills raise the fight power, in addition to their attributes.
struct Skills {
    AttributeMap attributes;
    double power = 0;
};
Skills ofSkills(const std::vector<int>& skillIds, int level);
// The bonus of a bond depends on the attributes that the hero already has.
double ofBond(const FetterConfig& bond, const AttributeHelper& hero);
AttributeMap ofFates(const std::map<int, int>& levels);
AttributeMap ofSaint(int level);

AttributeMap ofBuilding(const TerrBuildConfig& level);
AttributeMap ofTechn(const TerrTechnsConfig& techn, int level, int soilderType);
double ofScience(const TechnologyUpgradeConfig& science, int level);
// The bonuses of the legion's sciences for heroes who lead this troop type. `levelOf` returns the level of a science.
AttributeMap ofSciences(int soilderType, const std::function<int(int id)>& levelOf);
int scienceLayerOf(const std::function<int(int id)>& levelOf);  // a row of TechnologyAdditionConfig; 0: none

}  // namespace HeroWorth
