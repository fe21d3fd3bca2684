#pragma once
// The popups that UI_All manages.

#include <span>

#include "engine/engine.h"

struct Popup {
  int id;
  bool* isOpen;
  const char* panel;  // its template

  void (*appear)(Object& panel) = nullptr;  // in the frame in which it is shown
  void (*fill)(Object& panel) = nullptr;    // in every frame while it is open
  void (*switched)(bool open) = nullptr;    // inside OpenOrClose_UI
  void (*forget)() = nullptr;               // at every refresh that finds it closed
  bool isDevice = false;                    // it belongs to the world: no menu or conversation stays open beside it
};

// A popup joins from its owner's source file: `const JoinPopup lift({.id = UI_All::Lift, .fill = fillFloors});`.
// Where Popups.cpp lists the id already, what is left out here stays as it is there.
struct JoinPopup {
  explicit JoinPopup(const Popup& popup);
};

std::span<const Popup> allPopups();
