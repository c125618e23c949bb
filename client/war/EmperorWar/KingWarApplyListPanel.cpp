/*
 * Lists the lords who want to join the player's team and lets him accept or refuse each one. A row
 * sends the decision to EntrantManager with the lord's id and doesn't change the list itself. The
 * panel reads the applications again after each reply or team change, so a row disappears once the
 * team's data no longer contains it.
 */
#include "Dialog.h"
#include "EmperorWar/KingWarData.h"
#include "Match/MatchTier.h"
#include "NodeView.h"
#include "Serialize.h"
#include "UI/RankPageListLayer.h"
#include "UI/ShowRows.h"
#include "Util/NodeUtil.h"
#include "WarWeek/EntrantManager.h"
#include "platform/Label.h"

namespace {

// A lord who has applied to join the player's team.
class KingWarApplyListItemView : public NodeView {
public:
    KingWarApplyListItemView() { fileName = "MenuScene/NodeUI/FamiltApplyListItem"; }
    void setModel(const KingWarRole& role) {
        m_id = role.id;
        need<Label>("name.text").setString(role.name);
        need<Label>("level").setString("Lv." + std::to_string(role.level));
        MatchTier::show(*this, role.rankLv);
    }

protected:
    void initNode() override {
        // The handlers read m_id when they are tapped, so they follow the lord that setModel() set
        // last.
        need("name").onTap([this] { g_scene->openDialog("Player.RoleInfoPanel", {{"id", m_id}}); });
        onDecision(need("accept"), [this] { accept(); });
        onDecision(need("refuse"), [this] { EntrantManager::instance().onKingWarDisposeApplyRequest(m_id, false); });
    }

private:
    void accept() {
        const KingWarTeamModel* team = emperorWar().getMyTeam();
        // Stops only if the team is known to be full, that is, with three members. If the team
        // isn't in the data, the request is still sent.
        if (team && !team->isHasPos()) {
            g_scene->showTipByKey("KingWar_isFull");
            return;
        }
        EntrantManager::instance().onKingWarDisposeApplyRequest(m_id, true);
    }
    int64_t m_id = 0;
};

}  // namespace

// The applications for the team that the player leads (申请列表).
class KingWarApplyListPanel : public Dialog, public EntrantObserver {
public:
    KingWarApplyListPanel() { fileName = "MenuScene/NodeUI/KingWarApplyList"; }
    void initNode() override {
        observe(EntrantManager::instance());
        refresh();
    }

    void onKingWarInfoReply() override { refresh(); }
    void onKingWarDisposeApplyReply() override { refresh(); }
    void onKingWarTeamChange(int64_t) override { refresh(); }

private:
    void refresh() {
        const KingWarTeamModel* team = emperorWar().getMyTeam();
        // Without a team, an empty list replaces the former applications.
        showRows<KingWarApplyListItemView>(need("tray.list"),
                                           team ? team->getRequestList() : std::vector<KingWarRole>());
    }
};
REGISTER_DIALOG(KingWarApplyListPanel, "LegionEntrant.KingWarApplyListPanel");
