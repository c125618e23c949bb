/*
 * Draws the four places of the legion ranking from two sources of the map. The legions that still
 * fight are sorted by points and take the first places; the legions that have quit are found by
 * their final place and fill the others. New map data, a changed score and a legion's exit each
 * redraw all four rows from the map's current state, so the view keeps no ranking of its own.
 */
#include <algorithm>
#include <iterator>

#include "LegionWar/LegionMapManager.h"
#include "NodeView.h"
#include "Serialize.h"
#include "UI/HelpTips.h"
#include "UI/ViewUtil.h"
#include "platform/Art.h"
#include "platform/Label.h"

// The ranking of the legions. Legions that still fight are sorted by points; the others keep their final place.
class LegionRankingView : public NodeView, public WarMapObserver {
public:
    LegionRankingView() { fileName = "LegionScene/NodeUI/LegionRanking"; }
    void onEnter() override {
        observe(m_map);
        NodeView::onEnter();
    }
    void onGetLegionMapInfo() override { refreshNode(); }
    void onLegionScoreChanged(int64_t) override { refreshNode(); }
    void onLegionExitMapAfter() override { refreshNode(); }

protected:
    void initNode() override {
        setName("");
        setAnchorPoint({0, 0});
        HelpTips::explainOnTap(need("help"), Serialize::text("LegionRanking_help"));
    }

    void refreshNode() override {
        constexpr int kRows = 4;
        std::vector<const LegionGroup*> fighting;
        for (const auto& [id, legion] : m_map.getAllLegions()) fighting.push_back(&legion);
        // The sort is stable, so legions with equal points keep the order in which getAllLegions
        // gives them.
        std::ranges::stable_sort(fighting, std::greater(), &LegionGroup::getJiFen);
        for (int place = 1; place <= kRows; ++place) {
            const auto out = m_map.getQuitLegionList().find(place);
            // A fighting legion has precedence over one that has quit. With two legions left, the
            // places 1 and 2 come from the sorted list, and 3 and 4 from the list of those that
            // quit. A place that is in neither is hidden.
            if (static_cast<size_t>(place) <= fighting.size()) {
                const LegionGroup& legion = *fighting[static_cast<size_t>(place) - 1];
                showRow(place, legion.getId(), legion.getName(),
                        Serialize::format("LegionPoints_points", legion.getJiFen()));
            } else if (out != m_map.getQuitLegionList().end()) {
                // A legion without cities has been defeated before the end of the war.
                const bool isBeaten = std::ranges::none_of(m_map.getAllCitys(), [&](const auto& city) {
                    return city.second->getLegionId() == out->second.id;
                });
                showRow(place, out->second.id, out->second.name,
                        isBeaten ? "<R0>" + Serialize::text("legion_battle_eliminated")
                                 : Serialize::format("LegionRanking_place", place));
            } else {
                rowOf(place).setVisible(false);
            }
        }
    }

private:
    Node& rowOf(int place) { return need("row" + std::to_string(place)); }

    void showRow(int place, int64_t legionId, const std::string& name, const std::string& score) {
        constexpr float kNameRoom = 76;
        Node& row = rowOf(place);
        // An earlier refresh may have hidden this row.
        row.setVisible(true);
        row.need("mine").setVisible(m_map.isOurs(legionId));
        row.need("color").setColor(Art::colorOf(m_map.getLegionColor(legionId)));
        row.need<Label>("place").setString(std::to_string(place));
        row.need<Label>("name").setString(name);
        ViewUtil::shrinkToWidth(row.need("name"), kNameRoom);
        // The score can begin with a colour tag, see refreshNode, so it has to be set as rich
        // text. The name is set as plain text.
        row.need<Label>("score").setRichText(score);
    }

    // The base class is enough here, because the view uses nothing that is special to the legion
    // war.
    WarMap& m_map = LegionMapManager::instance();
};
REGISTER_VIEW(LegionRankingView, "Map.LegionRankingView");
