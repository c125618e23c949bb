/*
 * Draws the current chapter of the tower and turns the player's taps into requests. The floors,
 * the daily reward and the line-up come from TowerManager, the room from WarfareManager; the panel
 * observes both and draws itself again from their data when they report a change. A full refresh
 * ends by restarting the timer that may begin the room's next fight. An invitation can take
 * several steps, each started by a reply of the server: create the room, save the line-up, post
 * the invitation.
 */
#include "DrillGround/RoomStart.h"
#include "DrillGround/TowerRoomPanel.h"
#include "Elements/Marks.h"
#include "Item/ItemRow.h"
#include "Legion/FamilyManager.h"
#include "Looks/PlayerPictures.h"
#include "Metadatas/ArgConfig.h"
#include "Questions/CostConfirmPanel.h"
#include "RiverTower/TowerItemView.h"
#include "RiverTower/TowerManager.h"
#include "Serialize.h"
#include "UI/HelpTips.h"
#include "UI/ViewUtil.h"
#include "Util/FindIn.h"
#include "Util/NodeUtil.h"
#include "Util/Number.h"
#include "platform/Art.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"
#include "shared/campaigns/TeamCampaignConfig.h"
#include "shared/heroes/HeroTables.h"

namespace {

constexpr TeamType kRoom = TeamType::kTowerTeam;
constexpr int kLampsAStorey = 4;

// Returns a text if the player must first take the box of his current floor, or if he has passed all floors. Otherwise
// returns "".
std::string refusal() {
    const GameTowerData& tower = TowerManager::instance().getTowerData();
    // The box comes first, so a player who has won the last floor is still told to take its box
    // before he reads that all floors are done.
    if (tower.isHaveBoxReward()) return Serialize::text("13900");
    return tower.getLevelNum() > GameTowerData::getMaxLevel() ? Serialize::text("13901") : "";
}

// In another lord's room, the fight is for that lord's floor, so the state of the player's own floor doesn't matter.
std::string refusalInRoom() { return WarfareManager::instance().isTeamLeader(kRoom) ? refusal() : ""; }

}  // namespace

// The river tower (镇河塔): the five floors of the current chapter. The player fights for the next floor alone or in a
// room with another lord.
class TowerPanel : public TowerRoomPanel, public TowerObserver {
public:
    struct Args {
        int stageId = 0;                     // shows this floor instead of the floor that the server reports
        bool towerChllengeCallBack = false;  // also opens TowerMainPanel
        bool embattle = false;               // also opens the line-up dialog
        FIELDS(stageId, towerChllengeCallBack, embattle);
    };
    explicit TowerPanel(Args args) : TowerRoomPanel(kRoom, args.embattle), m_args(args) {
        fileName = "MenuScene/NodeUI/TowerMaster";
    }

    void onGetTowerInfo() override { refresh(); }
    void onGetDayReward() override { refreshBaseInfo(); }
    void onGetMasterInfo() override { refreshBaseInfo(); }

    void onCreateTeam(TeamType type, int64_t teamId) override;
    void onWarEmbattleHeros(TeamType type, bool success) override;

protected:
    void initNode() override;
    void onOpen() override;
    void refresh() override;
    void invite() override;  // creates a room first if the player isn't in one
    std::string getFloorName() const override;
    void saveLineUp(const LineUp& lineUp) override { TowerManager::instance().setLevelHeroList(lineUp); }

private:
    void refreshBaseInfo();
    void refreshLevels();
    void refreshTeam();

    void fight();
    void waitForNextFight();
    bool canBeginNextFight() const;
    void openMasters();
    void postRoom();

    const Args m_args;
    // Index 0 belongs to the place "guan1". The places hold the views and lamps; these pointers
    // only give quick access to them after initNode.
    std::vector<TowerItemView*> m_floors;
    std::vector<Art*> m_lamps;
    bool m_isInviting = false;  // true while the server saves the line-up for a new room; the invitation follows
};
REGISTER_DIALOG(TowerPanel, "SingleDaily.TowerPanel");

void TowerPanel::initNode() {
    TowerManager& tower = TowerManager::instance();
    Node& building = need("tower");
    for (int storey = 1; storey <= kSingleTowerCengNum; ++storey) {
        Node& place = building.need("guan" + std::to_string(storey));
        m_floors.push_back(&place.add(create<TowerItemView>(place.getContentSize().width)));
        m_floors.back()->setPlacement({});
        // The lanterns beside a floor are lit when the player has passed the floor.
        for (int lamp = 0; storey < kSingleTowerCengNum && lamp < kLampsAStorey; ++lamp) {
            // Two lamps hang on each side. Negative offsets count from the left edge, positive
            // ones from the right: beside a place 300 wide, the lamps stand at -25, -10, 310 and
            // 325. The top storey has none, so five storeys make 16 lamps.
            constexpr float kOut[] = {-25, -10, 10, 25}, kUp[] = {42, 39, 39, 42};
            const auto at = static_cast<size_t>(lamp);
            m_lamps.push_back(&place.add(std::make_shared<Art>("tower-lamp-off")));
            // The numbers run on through the storeys: the first has dian1 to dian4, the second
            // begins with dian5.
            m_lamps.back()->setName("dian" + std::to_string(m_lamps.size()));
            m_lamps.back()->setPosition((kOut[at] > 0 ? place.getContentSize().width : 0) + kOut[at], kUp[at]);
        }
    }
    for (const char* seat : {"teamlist1", "teamlist2"}) addSeat(need(seat), "MenuScene/NodeUI/TowerRole");
    need("embattle").onTap([this] { openLineUp(); });
    need("ready").onTap([this] {
        // refreshTeam only changes the look of this button, so the tap has to ask for the reason
        // again. This also gives the player a text that explains it.
        if (const std::string why = refusalInRoom(); !why.empty()) return void(g_scene->showTips(why));
        RoomStart::press(kRoom, [this] { openLineUp(); }, TowerManager::instance().getTowerData().getLevelNum());
    });
    need("exit").onTap([] { WarfareManager::instance().onExitWarTeamRequest(kRoom); });
    need<CheckBox>("auto").setHandler([](bool isOn) {
        WarfareManager::instance().onSetTeamAttrRequest(kRoom, TeamOperateType::kAutoStarGame, isOn);
    });
    need("master").onTap([this] { openMasters(); });
    need("dayReward").onTap([] {
        if (!GameTowerData::myNotTeamLeader()) g_scene->openDialog("SingleDaily.TowerDayRewardPanel");
    });
    HelpTips::explainOnTap(need("help"), Serialize::text("SingleDaily_TowerMain_10"));

    // A given floor is shown without asking for the state of the tower, because the reply would
    // replace that floor with the player's real one.
    if (m_args.stageId > 0)
        tower.showLevel(m_args.stageId);
    else
        tower.onGetTowerInfoRequest();
    tower.onGetMasterInfoRequest();
    // Draws what is known at this moment. The panel begins to observe only afterwards, so it can't
    // rely on a notice for the first picture.
    refresh();
    observe(tower);
    observe(WarfareManager::instance());
    listen(dialog_close, [this](Dialog* const&) { waitForNextFight(); });
}

void TowerPanel::onOpen() {
    TowerRoomPanel::onOpen();
    if (m_args.towerChllengeCallBack) g_scene->openDialog("SingleDaily.TowerMainPanel");
}

// ---------------------------------------------------------------- display

void TowerPanel::refresh() {
    refreshBaseInfo();
    refreshLevels();
    refreshTeam();
}

// A player who helps in another lord's room sees the reward for helpers and how many helps he has
// left. Otherwise he sees the reward of his own next floor, or a text without rewards when no
// floor is left.
void TowerPanel::refreshBaseInfo() {
    const GameTowerData& tower = TowerManager::instance().getTowerData();
    const int chapter = tower.getCurentChapter();
    need<Label>("cengNum").setString(Serialize::format("Tower_chapter", Number::numberToWord(chapter)));

    // The number of the chapter is also the number of its master's seat.
    const GameTowerMaster* master = tower.getMaster(chapter);
    const bool isHeld = master && master->isHaveTower();
    need("master.icon").setVisible(isHeld);
    need("master.vacant").setVisible(!isHeld);
    // A vacant seat leaves the old picture in place, which does no harm as the icon is hidden
    // then.
    if (isHeld)
        setPlayerIconNodeImage(need<Sprite>("master.icon"), master->getHolder().icon(), master->getHolder().name());
    need<Label>("master.name")
        .setString(isHeld ? master->getHolder().name() : Serialize::text("Official_AwardPane_4_c"));

    const bool isHelper = GameTowerData::myNotTeamLeader();
    const auto floor = TierRewardConfig::find(tower.getLevelNum());  // null after the last floor
    need<Label>("rewardText")
        .setString(isHelper ? Serialize::text("SingleDaily_TowerPanel_3") + "："
                   : floor  ? Serialize::text("SingleDaily_TowerPanel_2") + "："
                            : Serialize::text("13901"));
    need("helpNum").setVisible(isHelper);
    need<Label>("helpNum").setString(Serialize::text("SingleDaily_TowerPanel_4") +
                                     std::to_string(tower.getLeftTeamCount()));
    auto& rewards = need<ItemRow>("rewards");
    // The first row of the table is read without a check, so the table of help rewards must have
    // at least one row.
    rewards.show(isHelper ? rewardsOf(TowerAssistConfig::rows().front().reward)
                 : floor  ? rewardsOf(floor->reward)
                          : RewardList());
    constexpr float kRoomForRewards = 414;
    // Must follow show(), because the width depends on the rewards that were just put into the
    // row.
    ViewUtil::shrinkToWidth(rewards, kRoomForRewards);

    const bool isReady = tower.isCanReward() && !isHelper;
    need<Label>("dayReward.floor")
        .setRichText(tower.getDayReward() ? Serialize::format("Tower_dayFloor", tower.getYesterdayLevel())
                                          : Serialize::text("Tower_noDayReward"));
    // The chest is open for taking only outside another lord's room. A helper whose reward still
    // waits sees it closed, not taken, since isCanReward is still true. Without a daily reward it
    // is closed too.
    need<Chest>("dayReward.chest")
        .setState(isReady                                        ? Chest::State::Ready
                  : tower.getDayReward() && !tower.isCanReward() ? Chest::State::Taken
                                                                 : Chest::State::Closed);
    need("dayReward.hongdian").setVisible(isReady);
}

void TowerPanel::refreshLevels() {
    const auto floors = GameTowerData::getChaperList(TowerManager::instance().getTowerData().getCurentChapter());
    // Becomes the number of the highest passed storey, which decides how many lamps are lit. With
    // three storeys passed, lamps 0 to 11 are lit. With all five passed the limit is 20, more than
    // the 16 lamps, so all of them are lit.
    size_t passed = 0;
    for (size_t i = 0; i < m_floors.size(); ++i) {
        m_floors[i]->setVisible(i < floors.size());
        // A chapter with fewer floors than the building leaves the upper views hidden, and they
        // have no floor to show.
        if (i >= floors.size()) continue;
        m_floors[i]->setModel(*floors[i]);
        if (m_floors[i]->getIsPassed()) passed = i + 1;
    }
    for (size_t i = 0; i < m_lamps.size(); ++i)
        m_lamps[i]->setArt({i < passed * kLampsAStorey ? "tower-lamp" : "tower-lamp-off"});
}

// Without a room the player can only challenge alone; in a room, the buttons for getting ready and
// leaving take the place of that button. The switch for automatic fights belongs to the leader.
void TowerPanel::refreshTeam() {
    const WarfareManager& rooms = WarfareManager::instance();
    const WarfareTeam& team = showSeats();
    const bool hasTeam = rooms.hasTeam(kRoom);
    need("challenge").setVisible(!hasTeam);
    onTapIf(need<Button>("challenge"), refusal, [this] { fight(); });
    need("ready").setVisible(hasTeam);
    RoomStart::show(need<Button>("ready"), kRoom);
    // Only ever takes the enabled look away. Otherwise the look that RoomStart::show has chosen
    // stays.
    if (!refusalInRoom().empty()) need<Button>("ready").setEnabledLook(false);
    need("exit").setVisible(hasTeam);
    need("goal").setVisible(GameTowerData::myNotTeamLeader());
    need<Label>("goal").setString(getHelpNote());
    need("auto").setVisible(rooms.isTeamLeader(kRoom));
    need<CheckBox>("auto").setSelected(team.isAutoJoin);
    waitForNextFight();
}

// ---------------------------------------------------------------- actions

void TowerPanel::fight() {
    // An empty result means that there is no line-up to fight with, so no request is sent.
    const LineUp lineUp = needLineUp();
    if (!lineUp.empty()) TowerManager::instance().onGetLevelChallengeRequest(lineUp);
}

// If 自动开始 is on, starts the next fight of the player's room in three seconds. The time begins anew after each
// change of the room and when another dialog closes, so no fight interrupts the player while he does something else.
void TowerPanel::waitForNextFight() {
    constexpr float kPause = 3;
    // The conditions are tested when the time is up, not when the timer starts. So the timer may
    // be started at any time, even without a room, and a change during the pause still counts.
    const auto begin = [this] {
        if (canBeginNextFight())
            WarfareManager::instance().onWarfareBattleRequest(kRoom,
                                                              TowerManager::instance().getTowerData().getLevelNum());
    };
    // All calls use the same name, so a new call restarts the pause instead of adding a second
    // timer that would ask for another fight.
    setTimer(kPause, begin, "nextFight");
}

bool TowerPanel::canBeginNextFight() const {
    const WarfareManager& rooms = WarfareManager::instance();
    // Has to come before the room is read: only a leader gets past this line, and a leader has a
    // room, which mustExist relies on.
    if (rooms.isLoadingBattle() || !rooms.isTeamLeader(kRoom) || !rooms.hadEmbattled(kRoom)) return false;
    const WarfareTeam& team = mustExist(rooms.getMyTeam(kRoom));
    // The number of places depends on the kind of room and its floor. With two places and one lord
    // in the room, no fight begins.
    const bool isFull = std::ssize(team.roles) >= placesIn(kRoom, team.copyId);
    // Both parts are needed: no other dialog may lie above this one in the scene, and this one may
    // have no dialog of its own open.
    const bool isOnTop = g_scene->getTopDialog() == this && !getTopDialog();
    return team.isAutoJoin && isFull && team.getRefusal().empty() && refusal().empty() && isOnTop;
}

std::string TowerPanel::getFloorName() const {
    // A helper sees the leader's goal. The room is used without a check, so myNotTeamLeader may be
    // true only for a player who is in a room.
    if (GameTowerData::myNotTeamLeader()) return WarfareManager::instance().getMyTeam(kRoom)->goal.hardDesc;
    const int floor = TowerManager::instance().getTowerData().getLevelNum();
    return floor > GameTowerData::getMaxLevel() ? Serialize::text("13901")
                                                : Serialize::format("SingleDaily_TowerItem_2", floor);
}

void TowerPanel::openMasters() {
    if (GameTowerData::myNotTeamLeader()) return;
    const int open = static_cast<int>(ArgConfig::getNumber("tower_master_open"));
    // The masters open with a floor from the settings. If it is 10, the tip appears until the
    // player has passed floor 10.
    if (!TowerManager::instance().getTowerData().isPassed(open))
        return void(g_scene->showTips(Serialize::format("SingleDaily_TowerMain_2", open)));
    const auto openPanel = [] { g_scene->openDialog("SingleDaily.TowerMainPanel"); };
    // A player without a room goes straight on. A leader must first agree to leave his room, as
    // the handler below gives it up before the masters' dialog opens.
    if (GameTowerData::isNotHaveTeam()) return openPanel();
    g_scene->openDialog<CostConfirmPanel>(
        {.simple = Serialize::text("SingleDaily_TowerMain_5"), .notips = "TowerPanel", .okHandler = [openPanel] {
             WarfareManager::instance().onExitWarTeamRequest(kRoom);
             openPanel();
         }});
}

// ---------------------------------------------------------------- invitations

void TowerPanel::invite() {
    // The checks run from the player's own floor to his legion, and nothing is created before both
    // have passed. So no empty room is left behind when an invitation isn't possible.
    if (const std::string why = refusal(); !why.empty()) return void(g_scene->showTips(why));
    if (!FamilyManager::instance().hasFamily())
        return g_scene->showTipByKey("Entrant_noFamily");  // only members of the legion can see the invitation
    if (!GameTowerData::isNotHaveTeam()) return postRoom();
    // Continues in onCreateTeam when the room exists.
    WarfareManager::instance().onCreateTeamRequest(TowerManager::instance().getTowerData().getLevelNum(), 0, kRoom);
}

// The invitation follows when the server has saved the player's line-up for the new room. With an empty line-up, there
// is nothing to save, and the invitation follows at once.
void TowerPanel::onCreateTeam(TeamType type, int64_t) {
    // The notice comes for rooms of other kinds too.
    if (type != kRoom) return;
    m_isInviting = !TowerManager::instance().getLevelHeroList().empty();
    if (!m_isInviting) postRoom();
}

void TowerPanel::onWarEmbattleHeros(TeamType type, bool success) {
    TowerRoomPanel::onWarEmbattleHeros(type, success);
    // The flag is cleared by the first reply for this kind of room, whether the line-up was saved
    // or not. A failed save thus drops the invitation, and a later change of the line-up doesn't
    // post one. Replies for other kinds of rooms leave the flag alone.
    if (type == kRoom && std::exchange(m_isInviting, false) && success) postRoom();
}

void TowerPanel::postRoom() {
    constexpr int kNotOwner = 12504;  // error code
    WarfareManager& rooms = WarfareManager::instance();
    // Members who aren't the leader get the message of this error code at once, and no request is
    // sent.
    if (!rooms.isTeamLeader(kRoom)) return g_scene->handleErrorCode(kNotOwner);
    const int64_t left = rooms.onApplyJoinkWarfareRequest(kRoom);
    // Only a positive result brings a tip, which contains that number.
    if (left > 0) g_scene->showTips(Serialize::format("Warfare_posted", left));
}
