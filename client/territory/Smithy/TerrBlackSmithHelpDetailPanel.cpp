/*
 * Shows who has helped the smithy, with the luck each helper added and the number of helps against
 * the maximum. The dialog first fills itself from the data the client already has, then observes
 * the forge and requests current data. onGetBuildHelpInfo() builds the list both times.
 */
#include <algorithm>

#include "Dialog.h"
#include "NodeUI.h"
#include "Smithy/TerrBuildingTieJiangPu.h"
#include "UI/ShowRows.h"
#include "Util/NodeUtil.h"
#include "platform/Label.h"
#include "platform/ScrollView.h"

namespace {

class HelperView : public NodeUI {
public:
    HelperView() { fileName = "MenuScene/NodeUI/BlackSmithDetailList"; }
    void setModel(const msg::helpinfo& helper, int index) {
        const auto help = HelpConfig::find(helper.type());
        need<Label>("name").setString(helper.role_name());
        // The luck depends on the type of the help. A type without a row in HelpConfig shows " +
        // 0".
        need<Label>("number").setString(" + " + std::to_string(help ? help->lucky.second : 0));
        // Gives every second row a background: 1, 3, 5 and so on, counted from 0.
        need("bg").setVisible(index % 2 == 1);
    }
};

}  // namespace

// Lists the lords who have helped the player's smithy today (帮助记录).
class TerrBlackSmithHelpDetailPanel : public Dialog, public TerrBlackSmithObserver {
public:
    explicit TerrBlackSmithHelpDetailPanel(Args) { fileName = "MenuScene/NodeUI/BlackSmithDetail"; }
    void onGetBuildHelpInfo() override {
        // A copy, since it is shortened and moved away below.
        auto helpers = TerrBuildingTieJiangPu::get().getReceiveHelpList();
        helpers.resize(std::min<size_t>(helpers.size(), TerrPolyMaxHelpTime));
        need<Label>("number").setString(std::to_string(helpers.size()) + "/" + std::to_string(TerrPolyMaxHelpTime));
        auto& list = need<ScrollView>("scrollView");
        showRows<HelperView>(list, std::move(helpers));
        fitToList(*m_csNode, list);
    }

protected:
    void initNode() override {
        onGetBuildHelpInfo();
        observe(TerrBuildingTieJiangPu::get().forge());
        // Requests the current list of helpers and the fortune, which they have raised.
        TerrBuildingTieJiangPu::get().onGetPloyInfoRequest();
    }
};

REGISTER_DIALOG(TerrBlackSmithHelpDetailPanel, "Territory.TerrBlackSmithHelpDetailPanel");
