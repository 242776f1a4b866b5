// trains.cpp: carts that are linked keep together. The rear one sets the pace.
#include "kyr_minecarts/parts.h"

namespace tarnwick::kyr_minecarts {
namespace {

constexpr double breaks = 2.5, far = 1.6, near = 1.15;  // gaps between two cars
constexpr int longest_search = 100;                     // for the rear car: a ring would have no end

CartData& rear_car(CartData& car) {
  CartData* rear = &car;
  for (int i = 0; i < longest_search; ++i) {
    CartData* next = car_behind(*rear);
    if (!next || next == &car) break;
    rear = next;
  }
  return *rear;
}

void unlink(CartData& rear, CartData& front) {
  rear.ahead.clear();
  front.behind.clear();
  save_cart_data(rear.uuid);
  save_cart_data(front.uuid);
}

}  // namespace

CartData* car_ahead(const CartData& car) { return car.ahead.empty() ? nullptr : get_cart_data(car.ahead); }
CartData* car_behind(const CartData& car) { return car.behind.empty() ? nullptr : get_cart_data(car.behind); }

// Rear car first, then forward. The length limit also ends the walk when the links form a ring.
std::vector<CartData*> train_cars(CartData& car) {
  std::vector<CartData*> cars;
  for (CartData* next = &rear_car(car); next && std::ssize(cars) < MAX_TRAIN_LENGTH; next = car_ahead(*next))
    cars.push_back(next);
  return cars;
}
int train_length(CartData& car) { return static_cast<int>(train_cars(car).size()); }
bool is_in_same_train(CartData& car, const CartData& other) {
  return std::ranges::any_of(train_cars(car), [&](const CartData* one) { return one->uuid == other.uuid; });
}

std::optional<double> distance_between_cars(const CartData& a, const CartData& b) {
  const std::optional<Vec> from = get_cart_position(a), to = get_cart_position(b);
  return from && to ? std::optional(distance(*from, *to)) : std::nullopt;
}

// The car ends up alone: in a row A, B, C, breaking at B parts it from both, and A and C don't
// become linked.
void break_train_at(CartData& car) {
  if (CartData* front = car_ahead(car)) unlink(car, *front);
  if (CartData* rear = car_behind(car)) unlink(*rear, car);
  car.ahead.clear();  // also to what is no more
  car.behind.clear();
  save_cart_data(car.uuid);
}

void update_train(CartData& car) {
  // Only the rear car of a train gets past this, so a call for each car still sets the speeds
  // once.
  if (car_behind(car) || !car_ahead(car)) return;
  const double pace = car.velocity;
  const CartData* last = nullptr;
  // With a pace of 4, a car 1.8 ahead of the one behind it slows to 3.6 and is caught up with; at
  // 1.0 it goes 4.4 and draws away; at 1.3 it keeps 4.
  for (CartData* next : train_cars(car)) {
    const std::optional<double> gap = last ? distance_between_cars(*last, *next) : std::nullopt;
    double velocity = pace;
    // The list was made before the loop, so cars beyond the break are still visited and get this
    // pace once more.
    if (!next->connected_at || (last && (!gap || *gap > breaks))) break_train_at(*next);
    else if (gap && *gap > far) velocity = 0.9 * pace;
    else if (gap && *gap < near) velocity = 1.1 * pace;
    next->velocity = velocity;
    last = next;
  }
}

// Both leave whom they followed or led until now.
void link_cart_ahead(CartData& car, CartData& in_front) {
  // The old partners are parted first, since unlink clears the very fields that are set below.
  if (CartData* former = car_ahead(car)) unlink(car, *former);
  if (CartData* former = car_behind(in_front)) unlink(*former, in_front);
  car.ahead = in_front.uuid;
  in_front.behind = car.uuid;
  log_action("Linking cart #", car.uuid, " to cart #", in_front.uuid);
}

void reverse_train(CartData& car) {
  // The list is complete before the first link is swapped, so the walk isn't turned round halfway.
  // The former front car is the rear one afterwards and sets the pace.
  for (CartData* next : train_cars(car)) {
    reverse_cart_direction(*next);
    std::swap(next->ahead, next->behind);
  }
}

}  // namespace tarnwick::kyr_minecarts
