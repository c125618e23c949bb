/*
 * Looks a war's run up in PlayTypeConfig to tell its map and phase, with neutral answers when the
 * table has no such row.
 */
#include "LegionEntrant/WarData.h"

#include "LegionEntrant/PlayTypeConfig.h"
#include "Player/SecondsUntil.h"

GameMapType WarData::getMapType() const {
    const PlayTypeConfig* row = PlayTypeConfig::find(m_run.playType);
    return row ? row->map_type : GameMapType::kNone;
}

WarPhase WarData::getPhase() const {
    const GamePlayer& player = GamePlayer::instance();
    const PlayTypeConfig* row = PlayTypeConfig::find(m_run.playType);
    // At server time 1000 the phase is worked out for 999, one second behind the clock.
    return row ? WarCalendar::phaseOf(*row, player.getOpenServerTime(), player.getServerTime() - 1) : WarPhase();
}

int64_t WarData::getStateLeftTime() const { return secondsUntil(getStateEndTime()); }
