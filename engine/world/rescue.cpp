// rescue.cpp: finds what is left in a damaged file. The tables' own order may be broken, so every page is looked at
// for itself: a row is lost only when its own page is.
#include <fcntl.h>
#include <unistd.h>
#include <filesystem>
#include <map>
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/world/database.h"
#include "engine/world/packed.h"

namespace engine {
namespace {

namespace fs = std::filesystem;
constexpr std::uint32_t page_size = 4096;

std::uint64_t big_endian(std::string_view bytes) {
  std::uint64_t n = 0;
  for (const unsigned char c : bytes) n = n << 8 | c;
  return n;
}

// The highest bit is the sign.
std::int64_t whole_number(std::string_view bytes) {
  // For an empty column this is 64, too far to shift, so the next line answers 0 first. A single
  // byte ff goes up by 56 bits and, as a signed number, comes back down as -1.
  const std::size_t unused = 64 - 8 * bytes.size();
  return bytes.empty() ? 0 : static_cast<std::int64_t>(big_endian(bytes) << unused) >> unused;
}

// All or nothing: a short read, a negative position or a file that couldn't be opened gives "", so
// a page that isn't empty has its full size.
std::string read_at(int file, off_t at, std::size_t size) {
  std::string bytes(size, 0);
  return at >= 0 && ::pread(file, bytes.data(), size, at) == static_cast<ssize_t>(size) ? bytes : "";
}

// The log: after its head one frame for each page that was written. Each frame's sum goes on from that of the frame
// before it, so SQLite reads only as far as the first damage.
struct Log {
  struct Frame {
    std::uint32_t page;
    off_t at;
    bool whole;
  };
  std::vector<Frame> frames;  // of all finished transactions
  bool breaks_off = false;    // some of them lie behind a damage

  explicit Log(int file) {
    constexpr std::size_t head_size = 32, frame_head = 24;
    const std::string head = read_at(file, 0, head_size);
    if (head.empty()) return;
    // The head's last 8 bytes are the sum over its first 24, begun from zero.
    bool damaged = sum_after(std::string(8, 0), head.substr(0, 24)) != head.substr(24);
    // A damaged head can't be relied on for the mark, so it is taken from the first frame, which
    // carries the same one at byte 8.
    const std::string mark = damaged ? read_at(file, head_size + 8, 8) : head.substr(16, 8);  // of this log
    std::string sum = head.substr(24);
    std::size_t finished = 0;
    for (off_t at = head_size;; at += frame_head + page_size) {
      const std::string frame = read_at(file, at, frame_head + page_size);
      if (frame.empty()) break;
      const std::string expected = sum_after(sum, frame.substr(0, 8) + frame.substr(frame_head));
      // Goes on from the sum that stands in the frame, not from the one reckoned. So a frame whose
      // page is damaged doesn't make those after it look damaged as well.
      sum = frame.substr(16, 8);
      const bool is_of_this_log = frame.compare(8, 8, mark) == 0, whole = is_of_this_log && sum == expected;
      damaged |= !whole;
      if (!is_of_this_log) continue;  // else what an earlier log has left behind this one's end
      frames.push_back({static_cast<std::uint32_t>(big_endian({frame.data(), 4})), at + off_t{frame_head}, whole});
      if (!big_endian({frame.data() + 4, 4})) continue;  // not the end of a transaction
      finished = frames.size();
      // Set only at the end of a transaction: damage with no finished transaction of this log at
      // or behind it doesn't count.
      breaks_off = damaged;
    }
    // Drops the frames of a last transaction that was never finished.
    frames.resize(finished);
  }

 private:
  static std::string sum_after(const std::string& sum, const std::string& bytes) {
    const auto word = [](const std::string& from, std::size_t at) {  // in the machine's own order
      std::uint32_t n;
      std::memcpy(&n, from.data() + at, sizeof n);
      return n;
    };
    auto a = static_cast<std::uint32_t>(big_endian({sum.data(), 4})),
         b = static_cast<std::uint32_t>(big_endian({sum.data() + 4, 4}));
    // Each round takes two words, so the length must be a multiple of eight, as 24 and 8 + 4096
    // are.
    for (std::size_t at = 0; at < bytes.size(); at += 8) {
      a += word(bytes, at) + b;
      b += word(bytes, at + 4) + a;
    }
    std::string next;
    for (const std::uint32_t part : {a, b})
      for (int shift = 24; shift >= 0; shift -= 8) next += static_cast<char>(part >> shift);
    return next;
  }
};

// The pages of the file; those that were written last may still stand in the log beside it.
class Pages {
 public:
  explicit Pages(const std::string& path)
      : file_(::open(path.c_str(), O_RDONLY | O_CLOEXEC)),
        log_file_(::open((path + "-wal").c_str(), O_RDONLY | O_CLOEXEC)),
        log_(log_file_) {
    // A piece of a page at the end isn't counted, and a file that can't be opened has 0 pages.
    count_ = static_cast<std::uint32_t>(std::max<off_t>(::lseek(file_, 0, SEEK_END), 0) / page_size);
    // Pages may so far stand in the log alone, so the count grows with it, but only by frames
    // whose number is sure.
    for (const Log::Frame& frame : log_.frames)
      if (frame.whole) count_ = std::max(count_, frame.page);
    for (const Log::Frame& frame : log_.frames) {
      if (frame.page > count_) continue;  // its number is damaged
      const auto before = later_.find(frame.page);
      // older_ keeps where a page stood before its damage. If page 7 is whole in one frame and
      // damaged in the next two, try_emplace holds on to the first frame's place; a whole frame
      // after them makes it needless.
      if (frame.whole) older_.erase(frame.page);
      else older_.try_emplace(frame.page, before == later_.end() ? std::nullopt : std::optional(before->second));
      later_[frame.page] = frame.at;
    }
  }
  ~Pages() {
    ::close(file_);
    ::close(log_file_);
  }
  // A copy would close the same two files a second time.
  Pages(const Pages&) = delete;
  std::uint32_t count() const { return count_; }
  // "" when it can't be read.
  std::string page(std::uint64_t number) const {
    const auto later = later_.find(static_cast<std::uint32_t>(number));
    // The last frame wins over the file even if it is damaged, since single rows in it may still
    // be good.
    return later != later_.end() ? read_at(log_file_, later->second, page_size) : page_in_file(number);
  }
  // As those were before that are damaged in the log.
  std::vector<std::string> older_pages() const {
    std::vector<std::string> pages;
    for (const auto& [number, at] : older_)
      pages.push_back(at ? read_at(log_file_, *at, page_size) : page_in_file(number));
    return pages;
  }
  bool log_breaks_off() const { return log_.breaks_off; }
  bool file_has_all() const {
    // A page whose last frame is damaged isn't compared and doesn't count against the file.
    return std::ranges::all_of(later_, [this](const auto& later) {
      return older_.contains(later.first) || page(later.first) == page_in_file(later.first);
    });
  }

 private:
  std::string page_in_file(std::uint64_t number) const {
    // Pages are counted from 1. Number 0 gives a negative position, for which read_at returns "".
    return read_at(file_, static_cast<off_t>(number - 1) * page_size, page_size);
  }
  int file_, log_file_;
  // Read through log_file_ while the members are being set up, so it has to stay declared after
  // it.
  Log log_;
  std::uint32_t count_;
  std::map<std::uint32_t, off_t> later_;
  std::map<std::uint32_t, std::optional<off_t>> older_;  // nothing: in the file
};

// The file's own numbers: seven bits a byte, the highest first; the ninth byte counts whole.
std::uint64_t take_number(std::string_view& from) {
  std::uint64_t n = 0;
  // The bytes 81 00 give 1 << 7 | 0 = 128. Eight bytes of seven bits and a whole ninth make 64
  // bits. What was read is taken off the view, and a view that ends early gives the number so far.
  for (int i = 0; i < 9 && !from.empty(); ++i) {
    const auto byte = static_cast<unsigned char>(from[0]);
    from.remove_prefix(1);
    if (i == 8) return n << 8 | byte;
    n = n << 7 | (byte & 127);
    if (byte < 128) return n;
  }
  return n;
}

struct Column {
  enum { nothing, number, bytes, text } kind;
  // Points into the record that was given to columns(), which must outlive it.
  std::string_view data;
};

std::optional<std::vector<Column>> columns(std::string_view record) {
  std::string_view types = record;
  const std::uint64_t head = take_number(types);
  // The head's length includes the number that tells it, so a head shorter than that number is as
  // wrong as one longer than the record.
  if (head > record.size() || record.size() - types.size() > head) return {};
  types = types.substr(0, head - (record.size() - types.size()));
  record.remove_prefix(head);
  std::vector<Column> columns;
  while (!types.empty()) {
    constexpr std::uint8_t widths[] = {0, 1, 2, 3, 4, 6, 8, 8, 0, 0, 0, 0};
    // From 12 on the type holds the length too: 23 is a text of (23 - 12) / 2 = 5 bytes, 24 are 6
    // plain bytes.
    const std::uint64_t type = take_number(types), size = type < 12 ? widths[type] : (type - 12) / 2;
    if (size > record.size()) return {};
    columns.push_back(
        {type == 0      ? Column::nothing
            : type < 12 ? Column::number
            : type % 2  ? Column::text
                        : Column::bytes,
            record.substr(0, size)});
    record.remove_prefix(size);
  }
  return columns;
}

// A row begins in its leaf page; what doesn't fit goes on in a chain of other pages.
std::string whole_row(const Pages& pages, std::string_view in_page, std::uint64_t size) {
  constexpr std::uint64_t most = page_size - 35, least = (page_size - 12) * 32 / 255 - 23;
  if (size <= most) return std::string(in_page.substr(0, size));
  // Picks the part in the leaf so that the rest fills its pages of 4092 bytes: of 5000 bytes 489 +
  // 4511 % 4092 = 908 stay, and 4092 fill one page. Where this would pass 4061, only 489 stay.
  std::uint64_t local = least + (size - least) % (page_size - 4);
  if (local > most) local = least;
  // The number of the next page follows the local part. A damaged size that asks for more pages
  // than there are is refused before anything is gathered.
  if (in_page.size() < local + 4 || size / page_size > pages.count()) return "";
  std::string row(in_page.substr(0, local));
  // Each page adds bytes or ends the search, so even a chain that runs in a circle comes to an
  // end.
  for (std::uint64_t next = big_endian(in_page.substr(local, 4)); row.size() < size;) {
    const std::string page = pages.page(next);
    if (!next || page.empty()) return "";
    row += page.substr(4, size - row.size());
    next = big_endian({page.data(), 4});
  }
  return row;
}

class Rescue {
 public:
  Rescue(const std::string& from, const std::string& to) : pages_(from), to_(to) {}
  void run() {
    for (const std::string& page : pages_.older_pages()) take_rows(page);  // newer rows take their place
    write();
    for (std::uint32_t number = 1; number <= pages_.count(); ++number) {
      take_rows(pages_.page(number));
      // Writes in portions, so that the rows of a large world needn't all be held in memory.
      if (found_.blocks.size() + found_.things.size() > 2000) write();
    }
    write();
    // rescue_database moves the new file alone into place, without a log beside it.
    to_.empty_log();
  }
  // Counts rows taken, not different keys: one that is met in an older page too counts twice.
  std::size_t blocks = 0, things = 0;

 private:
  void take_rows(const std::string& page) {
    if (page.empty() || page[0] != 13) return;  // 13: rows of a table
    // At most 1024 rows, so that a damaged count can't lead past the page: the last place read
    // ends at 8 + 2 * 1024 = 2056.
    const std::uint64_t rows = std::min<std::uint64_t>(big_endian({page.data() + 3, 2}), page_size / 4);
    for (std::uint64_t row = 0; row < rows; ++row) {
      const std::uint64_t at = big_endian({page.data() + 8 + 2 * row, 2});
      if (at < page_size) take_row(std::string_view(page).substr(at));
    }
  }
  void take_row(std::string_view in_page) {
    const std::uint64_t size = take_number(in_page), id = take_number(in_page);
    const std::string row = whole_row(pages_, in_page, size);
    const auto found = columns(row);
    // SQLite stores a whole-number key as nothing in its column, because the row's id already
    // holds it. A page doesn't tell its table, so the number and kinds of the columns decide what
    // a row is.
    if (!found || found->empty() || (*found)[0].kind != Column::nothing) return;
    const std::vector<Column>& c = *found;
    if (c.size() == 2 && c[1].kind == Column::bytes) take_block(static_cast<std::int64_t>(id), c[1].data);
    if (c.size() == 5 && c[3].kind == Column::bytes)
      take_thing({std::string(c[1].data), std::string(c[2].data)}, c[3].data, c[4].data);
    if (c.size() == 4 && c[3].kind == Column::bytes) found_.aside.emplace_back(c[1].data, c[3].data);
  }
  void take_block(std::int64_t key, std::string_view bytes) {
    // Bytes that can't be unpacked are still kept, aside and under the block's position.
    if (const auto flat = unsqueeze_block(bytes)) {
      found_.blocks[key].emplace(*flat);
      ++blocks;
    } else found_.aside.emplace_back(cat("block ", pos_of_hash(static_cast<std::uint64_t>(key))), bytes);
  }
  void take_thing(ThingKey key, std::string_view bytes, std::string_view sum) {
    // The stored sum covers key and bytes, so damage to either sends the record aside instead of
    // among the good ones.
    if (whole_number(sum) == sum_of(key, bytes)) {
      found_.things[std::move(key)] = bytes;
      ++things;
    } else found_.aside.emplace_back(cat(key.first, " ", key.second), bytes);
  }
  void write() { to_.write(std::exchange(found_, {})); }

  Pages pages_;
  Database to_;
  Batch found_;
};

std::string place_to_keep(const std::string& path) {
  std::string kept = path + ".damaged";
  // Both names must be free, as the file and its log are kept under the same one: ".damaged", then
  // ".damaged-2" and so on.
  for (int i = 2; file_exists(kept) || file_exists(kept + "-wal"); ++i) kept = cat(path, ".damaged-", i);
  return kept;
}

}  // namespace

void mend_log(const std::string& path) {
  if (mark_in_head(path).value_or(0) & 255) return;  // of a newer version
  bool file_has_all = false;
  {
    // Lives in a block of its own, so that both files are closed before they are moved or rescued.
    const Pages pages(path);
    if (!pages.log_breaks_off()) return;
    file_has_all = pages.file_has_all();
  }
  if (!file_has_all) return rescue_database(path);
  const std::string kept = place_to_keep(path) + "-wal";
  fs::rename(path + "-wal", kept);
  // It is SQLite's index into the log that was just moved away.
  delete_file(path + "-shm");
  log_warning("The log beside ", path, " is damaged. All of it was in the file already; it is kept as ", kept, ".");
}

// The new file grows under another name and takes the old one's place only when it is complete, so
// a failure while writing leaves the world's file untouched.
void rescue_database(const std::string& path) {
  const std::string coming = path + ".rescue";
  const auto delete_coming = [&] {
    for (const char* end : {"", "-wal", "-shm"}) delete_file(coming + end);
  };
  delete_coming();  // of an attempt that was cut off
  std::size_t blocks, things;
  try {
    // Ends with the try block, which closes the old file before the renaming below.
    Rescue rescue(path, coming);
    rescue.run();
    blocks = rescue.blocks;
    things = rescue.things;
  } catch (const std::exception& error) {
    delete_coming();
    throw std::runtime_error(cat("its file is damaged, and what is left of it can't be written anew (", error.what(),
        "). Make room on the disk and try again. The file stays as it is."));
  }
  const std::string kept = place_to_keep(path);
  std::error_code none;
  // There may be no log at all, so a failure is passed over.
  fs::rename(path + "-wal", kept + "-wal", none);  // before the new file could meet it
  // With a second name for the old file, path is never without a file until the new one replaces
  // it. Where no link can be made, the old file is moved instead.
  fs::create_hard_link(path, kept, none);
  if (none && file_exists(path)) fs::rename(path, kept);
  fs::rename(coming, path);
  std::string old = file_exists(kept) ? cat("the file itself is kept as ", kept) : "";
  if (file_exists(kept + "-wal")) old += cat(old.empty() ? "" : " and ", "its log is kept as ", kept, "-wal");
  log_error("The world's file ", path, " is damaged. ", blocks, " blocks and ", things,
      " other records could be read; ", old, ".");
}

}  // namespace engine
