#pragma once

#include "EventDispatcher.h"

// Events of the world map.
inline constexpr Event<> world_scene_enter{"world_scene_enter"};
inline constexpr Event<> city_state_changed{"city_state_changed"};
inline constexpr Event<> city_owner_changed{"city_owner_changed"};
// The menu of a city has opened. Both events are sent.
inline constexpr Event<> city_nemu_open{"city_nemu_open"};
inline constexpr Event<> city_menu_open{"city_menu_open"};
// The inside of a city (CityUI) has been opened or closed.
inline constexpr Event<> enter_city{"enter_city"};
inline constexpr Event<> exit_city{"exit_city"};
inline constexpr Event<> city_create_build{"city_create_build"};
inline constexpr Event<> build_upgrade_start{"build_upgrade_start"};
inline constexpr Event<> add_troop_hp{"add_troop_hp"};
inline constexpr Event<> march_army_start{"march_army_start"};
inline constexpr Event<> march_army_changed{"march_army_changed"};
inline constexpr Event<> fight_start{"fight_start"};
inline constexpr Event<> fight_end{"fight_end"};
inline constexpr Event<> stg_end_update{"stg_end_update"};  // the effect of a stratagem or its waiting time has ended
inline constexpr Event<> world_map_relation_changed{"world_map_relation_changed"};
