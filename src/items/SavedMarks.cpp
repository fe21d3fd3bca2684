#include "items/SavedMarks.h"

#include "engine/engine.h"

void SavedMarks::load(int index) {
  text = secure().getText(key, std::string(firstLength, '0'));
  if (index < std::ssize(text)) return;
  while (index >= std::ssize(text)) text.append(500, '0');
  secure().setText(key, text);
}

bool SavedMarks::isSet(int index) {
  if (!isIndex(index)) return false;
  load(index);
  return text[index] != '0';
}

void SavedMarks::set(int index, bool marked) {
  if (!isIndex(index)) return;
  load(index);
  text[index] = marked ? '1' : '0';
  secure().setText(key, text);
}
