/*
 * Shows the player's matches on the left and the participants of the selected one on the right.
 * Control runs in one direction: refresh() rebuilds the sorted list and calls choose(), which
 * fills the left side and calls mark(), which fills the right side. A tap on a row enters this
 * chain again at choose() or mark(). The selected match lives in m_chosen, whereas the marked
 * player is not stored and goes back to the first row with every new choice.
 */
#include "Match/BattleListPanel.h"

#include <algorithm>
#include <ranges>

#include "Looks/PlayerPictures.h"
#include "Match/MatchResult.h"
#include "Match/MatchTier.h"
#include "NodeView.h"
#include "Player/GamePlayer.h"
#include "UI/ShowRows.h"
#include "Util/TimeText.h"
#include "platform/Label.h"
#include "platform/Sprite.h"
#include "platform/Theme.h"

REGISTER_DIALOG(BattleListPanel, "Match.BattleListPanel");

namespace {

class BattleRow : public NodeView {
public:
    explicit BattleRow(std::function<void(int64_t)> choose) : m_choose(std::move(choose)) {
        fileName = "MenuScene/NodeUI/WarBattlefieldNewItem2";
    }
    struct Info {
        std::shared_ptr<const msg::msgmapresult> result;
        bool isChosen = false;
    };
    void setModel(const Info& info) {
        m_mapId = info.result->map_id();
        need<ThemeBox>("bg").setLook(info.isChosen ? Look::ListRowSelected : Look::ListRow);
        auto& result = need<Label>("resuilt");
        result.setString(MatchResult::outcomeOf(*info.result));
        result.setColorId(MatchResult::isWon(*info.result) ? "A2" : "Gray");
        need<Label>("time").setString(formatDate("y.m.d H:M", info.result->start_time()));
    }

protected:
    void initNode() override {
        // Reads m_mapId at the time of the tap, so the handler stays right when setModel() gives
        // this row another match.
        need("bg").onTap([this] { m_choose(m_mapId); });
    }

private:
    int64_t m_mapId = 0;
    std::function<void(int64_t)> m_choose;
};

class PlayerRow : public NodeView {
public:
    explicit PlayerRow(std::function<void(int64_t)> mark) : m_mark(std::move(mark)) {
        fileName = "MenuScene/NodeUI/WarBattlefieldNewItem";
    }
    struct Info {
        msg::msgmatchscore score;
        bool isMarked = false;
    };
    void setModel(const Info& info) {
        const msg::msgmatchscore& score = info.score;
        m_playerId = score.id();
        const bool isOwn = m_playerId == GamePlayer::instance().getPlayerID();
        need<ThemeBox>("bg").setLook(info.isMarked ? Look::ListRowSelected : Look::ListRow);
        setPlayerIconNodeImage(need<Sprite>("icon"), score.icon(), score.name());
        need<Label>("name").setString(score.name());
        need<Label>("name").setColorId(isOwn ? "G2" : "A0");
        MatchTier::show(*this, score.rank_level());
        need<Label>("score").setString(std::to_string(score.pingfen()));
        need<Label>("kas").setString(MatchResult::countsOf(score));
    }

protected:
    void initNode() override {
        need("bg").onTap([this] { m_mark(m_playerId); });
    }

private:
    int64_t m_playerId = 0;
    std::function<void(int64_t)> m_mark;
};

}  // namespace

// Shows the reports that the manager already has, then asks for the current list. The answer comes
// through onGetBattleList(), so observe() has to precede the request.
void BattleListPanel::initNode() {
    refresh();
    observe(MatchManager::instance());
    MatchManager::instance().onGetBattleListRequest();
}

void BattleListPanel::refresh() {
    m_battles.clear();
    for (const auto& [mapId, result] : MatchManager::instance().getBattleReports()) m_battles.push_back(result);
    // Sorts by descending start time. Matches with the same start keep the order in which the
    // manager lists them.
    std::ranges::stable_sort(m_battles, std::greater(), [](const auto& result) { return result->start_time(); });
    const bool isKnown = MatchManager::instance().getBattleReports().contains(m_chosen);
    // A new list keeps the player's selection as long as that match is still reported. Otherwise
    // the latest match is selected, as on first opening, when m_chosen is 0. With no reports,
    // m_chosen stays as it is.
    choose(isKnown || m_battles.empty() ? m_chosen : m_battles.front()->map_id());
}

void BattleListPanel::choose(int64_t mapId) {
    // Has to be set before the rows are built, because infoOf compares every match with it.
    m_chosen = mapId;
    const auto infoOf = [this](const auto& result) { return BattleRow::Info{result, result->map_id() == m_chosen}; };
    showRows<BattleRow>(need("ScrollViewLeft"), m_battles | std::views::transform(infoOf),
                        [this](int64_t id) { choose(id); });
    need("players").setVisible(!m_battles.empty());
    mark(0);
}

void BattleListPanel::mark(int64_t playerId) {
    const auto result = MatchResult::find(m_chosen);
    std::vector<PlayerRow::Info> players;
    for (const msg::msgmatchscore& score : result->score_list()) players.push_back({score, score.id() == playerId});
    // Brings the player's own row to the front and leaves the others in the order of the result.
    std::ranges::stable_partition(
        players, [](const auto& info) { return info.score.id() == GamePlayer::instance().getPlayerID(); });
    // Has to follow the partition, since 0 stands for whichever row is first after it.
    if (playerId == 0 && !players.empty()) players.front().isMarked = true;
    showRows<PlayerRow>(need("players.ScrollViewRight"), std::move(players), [this](int64_t id) { mark(id); });
}
