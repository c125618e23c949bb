/*
 * Shows the formations and the garrison of one city on two tabs, and sells garrison training and
 * the end of its cooling time for diamonds. A purchase goes through costDiamond, whose okHandler
 * sends the request. The screen changes only when a reply for this city arrives and refresh runs.
 * That function matches the cells to the current units and redraws the wall, while a timer updates
 * just the cooling time. The cell drawing is shared with a separate view that lists configured
 * units.
 */
#include <algorithm>

#include "LegionWar/LegionCityDialog.h"
#include "NodeView.h"
#include "Pictures/ThemeItems.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "TabGroup.h"
#include "UI/HelpTips.h"
#include "Util/TimeText.h"
#include "WarMap/LegionTroopsView.h"
#include "platform/Art.h"
#include "platform/Layout.h"
#include "platform/ScrollView.h"
#include "platform/Sprite.h"
#include "platform/Theme.h"
#include "platform/Widgets.h"
#include "shared/heroes/HeroUtil.h"

namespace {

constexpr Size kUnitRoom{142, 144};
constexpr int kUnitColumns = 6;

// Level 0 means that the level is unknown.
void showUnit(const Node& cell, int quality, const std::string& icon, int level) {
    auto& frame = cell.need<Sprite>("unit.frame");
    frame.setImage(HeroUtil::QualityFrameFile(quality), Theme::itemFrame(quality));
    auto& picture = cell.need<Sprite>("unit.icon");
    picture.setImage(icon, Theme::itemPicture(Theme::ItemShape::Equipment, quality,
                                              Serialize::text("LegionTroops_guardMark"), "shield"));
    cell.need<Label>("unit.level").setString(level > 0 ? "Lv." + std::to_string(level) : "");
}

// True if training the whole garrison at once wouldn't improve this unit.
bool isTrained(const LegionChengFang& unit) { return unit.getQuality() >= LegionCity::getCfQualityWithOnceKey(); }

}  // namespace

// The troops in one of our cities: the formations that the player can command there, and the garrison (城防军), which
// he can train for diamonds.
class LegionTroopsPanel : public LegionCityDialog {
public:
    struct Args {
        int city = 0;
        FIELDS(city);
    };
    explicit LegionTroopsPanel(Args args) : LegionCityDialog(args.city) {
        fileName = "LegionScene/NodeUI/LegionTroops";
    }
    void onTrainChengFang(int cityId) override { onGarrisonChanged(cityId); }
    void onTrainChengFangOnceKey(int cityId) override { onGarrisonChanged(cityId); }
    void onClearChengFangTime(int cityId) override { onGarrisonChanged(cityId); }

protected:
    void initNode() override;
    void refresh() override;

private:
    enum Tab {
        kTroop = 1,
        kDefense = 2
    };
    // A reply names its city, and one about another city leaves this dialog as it is.
    void onGarrisonChanged(int cityId) {
        if (cityId == m_cityId) refresh();
    }
    void showTroops();
    void refreshUnit(Node& cell, size_t index);
    void refreshWall();
    void refreshTime();
    void clearCooling() const;
    void trainAll() const;
    void train(size_t index) const;
    TabGroup<int> m_tabs;
    std::vector<std::shared_ptr<Node>> m_cells;  // a cell for each unit, and one for the next unit
};
REGISTER_DIALOG(LegionTroopsPanel, "Map.LegionTroopsPanel");

// A second name for the same dialog. No other screen uses this name.
class LegionTroopsMainPanel : public LegionTroopsPanel {
public:
    using LegionTroopsPanel::LegionTroopsPanel;
};
REGISTER_DIALOG(LegionTroopsMainPanel, "Map.LegionTroopsMainPanel");

void LegionTroopsPanel::initNode() {
    const LegionCity* city = getCity();
    need<Label>("title").setString(city ? city->getName() : "");
    m_tabs.addTabNode(kTroop, need("tab1"), &need("troops"));
    m_tabs.addTabNode(kDefense, need("tab2"), &need("guard"));
    // Set before selectTab below, so that the first selection can already fill the troop list and
    // hide the help button.
    m_tabs.setOnCurrentTabChangedListener([this](int tab) {
        need("help").setVisible(tab == kDefense);
        if (tab == kTroop) showTroops();
    });
    m_tabs.selectTab(kTroop);
    HelpTips::explainOnTap(need("help"), Serialize::text("legion_troop_help"));
    need("guard.cooling.clear").onTap([this] { clearCooling(); });
    need("guard.train").onTap([this] { trainAll(); });
    // The tick updates only the cooling time. Cells and wall are rebuilt when the garrison
    // changes.
    setTimer(1, [this] { refreshTime(); }, "time", Timer::kForever);
}

// Called when the tab opens, but not for later changes, so that no row moves while the player is tapping.
void LegionTroopsPanel::showTroops() {
    std::vector<int> teams;
    // Positions count from 1, and the first one without a formation ends the loop. If 1 to 3 exist
    // and 2 can't act here, teams becomes {1, 3}. Without a city the loop ends at once and the
    // notice for an empty list shows.
    for (int pos = 1; const LegionBianDui* team = getCity() ? legionWar().getBianDui(pos) : nullptr; ++pos) {
        if (LegionTroopsView::canAct(*team, *getCity())) teams.push_back(pos);
    }
    need("troops.empty").setVisible(teams.empty());
    auto& list = need<ScrollView>("troops.list");
    list.clear();
    for (const int pos : teams) list.pushNode(create<LegionTroopsView>(LegionTroopsView::Args{m_cityId, pos}));
}

// Doesn't refresh the formations, because their rows do this themselves.
void LegionTroopsPanel::refresh() {
    auto& list = need<ScrollView>("guard.units");
    // Four units need five cells, the last of which shows the next unit. Existing cells are kept
    // and refilled, so only the difference is added or removed.
    const size_t wanted = getCity()->getChengFangList().size() + 1;
    for (; m_cells.size() > wanted; m_cells.pop_back()) list.removeNode(*m_cells.back());
    while (m_cells.size() < wanted) {
        auto cell = Layout::load("LegionScene/NodeUI/LegionChengFang");
        // The index is the number of cells before this one is added. Cells are added and removed
        // only at the end, so it keeps matching the unit that refreshUnit shows in this cell.
        cell->need("raise").onTap([this, index = m_cells.size()] { train(index); });
        HelpTips::explainOnTap(cell->need("next"), Serialize::text("legion_troop_help"));
        list.pushNode(cell, kUnitRoom, kUnitColumns);
        m_cells.push_back(std::move(cell));
    }
    for (size_t i = 0; i < m_cells.size(); ++i) refreshUnit(*m_cells[i], i);
    // all_of is also true for an empty garrison, so the button looks disabled then, too. trainAll
    // tests both cases again and answers each with its own tip.
    need<Button>("guard.train").setEnabledLook(!std::ranges::all_of(getCity()->getChengFangList(), isTrained));
    refreshWall();
    refreshTime();
}

void LegionTroopsPanel::refreshUnit(Node& cell, size_t index) {
    const auto& units = getCity()->getChengFangList();
    const bool isUnit = index < units.size();
    cell.need("next").setVisible(!isUnit);
    cell.need("unit").setVisible(isUnit);
    cell.need("raise").setVisible(isUnit && units[index].getQuality() < Quality::kOrange);
    // The extra cell has an index equal to the number of units, so units[index] must not be read
    // for it.
    if (!isUnit) return;
    const LegionChengFang& unit = units[index];
    const LegionTroop* troop = legionWar().getTroop(unit.getTroopId());
    const bool hasMen = troop && !troop->getCardList().empty();
    // Takes the level from the first card of the unit's troop. Without a troop or cards it passes
    // 0, and the level stays blank.
    showUnit(cell, unit.getQuality(), unit.getIcon(), hasMen ? troop->getCardList().front().getLevel() : 0);
}

// Shows two soldiers for each of the first six units, on both sides of the gate.
void LegionTroopsPanel::refreshWall() {
    constexpr size_t kMax = 6, kLeft = 3;
    constexpr float kFoot = 80, kStep = 104, kBeside = 15;
    Node& wall = need("guard.wall");
    // The soldiers are drawn anew each time, so the old ones must go first or they would pile up.
    wall.removeAllChildren();
    const std::string tones = legionWar().getLegionColor(getCity()->getLegionId());
    need<Field>("guard.gate").setArt("garrison:" + tones);
    for (size_t i = 0; i < std::min(kMax, getCity()->getChengFangList().size()); ++i) {
        const bool isLeft = i < kLeft;
        // The offsets from the middle are -374, -270 and -166 on the left, and 166, 270 and 374 on
        // the right, so a full wall is symmetrical. The left side fills first, from the outside
        // inwards.
        const float x = wall.getContentSize().width / 2 +
                        (isLeft ? -374 + kStep * static_cast<float>(i) : 166 + kStep * static_cast<float>(i - kLeft));
        for (const float side : {-kBeside, kBeside})
            wall.add(std::make_shared<Art>(
                         Art::Picture{.name = "soldier-foot", .tones = tones, .scale = 1.1f, .isMirrored = !isLeft}))
                .setPosition(x + side, kFoot);
    }
}

void LegionTroopsPanel::refreshTime() {
    const LegionCity* city = getCity();
    // The timer calls this as well, so it has to cope with a city that can't be found.
    if (!city) return;
    // A new unit is awaited only while the garrison is below its maximum. ssize gives a signed
    // count for the comparison.
    need("guard.cooling").setVisible(std::ssize(city->getChengFangList()) < city->getCFMaxCount());
    need<Label>("guard.cooling.time")
        .setString(formatTime(Serialize::text("LegionTroops_cooling"), city->getLeftCfNextTime()));
}

void LegionTroopsPanel::clearCooling() const {
    const int64_t price = getCity() ? getCity()->getCostWithClearCfTime() : 0;
    // A missing city also gives 0, so in both cases no purchase is offered.
    if (price <= 0) return;
    // The handler captures the city's id instead of this, so it doesn't depend on the dialog still
    // being open when the player confirms.
    GamePlayer::instance().costDiamond(
        {.cost = price,
         .okHandler = [id = m_cityId] { legionWar().onClearChengFangCreateTimeRequest(id); },
         .desc = Serialize::text("LegionTroops_clear"),
         .check = makePriceCheck(price, &LegionCity::getCostWithClearCfTime)});
}

void LegionTroopsPanel::trainAll() const {
    const int price = getCity() ? getCity()->getCfTrainCostWithOnceKey() : 0;
    // Must come before the next check: all_of is true for an empty list, which would wrongly tell
    // the player that everything is trained.
    if (getCity() && getCity()->getChengFangList().empty()) return g_scene->showTipByKey("LegionTroops_coolingHelp");
    if (!getCity() || std::ranges::all_of(getCity()->getChengFangList(), isTrained))
        return g_scene->showTipByKey("LegionTroops_trained");
    // The check above has returned if all units are trained, so find_if_not finds one here and the
    // iterator can be dereferenced.
    const LegionChengFang& next = *std::ranges::find_if_not(getCity()->getChengFangList(), isTrained);
    GamePlayer::instance().costDiamond(
        {.cost = price,
         .okHandler = [id = m_cityId] { legionWar().onTrainChengFangOnceKeyRequest(id); },
         .desc = Serialize::text("LegionTroops_train"),
         .note = Serialize::format("LegionTroops_trainNote", next.getQualityUpCost()),
         .check = makePriceCheck(price, &LegionCity::getCfTrainCostWithOnceKey)});
}

void LegionTroopsPanel::train(size_t index) const {
    const auto& units = getCity()->getChengFangList();
    // The list can have become shorter since this cell got its index.
    if (index >= units.size()) return;
    const LegionChengFang& unit = units[index];
    GamePlayer::instance().costDiamond({
        .cost = unit.getQualityUpCost(),
        .okHandler =
            [id = m_cityId, pos = unit.getPos()] {
                // The handler looks the city up again, because it can be lost between the tap and
                // the confirmation. Then no request is sent. The unit's position was copied
                // beforehand, so the handler holds no reference into the list.
                const LegionCity* city = legionWar().getCity(id);
                if (city && city->isOur()) legionWar().onTrainChengFangRequest(id, pos);
            },
        .desc = Serialize::text("LegionTroops_trainOne"),
    });
}

// Shows the units in LegionDefenseNpcConfig. No other code uses this view.
class LegionTroopsDefenseNode : public NodeView {
protected:
    void initNode() override {
        // Six columns of 142 and two rows of 144 give a visible area of 852 x 288. Further rows
        // have to be scrolled to.
        constexpr Size kList{kUnitRoom.width * kUnitColumns, kUnitRoom.height * 2};
        setContentSize(kList);
        auto& list = add(std::make_shared<ScrollView>(kList));
        for (const LegionDefenseNpcConfig& row : LegionDefenseNpcConfig::rows()) {
            const auto cell = Layout::load("LegionScene/NodeUI/LegionChengFang");
            cell->need("next").setVisible(false);
            cell->need("raise").setVisible(false);
            // The configuration rows supply only quality and icon here, so level 0 leaves the
            // label blank.
            showUnit(*cell, row.quality, row.icon, 0);
            list.pushNode(cell, kUnitRoom, kUnitColumns);
        }
    }
};
REGISTER_VIEW(LegionTroopsDefenseNode, "Map.LegionTroopsDefenseNode");
