/*
 * Shows one team of the list through the data of its leader, with a button whose text and look
 * follow from getButtonState(). setModel() stores just the team's id, and the team is looked up
 * again whenever it is needed. When the player applies to this team, the notification updates only
 * the button, which then counts down with its own timer until a new application is possible.
 */
#include "EmperorWar/KingWarTeamItemView.h"

#include "EmperorWar/KingWarData.h"
#include "EmperorWar/KingWarTeamInfoPanel.h"
#include "Looks/PlayerPictures.h"
#include "Player/SecondsUntil.h"
#include "Serialize.h"
#include "UI/ViewUtil.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"

namespace {
constexpr int kApplyInterval = 10;  // seconds between two applications to the same team
// After an application at second 1000, the wait ends at 1010, so at 1004 there are 6 seconds left.
int64_t getApplyCd(const KingWarTeamModel& team) { return secondsUntil(team.getLastApplyTime() + kApplyInterval); }
}  // namespace

const KingWarTeamModel* KingWarTeamItemView::getTeam() const { return emperorWar().getTeam(m_teamId); }

void KingWarTeamItemView::initNode() {
    need("button").onTap([this] {
        // Asks for the state at the time of the tap, so a tap during the countdown does nothing.
        if (getButtonState() != ButtonState::kRequest) g_scene->openDialog<KingWarTeamInfoPanel>({.teamId = m_teamId});
    });
}

void KingWarTeamItemView::refreshNode() {
    observe(EntrantManager::instance());
    refresh();
}

void KingWarTeamItemView::setModel(int64_t teamId) {
    m_teamId = teamId;
    refresh();
}

void KingWarTeamItemView::onKingWarApplyTeamRequest(int64_t teamId) {
    if (teamId == m_teamId) refreshButton();
}

void KingWarTeamItemView::refresh() {
    const KingWarTeamModel* team = getTeam();
    // Without a team or members, the view keeps its previous content. front() below needs at least
    // one member.
    if (!team || team->getMemberList().empty()) return;
    // The first member stands for the whole team here, so this relies on the leader being at the
    // front.
    const KingWarRole& leader = team->getMemberList().front();
    auto& icon = need<Sprite>("icon");
    setPlayerIconNodeImage(icon, leader.icon, leader.name);
    setPlayerEffectNodeTo(icon, leader.effect);
    icon.setGray(team->getIsOut());
    need<Label>("level").setString(std::to_string(leader.level));
    // A rank of 0 counts as unranked. Ranks 1 to 3 get the color A2, while rank 4 and unranked
    // leaders get A0.
    const bool isRanked = leader.loongRank > 0;
    need<Label>("loong").setString(isRanked ? std::to_string(leader.loongRank) : Serialize::text("Arena_unranked"));
    need<Label>("loong").setColorId(isRanked && leader.loongRank <= 3 ? "A2" : "A0");
    need("free").setVisible(team->isHasPos());
    need("full").setVisible(!team->isHasPos());
    need<Label>("free.count")
        .setString(Serialize::fill("%d/%d", team->getCurMemberNum(), KingWarTeamModel::kMaxMemberNum));
    need<Label>("name").setString(leader.name);
    need<Label>("name").setColorId(team->getIsMyTeam() ? "G2" : "A0");
    need<Label>("area").setString(leader.getAreaName());
    ViewUtil::shrinkToWidth(need("area"), getContentSize().width - 8);
    need("own").setVisible(team->getIsMyTeam());
    need("frame").setVisible(team->getIsMyTeam());
    refreshButton();
}

KingWarTeamItemView::ButtonState KingWarTeamItemView::getButtonState() const {
    const KingWarTeamModel* team = getTeam();
    if (!team) return ButtonState::kInfo;
    // kRequest needs both an application to this team and remaining time. When the time is over,
    // the state goes back to kApply.
    if (emperorWar().isCanApply(*team))
        return team->getIsApply() && getApplyCd(*team) > 0 ? ButtonState::kRequest : ButtonState::kApply;
    // A defeated team is marked as such only during the fights; at other times its button is the
    // plain kInfo.
    return emperorWar().getState() == KingWarBtnState::kFight && team->getIsOut() ? ButtonState::kOut
                                                                                  : ButtonState::kInfo;
}

void KingWarTeamItemView::refreshButton() {
    const ButtonState state = getButtonState();
    auto& button = need<Button>("button");
    button.setKind(state == ButtonState::kApply ? Button::Kind::Secondary : Button::Kind::Quiet);
    button.setEnabledLook(state != ButtonState::kRequest);
    if (state != ButtonState::kRequest) {
        // Indexed by the value of ButtonState, so the order must match the enum. The empty text
        // belongs to kRequest, which doesn't get here.
        constexpr const char* kTexts[] = {"KingWar_look", "KingWar_apply", "", "KingWar_out"};
        return button.setString(Serialize::text(kTexts[static_cast<size_t>(state)]));
    }
    // The team exists here, because getButtonState() returns kInfo without one.
    button.setString(Serialize::format("invite_wait", getApplyCd(*getTeam())));
    setTimer(1, [this] { refreshButton(); }, "apply");
}
