#include "combat/shots/Bullet_Attach.h"

#include "combat/hit/RoleAttributes.h"
#include "combat/shots/Shots.h"

COMPONENT(Bullet_Attach);

void Bullet_Attach::fields(Fields& f) {
  f("User_obj", User_obj);
  f("TagName", TagName);
  f("ToSky", ToSky);
  f("AttachMinBodySize", AttachMinBodySize);
}

void Bullet_Attach::Input(Ref<Object> user, const std::string& side, bool toSky) {
  User_obj = user;
  TagName = side;
  ToSky = toSky;
}

bool Bullet_Attach::sticksTo(const std::string& tag) const {
  const bool anybody = TagName == Side::All || TagName == "AllNoScene";
  if (tag == Tag::Npc) return anybody || TagName == Side::Apc;
  if (isPartyTag(tag)) return anybody || TagName == Side::Npc || TagName == "NpcNoScene";
  return tag == Tag::Scene && (TagName == Side::Apc || TagName == Side::Npc || TagName == Side::All);
}

void Bullet_Attach::contactStay(const Contact& contact) {
  Object& other = contact.object;
  if (!isEnabled() || IsAttach || User_obj == other || !sticksTo(other.tag())) return;
  if (const auto* stats = other.find<RoleAttributes>(); stats && stats->IsInSky == ToSky) Set(other);
}

void Bullet_Attach::Set(Object& other) {
  IsAttach = true;
  const auto* stats = other.find<RoleAttributes>();
  if (!stats || stats->BodySize < AttachMinBodySize) return;
  Attach_obj = other;
  Pos = rideOn(object(), other);
}

void Bullet_Attach::lateFrame() {
  if (Attach_obj) object().localPlace(Pos);
}
