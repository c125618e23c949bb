#pragma once

#include <functional>

#include "View.h"

// Hovers over a place.
std::shared_ptr<Node> makeTargetMark(Vec place, const std::string& tones);

// A city on a map. It follows nothing by itself: the scene tells it what concerns it. Its layout has what is touched as
// "city", and the ring of a selection as "choose".
class MapCityView : public View {
public:
    explicit MapCityView(int city) : m_city(city) {}
    void onEnter() override { refresh(); }

    int getCityId() const { return m_city; }
    void setTouchHandler(std::function<void()> handler) { m_onTouch = std::move(handler); }
    virtual void refresh() = 0;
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
    virtual bool isOur() const = 0;

protected:
    void loadCity(const std::string& layout);
    bool isSelected() const { return m_isSelected; }
    void showEffect(const char* name, Vec place, bool show);
    virtual std::shared_ptr<Node> makeMenu() const = 0;  // null: there is nothing to be done

private:
    const int m_city;
    std::function<void()> m_onTouch;
    bool m_isSelected = false;
};
