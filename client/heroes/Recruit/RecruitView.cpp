#include "Recruit/RecruitView.h"

#include "Depot/ItemUtil.h"
#include "Util/NodeUtil.h"
#include "platform/Label.h"
#include "platform/Sprite.h"
#include "platform/Theme.h"

void RecruitView::showObtainEffect(const HeroCard& hero) {
    constexpr float kShown = 2.5f;
    const int quality = ItemUtil::getQuality(hero.heroId);
    auto& card = m_csNode->need<Sprite>("card");
    card.setMissing(
        Theme::heroCard(ItemUtil::getName(hero.heroId), quality, Theme::Country::None, card.getContentSize()));
    card.setImage("Hero/" + std::to_string(hero.heroId) + ".png");
    m_csNode->need("isGot").setVisible(hero.isGot);
    const auto effect = createEffect("HuoDe");
    m_csNode->need("effect").addChild(effect);
    card.setScale(0.4f);
    card.runAction(scaleTo(0.35f, 1).eased(Ease::BackOut));
    setTimer(kShown, [this] { finish(); });
}

void RecruitView::finish() {
    if (std::exchange(m_isFinished, true)) return;
    runAction(sequence(fadeOut(0.3f), call([this] {
                           const auto finished = std::move(m_onFinish);
                           removeFromParent();
                           if (finished) finished();
                       })));
}

static const bool isRegistered = (
    Scene::views().heroCard =
        [](const HeroCard& hero, SceneViews::Finished finished) {
            auto view = create<RecruitView>();
            view->setFinishHandler(std::move(finished));
            view->showObtainEffect(hero);
            return view;
        },
    true);
