/*
 * Shows a ranking whose column titles come from Words, while derived classes supply the data
 * through getRankData() and getMyRank(). initNode() sets the titles and calls refresh(), which
 * fills the list and rebuilds the player's own row. Both kinds of row share
 * WarStandingView::show(), but only setModel() adds the tap that opens the lord's information.
 */
#include "Standings/WarStandingsPanel.h"

#include <nlohmann/json.hpp>

#include "Elements/Rows.h"
#include "NodeView.h"
#include "Serialize.h"
#include "UI/RankPageListLayer.h"
#include "UI/ShowRows.h"
#include "platform/Label.h"

namespace {

class WarStandingView : public NodeView {
public:
    explicit WarStandingView(const WarStandingsPanel::Words& words)
        : m_hasFrom(words.from != nullptr), m_hasCount(words.count != nullptr), m_level(words.level) {
        fileName = "MenuScene/NodeUI/WarStandingsItem";
    }
    void setModel(const WarStanding& row) {
        need<RankRow>("bg").setPlace(row.rank);
        showLordOnTap(need("bg"), row.id);
        show(row);
    }
    void showMine(const WarStanding& row) {
        need<RankRow>("bg").setPlace(row.rank, true);
        need<Label>("name").setColorId("G2");
        // The text for rank 0 is set after setPlace(), so that it has the last word on this label.
        if (row.rank == 0) need<Label>("bg.place").setString(Serialize::text("WarStandings_none"));
        show(row);
    }

protected:
    // show() writes to both labels even if they are hidden here, so it needs no check of its own.
    void initNode() override {
        need("from").setVisible(m_hasFrom);
        need("count").setVisible(m_hasCount);
    }

private:
    void show(const WarStanding& row) {
        need<Label>("level").setString(m_level + std::to_string(row.level));
        need<Label>("name").setString(row.name);
        need<Label>("from").setString(row.from);
        need<Label>("count").setString(Serialize::fill("%d", row.count));
        need<Label>("value").setString(Serialize::fill("%d", row.value));
    }
    const bool m_hasFrom, m_hasCount;
    const std::string m_level;
};

}  // namespace

void showLordOnTap(Node& row, int64_t roleId) {
    row.setTouch({.onEnded = [roleId](const Touch&) { g_scene->openDialog("Player.RoleInfoPanel", {{"id", roleId}}); },
                  .isScale = false});
}

// Words is copied, but its members are plain pointers, so the strings behind them have to outlive
// the panel, as literals do.
WarStandingsPanel::WarStandingsPanel(Words words) : m_words(words) { fileName = "MenuScene/NodeUI/WarStandings"; }

void WarStandingsPanel::initNode() {
    need<Label>("title").setString(Serialize::text(m_words.title));
    const auto name = [this](const char* column, const char* key) {
        // A null key clears the column's title, to match the cells that WarStandingView hides.
        need<Label>(column).setString(key ? Serialize::text(key) : "");
    };
    name("tray.from", m_words.from);
    name("tray.value", m_words.value);
    name("tray.count", m_words.count);
    refresh();
}

void WarStandingsPanel::refresh() {
    showRows<WarStandingView>(need("tray.list"), getRankData(), m_words);
    Node& own = need("own");
    // The old row has to go first, or each refresh() would add another one.
    own.removeAllChildren();
    auto& row = own.add(create<WarStandingView>(m_words));
    row.setPlacement({});
    row.showMine(getMyRank());
}
