/*
 * Builds a round wheel in init() and fills it with prizes in show(), which can be called again
 * whenever the prizes change. init() creates a fixed number of lights and places on one ring, and
 * the lights are handed to the RunningLight that light() returns. Therefore init() must have run
 * before light() or show() is of use. All sizes follow from the number of places.
 */
#include "Draws/PrizeWheel.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <ranges>

#include "Item/ItemNode.h"
#include "Item/ItemNodes.h"
#include "Item/ItemUtil.h"
#include "UI/RunningLight.h"
#include "platform/Art.h"
#include "platform/Layout.h"
#include "platform/LayoutElement.h"

static const Layout::NewElement prizeWheelElement("PrizeWheel", [](LayoutElement& e) {
    return create<PrizeWheel>(e.integer("places", 14));
});

void PrizeWheel::init() {
    constexpr float kRing = 0.79f;  // distance of the prizes from the centre, as a part of the radius
    const float radius = 14 * static_cast<float>(m_count);
    const Vec middle{radius, radius};
    const std::string number = std::to_string(m_count);
    setAnchorPoint({0.5f, 0.5f});
    setContentSize({2 * radius, 2 * radius});
    add(std::make_shared<Art>("wheel-" + number)).setPosition(middle);

    const float step = 2 * std::numbers::pi_v<float> / static_cast<float>(m_count);
    const auto placeOf = [&](int i) {
        // Place 0 lies on the positive y axis, and the angle turns towards positive x. With 12
        // places, place 3 is at 90 degrees, straight along x.
        const float angle = step * static_cast<float>(i);
        return middle + Vec{std::sin(angle), std::cos(angle)} * (radius * kRing);
    };
    std::vector<std::shared_ptr<Node>> lights;
    for (int i = 0; i < m_count; ++i) {
        const auto light = std::make_shared<Art>("wheel-lit-" + number);
        light->setPosition(placeOf(i));
        light->setRotation(360.f * static_cast<float>(i) / static_cast<float>(m_count));
        addChild(light);
        lights.push_back(light);
    }
    // A pot may fill at most half the distance between neighbours, less 2.5, so that two pots stay
    // at least 5 apart. With 12 places the radius is 168 and the first limit wins: 27.7 against
    // 31.9. With 14 it is 196 and the second wins: 32.0 against 32.3.
    const float room = std::min(radius * 0.165f, radius * kRing * std::sin(step / 2) - 2.5f);
    for (int i = 0; i < m_count; ++i) m_places.push_back(makePlace(placeOf(i), room));
    m_light = std::make_shared<RunningLight>(std::move(lights));
    addChild(m_light);
    show({});
}

PrizeWheel::Place PrizeWheel::makePlace(Vec middle, float radius) {
    constexpr float kPot = 32, kCell = 70;  // radius of the painted pot, and size of an item that fits into it
    const float scale = radius / kPot;
    const Place place{std::make_shared<Art>("precious"), std::make_shared<Art>("wheel-slot"), create<ItemNode>()};
    place.pot->setScale(scale);
    place.item->setCellSize(kCell * scale);
    place.item->getQualityFrame().setVisible(false);
    place.item->hideMark();
    // The place joins m_places after this method returns, so the size plus 1 is its number,
    // starting with "item1".
    place.item->setName("item" + std::to_string(m_places.size() + 1));
    for (const std::shared_ptr<Node>& part : {std::shared_ptr<Node>(place.pot), std::shared_ptr<Node>(place.item)}) {
        part->setPosition(middle);
        addChild(part);
    }
    place.mark->setPosition(middle + Vec{radius, radius} * 0.68f);
    addChild(place.mark);
    return place;
}

void PrizeWheel::show(const std::vector<Prize>& prizes) {
    for (size_t i = 0; i < m_places.size(); ++i) {
        const Place& place = m_places[i];
        const bool isFilled = i < prizes.size();
        place.item->setVisible(isFilled);
        place.mark->setVisible(isFilled && prizes[i].isPrecious);
        if (!isFilled) continue;
        place.item->initItem(prizes[i].item.id, prizes[i].item.count);
        // Must follow initItem(), since the quality is that of the item just set.
        place.pot->setTones("quality" + std::to_string(place.item->getQuality()));
    }
    auto* best = find<Sprite>("best");
    if (!best || prizes.empty()) return;
    // Of equal prizes, the last one usually needs the most draws.
    const auto worth = [](const Prize& prize) {
        // Pairs compare their first part first, so a precious prize of low quality beats a common
        // one of high quality.
        return std::pair(prize.isPrecious, ItemUtil::getQuality(prize.item.id));
    };
    // max_element returns the first of equal maxima, so going backwards yields the last of them in
    // wheel order. It needs at least one prize, which the return above ensures.
    showItemIcon(*best, std::ranges::max_element(std::views::reverse(prizes), {}, worth)->item.id);
}
