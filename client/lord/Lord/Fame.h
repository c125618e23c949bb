#pragma once

// True if the lord's fame (名望) and his own level are high enough for the next fame level.
bool mingWangIsCanUp();
