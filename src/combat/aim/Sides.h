#pragma once
// The names by which friend and foe, ground and water are told apart.
#include <string>

#include "engine/engine.h"

// What an object is, as its tag says.
namespace Tag {
inline const std::string Untagged = "Untagged";
inline const std::string Player = "Player";         // the player's bodies
inline const std::string Apc = "Apc";               // companions and allies
inline const std::string Npc = "Npc";               // enemies and neutral animals
inline const std::string ApcHit = "Apc_Hit";        // a shot of the player's side
inline const std::string NpcHit = "Npc_Hit";        // an enemy's shot
inline const std::string AllHit = "All_Hit";        // a shot that hurts everybody
inline const std::string Scene = "Scene";           // walls, props and big wrecks: they stop shots
inline const std::string SceneEdge = "Scene_bian";  // the area's edge and small wrecks: shots pass
inline const std::string Land = "Land";
inline const std::string OnlyHuman = "OnlyHuman";  // ground that only people may walk
inline const std::string Water = "Water";
inline const std::string Ice = "Ice";
inline const std::string AirFall = "AirFall";  // a hole that drops into another area
inline const std::string Lock = "Lock_Tag";    // the point that a sniper aims at
}  // namespace Tag

// Whose a shot or a field is. It is always the shooter's own side: "Apc" hurts "Npc".
namespace Side {
inline const std::string Player = "Player";
inline const std::string Apc = "Apc";
inline const std::string Npc = "Npc";
inline const std::string All = "All";
}  // namespace Side

// What a unit is: RoleAttributes::UserType. Things that only talk have no kind.
namespace UnitKind {
inline const std::string Player = "Player";
inline const std::string Apc = "Apc";
inline const std::string Npc = "Npc";
inline const std::string Pet = "Pet";
inline const std::string Scene = "Scene";
}  // namespace UnitKind

namespace Layer {
constexpr int Default = 0;
constexpr int GroundZone = 2;
constexpr int Scenery = 6;
constexpr int AreaEdge = 7;
constexpr int Effect = 8;
constexpr int Shore = 9;  // swimmers cross it
constexpr int SmallUnit = 13;
constexpr int WaterUnit = 14;
constexpr int Sky = 15;
constexpr int Carrier = 16;
constexpr int Gap = 18;  // only small units pass
constexpr int StopsTorpedoes = 19;
constexpr int LargeUnit = 20;  // and machines of any size
constexpr int LandAndWater = 21;
constexpr int HumanAndWater = 24;
}  // namespace Layer

// The player's body or a companion.
inline bool isPartyTag(const std::string& tag) { return tag == Tag::Player || tag == Tag::Apc; }
inline bool isUnitTag(const std::string& tag) { return tag == Tag::Npc || isPartyTag(tag); }
inline bool isSceneTag(const std::string& tag) { return tag == Tag::Scene || tag == Tag::SceneEdge; }
inline bool isShotTag(const std::string& tag) { return tag == Tag::ApcHit || tag == Tag::NpcHit || tag == Tag::AllHit; }

// "Apc" for "Npc" and the reverse; any other side has no opposite and gives the empty text.
const std::string& oppositeSide(const std::string& side);

// Gives a shot the tag of its side. A side other than "Apc", "Npc" and "All" leaves the tag as it is.
void tagShot(Object& shot, const std::string& side);

// Was a shot with this tag fired by a foe of that side? A shot that hurts everybody is nobody's.
bool isFoesShot(const std::string& side, const std::string& shotTag);

// The same, but shots that hurt everybody count too, unless the side is "All" itself.
bool isHarmfulShot(const std::string& side, const std::string& shotTag);

// The side that gives its shots this tag; the empty text for any other tag.
const std::string& sideOfShot(const std::string& shotTag);

// Does a field of that side push, pull or throw what has this tag? It spares its own side, but never the scenery.
bool isMovedByField(const std::string& side, const std::string& tag);

// The object's body, if forces can move it.
Body* dynamicBodyOf(const Object& object);

// Do two directions differ by no more than so many degrees? One without length fits any other.
inline bool isWithinAngle(Vec2 a, Vec2 b, float degrees) {
  return dot(a, b) >= std::cos(degrees * kRadiansPerDegree) * length(a) * length(b) - 1e-6f;
}
