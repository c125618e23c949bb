#pragma once

#include "Battle/BattleDataManager.h"
#include "NodeUI.h"

class BattleSceneView;
class ProgressBar;

// The buttons and displays on top of a fight: the panels of both sides, the round, the war drums, the queue of armies,
// and the buttons 加速 (speed), 跳过 (skip) and 退出 (quit). The play mode decides which buttons are visible.
class BattleUI : public NodeUI, public BattlePlayerObserver, public BattleObserver {
public:
    static constexpr float kNarrow = 880;  // on narrower screens, the round is below the panels of the two sides
    explicit BattleUI(BattleSceneView& scene);
    void onEnter() override;
    void setContentSize(Size size) override;
    void update(float dt) override;  // refreshes both panels once per frame

    void onStartPlayBattle(int round) override { showRound(round); }
    void onNextRound(int round) override { showRound(round); }
    void onTroopsAttack(BattlePerformer& troops, SkillCommon& skill) override;
    void onBattleQueueChanged() override { refreshArmyQueue(); }
    void onLoadBattleFinish(int64_t reportId) override;

protected:
    void initNode() override;

private:
    // The panel of one side, with the values that it shows now.
    struct Side {
        Node* panel = nullptr;
        ProgressBar* bar = nullptr;
        Node *drum = nullptr, *mark = nullptr;
        int64_t total = 0, left = -1;
        int heroes = -1;
    };
    void initButtons();
    void initSide(bool isEnemy);
    void refreshInfo(bool isEnemy);
    void refreshTroops(bool isEnemy, bool isAnimated);
    void showRound(int round);
    void arrange();
    void playDrumEffect();
    void runDrumEffect(Node& drum);

    void refreshAccelerateFactor(int factor);
    int readAccelerateFactor() const;
    void saveAccelerateFactor() const;
    void onSkip();

    void refreshArmyQueue();
    void setTeamMessageShow(bool isShow, bool isAnimated);

    BattleSceneView& m_scene;
    Side m_sides[2];  // attacker, defender
    int m_acceFactor = 1;
    int64_t m_skipPrice = 0;
    bool m_isShowTeam = true;
};
