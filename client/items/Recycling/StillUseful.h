#pragma once

class BaseItemModel;

// True if the player should keep an item that no hero wears, for example because it is better than what one of the
// strongest heroes wears, or because a worn item needs it for the next star. The automatic choice for decomposing skips
// such items.
bool isStillUseful(const BaseItemModel& item);
