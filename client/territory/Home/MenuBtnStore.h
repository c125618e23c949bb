#pragma once

#include <map>
#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"

// Sent by a feature to say whether its menu button has something to show. The value is true or false, or a list of ids.
// With the operator '+' or '-', the ids are added to the earlier ones or removed from them.
struct MenuVisibleChange {
    std::string name;  // name of the button
    std::variant<bool, std::vector<int>> value;
    char operate = 0;
};
inline constexpr Event<MenuVisibleChange> on_menu_visible_change{"on_menu_visible_change"};

struct MenuBtnObserver {
    virtual void onRedDotChange(const std::string& /*name*/, std::optional<bool> /*value*/) {}

protected:
    ~MenuBtnObserver() = default;
};

// Stores the last value that each feature has sent, because the buttons are created again with each scene.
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
