// effect_list.cpp: what each effect does.
#include "kyr_potions/parts.h"

namespace tarnwick::kyr_potions {
namespace {

bool not_a_player(Object object) { return !object.is_player(); }
bool is_undead(Object object) { return object[harmed_by_heal]; }
bool is_undead_or_spider(Object object) { return is_undead(object) || contains(object.entity_name().text(), "spider"); }
bool is_wither(Object object) { return contains(object.entity_name().text(), "wither"); }

double percent(double factor) { return std::floor(100 * factor); }

}  // namespace

void load_effect_list() {
  for (const EffectDef& def : std::initializer_list<EffectDef>{
           {.name = "invisibility", .description = S("Invisiblity"),
            .get_tt = [](double) { return S("body is invisible").str(); },
            .particle_color = "#7F8392"},
           {.name = "poison", .description = S("Poison"),
            .get_tt = [](double factor) { return S("-1 HP / @1 s", factor); },
            .res_condition = is_undead_or_spider, .timer_uses_factor = true,
            .particle_color = "#4E9331", .uses_factor = true, .lvl1_factor = 1.25, .lvl2_factor = 0.6},
           {.name = "regeneration", .description = S("Regeneration"),
            .get_tt = [](double factor) { return S("+1 HP / @1 s", factor); },
            .res_condition = is_undead, .timer_uses_factor = true,
            .particle_color = "#CD5CAB", .uses_factor = true, .lvl1_factor = 2.5, .lvl2_factor = 1.25},
           {.name = "strength", .description = S("Strength"),
            .get_tt = [](double factor) { return S("+@1% melee damage", 100 * (factor - 1)); },
            .particle_color = "#932423", .uses_factor = true, .lvl1_factor = 1.3, .lvl2_factor = 1.6},
           {.name = "weakness", .description = S("Weakness"),
            .get_tt = [](double factor) { return S("-@1% melee damage", 100 * (1 - factor)); },
            .particle_color = "#485D48", .uses_factor = true, .lvl1_factor = 0.8, .lvl2_factor = 0.6},
           {.name = "water_breathing", .description = S("Water Breathing"),
            .get_tt = [](double) { return S("limitless breathing under water").str(); },
            .res_condition = not_a_player, .particle_color = "#2E5299"},
           {.name = "dolphin_grace", .description = S("Dolphin's Grace"),
            .get_tt = [](double) { return S("swimming gracefully").str(); },
            .res_condition = not_a_player, .hit_timer_step = 1, .particle_color = "#6AABFD"},
           {.name = "leaping", .description = S("Leaping"),
            .get_tt = [](double factor) {
              return factor > 0 ? S("+@1% jumping power", percent(factor)) : S("-@1% jumping power", percent(-factor));
            },
            .res_condition = not_a_player, .particle_color = "#22FF4C", .uses_factor = true, .lvl1_factor = 0.5, .lvl2_factor = 1},
           {.name = "slow_falling", .description = S("Slow Falling"),
            .get_tt = [](double) { return S("decreases gravity effects").str(); },
            .res_condition = not_a_player, .particle_color = "#ACCCFF"},
           {.name = "swiftness", .description = S("Swiftness"),
            .get_tt = [](double factor) { return S("+@1% running speed", percent(factor)); },
            .res_condition = not_a_player, .particle_color = "#7CAFC6", .uses_factor = true, .lvl1_factor = 0.2, .lvl2_factor = 0.4},
           {.name = "slowness", .description = S("Slowness"),
            .get_tt = [](double factor) { return S("-@1% running speed", percent(factor)); },
            .res_condition = not_a_player, .particle_color = "#5A6C81", .uses_factor = true, .lvl1_factor = 0.15, .lvl2_factor = 0.3},
           {.name = "levitation", .description = S("Levitation"),
            .get_tt = [](double factor) { return S("moves body upwards at @1 nodes/s", factor); },
            .particle_color = "#420E7E", .uses_factor = true, .lvl1_factor = 0.9, .lvl2_factor = 1.8},
           {.name = "night_vision", .description = S("Night Vision"),
            .get_tt = [](double) { return S("improved vision during the night").str(); },
            .res_condition = not_a_player, .particle_color = "#1F1FA1"},
           {.name = "darkness", .description = S("Darkness"),
            .get_tt = [](double factor) { return S("surrounded by darkness\nnot seeing anything beyond @1 nodes", factor); },
            .res_condition = not_a_player, .particle_color = "#000000", .uses_factor = true, .lvl1_factor = 30, .lvl2_factor = 20},
           {.name = "glowing", .description = S("Glowing"),
            .get_tt = [](double) { return S("more visible at all times").str(); },
            .particle_color = "#FFFF77"},
           {.name = "health_boost", .description = S("Health Boost"),
            .get_tt = [](double factor) { return S("HP increased by @1", factor); },
            .res_condition = not_a_player, .particle_color = "#FF2222", .uses_factor = true, .lvl1_factor = 4, .lvl2_factor = 8},
           {.name = "absorption", .description = S("Absorption"),
            .get_tt = [](double factor) { return S("absorbs up to @1 incoming damage", factor); },
            .res_condition = not_a_player, .particle_color = "#B59500", .uses_factor = true, .lvl1_factor = 4, .lvl2_factor = 8},
           {.name = "fire_resistance", .description = S("Fire Resistance"),
            .get_tt = [](double) { return S("resistance to fire damage").str(); },
            .res_condition = not_a_player, .particle_color = "#E49A3A", .damage_modifier = Name("is_fire")},
           {.name = "resistance", .description = S("Resistance"),
            .get_tt = [](double factor) { return S("resist @1% of incoming damage", percent(factor)); },
            .res_condition = not_a_player, .particle_color = "#2552A5", .uses_factor = true, .lvl1_factor = 0.2, .lvl2_factor = 0.4,
            .damage_modifier = Name(), .modifier_func = [](double damage, EffectValues& values) { return damage - values.factor * damage; }},
           {.name = "luck", .description = S("Luck"), .res_condition = not_a_player, .particle_color = "#7BFF42", .uses_factor = true},
           {.name = "bad_luck", .description = S("Bad Luck"), .res_condition = not_a_player, .particle_color = "#887343", .uses_factor = true},
           {.name = "bad_omen", .description = S("Bad Omen"),
            .get_tt = [](double) { return S("danger is imminent").str(); },
            .particle_color = "#472331", .uses_factor = true},
           {.name = "hero_of_village", .description = S("Hero of the Village"), .particle_color = "#006D2A"},
           {.name = "withering", .description = S("Withering"),
            .get_tt = [](double factor) { return S("-1 HP / @1 s, can kill", factor); },
            .res_condition = is_wither, .timer_uses_factor = true,
            .particle_color = "#292929", .uses_factor = true, .lvl1_factor = 2, .lvl2_factor = 1},
           {.name = "frost", .description = S("Frost"),
            .get_tt = [](double factor) { return S("-1 HP / 1 s, can kill, -@1% running speed", percent(factor)); },
            .res_condition = not_a_player, .hit_timer_step = 1,
            .particle_color = "#5B7DAA", .uses_factor = true, .lvl1_factor = 0.1, .lvl2_factor = 0.2},
           {.name = "blindness", .description = S("Blindness"),
            .get_tt = [](double) { return S("impaired sight").str(); },
            .res_condition = not_a_player, .particle_color = "#686868"},
           {.name = "nausea", .description = S("Nausea"),
            .get_tt = [](double factor) { return S("not feeling very well...\nfrequency: @1 / 1 s", factor); },
            .res_condition = not_a_player, .timer_uses_factor = true,
            .particle_color = "#60AA30", .uses_factor = true, .lvl1_factor = 2, .lvl2_factor = 1},
           {.name = "food_poisoning", .description = S("Food Poisoning"),
            .get_tt = [](double factor) { return S("exhausts by @1 per second", factor); },
            .res_condition = not_a_player, .particle_color = "#83A061", .uses_factor = true, .lvl1_factor = 100, .lvl2_factor = 200},
           {.name = "saturation", .description = S("Saturation"),
            .get_tt = [](double factor) { return S("saturates by @1 per second", factor); },
            .res_condition = not_a_player, .particle_color = "#CEAE29", .uses_factor = true},
       }) register_effect(def);
}

}  // namespace tarnwick::kyr_potions
