/*
 * Provides two cards that show the player's standing in the matches and refresh themselves when
 * new data arrives. Both read tier, score and season from MatchManager. The season card also needs
 * the number of victories, which comes separately in a message from GamePlayer, so its display is
 * completed in two steps.
 */
#include <algorithm>

#include "Elements/Backgrounds.h"
#include "Item/ItemNode.h"
#include "Match/MatchManager.h"
#include "Match/MatchTier.h"
#include "NodeView.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "Util/TimeText.h"
#include "platform/Label.h"
#include "platform/Layout.h"
#include "platform/Widgets.h"
#include "proto/Player.pb.h"
#include "shared/contests/MatchTables.h"
#include "shared/contests/MatchingConfig.h"

// Two elements for the layouts of the match: <MatchTierCard/> and <MatchSeasonCard/>.

// The player's tier and his score. On the highest tier, it also shows his stars.
class MatchTierCard : public NodeView, public MatchObserver {
public:
    MatchTierCard() { fileName = "MenuScene/NodeUI/MatchTierCard"; }
    void onEnter() override;

    void onGetMatchInfo() override { refreshNode(); }
    void onMatchRankLvChanged(int /*old*/, int /*now*/) override { refreshNode(); }

protected:
    void refreshNode() override;
};

// The current season: its end, its goal, and the reward for the player's highest tier in this season.
class MatchSeasonCard : public NodeView, public MatchObserver, public PlayerObserver {
public:
    MatchSeasonCard() { fileName = "MenuScene/NodeUI/MatchSeasonCard"; }
    void onEnter() override;

    void onGetMatchInfo() override { refreshNode(); }
    void onGetSeasonInfo(const msg::msgseasoninfo& info) override;

protected:
    void refreshNode() override;
};

// The entries are constructed at program start and link the element names to the functions that
// create the cards, so the names have to match those in the layouts.
static const Layout::NewElement matchCardElements[] = {
    {"MatchTierCard", [](LayoutElement&) { return create<MatchTierCard>(); }},
    {"MatchSeasonCard", [](LayoutElement&) { return create<MatchSeasonCard>(); }}};

void MatchTierCard::onEnter() {
    NodeView::onEnter();
    observe(MatchManager::instance());
}

void MatchTierCard::refreshNode() {
    const MatchManager& match = MatchManager::instance();
    const MatchingConfig& tier = MatchTier::rowOf(match.getRankLv());
    const bool isHighest = tier.id == kMaxMatchRankLv;
    MatchTier::show(*this, tier.id);
    need<Crest>("ground").setQuality(tier.matching_area);
    // Below the highest tier, the score is shown against the one needed, such as "35/100". On the
    // highest tier, it stands alone, and the stars appear beside it.
    need<Label>("jifen").setString(std::to_string(match.getScore()) +
                                   (isHighest ? "" : "/" + std::to_string(tier.score)));
    need<Label>("rule").setString(Serialize::format("Match_starRule", tier.score));
    need<ProgressBar>("jifenbar")
        .runTo(100 * static_cast<float>(match.getScore()) / static_cast<float>(std::max(1, tier.score)));
    need("stars").setVisible(isHighest);
    need<Label>("stars.starnumber").setString("x" + std::to_string(match.getStar()));
}

void MatchSeasonCard::onEnter() {
    NodeView::onEnter();
    observe(MatchManager::instance());
    observe(GamePlayer::instance());
    // Follows observe(), so that the card is already listening when the answer reaches
    // onGetSeasonInfo().
    GamePlayer::instance().onGetSeasonInfoRequest();
    // If the season has ended, requests the data of the next one.
    if (serverTime() > MatchManager::instance().getSeasonEndTime()) MatchManager::instance().onGetMatchInfoRequest();
}

// Goal and reward are independent of each other. A season without a row in the table hides the
// goal, and a highest tier without a reward hides that part. The state of the goal, finished or
// not, is left to onGetSeasonInfo().
void MatchSeasonCard::refreshNode() {
    const MatchManager& match = MatchManager::instance();
    const int season = match.getSeasonId(), highest = match.getCurSeasonMaxRankLv();
    need<Label>("season").setString(Serialize::format("Match_season", season));
    need<Label>("end").setString(formatDate(Serialize::text("Match_seasonEnd"), match.getSeasonEndTime()));
    const auto goal = SeasonConfig::find(season);
    need("goal").setVisible(goal);
    if (goal) {
        need<ItemNode>("goal.item").initItem(goal->reward.first, goal->reward.second);
        need<Label>("goal.text").setString(Serialize::format("Match_seasonGoal", MatchTier::nameOf(goal->rank_limit)));
    }
    const auto reward = SeasonRewardConfig::firstOf(season, highest);
    need("reward").setVisible(reward.has_value());
    // The nodes below are hidden in this case, and there is no reward to read.
    if (!reward) return;
    need<ItemNode>("reward.item").initItem(reward->first, reward->second);
    need<Label>("reward.text").setString(Serialize::format("Match_tierReward", MatchTier::nameOf(highest)));
}

// The goal can be reached in two ways: by enough victories, or by a highest tier in this season
// that is at least the required one. If the season has no row, the victories alone decide.
void MatchSeasonCard::onGetSeasonInfo(const msg::msgseasoninfo& info) {
    const MatchManager& match = MatchManager::instance();
    const auto goal = SeasonConfig::find(match.getSeasonId());
    const bool isReached =
        info.win_num() >= SeasonConfig::kWins || (goal && match.getCurSeasonMaxRankLv() >= goal->rank_limit);
    need("goal.finished").setVisible(isReached);
    // The count of victories and the mark for a finished goal exclude each other, so exactly one
    // of them is visible.
    need("goal.wins").setVisible(!isReached);
    need<Label>("goal.wins").setString(Serialize::format("Match_seasonWins", info.win_num(), SeasonConfig::kWins));
}
