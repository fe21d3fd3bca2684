#pragma once
// The one list of the popups that UI_All manages.

#include <span>

#include "engine/engine.h"

struct Popup {
  int id;
  bool* isOpen;
  const char* panel;  // its template; a popup that has none yet is refused with a tip

  void (*appear)(Object& panel) = nullptr;  // in the frame in which it is shown
  void (*fill)(Object& panel) = nullptr;    // in every frame while it is open
  void (*switched)(bool open) = nullptr;    // inside OpenOrClose_UI
  void (*forget)() = nullptr;               // at every refresh that finds it closed
  bool isDevice = false;                    // it belongs to the world: no menu or conversation stays open beside it
};

std::span<const Popup> allPopups();
