#include <algorithm>

#include "Dialog.h"
#include "DrillGround/RoomGuests.h"
#include "DrillGround/RoomStart.h"
#include "DrillGround/TeamWarRoleView.h"
#include "Hero/HeroTables.h"
#include "LineUp/TerrBattleHeroPanel.h"
#include "Serialize.h"
#include "Util/Number.h"
#include "WarTower/WarTowerManager.h"
#include "platform/Widgets.h"

namespace {

constexpr TeamType kType = TeamType::kWarTowerTeam;

// What a room fights for.
WarfareGoal describe(int floor, int) {
    const auto* row = DrumTowerConfig::find(floor);
    const auto* keeper = row ? HeroConfig::find(row->icon) : nullptr;
    return {.name = Serialize::text("WarTower_title"),
            .hardDesc = Serialize::format("SingleDaily_TowerMain_1_c", floor),
            .foe = keeper ? keeper->name : ""};
}
const TeamKind roomsKind(kType, {describe, "SingleDaily.WarTowerTeamPanel", WarTowerManager::getLevelHeroList});

}  // namespace

// Before a floor of the war tower: the lord fights for it alone, or opens a room and asks somebody along.
class WarTowerTeamPanel : public Dialog, public WarfareObserver, public WarTowerObserver {
public:
    struct Args {
        int lv = 0;  // 0: the floor of the room that he is in
        FIELDS(lv);
    };
    explicit WarTowerTeamPanel(Args args) : m_floor(args.lv) { fileName = "MenuScene/NodeUI/DrumTowerTeam"; }

    void onCreateTeam(TeamType type, int64_t) override {
        if (type == kType) invite();
    }
    void onGetMyTeamInfo(TeamType type) override;
    void onWarEmbattleHeros(TeamType, bool) override { refresh(); }
    void onGetInviteFriendList() override { m_invites->reload(); }
    void onFightStateChange() override { refresh(); }
    void onExitTowerTeam(TeamType type, const WarfareRole& who, bool isMe) override;
    void onGetInfo() override { refresh(); }
    void onExitInfo(int64_t) override { WarfareManager::instance().loadCacheBattle(kType); }

protected:
    void initNode() override;
    void initTouchEvent() override;

private:
    static std::string getRefusal();
    void refresh();
    void invite();
    void openLineUp();
    void fight();

    int m_floor;
    std::vector<TeamWarRoleView*> m_seats;
    InviteListNode* m_invites = nullptr;
};
REGISTER_DIALOG(WarTowerTeamPanel, "SingleDaily.WarTowerTeamPanel");

void WarTowerTeamPanel::initNode() {
    m_invites = &add(create<InviteListNode>(roomGuests(kType)));
    for (const char* place : {"hero1", "hero2"}) {
        m_seats.push_back(&need(place).add(create<TeamWarRoleView>([this] { invite(); })));
        m_seats.back()->setPlacement({});
    }
    need("embattle").onTap([this] { openLineUp(); });
    need("battle").onTap([this] { fight(); });
    refresh();
    observe(WarfareManager::instance());
    observe(WarTowerManager::instance());
}

// Who closes his room leaves it; then the dialog goes.
void WarTowerTeamPanel::initTouchEvent() {
    for (const char* button : {"close", "exitbtn"}) {
        need(button).onTap([this] {
            if (WarfareManager::instance().hasTeam(kType))
                WarfareManager::instance().onExitWarTeamRequest(kType);
            else
                close();
        });
    }
}

// Why no two can fight now; empty: they can. Who only helps needs no floor of his own.
std::string WarTowerTeamPanel::getRefusal() {
    const WarTowerManager& tower = WarTowerManager::instance();
    const WarfareManager& manager = WarfareManager::instance();
    const bool hasFloors = tower.getChallengeNum() < tower.getMaxChallengeNum();
    if (!hasFloors && (!manager.hasTeam(kType) || manager.isTeamLeader(kType)))
        return Serialize::text("WarTower_noMoreFloors");
    if (tower.getLeftTeamNum() > 0) return "";
    return Serialize::text(!hasFloors               ? "10502"
                           : manager.hasTeam(kType) ? "WarTower_leaveAndFight"
                                                    : "WarTower_fightAlone");
}

void WarTowerTeamPanel::refresh() {
    WarfareManager& manager = WarfareManager::instance();
    const bool hasTeam = manager.hasTeam(kType);
    const WarfareTeam& team =
        hasTeam ? *manager.getMyTeam(kType) : manager.createMyTeam(kType, !WarTowerManager::getLevelHeroList().empty());
    if (hasTeam) m_floor = team.copyId;
    m_floor = std::max(m_floor, 1);
    need<Label>("floor").setString(Serialize::format("SingleDaily_TowerMain_1_c", m_floor));
    need<Label>("plaque").setString(Serialize::format("WarTower_plaque", Number::numberToWord(m_floor)));
    for (size_t i = 0; i < m_seats.size(); ++i)
        m_seats[i]->setModel(team, i < team.roles.size() ? &team.roles[i] : nullptr);
    need("exitbtn").setVisible(hasTeam);
    need<Label>("refusal").setString(getRefusal());
    if (hasTeam) {
        RoomStart::show(need<Button>("battle"), kType);
        if (!getRefusal().empty()) need<Button>("battle").setEnabledLook(false);
    }
    m_invites->reload();
}

// That takes a room.
void WarTowerTeamPanel::invite() {
    WarfareManager& manager = WarfareManager::instance();
    if (!manager.hasTeam(kType)) {
        if (const std::string refusal = getRefusal(); !refusal.empty()) return void(g_scene->showTips(refusal));
        return manager.onCreateTeamRequest(m_floor, 0, kType);
    }
    manager.onGetInviteFriendListRequest();
    m_invites->runOpenAni();
}

// Whoever has lost his room has no business on its floor.
void WarTowerTeamPanel::onGetMyTeamInfo(TeamType type) {
    if (type != kType) return;
    if (WarfareManager::instance().hasTeam(kType))
        refresh();
    else
        close();
}

void WarTowerTeamPanel::onExitTowerTeam(TeamType type, const WarfareRole& who, bool isMe) {
    const WarfareTeam* team = WarfareManager::instance().getMyTeam(kType);
    if (type == kType && (isMe || !team || who.id != team->ownerId)) close();
}

void WarTowerTeamPanel::openLineUp() {
    openDialog<TerrBattleHeroPanel>({.targetType = TerrBattleTarget::kTower,
                                     .attacker = Serialize::format("SingleDaily_MinPower_1_c", m_floor),
                                     .heroSource = WarTowerManager::getLevelHeroList(),
                                     .battleHandler = [this](const LineUp& lineUp) {
                                         WarTowerManager::setLevelHeroList(lineUp);
                                         WarfareManager::instance().onWarEmbattleHerosRequest(lineUp, kType);
                                         refresh();
                                         return true;
                                     }});
}

void WarTowerTeamPanel::fight() {
    if (WarfareManager::instance().hasTeam(kType)) {
        if (const std::string refusal = getRefusal(); !refusal.empty()) return void(g_scene->showTips(refusal));
        return RoomStart::press(kType, [this] { openLineUp(); });
    }
    const LineUp lineUp = WarTowerManager::getLevelHeroList();
    if (!lineUp.empty())
        return WarTowerManager::instance().onGetOneFigthRequest(WarTowerManager::Challenge::kFloor, m_floor, lineUp);
    g_scene->say("SingleDaily_TowerMain_8");
    openLineUp();
}
