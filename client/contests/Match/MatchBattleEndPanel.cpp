/*
 * Plays the change of score after a match, then shows the boxes won, and leads on to a second
 * dialog with the rewards in a table. The animation is a small state machine: update() moves
 * m_score towards the end of the current star, passStar() steps to the next place, and finish()
 * ends it once the final place and score are reached. Both dialogs look up the result by the map
 * id. The second one decides where the player goes next.
 */
#include "Match/MatchBattleEndPanel.h"

#include <algorithm>
#include <cmath>

#include "Elements/Marks.h"
#include "Figures/Moment.h"
#include "Match/MatchResult.h"
#include "Match/MatchTier.h"
#include "Match/ShengZhiPanel.h"
#include "Serialize.h"
#include "Setting.h"
#include "UI/ViewUtil.h"
#include "Unlocks/GuideManager.h"
#include "Util/Number.h"
#include "platform/Audio.h"
#include "platform/Label.h"
#include "platform/Widgets.h"
#include "shared/contests/MatchTables.h"
#include "shared/contests/MatchingConfig.h"
#include "shared/war/WorldTables.h"

REGISTER_DIALOG(MatchBattleEndPanel, "Match.MatchBattleEndPanel");
REGISTER_DIALOG(MatchBattleDetailPanel, "Match.MatchBattleDetailPanel");

// ---------------------------------------------------------------- score and tier

void MatchBattleEndPanel::initNode() {
    const auto result = MatchResult::find(m_mapId);
    // The player's entry in the list of scores holds his standing before the match, and the result
    // itself holds the one after it.
    const msg::msgmatchscore before = MatchResult::ownScoreOf(*result);
    m_now = MatchTier::placeOf(before.rank_level(), before.star());
    m_after = MatchTier::placeOf(result->rank_level(), result->star());
    m_score = static_cast<float>(before.score());
    m_scoreAfter = static_cast<float>(result->score());
    // Compares the place first and the score only if the places are equal. Star 2 with 10 points
    // is therefore a rise from star 1 with 90 points.
    m_isUp = std::pair(m_after, m_scoreAfter) > std::pair(m_now, m_score);

    MatchResult::showGround(*m_csNode, *result);
    need<Label>("info.result").setString("(" + MatchResult::outcomeOf(*result) + ")");
    const auto showScore = [this](const char* label, int score) {
        need<Label>(label).setString(Serialize::format("Match_officeScore", score));
    };
    showScore("info.jifen1", result->win_add_score());
    showScore("info.jifen2", result->kill_add_score());
    need("info").setVisible(false);
    need("jixu").setVisible(false);
    MatchTier::show(*m_csNode, m_now.first);
    refreshScore();
    scheduleUpdate();
    observe(MatchManager::instance());
}

// Runs within one star per step. With 100 points to a star, a rise from 80 points to 30 on the
// next star runs from 80 to 100, passes the star, and then runs from 0 to 30. A fall runs down to
// 0 and goes on from the full score of the place below. Ten points take one second.
void MatchBattleEndPanel::update(float dt) {
    Dialog::update(dt);
    if (m_isFinished) return;
    constexpr float kSpeed = 10;  // points per second
    const bool isLast = m_now == m_after;
    const int whole = MatchTier::rowOf(m_now.first).score;
    const float goal = isLast ? m_scoreAfter : m_isUp ? static_cast<float>(whole) : 0;
    m_score = static_cast<float>(Number::lerpingconst(m_score, goal, kSpeed * dt));
    refreshScore();
    // The exact comparison needs lerpingconst() to return the goal itself when the rest is smaller
    // than the step.
    if (m_score != goal) return;
    if (isLast)
        finish();
    else
        passStar();
}

void MatchBattleEndPanel::passStar() {
    const int old = m_now.first;
    // Has to change before the score is set, because a fall begins at the full score of the new
    // tier, not of the old one.
    m_now = MatchTier::nextOf(m_now, m_after);
    m_score = m_isUp ? 0 : static_cast<float>(MatchTier::rowOf(m_now.first).score);
    // A new star within the same tier passes without any effect. A lower tier still shows its
    // landing, but the sound and the leaves are kept for a rise.
    if (m_now.first == old) return;
    MatchTier::land(*m_csNode, m_now.first);
    if (!m_isUp) return;
    Audio::playEffect("PingJiJinShen.mp3");
    scatterLeaf(*need("silk").getParent());
}

void MatchBattleEndPanel::refreshScore() {
    // At least 1, so that a tier with a score of 0 does not cause a division by zero.
    const int whole = std::max(1, MatchTier::rowOf(m_now.first).score);
    need<ProgressBar>("jifenbar").setPercent(m_score / static_cast<float>(whole) * 100);
    need<Label>("jifen").setString(std::to_string(static_cast<int>(m_score)) + "/" + std::to_string(whole));
}

void MatchBattleEndPanel::finish() {
    // Stops the animation in update() and lets showNextPanel() through.
    m_isFinished = true;
    Node& info = need("info");
    info.setVisible(true);
    info.setOpacity(0);
    info.runAction(fadeIn(0.25f));
    Audio::playEffect("open_box.mp3");
    need("jixu").setVisible(true);
    ViewUtil::pulse(need("jixu"));
    need("jixu").onTap([this] { showNextPanel(); });
    getBoxInfo();
    MatchManager::instance().setEnableShowReward(true);
}

// The list of boxes can arrive before or after the end of the animation.
void MatchBattleEndPanel::getBoxInfo() {
    need("info.boxes").setVisible(MatchManager::instance().knowsNewBoxes());
    const std::map<int, int> won = MatchManager::instance().getNewBoxQualityList();
    auto quality = won.rbegin();  // best quality first
    int count = 0;
    // The layout decides how many slots there are: the loop ends at the first number without a
    // node. Slots beyond the qualities won are hidden.
    for (int slot = 1; Node* box = find("info.boxes.box" + std::to_string(slot)); ++slot) {
        box->setVisible(quality != won.rend());
        if (quality == won.rend()) continue;
        box->need<Chest>("boxquality").show(quality->first, Chest::State::Ready);
        box->need<Label>("boxnum").setString("+" + std::to_string(quality->second));
        // Adds the number of boxes of this quality and moves on to the next lower one. It has to
        // come last, since the lines above still read the current entry.
        count += (quality++)->second;
    }
    const auto result = MatchResult::find(m_mapId);
    const bool isWon = MatchResult::isWon(*result);
    // The id of the map is the server time, in milliseconds, at which the match ended.
    const bool isEarned = isWon || WorldRules::earnsBox(result->map_id() / 1000 - result->start_time());
    auto& tips = need<Label>("info.boxes.boxtips");
    // The tip appears when fewer boxes came than the result can bring, two for a victory and one
    // otherwise. A victory with one box shows it, and a victory with two does not.
    tips.setVisible(count < (isWon ? 2 : 1));
    // Names the missing slot as the reason if a box was earned but none was free, and otherwise
    // the time.
    tips.setString(
        Serialize::text(isEarned && !MatchManager::instance().hasBoxSlot() ? "Match_boxTips" : "Match_boxTime"));
}

void MatchBattleEndPanel::showNextPanel() {
    // A tap on the mask arrives here as well, even while the score is still running, and must not
    // cut the animation short.
    if (!m_isFinished) return;
    close();
    g_scene->openDialog<MatchBattleDetailPanel>({.mapId = m_mapId});
}

// ---------------------------------------------------------------- rewards

void MatchBattleDetailPanel::initNode() {
    const auto result = MatchResult::find(m_mapId);
    MatchResult::showGround(*m_csNode, *result);
    MatchResult::showOutcome(*m_csNode, *result);
    const int area = MatchTier::rowOf(result->match_type()).matching_area;
    const auto row = MatchingAreaConfig::find(area);
    const Node& board = need("board");
    board.need<TextBadge>("area").setString(row ? row->rank_name : "");
    board.need<Label>("descrp").setRichText(MatchResult::describeSuccess(*result));

    // The order of these item ids is the order of the columns: "areareward1" shows the count of
    // 104, "areareward2" that of 101.
    constexpr int kItems[]{104, 101, 107, 112};
    int64_t totals[std::size(kItems)]{};
    // Fills one row and adds its counts to the totals. The row of sums therefore has to be written
    // after all calls.
    const auto showRow = [&](const std::string& cells, const auto& rewards) {
        for (size_t column = 0; column < std::size(kItems); ++column) {
            const int count = MatchResult::countOf(rewards, kItems[column]);
            totals[column] += count;
            auto& cell = board.need<Label>(cells + std::to_string(column + 1) + ".num");
            cell.setString(std::to_string(count));
            cell.setColorId(count == 0 ? "Gray" : "A0");
        }
    };
    showRow("areareward", result->reward().base_reward());
    showRow("beatreward", result->reward().kill_reward());
    showRow("timereward", result->reward().time_reward());
    showRow("unifiedreward", result->reward().win_reward());
    showRow("masterreward", result->reward().master_reward());
    for (size_t column = 0; column < std::size(kItems); ++column)
        board.need<Label>("allreward" + std::to_string(column + 1) + ".num").setString(std::to_string(totals[column]));
    ViewUtil::pulse(need("jixu"));
    need("jixu").onTap([this] { showNextPanel(); });
}

// A running guide continues with its own dialog. In the home scene, the open dialogs are closed
// before the rewards appear. From any other scene, the player is taken home first.
void MatchBattleDetailPanel::showNextPanel() {
    if (g_setting.isGuide && GuideManager::instance().isInGuide()) {
        openDialog<ShengZhiPanel>();
    } else if (g_scene->getType() == SceneType::kHomeScene) {
        g_scene->closeAllDialog();
        MatchManager::instance().showBattleEndReward();
    } else {
        switchScene("Home.MenuScene");
    }
}
