/*
 * Fills a board with one row per score of a match result, looked up by map id. The constructor
 * keeps the id and the layout name, and initNode() reads the result and builds the rows. Texts for
 * the outcome, the counts and the tier come from MatchResult and MatchTier.
 */
#include "Elements/Marks.h"
#include "Looks/PlayerPictures.h"
#include "Match/MatchBattleEndPanel.h"
#include "Match/MatchResult.h"
#include "Match/MatchTier.h"
#include "Serialize.h"
#include "platform/Label.h"
#include "platform/Layout.h"
#include "platform/ScrollView.h"
#include "platform/Sprite.h"

// Shows all lords who took part in a match. No code opens this dialog.
class MatchInfomationPanel : public Dialog {
public:
    using Args = MatchBattleEndPanel::Args;
    explicit MatchInfomationPanel(Args args) : m_mapId(args.mapId) {
        fileName = "MenuScene/NodeUI/MatchingEndInformation";
    }

protected:
    void initNode() override;
    void onTouchMask(const Touch&) override { close(); }

private:
    const int64_t m_mapId;
};
REGISTER_DIALOG(MatchInfomationPanel, "Match.MatchInfomationPanel");

void MatchInfomationPanel::initNode() {
    const auto result = MatchResult::find(m_mapId);
    MatchResult::showGround(*m_csNode, *result);
    need<Label>("result").setString(MatchResult::outcomeOf(*result));
    auto& list = need<ScrollView>("board.list");
    // Rows appear in the order of the score list, without sorting here.
    for (const msg::msgmatchscore& score : result->score_list()) {
        const std::shared_ptr<Node> row = Layout::load("MenuScene/NodeUI/MatchingEndItem");
        setPlayerIconNodeImage(row->need<Sprite>("icon"), score.icon(), score.name());
        row->need<Label>("name").setString(score.name());
        MatchTier::show(*row, score.rank_level());
        row->need<Label>("score").setString(std::to_string(score.pingfen()));
        row->need<Label>("kas").setString(MatchResult::countsOf(score));
        // The layout sets the number of title slots: the loop ends at the first missing node. With
        // nodes title1 to title3 and two titles, slots 1 and 2 get a text, slot 3 is hidden and
        // the search for title4 stops the loop. Slots count from 1 but title_list from 0.
        for (int slot = 1; Node* title = row->find("title" + std::to_string(slot)); ++slot) {
            title->setVisible(slot <= score.title_list_size());
            if (title->isVisible())
                static_cast<TextBadge&>(*title).setString(
                    Serialize::text("Match_title" + std::to_string(score.title_list(slot - 1))));
        }
        list.pushNode(row);
    }
}
