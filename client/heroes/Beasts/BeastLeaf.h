#pragma once

#include <memory>

#include "platform/Node.h"

class Art;
class GameBeast;
class Sprite;

// A panel of a folding screen with the picture of a mythical beast (神兽), 278 x 334. The beast can extend over the
// frame. The bottom of the panel is free for the beast's level and stars. In layouts:
//   <BeastLeaf name="leaf" size="1.14"/>
class BeastLeaf : public Node {
public:
    enum class Side {
        Middle,
        Left,
        Right
    };
    explicit BeastLeaf(float scale = 1);
    void setSide(Side side);  // position in a folding screen with three panels
    // Null shows an empty panel. If `isOwned` is false, the beast is darkened and can't extend over the frame.
    void show(const GameBeast* beast, bool isOwned = true);
    // Moves the panel's background into `ground`. If several panels do this, each beast can extend over the
    // neighbouring panels.
    void spreadOn(Node& ground);

private:
    const float m_scale;
    std::shared_ptr<Art> m_silk;
    std::shared_ptr<Node> m_inside, m_shade;
    std::shared_ptr<Node> m_animal;
    std::shared_ptr<Sprite> m_name;
};
