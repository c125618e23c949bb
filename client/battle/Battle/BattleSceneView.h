#pragma once

#include <map>

#include "Battle/BattlePlayer.h"
#include "Scene.h"
#include "platform/Application.h"

class ColorLayer;
class Sprite;
class TroopsView;

// The drawing order in the scene, and within its map layer and effect layer. Higher values are drawn above lower ones.
enum BattleZorder {
    kMapLayer = 0,  // the ground with all troops, and above it the banners of skills
    kEffectLayer = 1,
    kUiLayer = 2,        // the BattleUI; dialogs are above it
    kMaskLayer = 100,    // within the map layer: darkens the ground and all troops that don't take part in a skill
    kZhanHuoLayer = 120  // within the effect layer: smoke
};

// The battlefield on which fights are shown. BattleLoadingScene prepares the fight and then opens this scene. BattleUI
// is the layer with buttons and displays on top.
//
// The layers with the troops and effects are always 960 x 540 and in the middle of the screen, so BattleSceneConfig can
// contain the positions of the troops. On a narrow screen, the layers are moved or scaled.
//
// The fight can run at double speed. This affects the ground, troops, effects and banners, but not dialogs and tips.
class BattleSceneView : public Scene, public BattleField, public BattlePlayerObserver {
public:
    struct Args {
        std::function<void()> initHandler;  // called when the scene is ready
        std::string land;                   // see StageFight::in()
    };
    explicit BattleSceneView(Args args = {})
        : m_initHandler(std::move(args.initHandler)), m_land(std::move(args.land)) {}
    void onEnter() override;
    void onExit() override;
    void setContentSize(Size size) override;
    void update(float dt) override;

    void setAccelerateFactor(float factor) { m_clock->factor = factor; }
    // Adds the banner of a skill below the effects. It follows the speed of the fight.
    void addBanner(std::shared_ptr<Node> banner);

    // --- BattleField: called by the BattlePlayer
    void after(float seconds, std::function<void()> listener) override;
    Node* getEffectLayer() override { return m_effectLayer; }
    float getAccelerateFactor() const override { return m_clock->factor; }
    void shake(float x, float y, float seconds) override;

    // --- BattlePlayerObserver
    void onAddTroops(BattlePerformer& troops) override;
    void onRemoveTroops(BattlePerformer& troops) override;
    void onSkillActived(BattlePerformer& troops, SkillCommon& skill, const BattleAction& action) override;
    void onTroopsBack(BattlePerformer& troops) override;
    void onTroopsDead(BattlePerformer& troops) override;

protected:
    virtual BattlePlayer& getPlayer() const;  // SimulationScene has a BattlePlayer of its own
    virtual void addBattleUI();
    // The views by BattlePerformer::getId().
    const std::map<int, std::shared_ptr<TroopsView>>& getTroopsViews() const { return m_troopsViews; }

private:
    void initLayer();
    void fitLayers();
    void highlight(const BattlePerformer* troops);
    void endHighlights();
    void lighten();

    std::function<void()> m_initHandler;
    const std::string m_land;
    std::shared_ptr<TimeScale> m_clock = std::make_shared<TimeScale>();
    Node *m_mapLayer = nullptr, *m_effectLayer = nullptr;
    float m_shakeSize = 0;
    std::vector<Sprite*> m_grounds;
    Sprite* m_edge = nullptr;  // copy of the ground; visible at the edges of the screen while the map shakes
    ColorLayer* m_maskLayer = nullptr;
    std::map<int, std::shared_ptr<TroopsView>> m_troopsViews;
};

// The battle scene of the game. In debug mode it has keys for developers.
class BattleTestSceneView : public BattleSceneView, public ApplicationListener {
public:
    using BattleSceneView::BattleSceneView;
    void onEnter() override;
    void onExit() override;
    // "1" opens the campaign. While a key is held, a tap on a troop writes its id to the log.
    void onKeyDown(const std::string& key) override;
    void onKeyUp(const std::string&) override { m_key.clear(); }

private:
    std::string m_key;
};
