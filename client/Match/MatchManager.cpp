/*
 * Requests the match data once init_data_finish is dispatched, and blocks touches until the reply
 * with the same number arrives.
 */
#include "Match/MatchManager.h"

#include "Net/Socket.h"
#include "Player/InitData.h"
#include "Serialize.h"
#include "proto/Match.pb.h"

MatchManager::MatchManager() { listen(init_data_finish, &MatchManager::onGetMatchInfoRequest); }

void MatchManager::onGetMatchInfoRequest() { Socket::instance().sendAndLock(msg::msgc11200()); }

std::string MatchManager::getRankName() const { return Serialize::text("Match_rank_1"); }
