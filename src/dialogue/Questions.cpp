// What the script can ask about the game.
#include <utility>

#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/Game_EventTimer.h"
#include "dialogue/Apc_NpcSay.h"
#include "dialogue/FeederTask_all.h"
#include "dialogue/UI_NpcSay.h"
#include "dialogue/Vocabulary.h"
#include "engine/draw/text.h"
#include "hero/Player_1.h"
#include "items/Finds.h"
#include "items/Game_TankWeapon.h"
#include "items/TankParts.h"
#include "items/UseTarget.h"
#include "party/Game_Team.h"
#include "vehicles/Player.h"

namespace script {
namespace {

using enum Kind;

bool inParty(int row) { return plain().getInt(join("Apc_", Game_Team::Team_ApcID[row], "_on")) == 1; }
int affection(int row) { return plain().getInt(join("Apc_", Game_Team::Team_ApcID[row], "_feel")); }
std::string itemName(const std::string& item) { return plain().getText(item + "_name"); }

// Neither in the bag nor in one of these slots of the laser gun.
bool lacksLens(const std::string& lens, int firstSlot, int lastSlot) {
  for (int slot = firstSlot; slot <= lastSlot; ++slot)
    if (plain().getText(join("HumanWeapon5_SetList_", slot)) == lens) return false;
  return secure().getInt(lens) < 1;
}

bool lensGiftDue(const Call& c) {
  constexpr int kFondEnough = 80;
  return lacksLens(c.text(0), 1, 4) && inParty(c.row(1)) && affection(c.row(1)) >= kFondEnough;
}

int timerNamed(const Call& c) {
  const int* timer = Game_EventTimer::named(c.text(0));
  return timer ? *timer : 0;
}

// A line of a shopping list: "牛奶： 2/5".
std::string need(const Call& c) {
  return join(itemName(c.text(0)), "： ", secure().getInt(c.text(0)), "/", c.whole(1));
}

bool noRoomFor(const std::string& model) {
  const parts::Kind kind = parts::kindOf(model);
  return kind != parts::Kind::None && Game_TankWeapon::CheckTypeFull(parts::word(kind), true);
}

// What the organisers of events hear in the player's name: it depends on its length in UTF-16 units.
std::string nickname() {
  constexpr const char* kFood[] = {"饼干，", "土豆，", "罐头，", "萝卜，", "卷心菜，", "面包，"};
  std::size_t length = 0;
  for (const char32_t character : decodeUtf8(Game::Player_Name)) length += character > 0xFFFF ? 2 : 1;
  return length >= 1 && length <= std::size(kFood) ? kFood[length - 1] : "……嗯？";
}

using C = const Call&;
const Questions questions{
    // Progress.
    {"main", {}, [](C) { return plain().getInt(FeederTask_all::MainKey); }},
    {"quest", {Quest}, [](C c) { return plain().getInt(FeederTask_all::sideKey(c.whole(0))); }},
    {"kills", {KillName}, [](C c) { return plain().getInt("TaskKill_" + c.text(0)); }},
    {"timer", {Timer}, timerNamed},
    {"plain", {Text}, [](C c) { return plain().getInt(c.text(0)); }},
    {"plainOr", {Text, Number}, [](C c) { return plain().getInt(c.text(0), c.whole(1)); }},
    {"plainFloat", {Text}, [](C c) { return plain().getFloat(c.text(0)); }},
    {"plainText", {Text}, [](C c) { return plain().getText(c.text(0)); }},
    {"secure", {Text}, [](C c) { return secure().getInt(c.text(0)); }},
    {"secureText", {Text}, [](C c) { return secure().getText(c.text(0)); }},
    {"flag", {Flag}, [](C c) { return findFlag(c.text(0)) && *findFlag(c.text(0)); }},

    // The player.
    {"player", {}, [](C) { return text::literal(Game::Player_Name); }},
    {"nickname", {}, [](C) { return nickname(); }},
    {"level", {}, [](C) { return Player_1::Hunter_Lv; }},
    {"goodness", {}, [](C) { return Player_1::Hunter_GaE; }},
    {"gold", {}, [](C) { return secure().getInt("Gold"); }},
    {"inVehicle", {}, [](C) { return playerIsVehicle(); }},
    {"canHitSky", {}, [](C) { return Game::Player_obj->get<RoleAttributes>().CanToSky != 0; }},
    {"inOwnTank", {}, [](C) { return Game::User_Num == 0; }},
    {"indoors", {}, [](C) { return Game::InSide_on; }},
    {"inFoulAir", {}, [](C) { return Game::User_Num == kHunter && Game::AirPollution_on && !Game::InSide_on; }},
    {"aboardShip", {}, [](C) { return Game::InShip_on; }},
    {"alone", {}, [](C) { return Game::User_OnlyOne; }},
    {"autoFires", {Number}, [](C c) { return Player::own()->Fire_Weapon_on.at(c.whole(0)); }},
    {"area", {}, [](C) { return Game::TagScene_ID; }},
    {"cameBy", {Arrival}, [](C c) { return Game::TagOutDian_ID == c.text(0); }},
    {"justArrived", {Arrival}, [](C c) { return Game::InTown && Game::TagOutDian_ID == c.text(0); }},

    // The bag.
    {"count", {Item}, [](C c) { return secure().getInt(c.text(0)); }},
    {"itemName", {Item}, [](C c) { return itemName(c.text(0)); }},
    {"need", {Item, Number}, need},
    {"storageFull", {PartKind}, [](C c) { return Game_TankWeapon::CheckTypeFull(c.text(0), true); }},
    {"noRoomFor", {Part}, [](C c) { return noRoomFor(c.text(0)); }},
    {"findPart", {Part}, [](C c) { return finds::givePart(c.text(0), true); }},  // it is taken, if there is room
    {"lensGiftDue", {Item, Person}, lensGiftDue},
    {"lacksCrystalLens", {Item}, [](C c) { return lacksLens(c.text(0), 5, 5); }},

    // People.
    {"name", {Person}, [](C c) { return Game_Team::Team_ApcName[c.row(0)]; }},
    {"icon", {Person}, [](C c) { return Game_Team::Team_ApcIconName[c.row(0)]; }},
    {"met", {Person}, [](C c) { return plain().getInt(join("Team_ApcIsKnow_", c.row(0))) != 0; }},
    {"inParty", {Person}, [](C c) { return inParty(c.row(0)); }},
    {"affection", {Person}, [](C c) { return affection(c.row(0)); }},
    {"partySize", {}, [](C) { return Game_Team::Apc_ComeBack_Max; }},

    // Chance.
    {"oneIn", {Number}, [](C c) { return oneIn(c.whole(0)); }},
    {"random", {Number, Number}, [](C c) { return randomInt(c.whole(0), c.whole(1) + 1); }},

    // In a conversation.
    {"once", {}, [](C) { return !std::exchange(UI_NpcSay::controller().GetOn, true); }},
    {"pick", {}, [](C) { return UI_NpcSay::controller().Say_temp; }},

    // For a townsperson who chooses one.
    {"ownTalk", {}, [](C c) { return c.figure().thisSay_Num; }},
    {"draw", {Number}, [](C c) { return c.figure().Say_temp = randomInt(0, c.whole(0)); }},
    {"drawn", {}, [](C c) { return c.figure().Say_temp; }},
};

}  // namespace
}  // namespace script
