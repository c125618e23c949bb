#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "Hero/AttributeMap.h"
#include "Treasures/FabaoTables.h"

class BaseItemModel;

// What a treasure gives, by its item and how far it has grown. What the tables lack gives nothing.
namespace FabaoUtil {

AttributePairs getLevelAttributeList(int itemId, int level, int star);
AttributePairs getJinglianAttributeList(int itemId, int degree, int star);
AttributeMap getAllAttributes(int itemId, int level, int degree, int star);
double getStarLevelAttributesEnhanciveFactor(int itemId, int star);
AttributePairs getStarLevelAttributeList(int itemId, int star);  // what the stars add by themselves
int getFabaoMaxLevel(int itemId);
int getFabaoMaxRefineDegree(int itemId);
int getFabaoMaxStarLevel(int itemId);

// What the higher stars are the first to have: an attribute, else a skill.
struct StarGain {
    std::pair<int, double> attribute{};
    int skill = 0;  // above 0: it is this
};
std::optional<StarGain> getDifferentBetweenStarLevel(int itemId, int star, int nextStar);

// The treasure's own skill; 0 for none.
int getFabaoSkillId(int itemId, int star);
int getFabaoSkillIconId(int itemId, int star);
inline bool hasSkillOnFabao(int itemId, int star) { return getFabaoSkillId(itemId, star) > 0; }
std::string getSkillName(int skillId);
// Its six levels, a line each, with the stars that bring them.
struct SkillLines {
    std::vector<std::string> lines;
    int reached = 0;  // the last one that is there, from 1; 0 when the stars aren't told
};
SkillLines getSkillDescriptionList(int itemId, int skillId, bool hidesStars = false);

std::map<int, int64_t> getRebornReturn(int itemId, int level, int degree, int star);
// The best first, and what has the most stars.
bool fabaoSortFunc(const BaseItemModel& a, const BaseItemModel& b);
// Lists of equipment and treasures begin with the best, and with what has grown most.
bool equipmentAndFabaoSortFunc(const BaseItemModel& a, const BaseItemModel& b);

}  // namespace FabaoUtil
