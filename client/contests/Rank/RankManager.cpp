/*
 * Asks the server for parts of rankings and hands each reply to the purpose it was asked for.
 * ask() records every request in m_asks; onGetRankInfoReply() finds the record by type, server and
 * first place, removes it and branches on the asker. Pages and own rows go into m_boards and then
 * to the observers, while the other two kinds are only passed on. A reply without a record is
 * ignored.
 */
#include "Rank/RankManager.h"

#include <algorithm>
#include <utility>

#include "Login/LoginManager.h"
#include "Net/Socket.h"

namespace {
constexpr int kPageSize = 10;

int serverIdOf(bool isAll) {
    const auto server = LoginManager::instance().getLoginServer();
    // The number 0 stands for all servers, and is also sent if no login server is known.
    return isAll || !server ? 0 : server->getId();
}
}  // namespace

RankManager::RankManager() {
    listen(&RankManager::onGetRankInfoReply);
    // A page request that stayed recorded without a reply would block all further pages of its
    // board.
    listen(connect_lost, [this] { m_asks.clear(); });
}

void RankManager::clearInfo() {
    m_boards.clear();
    // These records must go together with the boards, because their replies look the board up with
    // at(), which throws if it is missing. The other two askers use no board and keep waiting.
    std::erase_if(m_asks, [](const Ask& ask) { return ask.asker == Asker::kPage || ask.asker == Asker::kSelf; });
}

const RankBoard& RankManager::getBoard(RankType type, bool isAll) {
    // Creates an empty board on first use and leaves an existing one as it is. References into the
    // map stay valid when other boards are added.
    return m_boards.try_emplace({type, isAll}, RankBoard{.type = type, .isAll = isAll}).first->second;
}

void RankManager::ask(Asker asker, RankType type, bool isAll, int first, int last) {
    const int serverId = serverIdOf(isAll);
    m_asks.push_back({asker, type, isAll, serverId, first});
    Socket::instance().send<msg::msgc11600>([&](auto& request) {
        request.set_start_index(first);
        request.set_end_index(last);
        request.set_server_id(serverId);
        request.set_type(static_cast<int>(type));
    });
}

void RankManager::onGetRankInfoRequest(RankType type, bool isAll) {
    const RankBoard& board = getBoard(type, isAll);
    const bool isAsked = std::ranges::any_of(
        m_asks, [&](const Ask& ask) { return ask.asker == Asker::kPage && ask.type == type && ask.isAll == isAll; });
    if (isAsked || board.isComplete) return;
    // Places count from 1: with 20 rows loaded, this asks for 21 to 30.
    const int first = static_cast<int>(board.rows.size()) + 1;
    ask(Asker::kPage, type, isAll, first, first + kPageSize - 1);
}

void RankManager::onGetRankListRequest(bool isAll) {
    constexpr int kPlaces = 50;
    ask(Asker::kList, RankType::Office, isAll, 1, kPlaces);
}
void RankManager::onThroneRankRequest() {
    constexpr int kPlaces = 30;
    ask(Asker::kThrone, RankType::Office, false, 1, kPlaces);
}

void RankManager::onGetRankInfoReply(const msg::msgs11600& reply) {
    const auto found = std::ranges::find_if(m_asks, [&](const Ask& ask) {
        return static_cast<int>(ask.type) == reply.type() && ask.serverId == reply.server_id() &&
               ask.first == reply.start_index();
    });
    if (found == m_asks.end()) return;
    // Copied, because erase() invalidates the iterator.
    const Ask ask = *found;
    m_asks.erase(found);
    if (ask.asker == Asker::kList) return notifyObservers(&RankObserver::onGetRankListInfo, reply);
    if (ask.asker == Asker::kThrone) return EventDispatcher::instance().dispatcher(throne_rank_info, reply);
    RankBoard& board = m_boards.at({ask.type, ask.isAll});
    if (ask.asker == Asker::kPage)
        addPage(board, reply);
    else if (!reply.rank_list().empty())
        board.selfRow = reply.rank_list(0);
    notifyObservers(&RankObserver::onGetRankInfo, board);
}

void RankManager::addPage(RankBoard& board, const msg::msgs11600& reply) {
    board.rows.insert(board.rows.end(), reply.rank_list().begin(), reply.rank_list().end());
    // Only an empty page ends the ranking, so a last page of 4 rows is followed by one more
    // request.
    board.isComplete = reply.rank_list().empty();
    const int old = std::exchange(board.selfRank, std::max(0, reply.self_rank()));
    const auto place = static_cast<size_t>(board.selfRank);
    // A row kept for the old rank would no longer fit the new one.
    if (board.selfRank != old) board.selfRow.reset();
    if (place == 0 || board.selfRow) return;
    // With 10 rows loaded, rank 7 is taken from rows[6], while rank 250 is requested alone, as 250
    // to 250.
    if (place <= board.rows.size())
        board.selfRow = board.rows[place - 1];
    else
        ask(Asker::kSelf, board.type, board.isAll, board.selfRank, board.selfRank);
}
