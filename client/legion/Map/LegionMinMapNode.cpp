/*
 * A square small map made of three layers: the ground, the lands of the legions and a frame for
 * what the screen shows. The frame follows the scene through updateViewport(), and focusPoint()
 * goes the other way and moves the scene. Without a running scene the ground is a default one and
 * the frame stands in the middle.
 */
#include "Map/LegionMinMapNode.h"

#include <algorithm>

#include "Map/WarGround.h"
#include "platform/DrawnNodes.h"
#include "platform/Sprite.h"

LegionMinMapNode::LegionMinMapNode(float width, Size frame) {
    setContentSize({width, width});
    const WarMapScene* scene = WarMapScene::running();
    const WarGround ground = scene ? WarGround::of(*scene) : WarGround();
    add(std::make_shared<Sprite>(ground.pictureFromAfar(width))).setAnchorPoint({0, 0});
    m_lands = &add(std::make_shared<Sprite>());
    m_lands->setAnchorPoint({0, 0});
    m_frame = &add(std::make_shared<RectOutline>(frame, rgb(0xFFFF00)));
    refresh();
    updateViewport();
}

void LegionMinMapNode::refresh() {
    if (const WarMapScene* scene = WarMapScene::running())
        m_lands->setTexture(pictureOfLands(scene->getMap(), getContentSize().width));
}

Vec LegionMinMapNode::placeFrame(Vec middle) {
    const Size size = getContentSize(), frame = m_frame->getContentSize();
    // Keeps the whole frame inside, which needs a frame no larger than the map. On a map 200 wide,
    // a frame of 60 by 40 asked to (10, 190) goes to (30, 180).
    middle = {std::clamp(middle.x, frame.width / 2, size.width - frame.width / 2),
              std::clamp(middle.y, frame.height / 2, size.height - frame.height / 2)};
    m_frame->setPosition(middle);
    return middle;
}

void LegionMinMapNode::updateViewport() {
    const WarMapScene* scene = WarMapScene::running();
    placeFrame((scene ? scene->getViewportCenterRatio() : Vec{0.5f, 0.5f}) * getContentSize().width);
}

void LegionMinMapNode::focusePoint(Vec point) {
    const Vec middle = placeFrame(point);
    // The scene gets the clamped middle as a ratio, so it goes where the frame is and not where
    // the finger was.
    if (WarMapScene* scene = WarMapScene::running()) scene->focusePoint(middle * (1 / getContentSize().width));
}
