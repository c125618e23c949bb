#include "Recruit/RecruitView.h"

#include <algorithm>

#include "Figures/Moment.h"
#include "Hero/HeroDisplay.h"
#include "Hero/HeroManager.h"
#include "Item/ItemPicture.h"
#include "Serialize.h"
#include "UI/PopDialogManager.h"
#include "Util/NodeUtil.h"
#include "platform/Application.h"
#include "platform/Art.h"
#include "platform/Audio.h"
#include "platform/Canvas.h"
#include "platform/Label.h"
#include "platform/Layout.h"
#include "platform/Sprite.h"
#include "platform/ThemePictures.h"
#include "shared/heroes/HeroTables.h"
#include "shared/items/ItemIds.h"

REGISTER_DIALOG(RecruitView, "Recruit.RecruitView");

namespace {

constexpr size_t kRow = 5;
constexpr const char* kFinish = "finish";

// Adds a point that stays at this distance from the middle of the node.
Node& addPoint(Node& node, Vec shift = {}, int order = 0) {
    Node& point = node.add(std::make_shared<Node>(), order);
    point.setPlacement({.shift = shift});
    return point;
}

int qualityOf(const HeroCard& card) {
    const auto row = HeroConfig::find(card.heroId);
    return row ? row->quality : 1;
}

}  // namespace

RecruitView::RecruitView(Args args) : m_args(std::move(args)) {
    // The view doesn't need the mask of a dialog, because its own background fills the screen and receives the touches.
    noMask = true;
    openSound = "";
    isAnnouncement = true;
}

void RecruitView::initNode() {
    // Above and below the sky, tall windows show the darkened screen from which the view was opened.
    auto& ground = add(std::make_shared<ColorLayer>(kBlack, 150));
    ground.fillScreen();
    ground.setTouch({.onEnded = [this](const Touch&) { hurry(); }, .isScale = false});
    EventDispatcher::instance().dispatcher(guide_finger_visible, false);
}

void RecruitView::setContentSize(Size size) {
    Dialog::setContentSize(size);
    if (m_table) fitTable();
}

// Narrow screens show the cards smaller. The table still covers the whole screen.
void RecruitView::fitTable() {
    constexpr float kWidest = 930;
    const Size screen = getContentSize();
    const float scale = std::min(1.f, screen.width / kWidest);
    m_table->setScale(scale);
    m_table->setContentSize({screen.width / scale, screen.height / scale});
    m_table->setPlacement({});
}

void RecruitView::onExit() {
    EventDispatcher::instance().dispatcher(guide_finger_visible, true);
    Dialog::onExit();
}

// Adds a card, which is face down at first. `place` is its distance from the middle.
Node& RecruitView::addCard(const HeroCard& card, Vec place) {
    constexpr float kFaceDown = 0.42f, kTurns = 0.08f, kBack = 1.87f, kEdge = 0.02f;
    Node& node = m_table->add(Layout::load("GameScene/NodeUI/RecruitCard"));
    node.setAnchorPoint({0.5f, 0.5f});
    node.setPlacement({.shift = place});
    const Hero* hero = HeroManager::instance().getHero(card.heroId);
    const int quality = hero ? hero->getQuality() : 1;
    if (hero) {
        showHeroCard(node, *hero);
        node.need("glow").setVisible(!card.isGot && quality >= Quality::kOrange);
        node.need<Label>("level").setString(Serialize::format("Hero_saintLevel", hero->getLevel()));
    }
    node.need("pieces").setVisible(card.isGot);
    Node& back = node.add(std::make_shared<Art>(Art::Picture{"card-back", "quality" + std::to_string(quality), kBack}));
    back.setPosition(node.getContentSize().width / 2, node.getContentSize().height / 2);
    node.setOpacity(0);
    node.setScale(0.5f);
    node.runAction(sequence(parallel(fadeIn(0.12f), scaleTo(0.2f, 1).eased(Ease::BackOut)), delay(kFaceDown - 0.2f),
                            scaleTo(kTurns, kEdge, 1), call([&back] { back.removeFromParent(); }),
                            scaleTo(kTurns, 1, 1)));
    return node;
}

// Shows the hero as a large figure with his name. The sky and the silk have the colours of his quality.
Node& RecruitView::addHero(const HeroCard& card) {
    constexpr float kSilk = 424, kFigure = 1.98f;
    const Hero* hero = HeroManager::instance().getHero(card.heroId);
    const int quality = hero ? hero->getQuality() : 1;
    const Theme::QualityColors colors = Theme::quality(quality);
    Moment::Look look{.sky = "aura", .at = kSilk};
    look.silk = Art::tonesOf(mix(colors.frame, colors.deep, 0.35f), colors.light, colors.deep);
    auto& stage = add(std::make_shared<Moment>(look));
    stage.setAnchorPoint({0.5f, 0.5f});
    stage.setPlacement({});
    if (!hero) return stage;
    stage.showHero(card.heroId, quality, kFigure);
    stage.showNumber(Serialize::format("Recruit_won", hero->getLevel()), hero->getFightPower());

    const std::string& name = hero->getConfig().name;
    constexpr float kStep = 96, kFirst = 72, kSize = 86, kUntilSeal = 74;
    const std::vector<std::string_view> letters = charactersOf(name);
    const size_t room = letters.size() > 2 ? 3 : 2;
    const auto scroll = std::make_shared<Art>(room == 2 ? "name-scroll" : "name-scroll-long");
    const float size =
        std::min(1.f, static_cast<float>(room) / static_cast<float>(std::max<size_t>(letters.size(), 1)));
    const Size paper = scroll->getContentSize();
    const Vec start{scroll->getAnchorPoint().x * paper.width, scroll->getAnchorPoint().y * paper.height};
    const auto write = [&](const std::string& text, float top, float letter, const char* color) {
        auto& label =
            scroll->add(std::make_shared<Label>(text, Label::Style{.font = Font::K, .size = letter, .color = color}));
        label.setAnchorPoint({0.5f, 0.5f});
        label.setPosition(start + Vec{0, -top});
    };
    float top = kFirst - (1 - size) * kStep / 2;
    for (const std::string_view letter : letters) {
        write(std::string(letter), top, kSize * size, "paperInk");
        top += kStep * size;
    }
    write(HeroUtil::CountryName(hero->getCountry()), kFirst + kStep * static_cast<float>(room - 1) + kUntilSeal, 33,
          "lit");
    stage.rise(scroll, {202, 20}, 0.4f, {0, 120}, 1);
    if (card.isGot) {
        auto& pieces = stage.add(
            std::make_shared<Label>(Serialize::text("Recruit_isGot"), Label::Style{.size = 18, .color = "good"}));
        pieces.setAnchorPoint({0.5f, 0.5f});
        pieces.setPosition(stage.getContentSize().width / 2, 16);
    }
    return stage;
}

// --- a draw

void RecruitView::showExtractEffect(std::vector<HeroCard> heroes, ExtractType type) {
    m_heroes = std::move(heroes);
    m_type = type;
    m_cards.resize(m_heroes.size());
    int best = 1;
    for (const HeroCard& card : m_heroes) best = std::max(best, qualityOf(card));
    auto& sky =
        add(std::make_shared<Moment>(Moment::Look{.sky = "aura", .tones = "quality" + std::to_string(best), .at = 0}));
    sky.setAnchorPoint({0.5f, 0.5f});
    sky.setPlacement({});
    add(std::make_shared<ColorLayer>(kBlack, 128)).fillScreen();
    m_table = &add(std::make_shared<Node>());
    m_table->setAnchorPoint({0.5f, 0.5f});
    fitTable();
    playEffect(addPoint(*this), "ChouKa1_2", {}).setScale(1.3f);
    // If the effect ends without an event, the cards are dealt at its end.
    const auto start = [this](const auto&...) { startDealing(1); };
    playEffect(addPoint(*this), "ChouKa1_1", {},
               {.listener = {.onAnimationComplete = start, .onAnimationEvent = start}});
    Audio::playEffect("Recruit_AppearCard.mp3");
}

// Returns the card's distance from the middle. Up to five cards are in one row, more cards in two rows of five.
Vec RecruitView::placeOf(size_t index) const {
    constexpr float kColumns[] = {-370, -184, 2, 184, 371}, kRowDistance = 120, kAboveMiddle = 6;
    constexpr size_t kDealt[] = {0, 1, 4, 3, 2};  // each half from the outside, the middle last
    if (m_heroes.size() > kRow) {
        const float row = index / kRow % 2 == 0 ? kRowDistance : -kRowDistance;
        return {kColumns[kDealt[index % kRow]], kAboveMiddle + row};
    }
    constexpr float kStep = 185;
    const float place = static_cast<float>(index) - static_cast<float>(m_heroes.size() - 1) / 2;
    return {kStep * place, kAboveMiddle};
}

void RecruitView::startDealing(float speed) {
    constexpr float kUntilEnd = 4.1f;
    if (std::exchange(m_isDealing, true)) return;
    setTimer(kUntilEnd, [this] { finish(0.1f); }, kFinish);
    for (size_t first = 0; first < m_heroes.size(); first += kRow)
        dealFrom(first, std::min(first + kRow, m_heroes.size()), speed);
}

// Each event of the effect deals a card. The remaining cards follow at the end of the effect.
void RecruitView::dealFrom(size_t first, size_t last, float speed) {
    const auto next = std::make_shared<size_t>(first);
    const auto dealNext = [this, next, last](const std::string&) {
        if (*next < last) deal((*next)++);
    };
    const auto dealAll = [this, next, last] {
        while (*next < last) deal((*next)++);
    };
    playEffect(addPoint(*m_table, {0, placeOf(first).y}), "ChouKa01", {},
               {.listener = {.onAnimationComplete = dealAll, .onAnimationEvent = dealNext},
                .action = last - first > 1 ? "animation2" : "animation"})
        .setSpeed(speed);
}

void RecruitView::deal(size_t index) {
    m_cards[index] = m_heroes.size() == 1 ? &addHero(m_heroes[index]) : &addCard(m_heroes[index], placeOf(index));
    Audio::playEffect(qualityOf(m_heroes[index]) == Quality::kOrange ? "Recruit_ChengKa.mp3" : "Recruit_Common.mp3");
    constexpr float kUntilBest = 0.7f;
    if (m_heroes.size() > kRow && std::ranges::count(m_cards, nullptr) == 0)
        setTimer(kUntilBest, [this] { presentBest(); });
}

// After a draw with more than five cards, shows the strongest new hero in front for a second, if his quality is at
// least orange. A touch that speeds up the cards prevents this.
void RecruitView::presentBest() {
    constexpr float kWay = 0.3f, kRests = 1, kLarge = 1.8f, kShade = 158;
    const auto best = std::ranges::max_element(m_heroes, {}, [](const HeroCard& card) {
        const Hero* hero = HeroManager::instance().getHero(card.heroId);
        return hero && !card.isGot ? hero->getFightPower() : -1;
    });
    if (m_isHurried || m_isFinishing || best->isGot || qualityOf(*best) < Quality::kOrange) return;
    Node& card = *m_cards[static_cast<size_t>(best - m_heroes.begin())];
    auto& shade = m_table->add(std::make_shared<ColorLayer>(kBlack, 0), 1);
    shade.setPlacement({0, 0, 0, 0, {}});
    shade.runAction(sequence(fadeTo(kWay, kShade), delay(kRests), fadeOut(kWay), removeSelf()));
    auto& rays = addPoint(*m_table, {}, 1).add(std::make_shared<Art>(Art::Picture{"rays", "", 2.3f}));
    rays.setOpacity(0);
    rays.runAction(sequence(fadeTo(kWay, 120), delay(kRests), fadeOut(kWay), removeSelf()));
    card.setLocalZOrder(2);
    const auto move = [&card, place = card.getPlacement()->shift](float t) {
        card.setPlacement({.shift = place * (1 - t)});
        card.setScale(1 + (kLarge - 1) * t);
    };
    card.runAction(sequence(tween(kWay, move).eased(Ease::CubicOut), delay(kRests),
                            tween(kWay, [move](float t) { move(1 - t); }).eased(Ease::CubicOut)));
}

// --- a hero who was won

void RecruitView::showObtainEffect(const HeroCard& hero) {
    constexpr float kBurst = 1.3f;
    const bool isRare = qualityOf(hero) >= Quality::kOrange;
    PopDialogManager::instance().beginAnnouncement(*this);  // the view isn't a dialog of the scene here
    addHero(hero);
    playEffect(addPoint(*this), isRare ? "ChouKa3" : "ChouKa1", {});
    Audio::playEffect(isRare ? "chouchuanqi.mp3" : "chouputong.mp3");
    setTimer(kBurst, [this] { finish(0.1f); }, kFinish);
}

// --- the end

void RecruitView::hurry() {
    // A touch doesn't speed up cards that are already being dealt.
    if (m_isFinishing || m_isDealing) return;
    m_isHurried = true;
    if (!m_type) return finish(0);
    constexpr float kRest = 1.5f, kSpeed = 3;
    startDealing(kSpeed);
    setTimer(kRest, [this] { finish(0.1f); }, kFinish);
}

void RecruitView::finish(float time) {
    if (std::exchange(m_isFinishing, true)) return;
    removeTimer(kFinish);
    const bool isSpecial = m_type == ExtractType::kSingleSpecial || m_type == ExtractType::kMultiSpecial;
    const bool hasPieces = isSpecial && m_args.particle && std::ranges::any_of(m_heroes, &HeroCard::isGot);
    if (!hasPieces) return runAction(sequence(delay(time), fadeOut(0.3f), call([this] { end(); })));
    runAction(sequence(delay(time), fadeTo(0.3f, 200), call([this] { flyPieces(); }), fadeOut(0.3f),
                       call([this] { end(); })));
}

// The fragments are children of the scene, because this view closes before they arrive.
void RecruitView::flyPieces() {
    constexpr float kPiece = 58, kFlight = 1.3f;
    for (size_t i = 0; i < m_cards.size(); ++i) {
        if (!m_heroes[i].isGot || !m_cards[i]) continue;
        Node& piece = g_scene->add(std::make_shared<Sprite>(ItemPicture::icon(ItemId::kAnyPiece, kPiece)), kWaitOrder);
        piece.setScale(0.5f);
        piece.setPosition(g_scene->convertToNodeSpace(m_cards[i]->worldBox().getCenterXY()));
        piece.runAction(sequence(delay(0.3f),
                                 moveTo(0.85f, g_scene->convertToNodeSpace(*m_args.particle)).eased(Ease::SineInOut),
                                 delay(0.1f), removeSelf()));
    }
    if (const auto& arrived = m_args.particleFinishHandler) g_scene->setTimer(kFlight, arrived);
    Audio::playEffect("Recruit_Change.mp3");
}

void RecruitView::end() {
    const auto hold = shared_from_this();
    // If the view ends by itself, a late click on it must not draw again. A click closes only the view of a won hero.
    if (m_type || !m_isHurried) Application::instance().input().clicks().surprise();
    close();
    if (m_onFinish) m_onFinish();
    EventDispatcher::instance().dispatcher(recruit_end);
}

static const bool recruitRegistered = (
    Scene::views().heroCard =
        [](const HeroCard& hero, SceneViews::Finished finished) {
            auto view = create<RecruitView>(RecruitView::Args{});
            view->setFinishHandler(std::move(finished));
            view->showObtainEffect(hero);
            return view;
        },
    true);
