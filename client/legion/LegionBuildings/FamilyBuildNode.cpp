/*
 * Draws the page of the legion's buildings: a plate for each building, and the effects, upkeep,
 * conditions and next step of the selected one. The page itself keeps only the selected type and
 * reads everything else from the managers at each refresh, which a choice or a notice from an
 * observed manager sets off. A tap on the button is checked locally and then sent as a request;
 * the page shows the result once the reply has changed the manager.
 */
#include "LegionBuildings/FamilyBuildNode.h"

#include <algorithm>
#include <map>

#include "Elements/Rows.h"
#include "Item/ItemNodes.h"
#include "Item/ItemUtil.h"
#include "Legion/FamilyTabDot.h"
#include "Scene.h"
#include "Serialize.h"
#include "UI/ViewUtil.h"
#include "Util/NodeUtil.h"
#include "Util/Text.h"
#include "platform/Audio.h"
#include "platform/Widgets.h"

REGISTER_VIEW(FamilyBuildNode, "Family.FamilyBuildNode");
REGISTER_DIALOG(FamilyBuildUpgradePanel, "Family.FamilyBuildUpgradePanel");

namespace {

// Type 1 gives "build1". The layout must have a node of that name for each type, and the same name
// identifies its tab.
std::string nodeOf(FamilyBuildType type) { return "build" + std::to_string(static_cast<int>(type)); }

// The check reads the player's rights and the funds as well as the buildings' levels and states,
// so it depends on both events.
const FamilyTabDot tabDot("build", {family_change, family_build_change}, checkAllFamilyBuilding);

std::string formatPrice(int price) {
    constexpr int kLongest = 99999;  // higher prices are shortened
    return ItemUtil::customFormatCount(price, kLongest);
}

void append(std::string& text, const char* separator, const std::string& part) {
    if (!text.empty()) text += separator;
    text += part;
}

// The required buildings, grouped by their required level. Buildings that don't exist in this version of the game are
// left out.
using Needs = std::map<int, std::vector<const FamilyBuilding*>>;
// The map sorts by level, so texts name lower requirements first. The pointers refer to the
// manager's own buildings, not to copies.
Needs needsOf(const FamilyBuilding& building) {
    Needs needs;
    for (const auto& [type, level] : building.getConditions()) {
        const FamilyBuilding& needed =
            FamilyBuildManager::instance().getBuildByType(static_cast<FamilyBuildType>(type));
        if (needed.getMaxLevel() > 0) needs[level].push_back(&needed);
    }
    return needs;
}

// Each name is tagged A1 if its building is high enough, else R0; the level is tagged A1 only if
// the whole group is. If two buildings must have level 3 and stand at 3 and 2, the names get A1
// and R0, and the level gets R0.
std::string getConditionText(const FamilyBuilding& building) {
    std::string text;
    for (const auto& [level, needed] : needsOf(building)) {
        std::string names;
        bool areMet = true;
        for (const FamilyBuilding* one : needed) {
            const bool isMet = one->getLevel() >= level;
            append(names, "、", (isMet ? "<A1>" : "<R0>") + one->getName());
            areMet &= isMet;
        }
        append(text, "，",
               Serialize::format(needed.size() > 1 ? "family_buildNeedsAll" : "family_buildNeedsOne", names,
                                 areMet ? "A1" : "R0", level));
    }
    return text.empty() ? Serialize::text("family_none") : text;
}

// Names the buildings whose level is too low, one for each required level.
std::string getLackText(const FamilyBuilding& building) {
    std::string text;
    for (const auto& [level, needed] : needsOf(building)) {
        const auto low =
            std::ranges::find_if(needed, [level](const FamilyBuilding* one) { return one->getLevel() < level; });
        if (low != needed.end()) append(text, "，", Serialize::format("family_buildLacks", (*low)->getName(), level));
    }
    return text;
}

// For a cost, the key from canPay() is itself the text's key. The default covers the highest level
// and a state that doesn't fit the step.
std::string getRefusal(const FamilyBuilding& building, const TerrAnswer& answer) {
    switch (answer.response) {
        case TerrResponse::kFailByCost: return Serialize::text(answer.key);
        case TerrResponse::kFailByLocked: return getLackText(building);
        case TerrResponse::kFailByLockedAndCost: return Serialize::text("family_BuildNode_10");
        default: return Serialize::text("family_BuildNode_8");
    }
}

}  // namespace

void FamilyBuildNode::initNode() {
    for (const FamilyBuildType type : kFamilyBuildTypes)
        addTabButton(nodeOf(type), need(nodeOf(type)), [this, type] { return choose(type); });
    need("ok").onTap([this] { takeNextStep(); });
    selectTabButton(nodeOf(m_type));
}

void FamilyBuildNode::initListener() {
    observe(FamilyBuildManager::instance());
    observe(FamilyManager::instance());
    // Shows what the managers already hold, without waiting for a message.
    refresh();
}

// The check comes before m_type changes, so a refused choice leaves the page on the former
// building.
bool FamilyBuildNode::choose(FamilyBuildType type) {
    if (FamilyBuildManager::instance().getBuildByType(type).getMaxLevel() == 0) {
        g_scene->showTipByKey("family_BuildNode_1_c");
        return false;
    }
    m_type = type;
    refresh();
    return true;
}

void FamilyBuildNode::refresh() {
    refreshPlates();
    const FamilyBuilding& building = getBuilding();
    need<Label>("name").setString(building.getName());
    const int upkeep = building.getMaintainceCost().second;
    need("upkeep").setVisible(upkeep > 0);
    need<Label>("upkeep.cost").setString(Serialize::format("family_buildUpkeep", formatPrice(upkeep)));
    std::string description = building.getDescription();
    // The amount owed is the sum for all built buildings with unpaid upkeep, not just for the
    // selected one.
    if (building.isMaintaince())
        description += "\n" + Serialize::format("family_buildOwed",
                                                Text::formatCount(FamilyBuildManager::instance().getDeductionSum()));
    need<Label>("describe").setRichText(description);
    refreshNextStep();
}

void FamilyBuildNode::refreshPlates() {
    constexpr float kBesideText = 35, kHeight = 34;
    for (const FamilyBuildType type : kFamilyBuildTypes) {
        const FamilyBuilding& building = FamilyBuildManager::instance().getBuildByType(type);
        Node& node = need(nodeOf(type));
        Node& plate = node.need("plate");
        float width = kBesideText;
        for (const char* look : {"normal", "light"}) {
            auto& name = plate.need(look).need<Label>("name");
            auto& level = plate.need(look).need<Label>("level");
            // Without a table row the name is empty, and the label keeps the text it has.
            if (!building.getName().empty()) name.setString(building.getName());
            level.setString("Lv." + std::to_string(building.getLevel()));
            // Measured after the texts are set. Both looks get the same texts, and the value of
            // the last one, "light", stays: a name 60 wide and a level 40 wide give 35 + 60 + 40 =
            // 135.
            width = kBesideText + name.getContentSize().width + level.getContentSize().width;
        }
        plate.setContentSize({width, kHeight});
        setButtonSelected(plate, type == m_type);
        node.need("ring").setVisible(type == m_type);
        plate.need("warn").setVisible(building.isMaintaince());
        ViewUtil::blinkView(plate.need("warn"), building.isMaintaince());
        refreshRedDot(plate, checkFamilyBuilding(building));
    }
}

// Shows the next step. At the highest level there is none, except for paying the upkeep.
void FamilyBuildNode::refreshNextStep() {
    const FamilyBuilding& building = getBuilding();
    const bool isHighest = building.isMaxLevel(), isLow = building.isMaintaince();
    auto& condition = need<Fact>("condition");
    condition.need<Label>("caption").setRichText(isHighest ? Serialize::text("family_buildHighest")
                                                           : getConditionText(building));
    // At the highest level there is no further condition to meet, whatever the table's row says.
    condition.setMet(isHighest || building.isOpening());
    // Unpaid upkeep keeps the button even at the highest level. The right is the one for the
    // current step, so a member may see the button for upkeep but not for an upgrade, or the
    // reverse.
    const bool isOffered =
        (!isHighest || isLow) && FamilyManager::instance().checkMySelfTitlePower(building.getNeededPower());
    need("funds").setVisible(isOffered);
    need("ok").setVisible(isOffered);
    if (!isOffered) return;
    // Upkeep takes precedence here as in canTakeNextStep(), so price, caption and request concern
    // the same step.
    const int price = (isLow ? building.getMaintainceCost() : building.getUpgradeCost()).second;
    const int64_t funds = FamilyManager::instance().getMyFamilyFunds();
    need<Fact>("funds").show(Text::formatCount(funds), funds >= price);
    auto& button = need<Button>("ok");
    button.setString(Serialize::text(isLow                      ? "family_buildRelieve"
                                     : building.getLevel() == 0 ? "family_BuildNode_4"
                                                                : "family_BuildNode_3"));
    // The button is reused for all buildings, so a price shown earlier has to be cleared when the
    // step is free.
    if (price > 0)
        showPrice(button, {kFamilyFunds, price});
    else
        button.setPrice(nullptr);
    // A step that is refused now still has its button; takeNextStep() then explains the refusal.
    button.setEnabledLook(bool(building.canTakeNextStep()));
}

// Checks again at the tap and sends nothing if the step is refused. The manager's request methods
// don't check this themselves.
void FamilyBuildNode::takeNextStep() {
    const FamilyBuilding& building = getBuilding();
    FamilyBuildManager& manager = FamilyBuildManager::instance();
    if (const TerrAnswer answer = building.canTakeNextStep(); !answer)
        g_scene->showTips(getRefusal(building, answer));
    else if (building.isMaintaince())
        manager.onChangeStateRequest(m_type);
    else
        manager.onUpgradeFamilyBuildRequest(m_type);
}

void FamilyBuildNode::onUpgradeFamilyBuild() {
    // The new level is already stored when this is called, so level 1 means newly built and a
    // higher one means raised.
    g_scene->showTips(Serialize::text(getBuilding().getLevel() == 1 ? "family_BuildNode_11" : "family_BuildNode_12"));
    Node& node = need(nodeOf(m_type));
    const auto effect = createEffect("BuildUp");
    effect->setPosition(node.need("plate").getPosition());
    node.addChild(effect);
    // The effect removes itself after 1.5 seconds; otherwise one more node would stay on the
    // building after each upgrade.
    effect->runAction(sequence(delay(1.5f), removeSelf()));
    Audio::playEffect("building.mp3");
}
