// advanced.cpp: what is nice to know, but not needed to play.
#include "kyr_doc_basics/parts.h"

namespace tarnwick::kyr_doc_basics {
namespace {

// Each row is a key, a title and the text of a page. The texts are raw strings: line breaks,
// quotes and backslashes stand as they are typed, and each text begins and ends with a line break.
// A closing parenthesis followed at once by a straight double quote would end the string, so curly
// quotes are the ones to use in the prose, as in the last sentence about settings. Keys, commands
// and names of settings are written out by hand and aren't checked against the program, so whoever
// changes one of those has to change it here too.
constexpr Row entries[] = {
    {"console", "Console", R"(
With [F10] you can open and close the console.
The main use of the console is to show the chat log and enter chat messages or server commands.
Using the chat or server commands also works without opening the console, with the chat key or [/].

Use [/] to open the chat window with a slash already typed.
Chat messages are seen by all players.
If you want to speak to one player only, use the command “/msg <player> <message>”.
Nobody else will read a private message.

There are some special controls for the console:
• [F10] or [Esc]: Close the console
• [Enter]: Send the message or command
• [Tab]: Try to auto-complete a partially-entered player name
• [Ctrl]+[Left]: Move the cursor to the beginning of the previous word
• [Ctrl]+[Right]: Move the cursor to the beginning of the next word
• [Ctrl]+[Backspace]: Delete the previous word
• [Ctrl]+[Delete]: Delete the next word
• [Ctrl]+[U]: Delete all text before the cursor
• [Ctrl]+[K]: Delete all text after the cursor
• [Page up]: Scroll up
• [Page down]: Scroll down

A terminal has no console: “say TEXT” sends a message or command, and “told” shows what was said since the last time.

There is also an input history.
Voxel Games saves your previous console inputs which you can quickly access later:
• [Up]: Go to the previous entry in history
• [Down]: Go to the next entry in history
)"},
    {"commands", "Server commands", R"(
Server commands (also called “chat commands”) are little helpers for advanced users.
You don't need to use these commands when playing.
But they might come in handy to perform some more technical tasks.
Server commands work both in multi-player and single-player mode.

Server commands can be entered by players using the chat to perform a special server action.
There are a few commands which can be issued by everyone, but some commands only work if you have certain privileges granted on the server.
There is a small set of basic commands which are always available in Voxel Games, other commands can be added by mods.

To issue a command, simply type it like a chat message or press [/] and type in the command.
In a terminal, type “say” before it: “say /list”.
All commands have to begin with “/”, for example “/list”.
The command itself is not shown to other players; only its effects may be.

Commands may or may not give a response when issued, but errors will generally be shown to you.
Privileges are needed for some commands; “/help” lists those that you may use, and “/help all” describes them.

Some commands need parameters, which you type behind the name, separated by blanks.
In the help for commands, parameters are written as follows:
• <angle brackets>: A placeholder. Write your own value in its place, without the brackets
• [square brackets]: This part is optional and may be left out
• One | two: Alternatives. Write one of them
• (parentheses): A group of words that belong together
• Everything else is to be written as it stands

Examples:
• /list: tells who is playing
• /time: tells the time of day
• /time 12:00: makes it noon (requires the “server” privilege)
• /msg anna Hello: says “Hello” to anna alone
• /setblock 1,2,3 kyr_core:stone: puts stone at that position (requires the “give” privilege)

Some commands ask for the name of an item or entity.
Such a name, like “kyr_core:stone”, consists of the name of a mod, a colon and the name of the thing itself.
Names of items are also written as “dunvale:stone” for short.
)"},
    {"privs", "Privileges", R"(
Each player has a set of privileges, which differs from server to server.
Your privileges determine what you can and can't do.
Privileges can be granted and revoked from other players by any player who has the privilege called “server”.

On a multiplayer server with the default configuration, new players start with the privileges called “interact” and “shout”.
The “interact” privilege is required for the most basic gameplay actions such as building, mining, using, etc.
The “shout” privilege allows to chat.

There is a small set of core privileges which you'll find on every server, other privileges might be added by mods.

To view your own privileges, issue the server command “/privs”.

Here are a few basic privilege-related commands:
• /privs: Lists your privileges
• /privs <player>: Lists the privileges of <player>
• /help privs: Shows a list and description about all privileges

Players with the “server” privilege can modify privileges at will:
• /grant <player> <privilege>: Grant <privilege> to <player>
• /revoke <player> <privilege>: Revoke <privilege> from <player>

In single-player mode, you can use “/grant” with your own name and “all” to unlock all abilities.
)"},
    {"movement_modes", "Movement modes", R"(
If you have the required privileges, you can use up to three special movement modes beside the usual way to move.
A terminal has no keys for them; there, “go X Y Z” takes you anywhere at once.
Pitch movement needs no privilege.

Pitch movement mode:
• Description: If this mode is activated, the movement keys will move you relative to your current view pitch (vertical look angle) when you're in a liquid or in fly mode
• Default key: [L]
• No privilege required

Fast mode:
• Description: Allows you to move much faster. Hold down the “Use” key [E] to move faster. In the client configuration, you can further customize fast mode
• Default key: [J]
• Required privilege: fast

Fly mode:
• Description: Gravity doesn't affect you and you can move freely in all directions. Use the jump key to rise and the sneak key to sink
• Default key: [K]
• Required privilege: fly

Noclip mode:
• Description: Allows you to move through walls. Only works when fly mode is enabled, too
• Default key: [H]
• Required privilege: noclip
)"},
    {"coordinates", "Coordinates", R"(
The world is a large cube.
And because of this, a position in the world can be easily expressed with Cartesian coordinates.
That is, for each position in the world, there are 3 values X, Y and Z.

Like this: (5, 45, -12)

This refers to the position where X=5, Y=45 and Z=-12.
The 3 letters are called “axes”: Y is for the height, X and Z are for the horizontal position.

The values for X, Y and Z work like this:
• If you go up, Y increases
• If you go down, Y decreases
• If you follow the sun, X decreases
• If you go to the reverse direction of the sun, X increases
• Follow the sun, then go right: Z increases
• Follow the sun, then go left: Z decreases
• The side length of a full cube is 1

You can view your current position in the debug screen (open with [F5]), or with the server command “/whereami 1”.
)"},
    {"settings", "Settings", R"(
There is a large variety of settings to configure Voxel Games.
Pretty much every aspect can be changed that way.

These are a few of the most important gameplay settings:
• Damage enabled (enable_damage): Enables the health and breath attributes for all players. If disabled, players are immortal
• Creative Mode (creative_mode): Enables sandbox-style gameplay focusing on creativity rather than a challenging gameplay. The meaning depends on the game; usual changes are: Reduced dig times, easy access to almost all items, tools never wear off, etc.
• PvP (enable_pvp): Short for “Player vs Player”. If enabled, players can deal damage to each other

For a full list of all available settings, use the settings dialog in the main menu (“press open_settings” in a terminal).
)"},
    {"online", "Online help", R"(
You may want to check out these online resources related to Voxel Games.
Their addresses are placeholders for now, so don't wait for an answer from there.
What you need lies beside the game: this help, the file README.md, and “help” when you play in a terminal.

Home page: <https://voxel-games.example/>
You'll find the newest version here.

Community wiki: <https://wiki.voxel-games.example/>
A community-based documentation, which everybody with an account can edit.

Web forums: <https://forum.voxel-games.example/>
A place to discuss games and mods, and to ask for help.

Chat: <https://chat.voxel-games.example/>
A real-time chat channel about everything that has to do with Voxel Games.
)"},
};

}  // namespace

// The table is hidden in the unnamed namespace, so its pages reach the help only through this
// call. All rows go in under the one category "advanced"; a page added to the table needs no
// change here.
void load_advanced() { add_entries("advanced", entries); }

}  // namespace tarnwick::kyr_doc_basics
