/*
 * Draws the legion's grade page and sends the player's taps on to the rating manager or to
 * dialogs. Data comes from the GameRatingData inside the player's FamilyModel. A change of the
 * legion leads to refresh, which settles which grade is on the screen and then redraws the grade
 * card and the three reward boxes. Browsing changes m_shown and takes the same path. A promotion
 * is a round trip: promote sends the request, the manager stores the reply, and onRatingUp then
 * plays the effects.
 */
#include <algorithm>
#include <sstream>

#include "Elements/Backgrounds.h"
#include "Elements/Marks.h"
#include "Grades/FamilyRatingManager.h"
#include "Grades/FamilyRatingRewardPanel.h"
#include "Match/MatchTier.h"
#include "NodeView.h"
#include "Rewards/FamilyRatingWeeklyRewardPanel.h"
#include "Scene.h"
#include "Serialize.h"
#include "UI/HelpTips.h"
#include "Util/NodeUtil.h"
#include "Util/TimeText.h"
#include "platform/Audio.h"
#include "platform/Label.h"
#include "platform/Widgets.h"
#include "shared/legion/RatingTables.h"

// The page 军衔 of the legion: its grades with the military ranks that each adds, its prestige, and the rewards.
class FamilyGradeNode : public NodeView, public FamilyObserver, public FamilyRatingObserver {
public:
    FamilyGradeNode() { fileName = "MenuScene/NodeUI/FamilyGrade"; }

protected:
    void initNode() override;
    void refreshNode() override;

private:
    // The rating is stored in FamilyModel, so the page redraws on a change of the legion and needs
    // FamilyRatingObserver for the promotion effects alone.
    void onMyFamilyChange() override { refresh(); }
    void onRatingUp() override;
    void refresh();
    void browse(int grade);
    void showGrade(const GameRatingData& rating);
    void showRewards(const GameRatingData& rating);

    int m_own = -1;   // the legion's grade
    int m_shown = 1;  // the grade on the screen; the player can browse
};
REGISTER_VIEW(FamilyGradeNode, "FamilyRating.FamilyGradeNode");

namespace {

using Kind = FamilyRatingRewardType;

// The title power is checked first, so a member without it gets that tip even when the prestige
// would suffice. Without rating data the last branch answers, as if the legion couldn't rise yet.
void promote() {
    const GameRatingData* rating = FamilyRatingManager::instance().getRatingData();
    if (!FamilyManager::instance().checkMySelfTitlePower(FamilyPower::kPromotion))
        g_scene->showTipByKey("family_GradeNode_10_c");
    else if (rating && rating->checkCanUp())
        FamilyRatingManager::instance().onRatingUpRequest();
    else
        g_scene->showTipByKey("family_GradeNode_lack");
}

void openWeekReward() {
    const GameRatingData* rating = FamilyRatingManager::instance().getRatingData();
    if (!rating) return;
    const GameRatingData::WeekReward week = rating->getWeekRewardInfo();
    g_scene->openDialog<FamilyRatingWeeklyRewardPanel>(
        {.rewards = week.rewards,
         .receive = week.isTaken,
         .isGray = !week.isReady,
         .emptyRewardStr = Serialize::text("family_GradeNode_4"),
         .wenhaoStr = Serialize::text("family_GradeNode_3"),
         .btnCallBack = [isReady = week.isReady] {
             // The flag is copied into the callback because week is a local that ends with this
             // function. The button thus keeps the state from the moment when the dialog was
             // opened.
             if (isReady) FamilyRatingManager::instance().onGetRatingRewardRequest(Kind::kWeekly);
         }});
}

// Shows the new ranks of a grade and the ranks with more places. In a line such as "牙门将人数2+<New9>1", the numbers
// are moved to a column on the right.
void showGains(const Node& page, const LegionRankScoreConfig& row) {
    std::string names, counts;
    std::istringstream ranks(row.lock_text), places(row.text);
    // Each new rank adds an empty line to the counts. Without it, the numbers of the places below
    // would stand beside the wrong names.
    for (std::string line; std::getline(ranks, line); counts += "\n") names += "<A2>" + line + "\n";
    for (std::string line; std::getline(places, line);) {
        // The search starts at the first '>' so that digits inside a leading colour tag aren't
        // taken for the number. If no digit follows, find_first_of returns npos; min turns this
        // into the line's length, because substr would throw for a start beyond the end. Such a
        // line goes whole into the names.
        const size_t number = std::min(line.find_first_of("0123456789", line.find('>')), line.size());
        const std::string count = line.substr(number);
        names += line.substr(0, number) + "\n";
        // The text up to the first '+' or tag is the present number, and the text after the last
        // '>' or '+' is the gain. A count of 2+1 becomes 2 in the first colour and +1 in the
        // second.
        counts += "<New5>" + count.substr(0, count.find_first_of("<+")) + "   <New9>+" +
                  count.substr(count.find_last_of(">+") + 1) + "\n";
    }
    page.need<Label>("gains").setRichText(names);
    page.need<Label>("counts").setRichText(counts);
}

}  // namespace

void FamilyGradeNode::initNode() {
    HelpTips::explainOnTap(need("grade.help"), Serialize::text("family_GradeNode_11"));
    // The arrows read m_shown at the tap, not now, and browse ignores a step past either end of
    // the table.
    need("grade.left").onTap([this] { browse(m_shown - 1); });
    need("grade.right").onTap([this] { browse(m_shown + 1); });
    need("grade.promote").onTap(promote);
    need("ranks").onTap([] { g_scene->openDialog("FamilyRating.FamilyRatingMilitaryPanel"); });
    need("reward1").onTap([] { g_scene->openDialog<FamilyRatingRewardPanel>({.types = Kind::kSeason}); });
    need("reward2").onTap(openWeekReward);
    need("reward3").onTap([] { g_scene->openDialog<FamilyRatingRewardPanel>({.types = Kind::kPersonal}); });
}

void FamilyGradeNode::refreshNode() {
    observe(FamilyManager::instance());
    observe(FamilyRatingManager::instance());
    refresh();
}

// Keeps the grade to which the player has browsed, unless the legion's grade has changed.
void FamilyGradeNode::refresh() {
    const GameRatingData* rating = FamilyRatingManager::instance().getRatingData();
    if (!rating) return;
    // exchange stores the new grade and returns the old one. If the player looks at grade 5 of a
    // legion of grade 3, the values are equal and 5 stays. After a promotion to 4, 3 differs from
    // 4 and the page jumps to 4. The initial -1 makes the first refresh jump as well. The id is
    // taken from getConfig, which always returns a row of the table, because showGrade
    // dereferences the row of m_shown.
    if (std::exchange(m_own, rating->getId()) != rating->getId()) m_shown = rating->getRankScoreModel().getConfig().id;
    showGrade(*rating);
    showRewards(*rating);
}

void FamilyGradeNode::browse(int grade) {
    // Keeps m_shown on an existing row; showGrade relies on this.
    if (!LegionRankScoreConfig::find(grade)) return;
    m_shown = grade;
    refresh();
}

void FamilyGradeNode::showGrade(const GameRatingData& rating) {
    const LegionRankScoreConfig& row = *LegionRankScoreConfig::find(m_shown);
    const Node& card = need("grade");
    const bool canUp = rating.checkCanUp(), isHighest = rating.getRankScoreModel().isHighest();
    card.need("left").setVisible(m_shown > 1);
    card.need("right").setVisible(LegionRankScoreConfig::find(m_shown + 1) != nullptr);
    card.need("glow").setVisible(canUp);
    card.need<Crest>("ground").setQuality(row.tier(), canUp);
    card.need<Badge>("icon").show(row.tier(), row.character(), row.icon);
    card.need("lock").setVisible(m_own == 0);
    card.need<Label>("name").setString(row.name);

    constexpr int64_t kNoMore = 999999999;  // the limit of the highest grade, once the legion has reached this grade
    const int64_t prestige = rating.getScore(), max = isHighest && m_shown == m_own ? kNoMore : row.max;
    // Compares prestige, not grades: a grade counts as reached here before anyone has promoted the
    // legion to it. For a row with min 100 and max 200, a prestige of 150 shows 150/200 with the
    // bar at 75, while 80 shows just the required 100 and no bar.
    const bool isReached = prestige >= row.min;
    card.need<Label>("caption").setString(Serialize::text(isReached ? "family_GradeNode_1" : "family_GradeNode_2"));
    card.need<Label>("score").setString(isReached ? std::to_string(prestige) + "/" + std::to_string(max)
                                                  : std::to_string(row.min));
    card.need("bar").setVisible(isReached);
    // The cast avoids an integer division, which would give 0 below the limit. min holds the bar
    // at 100 when the prestige has passed the limit of a lower grade.
    card.need<ProgressBar>("bar").setPercent(100 * std::min(static_cast<float>(prestige) / max, 1.f));

    auto& button = card.need<Button>("promote");
    button.setVisible(!isHighest);
    button.setString(Serialize::text(m_own == 0 ? "family_GradeNode_5" : "family_GradeNode_6"));
    // The kind of the button tells whether the member has the power, its enabled look whether the
    // legion can rise. Both are hints, since promote checks the two conditions again on a tap.
    button.setKind(FamilyManager::instance().checkMySelfTitlePower(FamilyPower::kPromotion) ? Button::Kind::Primary
                                                                                            : Button::Kind::Secondary);
    button.setEnabledLook(canUp);
    showGains(*this, row);
}

void FamilyGradeNode::showRewards(const GameRatingData& rating) {
    // Without an end time the season is unknown, and both labels are cleared so that no old text
    // remains.
    const bool isKnown = rating.getEndTime() > 0;
    need<Label>("season").setString(isKnown ? Serialize::format("family_GradeNode_8", rating.getSeasonNum()) : "");
    need<Label>("end").setString(isKnown ? formatDate(Serialize::text("family_GradeNode_9"), rating.getEndTime()) : "");
    for (const Kind kind : {Kind::kSeason, Kind::kWeekly, Kind::kPersonal}) {
        const auto [isReady, isUsedUp] = rating.getRewardState(kind);
        // The number of the kind is part of the node's name. The enum values must therefore fit
        // the tap handlers in initNode: season at reward1, weekly at reward2, personal at reward3.
        const Node& reward = need("reward" + std::to_string(static_cast<int>(kind)));
        // Ready is tested first, so a box with something left to take never looks taken.
        reward.need<Chest>("box").setState(isReady    ? Chest::State::Ready
                                           : isUsedUp ? Chest::State::Taken
                                                      : Chest::State::Closed);
        reward.need<Label>("text").setColorId(isReady ? "A2" : "A0");
    }
}

// Plays the animation and the sound of a promotion.
void FamilyGradeNode::onRatingUp() {
    // A hidden page must not play the sound. The manager sends this notice after it has stored the
    // new grade.
    if (!isShown()) return;
    const LegionRankScoreConfig& row = *LegionRankScoreConfig::find(m_shown);
    auto& emblem = need<Badge>("grade.icon");
    Audio::playEffect("PingJiJinShen.mp3");
    emblem.show(row.tier(), row.character(), row.icon);
    landBadge(emblem);
    playEffect(*emblem.getParent(), "JianZhuShengJi", emblem.getPosition());
}
