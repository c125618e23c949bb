/*
 * Keeps the rows of the dialog in step with the player's own marches: each observed event leads to
 * refresh, which collects the ids anew and rebuilds the rows just when the ids or their order
 * differ from those in m_shown.
 */
#include "Dialog.h"
#include "LegionWar/LegionMapManager.h"
#include "LegionWar/LegionMarchListItemView.h"
#include "UI/ShowRows.h"
#include "World/MarchCards.h"

// The player's marches in the legion war (行军).
class LegionMarchListPanel : public Dialog, public WarMapObserver {
public:
    LegionMarchListPanel() { fileName = "LegionScene/NodeUI/LegionMarchList"; }
    void initNode() override {
        observe(LegionMapManager::instance());
        refresh();
    }
    void onAddMarch(int64_t) override { refresh(); }
    void onDeleteMarch(int64_t) override { refresh(); }
    void onUpdateTroop(int64_t) override { refresh(); }  // the server can send the troop after its march
    void onDeleteTroop(int64_t) override { refresh(); }
    void onGetLegionMapInfo() override { refresh(); }

private:
    void refresh() {
        std::vector<int64_t> marches;
        for (const LegionMarch* march :
             LegionMapManager::instance().getMarchList([](const LegionMarch& march) { return march.isMy(); }))
            marches.push_back(march->getId());
        need("empty").setVisible(marches.empty());
        // If there are no marches at the first call, both lists are empty and this returns at
        // once, so the note for the empty list has to be set before it.
        if (m_shown == marches) return;  // the rows refresh themselves
        m_shown = marches;
        fitMarches(*m_csNode, marches.size(), isOpen());
        // The ids are moved away here, so m_shown and the size have to be taken from them first.
        showRows<LegionMarchListItemView>(need("list"), std::move(marches));
    }
    std::vector<int64_t> m_shown;
};
REGISTER_DIALOG(LegionMarchListPanel, "Map.LegionMarchListPanel");
