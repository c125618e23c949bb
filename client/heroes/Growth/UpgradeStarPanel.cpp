/*
 * Announces upgrades by setting a hero's current values against the copy from getBackupAttr(),
 * which therefore has to date from before the upgrade. Both panels read the values once, in
 * initNode(), and don't follow later changes. UpgradeStarPanel serves stars and phases alike and
 * tells them apart by the star level; for a star, a timer set in initNode() leads to landStar(),
 * which reveals it. That panel ignores touches until its opening animation has ended, while
 * UpgradeQualityPanel has no such wait.
 */
#include "Growth/UpgradeStarPanel.h"

#include <fmt/format.h>
#include <nlohmann/json.hpp>

#include "Figures/Moment.h"
#include "Hero/HeroDisplay.h"
#include "Hero/HeroManager.h"
#include "Serialize.h"
#include "Util/NodeUtil.h"
#include "platform/Art.h"
#include "platform/Label.h"
#include "platform/Layout.h"
#include "platform/Sprite.h"
#include "shared/battle/AttrType.h"
#include "shared/heroes/HeroTables.h"

REGISTER_DIALOG(UpgradeStarPanel, "Hero.UpgradeStarPanel");
REGISTER_DIALOG(UpgradeQualityPanel, "Hero.UpgradeQualityPanel");

namespace {

// The cast drops the fraction, so 187.9 is shown as 187.
void showValue(const Node& group, const char* child, double value) {
    group.need<Label>(child).setString(std::to_string(static_cast<int>(value)));
}

// Quality and stars are parameters so that the same hero can fill both sides, once with his old
// state and once with the new one. His name and level are the current ones on either side.
void showSide(const Node& side, const Hero& hero, int quality, int stars) {
    showHeroPicture(side.need<Sprite>("icon"), hero.getConfig(), quality);
    side.need<Label>("name").setString(hero.getName());
    side.need<Label>("name").setColorId("Q" + std::to_string(quality));
    side.need<Label>("level").setString(Serialize::format("Hero_saintLevel", hero.getLevel()));
    showStars(side, stars);
}

}  // namespace

// --- a star or a phase

UpgradeStarPanel::UpgradeStarPanel(Args args) : m_args(args) {
    fileName = "GameScene/NodeUI/StarUpTips";
    isAnnouncement = true;
}

void UpgradeStarPanel::initNode() {
    const Hero* hero = HeroManager::instance().getHero(m_args.heroId);
    if (!hero) return addOpenCallBack([this] { close(); });
    const Hero::Backup& old = hero->getBackupAttr();
    const int star = hero->getStarLv();
    // An unchanged star level means that a phase is announced: 2 in the backup and 3 now is a
    // star, 2 and 2 is a phase.
    const bool isStar = star != old.starLv;
    const Node& stage = need("stage");
    stage.need<Moment>("moment").showHero(hero->getId(), hero->getQuality(), 0.97f);

    for (int i = 1; i <= HeroUtil::kMaxStarLv; ++i) {
        // The new star stays hidden at first: going from 2 to 3, stars 1 and 2 are visible here
        // and landStar() shows the third. For a phase the two levels are equal, so no reached star
        // is missing. The phase bars show the current phase at once.
        stage.need("stars.star" + std::to_string(i)).setVisible(i <= old.starLv);
        stage.need("after.piecebar" + std::to_string(i)).setVisible(i <= hero->getPhase());
    }
    stage.need("bt.shengxingtitle").setVisible(isStar);
    stage.need("bt.shengjietitle").setVisible(!isStar);

    const Node &before = stage.need("before"), &after = stage.need("after");
    showValue(before, "chief", old.chief);
    showValue(before, "power", old.power);
    showValue(before, "Intelligence", old.intelligence);
    showValue(before, "dfs", old.dfs);
    showValue(after, "chief", hero->getAttr(AttrType::kChiefValue));
    showValue(after, "power", hero->getAttr(AttrType::kPower));
    showValue(after, "Intelligence", hero->getAttr(AttrType::kIntelligence));
    showValue(after, "dfs", hero->getAttr(AttrType::kDfs));
    const std::pair<const char*, double> rates[] = {{"chiefgrowth", hero->getChiefGrowValue()},
                                                    {"powergrowth", hero->getPowerGrowValue()},
                                                    {"Intelligencegrowth", hero->getIntelligenceGrowValue()},
                                                    {"dfsgrowth", hero->getDfsGrowValue()}};
    for (const auto& [child, rate] : rates) after.need<Label>(child).setString(fmt::format("(+{:.2f})", rate));

    const std::vector<int>& gifts = hero->getStarAttr();
    // The list of bonuses begins with the first star, so star 3 uses index 2. The bounds keep out
    // star 0 and a list shorter than the star level. Without a bonus, as for a phase, the text is
    // hidden.
    const auto gift = isStar && star > 0 && star <= static_cast<int>(gifts.size())
                          ? StarUpConfig::find(gifts[static_cast<size_t>(star - 1)])
                          : nullptr;
    auto& text = stage.need<Label>("panel.textdes");
    text.setVisible(gift != nullptr);
    if (gift) text.setRichText(Serialize::format("StarUp_gift", gift->desc, hero->getConfig().first_star_growth));

    constexpr float kFlight = 3;
    // The star nodes are numbered from 1, so star 0 has nothing to land on. The 3 seconds outlast
    // the fade-in of the values below, which for a star ends after about 2.5 seconds.
    if (isStar && star > 0) setTimer(kFlight, [this, star] { landStar(star); }, "star");
    // The new values appear one after another.
    float wait = 0.3f;
    for (const char* value : {"chief", "power", "Intelligence", "dfs"}) {
        Node& row = *after.need(value).getParent();
        // The wait grows before it is used, so the rows begin to appear after 0.8, 1.3, 1.8 and
        // 2.3 seconds for a star, and after 0.42, 0.54, 0.66 and 0.78 seconds for a phase.
        wait += isStar ? 0.5f : 0.12f;
        row.setOpacity(0);
        row.runAction(sequence(delay(wait), fadeIn(0.2f)));
    }
}

// Plays the landing effect at the place of the hidden star, then reveals the star with a flash and
// rays shortly after. The effect and the flash remove themselves when they are done; the rays
// stay, at a partial opacity.
void UpgradeStarPanel::landStar(int star) {
    constexpr float kUntilItShows = 0.3f;
    const Node& stage = need("stage");
    Node& place = stage.need("stars.star" + std::to_string(star));
    const Vec at = place.getPosition();
    const auto effect = createEffect("ShengXing");
    effect->setPosition(at);
    effect->runAction(sequence(delay(effect->getDuration("animation")), removeSelf()));
    place.getParent()->addChild(effect);
    // The two references are bound to the nodes, not to locals of landStar(), so they outlast this
    // call, but the nodes must still exist when the timer fires. The position is a local and has
    // to be copied.
    setTimer(
        kUntilItShows,
        [&place, &stage, at] {
            Node& flash = place.getParent()->add(std::make_shared<Art>("star-landing"));
            flash.setPosition(at);
            flash.runAction(sequence(fadeOut(0.7f), removeSelf()));
            Node& rays = stage.need("rays");
            // The rays may have another parent than the star, so the position goes through world
            // space to reach the same point in their coordinates.
            rays.setPosition(rays.getParent()->convertToNodeSpace(place.getParent()->convertToWorldSpace(at)));
            rays.setVisible(true);
            rays.setOpacity(0);
            rays.runAction(fadeTo(0.4f, 130));
            // The scale from the layout is read before it is changed, as it is also the end of the
            // animation: a star at 0.5 starts at 0.67 and shrinks back to 0.5.
            const float scale = place.getScale();
            place.setVisible(true);
            place.setScale(scale * 1.34f);
            place.runAction(scaleTo(0.3f, scale).eased(Ease::CubicOut));
        },
        "landed");
}

// The dialog counts as open before the animation ends, but a touch closes it only afterwards.
void UpgradeStarPanel::runOpenAnimation() {
    onOpen();
    Layout::play(*m_csNode, "open", [this] { m_isReady = true; });
}

void UpgradeStarPanel::onTouchMask(const Touch&) {
    if (m_isReady) close();
}

// --- a quality

UpgradeQualityPanel::UpgradeQualityPanel(Args args) : m_args(args) {
    fileName = "GameScene/NodeUI/QualityUp";
    isAnnouncement = true;
}

void UpgradeQualityPanel::initNode() {
    const Hero* hero = HeroManager::instance().getHero(m_args.heroId);
    if (!hero) return addOpenCallBack([this] { close(); });
    const Hero::Backup& old = hero->getBackupAttr();
    need<Moment>("moment").showHero(hero->getId(), hero->getQuality(), 0.97f);
    const Node &before = need("before"), &after = need("after");
    showSide(before, *hero, old.quality, old.starLv);
    showSide(after, *hero, hero->getQuality(), hero->getStarLv());
    struct Row {
        const char *value, *growth;
        double oldValue, newValue, oldRate, newRate;
    };
    // The label names are the same on both sides, so one row supplies the old pair of numbers for
    // `before` and the new pair for `after`.
    const Row rows[] = {
        {"chief", "chiefgrowth", old.chief, hero->getAttr(AttrType::kChiefValue), old.growChief,
         hero->getChiefGrowValue()},
        {"power", "powergrowth", old.power, hero->getAttr(AttrType::kPower), old.growPower, hero->getPowerGrowValue()},
        {"Intelligence", "Intelligencegrowth", old.intelligence, hero->getAttr(AttrType::kIntelligence),
         old.growIntelligence, hero->getIntelligenceGrowValue()}};
    for (const Row& row : rows) {
        showValue(before, row.value, row.oldValue);
        showValue(after, row.value, row.newValue);
        // Growth is rounded to one decimal here, so 1.26 appears as (+1.3); the star panel shows
        // two.
        before.need<Label>(row.growth).setString(fmt::format("(+{:.1f})", row.oldRate));
        after.need<Label>(row.growth).setString(fmt::format("(+{:.1f})", row.newRate));
    }
}
