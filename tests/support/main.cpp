// Runs every test and every script of tests/scenarios in a process of its own, several at a time.
#include <fcntl.h>
#include <fnmatch.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <thread>

#include "app/script.h"
#include "engine/loop.h"
#include "engine/platform.h"
#include "support/testing.h"

namespace fs = std::filesystem;

namespace {

constexpr int kLongestTest = 900;  // s
int faultsExpected = 0;

fs::path testsFolder() { return fs::path(dataFolder()).parent_path() / "tests"; }

struct Scenario : testing::Test {
  explicit Scenario(fs::path file) : file(std::move(file)) {}
  void TestBody() override { EXPECT_TRUE(playScriptFile(file.filename(), platform::readFile(file).value())); }
  fs::path file;
};

void registerScenarios() {
  std::set<fs::path> files;
  for (const auto& entry : fs::recursive_directory_iterator(testsFolder() / "scenarios"))
    if (entry.path().extension() == ".play") files.insert(entry.path());
  for (const fs::path& file : files)
    testing::RegisterTest("Scenario", file.stem().c_str(), nullptr, nullptr, file.c_str(), 1,
                          [file]() -> testing::Test* { return new Scenario(file); });
}

bool matches(const std::string& name, const std::string& patterns) {
  return std::ranges::any_of(
      split(patterns, ':'), [&](const std::string& pattern) { return fnmatch(pattern.c_str(), name.c_str(), 0) == 0; });
}

std::vector<std::string> chosenTests() {
  const std::vector<std::string> filter = split(GTEST_FLAG_GET(filter), '-');
  std::vector<std::string> names;
  const testing::UnitTest& all = *testing::UnitTest::GetInstance();
  for (int i = 0; i < all.total_test_suite_count(); ++i)
    for (int k = 0; k < all.GetTestSuite(i)->total_test_count(); ++k) {
      const std::string name = join(all.GetTestSuite(i)->name(), '.', all.GetTestSuite(i)->GetTestInfo(k)->name());
      if ((filter[0].empty() || matches(name, filter[0])) && !(filter.size() > 1 && matches(name, filter[1])))
        names.push_back(name);
    }
  std::ranges::stable_partition(names, [](const std::string& name) { return name.starts_with("Scenario."); });
  return names;  // the long ones first
}

[[noreturn]] void runOne(const std::string& name, const std::string& folder) {
  const int output = open((folder + "/output").c_str(), O_WRONLY | O_CREAT | O_APPEND, 0600);
  dup2(output, STDOUT_FILENO), dup2(output, STDERR_FILENO);
  alarm(kLongestTest);
  loop::persistentFolder(folder);
  if (fs::exists(testsFolder() / "data")) addDataFolder(testsFolder() / "data");
  GTEST_FLAG_SET(filter, name);
  bool passed = RUN_ALL_TESTS() == 0;
  if (loop::faultCount() != faultsExpected) {
    std::printf("%d faults were reported, %d expected\n", loop::faultCount(), faultsExpected);
    passed = false;
  }
  std::fflush(nullptr);
  _exit(passed ? 0 : 1);
}

struct Running {
  std::string name, folder;
  std::chrono::steady_clock::time_point since = std::chrono::steady_clock::now();

  bool finish(int status, bool showOutput) const {
    const double seconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - since).count();
    std::printf("%s %s (%.1f s)\n", status == 0 ? "ok    " : "FAILED", name.c_str(), seconds);
    for (const std::string& line : split(platform::readFile(folder + "/output").value_or(""), '\n'))
      if ((status != 0 || showOutput) && !line.empty() && !line.starts_with('[') && !line.starts_with("Note: "))
        std::printf("    %s\n", line.c_str());
    if (WIFSIGNALED(status)) std::printf("    ended by signal %d\n", WTERMSIG(status));
    fs::remove_all(folder);
    return status == 0;
  }
};

}  // namespace

void play(const std::string& script) {
  if (const std::string failure = runScript(script); !failure.empty()) throw std::runtime_error(failure);
}

void inAnEarlierLife(const std::function<void()>& life) {
  std::fflush(nullptr);
  const pid_t child = fork();
  if (child == 0) {
    try {
      openStores(platform::persistentFolder());
      life();
    } catch (const std::exception& error) {
      ADD_FAILURE() << error.what();
    }
    loop::shutDown();
    std::fflush(nullptr);
    _exit(testing::Test::HasFailure() || loop::faultCount() != faultsExpected);
  }
  int status = 0;
  waitpid(child, &status, 0);
  ASSERT_EQ(status, 0) << "see above";
  openStores(platform::persistentFolder());
}

void expectFaults(int count) { faultsExpected = count; }

int main(int count, char** arguments) {
  loop::printStackOnCrash();
  registerScenarios();
  GTEST_FLAG_SET(brief, true);
  testing::InitGoogleTest(&count, arguments);
  if (GTEST_FLAG_GET(list_tests)) return RUN_ALL_TESTS();

  const std::vector<std::string> names = chosenTests();
  std::map<pid_t, Running> running;
  std::size_t started = 0, passed = 0;
  while (started < names.size() || !running.empty()) {
    if (started < names.size() && running.size() < std::max(1u, std::thread::hardware_concurrency())) {
      const Running test{names[started++], makeTemporaryFolder()};
      std::fflush(nullptr);
      const pid_t child = fork();
      if (child == 0) runOne(test.name, test.folder);
      if (child > 0) running[child] = test;
      continue;
    }
    int status = 0;
    if (auto done = running.extract(wait(&status))) passed += done.mapped().finish(status, names.size() == 1);
  }
  std::printf("%zu passed, %zu failed\n", passed, names.size() - passed);
  return passed == names.size() && passed > 0 ? 0 : 1;
}
