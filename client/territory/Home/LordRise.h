#pragma once

// The lord has risen to a new level. Above the silk stands the sky, below it home goes on; then the number flies to his
// head. He takes no touches: any touch sends it there at once.
namespace LordRise {
// When home is free; several levels are one rise, to the last.
void announce();
}  // namespace LordRise
