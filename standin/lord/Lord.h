#pragma once

class Peer;

// The lord's title of nobility, 0 for none: what it unlocks depends on it.
int titleOf(Peer& peer);
