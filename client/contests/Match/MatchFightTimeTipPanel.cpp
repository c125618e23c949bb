/*
 * Turns a server time into an H:M:S text and picks one of two rule texts, depending on whether the
 * player is in the king map. The close handler saves the state of the checkbox and then runs the
 * opener's callback.
 */
#include <functional>

#include "Dialog.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "Util/TimeText.h"
#include "World/WorldMapManager.h"
#include "platform/Widgets.h"

// Shows when the protection on the map ends and the fights begin (战斗时间).
class MatchFightTimeTipPanel : public Dialog {
public:
    struct Args {
        int64_t time = 0;  // server time at which the fight begins
        std::function<void()> callback;
        FIELDS(time);
    };
    explicit MatchFightTimeTipPanel(Args args);

protected:
    void initNode() override;

private:
    const int64_t m_time;
};
REGISTER_DIALOG(MatchFightTimeTipPanel, "Match.MatchFightTimeTipPanel");

MatchFightTimeTipPanel::MatchFightTimeTipPanel(Args args) : m_time(args.time) {
    fileName = "MenuScene/NodeUI/timecue";
    maskOpacity = 0;
    // The callback moves into the handler, because args ends with the constructor. The checkbox is
    // read on closing, so its last state counts.
    addCloseCallback([this, callback = std::move(args.callback)](Dialog&) {
        if (need<CheckBox>("check").isSelected()) WorldMapManager::instance().saveShowNextFightTimeTipRecord(false);
        if (callback) callback();
    });
}

void MatchFightTimeTipPanel::initNode() {
    need<Label>("time").setString(formatDate("H:M:S", m_time));
    need<Label>("rule").setString(
        Serialize::text(GamePlayer::instance().isInKingMap() ? "Match_ruleKing" : "Match_rule"));
}
