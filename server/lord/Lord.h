#pragma once

class Peer;

// Returns the lord's title of nobility (爵位), or 0 if he has none.
int titleOf(Peer& peer);
