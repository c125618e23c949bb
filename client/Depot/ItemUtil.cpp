/*
 * Answers questions about an item id from its ItemConfig row, and falls back to a default row
 * where the table has none, so callers need no null check.
 */
#include "Depot/ItemUtil.h"

#include "platform/Log.h"

REGISTER_TABLE(ItemConfig);

namespace {
const ItemConfig& rowOf(int itemId) {
    // Static, because getName() and getComment() return references into it that must outlive the
    // call.
    static const ItemConfig none;
    const ItemConfig* row = ItemConfig::find(itemId);
    return row ? *row : none;
}
}  // namespace

ItemCommonType ItemUtil::getType(int itemId) {
    if (!ItemConfig::find(itemId)) logLine(std::to_string(itemId) + "道具不存在");
    return rowOf(itemId).itype;
}
const std::string& ItemUtil::getName(int itemId) { return rowOf(itemId).name; }
const std::string& ItemUtil::getComment(int itemId) { return rowOf(itemId).comment; }
int ItemUtil::getQuality(int itemId) { return rowOf(itemId).quality; }

std::string ItemUtil::getIconImage(int itemId) {
    if (itemId <= 0) return {};
    const ItemConfig* row = ItemConfig::find(itemId);
    // Without a row the id itself serves as the icon number: 57 gives "Icons/Item/57.png".
    return "Icons/Item/" + std::to_string(row ? row->icon : itemId) + ".png";
}
