/*
 * Plays short scripts and checks whether they hold, then compares how much two views of one area
 * draw.
 */
#include "app/script.h"

#include <filesystem>

#include "engine/draw/screen.h"
#include "support/testing.h"

TEST(Scripts, ALineHoldsOnlyWhenItIsSoundAndTrue) {
  // False stands for an expectation that is not met, a wait that runs out and a line that cannot
  // be read alike. 16777217 is one more than 2 to the power of 24 and would be lost in a float. A
  // "#" inside quotes belongs to the text.
  const std::pair<const char*, bool> cases[] = {
      {"\xef\xbb\xbfplain A 1# one\r\nexpect plain A == 1\r\n", true},
      {"plain A \"a # b\"\nkill\nexpect plain A == \"a # b\"\nexpect protected A absent", true},
      {"plain A 16777217\nexpect plain A > 16777216", true},
      {"key j\nkey 1\nkey Space 0.1", true},
      {"expect plain A == 0", false},
      {"expect no area none", false},
      {"until plain A > 0 within 0.1", false},
      {"start world\ntravel Scene_Lado OutDian_Scene_Lado_To_Out\nexpect area Scene_Lado", true},
      {"start world\ntravel Scene_Lado OutDian_Nowhere", false},
      {"wait -1", false},
      {"restart now", false},
      {"key \"\"", false},
      {"expect text \"open", false},
  };
  for (const auto& [script, holds] : cases) EXPECT_EQ(playScriptFile("script", script), holds) << script;
}

TEST(Scripts, AnOverviewShowsFarMoreThanThePlayerSees) {
  const std::string folder = makeTemporaryFolder();
  play(join("start world\ntravel Scene_Lado OutDian_Scene_Lado_To_Out\nshot ", folder, "/near.png"));
  // Kept before the next script draws, since the statistics are then those of the new view.
  const int near = screen::statistics().triangles;
  play(join("overview ", folder, "/far.png"));
  EXPECT_GT(screen::statistics().triangles, 2 * near);
  std::filesystem::remove_all(folder);
}
