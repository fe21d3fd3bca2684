// The exported text in pages that any clipboard and any chat will carry.
#include <algorithm>

#include "engine/draw/text.h"
#include "hud/UI_All.h"
#include "save/Game_Save.h"
#include "save/UI_Start.h"

namespace {

constexpr std::size_t kPageLength = 10'000;

std::string header(int page, int pages, std::size_t length, int total) {
  return join("第", padded(page + 1, 3), "/", padded(pages, 3), "页-当前", padded(std::int64_t(length), 5), "字符-总共",
              padded(total, 7), "字符\n\n");
}

// Takes a whole header off the page, and gives the length of the export that it names. Any other text stays as it is.
int takeHeader(std::string_view& page) {
  std::string_view rest = page, number;
  for (const std::string_view words : {"第", "/", "页-当前", "字符-总共"}) {
    if (!rest.starts_with(words)) return 0;
    rest.remove_prefix(words.size());
    number = rest.substr(0, rest.find_first_not_of("0123456789"));
    rest.remove_prefix(number.size());
  }
  constexpr std::string_view kEnd = "字符";
  if (!rest.starts_with(kEnd)) return 0;
  page = rest.substr(kEnd.size());
  return parseInt(number).value_or(0);
}

std::array<int, Game_Save::CopyBufferInput_Max> exportLengths;  // by the header of each pasted page; 0: it had none

}  // namespace

void Game_Save::CopyBuffer_View(const std::string& Data) {
  CopyBuffer_all.clear();
  for (std::size_t at = 0; at <= Data.size(); at += kPageLength) CopyBuffer_all.push_back(Data.substr(at, kPageLength));
  CopyBuffer_Length = int(Data.size());
  CopyBuffer_Max = int(CopyBuffer_all.size());
  CopyBuffer_Now = 0;
}

std::string Game_Save::pageHeader() {
  return header(CopyBuffer_Now, CopyBuffer_Max, CopyBuffer_all.at(CopyBuffer_Now).size(), CopyBuffer_Length);
}

std::string Game_Save::preview(const std::string& page) {
  const std::u32string all = decodeUtf8(page);
  return text::literal(all.size() <= 200 ? page
                                         : encodeUtf8(all.substr(0, 150) + U"......" + all.substr(all.size() - 10)));
}

// Chats and clipboards add blanks and change the ends of lines.
void Game_Save::CopyBuffer_Input(const std::string& text) {
  if (text.empty()) return UI_Start::Show_Tip(UI_All::Color_Red + "没有可粘贴的内容");
  std::string dense = text;
  std::erase_if(dense, [](char c) { return c == ' ' || c == '\t' || c == '\r' || c == '\n'; });
  std::string_view page = dense;
  const int exportLength = takeHeader(page);
  if (characterCount(page) > kPageLength) return UI_Start::Show_Tip(UI_All::Color_Red + "字符数过多，请按每页复制粘贴");
  CopyBufferInput_all.at(CopyBufferInput_Now) = page;
  exportLengths[CopyBufferInput_Now] = exportLength;
}

std::string Game_Save::pastedStatus() {
  const std::optional<std::string>& page = CopyBufferInput_all.at(CopyBufferInput_Now);
  CopyBufferInput_Length = 0;
  for (const std::optional<std::string>& counted : CopyBufferInput_all) {
    if (!page || !counted) break;
    CopyBufferInput_Length += int(characterCount(*counted));
  }
  return UI_All::Color_White +
         header(CopyBufferInput_Now, CopyBufferInput_Max, characterCount(page.value_or("")), CopyBufferInput_Length) +
         (page ? UI_All::Color_Blue + preview(*page)
               : UI_All::Color_Red + "本页未粘贴数据，这是一个繁琐的操作，请注意按顺序粘贴，且注意总字符数是否准确");
}

// The same game exported twice gives pages that join into a record of neither.
void Game_Save::CopyBuffer_Read() {
  std::string whole;
  std::size_t length = 0;
  for (int page = 0; page < CopyBufferInput_Max; ++page) {
    if (length != 0 && whole.size() >= length) break;  // the rest is of a longer export, pasted before
    const std::size_t named = exportLengths[page];
    if (length != 0 && named != 0 && named != length)
      return UI_Start::Show_Tip(join(UI_All::Color_Red, "第", page + 1, "页与之前的各页不是同一次导出的，请重新粘贴"));
    length = std::max(length, named);
    whole += CopyBufferInput_all[page].value_or("");
  }
  if (whole.empty()) return UI_Start::Show_Tip(UI_All::Color_Red + "无法读取，未粘贴数据！");
  Read_Data(0, whole);
}
