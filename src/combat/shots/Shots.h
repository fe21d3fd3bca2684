#pragma once
// What shells and missiles have in common, for those who meet either.
#include <string>

#include "engine/engine.h"

// The strength of a shell or a missile against other shots; none for anything else.
int* strengthOf(const Object& shot);

// Ends a shell or a missile as a hit does.
void endShot(const Object& shot);

// Each of two shots loses what the other had.
void tradeStrength(int& one, int& other);

// Does this object stop a shot that flies like that? Indoors every wall does.
bool isWallFor(const Object& obstacle, bool passesWalls);

// The shooter that the shot's carrier names, if any.
Object* shooterOf(const Object& shot);

// Sets the shot's body, if it has one, going straight ahead.
void launch(const Object& shot, float speed);

// Makes an arrow or a charge part of what it has struck. Gives its place there.
Vec2 rideOn(Object& shot, Object& target);
