// Lina, the artist: she is best at making the others better.
#include <array>
#include <vector>

#include "combat/Effects.h"
#include "combat/aim/Find_TagObj.h"
#include "combat/shots/Bullet_AddForce.h"
#include "core/Game.h"
#include "party/Game_Team.h"
#include "party/companions/FootCompanion.h"
#include "party/companions/VehicleCompanion.h"

namespace {

// She is one of them herself. The player comes last.
std::vector<RoleAttributes*> friendsNear(const Object& lina, float reach) {
  std::vector<RoleAttributes*> near;
  const auto consider = [&](const Ref<Object>& unit) {
    if (auto* stats = statsOf(unit); stats && distance(unit->place(), lina.place()) <= reach) near.push_back(stats);
  };
  for (const Ref<Object>& ally : Game::Apc_all) consider(ally);
  consider(Game::Player_obj);
  return near;
}

void encourage(RoleAttributes& listener, int attack, float seconds, const std::string& name) {
  listener.MoveSpeedUp(0.5f, seconds, name);
  listener.DefRateUp(0.5f, seconds, name);
  listener.AtkUp(attack, seconds, name);
  spawnPrefab("lina_hearts", listener.object().place()).parent(&listener.object());
}

}  // namespace

// She stays near the hunter and throws rag dolls that blow up, tends the wounded, and cries for help when she is hit.
// Indoors, with nothing to do, she dances, and that heals whoever watches.
class Apc_Lina : public FootCompanion {
 public:
  std::vector<Attack> dolls;  // she takes any of them
  Ref<Object> Hitdian;
  Ref<Object> SingEffect_obj;    // shown while she dances
  Ref<Object> SingEffect_obj_1;  // template: the dance begins
  int Skill_Value = 0;           // dolls in her bag

  void fields(Fields& f) override {
    FootCompanion::fields(f);
    f("dolls", dolls);
    f("Hitdian", Hitdian);
    f("SingEffect_obj", SingEffect_obj);
    f("SingEffect_obj_1", SingEffect_obj_1);
  }

  void validate(Problems& problems) override {
    FootCompanion::validate(problems);
    problems.require(!dolls.empty(), "she has no dolls");
    requireStates(problems, "Npc_an", Npc_an, {"Hit", "Dance", "Dance_off"});
  }

 private:
  static constexpr float kEarshot = 10;

  void prepare() override {
    FootCompanion::prepare();
    Skill_Value = 0;
    stopDancing();
  }

  void wasHit() override { stopDancing(); }
  std::string idlePose() const override { return "Wait"; }
  void announceSkill() override { Game_Team::SkillUse_ID = stats().ApcID; }
  void teamSkill() override { Skill_Value += 5; }

  void atWork() override {
    stopDancing();
    play("Wait");
  }

  // One clock serves throwing and sewing.
  void fight() override {
    stopDancing();
    roam();
    if (Skill_Value > 0 && hasPassed(Skill_Cd, 1)) throwDoll();
    if (Skill_Value == 0 && hasPassed(Skill_Cd, 5)) ++Skill_Value;
    support();
  }

  void throwDoll() {
    --Skill_Value;
    object().angle(headingTo(Tag_V3));
    pause();
    play("Hit");
    Attack& doll = dolls[randomInt(0, int(dolls.size()))];
    doll.release(shooter(), *Hitdian).get<Bullet_AddForce>().Speed = clamp(toTag_V3, 0.1f, 6);
    roamAnew();
  }

  void support() {
    Skill_EmergencyAid_Cd -= frameTime();
    Skill_Help_Cd -= frameTime();
    if (!isDue(Skill_UseTimer, 3, !stats().Debuff_Confusion_on)) return;
    if (Skill_EmergencyAid_Tag_obj)
      tend(*Skill_EmergencyAid_Tag_obj);
    else if (Skill_EmergencyAid_Cd <= 0)
      choosePatient();
    if (Skill_Help_Cd <= 0 && BeHitting) cryForHelp();
  }

  // The last of the wounded. Once she has tended somebody, she makes do with one who is whole.
  void choosePatient() {
    for (RoleAttributes* other : friendsNear(object(), kEarshot)) {
      const bool isWhole = other->Hp >= other->Hp_max;
      if (other->IsMechanics || (isWhole && !tendsTheWhole)) continue;
      tendsTheWhole = isWhole;
      Skill_EmergencyAid_Tag_obj = *other;
    }
  }

  void tend(RoleAttributes& patient) {
    patient.HpUp(patient.Hp_max / 20);
    spawnPrefab("lina_first_aid", patient.object().place()).parent(&patient.object());
    tendsTheWhole = true;
    Skill_EmergencyAid_Cd = 180;
    Skill_EmergencyAid_Tag_obj = nullptr;
  }

  void cryForHelp() {
    const std::vector<RoleAttributes*> helpers = friendsNear(object(), kEarshot);
    if (helpers.empty()) return;
    for (RoleAttributes* helper : helpers) {
      encourage(*helper, 50, 10, stats().Name);
      if (auto* finder = helper->object().find<Find_TagObj>()) finder->Taunt_Tag_obj = Tag_obj;
    }
    say("哎呀！");
    Skill_Help_Cd = 60;
  }

  // What she has not thrown is lost, but the next fight finds her with a doll at once.
  void rest() override {
    roamAnew();
    Skill_Cd = 10;
    Skill_Value = 0;
    FootCompanion::rest();
  }

  void keepUp(float way) override {
    stopDancing();
    FootCompanion::keepUp(way);
  }

  void wait() override {
    if (Sing_on) return dance();
    FootCompanion::wait();
    IsOutFire_timer += frameTime();
    Wait_Sing_cd -= frameTime();
    if (IsOutFire_timer <= 10 || Wait_Sing_cd > 0 || !Game::InSide_on) return;
    Sing_on = true;
    Wait_Sing_timer = 0;
    Wait_Sing_cd = 60;
    say("啦啦啦……");
    instantiate(*SingEffect_obj_1, object().place());
  }

  void dance() {
    play("Dance");
    SingEffect_obj->activate(true);
    if (hasPassed(Sing_cd, 3))
      for (RoleAttributes* other : friendsNear(object(), 4))
        if (!other->IsMechanics) other->HpUp(other->Hp_max / 300);
    if (hasPassed(Wait_Sing_timer, 30)) stopDancing();
  }

  void stopDancing() {
    if (std::exchange(Sing_on, false)) play("Dance_off");
    SingEffect_obj->activate(false);
  }

  float Skill_Cd = 10, Skill_UseTimer = 0;
  float Skill_EmergencyAid_Cd = 0, Skill_Help_Cd = 0;  // they count only while she fights
  Ref<RoleAttributes> Skill_EmergencyAid_Tag_obj;      // whom she tends three seconds later
  bool tendsTheWhole = false;
  bool Sing_on = false;       // she dances
  float IsOutFire_timer = 0;  // s that she has stood idle, all told
  float Wait_Sing_timer = 0, Wait_Sing_cd = 0, Sing_cd = 0;
};
COMPONENT(Apc_Lina);

// A stage on tracks, with two small guns and loudspeakers that stun. Her team skill is a song of half a minute.
class Apc_LinaTank : public VehicleCompanion {
 public:
  std::array<Gun, 2> guns;
  Gun speakers;                 // its interval is that from one song of blasts to the next
  Ref<Object> SingEffect_obj;   // shown while she sings
  Ref<Object> SingEffect_obj2;  // template: a verse

  void fields(Fields& f) override {
    VehicleCompanion::fields(f);
    f("guns", guns);
    f("speakers", speakers);
    f("SingEffect_obj", SingEffect_obj);
    f("SingEffect_obj2", SingEffect_obj2);
  }

 private:
  void prepare() override {
    VehicleCompanion::prepare();
    SingEffect_obj->activate(false);
  }

  void steer() override { reversal.Speed_RD = !hasOrder() && isWithinSightBy(3); }
  float followingSwerve() const override { return swerve() * reversal.secondsStuck(); }

  void fight() override {
    if (pointsAtTarget(object(), 20))
      for (Gun& gun : guns) work(gun);
    if (Skill_Sound_hit > 0) return blast();
    speakers.cool();
    if (speakers.isLoaded()) Skill_Sound_hit = 9;
  }

  // Four beats, three, and two.
  void blast() {
    if (!hasPassed(Hit_cd, 0.2f)) return;
    if (Skill_Sound_hit == 6 || Skill_Sound_hit == 3) Hit_cd = -1;
    --Skill_Sound_hit;
    speakers.fire(shooter());
  }

  void teamSkill() override { Sing_Timer = 30; }

  // While she is confused the song waits.
  void timers() override {
    const bool sings = Sing_Timer > 0 && !stats().Debuff_Confusion_on;
    SingEffect_obj->activate(sings);
    if (!sings) return;
    Sing_Timer -= frameTime();
    if (!hasPassed(Sing_Cd, 3)) return;
    for (RoleAttributes* listener : friendsNear(object(), 10)) encourage(*listener, 100, 5, stats().Name);
    spawnAt(SingEffect_obj2, object());
  }

  int Skill_Sound_hit = 0;  // blasts still to come
  float Hit_cd = 0;
  float Sing_Timer = 0, Sing_Cd = 0;
};
COMPONENT(Apc_LinaTank);
