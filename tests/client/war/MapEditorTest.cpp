#include <filesystem>

#include "Tools/LegionEditScene.h"
#include "platform/Files.h"
#include "platform/Widgets.h"
#include "support/GameTest.h"
#include "support/OwnFiles.h"

// The cell editor of the war maps, as developers use it.

namespace {

class MapEditorTest : public GameTest {
protected:
    LegionEditScene& enter(GameMapType map = GameMapType::kLegionMap) {
        switchScene<LegionEditScene>({map});
        wait(3);
        return dynamic_cast<LegionEditScene&>(scene());
    }
    static void press(const char* key) { listener().onKeyDown(key); }
    static void release(const char* key) { listener().onKeyUp(key); }
    // Converts a point of the map to a point of the screen.
    static Vec at(Vec onMap) { return g_scene->need("m_csNode").convertToWorldSpace(onMap); }
    static const std::vector<int>& landOf(const LegionEditScene& editor, int city) {
        return editor.getCeils().getCitys().at(city).ceilList;
    }

    OwnFiles m_files;

private:
    static ApplicationListener& listener() { return dynamic_cast<ApplicationListener&>(*g_scene); }
};

}  // namespace

TEST(EditedCeilsTest, PointBelongsToDrawnCell) {
    EXPECT_EQ(EditedCeils::keyAt({1125, 600}), -992);
    EXPECT_EQ(EditedCeils::keyAt({125, 80}), 1);
    EXPECT_EQ(EditedCeils::keyAt({125, 70}), -1000);
}

TEST_F(MapEditorTest, SavingUnchangedTableKeepsItsText) {
    for (const auto& [map, table] : {std::pair(GameMapType::kEmperorMap, "tables/CeilsConfig.json"),
                                     std::pair(GameMapType::kRescueMap, "tables/RescueCeilsConfig.json")}) {
        const std::string text = Files::read(table).value();
        m_files.write(table, text + " ");
        EXPECT_TRUE(EditedCeils(map).save());
        EXPECT_EQ(Files::read(table), text);
    }
}

TEST_F(MapEditorTest, HeldKeyAddsAndRemovesCells) {
    m_files.write("tables/CeilsConfig.json", R"({"rows": [{"id": 1, "ceilList": [9009], "color": 21}]})");
    LegionEditScene& editor = enter();
    editor.focuseCity(1);
    const Vec city = editor.getCityNode(1)->getPosition();
    const int key = EditedCeils::keyAt(city);
    const auto stroke = [&] { drag(at(city), at(city + Vec{250, 0})); };

    press("A");
    stroke();  // no city is selected yet
    release("A");
    EXPECT_EQ(landOf(editor, 1), std::vector{9009});

    tapAt(at(city));
    EXPECT_EQ(textOf(editor, "EditMiniUI.city"), "云南(1)");
    press("A");
    stroke();
    release("A");
    const std::vector<int> land = landOf(editor, 1);
    EXPECT_GE(land.size(), 4U);
    EXPECT_EQ(land[1], key);
    const Vec before = editor.getViewportCenterRatio();
    stroke();  // without the key, the mouse moves the map
    EXPECT_EQ(landOf(editor, 1), land);
    EXPECT_NE(editor.getViewportCenterRatio().x, before.x);

    // A cell of another city can't be added to the selected city, but it can be removed from the other city.
    editor.focuseCity(1);
    tapAt(at(editor.getCityNode(3)->getPosition()));
    EXPECT_EQ(editor.getCeils().getCitys().at(3).color, 1);  // colour 21 is the last one, so the next is 1
    press("A");
    tapAt(at(city));
    EXPECT_TRUE(landOf(editor, 3).empty());
    press("Q");
    tapAt(at(city));
    release("Q");
    release("A");
    EXPECT_EQ(std::ranges::count(landOf(editor, 1), key), 0);

    press("S");
    EXPECT_NE(Files::read("tables/CeilsConfig.json")->find(R"({"id": 3, "ceilList": [], "color": 1})"),
              std::string::npos);
    EXPECT_NE(tips().back().find("CeilsConfig.json"), std::string::npos);
}

TEST_F(MapEditorTest, KeysTypedInDialogTriggerNoEditorCommand) {
    const std::string table = "tables/CeilsConfig.json", text = R"({"rows": [{"id": 1, "ceilList": [], "color": 2}]})";
    m_files.write(table, text);
    LegionEditScene& editor = enter();
    tap(editor, "EditMiniUI.smallmap.search");
    wait(0.5f);
    Dialog* search = scene().getDialog("LegionEditSearchCityPanel");
    ASSERT_NE(search, nullptr);
    press("S");
    EXPECT_EQ(Files::read(table), text);

    // A city that isn't in the table is found only by its number.
    EXPECT_EQ(search->find("scrollView.updateItem2"), nullptr);
    search->need<TextInput>("editor").setString("0072");
    tap(*search, "search");
    EXPECT_EQ(textOf(*search, "scrollView.updateItem1.number"), "72");
    tap(*search, "scrollView.updateItem1.goto");
    wait(0.5f);
    EXPECT_EQ(scene().getDialog("LegionEditSearchCityPanel"), nullptr);
    EXPECT_NEAR(editor.getViewportCenterRatio().x, editor.getPositionRatio(72).x, 0.01);
}
