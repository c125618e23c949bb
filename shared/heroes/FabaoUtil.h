#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "shared/heroes/AttributeMap.h"
#include "shared/heroes/FabaoTables.h"

class BaseItemModel;

// Computes the effects of a treasure (法宝) from the tables. If a table has no row for a step, the step gives nothing.
namespace FabaoUtil {

AttributePairs getLevelAttributeList(int itemId, int level, int star);
AttributePairs getJinglianAttributeList(int itemId, int degree, int star);
AttributeMap getAllAttributes(int itemId, int level, int degree, int star);
double getStarLevelAttributesEnhanciveFactor(int itemId, int star);
AttributePairs getStarLevelAttributeList(int itemId, int star);  // attributes of the stars alone
int getFabaoMaxLevel(int itemId);
int getFabaoMaxRefineDegree(int itemId);
int getFabaoMaxStarLevel(int itemId);

// A new attribute or a higher skill level that a treasure gets with more stars.
struct StarGain {
    std::pair<int, double> attribute{};
    int skill = 0;  // 0: the gain is an attribute
};
std::optional<StarGain> getDifferentBetweenStarLevel(int itemId, int star, int nextStar);

// Returns the treasure's skill (专属特技), or 0 if it has none with this number of stars.
int getFabaoSkillId(int itemId, int star);
int getFabaoSkillIconId(int itemId, int star);
inline bool hasSkillOnFabao(int itemId, int star) { return getFabaoSkillId(itemId, star) > 0; }
std::string getSkillName(int skillId);
// A line of text for each of the six levels of a skill.
struct SkillLines {
    std::vector<std::string> lines;
    int reached = 0;  // the highest level that the treasure has reached, from 1; 0 if `hidesStars` is set
};
SkillLines getSkillDescriptionList(int itemId, int skillId, bool hidesStars = false);

std::map<int, int64_t> getRebornReturn(int itemId, int level, int degree, int star);
// Sorts treasures by quality and then by stars, the best first.
bool fabaoSortFunc(const BaseItemModel& a, const BaseItemModel& b);
// Sorts lists that contain equipment and treasures: by quality, by type, and then by strengthening or stars.
bool equipmentAndFabaoSortFunc(const BaseItemModel& a, const BaseItemModel& b);

}  // namespace FabaoUtil
