/*
 * Lets the player rearrange and submit line-ups on a working copy, so that nothing reaches the
 * server until he submits. Data comes from CompetitionManager into two equal copies. Swapping rows
 * changes just the first, and a difference between the two marks an unsaved order. Saving goes to
 * the manager, which calls back and makes both copies equal again. Submitting waits for the
 * manager's sign-up notification, which closes the dialog.
 */
#include "AudioEngineEx.h"
#include "Dialog.h"
#include "LineUp/LineUp.h"
#include "LineUp/PeakContestTeamRow.h"
#include "LineUp/TeamExchange.h"
#include "LineUp/TeamsPanel.h"
#include "Looks/PlayerPictures.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "Tournament/CompetitionManager.h"
#include "UI/ConfirmPanel.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"

// The dialog for the player's five line-ups (演武编队). He can change their heroes and their order, and submit them.
class CompetitionDefenseFightPanel : public Dialog, public CompetitionObserver {
public:
    explicit CompetitionDefenseFightPanel(Args = {}) { fileName = "GameScene/NodeUI/CompetitionDefenseFight"; }

protected:
    void initNode() override;
    void updateTroopData(const TroopList&) override { readTroops(); }
    // News from the server may arrive while the player is reordering. The line-ups are read again
    // only if the two copies are equal, so an unsaved order isn't lost, and only if the manager's
    // line-ups differ, so an exchange isn't stopped for nothing.
    void onGetSelfCompetitionInfo() override {
        if (m_troops == m_read && m_read != withoutUnavailable(manager().getMyTroop())) readTroops();
    }
    void onSignUp() override { close(); }

private:
    static CompetitionManager& manager() { return CompetitionManager::instance(); }
    void readTroops();
    void refresh();
    void light(int troop);
    void replaceHeroes();
    // Sends the order on the screen, even if it was never saved. The dialog stays open until the
    // reply arrives through onSignUp.
    void submit() { manager().onSignUpRequest(m_troops); }
    void leave();

    TroopList m_troops;  // the line-ups on the screen, including changes of the order that aren't saved yet
    TroopList m_read;    // the line-ups that the manager returned last
    TeamExchange m_exchange;
};
REGISTER_DIALOG(CompetitionDefenseFightPanel, "Competition.CompetitionDefenseFightPanel");

void CompetitionDefenseFightPanel::initNode() {
    observe(manager());
    std::vector<Node*> rows;
    for (int troop = 1; troop <= CompetitionManager::kTroops; ++troop) {
        rows.push_back(&need("row" + std::to_string(troop)));
        rows.back()->need("team").onTap([this] { replaceHeroes(); });
        need("team" + std::to_string(troop)).onTap([this, troop] { light(troop); });
    }
    m_exchange.init(rows, [this](size_t one, size_t other) {
        std::swap(m_troops[one], m_troops[other]);
        refresh();
    });
    setPlayerIconNodeImage(need<Sprite>("icon"), GamePlayer::instance().getIcon(),
                           GamePlayer::instance().getRoleName());
    need<Label>("level").setString(std::to_string(GamePlayer::instance().getLevel()));
    need("replace").onTap([this] { replaceHeroes(); });
    need("change").onTap([this] {
        m_exchange.start();
        refresh();
    });
    need("cancel").onTap([this] {
        m_exchange.stop();
        refresh();
    });
    // Nothing here ends the exchange directly: the manager answers a save with updateTroopData,
    // and readTroops then stops the exchange and shows the normal buttons again.
    need("save").onTap([this] {
        manager().reqSaveTroopData(m_troops);
        AudioEngineEx::playEffect("TopArenaSave.mp3");
    });
    need("close").onTap([this] { leave(); });
    light(1);
    readTroops();
}

void CompetitionDefenseFightPanel::readTroops() {
    m_exchange.stop();
    m_troops = m_read = withoutUnavailable(manager().getMyTroop());
    refresh();
}

void CompetitionDefenseFightPanel::refresh() {
    // Line-ups count from 0 and rows from 1, so m_troops[0] fills "row1". The list must not be
    // longer than the rows of the layout.
    for (size_t i = 0; i < m_troops.size(); ++i) {
        Node& row = need("row" + std::to_string(i + 1));
        row.need<PeakContestTeamRow>("team").showOwn(m_troops[i]);
        row.need<Label>("num").setString(countOf(m_troops[i]));
    }
    showNextStep(m_troops, need<Button>("replace"), need<Button>("submit"), [this] { submit(); });
    // These two lines come after showNextStep, so the exchange mode has the last word on which
    // buttons are visible.
    for (const char* button : {"replace", "change", "submit"}) need(button).setVisible(!m_exchange.isActive());
    for (const char* button : {"cancel", "save"}) need(button).setVisible(m_exchange.isActive());
}

void CompetitionDefenseFightPanel::light(int troop) {
    constexpr float kLight = 1.1f;
    for (int i = 1; i <= CompetitionManager::kTroops; ++i)
        need("team" + std::to_string(i) + ".flag").setScale(i == troop ? kLight : 1);
}

// Saves a changed order first, because the editor starts with the saved line-ups.
void CompetitionDefenseFightPanel::replaceHeroes() {
    if (m_troops != m_read) manager().reqSaveTroopData(m_troops);
    g_scene->openDialog("Competition.CompetitionArrayPanel");
}

// Only submitted line-ups take part in the tournament. So the dialog asks before it closes if the player hasn't
// submitted these line-ups yet but still can.
void CompetitionDefenseFightPanel::leave() {
    // Anyone may submit during the sign-up, but in a line-up stage only a lord who has signed up
    // may. In kWaitFight, for example, isOpen is false and the dialog closes without a question.
    const CompetitionState stage = manager().getNowStage(manager().getServerType());
    const bool isOpen =
        stage == CompetitionState::kSignUp || (manager().getIsSignUp() && CompetitionCalendar::isArrayStage(stage));
    if (!isOpen || manager().isSubmitted(m_troops)) return close();
    auto& question = openDialog<ConfirmPanel>({.text = Serialize::text("Competition_askSubmit"),
                                               .okHandler = [this] { submit(); },
                                               .cancelHandler = [this] { close(); }});
    question.setBtnString(Serialize::text("Competition_submit"), Serialize::text("Competition_leave"));
    closeOnTap(question, "close");
}
