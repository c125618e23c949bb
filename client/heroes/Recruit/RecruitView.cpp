#include "Recruit/RecruitView.h"

#include <algorithm>

#include "Hero/Hero.h"
#include "Hero/HeroDisplay.h"
#include "Hero/HeroTables.h"
#include "Item/ItemIds.h"
#include "Item/ItemPicture.h"
#include "Serialize.h"
#include "Util/NodeUtil.h"
#include "platform/Art.h"
#include "platform/Audio.h"
#include "platform/Label.h"
#include "platform/Layout.h"
#include "platform/Sprite.h"

REGISTER_DIALOG(RecruitView, "Recruit.RecruitView");

namespace {

constexpr Size kCard{172, 228}, kWonCard{240, 318};
constexpr size_t kRow = 5;
constexpr const char* kFinish = "finish";

// Narrow screens show the cards smaller.
float scaleOfCards() {
    constexpr float kWidest = 930;
    return std::min(1.f, Application::instance().visibleRect().width / kWidest);
}

}  // namespace

RecruitView::RecruitView(Args args) : m_args(std::move(args)) {
    noMask = true;  // it has a ground of its own, which also hears touches where the scene itself shows the view
    openSound = "";
}

void RecruitView::initNode() {
    const Rect screen = Application::instance().visibleRect();
    setContentSize({screen.width, screen.height});
    auto& ground = add(std::make_shared<ColorLayer>(colorOf("080605")));
    ground.setContentSize(getContentSize());
    ground.setTouch({.onEnded = [this](const Touch&) { hurry(); }, .isScale = false});
    auto& rays = add(std::make_shared<Art>(Art::Picture{"rays", "5E4A33/9A7C4E/14100E", 2.3f}));
    rays.setPosition(screen.getCenterXY());
    rays.setOpacity(70);
    EventDispatcher::instance().dispatcher(guide_finger_visible, false);
}

void RecruitView::onExit() {
    EventDispatcher::instance().dispatcher(guide_finger_visible, true);
    Dialog::onExit();
}

Node& RecruitView::addCard(const HeroCard& card, Vec place, Size size) {
    Node& node = add(Layout::load("GameScene/NodeUI/RecruitCard"));
    node.setAnchorPoint({0.5f, 0.5f});
    node.setContentSize(size);
    node.setPosition(place);
    if (const auto hero = Hero::create({.heroId = card.heroId})) {
        showHeroCard(node, *hero);
        node.need("glow").setVisible(!card.isGot && hero->getQuality() >= Quality::kOrange);
        node.need<Label>("level").setString(Serialize::format("Hero_saintLevel", hero->getLevel()));
    }
    node.need("pieces").setVisible(card.isGot);
    node.setOpacity(0);
    node.setScale(0.5f);
    node.runAction(spawn(fadeIn(0.12f), scaleTo(0.25f, scaleOfCards()).eased(Ease::BackOut)));
    return node;
}

// --- a draw

void RecruitView::showExtractEffect(std::vector<HeroCard> heroes, ExtractType type) {
    constexpr float kAll = 4.5f;
    m_heroes = std::move(heroes);
    m_type = type;
    m_cards.resize(m_heroes.size());
    const Vec middle = Application::instance().visibleCenter();
    playEffect(*this, "ChouKa1_2", middle).setScale(1.3f);
    const auto start = [this](const std::string&) { startDealing(1); };
    playEffect(*this, "ChouKa1_1", middle, {.listener = {.onAnimationEvent = start}});
    setTimer(
        kAll, [this] { finish(0.1f); }, kFinish);
    Audio::playEffect("Recruit_AppearCard.mp3");
}

// Two rows of five, or as many as there are in one.
Vec RecruitView::placeOf(size_t index) const {
    constexpr float kColumns[] = {-370, -184, 2, 184, 371}, kUpper = 396, kLower = 156, kMiddle = 276;
    constexpr size_t kDealt[] = {0, 1, 4, 3, 2};  // from the outside to the middle
    const float center = Application::instance().visibleCenter().x, scale = scaleOfCards();
    if (m_heroes.size() > kRow) {
        const float row = index / kRow % 2 == 0 ? kUpper : kLower;
        return {center + kColumns[kDealt[index % kRow]] * scale, kMiddle + (row - kMiddle) * scale};
    }
    constexpr float kStep = 185;
    const float place = static_cast<float>(index) - static_cast<float>(m_heroes.size() - 1) / 2;
    return {center + kStep * place * scale, kMiddle};
}

void RecruitView::startDealing(float speed) {
    if (std::exchange(m_isDealing, true)) return;
    for (size_t first = 0; first < m_heroes.size(); first += kRow)
        dealFrom(first, std::min(first + kRow, m_heroes.size()), speed);
}

// The effect deals a card with each of its events, and what is left at its end.
void RecruitView::dealFrom(size_t first, size_t last, float speed) {
    const auto next = std::make_shared<size_t>(first);
    const auto dealNext = [this, next, last](const std::string&) {
        if (*next < last) deal((*next)++);
    };
    const auto dealAll = [this, next, last] {
        while (*next < last) deal((*next)++);
    };
    const Vec middle = Application::instance().visibleCenter();
    playEffect(*this, "ChouKa01", {middle.x, placeOf(first).y},
               {.listener = {.onAnimationComplete = dealAll, .onAnimationEvent = dealNext},
                .action = last - first > 1 ? "animation2" : "animation"})
        .setSpeed(speed);
}

void RecruitView::deal(size_t index) {
    m_cards[index] = &addCard(m_heroes[index], placeOf(index), kCard);
    const HeroConfig* row = HeroConfig::find(m_heroes[index].heroId);
    Audio::playEffect(row && row->quality == Quality::kOrange ? "Recruit_ChengKa.mp3" : "Recruit_Common.mp3");
}

// --- one who was won

void RecruitView::showObtainEffect(const HeroCard& hero) {
    constexpr float kBurst = 1.3f;
    const Vec middle = Application::instance().visibleCenter();
    const HeroConfig* row = HeroConfig::find(hero.heroId);
    const bool isRare = row && row->quality >= Quality::kOrange;
    playEffect(*this, isRare ? "ChouKa3" : "ChouKa1", middle);
    Audio::playEffect(isRare ? "chouchuanqi.mp3" : "chouputong.mp3");
    addCard(hero, middle, kWonCard);
    setTimer(
        kBurst, [this] { finish(0.1f); }, kFinish);
}

// --- its end

void RecruitView::hurry() {
    if (m_isFinishing) return;
    if (!m_type) return finish(0.05f);
    if (m_isDealing) return;  // the cards are to be read
    constexpr float kRest = 1.5f, kSpeed = 3;
    startDealing(kSpeed);
    setTimer(
        kRest, [this] { finish(0.1f); }, kFinish);
}

void RecruitView::finish(float time) {
    if (std::exchange(m_isFinishing, true)) return;
    removeTimer(kFinish);
    const bool isSpecial = m_type == ExtractType::kSingleSpecial || m_type == ExtractType::kMultiSpecial;
    const bool hasPieces = isSpecial && m_args.particle && std::ranges::any_of(m_heroes, &HeroCard::isGot);
    if (!hasPieces) return runAction(sequence(delay(time), fadeOut(0.3f), call([this] { end(); })));
    runAction(sequence(delay(time), fadeTo(0.3f, 200), call([this] { flyPieces(); }), fadeOut(0.3f), delay(1),
                       call([this] { end(); })));
}

// They belong to the scene: this view fades meanwhile.
void RecruitView::flyPieces() {
    for (size_t i = 0; i < m_cards.size(); ++i) {
        if (!m_heroes[i].isGot || !m_cards[i]) continue;
        Node& piece = g_scene->add(std::make_shared<Sprite>(ItemPicture::of(ItemId::kAnyPiece).picture), kWaitOrder);
        piece.setScale(0.5f);
        piece.setPosition(g_scene->convertToNodeSpace(m_cards[i]->worldBox().getCenterXY()));
        piece.runAction(sequence(delay(0.3f),
                                 moveTo(0.85f, g_scene->convertToNodeSpace(*m_args.particle)).eased(Ease::SineInOut),
                                 delay(0.1f), removeSelf()));
    }
    Audio::playEffect("Recruit_Change.mp3");
}

void RecruitView::end() {
    const auto hold = shared_from_this();
    close();
    if (m_onFinish) m_onFinish();
    if (m_args.particleFinishHandler) m_args.particleFinishHandler();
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
