#include "engine/codec.h"

#include <openssl/evp.h>

#include <memory>
#include <nlohmann/json.hpp>

namespace engine {
namespace {

using Json = nlohmann::ordered_json;
constexpr int kDeepestJson = 64;

const unsigned char* bytesOf(std::string_view text) { return reinterpret_cast<const unsigned char*>(text.data()); }
unsigned char* bytesOf(std::string& text) { return reinterpret_cast<unsigned char*>(text.data()); }

std::optional<std::string> aes(std::string_view bytes, std::string_view key, bool encrypt) {
  if (key.size() != 16) return std::nullopt;
  const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> cipher(EVP_CIPHER_CTX_new(),
                                                                               EVP_CIPHER_CTX_free);
  std::string result(bytes.size() + 16, 0);
  int size = 0, tail = 0;
  if (!EVP_CipherInit_ex(cipher.get(), EVP_aes_128_ecb(), nullptr, bytesOf(key), nullptr, encrypt) ||
      !EVP_CipherUpdate(cipher.get(), bytesOf(result), &size, bytesOf(bytes), int(bytes.size())) ||
      !EVP_CipherFinal_ex(cipher.get(), bytesOf(result) + size, &tail))
    return std::nullopt;
  return result.substr(0, size + tail);
}

Json jsonOf(const Node& node) {
  if (node.isScalar()) {
    const Json plain = node.quoted ? Json(node.text) : Json::parse(node.text, nullptr, false);
    return plain.is_discarded() ? Json(node.text) : plain;
  }
  Json json = node.isList() ? Json::array() : node.isMap() ? Json::object() : Json();
  for (const Node& item : node.items) (node.isList() ? json.emplace_back() : json[item.key]) = jsonOf(item);
  return json;
}

Node nodeOf(const Json& json) {
  if (json.is_null()) return {};
  if (json.is_string()) return {.kind = Node::Kind::Scalar, .quoted = true, .text = json.get<std::string>()};
  if (json.is_primitive()) return {.kind = Node::Kind::Scalar, .text = json.dump()};
  Node node{.kind = json.is_array() ? Node::Kind::List : Node::Kind::Map};
  for (const auto& item : json.items())
    node.items.emplace_back(nodeOf(item.value())).key = node.isMap() ? item.key() : "";
  return node;
}

}  // namespace

std::string encodeBase64(std::string_view bytes) {
  std::string text((bytes.size() + 2) / 3 * 4 + 1, 0);
  text.resize(EVP_EncodeBlock(bytesOf(text), bytesOf(bytes), int(bytes.size())));
  return text;
}

std::optional<std::string> decodeBase64(std::string_view given) {
  std::string text(given);
  std::erase_if(text, [](char c) { return c == ' ' || c == '\t' || c == '\r' || c == '\n'; });
  const std::size_t padding = text.size() - std::min(text.find('='), text.size());
  if (text.size() % 4 || padding > 2 || (padding && !text.ends_with('='))) return std::nullopt;
  std::string bytes(text.size() / 4 * 3, 0);
  if (EVP_DecodeBlock(bytesOf(bytes), bytesOf(text), int(text.size())) != int(bytes.size())) return std::nullopt;
  return bytes.substr(0, bytes.size() - padding);
}

std::optional<std::string> encryptAes(std::string_view bytes, std::string_view key) { return aes(bytes, key, true); }
std::optional<std::string> decryptAes(std::string_view bytes, std::string_view key) { return aes(bytes, key, false); }

std::string writeJson(const Node& node, bool pretty) {
  return jsonOf(node).dump(pretty ? 4 : -1, ' ', false, Json::error_handler_t::replace);
}

std::optional<Node> parseJson(std::string_view text) {
  bool tooDeep = false;
  const auto watch = [&](int depth, Json::parse_event_t, Json&) { return !(tooDeep |= depth > kDeepestJson); };
  const Json json = Json::parse(text, watch, false);
  return tooDeep || json.is_discarded() ? std::nullopt : std::optional(nodeOf(json));
}

}  // namespace engine
