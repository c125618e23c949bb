#pragma once

class BaseItemModel;

// Whether something that nobody wears would fill an empty place or better what is worn there, by the strongest heroes
// or the lord; of a hero's pieces, whether he could still take some. By itself the game melts none of it.
bool isStillUseful(const BaseItemModel& item);
