/*
 * Shows the campaigns and beasts of the drill ground in tabs, with details of the chosen one and,
 * unless it is for a single lord, the rooms that can be joined. refresh() reloads m_wars for the
 * current tab and keeps the choice or makes a new one through choose(). showWar() then draws the
 * dialog from m_wars, m_chosen and m_hard. Rooms take a separate path: askForRooms() requests
 * them, and onGetTeamList() filters and shows the reply. A campaign is entered through enter(),
 * after getRefusal() has found no objection.
 */
#include <algorithm>
#include <nlohmann/json.hpp>
#include <ranges>

#include "Buildings/TerrBuildManager.h"
#include "DailyCopies/SingleManager.h"
#include "Dialog.h"
#include "DrillGround/TerrBuildingJiaoChang.h"
#include "Looks/PlayerPictures.h"
#include "NodeView.h"
#include "Player/GamePlayer.h"
#include "Rewards/CommonBox.h"
#include "Serialize.h"
#include "Stories/ChallengeStageManager.h"
#include "TabGroup.h"
#include "UI/HelpTips.h"
#include "UI/ShowRows.h"
#include "Util/FindIn.h"
#include "Util/NodeUtil.h"
#include "Util/Text.h"
#include "platform/Label.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"
#include "shared/campaigns/TeamCampaignConfig.h"

namespace {

// The type of the campaigns in each tab.
constexpr WarfareType kTypes[] = {WarfareType::kSingle, WarfareType::kForTwo, WarfareType::kForThree,
                                  WarfareType::kAnimal};

// Returns a reference, so callers need no null check. The cast throws std::bad_cast if the
// building has another class.
TerrBuildingJiaoChang& ground() {
    return dynamic_cast<TerrBuildingJiaoChang&>(
        mustExist(TerrBuildManager::instance().getBuildByType(TerrBuildType::kJiaoChang)));
}

bool isBeast(const TeamWar& war) { return war.type == WarfareType::kAnimal; }
// The lord's level from which a campaign can be fought.
int openLevelOf(const TeamWar& war) {
    const auto row = TeamCampaignConfig::find(war.id);
    // A campaign without a row in the table gets level 1, so the level doesn't hold it back.
    return row ? row->open_level : 1;
}
// A beast in the list can be hunted at any level, so neither isOpen nor the level is tested for
// it.
bool isReached(const TeamWar& war) {
    return isBeast(war) || (war.isOpen && GamePlayer::instance().getLevel() >= openLevelOf(war));
}
// Decides about the red dots and the first tab. A beast counts if it hasn't been fought and the
// player has hunts left. A campaign counts if it still gives rewards for fights or if one of its
// boxes is ready to be opened.
bool hasReward(const TeamWar& war) {
    if (isBeast(war)) return !war.isFought && ground().getAnimalWarFightTime() > 0;
    return isReached(war) &&
           (war.leftRewardTimes > 0 || std::ranges::count(war.boxes, RewardBox::State::kOpen, &RewardBox::state) > 0);
}

bool hasReward(WarfareType type) {
    return std::ranges::any_of(ground().getAllWarfareList(type), [](const TeamWar& war) { return hasReward(war); });
}

// Shows the picture of a campaign or a beast.
void showScene(Node& scene, const TeamWar& war) {
    // The pictures are children named after the id: for campaign 7, "war7" is shown and its
    // siblings are hidden. An id without a picture leaves the place empty.
    const std::string shown = "war" + std::to_string(war.id);
    for (const auto& child : scene.need("scenes").getChildren()) child->setVisible(child->getName() == shown);
}

}  // namespace

// A row in the list of campaigns or beasts.
class WarfareItemView : public NodeView {
public:
    struct Info {
        TeamWar war;
        bool isChosen = false;
    };
    explicit WarfareItemView(std::function<void(int)> choose) : m_choose(std::move(choose)) {
        fileName = "MenuScene/NodeUI/WarfareItem";
    }
    void setModel(const Info& info);

protected:
    void initNode() override {
        // m_id is read at the moment of the tap, so a row that has got another campaign through
        // setModel() chooses that one.
        need("bg").setTouch(
            {.onEnded = [this](const Touch&) { m_choose(m_id); }, .isSwallow = false, .isScale = false});
    }

private:
    const std::function<void(int)> m_choose;
    int m_id = 0;
};

void WarfareItemView::setModel(const Info& info) {
    const TeamWar& war = info.war;
    m_id = war.id;
    showScene(need("bg"), war);
    need<Label>("name").setString(war.name);
    need<Label>("left").setString(!isReached(war) ? Serialize::format("Warfare_level", openLevelOf(war))
                                  : isBeast(war)  ? Serialize::text(war.isFought ? "Warfare_hunted" : "Warfare_free")
                                                  : Serialize::format("Warfare_rewards", war.leftRewardTimes));
    // Gray marks what can't be fought now, either because the level is missing or because the
    // beast has already been hunted.
    need<Label>("left").setColorId(isReached(war) && !war.isFought ? "A2" : "Gray");
    need("locked").setVisible(!isReached(war));
    need("chosen").setVisible(info.isChosen);
    need("hongdian").setVisible(hasReward(war));
}

// A row in the list of rooms with free places.
class WarfareRoomView : public NodeView {
public:
    WarfareRoomView() { fileName = "MenuScene/NodeUI/WarfareRoom"; }
    void setModel(const WarfareTeam& team);

protected:
    void initNode() override {
        need("join").onTap([this] { WarfareManager::instance().onJoinTeamRequest(m_id); });
    }

private:
    int64_t m_id = 0;
};

void WarfareRoomView::setModel(const WarfareTeam& team) {
    m_id = team.id;
    const WarfareRole* owner = team.getOwner();
    if (!owner) return;
    setPlayerIconNodeImage(need<Sprite>("icon"), owner->icon, owner->name);
    // The id is copied, because `owner` points into the list of rooms, which may be gone when the
    // player taps.
    need("icon").onTap([id = owner->id] { g_scene->openDialog("RoleInfoPanel", {{"id", id}}); });
    need<Label>("name").setString(owner->name);
    need<Label>("level").setString("Lv." + std::to_string(owner->level));
    need<Label>("power").setString(Text::formatCount(owner->power));
    // With two lords in a room for three, this reads "2/3".
    need<Label>("people").setString(std::to_string(team.roles.size()) + "/" +
                                    std::to_string(placesIn(team.type, team.copyId)));
    need<Label>("hard").setString(team.goal.hardDesc);
}

// 校场征战: the campaigns of the drill ground, for one to three lords, and the hunt for beasts.
class WarfarePanel : public Dialog,
                     public WarfareObserver,
                     public TerrUpgradeObserver,
                     public ChallengeStageObserver,
                     public SingleObserver {
public:
    struct Args {
        int tabIndex = 0;  // 0: the first tab with a reward
        // A campaign that opens immediately, with the arguments for its dialog.
        struct {
            int id = 0;
            nlohmann::json childArg;
            FIELDS(id, childArg);
        } arg;
        FIELDS(tabIndex, arg);
    };
    explicit WarfarePanel(Args args) : m_args(std::move(args)) { fileName = "MenuScene/NodeUI/WarfarePanel"; }

    void onInfoChanged(const TerrUpgradeModel&) override;
    // Challenges may have been made or bought in the dialog of a campaign, which is open above this one.
    void onChallengeState() override { TerrBuildingJiaoChang::onGetWarfareInfoRequest(); }
    void onStateInfo() override { TerrBuildingJiaoChang::onGetWarfareInfoRequest(); }
    void onGetTeamList(const std::vector<WarfareTeam>& teams) override;
    void onGetMyTeamInfo(TeamType) override { refresh(); }
    // The list can still contain the room that the player has just left.
    void onGetWarfareTabData(WarfareStep step, bool) override {
        if (step == WarfareStep::kExit) askForRooms();
    }

protected:
    void initNode() override;
    void onOpen() override;

private:
    void refresh();
    void choose(int id);
    void askForRooms();
    void showWar();
    RankPageListLayer& showList();
    // Rows count from 1. If the chosen id isn't in the list, the result is one past the end, such
    // as 5 for four campaigns.
    int placeOfChosen() const {
        return static_cast<int>(std::ranges::find(m_wars, m_chosen, &TeamWar::id) - m_wars.begin()) + 1;
    }
    void chooseHard(int step);
    // Returns why the player can't enter the chosen campaign, or an empty text.
    std::string getRefusal() const;
    void enter(const nlohmann::json& argument = nullptr);
    // Null if the chosen id isn't in the list, as after a change of the tab, when m_chosen is 0.
    // getCopyId(), getHard(), getRefusal() and enter() use the result directly and may be called
    // only while a campaign is chosen.
    const TeamWar* getWar() const { return findIn(m_wars, m_chosen, &TeamWar::id); }
    // For the server, all beasts have the same campaign id.
    int getCopyId() const { return isBeast(*getWar()) ? kBeastCampaign : m_chosen; }
    // The difficulty of the chosen campaign or beast. For a campaign, this is the highest that the player has reached,
    // unless he has chosen a lower one.
    int getHard() const { return m_hard > 0 ? m_hard : getWar()->nextHard; }

    const Args m_args;
    TabGroup<int> m_tabs;
    // A copy of the building's list for the current tab. refresh() replaces it, so a pointer from
    // getWar() is valid only until then.
    std::vector<TeamWar> m_wars;
    int m_chosen = 0;
    int m_hard = 0;  // 0: not chosen
};
REGISTER_DIALOG(WarfarePanel, "Warfare.WarfarePanel");

void WarfarePanel::initNode() {
    constexpr int kTabs = std::size(kTypes);
    int first = 0;
    for (int tab = 1; tab <= kTabs; ++tab) {
        m_tabs.addTabNode(tab, need("teb" + std::to_string(tab)));
        if (first == 0 && hasReward(kTypes[tab - 1])) first = tab;
    }
    m_tabs.setOnCurrentTabChangedListener([this](int) {
        // Makes refresh() pick a campaign of the new tab instead of searching there for the id
        // from the old one.
        m_chosen = 0;
        refresh();
        showList().scrollTo(placeOfChosen());
    });
    need("war.rooms.quick").onTap([this] { WarfareManager::instance().onQuickJoinRequest(getCopyId()); });
    need("war.scene.easier").onTap([this] { chooseHard(-1); });
    need("war.scene.harder").onTap([this] { chooseHard(1); });
    need<CommonBox>("war.points.boxes").setClickHandler([this](int index, RewardState state) {
        // CommonBox counts the boxes from 1, so index 1 is boxes[0]. The handler below copies the
        // id, because m_wars can be replaced while the panel with the reward is open.
        const RewardBox& box = getWar()->boxes[static_cast<size_t>(index) - 1];
        openDialog<RewardShowPanel>({.title = getWar()->name,
                                     .state = state,
                                     .text = Serialize::format("Warfare_boxPoints", box.times),
                                     .rewards = box.reward,
                                     .handler = [id = box.id] { ground().onPickupWarBoxRewardRequest(id); },
                                     .quality = need<CommonBox>("war.points.boxes").getQuality(index)});
    });
    HelpTips::explainOnTap(need("help"), Serialize::text("Warfare_help"));
    // Must follow the listener, which fills m_wars for the next line. The tab from the arguments
    // has priority over the first one with a reward. If there is neither, `first` is 0 and the
    // clamp gives tab 1. A tab index of 9 becomes 4.
    m_tabs.selectTab(std::clamp(m_args.tabIndex > 0 ? m_args.tabIndex : first, 1, kTabs));
    // An id that isn't in the selected tab is ignored, and the choice that refresh() has made
    // remains.
    if (m_args.arg.id > 0 && std::ranges::count(m_wars, m_args.arg.id, &TeamWar::id) > 0) choose(m_args.arg.id);
    showList().scrollTo(placeOfChosen());
    // Observed only after the first drawing, so no update arrives while the tab and the choice are
    // still being set up.
    observe(WarfareManager::instance());
    observe(ground());
    observe(ChallengeStageManager::instance());
    observe(SingleManager::instance());
    TerrBuildingJiaoChang::onGetWarfareInfoRequest();
    constexpr float kPause = 10;  // seconds between two updates of the list of rooms
    setTimer(kPause, [this] { askForRooms(); }, "rooms", Timer::kForever);
}

void WarfarePanel::onOpen() {
    Dialog::onOpen();
    // Goes on only if initNode() was able to choose the requested campaign. The dialog of the
    // campaign then opens above this one.
    if (m_args.arg.id <= 0 || m_chosen != m_args.arg.id || !getWar()) return;
    if (const std::string why = getRefusal(); !why.empty()) return void(g_scene->showTips(why));
    enter(m_args.arg.childArg);
}

// The available beasts or the highest difficulty may have changed, and with them the rooms.
void WarfarePanel::onInfoChanged(const TerrUpgradeModel&) {
    const int before = m_chosen;
    refresh();
    // If refresh() has chosen another campaign, choose() has already asked for its rooms. This
    // avoids a second request.
    if (m_chosen == before) askForRooms();
}

void WarfarePanel::refresh() {
    const int tab = m_tabs.getCurrentTabKey().value_or(1);
    m_wars = ground().getAllWarfareList(kTypes[tab - 1]);
    for (int i = 1; i <= static_cast<int>(std::size(kTypes)); ++i)
        refreshRedDot(need("teb" + std::to_string(i)), hasReward(kTypes[i - 1]));
    need("war").setVisible(!m_wars.empty());
    need("none").setVisible(m_wars.empty());
    // Keeps the choice as long as it is in the list. With an empty list, showWar() only clears the
    // rows.
    if (getWar() || m_wars.empty()) return showWar();
    // Prefers the first entry that hasn't been fought. If beast 4 has been hunted and beast 7
    // hasn't, 7 is chosen. If none is left, the first entry is taken.
    const auto next = std::ranges::find(m_wars, false, &TeamWar::isFought);
    choose((next == m_wars.end() ? m_wars.front() : *next).id);
}

void WarfarePanel::choose(int id) {
    // m_chosen has to change before showWar(), which draws from it. A tap on the row that is
    // already chosen only redraws, so the difficulty and the shown rooms stay.
    const bool isOther = std::exchange(m_chosen, id) != id;
    if (isOther) m_hard = 0;
    showWar();
    if (!isOther) return;
    // Removes the rooms of the previous campaign at once, so that nobody joins one of them before
    // the reply for the new campaign arrives.
    onGetTeamList({});
    askForRooms();
}

void WarfarePanel::askForRooms() {
    const TeamWar* war = getWar();
    // A campaign for a single lord has no rooms. The timer also calls this while the list is
    // empty, hence the test for null.
    if (war && war->type != WarfareType::kSingle) WarfareManager::instance().onGetTeamListRequest(getCopyId());
}

void WarfarePanel::chooseHard(int step) {
    // The range is from 1 to the highest difficulty reached. If this is 5 and nothing has been
    // chosen yet, getHard() is 5: a step down gives 4, and a step up stays at 5.
    m_hard = std::clamp(getHard() + step, 1, getWar()->nextHard);
    showWar();
}

// Builds the rows from m_wars each time, so the highlight follows m_chosen. The list is returned
// so that callers can scroll it.
RankPageListLayer& WarfarePanel::showList() {
    const auto infoOf = [this](const TeamWar& war) {
        return WarfareItemView::Info{.war = war, .isChosen = war.id == m_chosen};
    };
    return showRows<WarfareItemView>(need("list"), m_wars | std::views::transform(infoOf),
                                     [this](int id) { choose(id); });
}

void WarfarePanel::showWar() {
    showList();
    const TeamWar* war = getWar();
    if (!war) return;
    const bool isSingle = war->type == WarfareType::kSingle, hasRoom = WarfareManager::instance().hasTeam();
    const auto row = TeamCampaignConfig::find(war->id);
    Node& scene = need("war.scene");
    constexpr float kHigh = 370, kLow = 126;  // the picture is lower if the list of rooms is below it
    scene.setContentSize({scene.getContentSize().width, isSingle ? kHigh : kLow});
    // Set after the new height, so that the picture is placed at the top with its current size.
    scene.setPlacement({.left = 0, .top = 0});
    showScene(scene, *war);
    need<Label>("war.scene.name").setString(war->name);
    need<Label>("war.scene.hard").setString(isSingle ? "" : Serialize::format("Warfare_hard", getHard()));
    // A room already has its difficulty from its creation, so the arrows are hidden while the
    // player is in one. For a beast there is nothing to choose either.
    const bool choosesHard = !isSingle && !isBeast(*war) && !hasRoom;
    need("war.scene.easier").setVisible(choosesHard && getHard() > 1);
    need("war.scene.harder").setVisible(choosesHard && getHard() < war->nextHard);
    need("war.single").setVisible(isSingle);
    need<Label>("war.single.desc").setString(row ? row->desc : "");
    need("war.rooms").setVisible(!isSingle);
    // Both buttons share one check and one action. enter() decides whether a dialog, the player's
    // room or a new room follows.
    for (const char* way : {"war.single.enter", "war.rooms.create"})
        onTapIf(need<Button>(way), [this] { return getRefusal(); }, [this] { enter(); });
    need("war.points").setVisible(!war->boxes.empty());
    need("war.hunt").setVisible(isBeast(*war));
    // The beasts can be exchanged only after at least one of them has been fought. Until then, the
    // text returned here is the reason for the refusal.
    const auto whyNoOthers = [this] {
        return std::ranges::count(m_wars, true, &TeamWar::isFought) > 0 ? "" : Serialize::text("12508");
    };
    onTapIf(need<Button>("war.hunt.refresh"), whyNoOthers, [] { ground().onRefreshAnimalWarRequest(1); });
    need<Label>("war.hunt.times").setString(Serialize::format("Warfare_hunts", ground().getAnimalWarFightTime()));
    need<Button>("war.rooms.create").setString(Serialize::text(hasRoom ? "Warfare_back" : "Warfare_create"));
    // onQuickJoinRequest() sends only the campaign, not the beast.
    need("war.rooms.quick").setVisible(!hasRoom && !isBeast(*war));
    std::vector<int64_t> points;
    std::vector<bool> taken;
    // Both lists must keep the order of the boxes, because the tap handler in initNode() uses the
    // index to find the box again. kClose stands for a box whose reward has been taken.
    for (const RewardBox& box : war->boxes) {
        points.push_back(box.times);
        taken.push_back(box.state == RewardBox::State::kClose);
    }
    need<CommonBox>("war.points.boxes").setBoxes(std::move(points));
    need<CommonBox>("war.points.boxes").setValue(war->score, taken);
}

// The reply can be for a campaign that is no longer chosen. Its rooms aren't shown.
void WarfarePanel::onGetTeamList(const std::vector<WarfareTeam>& teams) {
    std::vector<WarfareTeam> shown;
    const TeamWar* war = getWar();
    if (!war) return;
    // Rooms for beasts share one campaign id, and copyLevel holds the id of the beast, so both
    // have to match. Otherwise the rooms for another beast would appear here.
    std::ranges::copy_if(teams, std::back_inserter(shown), [&](const WarfareTeam& team) {
        return team.copyId == getCopyId() && (!isBeast(*war) || team.copyLevel == war->id);
    });
    need("war.rooms.noTeams").setVisible(shown.empty());
    need<Button>("war.rooms.quick").setEnabledLook(!shown.empty());
    showRows<WarfareRoomView>(need("war.rooms.teams"), std::move(shown));
}

std::string WarfarePanel::getRefusal() const {
    const TeamWar& war = *getWar();
    // If the player is already in a room, the button leads back to this room.
    if (war.type != WarfareType::kSingle && WarfareManager::instance().hasTeam()) return "";
    // The level is tested before the hunt, so a campaign that isn't reached yet always gives the
    // level as the reason.
    if (!isReached(war)) return Serialize::format("Warfare_level", openLevelOf(war));
    return war.isFought ? Serialize::text("Warfare_hunted") : "";
}

void WarfarePanel::enter(const nlohmann::json& argument) {
    const TeamWar* war = getWar();
    if (war->type == WarfareType::kSingle) {
        // A campaign for a single lord needs a row in the table, which names its dialog. The
        // arguments from the table are used unless the caller has passed his own.
        const auto& row = *TeamCampaignConfig::find(war->id);
        return void(openDialog(row.panel, argument.is_null() ? row.arg : argument));
    }
    // Leads back to the player's room, even if this room is for another campaign than the chosen
    // one.
    if (WarfareManager::instance().hasTeam()) return TeamKind::openPage(TeamType::kWarTeam);
    // For beast 7, this sends kBeastCampaign with 7 as the level. For campaign 3 at difficulty 5,
    // it sends 3 and 5.
    WarfareManager::instance().onCreateTeamRequest(getCopyId(), isBeast(*war) ? war->id : getHard());
}
