/*
 * Builds the rich text of an item's description from the arguments and the item table, and hands
 * it to HelpTips, which is the actual dialog.
 */
#include "Item/ItemTips.h"

#include "Item/ItemUtil.h"
#include "Serialize.h"
#include "platform/Label.h"

REGISTER_DIALOG(ItemTips, "Bag.ItemTips");

namespace {
std::string textOf(const ItemTips::Args& args) {
    const auto choose = [](const std::string& own, const std::string& table) {
        // The texts are escaped, so that their characters can't act as markup among the colour
        // tags added below.
        return Label::escape(own.empty() ? table : own);
    };
    const int quality = args.quality > 0 ? args.quality : ItemUtil::getQuality(args.itemId);
    std::string text = "<Q" + std::to_string(quality) + ">" + choose(args.strName, ItemUtil::getName(args.itemId)) +
                       "\n<A0>" + choose(args.strCommon, ItemUtil::getComment(args.itemId));
    const std::string ways = choose(args.strGetWays, ItemUtil::getItemGetWays(args.itemId));
    if (!ways.empty()) text += "\n<New3>" + Serialize::text("bag_ItemTips_ways") + ways;
    return text;
}
}  // namespace

ItemTips::ItemTips(Args args) : HelpTips({.text = textOf(args), .node = args.node}) {}
