/*
 * Chooses which of the player's teams the strip stands for, a match room or one of the warfare
 * teams, and shows its name, its members and whether it fights. The strip and a tap on it use the
 * same choice, isMatchFirst() and then currentTeam(), so the tap opens what the strip shows.
 * Besides that, a timer waits for the end of the next fight and then queues the replay through
 * PopDialogManager.
 */
#include "Home/HomeTeamView.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "Buildings/TerrBuildManager.h"
#include "Match/RoomViews.h"
#include "Player/SecondsUntil.h"
#include "Serialize.h"
#include "UI/PopDialogManager.h"
#include "Util/FindIn.h"
#include "platform/Label.h"
#include "shared/campaigns/TeamCampaignConfig.h"

namespace {

// The order matters for ties: max_element returns the first of several equal maxima, so a war team
// with three members wins against a tower team with three.
constexpr TeamType kTypes[] = {TeamType::kWarTeam, TeamType::kTowerTeam, TeamType::kWarTowerTeam};
size_t peopleIn(TeamType type) {
    const WarfareManager& rooms = WarfareManager::instance();
    // A type without a team counts as 0 members, and getMyTeam() is only dereferenced after
    // hasTeam() is true.
    return rooms.hasTeam(type) ? rooms.getMyTeam(type)->roles.size() : 0;
}

// Returns the team with the most members.
std::optional<TeamType> currentTeam() {
    const TeamType type = *std::ranges::max_element(kTypes, {}, peopleIn);
    return peopleIn(type) > 0 ? std::optional(type) : std::nullopt;
}
bool isMatchFirst() {
    const MatchManager& match = MatchManager::instance();
    const auto type = currentTeam();
    // A match room also wins a tie: with three people in each, the room is shown. The check of
    // `type` must stand before peopleIn(), because it guards the dereference.
    return match.isInRoom() && (!type || match.getRoom()->getRoleList().size() >= peopleIn(*type));
}

bool isComplete(TeamType type, const WarfareTeam& team) {
    // Fights against a bandit chief or a beast don't need a full team, so a team for them never counts as complete.
    const bool isForFewerToo =
        type == TeamType::kWarTeam && !team.isFor(WarfareType::kForTwo) && !team.isFor(WarfareType::kForThree);
    // ssize gives a signed number for the comparison with the places. A team counts as complete
    // from the moment all places are taken, so 3 of 5 isn't enough.
    return !isForFewerToo && std::ssize(team.roles) >= placesIn(type, team.copyId);
}

void openTeam() {
    if (isMatchFirst()) {
        g_scene->openDialog("Match.BuildRoomPanel");
        return;
    }
    const auto type = currentTeam();
    if (!type) return g_scene->showTipByKey("Home_noTeam");
    // If the drill ground has more rewards to win, opens its dialog first. The player sees it when he closes the page
    // of the team.
    TerrBuild* ground = TerrBuildManager::instance().getBuildByType(TerrBuildType::kJiaoChang);
    if (type == TeamType::kWarTeam && ground && ground->getHelpListCount() > 0) ground->onHelpFuncionEvent();
    TeamKind::openPage(*type);
}

// Shows the fights of the player's teams on the home screen, when no dialog is open.
void showBattles() {
    PopDialogManager::instance().addPopDialog({
        .name = "TeamBattle",
        .func = []() -> Dialog* {
            // Loads the cached fights of all three types. The null result means that this entry
            // has no dialog of its own.
            for (const TeamType type : kTypes) WarfareManager::instance().loadCacheBattle(type);
            return nullptr;
        },
        .scenes = {"MenuScene"},
        .onlyone = true,
        .bCheck = true,
    });
}

}  // namespace

void HomeTeamView::onEnter() {
    observe(WarfareManager::instance());
    observe(MatchManager::instance());
    m_strip.need("bg5").onTap(openTeam);
    m_strip.need("bg6").onTap([this] { fold(); });
    refreshCopyAchieve();
    // Also covers a fight that ended before this view was entered, because a time that has passed
    // leads straight to showBattles().
    waitForBattle();
}

void HomeTeamView::fold() {
    const bool visible = !m_strip.need("bg5").isVisible();
    m_strip.need("bg5").setVisible(visible);
    m_strip.need("text_0").setVisible(visible);
    refreshCopyAchieve();
}

void HomeTeamView::refreshCopyAchieve() {
    const auto type = currentTeam();
    const bool isInMatch = isMatchFirst();
    m_strip.setVisible(isInMatch || type);
    if (isInMatch) {
        const MatchRoom& room = mustExist(MatchManager::instance().getRoom());
        const int people = static_cast<int>(room.getRoleList().size());
        const int seats = matchTeamSeats(room.getRelationType());
        // A room is never shown as fighting, hence the false. It is ready when the people match
        // the seats exactly.
        show(matchTeamName(room.getRelationType()), people, seats, people == seats, false);
    } else if (type) {
        const WarfareTeam& team = mustExist(WarfareManager::instance().getMyTeam(*type));
        // A state that isn't empty counts as a fight in progress.
        show(team.getWarFullName(), static_cast<int>(team.roles.size()), placesIn(*type, team.copyId),
             isComplete(*type, team), !WarfareManager::instance().getNowWarState().empty());
    }
}

void HomeTeamView::show(const std::string& name, int people, int places, bool isComplete, bool isFighting) {
    const bool isUnfolded = m_strip.need("bg5").isVisible();
    m_strip.need<Label>("text_0").setString(name);
    m_strip.need<Label>("roleNum").setString(std::to_string(people) + "/" + std::to_string(places));
    // The member count and the fight sign share one condition with opposite signs, so at most one
    // of them is visible. A folded strip shows neither, only `folded`.
    m_strip.need("roleNum").setVisible(isUnfolded && !isFighting);
    m_strip.need("zhandou").setVisible(isUnfolded && isFighting);
    m_strip.need("ready").setVisible(isUnfolded && isComplete);
    m_strip.need("folded").setVisible(!isUnfolded);
}

void HomeTeamView::waitForBattle() {
    const auto end = WarfareManager::instance().getNextBattleTime();
    if (!end) return;
    const int64_t left = secondsUntil(*end);
    if (left <= 0) return showBattles();
    // The timer calls this method again instead of showBattles(), so the end is read anew. If it
    // has moved from 30 to 50 seconds ahead, the view waits 20 more seconds before it shows the
    // fight.
    setTimer(static_cast<float>(left), [this] { waitForBattle(); }, "battle");
}
