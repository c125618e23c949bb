/*
 * Draws a sagging cord with evenly spaced steps, the completed part in another picture and gifts
 * hanging below. show() rebuilds all child nodes whenever the steps or the progress differ from
 * the last call, and does nothing otherwise. addGift() and addStep() then place their nodes at
 * points of the same curve. Taps on a gift go to the handler with the number of its step.
 */
#include "Gifts/GiftCord.h"

#include <algorithm>

#include "Elements/Marks.h"
#include "platform/Art.h"
#include "platform/Label.h"
#include "platform/Layout.h"
#include "platform/LayoutElement.h"
#include "platform/Palette.h"

namespace {
constexpr float kLength = 646, kHeight = 156, kCord = 116, kDroop = 16;

const Layout::NewElement giftCordElement("GiftCord", [](LayoutElement&) { return std::make_shared<GiftCord>(); });
}  // namespace

GiftCord::GiftCord() { setContentSize({kLength, kHeight}); }

void GiftCord::show(std::vector<Step> steps, int done) {
    if (steps == m_steps && done == m_done) return;  // keeps the nodes, because the player may be touching one
    m_steps = std::move(steps);
    m_done = done;
    removeAllChildren();
    if (m_steps.empty()) return;
    // Steps divide the length evenly and the height follows a parabola that is kDroop lower in the
    // middle. For step 2 of 4, part is 0.5, so x is 323 and y is 116 - 4 * 16 * 0.25 = 100. Step 4
    // is at the end, at x 646 and y 116. Needs at least one step, which the return above ensures.
    const auto placeOf = [this](int number) {
        const float part = static_cast<float>(number) / static_cast<float>(m_steps.size());
        return Vec{kLength * part, kCord - 4 * kDroop * part * (1 - part)};
    };
    const int count = static_cast<int>(m_steps.size());
    add(std::make_shared<Art>("gift-cord-off")).setPosition(0, kCord);
    // The full-length coloured cord lies in a clipping node that ends at the last completed step.
    // With 2 of 4 steps done it is 323 wide. The min() keeps a larger `done` within the cord.
    auto& way = add(std::make_shared<Node>());
    way.setContentSize({placeOf(std::min(done, count)).x, kHeight});
    way.setClipping(true);
    way.add(std::make_shared<Art>("gift-cord")).setPosition(0, kCord);
    // All gifts are added before the first step, so knots and texts come after the threads in the
    // order of the children.
    for (int i = 1; i <= count; ++i) addGift(i, placeOf(i));
    for (int i = 1; i <= count; ++i) addStep(i, placeOf(i));
}

void GiftCord::addStep(int number, Vec place) {
    // Distance of the text above the cord, and how far the last text can reach over the end.
    constexpr float kTag = 25, kLast = 14;
    const std::string& text = m_steps[static_cast<size_t>(number) - 1].text;
    const bool isDone = number <= m_done;
    add(std::make_shared<Art>(isDone ? "cord-knot" : "cord-bead")).setPosition(place);
    std::shared_ptr<Node> tag;
    // Completed steps get a tag, the next one a plaque and later ones plain text. With 2 done,
    // step 3 has the plaque.
    if (number <= m_done + 1)
        tag = std::make_shared<TextBadge>(isDone ? TextBadge::Kind::Tag : TextBadge::Kind::Plaque, text);
    else
        tag = std::make_shared<Label>(text, Label::Style{.font = Font::SB, .size = 15, .color = "paperInk"});
    tag->setAnchorPoint({0.5f, 0.5f});
    // Keeps the right edge of a wide text at most kLast beyond the cord. A tag 60 wide at the last
    // step is centred at 646 + 14 - 30 = 630 instead of 646. This relies on the centred anchor.
    tag->setPosition(std::min(place.x, kLength + kLast - tag->getContentSize().width / 2), place.y + kTag);
    addChild(tag);
}

void GiftCord::addGift(int number, Vec place) {
    constexpr float kWidth = 82, kTie = 46;  // kTie: height at which the gift is tied to its thread
    constexpr int kBest = 7;
    const Gift state = m_steps[static_cast<size_t>(number) - 1].gift;
    if (state == Gift::None) return;
    if (state != Gift::Taken) {
        // The thread runs from the tie up to the cord: at y 100 it is 54 high. A taken gift has
        // none.
        auto& thread = add(std::make_shared<ColorLayer>(Palette::cinnabar1));
        thread.setContentSize({2, place.y - kTie});
        thread.setPosition(place.x - 1, kTie);
    }
    auto& gift = add(std::make_shared<Node>());
    gift.setName("gift" + std::to_string(number));
    gift.setContentSize({kWidth, kWidth});
    gift.setAnchorPoint({0.5f, 0});
    gift.setPosition(place.x, 0);
    // Gifts in each state react to taps, so the handler has to check the state itself. It is read
    // at the tap and can be set after show().
    gift.onTap([this, number] {
        if (m_handler) m_handler(number);
    });
    const Vec foot{kWidth / 2, 4}, middle{kWidth / 2, kWidth * 0.4f};
    if (state == Gift::Ready)
        gift.add(std::make_shared<Art>(Art::Picture{"rays", "FFE9A8", 0.28f})).setPosition(middle);
    // Since numbers start at 1, begin() + number is the step after this one. Taken gifts count
    // too, so claiming one doesn't change the quality of the others.
    const auto later = std::count_if(m_steps.begin() + number, m_steps.end(),
                                     [](const Step& step) { return step.gift != Gift::None; });
    // The last gift has quality 7, the one before it 6, and so on down to 1. With 9 gifts, the
    // first would get 7 - 8 = -1 and is raised to 1.
    const int quality = std::max(1, kBest - static_cast<int>(later));
    gift.add(std::make_shared<Art>(Art::Picture{state == Gift::Taken ? "bundle-open" : "bundle",
                                                "quality" + std::to_string(quality), kWidth / 100}))
        .setPosition(foot);
    if (state != Gift::Ready) return;
    constexpr float kBeat = 0.8f, kLarger = 1.06f;
    gift.runAction(repeatForever(
        sequence(scaleTo(kBeat, kLarger).eased(Ease::SineInOut), scaleTo(kBeat, 1).eased(Ease::SineInOut))));
}
