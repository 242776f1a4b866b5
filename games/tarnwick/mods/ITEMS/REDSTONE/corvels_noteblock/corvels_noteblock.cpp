// corvels_noteblock.cpp: a note block plays one of 25 notes, on the instrument that the block below makes of it.
#include "corvels/corvels.h"
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::corvel {
namespace {

constexpr Name noteblock = "corvels_noteblock:noteblock";
// Notes run from 0 to 24: two octaves and the C above them. `piano` needs one entry for each.
constexpr int notes = 25;

// Indexed by the note, so the order matters.
constexpr Name piano[] = {
    "corvels_noteblock_c", "corvels_noteblock_csharp", "corvels_noteblock_d", "corvels_noteblock_dsharp",
    "corvels_noteblock_e", "corvels_noteblock_f", "corvels_noteblock_fsharp", "corvels_noteblock_g",
    "corvels_noteblock_gsharp", "corvels_noteblock_a", "corvels_noteblock_asharp", "corvels_noteblock_b",
    "corvels_noteblock_c2", "corvels_noteblock_csharp2", "corvels_noteblock_d2", "corvels_noteblock_dsharp2",
    "corvels_noteblock_e2", "corvels_noteblock_f2", "corvels_noteblock_fsharp2", "corvels_noteblock_g2",
    "corvels_noteblock_gsharp2", "corvels_noteblock_a2", "corvels_noteblock_asharp2", "corvels_noteblock_b2",
    "corvels_noteblock_b2",  // a semitone higher
};

// The first one that the block below matches; the piano for all others.
struct Instrument {
  // `below` is a node's name or a "group:" that matches all its members.
  Name below, sample;
};
constexpr Instrument instruments[] = {
    {"kyr_core:goldblock", "corvels_noteblock_bell"},
    {"kyr_core:clay", "corvels_noteblock_flute"},
    {"kyr_core:packed_ice", "corvels_noteblock_chime"},
    {"kyr_core:bone_block", "corvels_noteblock_xylophone_wood"},
    {"kyr_core:ironblock", "corvels_noteblock_xylophone_metal"},
    {"kyr_nether:soul_sand", "corvels_noteblock_cowbell"},
    {"kyr_core:emeraldblock", "corvels_noteblock_squarewave"},
    {"kyr_farming:hay_block", "corvels_noteblock_banjo"},
    {"kyr_nether:glowstone", "corvels_noteblock_piano_digital"},
    {"group:wool", "corvels_noteblock_guitar"},
    {"group:pumpkin", "corvels_noteblock_didgeridoo"},
    {"group:material_glass", "corvels_noteblock_hit"},
    {"group:material_wood", "corvels_noteblock_bass_guitar"},
    {"group:material_sand", "corvels_noteblock_snare"},
    {"group:material_stone", "corvels_noteblock_bass_drum"},
};

// Twelve semitones double the frequency: 12 gives 2, 0 gives 1 and -12 gives 0.5.
double pitch_of(int semitones) { return std::pow(2, semitones / 12.0); }

Sound sound_of(Name below, int note) {
  // These instruments have one sample each, which sounds unchanged at note 12. Note 0 plays it at
  // half the pitch and note 24 at double.
  for (const Instrument& instrument : instruments)
    if (matches(below, instrument.below)) return {.name = instrument.sample, .pitch = pitch_of(note - 12)};
  // The piano has a sample of its own for each note but the last, so the pitch stays 1 up to note
  // 23; note 24 raises the last sample by one semitone, to about 1.06.
  return {.name = piano[note], .pitch = pitch_of(note == notes - 1)};
}

// From green over red and blue back to green.
std::string color_of(int note) {
  // Scales n out of `of` to 0 to 255, rounding down: 4 of 8 gives 127.
  const auto part = [](int n, int of) { return static_cast<std::uint32_t>(255 * n / of); };
  // Note 0 is pure green, 4 is 7F7F00, 8 pure red and 16 pure blue. The last stretch divides by 9,
  // not 8, so that note 24 ends at 00E21C, just short of the green of note 0.
  const std::uint32_t rgb =
      note < 8    ? part(note, 8) << 16 | part(8 - note, 8) << 8
      : note < 16 ? part(16 - note, 8) << 16 | part(note - 8, 8)
                  : part(note - 16, 9) << 8 | part(notes - note, 9);
  return upper(color_text(0xff000000 | rgb));
}

void noteblock_play(Pos pos, int note) {
  // Anything but air on top keeps the block silent and without a particle.
  if (node_name(pos.above()) != "air") return;
  // It rises at 2 nodes a second and slows by 2 each second, so it comes to rest one node higher
  // just as its life ends.
  add_particle({
      .pos = Vec(pos) + Vec{0, 0.35, 0},
      .velocity = Vec{0, 2, 0},
      .acceleration = Vec{0, -2, 0},
      .life = 1,
      .size = 3,
      .texture = cat("kyr_particles_note.png^[colorize:", color_of(note), ":92"),
  });
  // The block below is looked up at each note, so replacing it changes the instrument at once.
  play_sound(sound_of(node_name(pos.below()), note), {.pos = Vec(pos), .gain = 1, .distance = 48}, true);
}

// The remainder keeps the index inside `piano` whatever the node's byte holds: 30 plays note 5.
void play(Pos pos, const Node& node) { noteblock_play(pos, node.byte % notes); }

void choose_next(Pos pos, const Node& node, Object clicker) {
  // Comes first, so that a click in a protected place neither sounds nor changes the note.
  if (kyr_util::check_position_protection(pos, clicker)) return;
  // After 24 comes 0 again.
  const int next = (node.byte + 1) % notes;
  // Passes the new note itself, as the node still holds the old one. Under a covered block the
  // note changes silently.
  noteblock_play(pos, next);
  set_node(pos, {node.name, next});
}

void load() {
  // A punch and arriving power both run play, which leaves the note as it is; a right click goes
  // on to the next. There is no action_off, so losing power makes no sound.
  engine::register_node(noteblock,
      ItemDef{
          .description = S("Note Block"),
          .groups = {{"handy", 1}, {"axey", 1}, {"material_wood", 1}, {"flammable", -1}, {"switch", 1}},
          .sounds = kyr_sounds::node_sound_wood_defaults(),
          .tiles = {"corvels_noteblock.png"},
          .place_byte = 0,
          .ground_content = false,
          .on_punch = play,
          .on_rightclick = choose_next,
          .fields =
              {
                  _kyr_hardness(0.8),
                  _kyr_blast_resistance(0.8),
                  corvels({.effector = Effector{.action_on = play, .rules = rules::alldirs}}),
                  _tt_help(S("Plays a musical note when powered by redstone power")),
                  _doc_items_longdesc(S("A note block is a musical block that plays one of many notes and instruments "
                                        "when it is punched or gets redstone power.")),
                  _doc_items_usagehelp(S(
                      "Use the block to choose the next one of 25 semitones (2 octaves). The material below it decides "
                      "on the instrument:\n"
                      "• Glass: sticks\n• Wood: bass guitar\n• Stone: bass drum\n• Sand or gravel: snare drum\n"
                      "• Block of gold: bell\n• Clay: flute\n• Packed ice: chime\n• Wool: guitar\n"
                      "• Bone block: xylophone\n• Block of iron: iron xylophone\n• Soul sand: cow bell\n"
                      "• Pumpkin: didgeridoo\n• Block of emerald: square wave\n• Hay bale: banjo\n• Glowstone: "
                      "electric piano\n"
                      "• Anything else: piano\nThe block only plays below air.")),
              },
      });
  constexpr Name wood = "group:wood";
  // Eight wood of any kind around one redstone.
  register_shaped(noteblock, {{wood, wood, wood}, {wood, "corvels:redstone", wood}, {wood, wood, wood}});
  register_fuel(noteblock, 15);
}

const Module module{"corvels_noteblock", {.needs = {"corvels", "kyr_sounds"}}, load};

}  // namespace
}  // namespace tarnwick::corvel
