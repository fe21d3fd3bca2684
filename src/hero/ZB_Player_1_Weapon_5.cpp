#include "hero/ZB_Player_1_Weapon_5.h"

#include <algorithm>

#include "combat/fields/Bullet_DirectionalRepel.h"
#include "combat/hit/Hit_Obj.h"
#include "combat/hit/RoleAttributes.h"
#include "combat/shots/Bullet_Laser.h"
#include "core/Game.h"
#include "core/view/ShakeCamera.h"
#include "engine/draw/draw.h"
#include "hero/Player_1.h"
#include "hud/UI_All.h"
#include "items/Human_Weapon_all.h"

COMPONENT(ZB_Player_1_Weapon_5);

namespace {

// The most that each colour bears.
struct Limits {
  int AtkLv_max, ScatterLv_max, SizeLv_max, ConsumeLv_max;
};
constexpr Limits kLimits[] = {{40, 30, 30, 20}, {30, 30, 30, 30}, {40, 20, 35, 25},
                              {35, 20, 30, 35}, {40, 20, 20, 40}, {25, 20, 35, 40}};

int attackOfOneBeam(const LensValues& lenses) {
  const RoleAttributes& owner = Player_1::own()->stats();
  const int share = lenses.AtkLv_value * (owner.Buff_AtkUp_Value + Player_1::Human_Atk) / lenses.ScatterLv_value;
  return toInt((owner.Buff_AtkRateUp_Value + 1) * float(share));
}

void addColour(Hit_Obj& hit, int colour, float seconds, const std::string& source) {
  const int half = hit.Atk_Value / 2, fifth = toInt(float(hit.Atk_Value) * 0.2f);
  switch (colour) {
    case LensValues::Red: return hit.InputDeBuff_Def(seconds, 0.2f, source);
    case LensValues::Blue: return hit.InputDeBuff_Move(seconds, 0.1f, source, 0);
    case LensValues::Yellow: return hit.InputDeBuff_Fire(seconds, half, source);
    case LensValues::Green: return hit.InputDeBuff_Corrosion(seconds, half, source);
    case LensValues::Black:
      hit.InputDeBuff_Def(seconds, 0.2f, source);
      hit.InputDeBuff_Fire(seconds, fifth, source);
      return hit.InputDeBuff_Corrosion(seconds, fifth, source);
    case LensValues::Purple:
      hit.Debuff_Auto_timer = hit.Debuff_Engine_timer = seconds;
      hit.Debuff_SuperCritResist_value = half;
  }
}

}  // namespace

LensValues LensValues::stored() {
  const auto read = [](const char* name, int most) {
    return clamp(plain().getInt(join("HumanWeapon5_", name, "_value")), 1, most);
  };
  const int colour = read("Color", Purple);
  const Limits& most = kLimits[colour - 1];
  return {colour, read("AtkLv", most.AtkLv_max), read("ScatterLv", most.ScatterLv_max), read("SizeLv", most.SizeLv_max),
          read("ConsumeLv", most.ConsumeLv_max)};
}

int LensValues::MpConsumeLv_value() const {
  return clamp(AtkLv_value * 3 + ScatterLv_value * 2 + SizeLv_value * 2 - ConsumeLv_value * 3, 1, 100);
}

void LensValues::storeInCatalogue() const {
  plain().setInt("Human_Weapon_5_Mp", MpConsumeLv_value());
  plain().setFloat("Human_Weapon_5_AtkRate", float(AtkLv_value) / float(ScatterLv_value));
}

void ZB_Player_1_Weapon_5::fields(Fields& f) {
  f("UI", UI);
  f("laser_obj", laser_obj);
  f("Power_di_obj", Power_di_obj);
}

void ZB_Player_1_Weapon_5::lateFrame() {
  if (std::exchange(UI, false)) UI_All::OpenOrClose_UI(UI_All::LensSetup, true);
  if (ReSet) rebuild();
}

void ZB_Player_1_Weapon_5::rebuild() {
  ReSet = false;
  lenses = LensValues::stored();
  lenses.storeInCatalogue();
  if (Player_1::Skill_Mp != lenses.MpConsumeLv_value()) Human_Weapon_all::ReTurn = true;

  for (const Ref<Object>& beam : std::exchange(laser_TagObj, {})) destroy(beam);
  const float count = float(lenses.ScatterLv_value), thickness = float(lenses.SizeLv_value) / count;
  for (int i = 0; i < lenses.ScatterLv_value; ++i) {
    Object& beam = instantiateIn(*laser_obj.at(lenses.Color_value - 1), object());
    beam.localAngle(1.5f * (float(i) - (count - 1) / 2));
    beam.get<Collider>().box({clamp(thickness * 0.03f, 0.02f, 1), 0.1f});
    // Its width in the file is a factor: the halo is wider than the beam.
    beam.eachBelow<Line>([&](Line& line) { line.width *= clamp(thickness * 0.05f, 0.05f, 0.3f); });
    laser_TagObj.push_back(beam);
  }
  AtkSet();
}

void ZB_Player_1_Weapon_5::AtkSet() {
  Player_1& owner = *Player_1::own();
  const std::string& side = owner.stats().HitTag;
  const int weight = lenses.AtkLv_value / lenses.ScatterLv_value / 5;
  Atk = attackOfOneBeam(lenses);
  for (const Ref<Object>& beam : laser_TagObj) {
    Hit_Obj& hit = beam->get<Hit_Obj>();
    hit.Input(owner.object(), side, nullptr, true, Atk, Player_1::Human_Crit + lenses.SizeLv_value * 3, true, false,
              false, 0);
    addColour(hit, lenses.Color_value, owner.AssistDebuff * 5, object().name);
    beam->get<Bullet_Laser>().Input(owner.object(), clamp(weight, 1, 4), false);
    auto& shove = beam->get<Bullet_DirectionalRepel>();
    shove.Name = side;
    shove.Speed = float(std::min(weight, 4));
  }
}

void ZB_Player_1_Weapon_5::step() {
  if (Game::ActionStop) return;
  if (Atk != attackOfOneBeam(lenses)) AtkSet();
  const int might = lenses.AtkLv_value * lenses.ScatterLv_value * lenses.SizeLv_value;
  Power_di_obj->get<Sprite>().colour.a = std::min(float(might) * 0.01f, 0.5f);
  Player_1::own()->object().get<Body>().velocity -= object().up() * std::min(float(might) * 0.002f, 0.5f);
  if (might >= 100) ShakeCamera::quake(float(clamp(5000 / might, 10, 100)));
}
