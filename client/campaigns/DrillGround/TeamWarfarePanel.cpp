/*
 * Shows the player's room and keeps it in step with WarfareManager. Most of the manager's
 * notifications end in refresh(), which repaints the dialog from the current team, so no copy of
 * the room's state is kept here. Taps send requests or open the line-up, and their effect becomes
 * visible with a later notification. When the room is gone, onGetMyTeamInfo() closes the dialog,
 * while onExitInfo() starts the wait for the fight.
 */
#include <algorithm>
#include <vector>

#include "Bandits/TerritoryManager.h"
#include "Campaign/GameStageManager.h"
#include "Dialog.h"
#include "DrillGround/RoomGuests.h"
#include "DrillGround/RoomStart.h"
#include "DrillGround/TeamWarRoleView.h"
#include "DrillGround/WarfareManager.h"
#include "Hero/HeroDisplay.h"
#include "LineUp/TerrBattleHeroPanel.h"
#include "Player/SecondsUntil.h"
#include "Serialize.h"
#include "platform/Label.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"
#include "shared/campaigns/TeamCampaignConfig.h"
#include "shared/heroes/HeroTables.h"

// The player's room at the drill ground: its members, whether they are ready, and the enemy.
class TeamWarfarePanel : public Dialog, public WarfareObserver {
public:
    TeamWarfarePanel() { fileName = "MenuScene/NodeUI/TeamWarRefreshFound"; }

    void onGetMyTeamInfo(TeamType type) override {
        if (type != TeamType::kWarTeam) return;
        if (WarfareManager::instance().hasTeam()) return refresh();
        WarfareManager::instance().loadCacheBattle();  // the room can close before waitForBattle() shows its fight
        close();
    }
    void onWarEmbattleHeros(TeamType, bool) override { refresh(); }
    void onTeamAttrChange() override { refresh(); }
    void onGetInviteFriendList() override { m_invites->reload(); }
    void onFightStateChange() override { refresh(); }
    void onExitInfo(int64_t) override { waitForBattle(); }

protected:
    void initNode() override;
    void onOpen() override;
    std::string getLeaveQuestion() const override { return Serialize::text("Warfare_askLeave"); }

private:
    void refresh();
    void refreshFoe(const WarfareTeam& team);
    void openLineUp();
    void post();
    void waitForBattle();

    // Seats are added on demand and never removed. The pointers refer to children of the node
    // `seats`.
    std::vector<TeamWarRoleView*> m_seats;
    InviteListNode* m_invites = nullptr;
};
REGISTER_DIALOG(TeamWarfarePanel, "Warfare.TeamWarfarePanel");
// The same dialog is also registered under two other names.
static const Registration<TeamWarfarePanel> forChiefs(Registry::Kind::Dialog, "Warfare.TeamWarfareFundPanel"),
    forFights(Registry::Kind::Dialog, "SingleDaily.WarTeamFightPanel");

void TeamWarfarePanel::initNode() {
    WarfareManager& rooms = WarfareManager::instance();
    // This has to be set before refresh() and observe(), because both refresh() and
    // onGetInviteFriendList() use m_invites without a null check.
    m_invites = &add(create<InviteListNode>(roomGuests(TeamType::kWarTeam)));
    need("embattle").onTap([this] { openLineUp(); });
    need("post").onTap([this] { post(); });
    need("battle").onTap([this] { RoomStart::press(TeamType::kWarTeam, [this] { openLineUp(); }); });
    refresh();
    observe(rooms);
    // The buttons `close` and `exitbtn` leave the room. The dialog closes when the server has confirmed this.
    for (const char* button : {"close", "exitbtn"})
        need(button).onTap([] { WarfareManager::instance().onExitWarTeamRequest(); });
}

void TeamWarfarePanel::onOpen() {
    Dialog::onOpen();
    // Without a room, refresh() returns before it paints anything, so the dialog would otherwise
    // stay open with the bare layout.
    if (!WarfareManager::instance().hasTeam()) close();
}

void TeamWarfarePanel::refresh() {
    const WarfareManager& rooms = WarfareManager::instance();
    const WarfareTeam* team = rooms.getMyTeam();
    if (!team) return;
    // Two places for a campaign of type kForTwo, otherwise three. A copyId without a row in the
    // table also gives three.
    const auto max = static_cast<size_t>(placesIn(team->type, team->copyId));
    while (m_seats.size() < max) {
        m_seats.push_back(&need("seats").add(create<TeamWarRoleView>([this] {
            WarfareManager::instance().onGetInviteFriendListRequest();
            m_invites->runOpenAni();
        })));
    }
    for (size_t i = 0; i < m_seats.size(); ++i) {
        m_seats[i]->setName("seat" + std::to_string(i + 1));
        // If the room shrinks from three places to two, the third seat is only hidden. In a room
        // for three with one member, seat1 shows him and the other two get null, which turns them
        // into invite buttons.
        m_seats[i]->setVisible(i < max);
        m_seats[i]->setModel(*team, i < team->roles.size() ? &team->roles[i] : nullptr);
    }
    const bool isChief = team->isFor(WarfareType::kBoss), isOwner = rooms.isTeamLeader();
    need<Label>("bar.title").setString(isChief ? Serialize::text("Warfare_chief") : team->goal.name);
    constexpr float kAfterTitle = 44, kTop = 13;
    // The second title stands to the right of the first, so the first text must be set before its
    // width is read. A width of 120 puts the second title at 164.
    need("title").setPlacement({.left = need("bar.title").getContentSize().width + kAfterTitle, .top = kTop});
    need<Label>("title").setString(isChief ? team->goal.foe : team->goal.hardDesc);
    refreshFoe(*team);
    // Only helpers in a chief's room see how many rewarded helps they have left, not the owner.
    need("jianglinum").setVisible(isChief && !isOwner);
    need<Label>("jianglinum")
        .setString(Serialize::format("Warfare_helps", TerritoryManager::instance().getBossLeftRewardTimes()));
    need<Label>("tips").setString(Serialize::text(isChief ? "Warfare_chiefTip" : "Warfare_tip"));
    // Only the owner can post the room, and only while a place is free.
    need("post").setVisible(isOwner && team->roles.size() < max);
    RoomStart::show(need<Button>("battle"), TeamType::kWarTeam);
    // The status texts of the invite list depend on who is in the room, so they have to be
    // computed again after each change.
    m_invites->reload();
}

// The enemy's leader can be a hero, a bandit chief or a beast.
void TeamWarfarePanel::refreshFoe(const WarfareTeam& team) {
    const WarfareGoal& goal = team.goal;
    bool isPainted = false;
    // The layout has one node for each beast, named after the level: copyLevel 3 shows "beast3"
    // and hides the others. If no name matches, isPainted stays false and the ordinary picture of
    // the leader appears instead.
    for (const auto& beast : need("foe.beasts").getChildren()) {
        const bool isIt =
            team.isFor(WarfareType::kAnimal) && beast->getName() == "beast" + std::to_string(team.copyLevel);
        beast->setVisible(isIt);
        isPainted |= isIt;
    }
    auto& picture = need<Sprite>("foe.leader");
    picture.setVisible(!isPainted);
    // The leader's name can have a prefix, for example "叛军张宝".
    const auto leads = [&goal](const HeroConfig& hero) { return goal.foe.ends_with(hero.name); };
    const auto& heroes = HeroConfig::rows();
    // The first hero in table order whose name ends the leader's name supplies the picture. If
    // there is none, as with a leader who isn't a hero, a card is drawn from the bare name with
    // the fixed quality 4.
    if (const auto hero = std::ranges::find_if(heroes, leads); hero != heroes.end())
        showHeroPicture(picture, *hero, hero->quality);
    else
        picture.setImage("", Theme::heroCard({.name = goal.foe, .quality = 4}, picture.getContentSize()));
    need<Label>("foe.name").setString(goal.foe);
    need<Label>("foe.strength").setString(goal.strength.empty() ? goal.hardDesc : goal.strength);
}

void TeamWarfarePanel::openLineUp() {
    const WarfareManager& rooms = WarfareManager::instance();
    if (!rooms.hasTeam()) return;
    // This must happen before the line-up opens, so that the owner can't start the fight while a
    // guest is still changing his heroes.
    RoomStart::takeBackReady(TeamType::kWarTeam);
    // The line-up starts with the heroes already set for this room, or with those of the campaign
    // stages if none are set. The handler only sends the choice. The room is repainted when
    // onWarEmbattleHeros() reports the change.
    openDialog<TerrBattleHeroPanel>(
        {.targetType = TerrBattleTarget::kWarfareNpc,
         .attacker = rooms.getMyTeam()->getWarFullName(),
         .heroSource = rooms.hadEmbattled() ? rooms.getEmBattleHeros() : GameStageManager::instance().getEmbattleHero(),
         .battleHandler = [](const LineUp& lineUp) {
             WarfareManager::instance().onWarEmbattleHerosRequest(lineUp);
             return true;
         }});
}

void TeamWarfarePanel::post() {
    const int64_t left = WarfareManager::instance().onApplyJoinkWarfareRequest();
    // A tip with the returned number appears only if it is positive. Otherwise this dialog gives
    // no feedback of its own.
    if (left > 0) g_scene->showTips(Serialize::format("Warfare_posted", left));
}

// Shows the fight as soon as it has ended, if the player is still in this dialog.
void TeamWarfarePanel::waitForBattle() {
    // Without a next fight, there is nothing to wait for and no timer is set.
    const auto end = WarfareManager::instance().getNextBattleTime();
    if (!end) return;
    const int64_t left = secondsUntil(*end);
    if (left <= 0) return WarfareManager::instance().loadCacheBattle();
    // The timer calls this function again instead of loading the fight directly, so the end time
    // is read anew. With 30 seconds left it waits 30 seconds, and if the end has moved by then, it
    // waits for the rest.
    setTimer(static_cast<float>(left), [this] { waitForBattle(); }, "battle");
}
