#include "Item/ItemPicture.h"

#include <map>

#include "Item/ItemUtil.h"
#include "Pictures/ThemeItems.h"
#include "Pictures/ThemePeople.h"
#include "Util/Text.h"
#include "platform/Art.h"
#include "platform/Sprite.h"
#include "platform/Theme.h"
#include "shared/heroes/HeroTables.h"
#include "shared/items/ItemIds.h"

namespace {
Theme::ItemShape shapeOf(int itemId) {
    switch (ItemUtil::getType(itemId)) {
        case ItemCommonType::kGameRes:
            return itemId == ItemId::kGold ? Theme::ItemShape::Money : Theme::ItemShape::Goods;
        case ItemCommonType::kEquip:
        case ItemCommonType::kLordEquip: return Theme::ItemShape::Equipment;
        case ItemCommonType::kSpall: return Theme::ItemShape::Fragment;
        case ItemCommonType::kFaBao: return Theme::ItemShape::Treasure;
        case ItemCommonType::kPropPack: return Theme::ItemShape::Pack;
        default: return Theme::ItemShape::Goods;
    }
}

// The drawing of an item. Similar items can share a drawing.
struct ItemArt {
    std::string art;        // name of the drawing; empty if there is none
    bool isShared = false;  // several items share the drawing, and only the end of their names differs
};
ItemArt drawingOf(int itemId) {
    using enum ItemCommonType;
    static const std::map<ItemCommonType, std::string> worn{
        {kEquip, "equip-"}, {kFaBao, "fabao-"},   {kLordEquip, "armour-"}, {kInscription, "inscription-"},
        {kRune, "rune-"},   {kHammer, "hammer-"}, {kTactics, "manual-"},   {kSpecialItem, "beast-"}};
    const std::string id = std::to_string(itemId), goods = "goods-";
    if (ItemUtil::isRefinement(itemId)) return {"refine-" + id.substr(id.size() - 1), true};
    const ItemCommonType type = ItemUtil::getType(itemId);
    if (const auto kind = worn.find(type); kind != worn.end()) {
        // Similar items, for example a piece of lord equipment in several qualities, share the beginning of their ids
        // and use the same drawing.
        for (std::string start = id; !start.empty(); start.pop_back()) {
            if (Art::exists(kind->second + start)) return {kind->second + start, type == kTactics};
        }
    }
    if (Art::exists(goods + id)) return {goods + id, true};
    // A fragment must not look like the whole item, and a hero's name doesn't describe a thing.
    const bool isThing = type != kSpall && type != kHero;
    const std::string emblem = isThing ? Art::emblemOf(ItemUtil::getName(itemId)) : "";
    return Art::exists(goods + emblem) ? ItemArt{goods + emblem, true} : ItemArt{};
}

// The signs of gold and diamonds, for example beside a price. A final picture of such an item also replaces its sign.
Theme::NewPicture::Maker signOf(int itemId) {
    return [itemId](const Theme::PictureText& text) {
        const float scale = text.part(2).empty() ? 1 : std::stof(text.part(2));
        return pictureOf(ItemUtil::getIconImage(itemId), Art::texture({text.part(0), text.part(1), scale}));
    };
}
const Theme::NewPicture coin("coin", signOf(ItemId::kGold)), ingot("ingot", signOf(ItemId::kDiamond));
}  // namespace

ItemPicture ItemPicture::of(int itemId, bool isNamed, int quality) {
    constexpr std::string_view kDot = "·";  // for example in "枪谱·三卷"
    const std::string& name = ItemUtil::getName(itemId);
    if (quality == 0) quality = ItemUtil::getQuality(itemId);
    const Theme::ItemShape shape = shapeOf(itemId);
    const auto category = ItemUtil::getItemCategory(itemId);
    if (category == ItemType::kHero || category == ItemType::kHeroSpall) {
        const bool isWhole = category == ItemType::kHero;
        const int heroId = isWhole ? itemId : ItemUtil::getTargetInfo(itemId)->front().first;
        const auto row = HeroConfig::find(heroId);
        const Theme::Person hero = row ? personOf(*row, quality) : Theme::Person{ItemUtil::getName(heroId), quality};
        return {isWhole ? Theme::heroFace(hero, isNamed) : Theme::heroPiece(hero), ""};
    }
    const auto [art, isShared] = drawingOf(itemId);
    const size_t dot = art.empty() || isShared ? name.find(kDot) : std::string::npos;
    return {art.empty() ? Theme::itemPicture(shape, quality, Text::getChar(name, 1), Art::emblemOf(name))
                        : Theme::drawnItem(art, quality),
            dot == std::string::npos ? "" : Text::getChar(std::string_view(name).substr(dot + kDot.size()), 1)};
}

std::shared_ptr<Texture> ItemPicture::icon(int itemId, float width) {
    const std::string art = itemId == ItemId::kGold      ? "coin"
                            : itemId == ItemId::kDiamond ? "ingot"
                                                         : drawingOf(itemId).art;
    const auto drawing =
        art.empty() ? of(itemId).picture : Art::texture({art, "", width / Art::texture({art})->size().width});
    return pictureOf(ItemUtil::getIconImage(itemId), drawing);
}
