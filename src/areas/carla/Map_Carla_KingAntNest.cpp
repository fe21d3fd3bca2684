// The ant queen's nest below Carla, and the three parties that went down before the player.
#include <algorithm>
#include <array>

#include "areas/objects/Fittings.h"
#include "combat/aim/Find_FollowTagObj.h"
#include "combat/hit/RoleAttributes.h"
#include "core/Pacing.h"
#include "core/view/ShakeCamera.h"
#include "dialogue/UI_NpcSay.h"
#include "enemies/Npc_all.h"
#include "hud/UI_fire.h"
#include "hud/UnitTags.h"

namespace {

constexpr int kMembers = 4, kParties = 3;

struct Member {
  const char* name;
  const UnitSlot& tank;

  // Whoever has never been met is well.
  std::string key() const { return join("Carla_KingAntNest_Apc_", name, "_Hp"); }
  int health() const { return plain().getInt(key(), 999'999'999); }
};

// The first of them leads.
struct Party {
  const char* name;
  std::array<Member, kMembers> members;
  const char* general;  // who has to fall before they can go on
  int firstWords, reunion;

  bool isGeneralDead() const { return plain().getInt(general) >= 1; }
};

const std::array<Party, kParties>& parties() {
  static const std::array<Party, kParties> all{{
      {"Militia",
       {{{"Elvis", Npc_all::Apc_ElvisTank_1},
         {"Vodovu", Npc_all::Apc_VodovuTank_1},
         {"Beth", Npc_all::Apc_BethTank_1},
         {"Ampera", Npc_all::Apc_AmperaTank_1}}},
       "Boss_BurstBombAnt_Kill",
       100167,
       100171},
      {"Coc",
       {{{"Sark", Npc_all::Apc_SarkTank_1},
         {"Bennett", Npc_all::Apc_BennettTank_1},
         {"Jeff", Npc_all::Apc_JeffTank_1},
         {"Rani", Npc_all::Apc_RaniTank_1}}},
       "Boss_ShadowBulletAnt_Kill",
       100168,
       100172},
      {"Hunter",
       {{{"Malin", Npc_all::Apc_MalinTank_1},
         {"Barzel", Npc_all::Apc_BarzelTank_1},
         {"Berg", Npc_all::Apc_BergTank_1},
         {"Bornz", Npc_all::Apc_BornzTank_1}}},
       "Boss_GiantBladeLeafCutterAnt_Kill",
       100169,
       100173},
  }};
  return all;
}

// A floor of the nest. Each party waits for the player on one of the first three floors and fights at his side there;
// once the general of that floor has fallen they meet again three floors further down, and go into the queen's hall
// together. As long as the general lives, all four are well again whenever the player comes back. Whoever has fallen
// when it dies is missing from then on, and from the end of the story.
class Map_Carla_KingAntNest : public Component {
 public:
  using Points = std::vector<Ref<Object>>;  // one for each member

  // By party: where they wait, where they are met again, and where they stand in the last two rooms.
  std::array<Points, kParties> Wait_pos, Wait_pos_Again, Wait_pos_KingAntNestB4F7, Wait_pos_KingAntNestB4F8;
  std::array<Ref<Object>, kParties> NpcOpen;  // the ants of the floor on which a party is met again
  Ref<Object> KingAntNestB4F8_Door_obj, KingAntNestB4F8_Door_Close_obj;
  Ref<Object> Wait_pos_KingAntNestB4F8_antgirl;
  bool IsDownStone_on = false;  // rocks fall whenever the ground shakes

  void fields(Fields& f) override {
    f("Wait_pos_KingAntNestB4F1", Wait_pos[0]);
    f("Wait_pos_KingAntNestB4F2", Wait_pos[1]);
    f("Wait_pos_KingAntNestB4F3", Wait_pos[2]);
    f("Wait_pos_KingAntNestB4F4", Wait_pos_Again[0]);
    f("Wait_pos_KingAntNestB4F5", Wait_pos_Again[1]);
    f("Wait_pos_KingAntNestB4F6", Wait_pos_Again[2]);
    f("NpcOpen_KingAntNestB4F4", NpcOpen[0]);
    f("NpcOpen_KingAntNestB4F5", NpcOpen[1]);
    f("NpcOpen_KingAntNestB4F6", NpcOpen[2]);
    f("Wait_pos_KingAntNestB4F7_1", Wait_pos_KingAntNestB4F7[0]);
    f("Wait_pos_KingAntNestB4F7_2", Wait_pos_KingAntNestB4F7[1]);
    f("Wait_pos_KingAntNestB4F7_3", Wait_pos_KingAntNestB4F7[2]);
    f("KingAntNestB4F8_Door_obj", KingAntNestB4F8_Door_obj);
    f("KingAntNestB4F8_Door_Close_obj", KingAntNestB4F8_Door_Close_obj);
    f("Wait_pos_KingAntNestB4F8_antgirl", Wait_pos_KingAntNestB4F8_antgirl);
    f("Wait_pos_KingAntNestB4F8_1", Wait_pos_KingAntNestB4F8[0]);
    f("Wait_pos_KingAntNestB4F8_2", Wait_pos_KingAntNestB4F8[1]);
    f("Wait_pos_KingAntNestB4F8_3", Wait_pos_KingAntNestB4F8[2]);
    f("IsDownStone_on", IsDownStone_on);
  }

  void validate(Problems& problems) override {
    for (const auto* floor : {&Wait_pos, &Wait_pos_Again, &Wait_pos_KingAntNestB4F7, &Wait_pos_KingAntNestB4F8})
      for (const Points& points : *floor)
        problems.require(points.empty() || points.size() == kMembers, "a party needs four points");
    problems.require(!isChamber() || Wait_pos_KingAntNestB4F8_antgirl, "the queen's child needs her place");
  }

  void started() override {
    if (IsDownStone_on) DownStone_timer = headStart();
    const int stage = plain().getInt(kQuest);
    if (stage < kQueenIsDead) {
      for (int party = 0; party < kParties; ++party) receive(party);
    } else {
      for (const Ref<Object>& ants : NpcOpen) showIfSet(ants, true);
    }
    showDoor(stage >= kQueenIsDead);
    if (isChamber() && stage == kQueenIsDead) endTheStory();
  }

  void lateFrame() override {
    if (IsDownStone_on && ShakeCamera::Zhendong && hasPassed(DownStone_timer, 5)) {
      DownStone_timer = headStart();
      UI_fire::UIEffect_Rockfall_on = true;
    }
    if (hasPassed(SetApcHp_timer, 3)) SetApcHp();
    showDoor(isQueenDead());
  }

  // The area goes as one: its tanks can still be asked how they are.
  void destroyed() override {
    if (!isQueenDead()) SetApcHp();
  }

 private:
  static constexpr const char* kQuest = "FeederTask_00040_Save";
  static constexpr int kQueenIsDead = 1, kOnlyThePlayerIsLeft = 5;
  static constexpr int kLastScene = 100174;

  std::array<std::array<Ref<Object>, kMembers>, kParties> tanks;  // on this floor
  std::array<bool, kParties> isWaiting{};                         // they were here when the player came
  float SetApcHp_timer = 0, DownStone_timer = 0;

  static bool isQueenDead() { return plain().getInt(kQuest) >= kQueenIsDead; }
  static float headStart() { return 0.1f * float(randomInt(1, 40)); }
  bool isChamber() const { return !Wait_pos_KingAntNestB4F8[0].empty(); }

  void receive(int party) {
    const Party& who = parties()[party];
    const bool isFree = who.isGeneralDead();
    if (!Wait_pos[party].empty() && !isFree) {
      isWaiting[party] = true;
      for (const Member& member : who.members) plain().erase(member.key());
      takeAlong(party, Wait_pos[party]);
      followTheirLeader(party);
      UI_NpcSay::Say(who.firstWords);
    }
    if (!Wait_pos_Again[party].empty()) {
      showIfSet(NpcOpen[party], !isFree);
      if (isFree) meetAgain(party);
    }
    if (!Wait_pos_KingAntNestB4F7[party].empty() && isFree) takeAlong(party, Wait_pos_KingAntNestB4F7[party]);
  }

  // Sets down those who are alive, as badly hurt as they were. Behind the queen's door they have had time for repairs.
  void place(int party, const Points& points) {
    for (int i = 0; i < kMembers; ++i) {
      const Member& member = parties()[party].members[i];
      if (member.health() < 1 || tanks[party][i]) continue;
      Object& tank = instantiate(*member.tank, points[i]->place(), points[i]->angle(), &object());
      if (!isChamber()) tank.get<RoleAttributes>().Hp = member.health();
      tanks[party][i] = tank;
    }
  }

  // The same for those who stay there.
  void station(int party, const Points& points) {
    place(party, points);
    for (const Ref<Object>& tank : tanks[party])
      if (tank) tank->add<NoEdgeMark>();
  }

  // And for those who come along. Only the first of them is marked: a dozen names would hide the fight.
  void takeAlong(int party, const Points& points) {
    place(party, points);
    bool isMarked = false;
    for (const Ref<Object>& tank : tanks[party]) {
      if (!tank) continue;
      tank->get<Find_FollowTagObj>().FollowPlayer = true;
      if (std::exchange(isMarked, true)) tank->add<NoEdgeMark>();
    }
  }

  // They keep to their leader, and to the player once he has fallen.
  void followTheirLeader(int party) {
    const Ref<Object>& leader = tanks[party].front();
    for (const Ref<Object>& tank : tanks[party])
      if (tank && tank != leader) tank->get<Find_FollowTagObj>().FollowTagObj = leader;
  }

  void meetAgain(int party) {
    const Party& who = parties()[party];
    station(party, Wait_pos_Again[party]);
    const std::string key = join("Carla_KingAntNest_ToMeet_", who.name);
    if (plain().getInt(key) >= 1) return;
    plain().setInt(key, 1);
    if (isPresent(party)) UI_NpcSay::Say(who.reunion);
  }

  bool isPresent(int party) const {
    return std::ranges::any_of(tanks[party], [](const Ref<Object>& tank) { return bool(tank); });
  }

  // Only for those who were here: a floor that they have left says nothing about them.
  void SetApcHp() const {
    for (int party = 0; party < kParties; ++party)
      for (int i = 0; i < kMembers && isWaiting[party]; ++i) {
        const Ref<Object>& tank = tanks[party][i];
        plain().setInt(parties()[party].members[i].key(), tank ? tank->get<RoleAttributes>().Hp : 0);
      }
  }

  void showDoor(bool open) const {
    showIfSet(KingAntNestB4F8_Door_obj, open);
    showIfSet(KingAntNestB4F8_Door_Close_obj, !open);
  }

  // The first party of which anybody is left decides how it ends.
  void endTheStory() {
    const Object& child = *Wait_pos_KingAntNestB4F8_antgirl;
    instantiate(*Npc_all::Npc_AntGirl_1, child.place(), child.angle(), &object());
    int outcome = kOnlyThePlayerIsLeft;
    for (int party = kParties - 1; party >= 0; --party) {
      station(party, Wait_pos_KingAntNestB4F8[party]);
      if (isPresent(party)) outcome = kQueenIsDead + 1 + party;
    }
    plain().setInt(kQuest, outcome);
    UI_NpcSay::Say(kLastScene);
  }
};
COMPONENT(Map_Carla_KingAntNest);

}  // namespace
