// A random player in every area, by every body, with a full party and its dog. The program is killed under him, and he
// goes on from the stores. Run on demand, best under the sanitizers: see docs/scripts.md.
#include <fcntl.h>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <filesystem>

#include "core/Arrival.h"
#include "core/Game_Scene.h"
#include "core/Locations.h"
#include "engine/platform.h"
#include "items/Catalogue.h"
#include "items/Game_Items.h"
#include "items/TankParts.h"
#include "menus/counters/UI_2Jqv_Hotel.h"
#include "party/Game_Team.h"
#include "save/Value.h"
#include "story/random_player.h"

namespace {

namespace fs = std::filesystem;

int setting(const char* name, int otherwise) {
  const char* text = std::getenv(name);
  return text ? std::stoi(text) : otherwise;
}

// Where he goes next. Harbours are visited twice, from either side.
struct Stop {
  std::string area, arrival;
  bool byShip = false;
};

// Nobody walks into these: a night brings them.
const std::map<std::string, int> kDreams{{"Scene_Dream_HumanInstitute1", 1001},
                                         {"Scene_Dream_RwSister1", 3001},
                                         {"Scene_Dream_MercenaryBase1", 4001},
                                         {"Scene_Dream_Story1", 2001}};
// There he would have to think, to wait for the next station, or to follow the story.
const std::set<std::string> kPuzzles{"Scene_Start",
                                     "Scene_InTrain",
                                     "Scene_TrainWar",
                                     "Scene_BartMilitaryBaseB6F",
                                     "Scene_BartMilitaryBaseB7F",
                                     "Scene_BartMilitaryBaseB8F"};

std::vector<std::string> regions() {
  std::vector<std::string> names;
  for (const auto& entry : fs::directory_iterator(fs::path(dataFolder()) / "areas"))
    if (entry.is_directory() && entry.path().stem() != "base") names.push_back(entry.path().stem());
  std::ranges::sort(names);
  return names;
}

// The cabins of ships are visited on the way.
std::vector<std::string> areasOf(const std::string& region) {
  std::vector<std::string> areas;
  for (const auto& entry : fs::directory_iterator(fs::path(dataFolder()) / "areas" / region))
    if (const std::string name = entry.path().stem(); name.starts_with("Scene_") && !name.starts_with("Scene_Ship"))
      areas.push_back(name);
  std::ranges::sort(areas);
  return areas;
}

// No vehicle gets in where none could get out.
bool isForPeople(const std::string& id) {
  const Object& area = load(id);
  bool hasRoad = false;
  area.eachBelow<PlayerInTown>([&](const PlayerInTown& gate) { hasRoad |= !gate.IsClose && gate.User_Num == kByLand; });
  return area.get<Game_Scene>().Tank_Or_Human == 1 || !hasRoad;
}

bool isForShips(const std::string& arrival) {
  // Harbours lead there by their own page.
  static const std::set<std::string> quays{"OutDian_Scene_MonaPort_Down_To_MonaPort_inRoom",
                                           "OutDian_Scene_RockSea_To_Rock_inRoom"};
  const std::string origin = arrival.substr(0, arrival.find("_To_")).substr(std::string_view("OutDian_").size());
  bool found = quays.contains(arrival);
  if (const Object* area = findTemplate(areaPath(origin)))
    area->eachBelow<PlayerInTown>(
        [&](const PlayerInTown& gate) { found |= gate.TagOutDian_ID == arrival && gate.User_Num == kShipsOnly; });
  return found;
}

class RandomPlay : public testing::TestWithParam<std::string> {
 protected:
  void SetUp() override {
    const fs::path folder = fs::path(dataFolder()).parent_path() / "build/random";
    fs::create_directories(folder);
    name = (folder / join(GetParam(), '-', seed)).string();
    fs::remove(name + ".play");
    visited = static_cast<int*>(mmap(nullptr, sizeof(int), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0));
  }

  std::vector<Stop> plan() const {
    std::mt19937_64 dice{std::uint64_t(seed)};
    std::vector<Stop> stops;
    for (const std::string& area : areasOf(GetParam())) {
      std::vector<Stop> ways[2];
      for (const std::string& arrival : dataFilesIn("arrivals"))
        if (Arrival::areaOf(arrival) == area) ways[isForShips(arrival)].push_back({area, arrival, isForShips(arrival)});
      if (ways[0].empty() && ways[1].empty()) ways[0] = {{area, "OutDian_Zero"}};
      for (const std::vector<Stop>& way : ways)
        if (!way.empty()) stops.push_back(way[dice() % way.size()]);
    }
    std::ranges::stable_partition(stops, [](const Stop& stop) { return !stop.byShip; });
    return stops;
  }

  // One life of the program. Whatever it says on standard error fails the test.
  void live(int number, const std::function<void(RandomPlayer&)>& story) const {
    const std::string errors = name + ".errors";
    const bool failedBefore = HasFailure();
    std::fflush(nullptr);
    const pid_t child = fork();
    if (child == 0) {
      dup2(open(errors.c_str(), O_WRONLY | O_CREAT | O_TRUNC, 0600), STDERR_FILENO);
      std::ofstream record(name + ".play", std::ios::app);
      RandomPlayer player(std::hash<std::string>()(GetParam()) + std::uint64_t(seed * 100 + number), record);
      try {
        openStores(platform::persistentFolder());
        player.act(join("seed ", seed * 100 + number));
        player.act(join("clock 2026-03-", 10 + number, ' ', 10 + player.roll(14), ":30:00"));
        story(player);
        if (number % 2 == 0 && HasFailure() == failedBefore) {
          record << "kill" << std::endl;
          player.sumUp();
          raise(SIGKILL);
        }
      } catch (const RandomPlayer::ProgramEnded&) {
      } catch (const std::exception& error) {
        ADD_FAILURE() << error.what();
      }
      record << "restart" << std::endl;
      player.sumUp();
      loop::shutDown();
      std::fflush(nullptr);
      _exit(HasFailure() != failedBefore);
    }
    int status = 0;
    waitpid(child, &status, 0);
    const bool ended = WIFSIGNALED(status) ? WTERMSIG(status) == SIGKILL : WEXITSTATUS(status) == 0;
    EXPECT_TRUE(ended) << "life " << number << " of " << name << ".play, status " << status;
    EXPECT_EQ(platform::readFile(errors).value_or(""), "") << "life " << number << " of " << name << ".play";
    fs::remove(errors);
  }

  static void keep(RandomPlayer& player, const std::string& key, int number) { player.act(join(key, ' ', number)); }
  static void keep(RandomPlayer& player, const std::string& key, const std::string& text) {
    player.act(join(key, " \"", text, '"'));
  }

  // Gold or none, any parts, a quarter of all things, and quests at any stage.
  static void pack(RandomPlayer& player) {
    keep(player, "protected Name", "阿铁");
    keep(player, "protected Ship1_Name", "灰鲸");
    keep(player, "protected Gold", player.any(std::array{0, 400, 900000}));
    keep(player, "protected Hunter_GaE", 50);
    keep(player, "plain KeyCode_Num", player.roll(3));
    for (const KnownTown& town : knownTowns()) keep(player, "protected " + town.key, 1);
    keep(player, join("plain ", FeederTask_all::MainKey), player.roll(3) > 0 ? 9999 : 1 + player.roll(34));
    for (int quest = 1; quest <= 70; ++quest)
      if (player.roll(3) == 0)
        keep(player, "plain " + FeederTask_all::sideKey(quest), player.any(std::array{1, 2, 3, 5, 9999}));

    const std::map<parts::Kind, int> models{{parts::Kind::Zhupao, 21}, {parts::Kind::Fupao, 20},
                                            {parts::Kind::Se, 21},     {parts::Kind::Cpu, 17},
                                            {parts::Kind::Power, 16},  {parts::Kind::Chassis, 22}};
    for (const auto& [kind, count] : models)
      keep(player, join("protected ", parts::instanceKey(kind, 0), "_Id"),
           join(parts::word(kind), 1 + player.roll(count)));
    int listed = 0;
    for (const std::string& item : Game_Items::catalogue().ids()) {
      if (player.roll(4) > 0) continue;
      keep(player, "plain " + Game_Items::listKey(listed++), item);
      keep(player, "protected " + item, 1 + player.roll(5));
    }
    for (int weapon = 1; weapon <= 12; ++weapon)
      if (player.roll(2) == 0) keep(player, join("protected Human_Weapon_", weapon, "_Have"), 1);
    keep(player, "plain LodiaPredatorDoor_state", "11111");
  }

  // Three companions and the dog. A defeat has driven away those that he had.
  static void gather(RandomPlayer& player) {
    for (const char* health : {"plain Hp", "plain Human_Hp"})
      keep(player, health, player.any(std::array{1, 500, 999999}));
    std::vector<std::string> friends;
    for (const Game_Team::Hunter& hunter : Game_Team::hunters()) {
      friends.push_back(hunter.id);
      keep(player, "plain " + Game_Team::key(hunter.id, "on"), 0);
    }
    for (int place = 0; place < Game_Team::kMostMembers; ++place) {
      const std::string id = player.any(friends);
      std::erase(friends, id);
      for (const char* what : {"on", "Have"}) keep(player, "plain " + Game_Team::key(id, what), 1);
      keep(player, "plain " + Game_Team::key(id, "feel"), 60);
      keep(player, "plain " + Game_Team::key(id, "TankOff"), player.roll(2));
    }
    keep(player, "plain User_Pet_Num", 1);
    keep(player, "protected Pet_Name", "波奇");
  }

  // The body that the world will start with, and its place.
  static void begin(RandomPlayer& player, const Stop& stop) {
    const int body = stop.byShip              ? kShip
                     : isForPeople(stop.area) ? kHunter
                                              : player.any(std::array{kOwnTank, kHunter, kRentedTank});
    keep(player, "plain User_Num", body);
    const std::string of(locationNameOf(body));
    keep(player, "plain TagScene_ID_" + of, stop.area);
    keep(player, "plain TagOutDian_ID_" + of, stop.byShip ? "OutDian_Scene_Ship_Pos" : stop.arrival);
    if (body == kRentedTank) keep(player, "plain User_RentTankID", 1 + player.roll(9));
    if (body != kShip) return;
    const int ship = 1 + player.roll(2);
    const std::string berth = join("plain save_Ship", ship, '_');
    keep(player, "plain User_ShipID", ship);
    keep(player, join("protected Ship", ship, "_Have"), 1);
    keep(player, "plain User_RentShipID", ship == 1 ? 0 : 1 + player.roll(4));
    keep(player, "plain save_Ship_PlayerIn", kHunter);
    const std::string home = join("plain Ship", ship, "_Start");  // the clerk that rents it out sees to that
    for (const std::string& area : {berth + "mapID", home + "MapID"}) keep(player, area, stop.area);
    for (const std::string& spot : {berth, home + "Pos_"}) {
      keep(player, spot + "x", toInt(load(stop.arrival).place().x));
      keep(player, spot + "y", toInt(load(stop.arrival).place().y));
    }
    keep(player, berth + "rot", toInt(load(stop.arrival).angle()));
  }

  static void goTo(RandomPlayer& player, const Stop& stop) {
    if (const auto dream = kDreams.find(stop.area); dream != kDreams.end()) {
      UI_2Jqv_Hotel::InDream(dream->second);
      player.act("wait 3  # in a dream");
    } else if (Game::TagScene_ID != stop.area) {
      if (UI_2Jqv_Hotel::Sleeping) player.act("wait 20");    // he may wake in a dream
      if (Game::IsInDream_on && !player.getsAway()) return;  // no road leads out of a dream
      if (isForPeople(stop.area) && Game::inTank() && !player.changesBody()) return;
      player.act(join("travel ", stop.area, ' ', stop.arrival));
    }
  }

  void visit(RandomPlayer& player, const Stop& stop) const {
    for (int half = 0; half < 2 && stop.byShip == (Game::User_Num == kShip); ++half) {  // he may have run away
      goTo(player, stop);
      player.playFor(seconds / 2);
    }
    if (stop.byShip) {
      player.pressInTheMenu("船舱");
      player.playFor(seconds / 2);
    }
    if (player.roll(8) == 0) {
      EXPECT_TRUE(player.callsForHelp()) << "nobody comes for him in " << stop.area;
      return;
    }
    if (player.getsAway() || kPuzzles.contains(Game::TagScene_ID)) return;
    const std::string picture = join(name, '-', stop.area, ".png");
    player.act("shot " + picture);
    ADD_FAILURE() << "no way out of " << Game::TagScene_ID << ": " << picture;
  }

  const int seed = setting("RANDOM_SEED", 1);
  const float seconds = float(setting("RANDOM_SECONDS", 40));
  std::string name;
  int* visited = nullptr;  // the stops of this life so far, as both processes see it
};

TEST_P(RandomPlay, DISABLED_DoesNoHarmAndFindsAWayOut) {
  constexpr std::ptrdiff_t kStopsInALife = 5;
  alarm(0);  // it may take longer than a test is given
  const std::vector<Stop> stops = plan();
  int life = 0;
  for (auto next = stops.begin(); next != stops.end();) {
    const auto last = std::find_if(next, next + std::min(kStopsInALife, stops.end() - next),
                                   [&](const Stop& stop) { return stop.byShip != next->byShip; });
    *visited = 0;
    live(life, [&](RandomPlayer& player) {
      if (!secure().has("Name")) pack(player);  // he may have deleted everything
      gather(player);
      begin(player, kDreams.contains(next->area) ? Stop{Game::kHomeArea, Game::kHomeArrival} : *next);
      player.act("start world");
      player.act("wait 3");
      for (auto stop = next; stop != last && stop->byShip == (Game::User_Num == kShip); ++stop) {
        ++*visited;
        visit(player, *stop);
      }
      EXPECT_EQ(Value::fromStores().flaw(), "") << "the game has stored what its import refuses";
    });
    ++life;
    next += std::max(*visited, 1);  // he may have closed the game on the way
  }
  live(life, [&](RandomPlayer& player) {
    player.act("start world");
    player.playFor(10);
  });
}

INSTANTIATE_TEST_SUITE_P(Regions, RandomPlay, testing::ValuesIn(regions()),
                         [](const auto& region) { return region.param; });

}  // namespace
