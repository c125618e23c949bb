#pragma once

#include <memory>

#include "platform/Node.h"

class Art;
class GameBeast;
class Sprite;

// A leaf of a folding screen, 278 x 334: a beast is painted on its silk, and steps out over the frame. Its foot, 44
// high, is left for what is counted. In layouts: <BeastLeaf name="leaf" size="1.14"/>
class BeastLeaf : public Node {
public:
    enum class Side {
        Middle,
        Left,
        Right
    };
    explicit BeastLeaf(float size = 1);
    void setSide(Side side);  // of a screen with three
    // Null: the silk is bare. Who isn't owned stays inside, in the dark.
    void show(const GameBeast* beast, bool isOwned = true);
    // Beasts can step over the neighbours' frames too where the silk of all lies below them.
    void spreadOn(Node& ground);

private:
    const float m_scale;
    std::shared_ptr<Art> m_silk;
    std::shared_ptr<Node> m_inside, m_shade;
    std::shared_ptr<Node> m_animal;
    std::shared_ptr<Sprite> m_name;
};
