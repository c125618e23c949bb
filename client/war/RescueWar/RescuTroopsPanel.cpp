/*
 * Lists formations in the dialog of one of our cities, with a button to station an idle one.
 * Notifications from the map about troops, formations and this city all lead to refresh, which
 * checks that the city is still ours, updates the set of listed positions and rebuilds the rows.
 * The set lives as long as the dialog, and this is what keeps a formation listed after it has
 * marched off.
 */
#include <algorithm>
#include <set>

#include "Dialog.h"
#include "RescueWar/RescuBianDui.h"
#include "RescueWar/RescueMapManager.h"
#include "Serialize.h"
#include "UI/ShowRows.h"
#include "Util/NodeUtil.h"
#include "WarMap/LegionTroopsView.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"

namespace {

// A formation in the dialog of a city. In the legion's main city, an idle formation can be stationed. A stationed
// formation can march.
class RescuTroopsView : public LegionTroopsView {
public:
    explicit RescuTroopsView(int city) : LegionTroopsView({.city = city, .map = GameMapType::kRescueMap}) {
        fileName = "RescueEmperor/RescueEmperorTroopsList";
    }
    void setModel(int biandui) {
        // Rows get their formation here and not in the constructor, so the position must be stored
        // before the refresh that uses it. The garrison button reads it at the time of the tap.
        m_args.biandui = biandui;
        refreshNode();
    }

protected:
    void initActions() override {
        need("garrison").onTap([this] { rescueWar().onGarrisonRequest(m_args.biandui, m_args.city); });
    }
    void refreshActions(const LegionBianDui& team, const LegionCity& city) override {
        // Disappears as soon as the formation is no longer idle, so the same formation can't be
        // stationed twice from an up-to-date row.
        need("garrison")
            .setVisible(team.getState() == LegionTroopState::kIdle && city.getId() == rescueWar().getMyLegionCityId());
    }
    std::string getStateText(LegionTroopState state) const override { return getRescueTroopStateText(state); }
    void onNoSoldiers() const override {}
};

}  // namespace

// The player's formations that are idle or defend this city. A formation stays in the list even if its state changes.
class RescuTroopsPanel : public Dialog, public WarMapObserver {
public:
    struct Args {
        int city = 0;
        FIELDS(city);
    };
    explicit RescuTroopsPanel(Args args) : m_args(args) { fileName = "RescueEmperor/RescueEmperorTroopMain"; }
    void onUpdateTroop(int64_t) override { refresh(); }
    void onDeleteTroop(int64_t) override { refresh(); }
    void onUpdateBianDuiTroop(int) override { refresh(); }
    void onGetLegionMapInfo() override { refresh(); }
    void onCityInfoChanged(const CityChange& change) override {
        if (change.cityId == m_args.city) refresh();
    }
    void onLegionExitMapAfter() override { refresh(); }

protected:
    void initNode() override {
        need<Label>("title").setString(rescueWar().getCityName(m_args.city));
        observe<WarMap>(rescueWar());
        refresh();
    }

private:
    void refresh() {
        const LegionCity* city = rescueWar().getCity(m_args.city);
        // Also covers a city that the map doesn't know. Nothing after this line may run then, as
        // it uses the city.
        if (!city || !city->isOur()) return close();  // our legion has lost the city
        // Positions start at 1, and the first one without a formation ends the loop.
        for (int pos = 1; const LegionBianDui* squad = rescueWar().getBianDui(pos); ++pos) {
            const bool isHere =
                squad->getState() == LegionTroopState::kDefensive && squad->getCityId() == city->getId();
            // A formation that is neither empty, idle nor here leaves the set as it is. If
            // formation 2 was idle and now marches, it stays listed, but it wouldn't be added to a
            // dialog opened now.
            if (squad->isEmpty())
                m_squads.erase(pos);
            else if (isHere || squad->getState() == LegionTroopState::kIdle)
                m_squads.insert(pos);
        }
        need("empty").setVisible(m_squads.empty());
        auto& list = need<ScrollView>("list");
        showRows<RescuTroopsView>(list, m_squads, m_args.city);
        fitToList(*m_csNode, list);
    }

    const Args m_args;
    std::set<int> m_squads;
};
REGISTER_DIALOG(RescuTroopsPanel, "RescueEmperor.RescuTroopsPanel");
