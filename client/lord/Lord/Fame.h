#pragma once

// The lord's fame and his own level suffice for the next level of fame.
bool mingWangIsCanUp();
