#pragma once

#include <map>

#include "Battle/BattlePlayer.h"
#include "Scene.h"
#include "platform/Application.h"

class ColorLayer;
class TroopsView;

// What lies over what: of the scene's children, and of the map's and the effects' own.
enum BattleZorder {
    kMapLayer = 0,  // the ground, and on it the troops by the order of their places; banners of skills follow it
    kEffectLayer = 1,
    kUiLayer = 2,      // dialogs lie over it
    kMaskLayer = 100,  // over the ground and all troops but those of a skill
    kZhanHuoLayer = 120
};

// The battlefield, on which every fight is watched. A loader has prepared the fight; troops show themselves, and the
// HUD lies over all.
//
// The fight may run at double speed: ground, troops, effects and banners live on its clock, dialogs and tips don't.
class BattleSceneView : public Scene, public BattleField, public BattlePlayerObserver {
public:
    struct Args {
        std::function<void()> initHandler;  // once everything is there
    };
    explicit BattleSceneView(Args args = {}) : m_initHandler(std::move(args.initHandler)) {}
    void onEnter() override;
    void onExit() override;
    void update(float dt) override;

    void setAccelerateFactor(float factor) { m_clock->factor = factor; }
    // Under the effects, on the fight's clock.
    void addBanner(std::shared_ptr<Node> banner);

    // --- what the fight needs
    void after(float seconds, std::function<void()> listener) override;
    Node* getEffectLayer() override { return m_effectLayer; }
    float getAccelerateFactor() const override { return m_clock->factor; }
    void shake(float x, float y, float seconds) override;

    // --- what it tells
    void onAddTroops(BattlePerformer& troops) override;
    void onRemoveTroops(BattlePerformer& troops) override;
    void onSkillActived(BattlePerformer& troops, SkillCommon& skill, const BattleAction& action) override;
    void onTroopsBack(BattlePerformer& troops) override;

protected:
    virtual BattlePlayer& getPlayer() const;  // of the fight that is shown
    virtual void addOverlay();
    // By troop id.
    const std::map<int, std::shared_ptr<TroopsView>>& getTroopsViews() const { return m_troopsViews; }

private:
    void initLayer();
    void highlight(const BattlePerformer* troops);
    void endHighlights();
    void lighten();

    std::function<void()> m_initHandler;
    std::shared_ptr<TimeScale> m_clock = std::make_shared<TimeScale>();
    Node *m_mapLayer = nullptr, *m_effectLayer = nullptr;
    float m_shakeSize = 0;
    Node* m_edge = nullptr;  // the ground again, seen at the screen's edges while the map shakes
    ColorLayer* m_maskLayer = nullptr;
    std::map<int, std::shared_ptr<TroopsView>> m_troopsViews;
};

// The one that fights are watched on: it has keys for developers.
class BattleTestSceneView : public BattleSceneView, public ApplicationListener {
public:
    using BattleSceneView::BattleSceneView;
    void onEnter() override;
    void onExit() override;
    // "1" opens the campaign. While another key is held, a tap on a troop writes its id.
    void onKeyDown(const std::string& key) override;
    void onKeyUp(const std::string&) override { m_key.clear(); }

private:
    std::string m_key;
};
