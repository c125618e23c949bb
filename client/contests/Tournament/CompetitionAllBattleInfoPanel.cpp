/*
 * Lists the decided knockout matches with their scores, and opens the fights of a match when its
 * replay button is tapped. The panel collects the matches from the manager's bracket again
 * whenever a tab is selected or the manager reports new fight info. Each row keeps a copy of its
 * match. A tap only sends a request; the reports come back through the observer callback, which
 * opens the next dialog.
 */
#include "Looks/PlayerPictures.h"
#include "NodeView.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "Tournament/CompetitionBattleInfoPanel.h"
#include "Tournament/CompetitionManager.h"
#include "UI/ShowRows.h"
#include "Util/NodeUtil.h"
#include "platform/Label.h"
#include "platform/ScrollView.h"
#include "platform/Sprite.h"

namespace {

// A decided match of the knockout.
struct FoughtMatch {
    // The level on which the match was fought, so 2 is the final. The row needs it for its title
    // and for requesting the reports.
    int level = 16;
    CompetitionBracket::Place winner, loser;
    bool namesLevel = true;
};

class CompetitionAllBattleInfoItem : public NodeView {
public:
    CompetitionAllBattleInfoItem() { fileName = "GameScene/NodeUI/CompetitionAllBattleInfoItem"; }
    void setModel(const FoughtMatch& match) {
        m_match = match;
        need("level").setVisible(match.namesLevel);
        need<Label>("level").setString(Serialize::text("Competition_level" + std::to_string(match.level)));
        show("role1", match.winner);
        show("role2", match.loser);
    }

protected:
    void initNode() override {
        // The handler is set once and reads m_match at the time of the tap, so it follows a later
        // setModel(). Both lords of a match have the same index, so the winner's identifies the
        // match.
        need("replay").onTap([this] {
            CompetitionManager::instance().onGetTeamFightShortReportDataRequest(m_match.level, m_match.winner.index);
        });
    }

private:
    void show(const char* group, const CompetitionBracket::Place& place) {
        const Node& side = need(group);
        setPlayerIconNodeImage(side.need<Sprite>("icon"), place.player.icon, place.player.name);
        side.need<Label>("name").setString(place.player.name);
        side.need<Label>("name").setColorId(place.player.id == GamePlayer::instance().getPlayerID() ? "G2" : "A0");
        side.need<Label>("score").setString(std::to_string(place.count));
    }
    FoughtMatch m_match;
};
REGISTER_VIEW(CompetitionAllBattleInfoItem, "Competition.CompetitionAllBattleInfoItem");

// Appends the decided matches of a level in the order of the bracket. Level 8, for example, has
// the matches 1 to 4.
void addMatches(std::vector<FoughtMatch>& matches, int level, bool namesLevel) {
    for (int index = 1; index <= level / 2; ++index) {
        const auto match = CompetitionManager::instance().getBattleRank().getMatch(level, index);
        // The winner is derived from the won fights and not from winId: with 2 to 3, the second
        // lord is the winner. Equal counts leave the first lord in front.
        const bool isSecond = match.second.count > match.first.count;
        const CompetitionBracket::Place &winner = isSecond ? match.second : match.first,
                                        &loser = isSecond ? match.first : match.second;
        // A score of 0 to 0 means that there is nothing to list yet. push_back() stores copies of
        // the places, while match only refers to them.
        if (match.isComplete() && winner.count > 0) matches.push_back({level, winner, loser, namesLevel});
    }
}

}  // namespace

// The list of the decided matches in the knockout (战报详情). One tab shows all of them, the others show one level
// each.
class CompetitionAllBattleInfoPanel : public Dialog, public CompetitionObserver {
public:
    struct Args {
        CompetitionType type = CompetitionType::kOwn;
        FIELDS(type);
    };
    explicit CompetitionAllBattleInfoPanel(Args args) : m_type(args.type) {
        fileName = "GameScene/NodeUI/CompetitionAllBattleInfo";
    }

protected:
    // The server type is set before the first list is built. Selecting the tab comes last, because
    // by then the tabs and their listener have to be in place.
    void initNode() override {
        CompetitionManager::instance().setServerType(m_type);
        observe(CompetitionManager::instance());
        for (const int tab : {1, 2, 3, 4, 5}) m_tabs.addTabNode(tab, need("tab" + std::to_string(tab)));
        m_tabs.setOnCurrentTabChangedListener([this](int) {
            onGetFightInfoWithBattleIndex();
            need<ScrollView>("list").scrollToTop();
        });
        m_tabs.selectTab(kAll);
    }
    // Serves both as the observer's callback and as the way to fill the list after a change of
    // tab. Only the tab listener scrolls to the top, so new data doesn't do so here.
    void onGetFightInfoWithBattleIndex() override {
        const int tab = m_tabs.getCurrentTabKey().value_or(kAll);
        std::vector<FoughtMatch> matches;
        if (tab == kAll) {
            // Puts the final first and the sixteen lords last, with at most 1 + 2 + 4 + 8 = 15
            // rows.
            for (const int level : {2, 4, 8, 16}) addMatches(matches, level, true);
        } else {
            // Tab 1 shows everything, so the tabs 2 to 5 correspond to the elements 0 to 3 of
            // kLevels.
            addMatches(matches, CompetitionCalendar::kLevels[tab - 2], false);
        }
        auto& list = need<ScrollView>("list");
        showRows<CompetitionAllBattleInfoItem>(list, std::move(matches));
        // Only the tab with all matches changes the height of the dialog. Otherwise the tabs would move away from the
        // mouse when the player selects another one.
        if (tab == kAll) fitToList(*m_csNode, list);
    }
    void getTeamShortReportInfo(const std::vector<msg::MSGReportSimple>& reports) override {
        g_scene->openDialog<CompetitionBattleInfoPanel>({.reportList = reports});
    }

private:
    static constexpr int kAll = 1;
    const CompetitionType m_type;
    TabGroup<int> m_tabs;
};
REGISTER_DIALOG(CompetitionAllBattleInfoPanel, "Competition.CompetitionAllBattleInfoPanel");
