#pragma once
// What an exported save is made of: JSON records, AES and Base64.
#include <optional>
#include <string>
#include <string_view>

#include "engine/fields.h"

namespace engine {

std::string encodeBase64(std::string_view bytes);
std::optional<std::string> decodeBase64(std::string_view text);

// AES-128 in ECB mode with PKCS7 padding; none for a key that is not 16 bytes long or for bad padding.
std::optional<std::string> encryptAes(std::string_view bytes, std::string_view key);
std::optional<std::string> decryptAes(std::string_view bytes, std::string_view key);

std::string writeJson(const Node&, bool pretty);
// Strict JSON in valid UTF-8, of at most 50,000 values and 64 levels; the time it takes grows with its length alone.
std::optional<Node> parseJson(std::string_view);

// A record's fields in the order of its list.
template <class T>
std::string toJson(T& record, bool pretty = false) {
  return writeJson(Fields::dump(record), pretty);
}

// Fields that the text lacks keep their values, and those that the record lacks are passed over.
template <class T>
bool fromJson(std::string_view text, T& record) {
  const std::optional<Node> node = parseJson(text);
  if (!node || !node->isMap()) return false;
  try {
    T changed = record;
    Fields::read(*node, changed);
    record = std::move(changed);
    return true;
  } catch (const DataError&) {
    return false;
  }
}

}  // namespace engine
