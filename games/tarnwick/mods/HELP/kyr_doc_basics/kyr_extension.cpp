// kyr_extension.cpp: what is special to this game.
#include "kyr_doc_basics/parts.h"

namespace tarnwick::kyr_doc_basics {
namespace {

// Each row gives id, title and text, and leaves the images at their default of none. The raw
// strings begin and end with a line break that add_entries trims off, so the text can start on its
// own line. Every line is looked up for translation as a whole: changing a word, or breaking one
// line into two, makes it a different text to translate. An empty line parts two paragraphs. The
// numbers in the texts are plain words and follow no constant, so they have to be changed by hand
// when the rules of hunger change. By the rule told here, a player with 4 hunger points can hold
// at most 4 saturation points.
constexpr Row basics[] = {
    {"mobs", "Mobs", R"(
Mobs are the living beings in the world.
This includes animals and monsters.

Mobs appear randomly throughout the world.
This is called “spawning”.
Each mob kind appears on particular block types at a given light level.
The height also plays a role.
Peaceful mobs tend to spawn at daylight while hostile ones prefer darkness.
Most mobs can spawn on any solid block but some mobs only spawn on particular blocks (like grass blocks).

Like players, mobs have hit points and sometimes armor points, too (which means you need better weapons to deal any damage at all).
Also like players, hostile mobs can attack directly or at a distance.
Mobs may drop random items when they die.

Most animals roam the world aimlessly while most hostile mobs hunt players.
Animals can be fed, tamed and bred.
)"},
    {"animals", "Animals", R"(
Animals are peaceful beings which roam the world aimlessly.
You can feed, tame and breed them.
Pigs, cows, sheep, chickens, horses and donkeys appear on open grass only: where snow, sand or podzol covers the land, look for a meadow.

Feeding:
Each animal has its own taste for food and doesn't just accept any food.
To feed, hold an item in your hand and right-click the animal.
Animals are attracted to the food they like and follow you as long you hold the food item in hand.
Feeding an animal has three uses: Healing, taming and breeding.
Feeding heals animals instantly, depending on the quality of the food item.

Taming:
A few animals can be tamed.
You can generally do more things with tamed animals and use other items on them.
For example, tame horses can be saddled and tame wolves fight on your side.

Breeding:
When you have fed an animal up to its maximum health, then feed it again, you will activate “Love Mode” and many hearts appear around the animal.
Two animals of the same species will start to breed if they are in Love Mode and close to each other.
Soon a baby animal will pop up.

Baby animals:
Baby animals are just like their adult counterparts, but they can't be tamed or bred and don't drop anything when they die.
They grow to adults after a short time.
When fed, they grow to adults faster.
)"},
    {"hunger", "Hunger", R"(
Hunger affects your health and your ability to sprint.
Hunger is not in effect when damage is disabled.

Core hunger rules:
• You start with 20/20 hunger points (more points = less hungry)
• Actions like combat, jumping, sprinting, etc. decrease hunger points
• Food restores hunger points
• If your hunger bar decreases, you're hungry
• At 18-20 hunger points, you regenerate 1 HP every 4 seconds
• At 6 hunger points or less, you can't sprint
• At 0 hunger points, you lose 1 HP every 4 seconds (down to 1 HP)
• Poisonous food decreases your health

Details:
You have 0-20 hunger points, indicated by 20 drumstick half-icons above the hotbar.
You also have an invisible attribute: Saturation.
Hunger points reflect how full you are while saturation points reflect how long it takes until you're hungry again.

Each food item increases both your hunger level as well your saturation.
Food with a high saturation boost has the advantage that it will take longer until you get hungry again.
A few food items might induce food poisoning by chance.
When you're poisoned, the health and hunger symbols turn sickly green.
Food poisoning makes you hungry much faster: it drains your saturation, then your hunger points. It takes no health by itself.
Food poisoning goes away after a while or when you drink milk.

You start with 5 saturation points.
The maximum saturation is equal to your current hunger level.
So with 20 hunger points your maximum saturation is 20.
What this means is that food items which restore many saturation points are more effective the more hunger points you have.
This is because at low hunger levels, a lot of the saturation boost will be lost due to the low saturation cap.

If your saturation reaches 0, you're hungry and start to lose hunger points.
Whenever you see the hunger bar decrease, it is a good time to eat.

Saturation decreases by doing things which exhaust you (highest exhaustion first):
• Regenerating 1 HP
• Jumping while sprinting
• Sprinting
• Attacking
• Taking damage
• Jumping
• Swimming
• Mining a block

Other actions, like walking, do not exhaust you.
)"},
};

// A table of its own, since add_entries files all rows of one table under a single category. The
// id "creative" is also the first in the sorting list of the advanced category, and the two must
// stay the same. Each bullet is one line and so one text to translate; a bullet that ran over two
// lines would be translated in two halves.
constexpr Row advanced[] = {
    {"creative", "Creative Mode", R"(
Enabling Creative Mode in Tarnwick applies the following changes:

• You keep the things you've placed
• Creative inventory is available to obtain most items easily
• Hand breaks all default blocks instantly
• Greatly increased hand pointing range
• Mined blocks don't drop items
• Items don't get used up
• Tools don't wear off
• You can eat food whenever you want
• You can always use the minimap (including radar mode)

Damage is not affected by Creative Mode, it needs to be disabled separately.
)"},
};

}  // namespace

// Called at the end of the module's load, when both categories have been added. It relies on that
// order, as it names the categories by id and doesn't create them.
void load_kyr_extension() {
  // The array is passed as such, so the template overload takes the number of rows from its type:
  // 3 here and 1 for the advanced table. A further row therefore needs no count to be changed. The
  // order of the rows isn't the order of the sorting list, which has "hunger" before "mobs" and
  // "animals"; a new id has to be put in that list to get a chosen place.
  add_entries("basics", basics);
  // The category id has to match the one given to doc::add_category, letter for letter.
  add_entries("advanced", advanced);
}

}  // namespace tarnwick::kyr_doc_basics
