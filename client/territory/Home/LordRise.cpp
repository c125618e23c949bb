#include "Home/LordRise.h"

#include "Figures/Moment.h"
#include "Figures/PlayerPictures.h"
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
    LordRiseView();
    void onEnter() override;
    void onExit() override;

private:
    void flyToHead();
    Node *m_stage, *m_level;
    int m_listener = 0;
};

LordRiseView::LordRiseView() {
    constexpr float kFigure = 1.5f, kSilk = 244, kFoot = 330;
    setName("LordRiseView");
    const Rect screen = Application::instance().visibleRect();
    setContentSize({screen.width, screen.height});
    m_stage = &add(std::make_shared<Node>());
    auto& shade = m_stage->add(std::make_shared<ColorLayer>(kBlack, 100));
    shade.setContentSize(getContentSize());
    // The sky ends behind the silk.
    Node& above = m_stage->add(std::make_shared<Node>());
    above.setContentSize({screen.width, kSilk + 6});
    above.setPosition(0, screen.height - kSilk - 6);
    above.setClipping(true);
    const float left = (screen.width - 960) / 2, foot = -(540 - kSilk - 6);
    Moment& sky = above.add(std::make_shared<Moment>(Moment::Look{.at = 0}));
    sky.setPosition(left, foot);
    const std::string figure = getPlayerFigure(GamePlayer::instance().getIcon());
    sky.rise(std::make_shared<Art>(Art::Picture{figure, "", kFigure}), {480, kFoot}, 0.1f);
    Moment& silk = m_stage->add(std::make_shared<Moment>(Moment::Look{.sky = "none"}));
    silk.setPosition(left, screen.height - 540);

    const std::string level = Serialize::format("Hero_saintLevel", GamePlayer::instance().getLevel());
    m_level = &add(
        std::make_shared<Label>(level, Label::Style{.font = Font::K, .size = 70, .color = "FFEBB4", .outline = 3.6f}));
    m_level->setAnchorPoint({0.5f, 0.5f});
    m_level->setPosition(screen.width / 2, screen.height - kSilk - 42);
    comeIn(*m_level, 0.35f, {}, 1.8f, 0.15f);
}

void LordRiseView::onEnter() {
    constexpr float kRests = 1.8f;
    PopDialogManager::instance().beginMoment(*this);
    Audio::playEffect("lvup.mp3");
    setTimer(kRests, [this] { flyToHead(); });
    const auto hurry = [this](const Touch&) {
        flyToHead();
        return false;
    };
    m_listener = Application::instance().input().addListener({.onBegan = hurry, .isSwallow = false}, -1);
}

void LordRiseView::onExit() {
    Application::instance().input().removeListener(m_listener);
    PopDialogManager::instance().endMoment(*this);
}

void LordRiseView::flyToHead() {
    constexpr float kFlies = 0.3f, kSmall = 0.3f;
    removeAllTimer();
    if (!m_stage) return;
    std::exchange(m_stage, nullptr)->runAction(fadeOut(kFlies));
    Node* head = g_scene->find("sceneUI.player_info.icon");
    m_level->stopAllActions();
    m_level->setOpacity(255);
    const Vec place = head ? convertToNodeSpace(head->worldBox().getCenterXY()) : m_level->getPosition();
    m_level->runAction(spawn(moveTo(kFlies, place).eased(Ease::SineIn), scaleTo(kFlies, kSmall)));
    runAction(sequence(delay(kFlies), call([] {
                           if (Node* info = g_scene->find("sceneUI.player_info"))
                               playEffect(*info, "Level", info->need("icon").getPosition());
                       }),
                       removeSelf()));
}

}  // namespace

void LordRise::announce() {
    PopDialogManager::instance().addPopDialog(
        {.name = "Home.LordRise",
         .func = []() -> Node* { return &g_scene->add(std::make_shared<LordRiseView>(), kMomentOrder); },
         .level = DialogLevel::kSecLevel,
         .scenes = {"MenuScene"},
         .onlyone = true,
         .bCheck = true});
}
