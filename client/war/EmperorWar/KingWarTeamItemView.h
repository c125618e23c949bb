#pragma once

#include "NodeView.h"
#include "WarWeek/EntrantManager.h"

class KingWarTeamModel;

// An entry in the list of teams, with the team's leader. The button opens the team's dialog, but not while it shows a
// countdown after the player's application.
class KingWarTeamItemView : public NodeView, public EntrantObserver {
public:
    KingWarTeamItemView() { fileName = "MenuScene/NodeUI/KingWarTeamItem"; }
    void setModel(int64_t teamId);

    void onKingWarApplyTeamRequest(int64_t teamId) override;

protected:
    void initNode() override;
    void refreshNode() override;

private:
    enum class ButtonState {
        kInfo,
        kApply,
        kRequest,  // the player has applied less than ten seconds ago
        kOut       // the team has been defeated
    };
    ButtonState getButtonState() const;
    const KingWarTeamModel* getTeam() const;
    void refresh();
    void refreshButton();

    int64_t m_teamId = 0;
};
