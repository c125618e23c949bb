#include "platform/Grounds.h"

#include <algorithm>
#include <cmath>
#include <random>

#include "platform/Art.h"
#include "platform/Label.h"
#include "platform/Palette.h"
#include "platform/ScrollView.h"
#include "platform/Sprite.h"
#include "platform/ThemeElements.h"
#include "platform/ThemePictures.h"

namespace {

std::shared_ptr<ScrollView> listIn(const Node& parent) {
    for (const auto& child : parent.getChildren()) {
        if (auto list = std::dynamic_pointer_cast<ScrollView>(child)) return list;
    }
    return nullptr;
}

}  // namespace

Panel::Panel(Size size) : ThemeBox(Look::Panel, size) {
    constexpr float kRim = 6;
    auto& inner = add(std::make_shared<Node>());
    inner.setClipping(true);
    inner.setPlacement({.left = kRim, .right = kRim, .top = kRim, .bottom = kRim});
    // Hills at the bottom. A narrow panel cuts off their left side.
    inner.add(std::make_shared<Art>("lacquer")).setPlacement({.right = 0, .bottom = 0});
}

Rect Tray::getGround() const {
    const Size size = getContentSize();
    const auto list = listIn(*this);
    if (!list || list->getDirection() == ScrollView::Direction::Horizontal) return {0, 0, size.width, size.height};
    const float around = size.height - list->getContentSize().height;
    const float height = list->isEmpty() ? 0 : std::min(size.height, list->getLength() + around);
    return {0, size.height - height, size.width, height};
}

void Segments::draw(Renderer& renderer, const DrawState& state) {
    constexpr float kRim = 2;
    const Size size = getContentSize();
    m_track->setContentSize({size.width + 2 * kRim, size.height + 2 * kRim});
    m_track->setPosition(size.width / 2, size.height / 2);
    m_track->visit(renderer, state);
}

// ---------------------------------------------------------------- framed backgrounds

namespace {

void drawFramed(Canvas& c, Size size, const std::string& art, float plate) {
    using namespace Palette;
    const auto [w, h] = size;
    c.notchedBox(0, 3, w, h, 8);
    c.fill({rgb(0x060403), 0.55f});
    c.notchedBox(0, 0, w, h, 8);
    c.fillVerticalGradient(0, h, {bronze2, bronze1, bronze0});
    c.notchedBox(0, 0, w, h, 8, 2);
    c.fill(lacquer0);
    c.save();
    c.notchedBox(0, 0, w, h, 8, 4);
    c.clip();
    Art::paint(c, {art, ""}, 0, 0);
    if (plate > 0) {
        c.box(0, h - plate, w, plate);
        c.fillVerticalGradient(h - plate, h, {{lacquer2, 0.93f}, {lacquer0, 0.97f}});
        c.box(0, h - plate, w, 1.5f);
        c.fill(bronze1);
    }
    c.restore();
    c.notchedBox(0, 0, w, h, 8, 7);
    c.stroke({bronze0, 0.55f}, 1);
}

}  // namespace

DrawnGround::DrawnGround(std::string key, Paint paint, Size size, float margin)
    : m_key(std::move(key)), m_paint(std::move(paint)), m_margin(margin), m_ground(std::make_shared<Sprite>()) {
    setAnchorPoint({0.5f, 0.5f});
    addChild(m_ground);
    DrawnGround::setContentSize(size);
}

void DrawnGround::setPaint(std::string key, Paint paint) {
    m_key = std::move(key);
    m_paint = std::move(paint);
    setContentSize(getContentSize());
}

void DrawnGround::setContentSize(Size size) {
    Node::setContentSize(size);
    if (size.width <= 0 || size.height <= 0) return;
    m_ground->setTexture(picture(keyOf(m_key.c_str(), size.width, size.height), size, m_margin,
                                 [size, paint = m_paint](Canvas& canvas) { paint(canvas, size); }));
    m_ground->setPosition(size.width / 2, size.height / 2);
}

Shine::Shine(int quality, float from) : DrawnGround({}, {}), m_from(from) {
    setQuality(quality);
    setContentSize({300, 180});
}

void Shine::setQuality(int quality) {
    setPaint(keyOf("shine", quality, m_from), [from = m_from, q = Theme::quality(quality)](Canvas& c, Size size) {
        constexpr float kRays = 250;  // radius of the rays in the picture
        const auto [w, h] = size;
        c.save();
        c.roundBox(0, 0, w, h, 6);
        c.clip();
        c.fillVerticalGradient(
            0, h,
            {mix(q.deep, Palette::ink, 0.45f), mix(q.deep, Palette::ink, 0.2f), mix(q.deep, Palette::ink, 0.55f)});
        Art::paint(c, {"rays", Art::tonesOf(mix(q.deep, q.frame, 0.35f), q.light, q.deep), 0.6f * w / kRays}, w / 2,
                   h * from);
        c.restore();
        c.roundBox(0.5f, 0.5f, w - 1, h - 1, 6);
        c.stroke({Palette::bronze1, 0.9f}, 1);
    });
}

Crest::Crest(int quality, Style style) : DrawnGround({}, {}, {}, 5), m_style(std::move(style)) { setQuality(quality); }

void Crest::setQuality(int quality, bool isShining) {
    const auto paint = [style = m_style, isShining, q = Theme::quality(quality)](Canvas& c, Size size) {
        constexpr float kRays = 250;  // radius of the rays in the picture
        const auto [w, h] = size;
        drawCardFrame(c, w, h, q);
        c.save();
        c.clip();
        if (isShining) {
            const Color faint = mix(q.deep, q.frame, 0.6f);
            Art::paint(c, {"rays", Art::tonesOf(faint, faint, faint), 0.75f * w / kRays}, w / 2, h * style.from);
        }
        const float clouds = style.land > 0 ? h - 96 : std::min(h - 60, 146.f);
        for (const float row : {0.f, 1.f})
            drawCloudScroll(c, 0, clouds + row * 17, w, {q.light, 0.15f - row * 0.05f}, 1.2f);
        if (style.land > 0) {
            c.box(0, 0, w, style.land);
            c.clip();
            // Distance from the top of the landscape to the part that is shown in the middle.
            constexpr float kHorizon = 180;
            Art::paint(c, {style.art, ""}, 0, style.land / 2 - kHorizon);
            c.box(0, style.land - 1.5f, w, 1.5f);
            c.fill(q.frame);
        }
        c.restore();
        c.notchedBox(0, 0, w, h, 12, 8);
        c.stroke({q.light, 0.45f}, 1);
    };
    setPaint(keyOf("crest", quality, isShining, m_style.from, m_style.art, m_style.land), paint);
}

Painting::Painting(const std::string& art, float plate)
    : DrawnGround(
          keyOf("painting", art, plate), [art, plate](Canvas& c, Size size) { drawFramed(c, size, art, plate); },
          {252, 318}, 4) {}

// ---------------------------------------------------------------- stone slabs

namespace {

constexpr Color kStoneLight = rgb(0xD9DCCD), kStone = rgb(0xA9B6A8), kGlint = rgb(0x96E1CD);

void drawCrack(Canvas& c, Vec from, float direction, std::minstd_rand& random) {
    const auto chance = [&random] { return static_cast<float>(random()) / static_cast<float>(random.max()); };
    c.newPath();
    c.moveTo(from.x, from.y);
    for (int i = 0; i < 5; ++i) {
        direction += (chance() - 0.5f) * 1.3f;
        const float length = 7 + chance() * 11;
        from = from + Vec{std::cos(direction) * length, std::sin(direction) * length};
        c.lineTo(from.x, from.y);
    }
    c.stroke({kGlint, 0.1f}, 5);
    c.stroke({Palette::ink, 0.5f}, 2.6f);
    c.stroke({kGlint, 0.75f}, 1.1f);
}

void drawSlab(Canvas& c, Size size, const Slab::Style& style, bool isChosen) {
    const auto [w, h] = size;
    c.roundBox(0, 2, w, h, 6);
    c.fill({rgb(0x060403), 0.5f});
    c.roundBox(0, 0, w, h, 6);
    c.fillVerticalGradient(0, h, {rgb(0x46534D), rgb(0x2F3A36), rgb(0x1F2825)});
    c.save();
    c.roundBox(0, 0, w, h, 6);
    c.clip();
    if (isChosen) {
        constexpr float kRays = 250;  // radius of the rays in the picture
        const Color faint = mix(rgb(0x2F3A36), Palette::gold, 0.3f);
        Art::paint(c, {"rays", Art::tonesOf(faint, faint, faint), 0.9f * h / kRays}, w * style.light, h * 0.46f);
    }
    if (style.scrolls > 0) drawCloudScroll(c, -8, 15, w + 16, {kStoneLight, 0.13f}, 1.3f);
    if (style.scrolls > 1) drawCloudScroll(c, -8, h - 14, w + 16, {kStoneLight, 0.13f}, 1.3f);
    if (style.crack > 0) {
        std::minstd_rand random(3);
        drawCrack(c, {w * style.crack, 0}, kPi / 2, random);
        drawCrack(c, {w * (1 - style.crack), h}, -kPi / 2, random);
    }
    c.restore();
    c.roundBox(0.5f, 0.5f, w - 1, h - 1, 6);
    c.stroke(isChosen ? Ink(Palette::bronze2) : Ink(kStone, 0.55f), isChosen ? 1.5f : 1);
    c.roundBox(4, 4, w - 8, h - 8, 4);
    c.stroke({Palette::ink, 0.45f}, 1);
}

}  // namespace

Slab::Slab(Style style) : DrawnGround({}, {}, {}, 3), m_style(style) { setChosen(false); }

void Slab::setChosen(bool chosen) {
    setPaint(keyOf("slab", m_style.crack, m_style.scrolls, m_style.light, chosen),
             [style = m_style, chosen](Canvas& c, Size size) { drawSlab(c, size, style, chosen); });
}

// ---------------------------------------------------------------- an empty list

EmptyState::EmptyState(std::string text, std::string note, std::string list) : m_listName(std::move(list)) {
    constexpr Size kSize{400, 196};
    constexpr float kBoat = 82;  // distance from the top to the middle of the boat
    setAnchorPoint({0.5f, 0.5f});
    setContentSize(kSize);
    add(std::make_shared<Art>("boat")).setPosition(kSize.width / 2, kSize.height - kBoat);
    const auto write = [&](const char* name, std::string words, const Label::Style& style, float belowBoat) {
        auto& label = add(std::make_shared<Label>(std::move(words), style));
        label.setName(name);
        label.setAnchorPoint({0.5f, 0.5f});
        label.setPosition(kSize.width / 2, kSize.height - kBoat - belowBoat);
    };
    write("text", std::move(text), {.font = Font::K, .size = 22}, 76);
    write("note", std::move(note), {.size = 16, .color = "New3"}, 104);
}

void EmptyState::onEnter() {
    if (!getParent()) return;
    Node* around = getParent();
    std::shared_ptr<ScrollView> list;
    if (m_listName.empty()) {
        list = listIn(*around);
        for (const auto& neighbour : around->getChildren()) {
            if (!list && dynamic_cast<Tray*>(neighbour.get())) list = listIn(*neighbour);
        }
    } else {
        while (!around->find(m_listName) && around->getLayoutName().empty() && around->getParent())
            around = around->getParent();
        list = std::dynamic_pointer_cast<ScrollView>(around->need<ScrollView>(m_listName).shared_from_this());
    }
    m_list = list;
    if (!list) return;
    setVisible(false);
    scheduleUpdate();
}

void EmptyState::update(float) {
    constexpr float kPatience = 0.25f;  // avoids a short flash while a list is being filled again
    const auto list = m_list.lock();
    if (!list || list->isEmpty() == isVisible()) return;
    setVisible(list->isEmpty());
    stopAllActions();
    setOpacity(0);
    runAction(sequence(delay(kPatience), fadeTo(0.12f, 255)));
}

// ---------------------------------------------------------------- rankings

RankRow::RankRow(int place, bool isMine, float middle)
    : m_middle(middle),
      m_ground(std::make_shared<ThemeBox>(Look::RankEven)),
      m_ribbon(std::make_shared<Node>()),
      m_number(std::make_shared<Label>("", Label::Style{.font = Font::SB, .size = 20})) {
    setAnchorPoint({0.5f, 0.5f});
    m_number->setName("place");
    m_number->setAnchorPoint({0.5f, 0.5f});
    addChild(m_ground);
    addChild(m_ribbon);
    addChild(m_number);
    setContentSize(m_ground->getContentSize());
    m_ground->setPlacement({.left = 0, .right = 0, .top = 0, .bottom = 0});
    setPlace(place, isMine);
}

void RankRow::setPlace(int place, bool isMine) {
    constexpr struct {
        Look look;
        const char* number;
    } kFirst[] = {{Look::RankFirst, "5A3606"}, {Look::RankSecond, "3A3F46"}, {Look::RankThird, "47220A"}};
    const auto* first = place >= 1 && place <= 3 ? &kFirst[place - 1] : nullptr;
    m_ground->setVisible(isMine || first || place % 2 == 0);
    m_ground->setLook(isMine ? Look::RankMine : first ? first->look : Look::RankEven);
    m_ribbon->removeAllChildren();
    if (first) m_ribbon->addChild(std::make_shared<Art>("place-" + std::to_string(place)));
    m_number->setString(place > 0 ? std::to_string(place) : "-");
    m_number->setColorId(first ? first->number : isMine ? "A2" : "A0");
}

void RankRow::setContentSize(Size size) {
    Node::setContentSize(size);
    m_ribbon->setPosition(m_middle, size.height / 2 - 2);
    // In the visual middle of the ribbon, which has a notch at the bottom.
    m_number->setPosition(m_middle, size.height / 2 + 1);
}
