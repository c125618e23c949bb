/*
 * Fills a dialog with the player's season results in two stages. initNode writes the season and
 * its end date from MatchManager and sends a request. The figures follow when onGetSeasonInfo
 * receives the answer.
 */
#include "Match/MatchSeasonPanel.h"

#include "Elements/Rows.h"
#include "Match/MatchManager.h"
#include "Serialize.h"
#include "Util/TimeText.h"
#include "platform/Label.h"
#include "proto/Player.pb.h"

REGISTER_DIALOG(MatchSeasonPanel, "Match.MatchSeasonPanel");

void MatchSeasonPanel::initNode() {
    const MatchManager& match = MatchManager::instance();
    need<Label>("season").setString(Serialize::format("Match_season", match.getSeasonId()));
    need<Label>("end").setString(formatDate(Serialize::text("Match_seasonEnd"), match.getSeasonEndTime()));
    need("handle").onTap([this] { close(); });
    // Observing starts before the request, so the answer finds this dialog listening.
    observe(GamePlayer::instance());
    GamePlayer::instance().onGetSeasonInfoRequest();
}

void MatchSeasonPanel::onGetSeasonInfo(const msg::msgseasoninfo& info) {
    const auto show = [this](const char* row, const std::string& value) { need<Fact>(row).setValue(value); };
    show("score", std::to_string(info.score()));
    show("counts",
         std::to_string(info.kill()) + "/" + std::to_string(info.assist()) + "/" + std::to_string(info.city_num()));
    show("matches", std::to_string(info.match_num()));
    show("wins", std::to_string(info.win_num()));
    // 3 wins in 8 matches give 37.50%. The check avoids a division by zero before the first match,
    // and 100.0 keeps the fraction that an integer division would lose.
    const double rate = info.match_num() > 0 ? 100.0 * info.win_num() / info.match_num() : 0;
    show("rate", Serialize::fill("%.2f%%", rate));
    show("streak", std::to_string(info.max_continue_win_num()));
    show("lord", std::to_string(info.master_win_num()));
}
