/*
 * Lets the player raise one star position, trading a higher price for a better chance. The slider
 * and the two step buttons end in m_steps; chance() and costs() are worked out from it and from
 * the row of the next level, so nothing else has to be kept in step. raise() sends the chosen
 * chance to HeroManager, and the result comes back through onGetUpdateStarLevel. Changes to the
 * hero arrive separately through onValuesChanged, which redraws the whole dialog.
 */
#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "Awakening/AwakDisplay.h"
#include "Awakening/StarChart.h"
#include "Dialog.h"
#include "Growth/PieceExchangePanel.h"
#include "Hero/HeroDisplay.h"
#include "Hero/HeroManager.h"
#include "Item/ItemNodes.h"
#include "Serialize.h"
#include "UI/HelpTips.h"
#include "Util/FindIn.h"
#include "Util/Number.h"
#include "platform/Widgets.h"
#include "shared/heroes/HeroAwak.h"

// The dialog that raises the level of a star position (星位) in a hero's awakening. An attempt can fail. The player can
// pay more for a better chance.
class AwakStarPanel : public Dialog, public HeroObserver {
public:
    struct Args {
        int heroId = 0, starIndex = 1, paragraphSelect = 1;  // starIndex: place of the star in its stage
        FIELDS(heroId, starIndex, paragraphSelect);
    };
    explicit AwakStarPanel(Args args) : m_args(args) { fileName = "MenuScene/NodeUI/WakeStar"; }

    void onValuesChanged(int heroId) override {
        if (heroId == m_args.heroId) refresh();
    }
    void onGetUpdateStarLevel(bool succeeded) override;

protected:
    void initNode() override;

private:
    const Hero& hero() const { return mustExist(HeroManager::instance().getHero(m_args.heroId)); }
    int level() const {
        return hero().getAwake().getStarLevel(hero().getAwakeData(), m_args.paragraphSelect, m_starId);
    }
    bool isFull() const { return level() >= HeroAwak::getStarMaxLevel(m_starId); }
    // The row of the level that the next attempt aims at. Its probability is the chance without
    // added steps.
    const ParagraphLevelConfig& next() const;
    // The chance that the player has chosen: the lowest possible chance plus the chosen steps.
    double chance() const { return std::min(1.0, next().probability + m_steps * kStep); }
    int stepsTo(double chance) const;
    RewardList costs() const;

    void refresh();
    void refreshChance();
    void choose(int steps);
    float drag(float wanted);
    void raise();

    static constexpr double kStep = 0.05;
    Args m_args;
    // m_starId stays 0 until initNode has checked the arguments. m_steps counts steps of kStep
    // above the lowest chance, not the chance itself.
    int m_starId = 0, m_steps = 0;
};
REGISTER_DIALOG(AwakStarPanel, "Awake.AwakStarPanel");

void AwakStarPanel::initNode() {
    const Hero* shown = HeroManager::instance().getHero(m_args.heroId);
    const auto stage = shown ? shown->getAwake().getParagraphInfor(m_args.paragraphSelect) : nullptr;
    // starIndex counts from 1, so it is checked before it becomes an index. The return keeps the
    // rest from running without a star; nothing is observed then, and the dialog closes through
    // its open callback.
    if (!stage || m_args.starIndex < 1 || m_args.starIndex > std::ssize(stage->paragraph_array))
        return addOpenCallBack([this] { close(); });
    m_starId = stage->paragraph_array[static_cast<size_t>(m_args.starIndex - 1)];

    need<Slider>("slider").setHandler([this](float wanted) { return drag(wanted); });
    need("minus").onTap([this] { choose(m_steps - 1); });
    need("plus").onTap([this] { choose(m_steps + 1); });
    need("exchange").onTap([this] { PieceExchangePanel::openFor(hero()); });
    need("raise").onTap([this] { raise(); });
    HelpTips::explainOnTap(need("help"), Serialize::text("Awake_StarPanel_1"));
    observe(HeroManager::instance());
    refresh();
}

const ParagraphLevelConfig& AwakStarPanel::next() const {
    static const ParagraphLevelConfig kNone;
    const int max = HeroAwak::getStarMaxLevel(m_starId);
    // At the highest level there is no next one, so the last row is used again. Without any row,
    // kNone stands in: probability 1 and no items, which leaves no steps to choose.
    const auto row = hero().getAwake().getStarInfo(m_starId, std::min(level() + 1, max));
    return row ? *row : kNone;
}

// --- the chance

int AwakStarPanel::stepsTo(double chance) const {
    // From a lowest chance of 0.5, a chance of 1 is 0.5 / 0.05 = 10 steps away.
    return static_cast<int>(Number::ceilOrFloor((chance - next().probability) / kStep, true));
}

void AwakStarPanel::choose(int steps) {
    // The minus button at 0 asks for -1 and stays at 0. The upper bound is the step at which the
    // chance reaches 1.
    m_steps = std::clamp(steps, 0, stepsTo(1));
    need<Slider>("slider").setValue(static_cast<float>(chance()));
    refreshChance();
}

RewardList AwakStarPanel::costs() const {
    RewardList costs = rewardsOf(next().need_item);
    // The table holds the price of certainty, and the player pays the share that he chooses: an
    // item with a count of 40 costs 20 at a chance of 0.5.
    for (RewardItem& cost : costs) cost.count = Number::ceilOrFloor(static_cast<double>(cost.count) * chance(), true);
    return costs;
}

float AwakStarPanel::drag(float wanted) {
    constexpr double kRounding = 1e-6;
    // Moves of less than a step change nothing: from 0.5, a drag to 0.52 is ignored and one to
    // 0.55 counts. The slider passes floats, so a full step may come out a little under kStep;
    // kRounding makes up for that.
    if (std::abs(wanted - chance()) > kStep - kRounding) {
        m_steps = std::clamp(stepsTo(wanted), 0, stepsTo(1));
        refreshChance();
    }
    // Unlike choose, this doesn't set the slider's value, as the player is moving it himself.
    return wanted;
}

void AwakStarPanel::refreshChance() {
    const double min = next().probability;
    need<Label>("chance").setRichText(
        Serialize::format("Awake_chance", Serialize::text("Awake_StarPanel_2"), Number::formatFloat(min * 100, 2),
                          Number::formatFloat((chance() - min) * 100, 2), Serialize::text("Awake_StarPanel_3")));
    showCosts(need("costs"), costs());
}

// --- the star

void AwakStarPanel::refresh() {
    const HeroAwak& rules = hero().getAwake();
    const int now = level(), max = HeroAwak::getStarMaxLevel(m_starId);
    const float share = max > 0 ? 100.f * static_cast<float>(now) / static_cast<float>(max) : 0;
    StarChart::showStar(need("sky.star"), {share, true, true});
    need<Label>("sky.name").setString(fmt::format("{}({}/{})", ParagraphConfig::find(m_starId)->name, now, max));
    need<ProgressBar>("sky.level").setPercent(share);

    const AttributeMap after = rules.getStarAccumulateAttr(m_starId, std::min(now + 1, max));
    AttributeMap before = rules.getStarAccumulateAttr(m_starId, now);
    // Attributes that only the next level brings get a row with 0, so that the two lists match
    // line by line.
    for (const auto& [attrId, amount] : after) before.try_emplace(attrId, 0);
    need<Label>("before.title").setString(Serialize::format("Hero_saintLevel", now));
    need<Label>("after.title").setString(Serialize::format("Hero_saintLevel", now + 1));
    showAttributes(need("before.attrs"), before);
    showAttributes(need("after.attrs"), after, "G2");
    for (const char* child : {"after", "arrow", "costs", "exchange", "raise"}) need(child).setVisible(!isFull());
    need("full").setVisible(isFull());

    need<Slider>("slider").setMin(static_cast<float>(next().probability));
    // Comes last because it needs the slider's new minimum. It also limits the old steps to what
    // the new row allows, and redraws the chance and the costs.
    choose(m_steps);
}

void AwakStarPanel::raise() {
    const std::string limit = getParagraphUnlockLimit(hero(), m_args.paragraphSelect);
    if (!limit.empty()) return void(g_scene->showTips(limit));
    if (!canPay(costs(), "Awake_lack")) return;
    // The request carries whole percents. Rounding matters: 0.57 * 100 comes out slightly below
    // 57, and a plain cast would send 56.
    HeroManager::instance().onGetUpdateStarLevelRequest(hero().getUid(), m_starId,
                                                        static_cast<int>(std::lround(chance() * 100)));
}

void AwakStarPanel::onGetUpdateStarLevel(bool succeeded) {
    if (succeeded) {
        // The extra chance was chosen for the level just gained, so the next attempt starts from
        // its lowest chance again.
        choose(0);
        const int rows = static_cast<int>(hero().getAwake().getStarAccumulateAttr(m_starId, level()).size());
        // Half the number of attributes, rounded up: 5 attributes give 3.
        return createAttrEffect(find("flash"), (rows + 1) / 2, 56);
    }
    // The attempt has failed. The costs flash, because the items are used up anyway.
    need("costs").runAction(repeat(sequence(fadeTo(0.1f, 70), fadeTo(0.15f, 255)), 2));
}
