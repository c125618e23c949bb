#include "EventBook/ActivityTrailer.h"
#include "WarWeek/EntrantManager.h"

// Registers the times of the weekly wars for the event book (事件簿).

namespace {

TrailerWindow windowOf(const char* check, GameMapType war) {
    return {check, [war] { return EntrantManager::getEventBookPreviewTime(war); }};
}
const TrailerWindow legion = windowOf("legion", GameMapType::kLegionMap);
const TrailerWindow emperor = windowOf("emperor", GameMapType::kEmperorMap);
const TrailerWindow rescue = windowOf("rescue", GameMapType::kRescueMap);

}  // namespace
