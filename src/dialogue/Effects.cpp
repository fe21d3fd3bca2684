// What the script can do to the game.
#include <algorithm>

#include "combat/Effects.h"
#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/Game_EventTimer.h"
#include "core/Game_ToScene.h"
#include "core/view/MainCamera.h"
#include "core/view/ShakeCamera.h"
#include "dialogue/Apc_NpcSay.h"
#include "dialogue/FeederTask_all.h"
#include "dialogue/UI_NpcSay.h"
#include "dialogue/Vocabulary.h"
#include "enemies/Npc_all.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"
#include "items/Game_Items.h"
#include "items/Game_TankWeapon.h"
#include "items/Human_Weapon_all.h"
#include "party/Game_Hunter.h"
#include "party/Game_Team.h"
#include "vehicles/Player.h"

namespace script {
namespace {

using enum Kind;

const std::string& rosterId(const Call& c, std::size_t index) { return Game_Team::Team_ApcID[c.row(index)]; }
RoleAttributes& playerStats() { return Game::Player_obj->get<RoleAttributes>(); }

void setFlag(const Call& c, bool value) {
  if (bool* flag = findFlag(c.text(0))) *flag = value;
}

void jump(const Call& c) {
  UI_NpcSay::SayNum = c.whole(0);
  UI_NpcSay::SayNext = false;
}

void setTimer(const std::string& key, int seconds) {
  if (int* timer = Game_EventTimer::named(key)) *timer = seconds;
  plain().setInt(key, seconds);
}

void travel(const Call& c) {
  Game_ToScene::IsFixed = Game_ToScene::IsPointFax = false;
  Game_ToScene::ToScene(c.text(0), c.text(1), c.whole(2), c.whole(3));
}

// The player on foot and whoever is with him, by so many percent.
void heal(const Call& c) {
  const float share = c.number(0) / 100;
  RoleAttributes& player = playerStats();
  player.ClearBuff();
  player.Hp = std::min(player.Hp + toInt(share * float(player.Hp_max)), player.Hp_max);
  Game_Team::TeamHpUp(share);
}

// The townsperson of this number, until the area is loaded again. Whoever has yet to come on stage still comes.
void leaves(const Call& c) {
  Game::Scene_TagObj->eachBelow<Apc_NpcSay>([&](const Apc_NpcSay& figure) {
    if (figure.Apc_NpcSay_Num == c.whole(0) && figure.object().isActive()) figure.object().activate(false);
  });
}

void pushBack(const Call& c) { Game::Player_obj->get<Body>().velocity -= Game::Player_obj->up() * c.number(0); }

void autoFire(const Call& c) { Game::Player_tank_obj_Tag->get<Player>().Fire_Weapon_on.at(c.whole(0)) = true; }

const Flags flags{
    {"NpcSay_on", &UI_NpcSay::NpcSay_on},
    {"Say_right_on", &UI_fire::Say_right_on},
    {"Say_error_on", &UI_fire::Say_error_on},
    {"Say_closedoor_on", &UI_fire::Say_closedoor_on},
    {"Say_Repair_on", &UI_fire::Say_Repair_on},
    {"Say_inTeam_on", &UI_fire::Say_inTeam_on},
    {"Say_Dog1_on", &UI_fire::Say_Dog1_on},
    {"UI_open", &UI_fire::UI_open},
    {"Scene_Device_on", &UI_All::Scene_Device_on},
    {"Scene_Device_HumanTransfer_on", &UI_All::Scene_Device_HumanTransfer_on},
    {"Scene_Device_Colosseum_on", &UI_All::Scene_Device_Colosseum_on},
};

using C = const Call&;
const Effects effects{
    // The course of a conversation.
    {"open", {ConversationId}, [](C c) { UI_NpcSay::Say(c.whole(0)); }},
    {"jump", {StepNumber}, jump},
    {"close", {}, [](C) { UI_NpcSay::NpcSay_on = false; }},
    {"last", {}, [](C) { UI_NpcSay::controller().SayEnd = true; }},
    {"effect", {PanelEffect}, [](C c) { UI_NpcSay::controller().spawnEffectOnce(c.whole(0)); }},
    {"allowEffect", {}, [](C) { UI_NpcSay::controller().Obj_on = false; }},
    {"nothing", {}, [](C) {}},

    // Progress.
    {"setMain", {Number}, [](C c) { plain().setInt(FeederTask_all::MainKey, c.whole(0)); }},
    {"setQuest", {Quest, Number}, [](C c) { plain().setInt(FeederTask_all::sideKey(c.whole(0)), c.whole(1)); }},
    {"done", {}, [](C) { FeederTask_all::announceDone(); }},
    {"resetKills", {KillName}, [](C c) { plain().setInt("TaskKill_" + c.text(0), 0); }},
    {"wakeBoss", {Timer}, [](C c) { setTimer(c.text(0), 0); }},
    {"setTimer", {Timer, Number}, [](C c) { setTimer(c.text(0), c.whole(1)); }},
    {"setPlain", {Text, Number}, [](C c) { plain().setInt(c.text(0), c.whole(1)); }},
    {"setPlainText", {Text, Text}, [](C c) { plain().setText(c.text(0), c.text(1)); }},
    {"setSecure", {Text, Number}, [](C c) { secure().setInt(c.text(0), c.whole(1)); }},
    {"raise", {Flag}, [](C c) { setFlag(c, true); }},
    {"lower", {Flag}, [](C c) { setFlag(c, false); }},

    // Gifts and payments.
    {"give", {Item, Number}, [](C c) { Game_Items::Get_Items(c.text(0), c.whole(1), true); }},
    {"take", {Item, Number}, [](C c) { Game_Items::Get_Items(c.text(0), -c.whole(1), true); }},
    {"giveQuietly", {Item, Number}, [](C c) { Game_Items::Get_Items(c.text(0), c.whole(1), false); }},
    {"takeQuietly", {Item, Number}, [](C c) { Game_Items::Get_Items(c.text(0), -c.whole(1), false); }},
    {"givePart", {Part}, [](C c) { Game_TankWeapon::giveOrDismantle(c.text(0)); }},
    {"giveWeapon", {HeroWeapon}, [](C c) { Human_Weapon_all::GetWeapon(c.text(0)); }},
    {"assembleLaser", {}, [](C) { Human_Weapon_all::assembleLaser(); }},
    {"addGold", {Number}, [](C c) { Game::GetGold(c.whole(0)); }},

    // People.
    {"meet", {Person}, [](C c) { Game_Team::IsKnow(c.row(0)); }},
    {"hire", {Person}, [](C c) { Game_Team::GetApc(rosterId(c, 0), true); }},
    {"leaves", {Number}, leaves},
    {"dismiss", {Person, Number}, [](C c) { Game_Team::RelieveApc(rosterId(c, 0), c.whole(1) != 0); }},
    {"feel", {Liking, Number}, [](C c) { Game_Team::Feel(c.text(0), c.whole(1)); }},
    {"goodEvil", {Number}, [](C c) { Game_Hunter::HunterGaE(c.whole(0)); }},
    {"heal", {Number}, heal},

    // The screen.
    {"look", {Number, Number}, [](C c) { MainCamera::LookAtTag(c.place(0)); }},
    {"zoom", {Number}, [](C c) { MainCamera::MC_Set(c.whole(0)); }},
    {"shake", {Number, Number}, [](C c) { ShakeCamera::quake(c.number(0), c.number(1)); }},
    {"tremble", {Number, Number}, [](C c) { ShakeCamera::tremble(c.number(0), c.number(1)); }},
    {"popup", {Kind::Popup}, [](C c) { UI_All::OpenOrClose_UI(c.whole(0), true); }},
    {"tip", {Text}, [](C c) { UI_All::Tip(c.text(0)); }},
    {"refresh", {}, [](C) { Game::Game_AllReTurn(); }},

    // The world.
    {"travel", {Area, Kind::Arrival, Number, Number}, travel},
    {"leaveDream", {}, [](C) { Game_ToScene::OutDream(); }},
    {"control", {Number}, [](C c) { Game::User_Num = c.whole(0); }},
    {"autoFire", {Number}, autoFire},
    {"spawn", {Template, Number, Number}, [](C c) { instantiate(load(c.text(0)), c.place(1)); }},
    {"spawnHere", {Template}, [](C c) { spawnAt(load(c.text(0)), *Game::Player_obj); }},
    {"spawnUnit", {UnitSlot, Number, Number}, [](C c) { Npc_all::Npc_Instantiate(c.whole(0), c.place(1), 0); }},
    {"emp", {Number}, [](C c) { playerStats().Debuff_Emp(c.number(0), false, true); }},
    {"dizzy", {Number}, [](C c) { playerStats().Debuff_Dizzy(c.number(0), false, true); }},
    {"pushBack", {Number}, pushBack},

    // For a townsperson who chooses a conversation.
    {"own", {}, [](C c) { c.figure().speakForItself(); }},
    {"hide", {}, [](C c) { c.figure().object().activate(false); }},
    {"shout", {Text}, [](C c) { UI_fire::Tip(UI_fire::Color_White, c.text(0), c.figure().object().place(), 1); }},
};

}  // namespace
}  // namespace script
