/*
 * Lists the zones by number and hands the chosen one to CompetitionManager. The panel has no rows
 * at first: initNode() only registers it as an observer, and onGetCrossServer() builds the rows
 * once the number of zones is known. A tap on a row runs the handler that the panel gave to it,
 * which sets the zone and closes the panel.
 */
#include <numeric>

#include "Dialog.h"
#include "NodeView.h"
#include "Serialize.h"
#include "Tournament/CompetitionManager.h"
#include "UI/ShowRows.h"
#include "Util/NodeUtil.h"
#include "Util/Number.h"
#include "platform/Label.h"
#include "platform/ScrollView.h"

namespace {

class CompetitionReplaceServerItemView : public NodeView {
public:
    explicit CompetitionReplaceServerItemView(std::function<void(int)> handler = nullptr)
        : m_handler(std::move(handler)) {
        fileName = "GameScene/NodeUI/CompetitionReplaceServerItem";
    }
    void setModel(int zone) {
        m_zone = zone;
        need<Label>("name").setString(
            Serialize::fill(Serialize::text("Competition_zoneName"), Number::numberToWord(zone)));
        // The mark is set only when the row is filled. That is enough, because choosing another
        // zone closes the panel.
        need("chosen").setVisible(zone == CompetitionManager::instance().getBattleIndex());
    }

protected:
    void initNode() override {
        need("bg").setTouch({.onEnded = [this](const Touch&) { m_handler(m_zone); }, .isSwallow = false});
    }

private:
    const std::function<void(int)> m_handler;
    int m_zone = 1;
};
REGISTER_VIEW(CompetitionReplaceServerItemView, "Competition.CompetitionReplaceServerItemView");

}  // namespace

// The choice of a zone (选择战区) in the cross-server tournament. Each zone has its own champion.
class CompetitionReplaceServerPanel : public Dialog, public CompetitionObserver {
public:
    explicit CompetitionReplaceServerPanel(Args = {}) { fileName = "GameScene/NodeUI/CompetitionReplaceServer"; }

protected:
    void initNode() override { observe(CompetitionManager::instance()); }
    void onGetCrossServer(int count) override {
        // A negative count gives an empty list. Without std::max(), the cast would turn -1 into a
        // huge size.
        std::vector<int> zones(static_cast<size_t>(std::max(count, 0)));
        // Zones count from 1, since 0 means no zone in CompetitionManager. A count of 3 gives 1, 2
        // and 3.
        std::iota(zones.begin(), zones.end(), 1);
        auto& list = need<ScrollView>("ScrollView");
        showRows<CompetitionReplaceServerItemView>(list, std::move(zones), [this](int zone) {
            CompetitionManager::instance().setNowBattleIndex(zone);
            close();
        });
        fitToList(*m_csNode, list);
    }
};
REGISTER_DIALOG(CompetitionReplaceServerPanel, "Competition.CompetitionReplaceServerPanel");
