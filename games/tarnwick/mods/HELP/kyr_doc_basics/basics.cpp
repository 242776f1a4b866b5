// basics.cpp: how to move, build, craft and live.
#include "kyr_doc_basics/parts.h"

namespace tarnwick::kyr_doc_basics {
namespace {

// Each row holds an identifier, a title, a raw-string text and, where there are pictures, one
// string of file names separated by spaces. Long picture lists are adjacent literals joined by the
// compiler, so the space before a closing quote keeps two names apart. Picture order matters
// because texts cite positions: in "craft", images 3 and 4 are the two shapeless pictures and
// image 5 is the repair one. Cross-references such as “Basics > Players” use titles, so retitling
// a row means editing those texts. A closing parenthesis directly followed by a straight double
// quote ends a text; the curly quotes used inside don't.
constexpr Row entries[] = {
    {"quick_start", "Quick start", R"(
This is a very brief introduction to the basic gameplay:

Basic controls (in a terminal, type the line in quotes instead; “help” lists them all):
• Move mouse to look: “turn 90 20”, or “aim” at a block
• [W], [A], [S] and [D] to move: “walk 5”
• [E] to sprint: “keys up aux1”
• [Space] to jump or move upwards: “keys jump”
• [Shift] to sneak or move downwards: “keys sneak”
• Mouse wheel or [1]-[9] to select an item in the hotbar: “slot 1” to “slot 9”, or “slot torch”
• Left-click to mine blocks or attack: “dig” or “hit”; to throw or shoot what you hold (snowballs, pearls, crossbows): “use”
• Recover from swings to deal full damage: “wait 1”
• Right-click to build blocks and use things: “place”, and “place 2” to eat or drink
• [I] for the inventory: “form” shows it, “move” moves what lies in it
• The first row of the inventory is the hotbar: “main 1” to “main 9”
• Read entries in this help to learn the rest: “press” the name of a button
• [Esc] to close this window: “close”

How to play:
• Punch a tree trunk until it breaks and collect the wood
• Place the wood into the 2×2 grid (your “crafting grid”) in your inventory menu and craft 4 wood planks: “move wood craft”, then “move result”
• Place 4 wood planks in a 2×2 shape in the crafting grid to craft a crafting table: “move planks craft 1-4”
• Place the crafting table on the ground
• Right-click it for a 3×3 crafting grid: “craft 1” to “craft 9”, row by row
• Use the crafting guide (book icon) to learn all the possible crafting recipes: “press recipe book”
• Craft wood planks again to have enough of them
• Craft two wood planks, one above the other, into sticks: “move planks craft 1 4”
• Place three wood planks in the upper row and two sticks below the middle one: “move planks craft 1-3”, “move stick craft 5 8”
• Take the wooden pickaxe, so you can dig stone

There is no goal to reach: different tools break different kinds of blocks, so continue playing as you wish. Have fun!
)"},
    {"controls", "Controls", R"(
These are the default controls.
In a terminal, type the line in quotes instead; what has none can't be done there.

Basic movement:
• Moving the mouse around: Look around: “turn YAW PITCH”
• W: Move forwards: “walk 5”, or “keys up” until the next “keys”
• A: Move to the left: “keys left”
• D: Move to the right: “keys right”
• S: Move backwards: “keys down”
• E: Sprint: “keys up aux1”

While standing on solid ground:
• Space: Jump: “keys jump”
• Shift: Sneak: “keys sneak”

While on a ladder, swimming in a liquid or fly mode is active:
• Space: Move up: “keys jump”
• Shift: Move down: “keys sneak”

Extended movement (requires privileges):
• J: Toggle fast mode, makes you run or fly fast (requires “fast” privilege)
• K: Toggle fly mode, makes you move freely in all directions (requires “fly” privilege)
• H: Toggle noclip mode, makes you go through walls in fly mode (requires “noclip” privilege)
• E: Move even faster when in fast mode

World interaction:
• Left mouse button: Punch / mine blocks: “hit” / “dig”; throw or shoot what has a use of its own: “use”
• Right mouse button: Build or use pointed block: “place”
• Shift+Right mouse button: Build: “keys sneak”, then “place”
• Roll mouse wheel / B / N: Select next/previous item in hotbar
• 1-9: Select item in hotbar directly: “slot 1” to “slot 9”
• Q: Drop item stack: “drop”
• Shift+Q: Drop 1 item: “drop 1”
• I: Show/hide inventory menu: “form”

Inventory interaction:
See the entry “Basics > Inventory”.

Hunger/Eating:
• While holding food, hold the right mouse button (computer): “place 2”
• While holding food, tap and hold anywhere on the screen (touch screen)

Camera:
• Z: Zoom: “keys zoom”
• F7: Toggle camera mode
• F8: Toggle cinematic mode

Interface:
• Esc: Open menu window (pauses in single-player mode) or close window: “close” for a window, “quit” for the game
• F1: Show/hide HUD
• F2: Show/hide chat
• F9: Toggle minimap
• Shift+F9: Toggle minimap rotation mode
• F10: Open/close console/chat log: “told”
• F12: Take a screenshot: “picture FILE.png”

Server interaction:
• T: Open chat window (chat requires the “shout” privilege): “say TEXT”
• /: Start issuing a server command: “say /COMMAND”

Technical:
• R: Toggle far view (disables all fog and allows viewing far away, can make game very slow)
• +: Increase minimal viewing distance
• -: Decrease minimal viewing distance
• F3: Enable/disable fog
• F5: Enable/disable debug screen which also shows your coordinates: “say /whereami 1”
• F6: Only useful for developers. Enables/disables profiler
• P: Only useful for developers. Writes current stack traces
)"},
    {"point", "Pointing", R"(
“Pointing” means looking at something in range with the crosshair.
Pointing is needed for interaction, like mining, punching, using, etc.
Pointable things include blocks, dropped items, players, computer enemies and many other things.

To point something, it must be in the pointing range (also just called “range”) of your wielded item.
There's a default range when you are not wielding anything.
A pointed thing will be outlined or highlighted (depending on your settings).
Pointing is not possible with the 3rd person front camera.

A few things can not be pointed.
Most blocks are pointable.
A few blocks, like air, can never be pointed.
Other blocks, like liquids can only be pointed by special items.
)",
        "doc_basics_pointing.png"},
    {"items", "Items", R"(
Items are things you can carry along and store in inventories.
They can be used for crafting, smelting, building, mining, and more.
Types of items include blocks, tools, weapons and items only used for crafting.

An item stack is a collection of items of the same type which fits into a single item slot.
Item stacks can be dropped on the ground (image 2).
Items which drop into the same coordinates will form an item stack.

Dropped item stacks will be collected automatically when you stand close to them.

Items have several properties, including the following:
• Maximum stack size: Number of items which fit on 1 item stack
• Pointing range: How close things must be to be pointed while wielding this item
• Group memberships: See “Basics > Groups”
• May be used for crafting or cooking
)",
        "doc_basics_inventory_detail.png doc_basics_items_dropped.png"},
    {"inventory", "Inventory", R"(
Inventories are used to store item stacks.
There are other uses, such as crafting.
An inventory consists of a rectangular grid of item slots.
Each item slot can either be empty or hold one item stack.
Item stacks can be moved freely between most slots.

You have your own inventory which is called your “player inventory”, you can open it with the inventory key (default: [I]).
The first inventory slots are also used as your hotbar.
Blocks can also have their own inventory, e.g. chests and furnaces.

Inventory controls:

Taking: You can take items from an occupied slot if the cursor holds nothing.
• Left click: take entire item stack
• Right click: take half from the item stack (rounded up)
• Middle click: take 10 items from the item stack
• Mouse wheel down: take 1 item from the item stack

Putting: You can put items onto a slot if the cursor holds 1 or more items and the slot is either empty or contains an item stack of the same item type.
• Left click: put entire item stack
• Right click: put 1 item of the item stack
• Right click or mouse wheel up: put 1 item of the item stack

Exchanging: You can exchange items if the cursor holds 1 or more items and the destination slot is occupied by a different item type.
• Click: exchange item stacks

Throwing away: If you hold an item stack and click with it somewhere outside the menu, the item stack gets thrown away into the environment.

Quick transfer: You can quickly transfer an item stack to/from the player inventory to/from another item's inventory slot like a furnace, chest, or any other item with an inventory slot when that item's inventory is accessed.
The target inventory is generally the most relevant inventory in this context.
• Sneak+Left click: Automatically transfer item stack

In a terminal:
• “form” shows the open inventory with its lists, “stacks” what you carry
• “move coal fuel” moves what is called so to another list, “move 5 stone chest” some of it, “move planks craft 1-3” one into each slot
• “move all” takes everything out of a chest, “move all chest” puts everything in
• “move main 3” is the quick transfer of what lies in your third slot
• “tips bread” tells all about it
• “drop” throws away what you hold in your hand
)",
        "doc_basics_inventory.png"},
    {"hotbar", "Hotbar", R"(
At the bottom of the screen you see some squares.
This is called the “hotbar”.
The hotbar allows you to quickly access the first items from your player inventory.
You can change the selected item with the mouse wheel or the keyboard.

• Select previous item in hotbar: [Mouse wheel up] or [B]
• Select next item in hotbar: [Mouse wheel down] or [N]
• Select item in hotbar directly: [1]-[9]
• In a terminal: “slot 1” to “slot 9”

The selected item is also your wielded item.
)",
        "doc_basics_hotbar.png doc_basics_hotbar_relations.png"},
    {"tools", "Tools", R"(
Some items may serve as a tool when wielded.
Any item which has some special use which can be directly used by its wielder is considered a tool.

A common type of tools are mining tools.
These are important to break all kinds of blocks.
Weapons are a kind of tool.
There are of course many other possible tools.
Special actions of tools are usually done by left-click or right-click.

When nothing is wielded, players use their hand which may act as tool and weapon.
The hand is capable of punching and deals minimum damage.

Many tools will wear off when using them and may eventually get destroyed.
The damage is displayed in a damage bar below the tool icon.
If no damage bar is shown, the tool is in mint condition.
Tools may be repaired by crafting, see “Basics > Crafting”.
)",
        "doc_basics_tools.png doc_basics_tools_mining.png"},
    {"weapons", "Weapons", R"(
Some items are usable as a melee weapon when wielded.
Weapons share most of the properties of tools.

Melee weapons deal damage by punching players and other animate objects.
There are two ways to attack:
• Single punch: Left-click once to deal a single punch (“hit” in a terminal)
• Quick punching: Hold down the left mouse button to deal quick repeated punches

There are two core attributes of melee weapons:
• Maximum damage: Damage which is dealt after a hit when the weapon was fully recovered
• Full punch interval: Time it takes for fully recovering from a punch

A weapon only deals full damage when it has fully recovered from a previous punch.
Otherwise, the weapon will deal only reduced damage.
This means, quick punching is very fast, but also deals rather low damage.
Note the full punch interval does not limit how fast you can attack.

There is a rule which sometimes makes attacks impossible: Players, animate objects and weapons belong to damage groups.
A weapon only deals damage to those who share at least one damage group with it.
So if you are using the wrong weapon, you might not deal any damage at all.
)"},
    {"nodes", "Blocks", R"(
The world is made entirely out of blocks (voxels, to be precise).
Blocks can be added or removed with the correct tools.

Blocks can have a wide range of different properties which determine mining times, behavior, looks, shape, and much more.
Their properties include:
• Collidable: Collidable blocks can not be passed through; players can walk on them. Non-collidable blocks can be passed through freely
• Pointable: Pointable blocks show a wireframe or a halo box when pointed. But you will just point through non-pointable blocks. Liquids are usually non-pointable but they can be pointed at by some special tools
• Mining properties: By which tools it can be mined, how fast and how much it wears off tools
• Climbable: While you are at a climbable block, you won't fall and you can move up and down with the jump and sneak keys
• Drowning damage: See the entry “Basics > Players”
• Liquids: See the entry “Basics > Liquids”
• Group memberships: Group memberships are used to determine mining properties, crafting, interactions between blocks and more
)",
        "doc_basics_nodes.png"},
    {"mine", "Mining", R"(
Mining (or digging) is the process of breaking blocks to remove them.
To mine a block, point it and hold down the left mouse button until it breaks.
In a terminal, “aim” at it and “dig”.

Blocks require a mining tool to be mined.
Different blocks are mined by different mining tools, and some blocks can not be mined by any tool.
Blocks vary in hardness and tools vary in strength.
Mining tools will wear off over time.
The mining time and the tool wear depend on the block and the mining tool.
The fastest way to find out how efficient your mining tools are is by just trying them out on various blocks.
Any items you gather by mining will drop on the ground, ready to be collected.

After mining, a block may leave a “drop” behind.
This is a number of items you get after mining.
Most commonly, you will get the block itself.
There are other possibilities for a drop which depends on the block type.
The following drops are possible:
• Always drops itself (the usual case)
• Always drops the same items
• Drops items based on probability
• Drops nothing
)"},
    {"build", "Building", R"(
Almost all blocks can be built (or placed).
Building is very simple and has no delay.

To build your wielded block, point at a block in the world and right-click.
If this is not possible because the pointed block has a special right-click action, hold down the sneak key before right-clicking.
In a terminal, choose the block with “slot”, “aim” at one in the world and “place”; “keys sneak” holds down the sneak key.

Blocks can almost always be built at pointable blocks.
One exception are blocks attached to the floor; these can only be built on the floor.

Normally, blocks are built in front of the pointed side of the pointed block.
A few blocks are different: When you try to build at them, they are replaced.
)",
        "doc_basics_build.png"},
    {"craft", "Crafting", R"(
Crafting is the task of combining several items to form a new item.
To craft something, you need one or more items, a crafting grid (C) and a crafting recipe.
A crafting grid is like a normal inventory which can also be used for crafting.
Items need to be put in a certain pattern into the crafting grid.
Next to the crafting grid is an output slot (O).
Here the result will appear when you placed items correctly.
This is just a preview, not the actual item.
Crafting grids can come in different sizes which limits the possible recipes you can craft.

To complete the craft, take the result item from the output slot, which will consume items from the crafting grid and creates a new item.
It is not possible to place items into the output slot.
In a terminal, “move planks craft 1-3” puts one into each of these slots of the grid, and “move result” takes what they make.

A description on how to craft an item is called a “crafting recipe”.
You need this knowledge to craft.
There are multiple ways to learn crafting recipes.
One way is by using a crafting guide, which contains a list of available crafting recipes.
You can open it with the book button of your inventory.

Crafting recipes consist of at least one input item and exactly one stack of output items.
When performing a single craft, it will consume exactly one item from each stack of the crafting grid, unless the crafting recipe defines replacements.

There are multiple types of crafting recipes:
• Shaped (image 2): Items need to be placed in a particular shape
• Shapeless (images 3 and 4): Items need to be placed somewhere in input (both images show the same recipe)
• Cooking: Explained in “Basics > Cooking”
• Repairing (image 5): Place two damaged tools into the crafting grid anywhere to get a tool which is repaired by 5%

In some crafting recipes, some input items do not need to be a concrete item, instead they need to be a member of a group (see “Basics > Groups”).
These recipes offer a bit more freedom in the input items.
Images 6-8 show the same group-based recipe.
Here, 8 items of the “stone” group are required, which is true for all of the shown items.

Rarely, crafting recipes have replacements.
This means, whenever you perform a craft, some items in the crafting grid will not be consumed, but instead will be replaced by another item.
)",
        "doc_basics_craft_grid.png doc_basics_craft_shaped.png doc_basics_craft_shapeless_1.png "
        "doc_basics_craft_shapeless_2.png doc_basics_craft_repair.png doc_basics_craft_groups_1.png "
        "doc_basics_craft_groups_2.png doc_basics_craft_groups_3.png"},
    {"cook", "Cooking", R"(
Cooking (or smelting) is a form of crafting which does not involve a crafting grid.
Cooking is done with a special block (like a furnace), a cookable item, a fuel item and time in order to yield a new item.

Each fuel item has a burning time.
This is the time a single item of the fuel keeps a furnace burning.

Each cookable item requires time to be cooked.
This time is specific to the item type and the item must be “on fire” for the whole cooking time to actually yield the result.
)"},
    {"minimap", "Minimap", R"(
If you have a map item in any of your hotbar slots, you can use the minimap.

Press [F9] to make a minimap appear on the top right.
The minimap helps you to find your way around the world.
Press it again to select different minimap modes and zoom levels.
The minimap also shows the positions of other players.

There are 2 minimap modes and 3 zoom levels.

Surface mode (image 1) is a top-down view of the world, roughly resembling the colors of the blocks this world is made of.
It only shows the topmost blocks, everything below is hidden, like a satellite photo.
Surface mode is useful if you got lost.

Radar mode (image 2) is more complicated.
It displays the “denseness” of the area around you and changes with your height.
Roughly, the more green an area is, the less “dense” it is.
Black areas have many blocks.
Use the radar to find caverns, hidden areas, walls and more.
The rectangular shapes in image 2 clearly expose the position of a dungeon.

A terminal has no minimap: “look” tells where you are and which way you look, and draws a map that you hold in your hand.

There are also two different rotation modes.
In “square mode”, the rotation of the minimap is fixed.
If you press [Shift]+[F9] to switch to “circle mode”, the minimap will instead rotate with your looking direction, so “up” is always your looking direction.
)",
        "doc_basics_minimap_map.png doc_basics_minimap_radar.png doc_basics_minimap_round.png"},
    {"cam", "Camera", R"(
There are 3 different views which determine the way you see the world.
The modes are:
• 1: First-person view (default)
• 2: Third-person view from behind
• 3: Third-person view from the front

You can change the camera mode by pressing [F7].
You might be able to zoom with [Z] to zoom the view at the crosshair.
This allows you to look further.

• Switch camera mode: [F7]
• Toggle Cinematic Mode: [F8]
• Zoom: [Z], or “keys zoom” in a terminal

A terminal shows the first-person view only.
)",
        "doc_basics_camera_ego.png doc_basics_camera_behind.png doc_basics_camera_front.png"},
    {"sneak", "Sneaking", R"(
Sneaking makes you walk slower and prevents you from falling off the edge of a block.
To sneak, hold down the sneak key (default: [Shift]).
When you release it, you stop sneaking.
Careful: When you release the sneak key at a ledge, you might fall!

• Sneak: [Shift], or “keys sneak” in a terminal; “keys” releases it

Sneaking only works when you stand on solid ground, are not in a liquid and don't climb.
)",
        "doc_basics_sneak.png"},
    {"players", "Players", R"(
Players (actually: “player characters”) are the characters which users control.

Players are living beings.
They start with a number of health points (HP) and a number of breath points (BP).
Players are capable of walking, sneaking, jumping, climbing, swimming, diving, mining, building, fighting and using tools and blocks.

Players can take damage for a variety of reasons, here are some:
• Taking fall damage
• Touching a block which causes direct damage
• Drowning
• Being attacked by another player
• Being attacked by a computer enemy

At a health of 0, the player dies.
The player can just respawn in the world.

Other consequences of death depend on the game.
The player could lose all items, or lose the round in a competitive game.

Some blocks reduce breath.
While being with the head in a block which causes drowning, the breath points are reduced by 1 for every 2 seconds.
When all breath is gone, the player starts to suffer drowning damage.
Breath is quickly restored in any other block.

Damage can be disabled on any world.
Without damage, players are immortal and health and breath are unimportant.

In multi-player mode, the name of other players is written above their head.
)",
        "doc_basics_players_default.png doc_basics_players_lumquist.png doc_basics_players_flat.png"},
    {"liquids", "Liquids", R"(
Liquids are special dynamic blocks.
Liquids like to spread and flow to their surrounding blocks.
Players can swim and drown in them.

Liquids usually come in two forms: In source form (S) and in flowing form (F).
Liquid sources have the shape of a full cube.
A liquid source will generate flowing liquids around it from time to time, and, if the liquid is renewable, it also generates liquid sources.
A liquid source can sustain itself.
As long it is left alone, a liquid source will normally keep its place and does not drain out.

Flowing liquids take a sloped form.
Flowing liquids spread around the world until they drain.
A flowing liquid can not sustain itself and always comes from a liquid source, either directly or indirectly.
Without a liquid source, a flowing liquid will eventually drain out and disappear.

All liquids share the following properties:
• All properties of blocks (including drowning damage)
• Renewability: Renewable liquids can create new sources
• Flowing range: How many flowing liquids are created at maximum per liquid source, it determines how far the liquid will spread. Possible are ranges from 0 to 8. At 0, no flowing liquids will be created. Image 5 shows a liquid of flowing range 2
• Viscosity: How slow players move through it and how slow the liquid spreads

Renewable liquids create new liquid sources at open spaces (images 2 and 3).
A new liquid source is created when:
• Two renewable liquid blocks of the same type touch each other diagonally
• These blocks are also on the same height
• One of the two “corners” is open space which allows liquids to flow in

When those criteria are met, the open space is filled with a new liquid source of the same type.

Swimming in a liquid is fairly straightforward: The usual direction keys for basic movement, the jump key for rising and the sneak key for sinking.

The physics for swimming and diving in a liquid are:
• The higher the viscosity, the slower you move
• If you rest, you'll slowly sink
• There is no fall damage for falling into a liquid as such
• If you fall into a liquid, you will be slowed down on impact (but don't stop instantly). Your impact depth is determined by your speed and the liquid viscosity. For a safe high drop into a liquid, make sure there is enough liquid above the ground, otherwise you might hit the ground and take fall damage

Liquids are often not pointable.
But some special items are able to point all liquids.
)",
        "doc_basics_liquids_types.png doc_basics_liquids_renewable_1.png doc_basics_liquids_renewable_2.png "
        "doc_basics_liquids_nonrenewable.png doc_basics_liquids_range.png"},
    {"light", "Light", R"(
As the world is entirely block-based, so is the light in the world.
Each block has its own brightness.
The brightness of a block is expressed in a “light level” which ranges from 0 (total darkness) to 15 (as bright as the sun).

There are two types of light: Sunlight and artificial light.

Artificial light is emitted by luminous blocks.
Artificial light has a light level from 1-14.

Sunlight is the brightest light and always goes perfectly straight down from the sky at each time of the day.
At night, the sunlight will become moonlight instead, which still provides a small amount of light.
The light level of sunlight is 15.

Blocks have 3 levels of transparency:
• Transparent: Sunlight goes through limitless, artificial light goes through with losses
• Semi-transparent: Sunlight and artificial light go through with losses
• Opaque: No light passes through

Artificial light will lose one level of brightness for each transparent or semi-transparent block it passes through, until only darkness remains (image 1).
Sunlight will preserve its brightness as long as it only passes fully transparent blocks.
When it passes through a semi-transparent block, it turns to artificial light.
Image 2 shows the difference.

Note that “transparency” here only means that the block is able to carry brightness from its neighboring blocks.
It is possible for a block to be transparent to light but you can't see through to the other side.
)",
        "doc_basics_light_torch.png doc_basics_light_test.png"},
    {"groups", "Groups", R"(
Items, players and objects (animate and inanimate) can be members of any number of groups.
Groups serve multiple purposes:

• Crafting recipes: Slots in a crafting recipe may not require a specific item, but instead an item which is a member of a particular group, or multiple groups
• Digging times: Diggable blocks belong to groups which are used to determine digging times. Mining tools are capable of digging blocks belonging to certain groups
• Block behavior: Blocks may show a special behaviour and interact with other blocks when they belong to a particular group
• Damage and armor: Objects and players have armor groups, weapons have damage groups. These groups determine damage. See also: “Basics > Weapons”
• Other uses

In the item help, many important groups are usually mentioned and explained.
)"},
    {"glossary", "Glossary", R"(
This is a list of commonly used terms:

Controls:
• Wielding: Holding an item in hand
• Pointing: Looking with the crosshair at something in range
• Dropping: Throwing an item or item stack to the ground
• Punching: Attacking with left-click, is also used on blocks
• Sneaking: Walking slowly while (usually) avoiding to fall over edges
• Climbing: Moving up or down a climbable block

Blocks:
• Block: Cubes that the worlds are made of
• Mining/digging: Using a mining tool to break a block
• Building/placing: Putting a block somewhere
• Drop: Items you get after mining a block
• Using a block: Right-clicking a block to access its special function

Items:
• Item: A single thing that players can possess
• Item stack: A collection of items of the same kind
• Maximum stack size: Maximum amount of items in an item stack
• Slot / inventory slot: Can hold one item stack
• Inventory: Provides several inventory slots for storage
• Player inventory: The main inventory of a player
• Tool: An item which you can use to do special things with when wielding
• Range: How far away things can be to be pointed by an item
• Mining tool: A tool which allows to break blocks
• Craftitem: An item which is (primarily or only) used for crafting

Gameplay:
• “heart”: A single health symbol, indicates 2 HP
• “bubble”: A single breath symbol, indicates 1 BP
• HP: Hit point (equals half 1 “heart”)
• BP: Breath point, indicates breath when diving
• Mob: Computer-controlled enemy or animal
• Crafting: Combining multiple items to create new ones
• Crafting guide: A helper which shows available crafting recipes
• Spawning: Appearing in the world
• Respawning: Appearing again in the world after death
• Group: Puts similar things together, often affects gameplay
• noclip: Allows to fly through walls

Interface:
• Hotbar: Inventory slots at the bottom
• Statbar: Indicator made out of half-symbols, used for health and breath
• Minimap: The map or radar at the top right
• Crosshair: Seen in the middle, used to point at things

Online multiplayer:
• PvP: Player vs Player. If active, players can deal damage to each other
• Griefing: Destroying the buildings of other players against their will
• Protection: Mechanism to own areas of the world, which only allows the owners to modify blocks inside

Technical terms:
• Voxel Games: This game engine
• Tarnwick: The game you are playing right now
• Brenmoor: The classic game for this engine
• Privilege: Allows a player to do something
• Node: Other word for “block”
• Biome: An area of the world with its own climate, ground and plants
)"},
    {engine_entry, "Voxel Games", R"(
Voxel Games is a free software game engine for games based on voxel gameplay, inspired by the building games that came before it.
It was created by a small team of founders, who wrote it from the first line.

The player is thrown into a huge world made out of cubes or blocks.
These cubes make up the landscape, and they can be removed and placed almost entirely freely.
Using the items collected, new tools and other items can be crafted.
Games can, however, be much more complex than this.

A core feature is the built-in modding capability.
Mods modify existing gameplay.
They can be as simple as adding a few decorational blocks or be very complex by e.g. introducing completely new gameplay concepts, generating a completely different type of world, and many other things.

Games can be played alone or online together with multiple players.
Online play will work out of the box with any mods, with no need for additional software as they are entirely provided by the server.

The classic default game is Brenmoor (images 1 and 2), a simple game of building and survival.
More games come with the engine (images 3 to 9): the launcher lists all that are installed.
)",
        "doc_basics_gameplay_qor_1.png doc_basics_gameplay_qor_2.png doc_basics_gameplay_tarnwick_1.png "
        "doc_basics_gameplay_tarnwick_2.png doc_basics_gameplay_tarnwick_3.png doc_basics_gameplay_tarnwick_4.png "
        "doc_basics_gameplay_lumquist_1.png doc_basics_gameplay_lumquist_2.png doc_basics_gameplay_lumquist_3.png"},
};

}  // namespace

// Hands the whole table over in one call, under the "basics" key. The table has internal linkage,
// so other source files reach these rows through this function and not by name. Its size is
// deduced from the initializer, so a row added there is passed along with no change here. The rows
// and the literals they are built from have static storage duration, so they outlive this call.
// Nothing here remembers an earlier call: calling it twice passes the same rows twice.
void load_basics() { add_entries("basics", entries); }

}  // namespace tarnwick::kyr_doc_basics
