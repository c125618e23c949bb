#pragma once

class BaseItemModel;

// Whether something that nobody wears would fill an empty place or better what is worn there, by the strongest heroes
// or the lord, or goes into the next star of what is worn; of a hero's pieces, whether he could still take some. Only
// as many are useful as there are places for, the best first. By itself the game melts none of it.
bool isStillUseful(const BaseItemModel& item);
