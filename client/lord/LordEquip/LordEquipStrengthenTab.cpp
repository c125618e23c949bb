/*
 * Lets the player raise the selected position by a level or, when one is due, by a break-through.
 * The position's needsBreak decides which, and the display, the refusal and the request in grow
 * each ask it, so they must keep to the same rule. Nothing changes locally after a tap: the
 * manager's notification makes the base class refresh the page, with hasGrown set to play the
 * effect.
 */
#include <algorithm>

#include "Hero/AttributeGains.h"
#include "Hero/HeroDisplay.h"
#include "Item/ItemNode.h"
#include "Item/ItemNodes.h"
#include "LordEquip/LordOverviewTab.h"
#include "Player/GamePlayer.h"
#include "Scene.h"
#include "Serialize.h"
#include "Util/NodeUtil.h"
#include "platform/Label.h"
#include "platform/Widgets.h"
#include "shared/lord/LordEquipWorth.h"

// The page for strengthening positions (强化). After some levels, a position needs a break-through (突破).
class LordEquipStrengthenTab : public LordOverviewTab {
public:
    LordEquipStrengthenTab() { fileName = "MenuScene/NodeUI/LordEquipAllBreach"; }

protected:
    void initNode() override;
    Mark getMark(const GameLordEquipPos& pos) const override;
    void refreshRight(bool hasGrown) override;

private:
    void grow();
};
REGISTER_VIEW(LordEquipStrengthenTab, "Awake.LordEquipStrengthenTab");

void LordEquipStrengthenTab::initNode() {
    LordOverviewTab::initNode();
    for (const char* child : {"pingfen", "qianghua"}) need(child).setVisible(true);
}

// The text announces a possible break-through and the raise mark a possible level. isCanUp returns
// a result that also carries a reason, hence the explicit conversion to bool.
LordOverviewTab::Mark LordEquipStrengthenTab::getMark(const GameLordEquipPos& pos) const {
    return {.level = pos.getLv(),
            .hint = pos.isCanBreak() ? Serialize::text("LordEquip_canBreak") : "",
            .canRise = static_cast<bool>(pos.isCanUp())};
}

void LordEquipStrengthenTab::refreshRight(bool hasGrown) {
    constexpr float kRow = 41;
    const GameLordEquipPos& pos = getSelected();
    // The top takes precedence: a position there counts as neither levelling nor breaking through,
    // even if needsBreak holds.
    const bool isTop = pos.isTop(), isBreak = pos.needsBreak() && !isTop;
    const int now = isBreak ? pos.getBreakLv() : pos.getLv();
    showWorn(need<ItemNode>("piece"), pos);
    need<Label>("curent").setString(std::to_string(now));
    need<Label>("coming.next").setString(std::to_string(now + 1));
    for (const char* caption : {"caption1", "coming.caption2"})
        need<Label>(caption).setString(Serialize::text(isBreak ? "LordEquip_breach" : "LordEquip_level"));
    for (const char* child : {"coming", "need", "button"}) need(child).setVisible(!isTop);
    need("shangxian").setVisible(isTop);

    auto& name = need<Label>("name");
    showWornName(name, pos);
    // Replaces the name and colour that showWornName has just set, so it has to come after that
    // call.
    if (isBreak) {
        name.setString(pos.getBreak().des);
        name.setColorId("A2");
    }
    // Adds one to exactly one of the two numbers. From level 20 and break-through 1, a
    // break-through previews 20 and 2, while a level previews 21 and 1.
    const AttributeMap next =
        LordEquipWorth::ofLevels(pos.getPos(), pos.getLv() + !isBreak, pos.getBreakLv() + isBreak);
    // At the top, the preview is withheld, as there is no row for a further level. The returned
    // number of rows sizes the effect below.
    const int rows = showAttributeGains(need("scrollView1"), pos.getAttr(0), isTop ? nullptr : &next);
    showCosts(need("need"), rewardsOf(isBreak ? pos.getBreak().cost : pos.getEquipLv().cost));
    auto& button = need<Button>("button");
    button.setString(Serialize::text(isBreak ? "LordEquip_break" : "equip_tab_strength"));
    // Asks for the selected position anew instead of capturing pos, so the answer fits the state
    // at the time of the call.
    const auto getRefusal = [this] {
        const GameLordEquipPos& chosen = getSelected();
        return (chosen.needsBreak() ? chosen.isCanBreak() : chosen.isCanUp()).hint;
    };
    onTapIf(button, getRefusal, [this] { grow(); });
    // Considers all positions, not just the selected one: a single position that can gain a level
    // is enough for an empty reason.
    const auto whyNone = [] {
        const auto canRise = [](const auto& entry) { return bool(entry.second.isCanUp()); };
        const bool isAny = std::ranges::any_of(LordEquipManager::instance().getPositions(), canRise);
        return isAny ? "" : Serialize::text("10458");
    };
    onTapIf(need<Button>("qianghua"), whyNone, [] { LordEquipManager::instance().onOneKeyBreakRequest(); });
    if (hasGrown) createAttrEffect(&need("anim"), rows, kRow);
}

void LordEquipStrengthenTab::grow() {
    const GameLordEquipPos& pos = getSelected();
    if (pos.needsBreak())
        LordEquipManager::instance().onUpPosBreakRequest(pos.getPos());
    else
        LordEquipManager::instance().onUpPosLvRequest(pos.getPos());
}
