#include <algorithm>
#include <ranges>

#include "Base/SecondTick.h"
#include "Dialog.h"
#include "Item/ItemRow.h"
#include "Looks/PlayerPictures.h"
#include "Metadatas/ArgConfig.h"
#include "NodeView.h"
#include "Player/SecondsUntil.h"
#include "Questions/CostConfirmPanel.h"
#include "RiverTower/TowerEmbattleHeroPanel.h"
#include "RiverTower/TowerManager.h"
#include "Serialize.h"
#include "UI/ConfirmPanel.h"
#include "UI/HelpTips.h"
#include "UI/ShowRows.h"
#include "Util/FindIn.h"
#include "Util/NodeUtil.h"
#include "Util/Text.h"
#include "Util/TimeText.h"
#include "platform/Art.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"

namespace {

const GameTowerData& tower() { return TowerManager::instance().getTowerData(); }

std::string seatName(int id) { return std::to_string(id) + Serialize::text("SingleDaily_MasterDetails_1_c"); }

// The player's queues (一队, 二队, …). Each queue can hold one seat. A queue opens when the player has passed a certain
// floor.
struct Queues {
    std::vector<double> floors = ArgConfig::getList("tower_list_open");
    int open = static_cast<int>(std::ranges::count_if(floors, [](double floor) { return isOpen(floor); }));
    int held = static_cast<int>(tower().getMyMasters().size());

    static bool isOpen(double floor) { return tower().isPassed(static_cast<int>(floor)); }
    // Returns how the player can open another queue, or "" if he doesn't need one for a new seat: a queue is free, or
    // all queues are open and the new seat replaces his lowest one.
    std::string refusal() const {
        const auto all = static_cast<int>(floors.size());
        if (open > held || open == all) return "";
        return Serialize::format("SingleDaily_TowerMain_9", static_cast<int>(floors[static_cast<size_t>(open)]),
                                 open + 1);
    }
    // Returns the player's lowest seat if none of his open queues is free, otherwise 0. If no more queues can be
    // opened, he gives up this seat when he takes another one.
    int seatToLeave() const { return held > 0 && held >= open ? tower().getMyMasters().front()->getId() : 0; }
};

// Returns the highest free seat that the player has unlocked, or seatToLeave() if that seat is higher. Returns 0 if
// there is neither.
int seatToTake() {
    int best = Queues().seatToLeave();
    for (const GameTowerMaster& master : tower().getMasterlist()) {
        if (!master.isHaveTower() && tower().getLevelNum() > master.getLevelLimit())
            best = std::max(best, master.getId());
    }
    return best;
}

std::string contestRefusal() {
    const std::string why = Queues().refusal();
    return why.empty() && secondsUntil(tower().getCoolingEnd()) > 0 ? Serialize::text("13701") : why;
}

// Sends the line-up that the player chooses, unless another lord has taken the seat meanwhile.
void openLineUp(int seat, const LineUp& heroes, const std::string& okStr,
                void (TowerManager::*send)(int, const LineUp&)) {
    const auto holder = [seat] { return tower().getMaster(seat)->getHolder().role_id(); };
    const auto save = [=, before = holder()](const LineUp& lineUp) {
        if (holder() != 0 && holder() != before) return g_scene->showTipByKey("12255");
        (TowerManager::instance().*send)(seat, lineUp);
    };
    g_scene->openDialog<TowerEmbattleHeroPanel>({.initHeros = heroes,
                                                 .targetStr = seatName(seat),
                                                 .okStr = okStr,
                                                 .allChoseHero = tower().getMasterAllHeroList(seat),
                                                 .saveHeroCallBack = save});
}

}  // namespace

// A row in the list of masters' seats. Its buttons show the holder's line-up, or open the player's line-up for an
// attack or for the defence.
class TowerMainItemView : public NodeView {
public:
    TowerMainItemView() { fileName = "MenuScene/NodeUI/TowerMasterList"; }
    void setModel(int seat);

protected:
    void initNode() override;

private:
    int m_seat = 0;
};

void TowerMainItemView::initNode() {
    need("fight").onTap([this] {
        if (const std::string why = contestRefusal(); !why.empty()) return void(g_scene->showTips(why));
        const auto contest = [seat = m_seat] {
            openLineUp(seat, {}, Serialize::text("Tower_contest"), &TowerManager::onChallengeHeroRequest);
        };
        const int left = Queues().seatToLeave();
        if (left == 0) return contest();
        g_scene->openDialog<ConfirmPanel>(
            {.text = Serialize::format("Tower_seatToLeave", seatName(m_seat), seatName(left)), .okHandler = contest});
    });
    need("details").onTap(
        [this] { g_scene->openDialog("SingleDaily.TowerMasterDetailsPanel", {{"masterId", m_seat}}); });
    need("embattle").onTap([this] {
        openLineUp(m_seat, tower().getMaster(m_seat)->getLineUp(), "", &TowerManager::onProtectHeroListRequest);
    });
}

void TowerMainItemView::setModel(int seat) {
    m_seat = seat;
    const GameTowerMaster& master = mustExist(tower().getMaster(seat));
    const msg::msgtowermaster& holder = master.getHolder();
    const bool isHeld = master.isHaveTower(), isMine = master.isMyHeroList();
    const bool isReached = tower().getLevelNum() > master.getLevelLimit(), canFight = isReached && !isMine;

    need<ThemeBox>("row").setLook(isMine ? Look::ListRowSelected : Look::ListRow);
    need<Art>("door").setArt({isMine ? "tower-storey" : "tower-storey-next", "", 1.2f});
    need("free").setVisible(!isHeld);
    need("holder").setVisible(isHeld);
    if (isHeld) setPlayerIconNodeImage(need<Sprite>("holder.icon"), holder.icon(), holder.name());
    need<Art>("holder.beast").setArt({canFight ? "door-beast" : "door-beast-asleep", "", 0.32f});
    need<Label>("seat").setString(seatName(seat));
    need<Label>("seat").setColorId(isMine ? "A2" : "A5");
    need<Label>("name").setString(isHeld ? holder.name() : Serialize::text("SingleDaily_MainItem_2"));
    need<Label>("name").setColorId(isMine ? "G2" : isHeld ? "A0" : "Gray");
    need("worth").setVisible(isHeld);
    need<Label>("worth.power").setString(Text::formatCount(holder.power()));
    need<ItemRow>("rewards").show(master.getReward());

    auto& fight = need<Button>("fight");
    fight.setVisible(canFight);
    fight.setKind(seat == seatToTake() ? Button::Kind::Primary : Button::Kind::Secondary);
    fight.setEnabledLook(contestRefusal().empty());
    need("details").setVisible(canFight && isHeld);
    need("embattle").setVisible(isMine);
    need("condition").setVisible(!isReached && !isMine);
    need<Label>("condition").setString(Serialize::format("SingleDaily_MainItem_1", master.getLevelLimit()));
}

// The masters of the river tower (塔主争夺). The player fights for their seats and defends his own. Each of his queues
// can hold one seat.
class TowerMainPanel : public Dialog, public TowerObserver {
public:
    TowerMainPanel() { fileName = "MenuScene/NodeUI/TowerMain"; }

    void onGetMasterInfo() override { refresh(); }
    void onGetTowerInfo() override { refresh(); }
    void onGetRefreshCoolingTime() override { refresh(); }

protected:
    void initNode() override;

private:
    void refresh();
    void refreshQueues();
    void refreshCooling();
    void clearCooling();

    bool m_isCooling = false;
    SecondTick m_tick{[this] { refreshCooling(); }};
};
REGISTER_DIALOG(TowerMainPanel, "SingleDaily.TowerMainPanel");

void TowerMainPanel::initNode() {
    need("log").onTap([] { g_scene->openDialog("SingleDaily.TowerMasterLogPanel"); });
    HelpTips::explainOnTap(need("help"), Serialize::text("SingleDaily_TowerMain_4"));
    refresh();
    observe(TowerManager::instance());
    TowerManager::instance().onGetMasterInfoRequest();
}

void TowerMainPanel::refresh() {
    m_isCooling = secondsUntil(tower().getCoolingEnd()) > 0;
    // Without a free queue, the player couldn't contest a seat after the waiting time either.
    onTapIf(need<Button>("cooling.clear"), [] { return Queues().refusal(); }, [this] { clearCooling(); });
    refreshCooling();
    refreshQueues();
    std::vector<int> seats;
    for (const GameTowerMaster& master : std::views::reverse(tower().getMasterlist())) seats.push_back(master.getId());
    const int lowest = static_cast<int>(seats.size());
    showRows<TowerMainItemView>(need("scrollView"), std::move(seats)).openAt(lowest + 1 - std::max(1, seatToTake()));
}

void TowerMainPanel::refreshQueues() {
    const Queues queues;
    const std::vector<int>& seats = tower().getQueues();
    RewardList rewards;
    for (size_t i = 0; i < queues.floors.size(); ++i) {
        Node* queue = find("troopBtn" + std::to_string(i + 1));
        if (!queue) break;
        const bool isOpen = Queues::isOpen(queues.floors[i]), isHeld = i < seats.size() && seats[i] > 0;
        queue->setVisible(i < 2 || queues.open >= 2);
        queue->need<ThemeBox>("row").setLook(isHeld ? Look::ListRowSelected : Look::ListRow);
        queue->need("lock").setVisible(!isOpen && !isHeld);
        queue->need<Label>("text").setRichText(
            isHeld   ? "<New7>" + seatName(seats[i])
            : isOpen ? "<New13>" + Serialize::text("SingleDaily_TowerMain_1")
                     : "<New8>" + Serialize::format("SingleDaily_TowerMain_2", static_cast<int>(queues.floors[i])));
    }
    for (const GameTowerMaster* master : tower().getMyMasters()) {
        for (const RewardItem& item : master->getReward()) {
            RewardItem* sum = findIn(rewards, item.id, &RewardItem::id);
            sum ? void(sum->count += item.count) : rewards.push_back(item);
        }
    }
    need<ItemRow>("rewards").show(rewards);
    need("none").setVisible(rewards.empty());
    const GameTowerMaster* highest = tower().getHighestMaster();
    need<Label>("topName").setString(highest ? highest->getHolder().name() : Serialize::text("Official_AwardPane_4_c"));
}

void TowerMainPanel::refreshCooling() {
    const int64_t left = secondsUntil(tower().getCoolingEnd());
    need("cooling").setVisible(left > 0);
    need<Label>("cooling.time").setString(formatTime("M:S", left));
    if (std::exchange(m_isCooling, left > 0) && left <= 0) refresh();  // the player can contest seats again
}

void TowerMainPanel::clearCooling() {
    const auto prices = ArgConfig::getPairs("tower_master_time");
    if (prices.empty()) return;
    openDialog<CostConfirmPanel>({.cost = prices.front().second,
                                  .costId = prices.front().first,
                                  .desc = Serialize::text("SingleDaily_TowerMain_7"),
                                  .notips = "TowerMainPanel",
                                  .okHandler = [] { TowerManager::instance().onGetRefreshCoolingTimeRequest(); },
                                  .check = [] { return secondsUntil(tower().getCoolingEnd()) > 0; }});
}
