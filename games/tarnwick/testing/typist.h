// Somebody who plays alone on flat land, and types lines as a person does.
#pragma once
#include "engine/testing/check.h"
#include "engine/terminal/person.h"

namespace tarnwick {

struct FlatGame {
  Game game{"tarnwick"};
};

struct Typist : FlatGame, Person {
  Typist() : Person(game) { hand().join("anna"); }
};

}  // namespace tarnwick
