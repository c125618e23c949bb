/*
 * Plays back a finished match in timed steps and then lists its rewards. Both dialogs keep only
 * the map id and look up the result in MatchResult, which must already have it. In the first
 * dialog, m_now moves towards m_after by one star per step, driven by named timers. The playback
 * ends in compare() and then rest(), and a touch on the mask jumps straight to rest(). From there
 * leave() opens the next dialog.
 */
#include <algorithm>

#include "Elements/Rows.h"
#include "Match/MatchBattleEndPanel.h"
#include "Match/MatchPanel.h"
#include "Match/MatchResult.h"
#include "Match/ShengZhiPanel.h"
#include "Serialize.h"
#include "Setting.h"
#include "Unlocks/GuideManager.h"
#include "platform/Label.h"
#include "platform/Widgets.h"
#include "shared/contests/MatchingConfig.h"

// Shows the result of a match step by step: the score, each won or lost star, and the tier before and after the match.
// No code opens this dialog, because matches end with MatchBattleEndPanel.
class MatchSettlePanel : public Dialog {
public:
    using Args = MatchBattleEndPanel::Args;
    explicit MatchSettlePanel(Args args) : m_mapId(args.mapId) { fileName = "MenuScene/NodeUI/MatchingEnd"; }

protected:
    void initNode() override;
    void onTouchMask(const Touch&) override { rest(); }

private:
    void showScore(int score, float time);
    void nextStar();
    void flyStar(bool isWon);
    void compare();
    void rest();
    void leave();

    const int64_t m_mapId;
    // m_now is the place that the playback has reached, and m_after is the final one. The steps
    // end when they are equal.
    MatchTier::Place m_now, m_after;
};

// The rewards of a match: for the time that the player's lord survived, and for a victory as lord, vassal or ally.
class MatchSettleRewardPanel : public Dialog {
public:
    using Args = MatchBattleEndPanel::Args;
    explicit MatchSettleRewardPanel(Args args) : m_mapId(args.mapId) {
        fileName = "MenuScene/NodeUI/MatchingEndReward";
    }

protected:
    void initNode() override;

private:
    void leave(bool toMatch);
    const int64_t m_mapId;
};
REGISTER_DIALOG(MatchSettlePanel, "Match.MatchSettlePanel");
REGISTER_DIALOG(MatchSettleRewardPanel, "Match.MatchSettleRewardPanel");

namespace {

constexpr int kSlots = 5;

// Shows the stars of a tier. The highest tier has no limit, so it shows one star and a number.
void showStars(const Node& view, const MatchTier::Place& place) {
    const auto [tier, stars] = place;
    const bool isHighest = tier == kMaxMatchRankLv;
    // With 2 stars in a tier of 4, slots 1 to 4 are visible, the first two are lit, and slot 5 is
    // hidden. In the highest tier, 12 stars appear as one lit slot and "x12".
    for (int slot = 1; slot <= kSlots; ++slot) {
        const std::string number = std::to_string(slot);
        view.need("stars.slot" + number).setVisible(isHighest ? slot == 1 : slot <= MatchTier::rowOf(tier).star);
        view.need("stars.slot" + number + ".star").setVisible(isHighest || slot <= stars);
    }
    view.need("starnumber").setVisible(isHighest);
    view.need<Label>("starnumber").setString("x" + std::to_string(stars));
    MatchTier::show(view, tier);
}

// A text key for Serialize and the signed difference, which also decides the colour of the text.
struct Change {
    const char* text;
    int by;
};
Change changeOf(const msg::msgmatchscore& before, const msg::msgmapresult& after) {
    const MatchTier::Place from = MatchTier::placeOf(before.rank_level(), before.star());
    const MatchTier::Place to = MatchTier::placeOf(after.rank_level(), after.star());
    // The coarsest difference is reported first. Going from tier 3 with 4 stars to tier 4 with
    // none is a tier change of 1, not a loss of 4 stars. A result of 0 is possible only in the
    // last case, when tier, stars and score are all unchanged.
    if (from.first != to.first) return {"Match_tierChange", to.first - from.first};
    if (from.second != to.second) return {"Match_starChange", to.second - from.second};
    return {"Match_scoreChange", after.score() - before.score()};
}

}  // namespace

void MatchSettlePanel::initNode() {
    const auto result = MatchResult::find(m_mapId);
    const msg::msgmatchscore before = MatchResult::ownScoreOf(*result);
    m_now = MatchTier::placeOf(before.rank_level(), before.star());
    m_after = MatchTier::placeOf(result->rank_level(), result->star());
    MatchResult::showGround(*m_csNode, *result);
    need<Label>("result").setString(MatchResult::outcomeOf(*result));
    showStars(need("marquis"), m_now);
    showStars(need("marqcompare.before"), m_now);
    showStars(need("marqcompare.after"), m_after);
    auto& change = need<Label>("marqcompare.textdes");
    const auto [text, by] = changeOf(before, *result);
    change.setString(by != 0 ? Serialize::format(text, by) : Serialize::text("Match_noChange"));
    change.setColorId(by > 0 ? "G2" : by < 0 ? "R0" : "New3");
    need<Label>("descrp").setRichText(MatchResult::describeSuccess(*result));
    // The format keeps the sign, so 15 reads "+15" and 0 reads "+0". Only a negative score is red.
    const std::string score = Serialize::fill("%+d", result->win_add_score());
    const bool isLost = MatchResult::stateOf(*result) == ResultState::kFailed;
    auto& won = need<Fact>("assess.item1");
    won.need<Label>("caption").setString(Serialize::text(isLost ? "Match_lostScore" : "Match_wonScore"));
    for (const char* item : {"assess.item1", "assess.item2"}) {
        need<Fact>(item).setValue(score);
        need<Fact>(item).setValueColor(result->win_add_score() < 0 ? "R0" : "G2");
    }
    need("continue").onTap([this] { leave(); });
    // compare() brings back the first of these parts, and rest() shows all of them.
    for (const char* later : {"marqcompare", "descrp", "continue"}) need(later).setVisible(false);

    constexpr float kAside = 400, kSlide = 0.75f, kRoll = 1.5f;
    Node& assess = need("assess");
    // The placed position is where the slide ends. rest() uses the same position to finish a slide
    // that was cut short.
    const Vec place = assess.getPlacedPosition();
    assess.setPosition(place - Vec{kAside, 0});
    assess.runAction(moveTo(kSlide, place).eased(Ease::BounceOut));
    // The old score stands still while the board slides in for 0.75 seconds. Then the bar runs to
    // the new score for 1.5 seconds, and the first star follows at 2.25 seconds.
    showScore(before.score(), 0);
    setTimer(kSlide, [this, after = result->score()] { showScore(after, kRoll); }, "score");
    setTimer(kSlide + kRoll, [this] { nextStar(); }, "step");
}

void MatchSettlePanel::showScore(int score, float time) {
    // The old and the new score are both measured against the final tier, so the bar keeps one
    // scale during the playback. With 120 per star, a score of 30 reads "30/120" and fills 25
    // percent. The minimum of 1 prevents a division by zero if the table has no score.
    const int whole = std::max(1, MatchTier::rowOf(m_after.first).score);
    need<Label>("assess.jifen").setString(std::to_string(score) + "/" + std::to_string(whole));
    need<Label>("assess.jifendes").setString(Serialize::format("Match_starRule", whole));
    need<ProgressBar>("assess.jifenbar").runTo(100 * static_cast<float>(score) / static_cast<float>(whole), time);
}

void MatchSettlePanel::nextStar() {
    // This is also the direct way to the comparison if the match changed no star.
    if (m_now == m_after) return compare();
    constexpr float kFlight = 0.5f, kPause = 0.9f;
    // Pairs compare the tier first and then the stars, so tier 4 without stars is above tier 3
    // with 4 stars.
    const bool isWon = m_after > m_now;
    // m_now changes right away, but the view changes only when the star lands. The callback needs
    // the old tier to play the badge animation just for a change of tier.
    const int old = m_now.first;
    m_now = MatchTier::nextOf(m_now, m_after);
    flyStar(isWon);
    setTimer(
        kFlight,
        [this, old] {
            Node& tier = need("marquis");
            showStars(tier, m_now);
            if (m_now.first != old) MatchTier::land(tier, m_now.first);
        },
        "star");
    // Each step schedules the next one after 1.4 seconds. The chain ends because nextOf() always
    // moves towards m_after and doesn't pass it.
    setTimer(kFlight + kPause, [this] { nextStar(); }, "step");
}

// Moves a star from the score to the tier, or back if it was lost.
void MatchSettlePanel::flyStar(bool isWon) {
    // kTime must match kFlight in nextStar(), so that the tier is redrawn at the moment when the
    // star arrives.
    constexpr float kTime = 0.5f, kBend = 100;
    const auto middleOf = [this](const char* node) {
        // The two nodes have different parents, so their centres are converted to the space of the
        // dialog, to which the star is added.
        return m_csNode->convertToNodeSpace(need(node).worldBox().getCenterXY());
    };
    Vec from = middleOf("assess.icon"), to = middleOf("marquis.stars");
    if (!isWon) std::swap(from, to);
    const Vec way = to - from;
    // A vector at a right angle to the path, 100 long, which bends the flight. For a way of (300,
    // 400) the distance is 500 and the result is (80, -60). The minimum of 1 avoids a division by
    // zero if both points coincide.
    const Vec aside = Vec{way.y, -way.x} * (kBend / std::max(1.f, Vec::getDistance(from, to)));
    auto& star = m_csNode->add(std::make_shared<ThemeBox>(Look::StarOn));
    // rest() finds stars that are still in flight by this name.
    star.setName("flying");
    star.setAnchorPoint({0.5f, 0.5f});
    star.setPosition(from);
    // The points of the curve are offsets from the start, so its end is the way itself and not the
    // target position.
    star.runAction(sequence(bezierBy(kTime, way * 0.3f + aside, way * 0.7f + aside, way), removeSelf()));
}

void MatchSettlePanel::compare() {
    constexpr float kAside = 400, kSlide = 0.5f;
    Node& sides = need("marqcompare");
    const Vec place = sides.getPlacedPosition();
    sides.setVisible(true);
    sides.setPosition(place + Vec{kAside, 0});
    sides.runAction(moveTo(kSlide, place).eased(Ease::BounceOut));
    // The timer name "step" is free again here, because nextStar() schedules nothing more once it
    // calls compare().
    setTimer(kSlide, [this] { rest(); }, "step");
}

// Skips the remaining steps and shows the final state.
void MatchSettlePanel::rest() {
    // Timers go first. A pending "step" would otherwise call nextStar(), find both places equal
    // and play the comparison again.
    for (const char* timer : {"score", "star", "step"}) removeTimer(timer);
    while (Node* star = find("flying")) star->removeFromParent();
    m_now = m_after;
    showStars(need("marquis"), m_now);
    showScore(MatchResult::find(m_mapId)->score(), 0.35f);
    for (const char* part : {"assess", "marqcompare", "descrp", "continue"}) {
        Node& node = need(part);
        node.setVisible(true);
        // The actions must stop before the position is set, or a running slide would go on moving
        // the node.
        node.stopAllActions();
        node.setPosition(node.getPlacedPosition());
    }
}

void MatchSettlePanel::leave() {
    close();
    // During the guide, ShengZhiPanel takes the place of the reward dialog.
    if (g_setting.isGuide && GuideManager::instance().isInGuide())
        g_scene->openDialog<ShengZhiPanel>();
    else
        g_scene->openDialog<MatchSettleRewardPanel>({.mapId = m_mapId});
}

// ---------------------------------------------------------------- the reward

void MatchSettleRewardPanel::initNode() {
    const auto result = MatchResult::find(m_mapId);
    MatchResult::showGround(*m_csNode, *result);
    MatchResult::showOutcome(*m_csNode, *result);
    // The order matters: the item at index 0 belongs to the label timereward1num, the next one to
    // timereward2num, and so on.
    constexpr int kItems[]{101, 104, 112, 107};
    for (size_t i = 0; i < std::size(kItems); ++i) {
        const int count = MatchResult::countOf(result->reward().time_reward(), kItems[i]);
        need<Label>("board.timereward" + std::to_string(i + 1) + "num").setString("+" + std::to_string(count));
    }
    // 0 matches no block, so all three turn gray without a victory. After a victory, only the
    // block with the number of the player's part keeps its colour.
    const int part = MatchResult::isWon(*result) ? static_cast<int>(MatchResult::partOf(*result)) : 0;
    for (int block = 1; block <= 3; ++block) need("board.winreward" + std::to_string(block)).setGray(block != part);
    need("return").onTap([this] { leave(false); });
    need("goto").onTap([this] { leave(true); });
}

void MatchSettleRewardPanel::leave(bool toMatch) {
    close();
    // In the home scene the match panel can open directly. From another scene it is queued before
    // the switch.
    if (g_scene->getType() == SceneType::kHomeScene) {
        if (toMatch) g_scene->openDialog<MatchPanel>();
        return;
    }
    if (toMatch) Scene::addDelayDialog<MatchPanel>();
    switchScene("Home.MenuScene");
}
