/*
 * Checks that the settings panel saves a change at once, how the redeem dialog reacts to empty,
 * refused and accepted codes, and when the redeem button is hidden.
 */
#include "Login/SettingPanel.h"

#include "GameSetting.h"
#include "Setting.h"
#include "platform/Files.h"
#include "platform/Widgets.h"
#include "proto/Player.pb.h"
#include "support/GameTest.h"

TEST_F(GameTest, SettingIsSavedAtOnce) {
    GamePlayer::instance().setPlayerID(10000028461973);
    auto& panel = scene().openDialog<SettingPanel>();
    EXPECT_EQ(textOf(panel, "usenumber"), "10000028461973");
    EXPECT_TRUE(isShown(panel, "selectbg.select1"));
    // Music is on at first, so the first tap turns it off and the second one on again.
    for (const bool isOn : {false, true}) {
        tap(panel, "selectbg");
        EXPECT_EQ(isShown(panel, "selectbg.select1"), isOn);
        // Reads the saved record instead of the object in memory, so a change that was not written
        // yet would be noticed.
        EXPECT_EQ(Files::loadRecord("GameSetting")["isOpenMusic"], isOn);
    }
    EXPECT_TRUE(GameSetting::instance().getFlag("isOpenSound"));
}

TEST_F(GameTest, RedeemDialogClosesOnlyWhenCodeIsAccepted) {
    tap(scene().openDialog<SettingPanel>(), "Redeem");
    auto& dialog = needDialog<RedeemUI>();
    tap(dialog, "save");
    EXPECT_NOTHING_SENT();  // the input is empty
    EXPECT_EQ(tips(), std::vector<std::string>{"兑换码无效"});
    dialog.need<TextInput>("name").setString(" peach ");  // pasted with spaces
    tap(dialog, "save");
    EXPECT_SENT("msgc10212", "code: \"peach\"");
    // A refused code stays in the dialog as it was typed. The spaces are removed only in the
    // request, not in the input.
    reply<msg::msgs10212>("err_code: 10012");
    EXPECT_EQ(dialog.need<TextInput>("name").getString(), " peach ");
    reply<msg::msgs10212>("item_id_list: 1001 item_num_list: 5");
    wait(0.5f);
    EXPECT_EQ(scene().getDialog<RedeemUI>(), nullptr);
}

TEST_F(GameTest, RedeemButtonIsHiddenDuringReview) {
    g_setting.platform = Platform::Ios;
    g_serverConfig.isAudit = true;
    auto& panel = scene().openDialog<SettingPanel>();
    for (const char* child : {"Redeem", "text5"}) EXPECT_FALSE(isShown(panel, child)) << child;
    g_serverConfig.isAudit = false;
}
