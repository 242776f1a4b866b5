// trains.cpp: carts that are linked keep together. The rear one sets the pace.
#include "kyr_minecarts/parts.h"

namespace tarnwick::kyr_minecarts {
namespace {

constexpr double breaks = 2.5, far = 1.6, near = 1.15;

std::optional<double> distance_between_cars(const CartData& a, const CartData& b) {
  const auto from = get_cart_position(a), to = get_cart_position(b);
  return from && to ? std::optional(distance(*from, *to)) : std::nullopt;
}

}  // namespace

std::vector<CartData*> train_cars(CartData& car) {
  CartData* rear = &car;
  for (int i = 0; i < 100; ++i) {  // a ring would have no end
    CartData* next = rear->behind.empty() ? nullptr : get_cart_data(rear->behind);
    if (!next || next == &car) break;
    rear = next;
  }
  std::vector<CartData*> cars;
  for (CartData* next = rear; next && std::ssize(cars) < MAX_TRAIN_LENGTH; next = next->ahead.empty() ? nullptr : get_cart_data(next->ahead)) cars.push_back(next);
  return cars;
}

void break_train_at(CartData& car) {
  if (CartData* other = get_cart_data(car.ahead)) other->behind.clear(), save_cart_data(other->uuid);
  if (CartData* other = get_cart_data(car.behind)) other->ahead.clear(), save_cart_data(other->uuid);
  car.ahead.clear(), car.behind.clear();
  save_cart_data(car.uuid);
}

void update_train(CartData& car) {
  if (!car.behind.empty() || car.ahead.empty()) return;
  const double pace = car.velocity;
  const CartData* last = nullptr;
  for (CartData* next : train_cars(car)) {
    double velocity = pace;
    const auto gap = last ? distance_between_cars(*last, *next) : std::optional(far);
    if (!next->connected_at || !gap || *gap > breaks) break_train_at(*next);
    else if (last && *gap > far) velocity = 0.9 * pace;
    else if (last && *gap < near) velocity = 1.1 * pace;
    next->velocity = velocity;
    last = next;
  }
}

void link_cart_ahead(CartData& car, CartData& in_front) {
  car.ahead = in_front.uuid, in_front.behind = car.uuid;
  log_action("Linking cart #", car.uuid, " to cart #", in_front.uuid);
}

void reverse_train(CartData& car) {
  for (CartData* next : train_cars(car)) {
    reverse_cart_direction(*next);
    std::swap(next->ahead, next->behind);
  }
}

}  // namespace tarnwick::kyr_minecarts
