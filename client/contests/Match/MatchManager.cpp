#include "Match/MatchManager.h"

#include <algorithm>
#include <utility>

#include "LegionEntrant/EntrantManager.h"
#include "Match/MatchingConfig.h"
#include "Metadatas/Table.h"
#include "Net/Socket.h"
#include "Player/GamePlayer.h"
#include "Player/InitData.h"
#include "Scene.h"
#include "Serialize.h"
#include "Util/Number.h"
#include "proto/Match.pb.h"

REGISTER_TABLE(MatchingConfig);

MatchManager::MatchManager() {
    listen(init_data_finish, &MatchManager::onGetMatchInfoRequest);
    listen(&MatchManager::onGetMatchInfoReply);
}

void MatchManager::onGetMatchInfoRequest() { Socket::instance().send(msg::msgc11200()); }

void MatchManager::onGetMatchInfoReply(const msg::msgs11200& reply) {
    m_rankLv = Number::toCount(reply.rank_level());
    const int old = std::exchange(m_maxRankLvInHistory, Number::toCount(reply.max_rank_level()));
    if (old > 0 && m_maxRankLvInHistory > old) EventDispatcher::instance().dispatcher(rank_level_history_change, old);
}

int MatchManager::getRankLv() const { return std::min(m_rankLv, kMaxMatchRankLv); }
int MatchManager::getMaxRankLvInHistory() const { return std::min(m_maxRankLvInHistory, kMaxMatchRankLv); }

std::string MatchManager::getRankName() const {
    const MatchingConfig* row = MatchingConfig::find(std::max(1, getRankLv()));
    return row ? row->rank_level : "";
}

int MatchManager::getHeroResetOpenRankLv() const {
    const auto& rows = MatchingConfig::rows();
    const auto open = std::ranges::find_if(rows, [](const MatchingConfig& row) { return row.reset > 0; });
    return open == rows.end() ? 1 : open->id;
}

bool MatchManager::checkKingWar() const {
    const char* reason = GamePlayer::instance().isInKingMap()         ? "Match_inKingWar"
                         : EntrantManager::instance().isJoinKingWar() ? "Match_joinedKingWar"
                                                                      : nullptr;
    if (reason) g_scene->showTips(Serialize::text(reason));
    return !reason;
}
