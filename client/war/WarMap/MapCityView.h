#pragma once

#include <functional>

#include "View.h"

// Creates an arrow that moves up and down above a place of the map.
std::shared_ptr<Node> makeTargetMark(Vec place, const std::string& tones);

// Base class for the view of a city on a map. The view observes nothing, so its MapScene calls refresh() after a
// change. The layout needs two nodes: "city" receives taps, and "choose" marks the selected city or the start of a
// march.
class MapCityView : public View {
public:
    explicit MapCityView(int city) : m_city(city) {}
    void onEnter() override { refresh(); }

    int getCityId() const { return m_city; }
    void setTouchHandler(std::function<void()> handler) { m_onTouch = std::move(handler); }
    virtual void refresh() = 0;
    // The scene shows the menu of the selected city. Subclasses can show more details of it.
    void setSelected(bool selected);

    // How the city looks while the player chooses the target of a march.
    enum class Reach {
        kNone,  // the player isn't choosing
        kOrigin,
        kTarget,
        kFar
    };
    void showReach(Reach reach);
    virtual bool isOur() const = 0;

protected:
    void loadCity(const std::string& layout);
    bool isSelected() const { return m_isSelected; }
    void showEffect(const char* name, Vec place, bool show);
    virtual std::shared_ptr<Node> makeMenu() const = 0;  // the buttons around the selected city; null if there are none

private:
    const int m_city;
    std::function<void()> m_onTouch;
    bool m_isSelected = false;
};
