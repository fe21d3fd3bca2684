// What anybody may ask of the HUD: floating texts, notices, the target bar and the tags that follow a unit.
#include <algorithm>

#include "engine/draw/draw.h"
#include "engine/draw/screen.h"
#include "hud/FloatingText.h"
#include "hud/UI_fire.h"
#include "hud/UnitTags.h"

namespace {

const std::map<std::string, Color, std::less<>> kTipColours = {
    {"White", {1, 1, 1}}, {"Black", {0.2f, 0.2f, 0.2f}}, {"Grey", {0.5f, 0.5f, 0.5f}},
    {"Red", {1, 0, 0}},   {"Orange", {1, 0.5f, 0}},      {"Yellow", {1, 0.8f, 0.3f}},
    {"Green", {0, 1, 0}}, {"Blue", {0, 0.6f, 1}},        {"Purple", {0.8f, 0, 1}},
};
constexpr float kTipLifetimes[] = {0.2f, 1, 2};
constexpr float kUsualViewSize = 5;

template <class Tag>
Tag* addTag(const char* path) {
  if (!UI_fire::UICamera_TipTag) return nullptr;
  return &instantiateIn(load(path), *UI_fire::UICamera_TipTag->parent()).get<Tag>();
}

}  // namespace

// The template itself is changed, so an unknown colour or level is that of the text before.
void UI_fire::Tip(const std::string& Color, const std::string& Text, Vec2 Pos, int Destroy_timer_lv) {
  auto* label = Tip_obj ? Tip_obj->findBelow<WorldText>() : nullptr;
  if (!label) return;
  if (const auto known = kTipColours.find(Color); known != kTipColours.end()) label->colour = known->second;
  if (Destroy_timer_lv >= 0 && Destroy_timer_lv <= 2)
    Tip_obj->get<FloatingText>().timer = kTipLifetimes[Destroy_timer_lv];
  label->text = Text;

  Tip_Pos_Y_temp += 0.2f;
  if (Tip_Pos_Y_temp > 0.6f) Tip_Pos_Y_temp = 0;
  if (!Camera_Tag) return;
  Object& tip = FloatingText::show(*Tip_obj, Pos + Vec2{0, Tip_Pos_Y_temp}, Camera_Tag->angle(), Camera_Tag->parent());
  // As easy to read at every zoom, and in every window.
  if (const Camera* view = Camera::main())
    tip.localScale(view->size / kUsualViewSize * engine::screen::kHeight / view->box().height);
  tip.get<FloatingText>().makeRoom();
}

void UI_fire::GetItemsTip(const std::string& Get_ItemsName, const std::string& Get_Items_tip) {
  const auto free = std::ranges::find(GetItemsTip_icon_name, "");
  if (free == GetItemsTip_icon_name.end()) return;
  *free = Get_ItemsName;
  GetItemsTip_temp = int(free - GetItemsTip_icon_name.begin());
  GetItemsTip_label_tip[GetItemsTip_temp] = Get_Items_tip;
  GetItemsTip_timer = 1;
}

void UI_fire::ViewNpcStateTip(const std::string& Name, const std::string& IconName, int Hp, int HpMax,
                              const std::string& Color, const std::string& _Buff_Tip_Type1,
                              const std::string& _Buff_Tip_Type2, bool _debuff_Def_on, bool _debuff_Engine_on,
                              bool _debuff_Move_on, bool _debuff_Auto_on, bool _debuff_Corrosion_on,
                              bool _debuff_Poison_on, bool _debuff_Blood_on, bool _debuff_Ice_on, bool _debuff_Emp_on,
                              bool _debuff_Fire_on, bool _debuff_Dizzy_on, bool _debuff_Sleep_on,
                              bool _debuff_Confusion_on, bool _debuff_SuperPoison_on) {
  if (Name.empty()) return;
  Npc_Hp_on_retrun = true;
  Npc_Name = Name;
  Npc_iconName = IconName;
  Npc_Hp_bar_Hp = Hp;
  Npc_Hp_bar_HpMax = HpMax;
  Npc_Hp_bar_color = Color;
  Buff_Tip_Type1 = _Buff_Tip_Type1;
  Buff_Tip_Type2 = _Buff_Tip_Type2;
  debuff_Def_on = _debuff_Def_on;
  debuff_Engine_on = _debuff_Engine_on;
  debuff_Move_on = _debuff_Move_on;
  debuff_Auto_on = _debuff_Auto_on;
  debuff_Corrosion_on = _debuff_Corrosion_on;
  debuff_Poison_on = _debuff_Poison_on;
  debuff_SuperPoison_on = _debuff_SuperPoison_on;
  debuff_Blood_on = _debuff_Blood_on;
  debuff_Ice_on = _debuff_Ice_on;
  debuff_Emp_on = _debuff_Emp_on;
  debuff_Fire_on = _debuff_Fire_on;
  debuff_Dizzy_on = _debuff_Dizzy_on;
  debuff_Sleep_on = _debuff_Sleep_on;
  debuff_Confusion_on = _debuff_Confusion_on;
}

void UI_fire::Tip_otherTagHp(Ref<Object> TagObj) {
  if (auto* bar = addTag<UI_Tip_TagHp_obj>("Prefabs/Tip_TagHp_obj")) bar->TagObj = TagObj;
}

void UI_fire::Tip_otherPos(Ref<Object> Other, const std::string& Tip, bool IsShowDistance, float DistanceMax) {
  auto* marker = addTag<UI_Tip_TagPos_obj>("Prefabs/Tip_TagPos_obj");
  if (!marker) return;
  marker->TagObj = Other;
  marker->Tip = Tip;
  marker->IsShowDistance = IsShowDistance;
  marker->DistanceMax = DistanceMax;
}
