#pragma once
// Every test has a process, a world and stores of its own. A fault reported by the engine fails it.
#include <gtest/gtest.h>

#include <functional>

#include "engine/engine.h"
#include "support/stage.h"

// Lines of a play script; the first that does not hold fails the test.
void play(const std::string& script);
// Plays this in a program of its own and ends it. What follows goes on from what it has stored, as after a restart, so
// the test must not have opened anything yet.
void inAnEarlierLife(const std::function<void()>& life);
// For tests that provoke faults on purpose.
void expectFaults(int count);
