#pragma once
// Everything a behaviour may want of the drawing side; see docs/drawing.md.
#include "engine/draw/animator.h"
#include "engine/draw/camera.h"
#include "engine/draw/light.h"
#include "engine/draw/line.h"
#include "engine/draw/particles.h"
#include "engine/draw/sprite.h"
#include "engine/draw/world_text.h"
