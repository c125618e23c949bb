/*
 * Shows a building's level, yield, condition, cost and time, and starts, speeds up or immediately
 * finishes its upgrade. findBuild() turns m_buildId into m_build and must run before anything that
 * reads m_build. refresh() redraws the whole panel, while ticks of the time and changes of gold
 * redraw only their own part. The panel isn't tied to one building: gotoCondition() can switch it
 * to the main hall by changing the id and running findBuild() and refresh() again.
 */
#include "Buildings/TerrBuildUpgradePanel.h"

#include <nlohmann/json.hpp>

#include "Buildings/TerrUtil.h"
#include "Elements/Rows.h"
#include "Home/MenuScene.h"
#include "Item/ItemUtil.h"
#include "Questions/CostConfirmPanel.h"
#include "Serialize.h"
#include "UI/HelpPanel.h"
#include "Util/TimeText.h"
#include "platform/Sprite.h"
#include "platform/Theme.h"
#include "platform/Widgets.h"
#include "shared/lord/PlayerAttr.h"

REGISTER_DIALOG(TerrBuildUpgradePanel, "Territory.TerrBuildUpgradePanel");

// Accepts either a building id or an object with a type and an optional index, which defaults to
// 1. Other input, or a type and index that the table doesn't contain, leaves the id as it was.
void from_json(const nlohmann::json& json, TerrBuildUpgradePanel::Args& args) {
    if (json.is_number_integer()) {
        args.buildId = json.get<int>();
    } else if (json.is_object() && json.contains("type")) {
        const auto type = static_cast<TerrBuildType>(json.value("type", 0));
        if (const auto* row = TerrBuildTypeConfig::findBy(type, json.value("index", 1))) args.buildId = row->id;
    }
}

TerrBuildUpgradePanel::TerrBuildUpgradePanel(Args args) : m_buildId(args.buildId) {
    fileName = "MenuScene/NodeUI/Manor1";
}

// Throws for an unknown id, so the other methods can use m_build without checking for null. Runs
// once at the start and again when the panel switches to the main hall.
void TerrBuildUpgradePanel::findBuild() {
    m_build = TerrBuildManager::instance().getBuildBy(m_buildId);
    if (!m_build) throw std::runtime_error("no building has the id " + std::to_string(m_buildId));
    m_build->updateState();
    observe(*m_build);
}

void TerrBuildUpgradePanel::initNode() {
    findBuild();
    need("open.levelup").onTap([this] { requestUpgrade(TerrUpType::kNormal); });
    need("open.atonce").onTap([this] { requestUpgrade(TerrUpType::kNow); });
    need("goto1").onTap([this] { gotoCondition(); });
    need("open.goto2").onTap([] { GamePlayer::instance().checkGold({.nocheck = true, .nowarming = true}); });
    need<Fact>("condition1").setGotoButton(need("goto1"));
    need<Fact>("open.condition2").setGotoButton(need("open.goto2"));
    refresh();
    observe(TerrBuildManager::instance());
    observe(GamePlayer::instance());
}

void TerrBuildUpgradePanel::onBuildUpAccelerate(int buildId) {
    if (buildId == m_buildId) refresh();
}
// The event names a queue, not a building, so it is compared with the queue in which this building
// is upgraded.
void TerrBuildUpgradePanel::onBuildUpgrade(int queueId) {
    if (m_build->getQueueId() == queueId) close();
}
// The main hall counts too, because its new level can meet the condition of the building shown.
// The comparison relies on the main hall's building id being equal to its type number, as does
// gotoCondition().
void TerrBuildUpgradePanel::onBuildUpFinish(int buildId) {
    if (buildId == m_buildId || buildId == static_cast<int>(TerrBuildType::kGuanfu)) refresh();
}
void TerrBuildUpgradePanel::updateTime(int64_t) {
    if (m_build->isUpgrading()) refreshTime();
}
void TerrBuildUpgradePanel::onPlayerAttrChanged(PlayerAttr attrId, int64_t, int64_t) {
    if (attrId == PlayerAttr::gold) refreshCost();
}

bool TerrBuildUpgradePanel::waitsForMainHall() const {
    return m_build->getCondition().first == TerrConditionType::kTerrMainBuildLev;
}
// Gives the rest of a running upgrade, otherwise the full duration of the next one. getPrice()
// builds on it, so one button can offer the immediate finish in both cases.
int64_t TerrBuildUpgradePanel::getTime() const {
    return m_build->isUpgrading() ? m_build->getLeftTime() : m_build->getUpgradeTime();
}
int64_t TerrBuildUpgradePanel::getPrice() const { return m_build->getAccerlateCost(getTime()); }

// ---------------------------------------------------------------- display

void TerrBuildUpgradePanel::refresh() {
    const auto show = [this](const char* child, bool visible) { need(child).setVisible(visible); };
    const auto write = [this](const char* child, const std::string& text) { need<Label>(child).setString(text); };
    const int level = m_build->getLevel();
    const bool isMax = m_build->isMaxLevel(), isOpen = level > 0 && !isMax;

    write("title", m_build->getName());
    TerrUtil::setBuildingImage(need<Sprite>("buildingIcon"), *m_build);
    write("levelText", Serialize::format("Territory_level", level));
    write("nextLevel", std::to_string(level + 1));
    show("jiantou", !isMax);
    show("nextLevel", !isMax);
    show("full", isMax);
    show("locked", level == 0);
    show("open", isOpen);
    show("needs", !isMax);
    refreshDescription();

    if (isMax) {
        TerrUtil::hideCondText(*m_csNode);
        show("goto1", false);
        show("leveluptext", false);
        return;
    }
    refreshCondition(!m_build->isLocked());
    // A building at level 0 shows its condition but not the `open` part, so cost, time and buttons
    // needn't be filled.
    if (!isOpen) return;
    refreshCost();
    need<Button>("open.levelup")
        .setString(Serialize::text(m_build->isUpgrading() ? "Territory_speedUp" : "Territory_upgrade"));
    refreshTime();
}

// Also runs on each tick of an upgrade. The price is worked out again from the remaining time, and
// once it is 0 the button `atonce` turns free and becomes the primary one.
void TerrBuildUpgradePanel::refreshTime() {
    const int64_t price = getPrice();
    need<Fact>("open.time").setValue(formatTime("H:M:S", getTime()));
    auto& atOnce = need<Button>("open.atonce");
    atOnce.setString(Serialize::text(price > 0 ? "Territory_atonce" : "Territory_atonceFree"));
    atOnce.setPrice(price > 0 ? Theme::drawing("ingot") : nullptr, std::to_string(price));
    atOnce.setKind(price > 0 ? Button::Kind::Secondary : Button::Kind::Primary);
    // During an upgrade, the button `levelup` only speeds it up, so it isn't the primary one. If finishing immediately
    // is free, `atonce` is the primary button.
    need<Button>("open.levelup")
        .setKind(price > 0 && !m_build->isUpgrading() ? Button::Kind::Primary : Button::Kind::Secondary);
}

void TerrBuildUpgradePanel::refreshCondition(bool isMet) {
    const auto [kind, value] = m_build->getCondition();
    const std::string label = Serialize::text(kind == TerrConditionType::kTerrMainBuildLev ? "Territory_mainHallLevel"
                                                                                           : "Territory_lordLevel");
    const TerrBuild* mainHall = TerrBuildManager::instance().getBuildByType(TerrBuildType::kGuanfu);
    // True if the unmet condition is the main hall's level and the main hall is already being
    // upgraded. The condition row then gives way to `leveluptext`, and the button offers to speed
    // up the main hall, which is what gotoCondition() does in this case.
    const bool isComing = !isMet && waitsForMainHall() && mainHall && mainHall->isUpgrading();
    const std::string needed = Serialize::format("Territory_needLevel", value);

    if (kind == TerrConditionType::kNone)
        need("condition1").setVisible(false);
    else
        TerrUtil::colorCondText(*m_csNode, 1, isMet, label, needed);
    if (isComing) need("condition1").setVisible(false);
    need("leveluptext").setVisible(isComing);
    auto& go = need<Button>("goto1");
    go.setVisible(!isMet);
    go.setString(Serialize::text(isComing ? "Territory_goSpeedUp" : "Territory_goUpgrade"));
    go.setKind(isComing ? Button::Kind::Secondary : Button::Kind::Primary);
    need<Label>("locked.condition").setString(Serialize::format("Territory_needs", label, needed));
}

void TerrBuildUpgradePanel::refreshCost() {
    const auto [itemId, count] = m_build->getUpgradeCost();
    // The cost of a running upgrade counts as paid. Otherwise the row would show a shortage
    // although only speeding up is left to do.
    const bool isPaid = m_build->isUpgrading() || m_build->isQualified();
    TerrUtil::colorCondText(need("open"), 2, isPaid, ItemUtil::getName(itemId), std::to_string(count));
    // requestUpgrade() checks canUpgrade() again on a tap and reports a missing cost or an unmet
    // condition.
    const bool isReady = m_build->isUpgrading() || m_build->canUpgrade();
    for (const char* button : {"open.levelup", "open.atonce"}) need<Button>(button).setEnabledLook(isReady);
}

void TerrBuildUpgradePanel::refreshDescription() {
    std::vector<std::string> lines;
    // A description of "0" counts as empty.
    if (const std::string text = m_build->getDescription(); !text.empty() && text != "0") lines.push_back(text);
    if (const auto yield = m_build->getProduction(); yield.count > 0 && m_build->hasProduction()) {
        // At level 0 the building yields nothing yet, so its production is shown entirely as the
        // gain: 50 reads "0 +50". At a higher level with 50 now and 65 next, the line reads "50
        // +15".
        const int64_t now = m_build->getLevel() > 0 ? yield.count : 0;
        const int64_t then = m_build->getLevel() > 0 ? m_build->getNextLevProduction().count : yield.count;
        std::string line = "<A5>" + Serialize::format("Territory_yield", ItemUtil::getName(yield.itemId)) + "   <A0>" +
                           std::to_string(now);
        if (!m_build->isMaxLevel()) line += "<A1>+" + std::to_string(then - now);
        lines.push_back(line);
    }
    // Pads the list with empty strings, so both labels are written each time and one without text
    // is hidden, even if it had text before.
    lines.resize(2);
    for (size_t i = 0; i < lines.size(); ++i) {
        auto& text = need<Label>("describe" + std::to_string(i + 1));
        text.setRichText(lines[i]);
        text.setVisible(!lines[i].empty());
    }
}

// ---------------------------------------------------------------- taps

void TerrBuildUpgradePanel::requestUpgrade(TerrUpType type) {
    // During an upgrade both buttons do the same, and `type` plays no part.
    if (m_build->isUpgrading()) {
        m_build->requestAccerlate(*this);
        return;
    }
    const TerrAnswer answer = m_build->canUpgrade();
    if (answer.response == TerrResponse::kFailByCost) return g_scene->handleErrorCode(answer.key);
    if (answer.response == TerrResponse::kFailByLocked) {
        g_scene->showTipByKey("Territory_notMet");
        return;
    }
    if (!answer) return;
    const auto request = [this, type] {
        if (m_build->requestUpgrade(type, *this)) close();
    };
    const int64_t price = getPrice();
    // Only an immediate finish with a price above 0 asks for confirmation; a normal upgrade or a
    // free finish is requested directly.
    if (type == TerrUpType::kNormal || price <= 0) return request();
    openDialog<CostConfirmPanel>({.cost = price, .desc = Serialize::text("Territory_finishAll"), .okHandler = request});
}

void TerrBuildUpgradePanel::gotoCondition() {
    if (!waitsForMainHall()) {
        openDialog<HelpPanel>({.index = HelpPanelTabName::kLevelUp});
        return;
    }
    TerrBuild* mainHall = TerrBuildManager::instance().getBuildByType(TerrBuildType::kGuanfu);
    if (mainHall->isUpgrading()) {
        mainHall->requestAccerlate(*this);
        return;
    }
    // The panel is hidden rather than closed because it is used again for the main hall once the
    // map has arrived. By then it may be gone or closing, so the callback holds only a weak
    // pointer and checks both.
    setVisible(false);
    MenuScene::focuse(mainHall->getConfigId(), [self = weak_from_this()] {
        const auto node = self.lock();
        auto* panel = static_cast<TerrBuildUpgradePanel*>(node.get());
        if (!panel || panel->isClosing()) return;
        panel->m_buildId = static_cast<int>(TerrBuildType::kGuanfu);
        panel->findBuild();
        panel->setVisible(true);
        panel->refresh();
    });
}
