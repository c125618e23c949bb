/*
 * Shows the ground and the owners' areas of the running map at a small scale, with a frame for the
 * visible part. Control goes both ways: updateViewport() reads the centre of the large map and
 * places the frame, while focusePoint() places the frame and then moves the large map. The two
 * maps exchange positions as shares of their size, so neither has to know the other's scale.
 * Without a running scene, the frame is placed in the middle.
 */
#include "WarMap/LegionMinMapNode.h"

#include <algorithm>

#include "WarMap/MapScene.h"
#include "platform/DrawnNodes.h"
#include "platform/Sprite.h"

LegionMinMapNode::LegionMinMapNode(float width, Size frame, float flat) : m_flat(flat) {
    const MapScene* scene = MapScene::running();
    const WarGround ground = scene ? scene->getGround() : WarGround();
    m_land = ground.size;
    // The height follows the proportions of the land. A width of 300, a land of 2000 x 1000 and a
    // `flat` of 0.5 give a height of 75.
    setContentSize({width, width * m_land.height / m_land.width * flat});
    Sprite& picture = add(std::make_shared<Sprite>(ground.pictureFromAfar(width)));
    picture.setAnchorPoint({0, 0});
    picture.setScaleY(flat);
    m_lands = &add(std::make_shared<Sprite>());
    m_lands->setAnchorPoint({0, 0});
    m_frame = &add(std::make_shared<RectOutline>(frame, rgb(0xFFFF00)));
    // These calls use the size and the child nodes, so they have to come after all of the above.
    refresh();
    updateViewport();
}

LegionMinMapNode& LegionMinMapNode::fill(Node& place) {
    constexpr Size kFrame{150, 100};
    auto& map = place.add(std::make_shared<LegionMinMapNode>(place.getContentSize().width, kFrame));
    // The handler refers to the minimap, so the minimap has to stay in this node as long as the
    // handler is set.
    place.setTouch({.onEnded = [&map](const Touch& touch) { map.focusePoint(map.convertToNodeSpace(touch.location)); },
                    .isScale = false});
    return map;
}

void LegionMinMapNode::refresh() {
    const MapScene* scene = MapScene::running();
    if (!scene) return;
    m_lands->setTexture(pictureOfLands(scene->getLands(), m_land, getContentSize().width));
    m_lands->setScaleY(m_flat);
}

// Keeps the whole frame inside the minimap and returns the corrected centre. With a minimap of 300
// x 150 and a frame of 150 x 100, the point {10, 140} becomes {75, 100}. The frame must not be
// larger than the minimap, because std::clamp needs a lower bound that doesn't exceed the upper
// one.
Vec LegionMinMapNode::placeFrame(Vec middle) {
    const Size size = getContentSize(), frame = m_frame->getContentSize();
    middle = {std::clamp(middle.x, frame.width / 2, size.width - frame.width / 2),
              std::clamp(middle.y, frame.height / 2, size.height - frame.height / 2)};
    m_frame->setPosition(middle);
    return middle;
}

void LegionMinMapNode::updateViewport() {
    const MapScene* scene = MapScene::running();
    const Vec ratio = scene ? scene->getViewportCenterRatio() : Vec{0.5f, 0.5f};
    placeFrame({ratio.x * getContentSize().width, ratio.y * getContentSize().height});
}

void LegionMinMapNode::focusePoint(Vec point) {
    // The large map gets the corrected point instead of the tapped one, so that it agrees with the
    // frame.
    const Vec middle = placeFrame(point);
    if (MapScene* scene = MapScene::running())
        scene->focusePoint({middle.x / getContentSize().width, middle.y / getContentSize().height});
}
