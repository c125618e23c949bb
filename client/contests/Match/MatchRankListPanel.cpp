/*
 * Shows the ranking by tier in two tabs, with the player's own row apart from the list. Selecting
 * a tab only sends a request to RankManager. The reply arrives in onGetRankListInfo(), which fills
 * the list and builds the own row anew. Both kinds of row are drawn by RankItemView.
 */
#include "Match/MatchRankListPanel.h"

#include "Elements/Rows.h"
#include "Looks/PlayerPictures.h"
#include "Match/MatchTier.h"
#include "NodeView.h"
#include "Rank/RankItemViews.h"
#include "Serialize.h"
#include "UI/ShowRows.h"
#include "platform/Label.h"
#include "platform/Sprite.h"

REGISTER_DIALOG(MatchRankListPanel, "Match.MatchRankListPanel");

namespace {

class RankItemView : public NodeView {
public:
    RankItemView() { fileName = "MenuScene/NodeUI/RankingListItem"; }
    void setModel(const msg::msgrankrank& record, int place) { show(record, place, false); }
    void show(const msg::msgrankrank& record, int place, bool isMine) {
        need<RankRow>("bg").setPlace(place, isMine);
        setPlayerIconNodeImage(need<Sprite>("icon"), record.role_icon(), record.role_name());
        need<Label>("name").setString(record.role_name());
        need<Label>("level").setString(Serialize::format("Rank_levelOf", record.role_level()));
        // One number holds both values: the quotient is the tier and the remainder the stars. If
        // kRankTier were 1000, 7012 would mean tier 7 with 12 stars.
        MatchTier::show(*this, record.rank_first_key() / kRankTier);
        need<Label>("starnumber").setString("x" + std::to_string(record.rank_first_key() % kRankTier));
    }
};

}  // namespace

void MatchRankListPanel::initNode() {
    const auto addTab = [this](const std::string& tab, bool isAll) {
        addTabButton(tab, need(tab), [this, isAll] {
            need<ScrollView>("ScrollView").scrollToTop();
            RankManager::instance().onGetRankListRequest(isAll);
            // The tab counts as opened at once, although its rows change only when the reply
            // arrives.
            return true;
        });
    };
    addTab("server1", true);
    addTab("server2", false);
    need("handle").onTap([this] { close(); });
    // Observing begins before the first tab is selected, so that the reply to its request finds
    // this dialog registered.
    observe(RankManager::instance());
    selectTabButton("server1");
}

void MatchRankListPanel::onGetRankListInfo(const msg::msgs11600& reply) {
    showRows<RankItemView>(need("ScrollView"), std::vector(reply.rank_list().begin(), reply.rank_list().end()));
    Node& holder = need("own");
    // Every reply adds a new own row. Without this, the rows would pile up with each change of
    // tab.
    holder.removeAllChildren();
    auto& row = holder.add(create<RankItemView>());
    row.setPlacement({});
    // A place beyond the end of the list is passed as 0. With end_index 50, place 12 stays 12 and
    // place 73 becomes 0.
    row.show(ownRankRecord(RankType::Office), reply.self_rank() <= reply.end_index() ? reply.self_rank() : 0, true);
}
