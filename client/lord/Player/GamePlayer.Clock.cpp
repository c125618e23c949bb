// The server time and the changes that depend on it.

#include "Player/GamePlayer.h"
#include "Hero/HeroManager.h"
#include "Net/Socket.h"
#include "Util/Number.h"
#include "Util/ServerDate.h"
#include "platform/Clock.h"
#include "proto/Player.pb.h"

int64_t GamePlayer::getMilliServerTime() const {
    // After the login, this uses the device time of the last update(), which runs once per frame.
    return (m_isEnterGame && m_deviceTime ? m_deviceTime : Clock::now()) + m_clockOffset;
}

void GamePlayer::setOpenServerTime(int64_t time) { m_openServerTime = Number::toAmount(time); }

int64_t GamePlayer::currentServerDay() const { return serverDay(getServerTime()); }

void GamePlayer::onGameTimeSynRequest() { Socket::instance().send(msg::msgc10202()); }

void GamePlayer::onGameTimeSynNotify(const msg::msgs10202& reply) {
    m_secondsSinceSync = 0;
    m_clockOffset = Number::toAmount(reply.cur_time()) - Clock::now();
    m_mergeServerTime = Number::toAmount(reply.merge_server_time());
}

void GamePlayer::update(float) { m_deviceTime = Clock::now(); }

void GamePlayer::everySecond() {
    constexpr int kSyncInterval = 60;
    if (!Socket::instance().isConnected()) {
        m_secondsSinceSync = 0;
    } else if (++m_secondsSinceSync == kSyncInterval) {
        onGameTimeSynRequest();
    } else if (m_secondsSinceSync >= 2 * kSyncInterval) {
        // No answer for a minute: the server or the connection has failed.
        m_secondsSinceSync = 0;
        Socket::instance().giveUp();
    }
    checkSkinLeftTime();
    // Compares the days instead of waiting for midnight, because seconds are skipped while the game is in the
    // background. The day never goes back, even if the server corrects the clock.
    if (const int64_t today = currentServerDay(); today > m_serverDay) {
        m_serverDay = today;
        notifyObservers(&PlayerObserver::onDayPassed);
        EventDispatcher::instance().dispatcher(day_passed_withoutnet);
    }
    if (!m_mergeAnnounced && getServerTime() > m_mergeServerTime.value_or(0)) {
        m_mergeAnnounced = true;
        notifyObservers(&PlayerObserver::onMergeServer);
        EventDispatcher::instance().dispatcher(merge_server);
    }
}

int GamePlayer::getTimeDay(std::optional<int64_t> time) const {
    if (!time) return 0;
    // 00:00:00 still counts for the previous day.
    const int64_t passed = getServerTime() - serverMidnight(*time);
    return static_cast<int>((passed + kDaySeconds - 1) / kDaySeconds);
}
