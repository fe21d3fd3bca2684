#pragma once
// Every test has a process, a world and stores of its own. A fault reported by the engine fails it.
#include <gtest/gtest.h>

#include "engine/engine.h"
#include "support/stage.h"

// Lines of a play script; the first that does not hold fails the test.
void play(const std::string& script);
// For tests that provoke faults on purpose.
void expectFaults(int count);
