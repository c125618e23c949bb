/*
 * Draws a picture for an item from its id: type, name and quality pick the shape and a character,
 * and a second character may become the corner mark. Heroes, their fragments and all other items
 * take three separate paths, tested in that order.
 */
#include "Item/ItemPicture.h"

#include "Item/ItemIds.h"
#include "Item/ItemUtil.h"
#include "Util/Text.h"
#include "platform/Art.h"
#include "platform/Theme.h"

namespace {
Theme::ItemShape shapeOf(int itemId) {
    switch (ItemUtil::getType(itemId)) {
        case ItemCommonType::kGameRes:
            // Gold alone among the currencies gets the money shape; diamonds share the goods shape
            // with the kinds that have no case here.
            return itemId == ItemId::kGold ? Theme::ItemShape::Money : Theme::ItemShape::Goods;
        case ItemCommonType::kEquip:
        case ItemCommonType::kLordEquip: return Theme::ItemShape::Equipment;
        case ItemCommonType::kSpall: return Theme::ItemShape::Fragment;
        case ItemCommonType::kRune:
        case ItemCommonType::kInscription:
        case ItemCommonType::kTactics: return Theme::ItemShape::Rune;
        case ItemCommonType::kFaBao: return Theme::ItemShape::Treasure;
        case ItemCommonType::kPropPack: return Theme::ItemShape::Pack;
        default: return Theme::ItemShape::Goods;
    }
}
}  // namespace

ItemPicture ItemPicture::of(int itemId) {
    constexpr std::string_view kDot = "·";  // "枪谱·三卷"
    const std::string& name = ItemUtil::getName(itemId);
    const int quality = ItemUtil::getQuality(itemId);
    const Theme::ItemShape shape = shapeOf(itemId);
    // Heroes and their pieces are known by their names, all else by what it is.
    const auto category = ItemUtil::getItemCategory(itemId);
    if (category == ItemType::kHero) {
        const auto [surname, given] = Text::splitName(name);
        return {Theme::heroFace(surname, given, quality), ""};
    }
    if (category == ItemType::kHeroSpall) {
        // The hero is the first entry of the fragment's target list; his name, not the fragment's,
        // gives both characters.
        const std::string& hero = ItemUtil::getName(ItemUtil::getTargetInfo(itemId)->front().first);
        return {Theme::itemPicture(shape, quality, Text::getChar(hero, 1)),
                Text::getChar(Text::splitName(hero).second, 1)};
    }
    // For "枪谱·三卷" the mark comes from "三卷". The dot takes two bytes in UTF-8, so the search result
    // is moved on by its whole size.
    const size_t dot = name.find(kDot);
    return {Theme::itemPicture(shape, quality, Text::getChar(name, 1), Art::emblemOf(name)),
            dot == std::string::npos ? "" : Text::getChar(std::string_view(name).substr(dot + kDot.size()), 1)};
}
