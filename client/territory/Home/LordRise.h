#pragma once

#include <memory>
#include <string>

class Node;

// The lord has risen. Above the silk stands the sky, below it the game goes on; then what he has reached flies to where
// it stands from now on. It takes no touches: any touch sends it there at once.
namespace LordRise {
// To a new level, when home is free; several levels are one rise, to the last.
void announce();
// To what stands on the silk, at once, over all that is open. `figure` stands in the sky, its foot on the silk; `goal`
// is a node's path.
Node* show(std::shared_ptr<Node> figure, const std::string& reached, const std::string& goal);
}  // namespace LordRise
