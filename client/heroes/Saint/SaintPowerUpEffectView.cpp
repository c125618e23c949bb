#include "Saint/SaintPowerUpEffectView.h"

#include "Recruit/RecruitManager.h"
#include "Scene.h"
#include "Serialize.h"
#include "UI/EdgeStrips.h"
#include "UI/PopDialogManager.h"
#include "UI/ViewUtil.h"
#include "Util/NodeUtil.h"
#include "platform/Sprite.h"
#include "platform/Theme.h"

REGISTER_VIEW(SaintPowerUpEffectView, "Hero.SaintPowerUpEffectView");

void SaintPowerUpEffectView::showPower(int64_t old, int64_t power, bool isStrong) {
    // While the player draws new heroes, the strip waits until their cards have disappeared.
    RecruitManager::instance().whenIdle([args = Args{old, power, isStrong}] {
        if (PopDialogManager::instance().postpone([args](Scene&) { showPower(args.old, args.power, args.isStrong); }))
            return;
        if (!g_scene || (g_scene->getType() != SceneType::kHomeScene && g_scene->getType() != SceneType::kWorldScene))
            return;
        // A new strip replaces the last one and begins at its number. For example, if the player replaces a worn item,
        // the server first takes it off. The second strip must compare the new item with the old one.
        static std::weak_ptr<Node> shown;
        const auto last = shown.lock();
        const int64_t from = last ? std::stoll(last->need<Label>("fightPower").getString()) : args.old;
        if (last) last->removeFromParent();
        if (from == args.power) return;
        const auto strip = create<SaintPowerUpEffectView>(Args{from, args.power, args.isStrong});
        if (last) strip->setOpacity(last->getOpacity());
        shown = strip;
        // The strip is drawn above ordinary dialogs that are already open.
        addEdgeStrip(*g_scene, strip, kDialogOrder);
    });
}

SaintPowerUpEffectView::SaintPowerUpEffectView(const Args& args) : m_args(args) {
    fileName = "MenuScene/NodeUI/ZuiQiangZhanLi";
}

void SaintPowerUpEffectView::initNode() {
    constexpr float kAround = 182;  // width of the caption and the arrow beside the number
    const bool rises = m_args.power > m_args.old;
    auto& power = need<Label>("fightPower");
    power.setString(std::to_string(std::max(m_args.old, m_args.power)));
    setContentSize({power.getContentSize().width + kAround, getContentSize().height});
    power.setString(std::to_string(m_args.old));
    if (!m_args.isStrong) {
        auto& title = need<Sprite>("zuiqiangzhanli_title");
        title.setImage("GameScene/word_zongzhanli_1.png", Theme::word(Serialize::text("Hero_totalPower")));
    }
    auto& arrow = need<Sprite>("jiantou");
    arrow.setImage(rises ? "MenuScene/jiantou13.png" : "MenuScene/jiantou14.png",
                   Theme::drawing(rises ? "rise" : "fall"));
    arrow.setRotation(rises ? 90 : -90);
    showOrnament(true, need("bg"), "ZhanLi");
    showViewEffect();
}

void SaintPowerUpEffectView::showViewEffect() {
    constexpr float kCount = 0.5f, kRest = 0.4f;
    setOpacity(0);
    const auto count = [this] {
        ViewUtil::startCountUp(need<Label>("fightPower"), {m_args.old, m_args.power, kCount},
                               [this] { setTimer(kRest, [this] { removeFromParent(); }); });
    };
    runAction(sequence(fadeIn(0.07f), delay(0.2f), call(count), fadeOut(2)));
}
