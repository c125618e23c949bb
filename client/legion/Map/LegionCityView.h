#pragma once

#include <functional>

#include "Map/WarMap.h"
#include "View.h"

// A city on the map of a war, with what goes on there. It doesn't follow the map: the scene tells it what concerns it.
class LegionCityView : public View {
public:
    struct Args {
        GameMapType map = GameMapType::kLegionMap;
        int city = 0;
    };
    explicit LegionCityView(Args args) : m_args(args) {}
    void init() override;
    void onEnter() override { refresh(); }
    void update(float dt) override;  // while a tower has somebody to shoot at

    int getCityId() const { return m_args.city; }
    void setTouchHandler(std::function<void()> handler) { m_onTouch = std::move(handler); }
    void refresh();
    // Shows more of it; the scene also gets a menu of what can be done here.
    void setSelected(bool selected);

    // While the player chooses where a march goes.
    enum class Reach {
        kNone,  // he doesn't
        kOrigin,
        kTarget,
        kFar
    };
    void showReach(Reach reach);

private:
    const LegionCity* city() const;
    void refreshStrategies();
    void refreshBox();
    void refreshShop();
    void refreshTower();
    double getAttackInterval() const;  // seconds between two arrows, 0 for none
    void shoot(int64_t marchId);
    void showEffect(const char* name, Vec place, bool show);
    std::shared_ptr<Node> makeMenu() const;

    const Args m_args;
    std::function<void()> m_onTouch;
    bool m_isSelected = false;
    std::map<int64_t, double> m_marchs;  // in reach of the tower, with the seconds since its last arrow
};
