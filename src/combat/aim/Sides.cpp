/*
 * Decides who is friend or foe by comparing side names with object tags. Shots get their tag from
 * tagShot, and the other functions read such tags back.
 */
#include "combat/aim/Sides.h"

const std::string& oppositeSide(const std::string& side) {
  // Returned by reference, so the empty text has to outlive the call.
  static const std::string none;
  return side == Side::Apc ? Side::Npc : side == Side::Npc ? Side::Apc : none;
}

void tagShot(Object& shot, const std::string& side) {
  if (side == Side::Apc) shot.tag(Tag::ApcHit);
  if (side == Side::Npc) shot.tag(Tag::NpcHit);
  if (side == Side::All) shot.tag(Tag::AllHit);
}

bool isFoesShot(const std::string& side, const std::string& shotTag) {
  if (shotTag == Tag::NpcHit) return side == Side::Apc || side == Side::All;
  return shotTag == Tag::ApcHit && (side == Side::Npc || side == Side::All);
}

bool isHarmfulShot(const std::string& side, const std::string& shotTag) {
  return isFoesShot(side, shotTag) || (shotTag == Tag::AllHit && (side == Side::Apc || side == Side::Npc));
}

const std::string& sideOfShot(const std::string& shotTag) {
  static const std::string none;
  if (shotTag == Tag::ApcHit) return Side::Apc;
  if (shotTag == Tag::NpcHit) return Side::Npc;
  return shotTag == Tag::AllHit ? Side::All : none;
}

bool isMovedByField(const std::string& side, const std::string& tag) {
  // Only the exact side is spared: "All" or an empty side moves party and enemies alike.
  if (isPartyTag(tag)) return side != Side::Apc;
  return tag == Tag::Npc ? side != Side::Npc : isSceneTag(tag);
}

Body* dynamicBodyOf(const Object& object) {
  Body* body = object.find<Body>();
  return body && body->kind == Body::Kind::Dynamic ? body : nullptr;
}
