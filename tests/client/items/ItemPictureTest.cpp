#include "Item/ItemPicture.h"

#include <map>

#include "Item/ItemConfig.h"
#include "Item/ItemUtil.h"
#include "support/GameTest.h"

using ItemPictureTest = GameTest;

// Without pictures of their own, things of different names can still be told apart in the bag: by their emblem, kind
// and quality, or by what follows "·" in the name.
TEST_F(ItemPictureTest, NoTwoItemsLookAlike) {
    std::map<std::pair<std::shared_ptr<Texture>, std::string>, std::string> names;
    std::vector<std::string> alike;
    for (const ItemConfig& row : ItemConfig::rows()) {
        const ItemPicture look = ItemPicture::of(row.id);
        ASSERT_TRUE(look.picture) << row.name;
        const auto& other = names.emplace(std::pair{look.picture, look.mark}, row.name).first->second;
        if (other != row.name) alike.push_back(row.name + " like " + other);
    }
    EXPECT_TRUE(alike.empty()) << testing::PrintToString(alike);
}

TEST_F(ItemPictureTest, HeroesAndTheirPiecesAreKnownByTheirWholeName) {
    const auto looks = [](const char* name) {
        for (const ItemConfig& row : ItemConfig::rows()) {
            if (row.name == name) return ItemPicture::of(row.id);
        }
        return ItemPicture();
    };
    EXPECT_NE(looks("关羽").picture, looks("关平").picture);
    EXPECT_EQ(looks("关羽碎片").mark, "羽");
    EXPECT_EQ(looks("夏侯惇碎片").mark, "惇");
    EXPECT_EQ(looks("枪谱·三卷").mark, "三");
    EXPECT_EQ(looks("青龙刀碎片").mark, "");
}
