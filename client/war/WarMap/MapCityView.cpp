/*
 * Draws the states of a city on a map: selected, decorated with effects, or marked as a possible
 * target. MapScene drives it by setSelected() and showReach(), and taps go back through the
 * handler that the scene has set. Marks and effects are found again by their node names, so
 * repeated calls don't pile them up.
 */
#include "WarMap/MapCityView.h"

#include "Util/NodeUtil.h"
#include "WarMap/MapScene.h"
#include "platform/Art.h"

std::shared_ptr<Node> makeTargetMark(Vec place, const std::string& tones) {
    constexpr float kTime = 0.5f;
    auto mark = std::make_shared<Art>("target", tones);
    mark->setName("target");
    mark->setPosition(place);
    // Both moves end at fixed places, so the mark doesn't drift: from y = 50, it goes to 60 and
    // back to 50 in one second.
    mark->runAction(repeatForever(
        sequence(moveTo(kTime, place + Vec{0, 10}).eased(Ease::SineOut), moveTo(kTime, place).eased(Ease::SineOut))));
    return mark;
}

void MapCityView::loadCity(const std::string& layout) {
    loadLayout(layout).need("city").setTouch({
        .onEnded =
            [this](const Touch&) {
                if (m_onTouch) m_onTouch();
            },
        .isSwallow = false,
        .isScale = false,
    });
}

void MapCityView::showEffect(const char* name, Vec place, bool show) {
    Node* effect = find(name);
    if (!show && effect) effect->removeFromParent();
    if (!show || effect) return;
    Node& added = m_csNode->add(createEffect(name, {.isLoop = true}));
    added.setName(name);
    added.setPosition(place);
    need("city").addTouchArea(added);
}

void MapCityView::setSelected(bool selected) {
    // This comes first, because refresh() and makeMenu() of a subclass can ask isSelected().
    m_isSelected = selected;
    need("choose").setVisible(selected);
    refresh();
    if (MapScene* scene = MapScene::running()) scene->showMenu(selected ? makeMenu() : nullptr, m_city);
}

void MapCityView::showReach(Reach reach) {
    constexpr float kDim = 0.55f * 255;
    m_csNode->setOpacity(reach == Reach::kFar ? kDim : 255);
    // After the choice, kNone brings back the mark of a city that is still selected.
    need("choose").setVisible(reach == Reach::kOrigin || (reach == Reach::kNone && m_isSelected));
    if (Node* old = find("target")) old->removeFromParent();
    if (reach != Reach::kTarget) return;
    Node& city = need("city");
    city.addTouchArea(
        m_csNode->add(makeTargetMark({0, city.getBoundingBox().getMaxY() - 8}, isOur() ? "jade" : "red")));
}
