#pragma once

#include <cstdint>
#include <map>
#include <optional>

#include "Fabao/FabaoTables.h"
#include "Hero/AttributeMap.h"

class BaseItemModel;

// What a treasure gives, by its item and how far it has grown. What the tables lack gives nothing.
namespace FabaoUtil {

AttributePairs getLevelAttributeList(int itemId, int level, int star);
AttributePairs getJinglianAttributeList(int itemId, int degree, int star);
AttributeMap getAllAttributes(int itemId, int level, int degree, int star);
double getStarLevelAttributesEnhanciveFactor(int itemId, int star);
// The attribute that the higher star row has first.
std::optional<std::pair<int, double>> getDifferentBetweenStarLevel(int itemId, int star, int nextStar);
std::map<int, int64_t> getRebornReturn(int itemId, int level, int degree, int star);
// Lists of equipment and treasures begin with the best, and with what has grown most.
bool equipmentAndFabaoSortFunc(const BaseItemModel& a, const BaseItemModel& b);

}  // namespace FabaoUtil
