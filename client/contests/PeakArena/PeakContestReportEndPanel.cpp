/*
 * Chooses between two layouts by whether the player won the replayed fight, and fills the one
 * chosen. The constructor looks the report up by its id and picks the layout file; initNode
 * repeats the same test to fill it with the winner's figure or with the guide for a lost fight. A
 * tap on the mask, or on the guide's board, ends in leave, which changes the scene.
 */
#include "Arena/PlacePlate.h"
#include "Fight/FightResultBasePanel.h"
#include "Home/MenuScene.h"
#include "Looks/PlayerPictures.h"
#include "Player/GamePlayer.h"
#include "Registry.h"
#include "Report/ReportManager.h"
#include "UI/ViewUtil.h"
#include "Util/Text.h"
#include "platform/Audio.h"
#include "platform/Sprite.h"

// Shown after the replay of a fight in the peak arena. The dialog leads to the map if the player is in a match or in
// the emperor war, and otherwise to the home screen.
class PeakContestReportEndPanel : public FightResultBasePanel {
public:
    struct Args {
        int64_t reportId = 0;
        FIELDS(reportId);
    };
    explicit PeakContestReportEndPanel(Args args);

protected:
    void initNode() override;
    void onTouchMask(const Touch&) override { leave(); }

private:
    void showWinner();
    void showGuide();
    static void leave();
    // Belongs to ReportManager and is not freed here. It may be null, which the constructor and
    // initNode both treat as a fight that was not won.
    const Report* m_report;
};
REGISTER_DIALOG(PeakContestReportEndPanel, "PeakContest.PeakContestReportEndPanel");

PeakContestReportEndPanel::PeakContestReportEndPanel(Args args)
    : m_report(ReportManager::instance().getReport(args.reportId)) {
    // This test must stay the same as the one in initNode, since showWinner and showGuide look for
    // children of different layouts.
    fileName = m_report && m_report->isWon() ? "MenuScene/NodeUI/PeakContestWinshare" : "GameScene/NodeUI/Fail";
    isAnnouncement = true;
}

void PeakContestReportEndPanel::initNode() {
    const bool isWon = m_report && m_report->isWon();
    if (isWon)
        showWinner();
    else
        showGuide();
    ViewUtil::pulse(need("continue"));
    Audio::playEffect(isWon ? "TopArenaWin.mp3" : "TopArenaLose.mp3");
}

void PeakContestReportEndPanel::showWinner() {
    // The pointer is not tested here, because initNode calls this method only after isWon has been
    // read from a report that exists. The winner may be either side: a player who won as the
    // defender is taken from getDefencerInfo.
    const ReportSide& winner =
        m_report->isAttackerVictory() ? m_report->getAttackerInfo() : m_report->getDefencerInfo();
    setPlayerFigure(need<Sprite>("icon"), winner.icon);
    need<Label>("level").setString(std::to_string(winner.level));
    need<PlacePlate>("rank").setString(winner.name);
}

void PeakContestReportEndPanel::showGuide() {
    need<Label>("lord").setString(Text::getChar(GamePlayer::instance().getRoleName(), 1));
    Node& board = need("board");
    initFailedGuide(board);
    // Without the visible child the board becomes 400 wide and keeps its height. The test comes
    // after initFailedGuide, which has set up the board by then.
    if (!board.need("shouchong").isVisible()) board.setContentSize({400, board.getContentSize().height});
    board.onTap(leave);
}

void PeakContestReportEndPanel::leave() {
    if (GamePlayer::instance().isInWorld()) return switchScene("World.WorldScene");
    switchScene<MenuScene>();
}
