/*
 * Ranks the lords of the player's legion by points and shows his own row separately. Each change
 * of the map's data or of a role leads to refresh(), which copies the roles, sorts them, looks up
 * the player and fills both places. The same item class serves the list through setModel() and the
 * separate row through show().
 */
#include <algorithm>

#include "Dialog.h"
#include "Elements/Rows.h"
#include "LegionWar/LegionMapManager.h"
#include "Looks/PlayerPictures.h"
#include "NodeView.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "Standings/WarStandingsPanel.h"
#include "UI/RankPageListLayer.h"
#include "UI/ShowRows.h"
#include "platform/Label.h"
#include "platform/Sprite.h"

namespace {

class LegionContributionItem : public NodeView {
public:
    LegionContributionItem() { fileName = "LegionScene/NodeUI/LegionContributionItem"; }
    void setModel(const LegionMapRole& role, int place) {
        show(role, place, false);
        showLordOnTap(need("bg"), role.getId());
    }
    void show(const LegionMapRole& role, int place, bool isMine) {
        // A lord without points gets place 0 instead of his position in the list.
        need<RankRow>("bg").setPlace(role.getJiFen() > 0 ? place : 0, isMine);
        setPlayerIconNodeImage(need<Sprite>("icon"), role.getIcon(), role.getName());
        need<Label>("name").setString(role.getName());
        need<Label>("name").setColorId(isMine ? "G2" : "A0");
        need<Label>("value").setString(Serialize::format("LegionPoints_points", role.getJiFen()));
    }
};

}  // namespace

// The lords who fight for the player's legion in this war, sorted by their points (贡献).
class LegionContributionPanel : public Dialog, public WarMapObserver {
public:
    LegionContributionPanel() { fileName = "LegionScene/NodeUI/LegionContribution"; }
    void onGetLegionMapInfo() override { refresh(); }
    void onUpdateMapRole() override { refresh(); }

protected:
    void initNode() override {
        // Must exist before the first refresh(), which uses m_own without a check. The node "own"
        // holds the item; m_own merely points to it.
        m_own = &need("own").add(create<LegionContributionItem>());
        m_own->setPlacement({.left = 0});
        observe(m_map);
        refresh();
    }

private:
    void refresh() {
        std::vector<LegionMapRole> roles;
        if (const LegionGroup* legion = m_map.getMyLegion()) {
            for (const auto& [id, role] : legion->getAllRoles()) roles.push_back(role);
        }
        // Lords with equal points keep the order of getAllRoles(). The player's place is his
        // position, so with 50, 30 and 30 points the last of the three is third, not second.
        std::ranges::stable_sort(roles, std::greater(), &LegionMapRole::getJiFen);
        const auto own = std::ranges::find(roles, GamePlayer::instance().getPlayerID(), &LegionMapRole::getId);
        m_own->setVisible(own != roles.end());
        if (own != roles.end()) m_own->show(*own, static_cast<int>(own - roles.begin()) + 1, true);
        // Has to come last, because `own` points into the vector that is moved away here.
        showRows<LegionContributionItem>(need("list"), std::move(roles));
    }

    LegionMapManager& m_map = LegionMapManager::instance();
    LegionContributionItem* m_own = nullptr;
};
REGISTER_DIALOG(LegionContributionPanel, "Map.LegionContributionPanel");
