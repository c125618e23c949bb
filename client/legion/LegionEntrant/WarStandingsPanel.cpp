/*
 * Fills a table of standings and, apart from it, the player's own row, with headings from the
 * panel's words. Both kinds of row are the same view: the list's are made from getRankData, while
 * the own one takes an optional that is empty when the player has no standing. A null count word
 * blanks that heading and hides the count in every row.
 */
#include "LegionEntrant/WarStandingsPanel.h"

#include "NodeView.h"
#include "Serialize.h"
#include "UI/RankPageListLayer.h"
#include "UI/ShowRows.h"
#include "platform/Grounds.h"
#include "platform/Label.h"

namespace {

class WarStandingView : public NodeView {
public:
    explicit WarStandingView(bool hasCount) : m_hasCount(hasCount) { fileName = "MenuScene/NodeUI/WarStandingsItem"; }
    void setModel(const WarStanding& row) {
        need<RankRow>("bg").setPlace(row.rank);
        show(row, "Lv.");
    }
    void showMine(const std::optional<WarStanding>& row) {
        need<RankRow>("bg").setPlace(row ? row->rank : 0, true);
        need<Label>("name").setColorId("G2");
        // show returns nothing, so this fills the row and skips the placeholders below in one
        // statement.
        if (row) return show(*row, "Lv");
        // Comes after setPlace, so this text replaces whatever place 0 has put into bg.place.
        for (const char* name : {"bg.place", "level", "name", "from", "count", "value"})
            need<Label>(name).setString(Serialize::text("WarStandings_none"));
    }

protected:
    void initData() override { need("count").setVisible(m_hasCount); }

private:
    void show(const WarStanding& row, const std::string& level) {
        need<Label>("level").setString(level + std::to_string(row.level));
        need<Label>("name").setString(row.name);
        need<Label>("from").setString(row.from);
        // Written even where initData has hidden the label; only its visibility depends on
        // m_hasCount.
        need<Label>("count").setString(Serialize::fill("%d", row.count));
        need<Label>("value").setString(Serialize::fill("%d", row.value));
    }
    const bool m_hasCount;
};

}  // namespace

WarStandingsPanel::WarStandingsPanel(Words words) : m_words(words) { fileName = "MenuScene/NodeUI/WarStandings"; }

void WarStandingsPanel::initNode() {
    need<Label>("title").setString(Serialize::text(m_words.title));
    need<Label>("tray.from").setString(Serialize::text(m_words.from));
    need<Label>("tray.value").setString(Serialize::text(m_words.value));
    need<Label>("tray.count").setString(m_words.count ? Serialize::text(m_words.count) : "");
    const bool hasCount = m_words.count != nullptr;
    showRows<WarStandingView>(need("tray.list"), getRankData(), hasCount);
    Node& own = need("own");
    // Cleared first, so that the holder has a single own row.
    own.removeAllChildren();
    auto& row = own.add(create<WarStandingView>(hasCount));
    row.setPlacement({});
    row.showMine(getMyRank());
}
