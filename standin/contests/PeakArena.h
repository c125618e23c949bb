#pragma once

class Peer;
int bestPeakPlace(Peer& peer);  // that the lord ever held in the peak arena; 0: none
