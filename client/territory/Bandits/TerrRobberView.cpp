/*
 * Draws a group of bandits on the map and opens the matching dialog on a tap. init() looks the
 * group up by place, remembers the id of its kind and builds the figures and the name plate once.
 * The view doesn't redraw itself: its owner can ask isUpToDate() whether the remembered kind is
 * still there. createMen is static because the dialog shows the same figures at another scale.
 */
#include "Bandits/TerrRobberView.h"

#include "Bandits/TerrRobberPanel.h"
#include "Bandits/TerritoryManager.h"
#include "platform/Art.h"
#include "platform/Label.h"
#include "platform/Skeleton.h"
#include "platform/Theme.h"

REGISTER_VIEW(TerrRobberView, "Territory.TerrRobberView");

namespace {
// Positions of the men, by difficulty. Those at the back come first.
const std::vector<Vec> kPlaces[] = {
    {{0, 9}, {-21, -3}, {21, -3}},
    {{0, 13}, {-25, 6}, {25, 6}, {-13, -6}, {13, -6}},
    {{0, 15}, {-25, 9}, {25, 9}, {-43, -1}, {43, -1}, {-16, -8}, {16, -8}},
};
constexpr float kChiefScale = 1.16f;
}  // namespace

std::shared_ptr<Node> TerrRobberView::createMen(const TerrRobber& robber, float scale) {
    constexpr float kRingRadius = 70, kMin = 26, kMore = 6;
    // Difficulty 1, 2 or 3 gives 3, 5 or 7 men.
    const auto& places = kPlaces[robber.getKind().hard - 1];
    auto men = std::make_shared<Node>();
    // The ring grows with the number of men: 3 men give 26 + 6 * 3 = 44 and 7 men give 68, before
    // scaling. Dividing by kRingRadius turns this into the scale of the picture, about 0.63 for 3
    // men.
    const float radius = (kMin + kMore * static_cast<float>(places.size())) * scale;
    men->add(std::make_shared<Art>(Art::Picture{"outlaws", "", radius / kRingRadius}));
    for (const Vec place : places) {
        Skeleton& man = men->add(std::make_shared<Skeleton>(robber.isBoss() ? "BuBing3" : "HuangJinJun"));
        if (robber.isBoss()) man.setTones("rebel-chiefs");
        man.setSize(robber.isBoss() ? scale * kChiefScale : scale);
        man.play(robber.isBoss() ? "Stand" : "animation", true);
        // Distances scale with the figures, so the formation keeps its shape. All men stand 4
        // units lower than the table says: y 9 at scale 1.12 becomes 5.6.
        man.setPosition(place.x * scale, (place.y - 4) * scale);
    }
    return men;
}

const TerrRobber* TerrRobberView::getRobber() const {
    return TerritoryManager::instance().getRobberBy(m_args.posId, m_args.isBoss);
}

bool TerrRobberView::isUpToDate() const {
    const TerrRobber* robber = getRobber();
    // Compares the kind and not the period, so a new group of the same kind can keep the view,
    // which would look the same.
    return robber && robber->getKind().id == m_robberId;
}

void TerrRobberView::init() {
    View::init();
    const TerrRobber* robber = getRobber();
    // Without bandits the view stays empty and m_robberId stays 0.
    if (!robber) return;
    m_robberId = robber->getKind().id;
    constexpr Size kSize{110, 76};
    constexpr float kFoot = 20, kPlateHeight = 26, kPlateRim = 22;
    setContentSize(kSize);
    setAnchorPoint({0.5f, 0});
    add(createMen(*robber)).setPosition(kSize.width / 2, kFoot);

    auto name = std::make_shared<Label>(
        robber->getKind().name, Label::Style{.font = Font::SB, .size = 16, .color = robber->isBoss() ? "New11" : "A2"});
    // The label is created first because the plate takes its width from it: a name 60 wide gets a
    // plate of 82.
    Node& plate =
        add(std::make_shared<ThemeBox>(Look::Plate, Size{name->getContentSize().width + kPlateRim, kPlateHeight}));
    plate.setPosition(kSize.width / 2, kSize.height + kPlateHeight / 2);
    plate.add(name).setPlacement({});
    // The centre of the plate is at 76 + 13 = 89, above the content size of the view, so the plate
    // is added as a touch area of its own.
    addTouchArea(plate);

    // The handler captures a copy of the arguments and not the view, so it doesn't depend on the
    // view's lifetime.
    setTouch({
        .onEnded =
            [args = m_args](const Touch&) {
                if (args.isBoss)
                    g_scene->openDialog<TerrBossRobberPanel>({.posId = args.posId});
                else
                    g_scene->openDialog<TerrRobberPanel>({.posId = args.posId});
            },
        .name = m_args.isBoss ? "BossRobber" : "robber",
    });
}
