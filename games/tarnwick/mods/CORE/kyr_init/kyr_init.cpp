// kyr_init.cpp: the first module of all. It lays out the world and remembers which chunks have been generated.
#include "kyr_init/kyr_vars.h"

namespace tarnwick::kyr_vars {
namespace {

// The lowest heights of the two lower dimensions. The nether reaches 128 above its own, to -28939,
// which leaves it well below the end's floor at -27073.
constexpr int nether = -29067, end = -27073;
constexpr double version_before_versions = 0.87;

// Numbers of generated chunks as intervals: sorted, apart from each other and never touching.
struct Interval {
  // Both ends are included, so a lone chunk is stored as {n, n}.
  std::uint32_t first, last;
};
struct State {
  Vars vars{};
  std::vector<Interval> generated;
};
PerGame<State> state;

// A setting of 0 or less becomes 1, since chunksize is a divisor later on, and a fraction is cut
// off: 5.9 counts as 5.
int at_least_1(std::string_view setting, int otherwise) {
  return std::max(1, static_cast<int>(read_number(map_setting(setting)).value_or(otherwise)));
}

// The first run of digits, a point and digits.
std::optional<double> version_in(const std::string& text) {
  // Index 0 minus 1 wraps round to the largest size_t, which fails the bounds test. That lets the
  // callers step left of the text's start without a check of their own.
  const auto is_digit = [&](std::size_t at) {
    return at < text.size() && std::isdigit(static_cast<unsigned char>(text[at]));
  };
  // A point without a digit on both sides is passed over. "v0.87.2" gives 0.87, because the run to
  // the right ends at the second point.
  for (std::size_t point = text.find('.'); point != text.npos; point = text.find('.', point + 1)) {
    if (!is_digit(point - 1) || !is_digit(point + 1)) continue;
    std::size_t from = point - 1, to = point + 2;
    while (is_digit(from - 1)) --from;
    while (is_digit(to)) ++to;
    return read_number(text.substr(from, to - from));
  }
  return {};
}

// Worlds remember the version that they began with. Those older than that have been played already.
double find_map_version() {
  // A stored version wins, so updating the game does not change what an existing world reports.
  if (const auto stored = read_number(map_setting("wex_world_version"))) return *stored;
  const std::string folder = world_folder();
  double version = version_before_versions;
  // Without a folder or with no game time on record the world counts as new and takes the version
  // from game.conf. A world already played keeps 0.87.
  if (folder.empty() || Settings(folder + "/env_meta.txt").number("game_time", 0) <= 0) {
    const auto text = Settings(game_info().path + "/game.conf").get("version");
    if (const auto found = version_in(text.value_or(""))) version = *found;
    else log_warning("Could not obtain a game version. Fallback to 0.87. ", dump(text ? Value(*text) : Value()));
  }
  // Stored at once, because by the next start the world has game time and would otherwise be taken
  // for an old one.
  set_map_setting("wex_world_version", number_text(version), true);
  return version;
}

// With the defaults a chunk is 5 blocks or 80 nodes wide, and the central one runs from -32 to 47
// on each axis.
void measure_chunks(Vars& v) {
  v.chunksize = at_least_1("chunksize", 5);
  v.MAP_BLOCKSIZE = 16;
  v.mapgen_limit = at_least_1("mapgen_limit", 31000);
  v.MAX_MAP_GENERATION_LIMIT = 31000;
  const int block = v.MAP_BLOCKSIZE, chunk = v.chunksize * block;
  v.central_chunk_offset_in_nodes = -(v.chunksize / 2) * block;
  v.chunk_size_in_nodes = chunk;

  // The outermost chunks keep a block of margin inside the limit.
  const int low = v.central_chunk_offset_in_nodes, high = low + chunk - 1;
  // Counted in whole blocks: 31000 / 16 gives 1937.
  const int limit = std::min(v.mapgen_limit, v.MAX_MAP_GENERATION_LIMIT) / block;
  // Whole chunks that fit between the central one and the limit: (-32 - 16 + 30992) / 80 = 386, so
  // the lower edge is -32 - 386 * 80 = -30912.
  const int chunks_below = std::max(0, (low - block + limit * block) / chunk);
  // Block number `limit` ends at (limit + 1) * block - 1, here 31007. (31007 - 63) / 80 = 386 puts
  // the upper edge at 47 + 30880 = 30927.
  const int chunks_above = std::max(0, ((limit + 1) * block - 1 - (high + block)) / chunk);
  v.mapgen_edge_min = low - chunks_below * chunk;
  v.mapgen_edge_max = high + chunks_above * chunk;
}

// Needs the edges from measure_chunks, as the overworld's top is mapgen_edge_max. The end's top
// hangs on the overworld's floor, so moving that floor moves the barrier too.
void lay_out_dimensions(Vars& v) {
  const std::string generator = map_setting("mg_name");
  const bool flat = generator == "flat";
  v.mode = Mode::normal;
  // A flat world without the classic setting stays in normal mode, with rough bedrock and the
  // floor at -62.
  if (flat && map_setting("kyr_superflat_classic") == "true") v.mode = Mode::classic_superflat;
  else if (generator == "singlenode") v.mode = Mode::singlenode;
  const bool normal = v.mode == Mode::normal, classic = v.mode == Mode::classic_superflat;

  const int ground = static_cast<int>(read_number(map_setting("mgflat_ground_level")).value_or(8));
  // A classic flat world has its floor three below the ground level: 8 - 3 = 5.
  v.mg_overworld_min = normal ? -62 : classic ? ground - 3 : -66;
  v.mg_overworld_max_official = v.mg_overworld_min + 256;
  v.mg_overworld_max = v.mapgen_edge_max;
  v.mg_bedrock_overworld_min = v.mg_overworld_min;
  // Outside normal mode the bedrock is a single layer, its top equal to its bottom.
  v.mg_bedrock_overworld_max = v.mg_overworld_min + (normal ? 4 : 0);
  v.mg_lava_overworld_max = v.mg_overworld_min + (normal ? 10 : 0);
  v.mg_lava = v.mg_bedrock_is_rough = normal;

  v.mg_nether_min = v.mg_bedrock_nether_bottom_min = nether;
  v.mg_nether_max = v.mg_bedrock_nether_top_max = nether + 128;
  v.mg_bedrock_nether_bottom_max = nether + (classic ? 0 : 4);
  v.mg_bedrock_nether_top_min = v.mg_nether_max - (classic ? 0 : 4);
  v.mg_nether_deco_max = v.mg_nether_max - 11;
  v.mg_lava_nether_max = nether + (classic ? 2 : 31);
  if (flat) {
    // The flat nether's floor lies 4 above the lava top, or above the bottom bedrock in a classic
    // world: -29036 + 4 = -29032, or -29067 + 4 = -29063.
    const int base = classic ? v.mg_bedrock_nether_bottom_max : v.mg_lava_nether_max;
    v.mg_flat_nether_floor = base + 4;
    v.mg_flat_nether_ceiling = base + 52;
  }

  v.mg_end_min = end;
  v.mg_end_max_official = end + 256;
  // For a floor of -62 the end's top is -2062, and the barrier takes up the twelve heights from
  // -2073 to there.
  v.mg_end_max = v.mg_realm_barrier_overworld_end_max = v.mg_overworld_min - 2000;
  v.mg_realm_barrier_overworld_end_min = v.mg_end_max - 11;
  v.mg_end_platform_pos = {100, end + 64, 0};
  v.mg_end_exit_portal_pos = {0, end + 71, 0};
  v.mg_dungeons = true;
}

// The version comes first and the sizes before the heights, which are derived from them.
void load() {
  log_action("World seed = ", map_setting("seed"));
  Vars& v = state->vars;
  v.map_version = find_map_version();
  log_action("Dunvale mapgen version = ", v.map_version);
  measure_chunks(v);
  lay_out_dimensions(v);
  set_default_stack_size(64);
  seed_random(wall_time());
}

const Module module{"kyr_init", {}, load};

}  // namespace

// The sizes are zero until load has run, and the functions below divide by them, so they must not
// be called earlier.
Vars& vars() { return state->vars; }

// Floors instead of cutting towards zero: node -1 belongs to block -1, where integer division
// would give 0.
Pos pos_to_block(Vec pos) {
  const double b = vars().MAP_BLOCKSIZE;
  return {static_cast<int>(std::floor(pos.x / b)), static_cast<int>(std::floor(pos.y / b)),
      static_cast<int>(std::floor(pos.z / b))};
}

Pos pos_to_chunk(Vec pos) {
  const Pos block = pos_to_block(pos);
  // Chunk 0 is centred on block 0. With chunksize 5 it holds blocks -2 to 2, so block -3 gives
  // floor(-1 / 5) = -1.
  const int offset = -(vars().chunksize / 2);
  const auto chunk = [&](int b) {
    return static_cast<int>(std::floor(static_cast<double>(b - offset) / vars().chunksize));
  };
  return {chunk(block.x), chunk(block.y), chunk(block.z)};
}

// Reads the chunk's position as digits: x counts ones, z steps by 2k and y by 4k². Adding k makes
// each digit positive. With the defaults k is 388, and chunk (0, 0, 0) gets 233945764.
std::uint32_t get_chunk_number(Vec pos) {
  const Pos chunk = pos_to_chunk(pos);
  const int k = (vars().MAX_MAP_GENERATION_LIMIT + vars().chunk_size_in_nodes - 1) / vars().chunk_size_in_nodes;
  return static_cast<std::uint32_t>((chunk.y + k) * 4ll * k * k + (chunk.z + k) * 2ll * k + chunk.x + k);
}

void add_chunk(Pos pos) {
  const std::uint32_t n = get_chunk_number(pos);
  std::vector<Interval>& all = state->generated;
  // The first interval that does not end before n. Either it holds n, or n belongs in the gap just
  // before it.
  const auto next = std::ranges::find_if(all, [&](const Interval& i) { return i.last >= n; });
  if (next != all.end() && next->first <= n) return;
  const bool touches_next = next != all.end() && next->first == n + 1;
  // Holds at the end of the list too, where the previous interval is the last one.
  const bool touches_previous = next != all.begin() && std::prev(next)->last + 1 == n;
  // n closes the gap: with 7 and 9 stored, 8 leaves the one interval 7 to 9. Without the merge two
  // intervals would touch.
  if (touches_next && touches_previous) {
    std::prev(next)->last = next->last;
    all.erase(next);
  } else if (touches_next) {
    next->first = n;
  } else if (touches_previous) {
    std::prev(next)->last = n;
  } else {
    all.insert(next, {n, n});
  }
}

// The first interval ending at or after n decides, because the later ones begin higher still.
bool is_generated(Pos pos) {
  const std::uint32_t n = get_chunk_number(pos);
  for (const Interval& i : state->generated)
    if (i.last >= n) return n >= i.first;
  return false;
}

Node get_node(Pos pos, bool force) {
  if (const auto node = find_node(pos)) return *node;
  const Node node = load_node(pos);
  // "ignore" is the answer for a node that could not be loaded. Without `force` the caller gets it
  // as it is and has to deal with it.
  if (node.name != "ignore" || !force) return node;
  // A chunk on record as generated should have loaded. The message does not end the attempt:
  // force_node still runs.
  if (kyr_vars::is_generated(pos)) {
    tell_all("IMPOSSIBLE! Please report this to KYR2 issue tracker!");
    keep_active(pos);
  }
  return force_node(pos);
}

}  // namespace tarnwick::kyr_vars
