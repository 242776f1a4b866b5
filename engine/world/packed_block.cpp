// packed_block.cpp: a block as bytes. Behind a number for the form come the squeezed data, with a check sum over them.
#include <zstd.h>
#include <algorithm>
#include <bit>
#include <stdexcept>
#include "engine/world/packed.h"

namespace engine {
namespace {

// The first byte of each packed block. unsqueeze_block takes no other.
constexpr char form = 1;
// The most bytes a block may unpack to, 1,073,741,824, so that damaged data can't make the buffer
// grow without end.
constexpr std::size_t largest = std::size_t{1} << 30;

// The end of the run of equal cells that begins there. Runs are long as a rule, so eight bytes are compared at once.
template <class T> int run_end(const T (&cells)[Block::cells], int at) {
  constexpr int at_once = 8 / sizeof(T);
  const T first = cells[at];
  // Repeats the cell's value over eight bytes. For cells of two bytes the factor is
  // 0x0001000100010001, so a 5 becomes 0x0005000500050005.
  const std::uint64_t alike = first * (~std::uint64_t{0} / static_cast<T>(~T{0}));
  for (std::uint64_t next; at + at_once <= Block::cells; at += at_once) {
    std::memcpy(&next, cells + at, sizeof next);
    // The lowest bit that differs lies in the first cell that differs, given that the lowest byte
    // comes first in memory. For 5, 5, 7, 5 in two bytes each, that is bit 33, and 33 / 16 gives
    // cell 2.
    if (next != alike) return at + std::countr_zero(next ^ alike) / (64 / at_once);
  }
  while (at < Block::cells && cells[at] == first) ++at;
  return at;
}

// Each run as a number, which `meaning` gives for its cells, and its length. The same as Packer::number writes, but
// saving a world goes through here for every node of it.
template <class T, class Meaning> void write_cells(Packer& to, const T (&cells)[Block::cells], Meaning meaning) {
  // Four bytes a cell are enough. A value of 16 bits takes three at most and the length of a
  // single cell one; longer runs have more room than they need.
  char bytes[Block::cells * 4];
  char* next = bytes;
  const auto write = [&](unsigned n) {
    // Seven bits a byte, the lowest first, and the top bit says that more follow. 300 becomes 172
    // and 2.
    for (; n >= 128; n >>= 7) *next++ = static_cast<char>(n | 128);
    *next++ = static_cast<char>(n);
  };
  for (int at = 0, end; at < Block::cells; at = end) {
    end = run_end(cells, at);
    write(meaning(cells[at]));
    write(static_cast<unsigned>(end - at));
  }
  to.raw(bytes, static_cast<std::size_t>(next - bytes));
}
// The counterpart of write_cells. Each length is read with the number of cells left as its limit,
// so that a run can't go past the end of the array.
template <class T, class Meaning> void read_cells(Unpacker& from, T (&cells)[Block::cells], Meaning meaning) {
  for (std::size_t at = 0; at < Block::cells && !from.failed();) {
    const T value = meaning(from.number());
    const std::size_t length = from.up_to(Block::cells - at);
    std::fill_n(cells + at, length, value);
    at += length;
  }
}

// The names of the nodes that occur, then for each run of cells its place among them.
void write_ids(Packer& to, const Block& block) {
  // The runs go into a packer of their own, because the names come first in the result but are all
  // known only after the last run. Cells with the ids 7, 7, 3, 7 give the names of 7 and 3, then
  // the runs 0 2, 1 1, 0 1.
  std::vector<std::uint16_t> ids;
  Packer runs;
  write_cells(runs, block.ids, [&](std::uint16_t id) {
    const auto known = std::find(ids.begin(), ids.end(), id);
    const auto place = static_cast<unsigned>(known - ids.begin());
    if (known == ids.end()) ids.push_back(id);
    return place;
  });
  to.number(ids.size());
  for (const std::uint16_t id : ids) to.text(item_of_id(id).name.text());
  to.bytes += runs.bytes;
}

// A name from the store. Names end at their first zero byte, so one inside is damage.
Name read_name(Unpacker& from) {
  const std::string_view text = from.text();
  if (from.failed() || text.find('\0') != text.npos) throw std::runtime_error("bad name");
  return Name(text);
}

// Looks each name up anew, so ids may differ from those at the time of packing. A place beyond the
// list makes at() throw, which unflatten_block turns into a null block.
void read_ids(Unpacker& from, Block& block) {
  std::vector<std::uint16_t> ids(from.up_to(Block::cells));
  for (std::uint16_t& id : ids) block.add_content(id = id_of_stored(read_name(from)));
  read_cells(from, block.ids, [&](std::uint64_t place) { return ids.at(place); });
}

// An empty stack is a single zero with nothing behind it; read_stack stops at that zero.
void write_stack(Packer& to, const ItemStack& stack) {
  to.number(stack.empty() ? 0 : static_cast<std::uint64_t>(stack.count));
  if (stack.empty()) return;
  to.text(stack.name.text());
  to.whole(stack.wear);
  write_fields(to, stack.has_meta() ? stack.meta().fields() : Metadata::Fields());
}
ItemStack read_stack(Unpacker& from) {
  // The limit makes the count fit the int it is cast to.
  const std::size_t count = from.up_to(INT32_MAX);
  if (!count) return {};
  const Name name = read_name(from);
  ItemStack stack(name, static_cast<int>(count), static_cast<int>(from.whole()));
  if (Metadata::Fields fields = read_fields(from); !fields.empty()) stack.meta().assign(std::move(fields));
  return stack;
}

}  // namespace

// For each list its name, width, size and stacks. read_inventory has to read them in this very
// order.
void write_inventory(Packer& to, const Inventory& inventory) {
  const std::vector<Name> lists = inventory.lists();
  to.number(lists.size());
  for (const Name list : lists) {
    to.text(list.text());
    to.whole(inventory.width(list));
    to.number(inventory.list(list).size());
    for (const ItemStack& stack : inventory.list(list)) write_stack(to, stack);
  }
}
// Here and in the other loops a failed unpacker ends the loop, so a damaged count can't keep it
// going after the data has run out.
void read_inventory(Unpacker& from, Inventory& inventory) {
  for (std::size_t lists = from.count(); lists > 0 && !from.failed(); --lists) {
    const Name list = read_name(from);
    const int width = static_cast<int>(from.whole());
    std::vector<ItemStack> stacks;
    for (std::size_t left = from.count(); left > 0 && !from.failed(); --left) stacks.push_back(read_stack(from));
    inventory.set_size(list, static_cast<int>(stacks.size()));
    inventory.set_width(list, width);
    inventory.set_list(list, std::move(stacks));
  }
}

namespace {

// The cells in rising order, so that the bytes don't depend on the order in which the map holds
// them.
template <class Map> std::vector<std::uint16_t> cells_of(const Map& map) {
  std::vector<std::uint16_t> cells;
  for (const auto& [cell, what] : map) cells.push_back(cell);
  std::sort(cells.begin(), cells.end());
  return cells;
}

void write_extras(Packer& to, const Block& block) {
  std::vector<std::uint16_t> cells = cells_of(block.extras);
  // Entries may be empty, as clear_extra keeps them until the next sweep, or hold only a life,
  // which isn't stored. They must be left out before the count is written.
  std::erase_if(cells, [&](auto cell) {
    return block.extras.at(cell)->meta.empty() && block.extras.at(cell)->inventory.lists().empty();
  });
  to.number(cells.size());
  for (const std::uint16_t cell : cells) {
    to.number(cell);
    write_fields(to, block.extras.at(cell)->meta.fields());
    write_inventory(to, block.extras.at(cell)->inventory);
  }
}
void read_extras(Unpacker& from, Block& block) {
  for (std::size_t left = from.up_to(Block::cells); left > 0 && !from.failed(); --left) {
    auto& extra = block.extras[static_cast<std::uint16_t>(from.up_to(Block::cells - 1))];
    // A fresh entry each time, so if damaged data name a cell twice, the last one counts alone.
    extra = std::make_unique<Block::Extra>();
    extra->meta.assign(read_fields(from));
    read_inventory(from, extra->inventory);
    // Filling them in from the store is no change that would need saving.
    extra->meta.changed = extra->inventory.changed = false;
  }
}

// Timers run on the step clock, which starts anew with each run: what lasts is how much has passed.
void write_timers(Packer& to, const Block& block) {
  to.number(block.timers.size());
  for (const std::uint16_t cell : cells_of(block.timers)) {
    const Block::NodeTimer& timer = block.timers.at(cell);
    to.number(cell);
    // In a block that isn't active, started holds the passed time as a negative number. Started at
    // 100 and packed at 130 gives 30; that is read back as -30, and packing it again while
    // inactive gives 30 once more.
    to.whole(block.active ? step_time() - timer.started : -timer.started);
    to.whole(timer.timeout);
  }
}
void read_timers(Unpacker& from, Block& block) {
  constexpr Micros longest = 1'000'000'000'000'000'000;
  for (std::size_t left = from.up_to(Block::cells); left > 0 && !from.failed(); --left) {
    Block::NodeTimer& timer = block.timers[static_cast<std::uint16_t>(from.up_to(Block::cells - 1))];
    // The clamp has to come before the minus, as the lowest 64-bit number can't be negated.
    timer.started = -std::clamp(from.whole(), -longest, longest);
    timer.timeout = std::clamp(from.whole(), -longest, longest);
  }
}

void write_vec(Packer& to, Vec v) {
  to.real(v.x);
  to.real(v.y);
  to.real(v.z);
}
Vec read_vec(Unpacker& from) {
  // Separate declarations fix the order of reading; as arguments of a function call the three
  // could be read in any order.
  const double x = from.real(), y = from.real(), z = from.real();
  return {x, y, z};
}

void write_entities(Packer& to, const std::vector<StoredEntity>& entities) {
  to.number(entities.size());
  for (const StoredEntity& e : entities) {
    to.text(e.name.text());
    write_vec(to, e.pos);
    write_vec(to, e.velocity);
    to.real(e.yaw);
    to.real(e.health);
    to.text(e.data);
  }
}
// An entity with a number that isn't finite is dropped by itself, and the rest of the block is
// kept. All its fields are read first, so that the next one starts at the right place.
void read_entities(Unpacker& from, std::vector<StoredEntity>& entities) {
  for (std::size_t left = from.count(); left > 0 && !from.failed(); --left) {
    StoredEntity e{.name = read_name(from), .pos = read_vec(from), .velocity = read_vec(from)};
    e.yaw = from.real();
    e.health = from.real();
    e.data = from.text();
    if (is_finite(e.pos) && is_finite(e.velocity) && std::isfinite(e.yaw) && std::isfinite(e.health))
      entities.push_back(std::move(e));
  }
}

// Ends at what can't be true, as at a wrong check sum.
std::optional<std::string> unsqueeze(std::string_view bytes) {
  // One context per thread, used again for each block. The reset is needed because a call that
  // ended early leaves it in the middle of a frame.
  thread_local const std::unique_ptr<ZSTD_DCtx, decltype(&ZSTD_freeDCtx)> context(ZSTD_createDCtx(), ZSTD_freeDCtx);
  ZSTD_DCtx_reset(context.get(), ZSTD_reset_session_only);
  ZSTD_inBuffer in{bytes.data(), bytes.size(), 0};
  std::string data;
  for (std::size_t filled = 0;;) {
    // Starts with 16,384 bytes and doubles each time the buffer is full, up to the limit. What is
    // filled so far stays in front.
    data.resize(std::min(std::max<std::size_t>(16'384, filled * 2), largest));
    ZSTD_outBuffer out{data.data(), data.size(), filled};
    const std::size_t left = ZSTD_decompressStream(context.get(), &out, &in);
    filled = out.pos;
    if (ZSTD_isError(left)) return {};
    // Zero means that the frame is complete and its check sum was right. Bytes left over behind it
    // count as damage.
    if (left == 0) {
      data.resize(filled);
      return in.pos == in.size ? std::optional(std::move(data)) : std::nullopt;
    }
    // Room left in the buffer with all input used means that the end is missing. A full buffer
    // says nothing yet, as the context may still hold output for the next round.
    if (filled == largest || (filled < data.size() && in.pos == in.size)) return {};  // too much, or cut off
  }
}

}  // namespace

void write_fields(Packer& to, const Metadata::Fields& fields) {
  to.number(fields.size());
  for (const auto& [key, value] : fields) {
    to.text(key);
    to.text(value);
  }
}
Metadata::Fields read_fields(Unpacker& from) {
  Metadata::Fields fields;
  for (std::size_t left = from.count(); left > 0 && !from.failed(); --left) {
    const std::string_view key = from.text();
    // If a key comes twice, the later value wins.
    fields.insert_or_assign(std::string(key), from.text());
  }
  return fields;
}

// The order here is the format: unflatten_block reads the same parts in the same order. The
// position goes first, so that a block stored under a wrong place is noticed at once.
void flatten_block(Packer& to, const Block& block) {
  to.whole(block.at.x);
  to.whole(block.at.y);
  to.whole(block.at.z);
  // The lowest bit is generated, the bits above are least_light. Generated with a least light of
  // 15 gives 1 | 30 = 31; the most is 511, which is the limit when reading.
  to.number(static_cast<std::uint64_t>(block.generated | block.least_light << 1));
  // An active block is active until now, so its stored last_active isn't used.
  to.real(block.active ? exact_world_age() : block.last_active);
  to.real(block.last_saved);
  write_ids(to, block);
  for (const auto* cells : {&block.bytes, &block.light})
    write_cells(to, *cells, [](std::uint8_t byte) { return byte; });
  write_extras(to, block);
  write_timers(to, block);
  write_entities(to, block.asleep);
}

std::string squeeze_block(std::string_view flat) {
  thread_local const std::unique_ptr<ZSTD_CCtx, decltype(&ZSTD_freeCCtx)> context(ZSTD_createCCtx(), ZSTD_freeCCtx);
  // The lowest regular level, for speed. The check sum is what lets unsqueeze notice changed
  // bytes.
  ZSTD_CCtx_setParameter(context.get(), ZSTD_c_compressionLevel, 1);
  ZSTD_CCtx_setParameter(context.get(), ZSTD_c_checksumFlag, 1);
  // Filled with the form number throughout; the squeezed data go behind the first byte, so that
  // one remains.
  std::string bytes(1 + ZSTD_compressBound(flat.size()), form);
  const std::size_t size = ZSTD_compress2(context.get(), bytes.data() + 1, bytes.size() - 1, flat.data(), flat.size());
  if (ZSTD_isError(size)) throw std::runtime_error(ZSTD_getErrorName(size));
  bytes.resize(1 + size);
  return bytes;
}

std::string pack_block(const Block& block) {
  Packer flat;
  flatten_block(flat, block);
  return squeeze_block(flat.bytes);
}

// Gives a whole block or null, never a part of one. Exceptions from bad names and places end here
// as well.
std::unique_ptr<Block> unflatten_block(Pos at, std::string_view flat) try {
  Unpacker from(flat);
  if (from.whole() != at.x || from.whole() != at.y || from.whole() != at.z) return nullptr;
  auto block = std::make_unique<Block>(at);
  // A new block comes with contents of its own, which would mix with those that read_ids adds.
  block->contents.clear();
  const std::uint64_t flags = from.up_to(511);
  block->generated = flags & 1, block->least_light = static_cast<std::uint8_t>(flags >> 1);
  block->last_active = from.real(), block->last_saved = from.real();
  read_ids(from, *block);
  for (auto* cells : {&block->bytes, &block->light})
    read_cells(from, *cells, [](std::uint64_t byte) { return static_cast<std::uint8_t>(byte); });
  read_extras(from, *block);
  read_timers(from, *block);
  read_entities(from, block->asleep);
  // The data must be used up exactly; bytes left over are damage just as missing ones are.
  if (from.failed() || !from.at_end() || !std::isfinite(block->last_active) || !std::isfinite(block->last_saved))
    return nullptr;
  return block;
} catch (const std::exception&) {  // names that aren't any, numbers that can't be
  return nullptr;
}

std::optional<std::string> unsqueeze_block(std::string_view bytes) {
  return bytes.empty() || bytes[0] != form ? std::nullopt : unsqueeze(bytes.substr(1));
}
std::unique_ptr<Block> unpack_block(Pos at, std::string_view bytes) {
  const std::optional<std::string> flat = unsqueeze_block(bytes);
  return flat ? unflatten_block(at, *flat) : nullptr;
}

}  // namespace engine
