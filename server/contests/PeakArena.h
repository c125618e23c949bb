#pragma once

class Peer;
int bestPeakPlace(Peer& peer);  // his best place ever in the peak arena; 0: none
