/*
 * Asks the player whether he wants to join the team that a chat invitation names. The constructor
 * reads the sender's data and the team id from the JSON with fallbacks for missing fields, and
 * works out the level that this kind of team needs. On consent, onSure() checks that level and the
 * player's own team, then either sends the request to join or shows a tip.
 */
#include <nlohmann/json.hpp>

#include <cstdlib>

#include "DrillGround/WarfareManager.h"
#include "Invite/InvitePopPanel.h"
#include "Player/GamePlayer.h"
#include "RiverTower/TowerManager.h"
#include "Serialize.h"
#include "Util/Record.h"
#include "shared/campaigns/TeamCampaignConfig.h"

// An invitation from the chat into another lord's room. Its data can come from another player's client, so it can be
// malformed.
class InviteWarfarePopPanel : public InvitePopPanel {
public:
    struct Args {
        nlohmann::json teamInfo = nlohmann::json::object();
        TeamType teamType = TeamType::kWarTeam;
        int time = 30;
        FIELDS(teamInfo, teamType, time);
    };
    explicit InviteWarfarePopPanel(const Args& args)
        : InvitePopPanel({.name = Record::textOr(args.teamInfo, "roleName"),
                          .level = Record::valueOr(args.teamInfo, "level", 0),
                          .icon = Record::valueOr(args.teamInfo, "icon", 0),
                          .rankLv = Record::valueOr(args.teamInfo, "rank", 0),
                          .inviteText = Serialize::format("Warfare_invitation", warNameIn(args.teamInfo)),
                          .time = args.time}),
          m_teamId(std::strtoll(Record::textOr(args.teamInfo, "team_id").c_str(), nullptr, 10)),
          m_type(args.teamType),
          m_openLevel(openLevelOf(args)) {}

protected:
    void onSure() override {
        // A player who is alone in his room can join another one.
        const WarfareTeam* own = WarfareManager::instance().getMyTeam(m_type);
        // The level comes first, so its tip wins if both checks fail. With an own room of one role
        // and a different id, the request is sent; the same id or a second role prevents it.
        if (GamePlayer::instance().getLevel() < m_openLevel)
            g_scene->showTips(Serialize::format("Warfare_level", m_openLevel));
        else if (own && (own->id == m_teamId || own->roles.size() > 1))
            g_scene->showTipByKey("Robber_otherTeam");
        else
            WarfareManager::instance().onJoinTeamRequest(m_teamId, m_type);
        // Closes after a refusal too, so the player needs a new invitation for another try.
        close();
    }
    void onRefuse() override { close(); }

private:
    static int openLevelOf(const Args& args) {
        if (args.teamType == TeamType::kTowerTeam) return TowerManager::getOpenLevel();
        const int id = Record::valueOr(args.teamInfo, "copy_id", 0);
        // Only war teams have a row in this table. For other types and unknown copy ids the level
        // is 0.
        const auto row = args.teamType == TeamType::kWarTeam ? TeamCampaignConfig::find(id) : nullptr;
        return row ? row->open_level : 0;
    }

    // Arrives as text. strtoll() doesn't throw and gives 0 if the text doesn't begin with a
    // number.
    const int64_t m_teamId;
    const TeamType m_type;
    const int m_openLevel;
};
REGISTER_DIALOG(InviteWarfarePopPanel, "Warfare.InviteWarfarePopPanel");
