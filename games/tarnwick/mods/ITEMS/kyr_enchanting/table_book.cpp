// table_book.cpp: the book that floats above each enchanting table and opens for whoever comes near, and the letters
// that fly to it from the shelves.
#include "kyr_enchanting/parts.h"

namespace tarnwick::kyr_enchanting {
namespace {

constexpr Name book_entity = "kyr_enchanting:book";
constexpr Vec book_offset{0, 0.75, 0};
constexpr double book_animation_speed = 40;  // frames a second
struct Animation {
  Name name;
  double first, last;
  bool loop;
};
// First and last are frames, so at 40 a second opening and closing take 1 second each, one round
// of open 0.5 and one of close 16.
constexpr Animation book_animations[] = {
    {"close", 0, 640, true}, {"opening", 640, 680, false}, {"open", 680, 700, true}, {"closing", 700, 740, false}};

struct Scheduled {
  double timer;
  Name anim;
};
// What each book remembers from step to step. anim_length is in seconds, and _table_pos tells to
// which table the book belongs.
struct Book {
  Pos _table_pos{};
  bool _player_near = false;
  double anim_length = 0;
  std::optional<Scheduled> scheduled_anim{};
};
constexpr Field<Book> book_of{"book"};

void set_book_animation(Object self, Name name) {
  // The name has to be one of those in book_animations, since the result of the search is used
  // unchecked.
  const Animation& anim = *std::ranges::find(book_animations, name, &Animation::name);
  self.set_animation({anim.first, anim.last, book_animation_speed, 0, anim.loop});
  Book& book = self.get(book_of);
  // Starting an animation cancels the one that was planned. For this reason
  // schedule_book_animation has to be called after this function, and it also needs the length set
  // here.
  book.scheduled_anim.reset();
  book.anim_length = (anim.last - anim.first) / book_animation_speed;
}
void schedule_book_animation(Object self, Name anim) {
  Book& book = self.get(book_of);
  book.scheduled_anim = {book.anim_length, anim};
}
void check_animation_schedule(Object self, double seconds) {
  auto& scheduled = self.get(book_of).scheduled_anim;
  // The name is handed over as a copy, because set_book_animation clears the optional in which it
  // is kept.
  if (scheduled && (scheduled->timer -= seconds) <= 0) set_book_animation(self, Name(scheduled->anim));
}
void look_at(Object self, Vec pos) {
  const Vec way = self.pos() - pos;
  // Only the turn around the upright axis counts. Exactly above or below there is no direction,
  // and the book keeps the one it has.
  if (way.x != 0 || way.z != 0) self.set_yaw(yaw_of({way.x, 0, way.z}));
}

void step(Object self, double seconds) {
  Object near;
  // Measures from the table, not from the floating book. If several players are near, the last one
  // found is looked at.
  for (const Object object : objects_near(self.pos() - book_offset, 2.5))
    if (object.is_player()) near = object;
  const bool player_near = near.is_player();
  // Animations start only when someone comes or the last one leaves; doing this in each step would
  // restart them all the time. Opening then runs for 1 second, after which the schedule changes to
  // open.
  if (player_near != self.get(book_of)._player_near) {
    set_book_animation(self, player_near ? Name("opening") : Name("closing"));
    schedule_book_animation(self, player_near ? Name("open") : Name("close"));
  }
  if (player_near) look_at(self, near.pos());
  self.get(book_of)._player_near = player_near;
  check_animation_schedule(self, seconds);
}

std::vector<Object> books_of(Pos table) {
  std::vector<Object> books = objects_near(table, 1);
  std::erase_if(books, [&](Object object) {
    // The kind is checked first, as only a book has the Book data. The position matters when one
    // table stands on another: the lower one's book floats just 0.25 below the upper table's
    // position, well within reach of the search.
    return !object.is(book_entity) || !(object.get(book_of)._table_pos == table);
  });
  return books;
}

// It starts at the shelf and reaches the book when its time is over.
Particles flying_glyph(Pos table, Pos shelf) {
  const double seconds = random_real() + 1;
  const Vec from{shelf.x, shelf.y - 0.7, shelf.z},
      velocity{-random_real() * from.x, random_real(), -random_real() * from.z};
  // After the full time t the path is velocity * t + acceleration * t * t / 2, which comes to
  // -from. The glyph then is 0.7 above the table, just below the book at 0.75, whatever velocity
  // was drawn. Its life ends 0.1 seconds earlier.
  return {
      .pos = Vec(table + shelf),
      .velocity = velocity,
      .acceleration = 2 * (-velocity * seconds - from) / (seconds * seconds),
      .life = seconds - 0.1,
      .size = random_real() + 0.9,
      .texture = cat("kyr_enchanting_glyph_", random_int(1, glyphs), ".png"),
  };
}

void let_glyphs_fly(Pos table) {
  std::vector<std::string> watching;
  for (const Player player : players())
    if (distance(player.pos(), table) <= 15) watching.push_back(player.name());
  // Without anyone to see them the shelves needn't be searched.
  if (watching.empty()) return;
  for (const Pos shelf : get_bookshelves(table).offsets) {
    // Runs once a second for each shelf, so 15 shelves send about 3 glyphs a second.
    if (!one_in(5)) continue;
    Particles glyph = flying_glyph(table, shelf);
    // The glyph is drawn once and sent to each watcher, so all see the same flight.
    for (const std::string& player : watching) {
      glyph.to = player;
      add_particle(glyph);
    }
  }
}

}  // namespace

void load_table_book() {
  constexpr const char* texture = "kyr_enchanting_book_entity.png";
  register_entity(book_entity,
      EntityDef{
          .properties =
              {
                  .collision_box = Box{0, 0, 0, 0, 0, 0},
                  .pointable = false,
                  .visual = Visual::mesh,
                  .visual_size = Vec{12.5, 12.5, 12.5},
                  .mesh = "kyr_enchanting_book.b3d",
                  .textures = {texture, texture, texture, texture, texture},
                  .saved = false,
              },
          .armor = {{"immortal", 1}},
          .on_activate = [](Object self) { set_book_animation(self, "close"); },
          .on_step = step,
      });
  // The book isn't saved with the map, so it has to be put back each time the table is loaded.
  register_load_action({
      .name = "kyr_enchanting:spawn_book_entity",
      .label = "(Re-)spawn book entity above enchanting table",
      .nodes = {table},
      .every_time = true,
      .action = [](Pos pos) { spawn_book(pos, true); },
  });
  register_periodic({
      .label = "Enchanting table bookshelf particles",
      .nodes = {table},
      .interval = 1,
      .action = let_glyphs_fly,
  });
}

void spawn_book(Pos of_table, bool respawn) {
  if (respawn && !books_of(of_table).empty()) return;
  // The position must be noted on the new book, or books_of wouldn't find it: it would stay when
  // the table goes, and a respawn would add a second one.
  if (Object book = add_entity(of_table + book_offset, book_entity)) book.get(book_of)._table_pos = of_table;
}
// Works after the table is gone, as only the position noted in the book is compared.
void remove_book(Pos of_table) {
  for (Object book : books_of(of_table)) book.remove();
}

}  // namespace tarnwick::kyr_enchanting
