#pragma once

#include <cstdint>
#include <string>

#include "Depot/ItemConfig.h"
#include "Util/Text.h"

// What the item table says of an id. Ids without a row are shown as they can be.
namespace ItemUtil {
ItemCommonType getType(int itemId);
const std::string& getName(int itemId);
const std::string& getComment(int itemId);
int getQuality(int itemId);            // 1 to 8
std::string getIconImage(int itemId);  // empty for ids of 0 and below
// "9.9千", "12.5万"; up to 1000 as it is.
inline std::string formatItemCount(int64_t count) { return Text::formatCount(count); }
}  // namespace ItemUtil
