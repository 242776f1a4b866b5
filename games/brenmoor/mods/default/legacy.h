// Names of earlier versions, for modules that were written against them.
#pragma once
#include <source_location>
#include "default/chest.h"
#include "player_api/player_api.h"

namespace brenmoor::default_ {

// The spelling of the old name is part of what callers use, so it must stay.
inline std::string gui_suvival_form() { return gui_survival_form(); }
// Empty strings, so that forms which still join them in stay valid and gain nothing.
inline constexpr const char *gui_bg = "", *gui_bg_img = "", *gui_slots = "";  // every form has the look by itself

using chest::register_chest;
// These are references, not copies: a model or an attached player entered under the old name shows
// up under the new one as well.
inline constexpr auto& registered_player_models = player_api::registered_models;
inline constexpr auto& player_attached = player_api::player_attached;
inline constexpr auto& player_register_model = player_api::register_model;
inline constexpr auto& player_get_animation = player_api::get_animation;
inline constexpr auto& player_set_model = player_api::set_model;
inline constexpr auto& player_set_textures = player_api::set_textures;
inline constexpr auto& player_set_animation = player_api::set_animation;

// The default argument is evaluated where the function is called, so the log names the caller's
// file and line.
void register_falling_node(Name node, Text texture = {}, std::source_location caller = std::source_location::current());
void spawn_falling_node(Pos pos, Name node);
std::optional<Pos> intersects_protection(Pos low, Pos high, const std::string& player, double interval = 4);

}  // namespace brenmoor::default_

namespace brenmoor {

inline constexpr int LIGHT_MAX = default_::LIGHT_MAX;
// Functions, unlike the constant above, because the values are read from the registered liquids at
// each call. They follow later changes to the nodes, but can be used only once the liquids are
// registered.
inline Alpha WATER_ALPHA() { return item_def("default:water_source").alpha; }
inline int WATER_VISC() { return item_def("default:water_source").viscosity; }
inline int LAVA_VISC() { return item_def("default:lava_source").viscosity; }

}  // namespace brenmoor
