/*
 * Lists the lords who have asked for help with their smithies and lets the player help one of them
 * or all at once. The list belongs to TerrBuildingTieJiangPu: taps send requests to it, and its
 * forge observers tell the dialog when to rebuild the rows.
 */
#include "Dialog.h"
#include "Player/PlayerPictures.h"
#include "Serialize.h"
#include "Territory/TerrBuildingTieJiangPu.h"
#include "UI/ShowRows.h"
#include "platform/Label.h"
#include "platform/Sprite.h"

namespace {

class HelpInfoItemView : public View {
public:
    HelpInfoItemView() {}
    void init() override {
        View::init();
        loadLayout("MenuScene/NodeUI/BlackSmithFriend");
        // The asker is read at the tap, so the request goes to the one whom setModel() stored
        // last.
        need("button").onTap([this] { TerrBuildingTieJiangPu::get().onHelpForAccerlationRequest(m_asker); });
    }
    void setModel(const msg::helpinfo& asker) {
        m_asker = asker;
        // Any type other than kFriend is labelled as a comrade.
        const bool isFriend = asker.type() == static_cast<int>(SmithHelp::kFriend);
        need<Label>("name").setString(asker.role_name() + Serialize::text(isFriend ? "Smith_friend" : "Smith_comrade"));
        setPlayerIconNodeImage(need<Sprite>("icon"), static_cast<int>(asker.icon()));
    }

private:
    msg::helpinfo m_asker;
};

}  // namespace

// Who has asked the player to help his smithy.
class TerrBlackSmithHelpPanel : public Dialog, public TerrBlackSmithObserver {
public:
    explicit TerrBlackSmithHelpPanel(Args) { fileName = "MenuScene/NodeUI/BlackSmithHelpList"; }
    void onGetBuildHelpInfo() override { refresh(); }
    void onPolyHelpOne() override {
        g_scene->showTips(Serialize::text("Smith_helped"));
        refresh();
    }
    // Unlike help for a single lord, which leaves the dialog open for the next one, this closes
    // it.
    void onPolyHelpAll() override {
        g_scene->showTips(Serialize::text("Smith_helped"));
        close();
    }

protected:
    void initNode() override {
        need("helpbutton").onTap([this] {
            if (m_build.getNeedHelpList().empty())
                g_scene->showTips(Serialize::text("Smith_nobodyAsks"));
            else
                m_build.onPolyHelpAllRequest();
        });
        refresh();
        // Observing comes before the request, so that the reply can't be missed. Until then the
        // rows show the list that the building already holds.
        observe(m_build.forge());
        m_build.onGetHelpInfoRequest();
        // The building's getHelpListCount() counts the same list, so it is requested again on
        // closing.
        addCloseCallback([this](Dialog&) { m_build.onGetHelpInfoRequest(); });
    }

private:
    void refresh() { showRows<HelpInfoItemView>(need("scrollView"), m_build.getNeedHelpList()); }
    TerrBuildingTieJiangPu& m_build = TerrBuildingTieJiangPu::get();
};

REGISTER_DIALOG(TerrBlackSmithHelpPanel, "Territory.TerrBlackSmithHelpPanel");
