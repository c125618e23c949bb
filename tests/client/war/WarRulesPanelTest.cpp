/*
 * Opens the panel with the rules of the legion war and the king war and compares its pages as
 * lists of strings. rowsOf() reads the rows of one page by its name, whereas the second test walks
 * through all tabs and reads whichever page is visible. Each tap on a tab is followed by half a
 * second, in which the new page appears.
 */
#include "WarWeek/RulesPanel.h"
#include "platform/Label.h"
#include "platform/ScrollView.h"
#include "support/GameTest.h"

namespace {

class WarRulesPanelTest : public GameTest {
protected:
    RulesPanel& open(RulesType type) {
        auto& panel = scene().openDialog<RulesPanel>({.rulesType = type});
        wait(1);
        return panel;
    }
    // Returns the texts of a page's rows. A row with rewards but without a rank has the text "".
    std::vector<std::string> rowsOf(Node& panel, const std::string& page) {
        std::vector<std::string> rows;
        for (const auto& item : panel.need<ScrollView>("page." + page + ".list").getItems()) {
            // An item can have either label or both. A missing one is skipped, while an empty one
            // is kept, so rows with rewards stay visible in the comparison.
            for (const char* name : {"name", "num"}) {
                if (const auto* text = item->find<Label>(name)) rows.push_back(text->getString());
            }
        }
        return rows;
    }
};

}  // namespace

TEST_F(WarRulesPanelTest, LastPageOfRulesShowsRewards) {
    auto& legion = open(RulesType::kLegion);
    EXPECT_EQ(textOf(legion, "title"), "军团战规则");
    EXPECT_EQ(rowsOf(legion, "WarRuleTextNode").front(), "基本规则");
    tap(legion, "tep5");
    wait(0.5f);
    EXPECT_FALSE(isShown(legion, "page.WarRuleTextNode"));
    EXPECT_EQ(
        rowsOf(legion, "LegionWarRuleRewardNode"),
        (std::vector<std::string>{"军团排名奖励", "<A2>第1名  所需个人积分：2000", "", "<A2>第2名  所需个人积分：2000",
                                  "", "<A2>第3名  所需个人积分：2000", "", "个人排名奖励", "第1名", "第2名", "第3名",
                                  "第4-10名", "积分累计奖励", "<A2>每累计1000个人积分可获得1份，获取上限：10", ""}));
    legion.close();
    wait(1);

    auto& king = open(RulesType::kKing);
    // The king war has only three tabs, so its rewards are on tep3 and not on tep5.
    EXPECT_FALSE(isShown(king, "tep4"));
    tap(king, "tep3");
    wait(0.5f);
    EXPECT_EQ(rowsOf(king, "KingWarRuleRewardNode"),
              (std::vector<std::string>{"队伍排名奖励（主公）", "第1名", "第2名", "第3名", "第4-12名",
                                        "队伍排名奖励（队员）", "第1名", "第2名", "第3名", "第4-12名"}));
}

// A placeholder such as {legions} remains in the text if figures() in RulesPanel.cpp has no value for it.
TEST_F(WarRulesPanelTest, RulesContainNumbersFromTables) {
    auto& panel = open(RulesType::kLegion);
    std::string all;
    for (int tab = 1; tab <= 4; ++tab) {
        tap(panel, "tep" + std::to_string(tab));
        wait(0.5f);
        for (const auto& page : panel.need("page").getChildren()) {
            for (const auto& item : page->need<ScrollView>("list").getItems()) {
                // Pages of earlier tabs can still be children of the panel, so hidden ones are
                // skipped; otherwise their texts would be read again.
                if (const auto* text = page->isVisible() ? item->find<Label>("name") : nullptr)
                    all += text->getString();
            }
        }
    }
    EXPECT_EQ(all.find('{'), std::string::npos) << all;
    // An empty text has no placeholders either, so some finished sentences are looked for as well.
    for (const char* part : {"每场由4个军团争夺", "交战30分钟后进入决战", "每10矿石1分，最多10000分", "每分钟840分"})
        EXPECT_NE(all.find(part), std::string::npos) << part;
}
