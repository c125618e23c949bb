/*
 * Shows one technology in one of three forms: ready for an upgrade, being researched, or at its
 * maximum. refresh() chooses the form and fills it through refreshNeeds() or updateTime(). A tap
 * on an upgrade button goes through requestUpgrade(), which keeps the wanted level in
 * m_askedLevel; the server's reply copies it to m_agreedLevel, and this stops further requests for
 * that level. If a condition isn't met, gotoCondition() leads to the technology that
 * getMainTechn() finds, or to the academy.
 */
#include "Academy/TerrTechnUpgradePanel.h"

#include "Academy/TerrTechnPanel.h"
#include "Buildings/TerrBuildManager.h"
#include "Buildings/TerrUtil.h"
#include "Elements/Rows.h"
#include "Item/ItemUtil.h"
#include "Serialize.h"
#include "Util/FindIn.h"
#include "Util/TimeText.h"
#include "platform/Sprite.h"
#include "platform/Theme.h"
#include "platform/Widgets.h"
#include "shared/lord/PlayerAttr.h"

REGISTER_DIALOG(TerrTechnUpgradePanel, "Territory.TerrTechnUpgradePanel");

static TerrTechn& technOf(int technId) {
    TerrTechnManager& manager = TerrTechnManager::instance();
    // Id 0 selects the first military technology of layer 1, so this layer must not be empty.
    TerrTechn* techn =
        technId == 0 ? manager.getTechnByFilter(TerrTechnType::kMilitary, 1).front() : manager.getTechnBy(technId);
    // m_techn is a reference and needs an object, so an unknown id ends the construction of the
    // dialog.
    if (!techn) throw std::runtime_error("no technology has the id " + std::to_string(technId));
    return *techn;
}

TerrTechnUpgradePanel::TerrTechnUpgradePanel(Args args) : m_techn(technOf(args.technId)) {
    fileName = "MenuScene/NodeUI/TerrTechnUpgrade";
}

void TerrTechnUpgradePanel::initNode() {
    need("open.levelup").onTap([this] { requestUpgrade(TerrUpType::kNormal); });
    need("open.atonce").onTap([this] { requestUpgrade(TerrUpType::kNow); });
    need("open.goto1").onTap([this] { gotoCondition(); });
    need("open.goto1").setCareful(false);  // is where the player has chosen the technology
    need("open.goto2").onTap([] { GamePlayer::instance().checkGold({.nocheck = true, .nowarming = true}); });
    need<Fact>("open.condition1").setGotoButton(need("open.goto1"));
    need<Fact>("open.condition2").setGotoButton(need("open.goto2"));
    need("study.finish").onTap([this] { m_techn.requestAccerlate(); });
    refresh();
    observe(TerrTechnManager::instance());
    observe(m_techn);
    observe(GamePlayer::instance());
}

void TerrTechnUpgradePanel::onGetTechnUpgrade(int technId) {
    // The reply contains only the id, so the level comes from the request. Replies for other
    // technologies are ignored.
    if (technId == m_techn.getConfigId()) m_agreedLevel = m_askedLevel;
}
void TerrTechnUpgradePanel::onAccerlateTechnUp(int) { close(); }
void TerrTechnUpgradePanel::onPlayerAttrChanged(PlayerAttr attrId, int64_t, int64_t) {
    if (attrId == PlayerAttr::gold || attrId == PlayerAttr::diamond) refresh();
}

// ---------------------------------------------------------------- display

void TerrTechnUpgradePanel::refresh() {
    const int level = m_techn.getLevel();
    // Uses the remaining time, so the dialog leaves the research form as soon as the time is up.
    // updateTime() calls refresh() at 0, and because isStudied is then false, refresh() doesn't
    // call it back.
    const bool isStudied = m_techn.getLeftTime() > 0, isMax = m_techn.isMaxLevel();
    need<Label>("title").setString(m_techn.getName());
    need<Sprite>("picture").setImage(m_techn.getImage());
    need<Label>("describe").setString(m_techn.getDescription());
    need<Label>("level").setString(std::to_string(level));
    need<Label>("maxlevel").setString("/" + std::to_string(m_techn.getMaxLevel()));
    need<Fact>("effect").setValue(level > 0 ? m_techn.getAttrDesc(level) : Serialize::text("Techn_none"));
    // At the maximum, there may be no value for a further level. The text is then empty, and the
    // next line hides the row anyway.
    need<Fact>("next").setValue(m_techn.getAttrDesc(level + 1));
    need("next").setVisible(!isMax);
    need("full").setVisible(isMax);
    need("study").setVisible(isStudied && !isMax);
    need("open").setVisible(!isStudied && !isMax);
    m_csNode->setContentSize({m_csNode->getContentSize().width, isMax ? 300.f : isStudied ? 366.f : 450.f});
    if (isStudied)
        updateTime(m_techn.getLeftTime());
    else if (!isMax)
        refreshNeeds();
}

void TerrTechnUpgradePanel::refreshNeeds() {
    Node& open = need("open");
    const TerrAnswer answer = m_techn.canUpgrade(true);
    // The answer names a single reason. A locked technology doesn't count as a lack of resources,
    // so only the row of the condition is marked for it, while other failures mark the cost.
    const bool isMet = m_techn.isOpening(), isPaid = answer || answer.response == TerrResponse::kFailByLocked;
    const auto [layer, needed] = m_techn.getMainCondition();
    const TerrTechn* main = getMainTechn();
    const TerrBuild& academy = mustExist(TerrBuildManager::instance().getBuildByType(TerrBuildType::kTaiXueYuan));
    // If the layer has only one technology, the condition shows the name of this technology.
    const bool isAlone =
        main && TerrTechnManager::instance().getTechnByFilter(main->getType(), main->getLayerIndex()).size() == 1;
    // Without a technology to wait for, the condition concerns the academy itself.
    const std::string label = !main     ? academy.getName()
                              : isAlone ? main->getName()
                                        : Serialize::format("Techn_layer", static_cast<int>(layer));
    // The cast gives both branches the base class as their common type, so the code below treats a
    // technology and the building alike.
    const TerrUpgradeModel& awaited = main ? static_cast<const TerrUpgradeModel&>(*main) : academy;
    // If the awaited upgrade is already running, the row says so instead of giving the needed
    // level, and the button offers to speed it up.
    const bool isComing = !isMet && awaited.isUpgrading();
    TerrUtil::colorCondText(open, 1, isMet, isComing ? Serialize::format("Techn_coming", awaited.getName()) : label,
                            isComing ? "" : Serialize::format("Territory_needLevel", needed));
    open.need("goto1").setVisible(!isMet);
    open.need<Button>("goto1").setString(Serialize::text(isComing ? "Territory_goSpeedUp" : "Territory_goUpgrade"));

    const auto [itemId, count] = m_techn.getUpgradeCost();
    TerrUtil::colorCondText(open, 2, isPaid, ItemUtil::getName(itemId), ItemUtil::formatItemCount(count));
    open.need<Fact>("time").setValue(formatTime("H:M:S", m_techn.getUpgradeTime()));
    // A normal upgrade also needs a free research queue, but an immediate one doesn't, which is
    // the same rule as in TerrTechn::requestUpgrade(). requestUpgrade() checks again at each tap.
    open.need<Button>("levelup").setEnabledLook(answer && !TerrTechnManager::instance().getUpgradingTechn());
    open.need<Button>("atonce").setEnabledLook(bool(answer));
    // The price covers the whole upgrade time, while the button for a running research charges
    // only for the time that is left.
    open.need<Button>("atonce").setPrice(Theme::drawing("ingot"),
                                         std::to_string(m_techn.getAccerlateCost(m_techn.getUpgradeTime())));
}

void TerrTechnUpgradePanel::updateTime(int64_t leftTime) {
    if (leftTime <= 0) return refresh();
    need<Label>("study.time").setString(formatTime("H:M:S", leftTime));
    // The bar shows the complement of getProgress(): 0.25 fills it to 75 percent.
    need<ProgressBar>("study.bar").setPercent(100 - 100 * m_techn.getProgress());
    need<Button>("study.finish").setPrice(Theme::drawing("ingot"), std::to_string(m_techn.getAccerlateCost(leftTime)));
}

// ---------------------------------------------------------------- taps

void TerrTechnUpgradePanel::requestUpgrade(TerrUpType type) {
    const int next = m_techn.getLevel() + 1;
    // After the server has agreed, the level stays the same until new data arrives. At level 4, an
    // agreed level of 5 stops every further tap until level 5 makes the next one 6.
    if (m_agreedLevel == next) return;
    const TerrAnswer answer = m_techn.canUpgrade();
    if (answer.response == TerrResponse::kFailByCost) return g_scene->handleErrorCode(answer.key);
    if (answer.response == TerrResponse::kFailByLocked) return g_scene->showTipByKey("Territory_notMet");
    // Other failures end here without a tip. The level is kept only if a request was sent, which
    // isn't the case if another technology is being researched.
    if (answer && m_techn.requestUpgrade(type)) m_askedLevel = next;
}

const TerrTechn* TerrTechnUpgradePanel::getMainTechn() const {
    // For a condition on the academy's level, no technology matches the layer and the result is
    // null, which the callers take to mean the academy.
    const int layer = static_cast<int>(m_techn.getMainCondition().first);
    const auto techns = TerrTechnManager::instance().getTechnByFilter(m_techn.getType(), layer);
    // Prefers the technology that is being researched, then one that can be upgraded now, then one that can be upgraded
    // later.
    for (const TerrTechn* techn : techns) {
        if (techn->isUpgrading()) return techn;
    }
    for (const TerrTechn* techn : techns) {
        if (techn->isOpening() && !techn->isMaxLevel()) return techn;
    }
    for (const TerrTechn* techn : techns) {
        if (!techn->isMaxLevel()) return techn;
    }
    // If all are at their maximum, the first one is returned, so null still means that the layer
    // has no technologies.
    return techns.empty() ? nullptr : techns.front();
}

void TerrTechnUpgradePanel::gotoCondition() {
    const TerrTechn* main = getMainTechn();
    if (!main) {
        // This dialog may be gone after the call, so the lines up to the return use none of its
        // members.
        g_scene->closeAllDialog();
        mustExist(TerrBuildManager::instance().getBuildByType(TerrBuildType::kTaiXueYuan))
            .request(TerrBuildRequestMode::kUpgrade);
        return;
    }
    constexpr float kTime = 0.5f;
    auto* academy = g_scene->getDialog<TerrTechnPanel>();
    // The order matters: the list must be open before it can scroll. showTechnBy() returns false
    // if there is nothing to scroll, and then the new dialog opens without a delay.
    const bool isScrolling = academy && !main->isUpgrading() && academy->showTechnBy(*main, kTime);
    // The new dialog belongs to the academy's list if that is open, otherwise to the scene.
    DialogOwner& owner = academy ? static_cast<DialogOwner&>(*academy) : *g_scene;
    owner.openDialog<TerrTechnUpgradePanel>({.technId = main->getConfigId(), .delayTime = isScrolling ? kTime : 0});
}
