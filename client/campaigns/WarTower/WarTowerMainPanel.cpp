/*
 * Draws the main page of the war tower and turns taps into requests or further dialogs. The page
 * itself remembers the selected floor, whether the player picked it, and where the list last
 * scrolled; progress, rewards and records are read from warTower() at each redraw. When a reply
 * changes the manager's data, its notification comes back through onGetInfo(), which redraws the
 * page. Selecting a floor goes through refreshSelect(), which redraws just the parts that depend
 * on the floor. Changes in the bag and in the room arrive through their own observers.
 */
#include <algorithm>
#include <nlohmann/json.hpp>
#include <ranges>

#include "Bag/DepotManager.h"
#include "Dialog.h"
#include "Elements/Marks.h"
#include "Figures/Company.h"
#include "Figures/Warlord.h"
#include "Item/ItemNode.h"
#include "Item/ItemRow.h"
#include "Looks/PlayerPictures.h"
#include "NodeView.h"
#include "Player/GamePlayer.h"
#include "Questions/CostConfirmPanel.h"
#include "RiverTower/TowerKeeper.h"
#include "Serialize.h"
#include "UI/HelpTips.h"
#include "UI/ShowRows.h"
#include "Util/NodeUtil.h"
#include "Util/Text.h"
#include "WarTower/WarTowerManager.h"
#include "platform/Art.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"
#include "shared/heroes/HeroTables.h"

namespace {

// A player in a room can return to the room from this dialog, even if he can't pass more floors today.
bool hasRoom() { return WarfareManager::instance().hasTeam(TeamType::kWarTowerTeam); }
std::string floorName(int floor) { return Serialize::format("SingleDaily_TowerMain_1_c", floor); }

// A floor in the picture of the tower.
class WarTowerMainMapNode : public NodeView {
public:
    struct Floor {
        const DrumTowerConfig* row = nullptr;
        bool isChosen = false;
    };
    explicit WarTowerMainMapNode(std::function<void(int)> choose) : m_choose(std::move(choose)) {
        fileName = "MenuScene/NodeUI/DrumTowerItem";
    }
    void setModel(const Floor& floor);

protected:
    void initNode() override {
        // The handler reads m_floor when the tap ends, so a node that was given another model
        // reports its new floor.
        need("wall").setTouch({.onEnded = [this](const Touch&) { m_choose(m_floor); }, .isScale = false});
    }

private:
    const std::function<void(int)> m_choose;
    int m_floor = 0;
};

// The last passed floor decides between three states. With 7 floors passed, floors 1 to 7 are won,
// floor 8 is next, and the floors from 9 up are locked.
void WarTowerMainMapNode::setModel(const Floor& floor) {
    constexpr int kOfAKind = 5;  // the walls change between stone and timber after this number of floors
    m_floor = floor.row->id;
    const int passed = warTower().getCurentLv();
    const bool isWon = m_floor <= passed, isNext = m_floor == passed + 1, isLocked = m_floor > passed + 1;
    // The division groups the floors by five and the remainder alternates the groups: floors 1 to
    // 5 give 0 (stone), 6 to 10 give 1 (timber), 11 to 15 give 2 and so stone again.
    const std::string wall = (m_floor - 1) / kOfAKind % 2 == 0 ? "bastion-stone" : "bastion-timber";
    need<Art>("wall").setArt({isWon ? wall + "-won" : wall});
    need("light").setVisible(isNext);
    need("suo").setVisible(isLocked);
    showTowerKeeper(need("keeper"), floor.row->icon,
                    isWon    ? KeeperState::kBeaten
                    : isNext ? KeeperState::kNext
                             : KeeperState::kLocked,
                    floor.isChosen);
    need<ThemeBox>("sign.plate").setLook(isNext ? Look::Tag : Look::Plate);
    need<Label>("sign.text").setString(floorName(m_floor));
    need<Label>("sign.text").setColorId(isLocked ? "Gray" : "A0");
}

}  // namespace

// The war tower (战役塔). It shows all floors, the best lords of the week and, for the selected floor, the rewards, the
// victory with the lowest fight power, and the buttons for fights and sweeps.
class WarTowerMainPanel : public Dialog, public WarTowerObserver, public WarfareObserver, public DepotObserver {
public:
    WarTowerMainPanel() { fileName = "MenuScene/NodeUI/DrumTower"; }
    void onGetInfo() override;
    void onGetSaodangFight(const RewardList& rewards) override;
    void itemUpdate(const RewardList&) override { refreshSweep(); }
    // Entering or leaving a room changes hasRoom(), and with it the fight button and, on the top
    // floor, which group of buttons is visible.
    void onGetMyTeamInfo(TeamType) override { refreshReward(); }

protected:
    void initNode() override;

private:
    void refreshSelect(int floor);
    void refreshMap();
    void refreshReward();
    void refreshSweep();
    void refreshMinPower();
    void refreshGifts();
    void refreshRanking();
    void challenge();
    void buyCoupon();

    int m_floor = 1;           // the selected floor
    bool m_hasChosen = false;  // the player has selected a floor; otherwise the next floor to fight is selected
    int m_shownAt = 0;         // the floor to which refreshMap() last scrolled
};
REGISTER_DIALOG(WarTowerMainPanel, "SingleDaily.WarTowerMainPanel");

void WarTowerMainPanel::initNode() {
    need<ItemNode>("freegift.item").initItem(WarTowerManager::kCoupon, SweepBuyConfig::kFree);
    need<ItemNode>("freegift.item").setTouchEnable(false);
    HelpTips::explainOnTap(need("wenhao"), Serialize::text("SingleDaily_WarTowerMain_1"));
    observe(warTower());
    observe(DepotManager::instance());
    observe(WarfareManager::instance());
    // Draws at once with the data that the manager already holds. The request below brings newer
    // data, which arrives through the observer registered above.
    onGetInfo();
    warTower().onGetInfoRequest();
    need("freegift").onTap([] {
        if (warTower().isCanGetSaoDang()) warTower().onGetSaoDangRewardRequest();
    });
    need("chengjiu").onTap([this] { openDialog("SingleDaily.WarRewardPanel"); });
    need("chongta").onTap([this] { openDialog("SingleDaily.WarTowerVipBuyPanel"); });
    need("team.paihang.info").onTap([this] { openDialog("SingleDaily.WarTowerRankPanel"); });
    need("team.zuidi.item1").onTap([this] {
        if (warTower().getOtherMinPower(m_floor))
            openDialog("SingleDaily.WarTwoerMinPowerPanel", {{"lv", m_floor}});
        else
            g_scene->showTipByKey("WarTower_noRecord");
    });
    need("team.climb.tiaozhan").onTap([this] { challenge(); });
    need("team.climb.tiaozhan").setCareful(false);
    need("team.saodang.add").onTap([this] { buyCoupon(); });
    need("team.saodang.saodang1").onTap([this] { warTower().checkSaoDangBuy(1, m_floor); });
    need("team.saodang.saodang5").onTap([this] { warTower().checkSaoDangBuy(5, m_floor); });
}

// ---------------------------------------------------------------- display

void WarTowerMainPanel::onGetInfo() {
    // Without a choice by the player, the selection follows his progress: after floor 7 it moves
    // to 8. The minimum keeps it on the top floor once that is passed. This relies on floor ids
    // that run from 1 to the number of rows.
    if (!m_hasChosen) m_floor = std::min(warTower().getCurentLv() + 1, WarTowerManager::getTopLevel());
    refreshMap();
    refreshReward();
    refreshMinPower();
    refreshGifts();
    refreshRanking();
}

// Once m_hasChosen is set, onGetInfo() leaves the selection alone for as long as this dialog
// exists. Gifts and ranking don't depend on the floor.
void WarTowerMainPanel::refreshSelect(int floor) {
    m_floor = floor;
    m_hasChosen = true;
    refreshMap();
    refreshReward();
    refreshMinPower();
}

// Scrolls to the last passed floor, or to the first floor if the player has passed none. Afterwards the list keeps its
// position until this floor changes.
void WarTowerMainPanel::refreshMap() {
    const auto& rows = DrumTowerConfig::rows();
    const auto floorOf = [this](const DrumTowerConfig& row) {
        return WarTowerMainMapNode::Floor{&row, row.id == m_floor};
    };
    auto& shaft = need<ScrollView>("ScrollView");
    showRows<WarTowerMainMapNode>(shaft, rows | std::views::reverse | std::views::transform(floorOf),
                                  [this](int floor) { refreshSelect(floor); });
    const int current = std::max(warTower().getCurentLv(), 1);
    // m_shownAt starts at 0 and current is at least 1, so the first call scrolls. Later calls with
    // the same progress return here, for example after the selection of a floor.
    if (std::exchange(m_shownAt, current) == current) return;
    // rest is the distance that the list can scroll. The minimum of 1 prevents a division by zero
    // if all floors fit into the window.
    const float height = shaft.getInnerSize().height, rest = std::max(1.f, height - shaft.getContentSize().height);
    // Height of the floors under the current one, since floor 1 is at the bottom. With 100 floors,
    // an inner height of 10000 and a window of 1000, floor 10 has 900 below it and rest is 9000,
    // which gives 90 percent. For floor 95, 9400 exceeds 9000 and the result is limited to 0
    // percent.
    const float below = height * static_cast<float>(current - 1) / static_cast<float>(rows.size());
    shaft.scrollToPercent(100 * (1 - std::min(1.f, below / rest)));
}

// Two different numbers decide here: getMaxLv() selects the first or the sweep rewards, while
// getCurentLv() selects the soldiers and the buttons. With a best floor of 12 and 7 floors passed,
// floor 8 can be fought but shows the sweep rewards.
void WarTowerMainPanel::refreshReward() {
    const auto row = DrumTowerConfig::find(m_floor);
    if (!row) return;
    const int passed = warTower().getCurentLv();
    const bool isNext = m_floor == passed + 1, isFirst = m_floor > warTower().getMaxLv();
    need<Label>("team.cengshu").setString(floorName(m_floor));
    auto& rewards = need<ItemRow>("team.jiangli");
    rewards.show(rewardsOf(isFirst ? row->first_reward : row->sweep_reward));
    for (const auto& cell : rewards.getChildren()) {
        // The badge is looked up by its name before one is created, so a cell that is used again
        // doesn't get a second badge.
        Node* mark = cell->find("shoutong");
        if (!mark) {
            mark = &cell->add(std::make_shared<TextBadge>(TextBadge::Kind::Flap, Serialize::text("WarTower_first")));
            mark->setName("shoutong");
            mark->setPlacement({.left = -4, .top = -6});
        }
        mark->setVisible(isFirst);
    }
    constexpr float kMin = 150, kAround = 24;
    Node& plate = need("team.plate");
    // The plate grows with the filled row, so this must follow rewards.show(). A row of 100 gives
    // 124, which is raised to 150; a row of 200 gives 224.
    plate.setContentSize({std::max(kMin, rewards.getContentSize().width + kAround), plate.getContentSize().height});
    plate.setPlacement({.left = 6, .top = 6});

    // On passed floors, the player's own soldiers are shown.
    const auto keeper = HeroConfig::find(row->icon);
    const bool isWon = m_floor <= passed, isGuarded = keeper && !isWon;
    need<Company>("team.host")
        .show(Text::getChar(isGuarded ? keeper->name : GamePlayer::instance().getRoleName(), 1),
              isGuarded ? "country" + std::to_string(keeper->country) : "attackers");
    auto& general = need<Warlord>("team.general");
    general.setVisible(isGuarded);
    if (isGuarded) general.show(*keeper, 0);
    // The soldiers stand beside the enemy general, who is hidden on passed floors.
    need("team.host").setPlacement({.left = isGuarded ? 372 : 410, .top = 94});

    const int done = warTower().getChallengeNum(), max = warTower().getMaxChallengeNum();
    // Exactly one of the groups climb, saodang and locked is visible: climb for the next floor,
    // saodang for a passed one, locked for anything higher. The passed top floor is special: no
    // next floor exists, so a player in a room gets climb there instead of saodang, to find the
    // way back to his room.
    const bool isClimb = isNext || (hasRoom() && passed == m_floor && passed == WarTowerManager::getTopLevel());
    need("team.climb").setVisible(isClimb);
    need<Label>("team.climb.today").setString(std::to_string(done) + "/" + std::to_string(max));
    need<Label>("team.climb.today").setColorId(done < max ? "A0" : "R0");
    // This concerns the look. A tap still ends in challenge(), which tests the same condition and
    // answers with a tip.
    need<Button>("team.climb.tiaozhan").setEnabledLook(done < max || hasRoom());
    need<Button>("team.climb.tiaozhan").setString(Serialize::text(hasRoom() ? "WarTower_toRoom" : "Warfare_challenge"));
    need("team.saodang").setVisible(isWon && !isClimb);
    need("team.locked").setVisible(m_floor > passed + 1);
    need<Label>("team.locked").setString(Serialize::format("WarTower_locked", m_floor - 1));
    refreshSweep();
}

void WarTowerMainPanel::refreshSweep() {
    need<Label>("team.saodang.num")
        .setString(
            Serialize::format("WarTower_coupons", DepotManager::instance().getItemCount(WarTowerManager::kCoupon)));
    // With fewer than five coupons, checkSaoDangBuy() asks for diamonds, so the button is then
    // less prominent.
    need<Button>("team.saodang.saodang5")
        .setKind(WarTowerManager::hasCoupons(5) ? Button::Kind::Primary : Button::Kind::Secondary);
}

void WarTowerMainPanel::refreshMinPower() {
    // Fills one of the two cards. A null record empties the power line, and a portrait of 0 hides
    // the icon. The role name is the fallback for the player's own card, which has a portrait even
    // without a record.
    const auto show = [this](const char* place, const msg::msgdrumpasspower* record, const std::string& name,
                             int portrait) {
        Node& card = need(std::string("team.zuidi.") + place);
        card.need<Label>("name").setString(name);
        card.need<Label>("zhanli").setString(record ? Serialize::format("WarTower_minPower", record->power()) : "");
        card.need("icon").setVisible(portrait > 0);
        if (portrait > 0)
            setPlayerIconNodeImage(card.need<Sprite>("icon"), portrait,
                                   record ? record->name() : GamePlayer::instance().getRoleName());
    };
    const auto* best = warTower().getOtherMinPower(m_floor);
    show("item1", best, best ? best->name() : Serialize::text("Drum_vacant"), best ? best->icon() : 0);
    need("team.zuidi.item1.info2").setVisible(best != nullptr);
    const auto* mine = warTower().getMyMinPower(m_floor);
    show("item2", mine, Serialize::text("WarTower_mine"), GamePlayer::instance().getIcon());
    // The player may have passed a floor without a record, because victories in a room don't count.
    const char* none = m_floor <= warTower().getCurentLv() ? "WarTower_noRecord" : "WarTower_notYet";
    // Must come after show(), which has just emptied this label for the missing record.
    if (!mine) need<Label>("team.zuidi.item2.zhanli").setString(Serialize::text(none));
}

void WarTowerMainPanel::refreshGifts() {
    const bool hasCoupon = warTower().isCanGetSaoDang(), hasBox = warTower().isHaveSaoDangReward();
    refreshRedDot(need("freegift"), hasCoupon);
    need<Label>("freegift.Text_yueka").setString(Serialize::text(hasCoupon ? "WarTower_free" : "WarTower_taken"));
    need<Label>("freegift.Text_yueka").setColorId(hasCoupon ? "A2" : "New11");
    refreshRedDot(need("chengjiu"), hasBox);
    need<Chest>("chengjiu.chest").setState(hasBox ? Chest::State::Ready : Chest::State::Closed);
    need<Label>("chengjiu.text")
        .setString(hasBox ? Serialize::text("WarTower_ready")
                          : Serialize::format("WarTower_times", warTower().getSaoDangWeekNum()));
    need<Label>("chengjiu.text").setColorId(hasBox ? "A2" : "New3");
    refreshRedDot(need("chongta"), warTower().isHaveVipReward());
    need<Label>("chongta.text").setString(Serialize::format("WarTower_days", warTower().getVipLeftDay()));
}

// Each place is looked up by its rank and not by its position in the list, so a missing place
// shows as vacant without moving the others.
void WarTowerMainPanel::refreshRanking() {
    const auto& ranking = warTower().getRankList();
    for (int rank = 1; rank <= 3; ++rank) {
        const auto* entry = findIn(ranking, rank, &msg::msgdrumrank::rank);
        Node& place = need("team.paihang.paihang" + std::to_string(rank));
        place.need<Label>("name").setString(entry ? entry->name() : Serialize::text("Drum_vacant"));
        place.need<Label>("ceng").setString(entry ? floorName(static_cast<int>(entry->value())) : "");
    }
    need("team.paihang.Text_jindu").setVisible(warTower().getMaxLv() > 0);
    need<Label>("team.paihang.Text_jindu").setString(Serialize::format("WarTower_best", warTower().getMaxLv()));
}

// ---------------------------------------------------------------- actions

void WarTowerMainPanel::challenge() {
    // A room lifts the daily limit here: with all floors of the day used up, a player without a
    // room gets the tip, while one in a room still reaches the team panel.
    if (!hasRoom() && warTower().getChallengeNum() >= warTower().getMaxChallengeNum())
        g_scene->showTipByKey("WarTower_noMoreFloors");
    else
        openDialog("SingleDaily.WarTowerTeamPanel", {{"lv", m_floor}});
}

// The cost is computed when the question opens and copied into the handler, so the diamonds are
// checked against the price that the player saw. The request carries just the count.
void WarTowerMainPanel::buyCoupon() {
    const int cost = warTower().getBuySaoDangCost(1);
    openDialog<CostConfirmPanel>({
        .cost = cost,
        .desc = Serialize::format("WarTower_buy", 1),
        .okHandler =
            [cost] {
                if (GamePlayer::instance().checkDiamond(cost)) warTower().onGetBuySaoDangTimeRequest(1);
            },
    });
}

void WarTowerMainPanel::onGetSaodangFight(const RewardList& rewards) {
    // The notification names no floor, so the selected one is passed on. The result dialog needs
    // it for its buttons that sweep again.
    openDialog("SingleDaily.WarTowerSaoDangRewardPanel", {{"lv", m_floor}, {"reward", rewards}});
}
