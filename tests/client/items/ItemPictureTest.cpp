/*
 * Checks which picture and corner mark an item gets and how its icon is sized. The first two tests
 * walk the configured rows, so the ids come from the configuration, and the last one uses fixed
 * ids. Items may share a picture as long as the mark tells them apart.
 */
#include "Item/ItemPicture.h"

#include <map>

#include "Item/ItemUtil.h"
#include "platform/Texture.h"
#include "shared/items/ItemConfig.h"
#include "support/GameTest.h"

using ItemPictureTest = GameTest;

// For example, all volumes of "枪谱" share a drawing, and a mark in the corner shows the number of the volume.
TEST_F(ItemPictureTest, ItemsWithDifferentNamesLookDifferent) {
    std::map<std::pair<std::shared_ptr<Texture>, std::string>, std::string> names;
    std::vector<std::string> alike;
    for (const ItemConfig& row : ItemConfig::rows()) {
        const ItemPicture look = ItemPicture::of(row.id);
        ASSERT_TRUE(look.picture) << row.name;
        // emplace keeps the first name stored for a picture and mark. A later row with the same
        // name therefore passes, and one with another name is reported against the first.
        const auto& other = names.emplace(std::pair{look.picture, look.mark}, row.name).first->second;
        if (other != row.name) alike.push_back(row.name + " like " + other);
    }
    EXPECT_TRUE(alike.empty()) << testing::PrintToString(alike);
}

TEST_F(ItemPictureTest, OnlyItemsWithSharedPictureHaveMark) {
    const auto looks = [](const char* name) {
        for (const ItemConfig& row : ItemConfig::rows()) {
            if (row.name == name) return ItemPicture::of(row.id);
        }
        return ItemPicture();
    };
    const std::pair<const char*, const char*> cases[] = {
        {"关羽", ""},      {"关羽碎片", ""},      {"青龙刀碎片", ""}, {"枪谱·三卷", "三"},
        {"扳指·子", "子"}, {"君主头盔·玄铁", ""}, {"铭文·力", ""},    {"城池外观·至尊", "至"}};
    for (const auto& [name, mark] : cases) EXPECT_EQ(looks(name).mark, mark) << name;
}

TEST_F(ItemPictureTest, IconIsDrawnInSizeOfItsPlace) {
    constexpr int kBattleMerit = 107, kGuanYu = 10001;
    for (const int id : {+ItemId::kGold, +ItemId::kDiamond, kBattleMerit})
        EXPECT_FLOAT_EQ(ItemPicture::icon(id, 22)->size().width, 22) << id;
    // This compares pointers: for this id the icon is the very same texture as the picture, not a
    // resized copy.
    EXPECT_EQ(ItemPicture::icon(kGuanYu, 22), ItemPicture::of(kGuanYu).picture);
}
