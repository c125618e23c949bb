/*
 * Draws the selected army array next to the cards of all arrays and sends the player's requests
 * for the next level or stage to the manager. initNode builds the cards and taps once and asks the
 * server for the arrays; refresh then redraws cards, heroes, levels and stages from the manager's
 * data. Replies, changes in the depot, a new level of the lord and a new selection all end in
 * refresh, so no part has to track what has changed. The page itself keeps only the cards and the
 * selected id.
 */
#include <fmt/format.h>

#include <nlohmann/json.hpp>

#include "ArmyArrays/ArmyTacticalItemView.h"
#include "ArmyArrays/ArmyTacticalManager.h"
#include "Bag/DepotManager.h"
#include "Hero/HeroDisplay.h"
#include "Item/Balance.h"
#include "Item/ItemNode.h"
#include "LineUp/LineUp.h"
#include "Lord/LordSteps.h"
#include "Lord/LordTabPage.h"
#include "Lord/MirrorDisc.h"
#include "Player/GamePlayer.h"
#include "Scene.h"
#include "Serialize.h"
#include "UI/ViewUtil.h"
#include "Util/NodeUtil.h"
#include "platform/Widgets.h"
#include "shared/battle/AttrInfo.h"
#include "shared/lord/PlayerAttr.h"

// The page 军阵 of the lord's dialog: the heroes of the selected army array, the effects of its level and stage, and
// the conditions for the next ones.
class ArmyTacticalView : public LordTabPage, public ArmyTacticalObserver, public DepotObserver, public PlayerObserver {
public:
    ArmyTacticalView() { fileName = "MenuScene/NodeUI/kingWayArray"; }
    void refresh() override;
    std::string getHelp() const override { return Serialize::text("ArmyTactical_help"); }

    void onArmyTactInfoReply() override { refresh(); }
    void onArmyTactAdjustReply(const ArmyTactical&) override { refresh(); }
    void onArmyTactUpStageReply(const ArmyTactical&) override { refresh(); }
    void onArmyTactUpLevelReply(const ArmyTactical&) override { refresh(); }
    // The cost of the next stage is checked against the depot, so a new item count can change what
    // is possible.
    void itemUpdate(const RewardList&) override { refresh(); }
    void onPlayerAttrChanged(PlayerAttr attrId, int64_t, int64_t) override {
        // Of the lord's attributes only the level matters here: it opens arrays and stages.
        if (attrId == PlayerAttr::level) refresh();
    }

protected:
    void initNode() override;
    void initListener() override;

private:
    const ArmyTactical& array() const { return ArmyTacticalManager::instance().getArmyTactical(m_selected); }
    void select(const ArmyTactical& array);
    void showHeroes();
    void showLevels();
    void showStages();

    std::vector<std::shared_ptr<ArmyTacticalItemView>> m_cards;
    // array() looks this id up with at(), which throws for an unknown one, so the table has to
    // contain an array 1.
    int m_selected = 1;
};
REGISTER_VIEW(ArmyTacticalView, "ArmyTactical.ArmyTacticalView");

namespace {

// Returns name and value of an attribute, for example "全体武将兵力上限：" and "185".
AttrText lineOf(int attrId, double value) {
    // A percent attribute of 0.125 becomes "12.50%". Other values lose their fraction, so 185.9
    // becomes "185".
    return {Serialize::format("ArmyTactical_attr", getAttrName(attrId)),
            isPercentAttr(attrId) ? fmt::format("{:.2f}%", value * 100) : std::to_string(static_cast<int64_t>(value))};
}

std::vector<AttrText> linesOf(const ArmyTactical& array, int level) {
    std::vector<AttrText> lines;
    if (const auto row = array.getLevelConfig(level)) {
        for (const auto& [attrId, value] : row->levelup_arg) lines.push_back(lineOf(attrId, value));
    }
    return lines;
}

// Returns the attribute of a level, multiplied by `percentage`, as a text. Returns an empty text for levels with
// several attributes.
std::string gainOf(const ArmyTactical& array, int level, int percentage) {
    const auto row = array.getLevelConfig(level);
    // A level without a row, such as the one after the last, also gives an empty text.
    if (!row || row->levelup_arg.size() != 1) return {};
    const auto [attrId, value] = row->levelup_arg.front();
    // The percentage is applied before formatting: a value of 200 at 120 percent is shown as 240.
    const AttrText line = lineOf(attrId, value * percentage / 100);
    return Serialize::format("ArmyTactical_gain", line.name + line.value);
}

}  // namespace

void ArmyTacticalView::initNode() {
    for (const auto& [id, array] : ArmyTacticalManager::instance().getAllArmyTactical()) {
        const auto card = create<ArmyTacticalItemView>();
        card->setName("array" + std::to_string(id));
        // The captured reference stays valid, because the manager adds arrays only in its
        // constructor and a std::map keeps its elements in place.
        card->onTap([this, &array] { select(array); });
        need("arrays").addChild(card);
        m_cards.push_back(card);
    }
    for (int place = 1; place <= kLineUpSize; ++place) {
        Node& slot = need("field.hero" + std::to_string(place));
        slot.need<ItemNode>("hero").setTouchEnable(false);
        // Reads m_selected at the time of the tap, so the dialog opens with the array that is
        // selected then.
        slot.onTap([this] { g_scene->openDialog("ArmyTactical.ArmyTactQueuePanel", {{"array", m_selected}}); });
    }
    need("field.previewBg").onTap([] { g_scene->openDialog("ArmyTactical.ArmyTactAttrPanel"); });
    need("look").onTap([this] { g_scene->openDialog("ArmyTactical.ArmyTactDetailsPanel", {{"array", m_selected}}); });
    // The reply comes back through onArmyTactInfoReply and refreshes the page. Below the opening
    // level nothing is sent.
    ArmyTacticalManager::instance().onArmyTactInfoRequest();
}

void ArmyTacticalView::initListener() {
    observe(ArmyTacticalManager::instance());
    observe(DepotManager::instance());
    observe(GamePlayer::instance());
}

void ArmyTacticalView::select(const ArmyTactical& array) {
    // A tap on a locked array only shows the condition for opening it; the selection stays as it
    // was.
    if (array.isLock()) {
        g_scene->showTips(array.getLockStr());
        return;
    }
    m_selected = array.getId();
    refresh();
}

void ArmyTacticalView::refresh() {
    // Walks through the cards and the arrays side by side without comparing ids. This needs one
    // card for each array in the order of the map, as initNode creates them, so initNode has to
    // run before the first refresh.
    auto card = m_cards.begin();
    for (const auto& [id, array] : ArmyTacticalManager::instance().getAllArmyTactical())
        (*card++)->setModel(array, id == m_selected, true);
    showHeroes();
    showLevels();
    showStages();
}

void ArmyTacticalView::showHeroes() {
    Node& field = need("field");
    field.need<MirrorDisc>("disc").show(array().getConfig().icon_word, MirrorDisc::State::Open);
    // A hero whom the player no longer has leaves no gap: the later ones move up, and the free
    // slots gather at the end.
    const auto heroes = array().getHeroList();
    for (size_t i = 0; i < kLineUpSize; ++i) {
        Node& slot = field.need("hero" + std::to_string(i + 1));
        const bool isFilled = i < heroes.size();
        slot.need("add").setVisible(!isFilled);
        slot.need("hero").setVisible(isFilled);
        if (isFilled) showHeroItem(slot.need<ItemNode>("hero"), *heroes[i]);
    }
    const int64_t power = array().getCurFightPower(), needed = array().getMaxFightPower();
    field.need<Label>("power").setString(Serialize::fill("%d/%d", power, needed));
    // 450 of 1000 gives 45. For a level without a row getMaxFightPower() returns 1, which avoids a
    // division by zero.
    field.need<ProgressBar>("bar").setPercent(100.f * static_cast<float>(power) / static_cast<float>(needed));
}

void ArmyTacticalView::showLevels() {
    const int level = array().getLevel();
    const bool isTop = array().isMaxLevel();
    for (const char* child : {"steps.next", "steps.arrow"}) need(child).setVisible(!isTop);
    need("yimanji").setVisible(isTop);
    // Both cards are filled even at the highest level, where the second one is hidden; a level
    // without a row simply gives no lines.
    for (const auto& [card, shown] : {std::pair("steps.now", level), std::pair("steps.next", level + 1)})
        showLordStep(need(card), Serialize::format("Hero_saintLevel", shown), linesOf(array(), shown));
    // An empty text means that the step is allowed. The lambda captures this and not the values
    // above, so it judges the state at the time of the call.
    const auto getRefusal = [this] {
        if (array().isCanUpLevel()) return std::string();
        // Below the highest level, too little fight power is the only reason left.
        return Serialize::text(array().isMaxLevel() ? "Awake_OverviewTab_5_c" : "14402");
    };
    onTapIf(need<Button>("btnRefresh"), getRefusal,
            [this] { ArmyTacticalManager::instance().onArmyTactUpLevelRequest(m_selected); });
}

void ArmyTacticalView::showStages() {
    const int stage = array().getStage(), level = array().getLevel();
    const bool isTop = array().isMaxStage();
    constexpr float kRoom = 304;  // maximum width of the text "effect"
    const auto show = [this](Node& line, const char* key, const char* color, int shown, int atLevel) {
        const auto row = array().getStageConfig(shown);
        // Without a row, as after the last stage, the line keeps its old text; the line for the
        // next stage is hidden below in that case.
        if (!row) return;
        line.need<Label>("name").setString(Serialize::format(key, shown));
        line.need<Label>("effect").setRichText(
            Serialize::format("ArmyTactical_effect", color, row->promote_percentage) +
            gainOf(array(), atLevel, row->promote_percentage));
        // Has to follow setRichText, because the width depends on the new text.
        ViewUtil::shrinkToWidth(line.need("effect"), kRoom);
    };
    show(need("stage"), "ArmyTactical_stageNow", "A0", stage, level);
    // Combines the next stage with the next level: from stage 1 at level 4, the line shows the
    // percentage of stage 2 and the attribute of level 5 multiplied by it.
    show(need("next"), "ArmyTactical_stageNext", "A7", stage + 1, level + 1);
    for (const char* child : {"next", "btnStage", "cost"}) need(child).setVisible(!isTop);
    need("lbMaxStage").setVisible(isTop);

    const int neededLevel = array().getUpStageNeedLevel();
    need("unlock").setVisible(!isTop && GamePlayer::instance().getLevel() < neededLevel);
    need<Label>("unlock").setString(Serialize::format("ArmyTactical_stageLock", neededLevel));
    // front() needs a cost that isn't empty. Without a next stage there is none, and the node is
    // hidden anyway.
    if (const auto cost = array().getUpStageNeedCost(); !cost.empty()) need<Cost>("cost").show(cost.front());
    const auto getRefusal = [this] {
        if (array().isCanUpStage()) return std::string();
        // The level is checked before the cost, so a player who lacks both is told about the
        // level.
        const bool isTooLow = GamePlayer::instance().getLevel() < array().getUpStageNeedLevel();
        return Serialize::text(isTooLow ? "14403" : "Smith_lacking");
    };
    // A stage multiplies the attributes of the level, so it is useless at level 0.
    need<Button>("btnStage").setKind(level > 0 ? Button::Kind::Primary : Button::Kind::Secondary);
    onTapIf(need<Button>("btnStage"), getRefusal,
            [this] { ArmyTacticalManager::instance().onArmyTactUpStageRequest(m_selected); });
}
