/*
 * Shows the fame level of the lord and lets the player raise it. The helpers at the top compare
 * the player's fame and level with the table row of the current level, and both the red dot and
 * the page use them. The page redraws on each change of a player attribute. A tap on the button
 * runs rise(), which sends a request or names what is missing; onGetMingWangUp() then celebrates
 * and redraws.
 */
#include <algorithm>

#include "Elements/Rows.h"
#include "Hero/HeroDisplay.h"
#include "Lord/Fame.h"
#include "Lord/LordTabPage.h"
#include "Lord/MirrorDisc.h"
#include "Metadatas/ArgConfig.h"
#include "Offices/Courtier.h"
#include "Player/GamePlayer.h"
#include "RedDot/RedDotManager.h"
#include "Scene.h"
#include "Serialize.h"
#include "Unlocks/FunctionNoticeManager.h"
#include "Util/NodeUtil.h"
#include "platform/Audio.h"
#include "platform/Sprite.h"
#include "platform/Utf8.h"
#include "platform/Widgets.h"
#include "shared/lord/PlayerTables.h"

static const RolePrestigeConfig& levelOfFame() {
    const auto row = RolePrestigeConfig::find(GamePlayer::instance().getMingWangLv());
    // A level without a row is treated as the last one. The table needs at least one row, as
    // back() of an empty list is undefined.
    return row ? *row : RolePrestigeConfig::rows().back();
}
static bool hasFame(const RolePrestigeConfig& row) { return GamePlayer::instance().getMingWangValue() >= row.value; }
static bool hasLevel(const RolePrestigeConfig& row) { return GamePlayer::instance().getLevel() >= row.level; }

// The row of the current level holds what is needed to leave it, so no look at the next row is
// necessary. The top level can't rise, however much fame there is.
bool mingWangIsCanUp() {
    const RolePrestigeConfig& row = levelOfFame();
    return GamePlayer::instance().getLevel() >= ArgConfig::getNumber("renown_open_level") && !row.isTop() &&
           hasFame(row) && hasLevel(row);
}
static const RedDot tabDot({.node = "LordPanel.tep2", .events = {player_attr_changed}, .check = mingWangIsCanUp});
// Ties the same test to the feature id, which the red dot in LordPanel.cpp passes to
// FeatureUpgrade::isAvailable().
static const FeatureUpgrade fameStep(FunctionOpenId::kMingWang, mingWangIsCanUp);

// The page "fame" (名望) of the lord dialog: what all heroes get from the fame level, and what the next level requires.
class FameUpTab : public LordTabPage, public PlayerObserver {
public:
    FameUpTab() { fileName = "MenuScene/NodeUI/KingWayFame"; }
    void refresh() override;
    std::string getHelp() const override { return Serialize::text("Awake_FameUp_4"); }
    void onGetMingWangUp() override;
    void onPlayerAttrChanged(PlayerAttr, int64_t, int64_t) override { refresh(); }

protected:
    void initNode() override;
    void initListener() override { observe(GamePlayer::instance()); }

private:
    static void showLevel(const Node& view, const RolePrestigeConfig& row, bool isNext);
    void rise();
};
REGISTER_VIEW(FameUpTab, "Awake.FameUpTab");

void FameUpTab::initNode() {
    showLord(need<Sprite>("hill.zhugong"));
    // Both banners carry the first character of the lord's name, cut as a whole character and not
    // as a byte.
    for (const char* banner : {"hill.banner1", "hill.banner2"})
        need<Label>(banner).setString(std::string(Utf8::head(GamePlayer::instance().getRoleName(), 1)));
    need("weiwang.jinsheng.jinshengbutton").onTap([this] { rise(); });
}

void FameUpTab::showLevel(const Node& view, const RolePrestigeConfig& row, bool isNext) {
    view.need<MirrorDisc>("weiwang").show(std::to_string(row.id),
                                          isNext ? MirrorDisc::State::Complete : MirrorDisc::State::Open);
    const std::vector<AttrText> texts = getAttrTexts(row.attribute);
    for (size_t i = 0; auto* line = view.find<Fact>("property" + std::to_string(i + 1)); ++i) {
        line->setVisible(i < texts.size());
        if (i >= texts.size()) continue;
        line->setValue(texts[i].name + texts[i].value);
        line->setValueColor(isNext ? "A7" : "A0");
    }
}

void FameUpTab::refresh() {
    const RolePrestigeConfig& row = levelOfFame();
    need("manji").setVisible(row.isTop());
    need("weiwang").setVisible(!row.isTop());
    // The top level has no next row, so this return must stay before the lookup of row.id + 1,
    // whose result is used without a test. Below the top, the ids must follow each other without
    // gaps.
    if (row.isTop()) return showLevel(need("manji.level"), row, true);
    showLevel(need("weiwang.before1"), row, false);
    showLevel(need("weiwang.before2"), *RolePrestigeConfig::find(row.id + 1), true);
    const int64_t fame = GamePlayer::instance().getMingWangValue();
    const Node& next = need("weiwang.jinsheng");
    next.need<ProgressBar>("jindu2").setPercent(
        std::min(100.f, static_cast<float>(fame) / static_cast<float>(row.value) * 100));
    next.need<Label>("num").setString(Serialize::fill("%d/%d", fame, row.value));
    next.need("tips").setVisible(!hasLevel(row));
    next.need<Label>("tips").setString(Serialize::format("Awake_FameUp_1", row.level));
    // Sets only the look of the button; rise() makes its own test on a tap.
    next.need<Button>("jinshengbutton").setEnabledLook(mingWangIsCanUp());
}

void FameUpTab::rise() {
    const RolePrestigeConfig& row = levelOfFame();
    if (hasFame(row) && hasLevel(row)) return GamePlayer::instance().onGetMingWangUpRequest();
    // Enough fame but too low a level gives tip 6, the reverse gives tip 7, and tip 5 means that
    // both are too low.
    g_scene->showTips(Serialize::text(hasFame(row)    ? "Awake_FameUp_6"
                                      : hasLevel(row) ? "Awake_FameUp_7"
                                                      : "Awake_FameUp_5"));
}

void FameUpTab::onGetMingWangUp() {
    playEffect(need("anim"), "KaPaiShengJi", {});
    Audio::playEffect("Win.mp3");
    refresh();
}
