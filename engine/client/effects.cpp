/*
 * Turns sounds and particles into shared records and hands them to the players they reach.
 * play_sound, unless it plays once, and add_spawner file a Lasting entry, then notice() adds the
 * record to the waiting list of each player reached and, for a captioned sound, notes its words
 * and fuse. Stopping, fading and removing find the entry by its id, change or drop it and send an
 * altered copy the same way. Entries that are over may stay filed for a while: readers skip them
 * with is_over(), and last() clears them out now and then.
 */
#include "engine/client/effects.h"
#include <algorithm>
#include <map>
#include <unordered_map>
#include "engine/base/clock.h"
#include "engine/base/per_game.h"
#include "engine/base/text.h"
#include "engine/client/records.h"
#include "engine/world/store.h"

namespace engine {
namespace {

constexpr std::size_t effects_kept = 1000;
constexpr Micros second = 1'000'000, longest_sound = 600 * second;

using Shared = std::shared_ptr<const Effect>;
// All players reached share one immutable record, so a change needs a new Effect and never touches
// one already noticed.
constexpr Field<std::vector<Shared>> noticed{"client:effects"};
constexpr Field<std::vector<HeardCaption>> read_captions{"client:captions"};
struct Fuse {
  SoundPlace at;
  Micros begins, ends;
};
constexpr Field<std::vector<Fuse>> heard_fuses{"client:heard_fuses"};

// Relies on the order of Effect::Kind: the kinds of sound come first and end with faded_sound. The
// same comparison is used further down.
const std::string& meant_for(const Effect& e) { return e.kind <= Effect::faded_sound ? e.place.to : e.particles.to; }

struct Lasting {
  Shared effect;
  Micros ends;                                    // 0 = never by itself
  std::vector<std::string> over{};                // spawners: players for whom it was removed
  // Is worked out from `effect`, so it must stay declared after it.
  Player only = find_player(meant_for(*effect));  // another one after they have left and come back
};
struct Caption {
  Text words;
  // 0 = it has no fuse.
  Micros fuse;
};
struct LiveEffects {
  std::vector<Lasting> lasting;
  std::size_t look_through_at = 100;  // how many there may be before those that are over are looked for
  SoundHandle last_sound = 0;
  std::unordered_map<Name, Caption> captions{};  // of sounds
  std::unordered_map<Name, std::string> names{};
  std::vector<Name> awaited{};
};
PerGame<LiveEffects> live_effects;

// Over when its time has come, when the object that carried it is gone, or when the one player it
// was meant for has left. An id without a living object tells a lost carrier from none at all.
bool is_over(const Lasting& l) {
  const Effect& e = *l.effect;
  const Object carrier = e.kind == Effect::sound ? e.place.object : e.particles.attached;
  return (l.ends && l.ends <= step_time()) || (carrier.id() && !carrier) || (!meant_for(e).empty() && !l.only);
}
void last(Lasting effect) {
  // Doubling the limit keeps the sweeps rare. If 40 of 100 entries survive, the next sweep comes
  // at 180.
  if (live_effects->lasting.size() >= live_effects->look_through_at) {
    std::erase_if(live_effects->lasting, is_over);
    live_effects->look_through_at = 2 * live_effects->lasting.size() + 100;
  }
  live_effects->lasting.push_back(std::move(effect));
}
// The sound or spawner of this id, unless it is over.
Lasting* find_lasting(Effect::Kind kind, std::uint64_t id) {
  // An entry that is over but not yet swept counts as missing, so nobody can stop or fade it.
  for (Lasting& l : live_effects->lasting)
    if (l.effect->kind == kind && l.effect->id == id) return is_over(l) ? nullptr : &l;
  return nullptr;
}
// Takes a pointer into the vector, as find_lasting gives it. Afterwards that pointer and those to
// later entries are no longer valid.
void forget(const Lasting* effect) {
  live_effects->lasting.erase(live_effects->lasting.begin() + (effect - live_effects->lasting.data()));
}

// The object goes before a fixed place. Nothing comes back when the sound has neither.
std::optional<Vec> place_of(const SoundPlace& sound) { return sound.object.id() ? sound.object.find_pos() : sound.pos; }

std::optional<Vec> place_of(const Effect& e) {
  if (e.kind <= Effect::faded_sound) return place_of(e.place);
  return e.particles.attached.id() ? e.particles.attached.find_pos() : std::optional(e.particles.pos.low);
}

// Sounds reach those who are near enough, particles everybody.
bool reaches(const Effect& e, Player player) {
  // A named receiver settles it: neither `except` nor the distance is looked at.
  if (const std::string& to = meant_for(e); !to.empty()) return to == player.name();
  if (e.kind > Effect::faded_sound) return true;
  if (e.place.except == player.name() && !e.place.except.empty()) return false;
  const std::optional<Vec> from = place_of(e.place);
  // A sound without a place is heard everywhere.
  return !from || distance(*from, player.pos()) <= e.place.distance;
}

// What sounds once more from the same place, or from the same creature, counts once, by its last sound.
void hear(Player player, const HeardCaption& heard) {
  constexpr double same_place = 1;
  constexpr std::size_t most = 50;  // of whom nobody types for
  std::vector<HeardCaption>& all = player.get(read_captions);
  std::erase_if(all, [&](const HeardCaption& before) {
    // Two sounds without any place count as the same place, but one with and one without do not.
    const bool is_same_place =
        before.place && heard.place ? distance(*before.place, *heard.place) < same_place : before.place == heard.place;
    // With a source, the creature decides, however far it has moved between the two sounds.
    // Otherwise less than one node apart is the same place.
    return before.words == heard.words && (heard.source.id() ? before.source == heard.source : is_same_place);
  });
  // The oldest caption makes room for the newest.
  if (all.size() == most) all.erase(all.begin());
  all.push_back(heard);
}

void notice(Effect effect) {
  // Fixed now, because the object may move or vanish before the record is read.
  effect.from = place_of(effect);
  const Shared shared = std::make_shared<const Effect>(std::move(effect));
  for (const Player player : players()) {
    if (!reaches(*shared, player)) continue;
    auto& effects = player.get(noticed);
    // For a player whose effects nobody takes, the older half is dropped at 1000.
    if (effects.size() == effects_kept) effects.erase(effects.begin(), effects.begin() + effects_kept / 2);
    effects.push_back(shared);
    // Stops and fades carry the name of their sound too, but must not give its caption again.
    if (shared->kind != Effect::sound) continue;
    const auto caption = live_effects->captions.find(shared->what.name);
    if (caption == live_effects->captions.end()) continue;
    const auto& [text, fuse] = caption->second;
    hear(player, {text.str(), place_of(shared->place), shared->place.object, shared->place.to.empty()});
    auto& fuses = player.get(heard_fuses);
    // Fuses that have burned down are cleared here, so the list doesn't grow with each one heard.
    std::erase_if(fuses, [](const Fuse& heard) { return heard.ends <= step_time(); });
    // Keeps the SoundPlace and not a point, so that burning_fuses can follow a carrier that moves.
    if (fuse > 0) fuses.push_back({shared->place, step_time(), step_time() + fuse});
  }
}

}  // namespace

SoundHandle play_sound(const Sound& sound, const SoundPlace& where, bool once) {
  // A sound without a name, from an object that is gone or at a place that isn't finite leaves no
  // record and gives 0.
  if (sound.name.empty() || (where.object.id() && !where.object) || (where.pos && !is_finite(*where.pos))) return 0;
  // The count goes up before it is used, so the first handle is 1 and 0 stays free for "none".
  Effect effect{.kind = Effect::sound, .id = once ? 0 : ++live_effects->last_sound, .what = sound, .place = where};
  effect.what.gain = sound.gain * where.gain.value_or(1);
  effect.what.pitch = sound.pitch * where.pitch.value_or(1);
  // Nobody here knows how long a sound is; one that plays once is forgotten when it must be over.
  if (!once) last({std::make_shared<const Effect>(effect), where.loop ? 0 : step_time() + longest_sound});
  // Read before the effect is moved away.
  const SoundHandle handle = effect.id;
  notice(std::move(effect));
  return handle;
}

void stop_sound(SoundHandle sound) {
  Lasting* playing = find_lasting(Effect::sound, sound);
  if (!playing) return;
  // Copied first, since forget() destroys the entry that `playing` points to.
  Effect stop = *playing->effect;
  stop.kind = Effect::stopped_sound;
  forget(playing);
  notice(std::move(stop));
}

void fade_sound(SoundHandle sound, double gain_per_second, double to_gain) {
  Lasting* playing = find_lasting(Effect::sound, sound);
  // Written as a negated comparison, so that a to_gain of NaN is refused along with negative ones.
  if (!playing || !(gain_per_second != 0) || !(to_gain >= 0)) return;
  Effect fade = *playing->effect;
  // The sign of the rate doesn't matter here: from 0.5 to 0 at -1 per second takes 0.5 seconds.
  const double seconds = std::abs((fade.what.gain - to_gain) / gain_per_second);
  fade.what.gain = to_gain;
  // The entry now has the gain it fades to. The next fade reckons from there, even if this one
  // isn't finished.
  playing->effect = std::make_shared<const Effect>(fade);
  // Only a fade to silence ends the sound. The cap of 600 seconds keeps a tiny rate from
  // overflowing the rounding; the least of 1 keeps the end off 0, which would mean never.
  if (to_gain == 0) playing->ends = step_time() + std::max<Micros>(1, std::llround(std::min(seconds, 600.0) * second));
  fade.kind = Effect::faded_sound;
  fade.gain_per_second = gain_per_second;
  fade.to_gain = to_gain;
  notice(std::move(fade));
}

// A single particle gets no id and no Lasting entry, so it can't be removed.
void add_particle(const Particles& particle) { notice({.kind = Effect::particle, .particles = particle}); }

int add_spawner(const Particles& spawner) {
  const bool nowhere = spawner.attached.id() && !spawner.attached,
             for_nobody = !spawner.to.empty() && !find_player(spawner.to);
  // Must come before the next number is drawn, so that a refusal uses up no id.
  if (spawner.amount <= 0 || nowhere || for_nobody) return -1;
  const int id = static_cast<int>(store().next_number("particle spawners"));
  Effect effect{.kind = Effect::spawner, .id = static_cast<std::uint64_t>(id), .particles = spawner};
  // The cap of 1e9 seconds gives 1e15 microseconds, which still fits. Zero or less leaves the end
  // at 0, so the spawner goes on until it is removed or loses its carrier or its only player.
  const Micros ends = spawner.seconds > 0 ? step_time() + std::llround(std::min(spawner.seconds, 1e9) * second) : 0;
  last({std::make_shared<const Effect>(effect), ends});
  notice(std::move(effect));
  return id;
}

void remove_spawner(int id, const std::string& player) {
  Lasting* spawner = find_lasting(Effect::spawner, static_cast<std::uint64_t>(id));
  // Whoever had it removed before isn't told again.
  if (!spawner || std::ranges::count(spawner->over, player)) return;
  Effect gone = *spawner->effect;
  gone.kind = Effect::removed_spawner;
  // Forgotten altogether when it is removed for everybody or was meant for this player alone.
  // Otherwise it goes on for the others.
  if (player.empty() || gone.particles.to == player) forget(spawner);
  else {
    // Narrows the copy, so that notice() tells only this player of the end.
    gone.particles.to = player;
    spawner->over.push_back(player);
  }
  notice(std::move(gone));
}

void caption_sound(Name sound, Text words, double fuse) {
  // Seconds become microseconds: 1.5 is kept as 1'500'000. Captioning a sound again replaces its
  // words and its fuse.
  live_effects->captions.insert_or_assign(sound, Caption{words, static_cast<Micros>(fuse * second)});
}

void name_sound(Name sound, std::string words) { live_effects->names.insert_or_assign(sound, std::move(words)); }
std::string name_of_sound(Name sound) {
  const auto known = live_effects->names.find(sound);
  return known == live_effects->names.end() ? "" : known->second;
}

// As it lies there. Whoever has died no longer blows up.
static bool is_dead(Object creature) {
  constexpr Field<double> own_health{"health"};
  // A creature without the health field counts as alive with 1. One that no longer exists isn't
  // dead in this sense, so its captions stay.
  return creature && creature[own_health].value_or(1) <= 0;
}
// Reading also deletes for good the captions whose source has died since.
const std::vector<HeardCaption>& captions(Player player) {
  std::vector<HeardCaption>& all = player.get(read_captions);
  std::erase_if(all, [](const HeardCaption& heard) { return is_dead(heard.source); });
  return all;
}
std::vector<HeardCaption> take_captions(Player player) {
  // Called only to clear out the captions of the dead before the rest is handed over.
  captions(player);
  return std::exchange(player.get(read_captions), {});
}
void await_sound(Name sound) { live_effects->awaited.push_back(sound); }
void take_awaited(Player player) {
  // The names stay awaited, so the next call clears the same sounds again. A sound without a
  // caption is passed over.
  for (const Name sound : live_effects->awaited)
    if (const auto caption = live_effects->captions.find(sound); caption != live_effects->captions.end())
      std::erase_if(player.get(read_captions), [&](const HeardCaption& heard) {
        // Captions don't keep the name of their sound, so the words decide: another sound with the
        // same words is forgotten too.
        return heard.words == caption->second.words.str();
      });
}

std::vector<BurningFuse> fuses_heard_by(Player player) {
  std::vector<BurningFuse> all;
  for (const Fuse& fuse : player.get(heard_fuses)) {
    const auto place = place_of(fuse.at);
    const Object source = fuse.at.object;
    // Skips a fuse whose carrier is gone or dead, or whose time is up. The list itself is left as
    // it is, for notice() to clear.
    if (!place || fuse.ends <= step_time() || is_dead(source)) continue;
    // How long it has burned, in seconds: begun at 1'000'000 and now at 2'500'000 gives 1.5.
    all.push_back({*place, source, static_cast<double>(step_time() - fuse.begins) / second});
  }
  return all;
}
std::vector<Vec> burning_fuses(Player player) {
  std::vector<Vec> places;
  for (const BurningFuse& fuse : fuses_heard_by(player)) places.push_back(fuse.place);
  return places;
}

// Leaves an empty list behind, so each effect is handed over once.
std::vector<Shared> take_effects(Player player) { return std::exchange(player.get(noticed), {}); }
const std::vector<Shared>& waiting_effects(Player player) { return player.get(noticed); }
std::vector<Shared> lasting_effects(Player player) {
  std::vector<Shared> all;
  // Reach is judged at the time of the call: a player who has walked up to a looping sound since
  // it began gets it, one who has walked away doesn't.
  for (const Lasting& l : live_effects->lasting)
    if (!is_over(l) && reaches(*l.effect, player) && std::ranges::count(l.over, player.name()) == 0)
      all.push_back(l.effect);
  return all;
}

std::string effect_text(const Effect& e) {
  // Indexed by the kind, so the order must be that of Effect::Kind.
  constexpr const char* kinds[] = {
      "sound ", "sound ends ", "sound fades ", "particle ", "particles ", "particles end "};
  std::string text = kinds[e.kind];
  const auto add = [&](const auto&... parts) { text += cat(parts...); };
  if (e.kind <= Effect::faded_sound) {
    add(e.what.name);
    if (e.what.gain != 1.0) add(" gain ", e.what.gain);
    if (e.what.pitch != 1.0) add(" pitch ", e.what.pitch);
    if (e.place.loop) add(" loop");
    // Asks for the id and not for the object, so a sound is still described by its carrier when
    // that is gone.
    if (e.place.object.id()) add(" object ", static_cast<long long>(e.place.object.id()));
    else if (e.place.pos) add(" at ", *e.place.pos);
    return text;
  }
  const Particles& p = e.particles;
  // The first that is set names the particles: the single texture, the first of several, or the
  // node.
  add(!p.texture.empty() ? p.texture : !p.textures.empty() ? p.textures[0] : p.node.str());
  if (e.kind != Effect::particle)
    add(" amount ", p.amount, " seconds ", p.seconds, " id ", static_cast<long long>(e.id));
  if (p.attached.id()) add(" object ", static_cast<long long>(p.attached.id()));
  else add(" at ", p.pos.low);
  return text;
}

}  // namespace engine
