#include <algorithm>

#include "DrillGround/RoomGuests.h"
#include "DrillGround/RoomStart.h"
#include "DrillGround/TowerRoomPanel.h"
#include "Serialize.h"
#include "Util/Number.h"
#include "WarTower/WarTowerManager.h"
#include "platform/Widgets.h"
#include "shared/heroes/HeroTables.h"

namespace {

constexpr TeamType kType = TeamType::kWarTowerTeam;

// Returns the texts that describe the goal of a room.
WarfareGoal describe(int floor, int, int) {
    const auto row = DrumTowerConfig::find(floor);
    const auto keeper = row ? HeroConfig::find(row->icon) : nullptr;
    return {.name = Serialize::text("WarTower_title"),
            .hardDesc = Serialize::format("SingleDaily_TowerMain_1_c", floor),
            .foe = keeper ? keeper->name : ""};
}
const TeamKind roomsKind(kType,
                         {describe, "SingleDaily.WarTowerTeamPanel", WarTowerManager::getLevelHeroList, "night"});

}  // namespace

// The preparation for a fight in the war tower, alone or in a room with another lord.
class WarTowerTeamPanel : public TowerRoomPanel, public WarTowerObserver {
public:
    struct Args {
        int lv = 0;             // 0: the floor of the player's room
        bool embattle = false;  // also opens the line-up dialog
        FIELDS(lv, embattle);
    };
    explicit WarTowerTeamPanel(Args args) : TowerRoomPanel(kType, args.embattle), m_floor(args.lv) {
        fileName = "MenuScene/NodeUI/DrumTowerTeam";
    }

    void onCreateTeam(TeamType type, int64_t) override {
        if (type == kType) invite();
    }
    void onGetMyTeamInfo(TeamType type) override;
    void onGetInviteFriendList() override { m_invites->reload(); }
    void onGetInfo() override { refresh(); }

protected:
    void initNode() override;
    std::string getLeaveQuestion() const override {
        return WarfareManager::instance().hasTeam(kType) ? Serialize::text("Warfare_askLeave") : "";
    }
    void refresh() override;
    void invite() override;
    std::string getFloorName() const override { return Serialize::format("SingleDaily_MinPower_1_c", m_floor); }
    void saveLineUp(const LineUp& lineUp) override { WarTowerManager::setLevelHeroList(lineUp); }

private:
    static std::string getRefusal();
    void fight();

    int m_floor;
    InviteListNode* m_invites = nullptr;
};
REGISTER_DIALOG(WarTowerTeamPanel, "SingleDaily.WarTowerTeamPanel");

void WarTowerTeamPanel::initNode() {
    m_invites = &add(create<InviteListNode>(roomGuests(kType)));
    for (const char* place : {"hero1", "hero2"}) addSeat(need(place));
    need("embattle").onTap([this] { openLineUp(); });
    need("battle").onTap([this] { fight(); });
    refresh();
    observe(WarfareManager::instance());
    observe(WarTowerManager::instance());
    // In a room, these buttons leave the room. The dialog closes when the server has confirmed this.
    for (const char* button : {"close", "exitbtn"}) {
        need(button).onTap([this] {
            if (WarfareManager::instance().hasTeam(kType))
                WarfareManager::instance().onExitWarTeamRequest(kType);
            else
                close();
        });
    }
}

// Returns which daily limit prevents the player from fighting together with another lord, or "" if none does. The limit
// for floors doesn't matter in another lord's room.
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
    const WarfareTeam& team = showSeats();
    const bool hasTeam = WarfareManager::instance().hasTeam(kType);
    if (hasTeam) m_floor = team.copyId;
    m_floor = std::max(m_floor, 1);
    need<Label>("floor").setString(Serialize::format("SingleDaily_TowerMain_1_c", m_floor));
    need<Label>("plaque").setString(Serialize::format("WarTower_plaque", Number::numberToWord(m_floor)));
    need("exitbtn").setVisible(hasTeam);
    need<Label>("refusal").setString(getRefusal().empty() ? getHelpNote() : getRefusal());
    if (hasTeam) {
        RoomStart::show(need<Button>("battle"), kType);
        if (!getRefusal().empty()) need<Button>("battle").setEnabledLook(false);
    }
    m_invites->reload();
}

// Creates a room first if the player isn't in one.
void WarTowerTeamPanel::invite() {
    WarfareManager& manager = WarfareManager::instance();
    if (!manager.hasTeam(kType)) {
        if (const std::string refusal = getRefusal(); !refusal.empty()) return void(g_scene->showTips(refusal));
        return manager.onCreateTeamRequest(m_floor, 0, kType);
    }
    manager.onGetInviteFriendListRequest();
    m_invites->runOpenAni();
}

// The dialog closes when the player is no longer in a room.
void WarTowerTeamPanel::onGetMyTeamInfo(TeamType type) {
    if (type != kType) return;
    if (WarfareManager::instance().hasTeam(kType))
        refresh();
    else
        close();
}

void WarTowerTeamPanel::fight() {
    if (WarfareManager::instance().hasTeam(kType)) {
        if (const std::string refusal = getRefusal(); !refusal.empty()) return void(g_scene->showTips(refusal));
        return RoomStart::press(kType, [this] { openLineUp(); });
    }
    const LineUp lineUp = needLineUp();
    if (!lineUp.empty())
        WarTowerManager::instance().onGetOneFigthRequest(WarTowerManager::Challenge::kFloor, m_floor, lineUp);
}
