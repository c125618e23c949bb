/*
 * Shows one awakening stage of a hero and leads on to the dialogs for its stars and its awakening.
 * m_stage is the only state of its own; everything on display is read afresh from the hero, and
 * choose() and onValuesChanged both end in refresh(). That passes the star states to the
 * StarChart, whose taps come back as places in the stage. Moving forward is guarded by next(),
 * while moving back needs no check beyond the clamp in choose().
 */
#include <algorithm>
#include <nlohmann/json.hpp>

#include "Awakening/AwakDisplay.h"
#include "Awakening/StarChart.h"
#include "Dialog.h"
#include "Hero/HeroDisplay.h"
#include "Hero/HeroManager.h"
#include "Serialize.h"
#include "UI/HelpTips.h"
#include "Util/FindIn.h"
#include "Util/NodeUtil.h"
#include "platform/Art.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"
#include "shared/heroes/HeroAwak.h"

// The dialog for a hero's awakening (觉醒). It shows one stage at a time: its stars, and the bonuses that the stage
// gives.
class AwakTabPanel : public Dialog, public HeroObserver {
public:
    struct Args {
        int heroId = 0;
        FIELDS(heroId);
    };
    explicit AwakTabPanel(Args args) : m_heroId(args.heroId) { fileName = "MenuScene/NodeUI/Wake"; }

    void onValuesChanged(int heroId) override {
        if (heroId == m_heroId) refresh();
    }
    void onGetAwake() override;

protected:
    void initNode() override;

private:
    const Hero& hero() const { return mustExist(HeroManager::instance().getHero(m_heroId)); }
    // Needs a table row for m_stage, as the result is dereferenced at once. initNode makes sure of
    // this for stage 1 before anything else uses it.
    const AwakeConfig& stage() const { return *hero().getAwake().getParagraphInfor(m_stage); }

    void refresh();
    void refreshPerfection();
    void refreshAttributes();
    void choose(int stage);
    void openStar(int place);
    void openAwakening();
    void next();

    int m_heroId, m_stage = 1;
};
REGISTER_DIALOG(AwakTabPanel, "Awake.AwakTabPanel");

void AwakTabPanel::initNode() {
    const Hero* shown = HeroManager::instance().getHero(m_heroId);
    if (!shown || !shown->getAwake().getParagraphInfor(1)) return addOpenCallBack([this] { close(); });
    // The dialog opens at the stage that he works at, or earlier if his level is too low. When he
    // works at stage 3 but only meets the level for stage 2, the loop stops at 2.
    const int level = shown->getAwakeData().level;
    while (m_stage < level && getParagraphUnlockLimit(*shown, m_stage + 1).empty()) ++m_stage;

    need<StarChart>("sky.chart").setHandler([this](int place) { openStar(place); });
    need("sky.back").onTap([this] { choose(m_stage - 1); });
    need("sky.forward").onTap([this] { next(); });
    need("sky.awake").onTap([this] { openAwakening(); });
    const auto openInfo = [this] {
        g_scene->openDialog("AwakeInfoPanel", {{"heroId", m_heroId}, {"showAwake", true}});
    };
    need("info").onTap(openInfo);
    // Taps on the ScrollView don't reach the handler of `info`, so the ScrollView needs its own.
    need<ScrollView>("info.attrs")
        .getInner()
        .setTouch({.onEnded = [openInfo](const Touch&) { openInfo(); }, .isScale = false});
    HelpTips::explainOnTap(need("help"), Serialize::text("Awake_TabPanel_1"));
    observe(HeroManager::instance());
    refresh();
}

void AwakTabPanel::choose(int stage) {
    // Stages count from 1, so going back from the first one stays there.
    m_stage = std::clamp(stage, 1, AwakdValue::ParagraphLimit);
    refresh();
}

void AwakTabPanel::next() {
    const std::string limit = getParagraphUnlockLimit(hero(), m_stage + 1);
    // The record's level is the stage that he works at. If it isn't beyond the shown stage, that
    // one has yet to be awakened, and this tip takes precedence over the one about the hero's
    // level.
    if (hero().getAwakeData().level <= m_stage)
        g_scene->showTipByKey("Awake_stageFirst");
    else if (!limit.empty())
        g_scene->showTips(limit);
    else
        choose(m_stage + 1);
}

void AwakTabPanel::onGetAwake() {
    const int next = hero().getAwakeData().level;
    // Moves on to the stage that he works at now. If his level is too low for it, the view stays
    // where it is.
    if (getParagraphUnlockLimit(hero(), next).empty()) choose(next);
}

// --- display

void AwakTabPanel::refresh() {
    need<Label>("sky.caption")
        .setString(Serialize::format("Awake_stage", stage().stage_count_name, stage().stage_name));
    need<StarChart>("sky.chart").show(m_stage, StarChart::starsOf(hero(), m_stage));
    need("sky.back").setVisible(m_stage > 1);
    need("sky.forward").setVisible(m_stage < AwakdValue::ParagraphLimit);
    refreshPerfection();
    refreshAttributes();
    showAwakeEffect(*m_csNode, hero(), m_stage, hero().getAwakeData().isAwakened(m_stage));
}

void AwakTabPanel::refreshPerfection() {
    constexpr int kDots = 9;  // the button `awake` takes the place of a tenth dot
    const bool isAwakened = hero().getAwakeData().isAwakened(m_stage);
    // `share` runs from 0 to 1, and `steps` is the number of bonuses already reached, counted from
    // the first.
    const auto [share, steps] = hero().getAwake().calculationPerFect(hero().getAwakeData(), m_stage);
    // The layout decides how many lines there are: the loop ends at the first missing `step` node.
    // Nodes count from 1, the tables from 0.
    for (size_t i = 0; Node* line = find("step" + std::to_string(i + 1)); ++i) {
        // A line needs both its threshold and its bonus, so the shorter of the two lists decides.
        // Spare lines are hidden.
        const bool isThere = i < stage().perfect.size() && i < stage().perfect_arg.size();
        line->setVisible(isThere);
        if (!isThere) continue;
        const auto& [attrId, value] = stage().perfect_arg[i];
        const AttrText text = getAttrStr(attrId, value);
        const bool isReached = i < steps;
        line->need("star").setVisible(isReached);
        auto& label = line->need<Label>("text");
        label.setString(Serialize::format(isReached ? "Awake_reached" : "Awake_notReached",
                                          std::lround(stage().perfect[i] * 100), text.name, text.value));
        label.setColorId(isReached ? "good" : "8898BE");
    }
    need<ProgressBar>("sky.perfection").setPercent(static_cast<float>(share * 100));
    // Each dot stands for a tenth: a share of 0.45 lights dots 1 to 4.
    for (int i = 1; i <= kDots; ++i)
        need<Art>("sky.dot" + std::to_string(i)).setArt({share >= i / 10.0 ? "sky-dot" : "sky-dot-off", ""});
    need("sky.awake").setGray(share < 1);
    // The effect runs just while the stage can be awakened: all levels are reached, but the
    // awakening itself is still to come.
    refreshEffect(need("sky.awake"), "JueXing4", share >= 1 && !isAwakened);
}

// Shows all attributes that the stage can give, with their current values.
void AwakTabPanel::refreshAttributes() {
    // This supplies the list of attributes; the loop replaces its amounts with what he has now.
    // Attributes that he hasn't gained yet thus keep their row.
    AttributeMap now = hero().getAwake().getParagraphData(m_stage);
    const AttributeMap given = hero().getAwake().getParagraphCurrentAttr(hero().getAwakeData(), m_stage);
    for (auto& [attrId, amount] : now) amount = valueIn(given, attrId);
    showAttributes(need("info.attrs"), now);
}

// --- taps

void AwakTabPanel::openStar(int place) {
    // Places count from 1, as in the names of the star nodes, so the index is one less.
    const int starId = stage().paragraph_array[static_cast<size_t>(place - 1)];
    if (hero().getAwake().isStarUnlock(hero().getAwakeData(), m_stage, starId))
        g_scene->openDialog("AwakStarPanel",
                            {{"heroId", m_heroId}, {"starIndex", place}, {"paragraphSelect", m_stage}});
    else
        g_scene->showTips(Serialize::format("Awake_starShut", ParagraphConfig::find(starId)->unlock_Paragraphlevel));
}

void AwakTabPanel::openAwakening() {
    // The share is worked out again at the tap, so the grey look of the button isn't what keeps
    // the dialog shut.
    if (hero().getAwake().calculationPerFect(hero().getAwakeData(), m_stage).share < 1)
        g_scene->showTipByKey("Awake_notPerfect");
    else
        g_scene->openDialog("AwakeUpPanel", {{"heroId", m_heroId}, {"paragraphSelect", m_stage}});
}
