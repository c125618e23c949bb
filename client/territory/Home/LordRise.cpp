/*
 * Builds an announcement over the current scene and ends it by shrinking its text into a target
 * node. announce() only queues the lord's version with the dialogs, while show() adds the view to
 * the scene at once. When the view enters the scene, it starts a timer, and either this timer or a
 * touch starts the flight. The view removes itself after the flight. A null m_stage marks that the
 * flight has begun.
 */
#include "Home/LordRise.h"

#include "Figures/Moment.h"
#include "Looks/PlayerPictures.h"
#include "Player/GamePlayer.h"
#include "Scene.h"
#include "Serialize.h"
#include "UI/PopDialogManager.h"
#include "Util/NodeUtil.h"
#include "platform/Application.h"
#include "platform/Art.h"
#include "platform/Audio.h"
#include "platform/Label.h"

namespace {

class LordRiseView : public Node {
public:
    LordRiseView(std::shared_ptr<Node> figure, const std::string& reached, std::string goal);
    void onEnter() override;
    void onExit() override;

private:
    void flyToGoal();
    const std::string m_goal;
    Node *m_stage, *m_reached;
};

LordRiseView::LordRiseView(std::shared_ptr<Node> figure, const std::string& reached, std::string goal)
    : m_goal(std::move(goal)) {
    constexpr float kSilk = 244;
    setName("LordRiseView");
    fillScreen();
    m_stage = &add(std::make_shared<Node>());
    m_stage->fillScreen();
    m_stage->add(std::make_shared<ColorLayer>(kBlack, 100)).fillScreen();
    // The sky ends behind the silk banner.
    Node& above = m_stage->add(std::make_shared<Node>());
    // The width comes from the left and right placement, so 0 is enough here. The height is 250,
    // which is 6 more than kSilk.
    above.setContentSize({0, kSilk + 6});
    above.setPlacement({.left = 0, .right = 0, .top = 0});
    above.setClipping(true);
    Moment& sky = above.add(std::make_shared<Moment>(Moment::Look{.at = 0}));
    sky.setPlacement({.top = 0});
    sky.rise(std::move(figure), {480, kSilk}, 0.1f);
    Moment& silk = m_stage->add(std::make_shared<Moment>(Moment::Look{.sky = "none"}));
    silk.setPlacement({.top = 0});

    // The text is a child of the view and not of m_stage, so it stays visible while the stage
    // fades out.
    m_reached = &add(std::make_shared<Label>(
        reached, Label::Style{.font = Font::K, .size = 70, .color = "paleGold", .outline = 3.6f}));
    m_reached->setAnchorPoint({0.5f, 0.5f});
    // Keeps the middle of the text 286 below the top for any height of the label: with a height of
    // 80, its upper edge is at 246.
    m_reached->setPlacement({.top = kSilk + 42 - m_reached->getContentSize().height / 2});
    comeIn(*m_reached, 0.35f, {}, 1.8f, 0.15f);
}

void LordRiseView::onEnter() {
    constexpr float kRests = 1.8f;
    PopDialogManager::instance().beginAnnouncement(*this);
    Audio::playEffect("lvup.mp3");
    setTimer(kRests, [this] { flyToGoal(); });
    setTouch({.onEnded = [this](const Touch&) { flyToGoal(); }, .isScale = false});
}

// Ends the announcement here and not in flyToGoal(), so that it also ends if the view is removed
// before the flight.
void LordRiseView::onExit() { PopDialogManager::instance().endAnnouncement(*this); }

void LordRiseView::flyToGoal() {
    constexpr float kFlies = 0.3f, kSmall = 0.3f;
    removeAllTimer();
    // The timer and several touches can all lead here. The first call sets m_stage to null, so the
    // later ones don't start a second flight.
    if (!m_stage) return;
    std::exchange(m_stage, nullptr)->runAction(fadeOut(kFlies));
    Node* goal = g_scene->find(m_goal);
    // A touch can come while the text is still appearing. Its actions would then compete with the
    // flight, and it could stay partly transparent.
    m_reached->stopAllActions();
    m_reached->setOpacity(255);
    // Without a goal on the scene, the text shrinks where it is.
    const Vec place = goal ? convertToNodeSpace(goal->worldBox().getCenterXY()) : m_reached->getPosition();
    m_reached->runAction(parallel(moveTo(kFlies, place).eased(Ease::SineIn), scaleTo(kFlies, kSmall)));
    // Looks for the goal again, because its node may have been removed or replaced during the
    // flight.
    runAction(sequence(delay(kFlies), call([this] {
                           if (const Node* reached = g_scene->find(m_goal))
                               playEffect(*reached->getParent(), "Level", reached->getPosition());
                       }),
                       removeSelf()));
}

// The whole figure of the lord. The banner covers the legs.
std::shared_ptr<Node> figureOfLord() {
    constexpr float kFigure = 1.2f, kLegs = 80;
    auto ground = std::make_shared<Node>();
    ground->add(std::make_shared<Art>(getPlayerFigure(GamePlayer::instance().getIcon(), kFigure)))
        .setPosition(0, -kLegs);
    return ground;
}

}  // namespace

void LordRise::announce() {
    PopDialogManager::instance().addPopDialog(
        {.name = "Home.LordRise",
         .func =
             [] {
                 // Runs when the dialog's turn comes, so the level and the figure are those of
                 // that moment.
                 return show(figureOfLord(), Serialize::format("Hero_saintLevel", GamePlayer::instance().getLevel()),
                             "sceneUI.player_info.icon");
             },
         .level = DialogLevel::kSecLevel,
         .scenes = {"MenuScene"},
         .onlyone = true,
         .bCheck = true});
}

Node* LordRise::show(std::shared_ptr<Node> figure, const std::string& reached, const std::string& goal) {
    return &g_scene->add(std::make_shared<LordRiseView>(std::move(figure), reached, goal), kAnnouncementOrder);
}
