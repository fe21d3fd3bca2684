#include "support/testing.h"

TEST(Data, EveryFileIsSound) {
  for (const std::string& problem : validateData()) ADD_FAILURE() << problem;
}
