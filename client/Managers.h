#pragma once

// Makes and starts every manager of the game, in the order in which they shall hear the bus.
void initManagers();
