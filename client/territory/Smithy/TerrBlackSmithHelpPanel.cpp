/*
 * Lists the lords who ask for help and lets the player help one of them or all at once. The taps
 * only send requests; the observer callbacks show the outcome. After helping one lord the dialog
 * stays open with a refreshed list, after helping all it closes. The list is read from m_build on
 * each refresh, so the panel keeps no copy of it.
 */
#include <nlohmann/json.hpp>

#include "Dialog.h"
#include "Looks/PlayerPictures.h"
#include "NodeUI.h"
#include "Serialize.h"
#include "Smithy/TerrBuildingTieJiangPu.h"
#include "UI/ShowRows.h"
#include "Util/NodeUtil.h"
#include "platform/ScrollView.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"

namespace {

class AskerView : public NodeUI {
public:
    AskerView() { fileName = "MenuScene/NodeUI/BlackSmithFriend"; }
    void initNode() override {
        // Reads m_asker when tapped, so the request is for the lord whom setModel() set last.
        need("button").onTap([this] { TerrBuildingTieJiangPu::get().onHelpForAccerlationRequest(m_asker); });
        need("icon").onTap([this] { g_scene->openDialog("RoleInfoPanel", {{"id", m_asker.role_id()}}); });
    }
    void setModel(const msg::helpinfo& asker) {
        m_asker = asker;
        const bool isFriend = asker.type() == static_cast<int>(SmithHelp::kFriend);
        need<Label>("name").setString(asker.role_name() + Serialize::text(isFriend ? "Smith_friend" : "Smith_comrade"));
        setPlayerIconNodeImage(need<Sprite>("icon"), static_cast<int>(asker.icon()), asker.role_name());
    }

private:
    msg::helpinfo m_asker;
};

}  // namespace

// Lists the lords who ask for help with their smithy (求助).
class TerrBlackSmithHelpPanel : public Dialog, public TerrBlackSmithObserver {
public:
    explicit TerrBlackSmithHelpPanel(Args) { fileName = "MenuScene/NodeUI/BlackSmithHelpList"; }
    // Only this callback fits the dialog to its list. After a single help the rows are refreshed
    // without it.
    void onGetBuildHelpInfo() override {
        refresh();
        fitToList(*m_csNode, need<ScrollView>("scrollView"));
    }
    void onPolyHelpOne() override {
        g_scene->showTipByKey("Smith_helped");
        refresh();
    }
    void onPolyHelpAll() override {
        g_scene->showTipByKey("Smith_helped");
        close();
    }

protected:
    void initNode() override {
        need("helpbutton").onTap([this] {
            // The button only looks disabled when nobody asks, so a tap can still get here and
            // needs an answer.
            if (m_build.getNeedHelpList().empty())
                g_scene->showTipByKey("Smith_nobodyAsks");
            else
                m_build.onPolyHelpAllRequest();
        });
        onGetBuildHelpInfo();
        observe(m_build.forge());
        m_build.onGetHelpInfoRequest();
        // Requests the list again on closing, so that m_build doesn't keep the one from before the
        // player's help.
        addCloseCallback([this](Dialog&) { m_build.onGetHelpInfoRequest(); });
    }

private:
    void refresh() {
        const auto& asking = m_build.getNeedHelpList();
        showRows<AskerView>(need("scrollView"), asking);
        need<Button>("helpbutton").setEnabledLook(!asking.empty());
    }
    TerrBuildingTieJiangPu& m_build = TerrBuildingTieJiangPu::get();
};

REGISTER_DIALOG(TerrBlackSmithHelpPanel, "Territory.TerrBlackSmithHelpPanel");
