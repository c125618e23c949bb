/*
 * Draws one floor of the tower and opens the dialog of its box. setModel() compares the floor's id
 * with the tower's level number and derives the art, the keeper, the sign and the chest from the
 * result. It also stores the floor for openBox(), so it must run before the box is tapped.
 * openBox() reads the tower data afresh, because it may have changed since the floor was drawn.
 */
#include "RiverTower/TowerItemView.h"

#include "Elements/Marks.h"
#include "Rewards/FamilyRatingWeeklyRewardPanel.h"
#include "RiverTower/TowerKeeper.h"
#include "RiverTower/TowerManager.h"
#include "Serialize.h"
#include "platform/Art.h"
#include "platform/Label.h"

void TowerItemView::initNode() {
    // Stretches only the storey to the wanted width: 300 on a layout 400 wide gives a scale of
    // 0.75.
    need("storey").setScaleX(m_width / getContentSize().width);
    need("box").onTap([this] { openBox(); });
}

void TowerItemView::setModel(const TierRewardConfig& floor) {
    m_floor = &floor;
    const GameTowerData& tower = TowerManager::instance().getTowerData();
    // At level number 12, floor 13 is locked and floor 12 is current. A current floor may already
    // be passed, so it counts as next only while isPassed() is false.
    const bool isCurrent = floor.id == tower.getLevelNum(), isLocked = floor.id > tower.getLevelNum();
    m_isPassed = tower.isPassed(floor.id);
    const bool isNext = isCurrent && !m_isPassed;

    need<Art>("storey").setArt({isNext ? "tower-storey-next" : isLocked ? "tower-storey-locked" : "tower-storey"});
    showTowerKeeper(need("keeper"), floor.icon,
                    m_isPassed ? KeeperState::kBeaten
                    : isLocked ? KeeperState::kLocked
                               : KeeperState::kNext,
                    isNext);

    need("sign.plate").setVisible(!isNext);
    need("sign.next").setVisible(isNext);
    const std::string name = Serialize::format("SingleDaily_TowerItem_2", floor.id);
    need<TextBadge>("sign.next").setString(name);
    need<Label>("sign.guannum").setString(isNext ? "" : name);
    need<Label>("sign.guannum").setColorId(isLocked ? "Gray" : "A0");

    need("box").setVisible(!floor.passreward.empty());
    // Ready has to be tested before Taken: a current floor with a waiting box may count as passed
    // too, and its chest would then look taken.
    need<Chest>("box.chest")
        .setState(isCurrent && tower.isHaveBoxReward() ? Chest::State::Ready
                  : m_isPassed                         ? Chest::State::Taken
                                                       : Chest::State::Closed);
}

// In another lord's room, the player can't open his own boxes.
void TowerItemView::openBox() {
    const GameTowerData& tower = TowerManager::instance().getTowerData();
    if (GameTowerData::myNotTeamLeader()) return;
    // True if the player can take the box. Called when the dialog opens, and again when the player taps its button.
    const auto waits = [floor = m_floor->id] {
        const GameTowerData& now = TowerManager::instance().getTowerData();
        return now.getLevelNum() == floor && now.isHaveBoxReward();
    };
    // The callbacks hold copies of the floor's id and of `waits` instead of `this`, so the dialog
    // doesn't depend on this view staying alive or keeping the same floor.
    g_scene->openDialog<FamilyRatingWeeklyRewardPanel>(
        {.title = Serialize::text("SingleDaily_TowerItem_1"),
         .rewards = rewardsOf(m_floor->passreward),
         .receive = tower.getLevelNum() > m_floor->id,
         .isGray = !waits(),
         .btnCallBack =
             [floor = m_floor->id, waits] {
                 if (waits())
                     TowerManager::instance().onGetLevelRewardRequest();
                 else
                     g_scene->showTips(Serialize::format("SingleDaily_TowerMain_2", floor));
             },
         .quality = 5});
}
