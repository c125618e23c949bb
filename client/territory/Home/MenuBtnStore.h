#pragma once

#include <map>
#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"

// A feature says whether its menu button has something to show: yes or no, or the ids of what there is. With "+" and
// "-" the ids come to those that were told before, or go.
struct MenuVisibleChange {
    std::string name;  // of the button
    std::variant<bool, std::vector<int>> value;
    char operate = 0;
};
inline constexpr Event<MenuVisibleChange> on_menu_visible_change{"on_menu_visible_change"};

struct MenuBtnObserver {
    virtual void onRedDotChange(const std::string& /*name*/, std::optional<bool> /*value*/) {}

protected:
    ~MenuBtnObserver() = default;
};

// What the features said. It is kept for the whole run: overlays come and go.
class MenuBtnStore : public BaseModel<MenuBtnObserver>, public Singleton<MenuBtnStore> {
public:
    MenuBtnStore() { listen(on_menu_visible_change, &MenuBtnStore::onChange); }
    std::optional<bool> getRedDotValue(const std::string& name) const;

private:
    struct Entry {
        std::optional<bool> value;
        std::optional<std::vector<int>> data;
    };
    void onChange(const MenuVisibleChange& change);
    std::map<std::string, Entry> m_values;
};
