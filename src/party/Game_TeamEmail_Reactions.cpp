// The other end of the mail: contacts answer by keywords, write unasked, and come when they have promised to.
#include <algorithm>
#include <map>

#include "core/Game.h"
#include "core/Pacing.h"
#include "dialogue/UI_NpcSay.h"
#include "dialogue/Vocabulary.h"
#include "enemies/creatures/NinasFright.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"
#include "party/Game_Team.h"
#include "party/Game_TeamEmail.h"

namespace {

struct Keyword {
  enum class Effect { None, Unsubscribe, BreakOff, TakeOffence, TellAffection, Shrug };

  std::string word, reply, seldom;
  bool inTeam = false;
  Effect effect = Effect::None;

  void fields(Fields& f) {
    f.required("word", word);
    f("reply", reply);
    f("seldom", seldom);
    f("inTeam", inTeam);
    f("effect", effect, {"none", "unsubscribe", "breakOff", "takeOffence", "tellAffection", "shrug"});
  }
};

struct Voice {
  std::vector<Keyword> Apc_Key;
  std::vector<std::string> Apc_Say;
  std::string otherwise = "什么";

  void fields(Fields& f) {
    f("Apc_Key", Apc_Key);
    f("Apc_Say", Apc_Say);
    f("otherwise", otherwise);
  }
};

struct Phrasebook {
  std::vector<std::string> Come_Key;
  std::vector<Keyword> Other_Key;
  std::map<std::string, Voice> contacts;

  void fields(Fields& f) {
    f.required("Come_Key", Come_Key);
    f.required("Other_Key", Other_Key);
    f.required("contacts", contacts);
  }
};

const Phrasebook& phrasebook() {
  static const auto table = readTable<Phrasebook>("tables/mail");
  return table;
}

const DataCheck check("mail", [](Problems& problems) {
  Game_Team::GetTeamApc_View();
  for (const auto& [id, voice] : phrasebook().contacts)
    problems.require(Game_Team::rowOf(id) >= 0, id + " is not in the roster");
});

const Voice& voiceOf(const std::string& id) {
  static const Voice none;
  const auto found = phrasebook().contacts.find(id);
  return found == phrasebook().contacts.end() ? none : found->second;
}

const char* mostly(const char* usual, const char* rare, int rareOneIn = 10) { return oneIn(rareOneIn) ? rare : usual; }

void reply(const std::string& id, const std::string& text) {
  Game_TeamEmail::SendMessage(id, Game_TeamEmail::kReceived, text);
}

void shrug(const std::string& id) { reply(id, anyOf(std::array{"我不知道啊", "你在说什么啊？", "什么？"})); }
void sayHeIsHere(const std::string& id) { reply(id, mostly("我在这里啊..", "要和我说悄悄话？")); }

int affection(const std::string& id) { return plain().getInt(Game_Team::key(id, "feel")); }
// One who was never hired has no health on record.
bool isWell(const std::string& id) { return plain().getInt(Game_Team::key(id, "Hp"), Game_Team::kFullHealth) >= 1; }
bool hasPromised(const std::string& id) { return plain().getInt(join("Email_", id, "_Come")) != 0; }
void setPromise(const std::string& id, bool given) { plain().setInt(join("Email_", id, "_Come"), given); }

bool isFightingThePlayer(const std::string& id) { return id == "Nina" && isNinaAngry(); }

// Where the main story has Nina meet the player, and at which stages. It sends her out of the team there (quests.yaml).
bool isNinaAwaited() {
  static const std::map<std::string, std::pair<int, int>> meetings{{"Scene_Aola", {28, 31}},
                                                                   {"Scene_AolaBorderForest", {30, 31}},
                                                                   {"Scene_RockCanyon", {30, 31}},
                                                                   {"Scene_NewGrey_MonsterTunnel2", {32, 32}},
                                                                   {"Scene_NewGrey_inRoom", {32, 33}}};
  const auto here = meetings.find(Game::TagScene_ID);
  const int stage = plain().getInt("Task_Main_ID");
  return here != meetings.end() && stage >= here->second.first && stage <= here->second.second;
}
const script::Questions questions{{"ninaIsAwaited", {}, [](const script::Call&) { return isNinaAwaited(); }}};

// Kaluo stands on the beach of the islands himself, for his duel.
bool isAwaited(const std::string& id) {
  if (id == "Kaluo") return plain().getInt("FeederTask_00004_Save") == 1 && Game::TagScene_ID == "Scene_Fog";
  return id == "Nina" && isNinaAwaited();
}

bool isKeptAway(const std::string& id) {
  const int herQuest = plain().getInt("FeederTask_00033_Save");
  return isFightingThePlayer(id) || isAwaited(id) || (id == "Louis" && herQuest >= 1 && herQuest <= 9998);
}

void removeContact(const std::string& id, const std::string& notice, const std::string& colour) {
  plain().setInt("Email_" + id, 0);
  Game_TeamEmail::ReTurn = true;
  Game::note(notice);
  UI_All::Tip(colour + notice);
}

void breakOff(const std::string& id) { removeContact(id, "对方拒绝接收邮件", UI_All::Color_Red); }

void answerKeyword(const std::string& id, const Keyword& keyword, const std::string& otherwise) {
  if (keyword.inTeam && !Game_Team::isHired(id)) return;
  const std::string& usual = keyword.reply.empty() ? otherwise : keyword.reply;
  reply(id, !keyword.seldom.empty() && oneIn(3) ? keyword.seldom : usual);

  switch (keyword.effect) {
    using enum Keyword::Effect;
    case None: return;
    case Unsubscribe: return removeContact(id, "成功退订", UI_All::Color_White);
    case BreakOff: breakOff(id); return Game_Team::Feel(id, -randomInt(1, 5));
    case TakeOffence: return Game_Team::Feel(id, -randomInt(20, 50));
    case TellAffection: return reply(id, std::to_string(affection(id)));
    case Shrug: return shrug(id);
  }
}

void answerSummons(const std::string& id) {
  if (Game_Team::isHired(id)) return sayHeIsHere(id);
  if (plain().getInt(Game_Team::key(id, "Have")) != 1) return;

  const int goodwill = isFightingThePlayer(id) ? 0 : affection(id) + randomInt(0, 50);
  if (goodwill <= 50) {
    if (!oneIn(3)) return reply(id, mostly("活该！", "滚！", 3));
    breakOff(id);
    UI_fire::Say_error_on = true;
  } else if (hasPromised(id)) {
    reply(id, mostly("快到了", "别催啊！"));
  } else if (goodwill > 100) {
    setPromise(id, true);
    reply(id, mostly("来了", "等我！"));
  } else if (goodwill > 70) {
    setPromise(id, randomInt(0, 10) <= 6);
    reply(id, mostly("不要着急嘛", "……没想到你也需要帮忙啊"));
  } else {
    setPromise(id, oneIn(10));
    reply(id, oneIn(10) ? "……不想理你" : mostly("活该", "死了没", 9));
  }
}

// No when the message holds no keyword.
bool answerMessage(const std::string& id, const std::string& message) {
  const Voice& voice = voiceOf(id);
  const auto& [Come_Key, Other_Key, contacts] = phrasebook();
  const auto holds = [&](const std::string& word) { return message.find(word) != message.npos; };
  for (std::size_t k = 0; k < std::max({voice.Apc_Key.size(), Come_Key.size(), Other_Key.size()}); ++k) {
    if (k < voice.Apc_Key.size() && holds(voice.Apc_Key[k].word))
      answerKeyword(id, voice.Apc_Key[k], voice.otherwise);
    else if (k < Come_Key.size() && holds(Come_Key[k]))
      answerSummons(id);
    else if (k < Other_Key.size() && holds(Other_Key[k].word))
      answerKeyword(id, Other_Key[k], "");
    else
      continue;
    return true;
  }
  return false;
}

const char* wordsOnArriving() {
  if (!Game::IsFire) return mostly("来了！", "什么情况？！");
  return oneIn(10) ? "呼呼呼……" : mostly("看来你遇到麻烦了！", "累死我了！", 9);
}

// No when he has to put it off.
bool settlePromise(const std::string& id) {
  if (Game_Team::Apc_ComeBack_Max >= Game_Team::kMostMembers) {
    reply(id, mostly("有事情不来了！", "你们很热闹嘛"));
    return true;
  }
  if (Game_Team::isHired(id)) {
    sayHeIsHere(id);
    return true;
  }
  if (affection(id) + randomInt(80, 95) <= 100) {
    reply(id, mostly("算了..", "我还是忙我的吧"));
    return true;
  }
  if (Game::User_OnlyOne) {
    reply(id, "等一下");
    return false;
  }
  if (!isWell(id)) return true;
  if (isKeptAway(id)) return false;
  if (Game::InShip_on || !Game::TeamEmail_ApcCome) {
    reply(id, Game::InShip_on ? "这？" : "你在哪……");
    return false;
  }
  if (!Game_Team::GetApc(id, false)) return false;
  const int row = Game_Team::rowOf(id);
  UI_NpcSay::SayOn(Game_Team::Team_ApcName[row], Game_Team::Team_ApcIconName[row], wordsOnArriving());
  return true;
}

// Empty when there is none.
const std::string& anyContact() { return Game_Team::Email_List[randomInt(0, Game_Team::Email_ListMax)]; }

}  // namespace

bool Game_TeamEmail::Answer(const std::string& id) {
  if (!isContact(id) || !isWell(id) || plain().getInt(join("Email_", id, "_Answer")) != 0) return false;
  const std::vector<std::string> messages = unanswered(id);
  for (const std::string& message : messages)
    if (answerMessage(id, message)) return true;
  if (!messages.empty() && oneIn(3)) shrug(id);
  return true;
}

void Game_TeamEmail::AutoSay(const std::string& id) {
  const std::vector<std::string>& texts = voiceOf(id).Apc_Say;
  if (texts.empty() || !isContact(id) || Game_Team::isHired(id) || randomInt(affection(id), 100) < 95) return;
  const std::string& text = anyOf(texts);
  reply(id, text == "{player}" ? Game::Player_Name : text);
}

void Game_TeamEmail::ComeTeam(const std::string& id) {
  if (settlePromise(id)) setPromise(id, false);
}

void Game_TeamEmail::created() {
  AutoSay_ReTurn = float(randomInt(0, 50));
  ComeTeam_ReTurn = float(randomInt(0, 30));
}

// A turn that falls on somebody who cannot take it comes again sooner.
void Game_TeamEmail::letContactsReact() {
  if (hasPassed(Answer_ReTurn, 10) && !Answer(anyContact())) Answer_ReTurn = 8;

  if (hasPassed(AutoSay_ReTurn, 60)) {
    const std::string& id = anyContact();
    AutoSay_ReTurn = isWell(id) ? float(randomInt(0, 20)) : 50;
    if (isWell(id)) AutoSay(id);
  }

  if (hasPassed(ComeTeam_ReTurn, 60)) {
    ComeTeam_ReTurn = float(randomInt(0, 30));
    std::vector<std::string> ComeTeam_List;
    for (const std::string& id : Game_Team::Team_ApcID)
      if (!id.empty() && hasPromised(id)) ComeTeam_List.push_back(id);
    if (!ComeTeam_List.empty()) ComeTeam(anyOf(ComeTeam_List));
  }
}
