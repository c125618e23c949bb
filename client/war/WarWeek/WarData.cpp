#include "WarWeek/WarData.h"

#include "Player/SecondsUntil.h"
#include "shared/war/PlayTypeConfig.h"

GameMapType WarData::getMapType() const {
    const auto row = PlayTypeConfig::find(m_run.playType);
    return row ? row->map_type : GameMapType::kNone;
}

int64_t WarData::now() { return serverTime() - 1; }

WarRun WarData::currentRun(int playType) {
    const auto row = PlayTypeConfig::find(playType);
    return {playType, row ? WarCalendar::previewOf(*row, GamePlayer::instance().getOpenServerTime(), now()) : 0};
}

WarPhase WarData::getPhase() const {
    const auto row = PlayTypeConfig::find(m_run.playType);
    return row ? WarCalendar::phaseOf(*row, GamePlayer::instance().getOpenServerTime(), now()) : WarPhase();
}

int64_t WarData::getStateLeftTime() const { return secondsUntil(getStateEndTime()); }
