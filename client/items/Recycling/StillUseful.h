#pragma once

class BaseItemModel;

// True if the player should keep an item that no hero wears. This is the case if one of the strongest heroes or the
// lord could wear it in an empty slot or instead of a worse item, or if a worn item needs it for the next star.
// Fragments of a hero are useful while he can still use some. If there are more copies than slots, only the best copies
// are useful. The automatic choice for decomposing skips useful items.
bool isStillUseful(const BaseItemModel& item);
