/*
 * Converts between raw bytes and Base64, AES-encrypted bytes, and JSON text held as a tree of
 * Node. Both AES directions share one routine. JSON is written by turning the tree into a library
 * value and dumping it, but it is read through parser events that build the tree directly, so the
 * limits apply while the text is still being parsed. Input that cannot be decoded gives nullopt
 * and never a partial result.
 */
#include "engine/codec.h"

#include <openssl/evp.h>

#include <algorithm>
#include <memory>
#include <nlohmann/json.hpp>
#include <utility>

namespace engine {
namespace {

using Json = nlohmann::ordered_json;
constexpr std::size_t kDeepestJson = 64, kMostJsonValues = 50'000;

const unsigned char* bytesOf(std::string_view text) { return reinterpret_cast<const unsigned char*>(text.data()); }
unsigned char* bytesOf(std::string& text) { return reinterpret_cast<unsigned char*>(text.data()); }

std::optional<std::string> aes(std::string_view bytes, std::string_view key, bool encrypt) {
  if (key.size() != 16) return std::nullopt;
  const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> cipher(EVP_CIPHER_CTX_new(),
                                                                               EVP_CIPHER_CTX_free);
  // Padding adds 1 to 16 bytes when encrypting: 16 bytes become 32, and 5 become 16. The spare 16
  // bytes cover this, and the true length is cut out at the end.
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
    // Unquoted text is tried as JSON, so 12 becomes a number and true a boolean, while text that
    // does not parse becomes a string. A quoted "12" stays a string.
    const Json plain = node.quoted ? Json(node.text) : Json::parse(node.text, nullptr, false);
    return plain.is_discarded() ? Json(node.text) : plain;
  }
  Json json = node.isList() ? Json::array() : node.isMap() ? Json::object() : Json();
  // In a map that repeats a key, the later value replaces the earlier one.
  for (const Node& item : node.items) (node.isList() ? json.emplace_back() : json[item.key]) = jsonOf(item);
  return json;
}

// Builds the tree while the text is read, and gives up as soon as it is too deep or too large. Numbers keep their
// spelling, so that each is rounded once, by whoever knows its type.
class JsonReader : public Json::json_sax_t {
 public:
  Node root;

  bool null() override { return add({}); }
  bool boolean(bool value) override { return word(value ? "true" : "false"); }
  bool number_integer(number_integer_t value) override { return word(std::to_string(value)); }
  bool number_unsigned(number_unsigned_t value) override { return word(std::to_string(value)); }
  bool number_float(number_float_t, const std::string& text) override { return word(text); }
  bool string(std::string& text) override { return add({.kind = Node::Kind::Scalar, .quoted = true, .text = text}); }
  bool binary(binary_t&) override { return false; }
  bool key(std::string& name) override { return key_ = name, true; }
  bool start_object(std::size_t) override { return open(Node::Kind::Map); }
  bool start_array(std::size_t) override { return open(Node::Kind::List); }
  bool end_object() override { return open_.pop_back(), true; }
  bool end_array() override { return open_.pop_back(), true; }
  bool parse_error(std::size_t, const std::string&, const Json::exception&) override { return false; }

 private:
  // Hangs a node under the innermost open container, or makes it the root. Null means that the
  // limit is passed, and as a false result it stops the parser. The key is used up here, so that
  // list items after it have none.
  Node* add(Node node) {
    if (++values_ > kMostJsonValues) return nullptr;
    node.key = std::exchange(key_, {});
    return open_.empty() ? &(root = std::move(node)) : &open_.back()->items.emplace_back(std::move(node));
  }
  bool word(const std::string& text) { return add({.kind = Node::Kind::Scalar, .text = text}); }
  // Depth 64 still passes and 65 stops the parser.
  bool open(Node::Kind kind) { return open_.emplace_back(add({.kind = kind})) && open_.size() <= kDeepestJson; }

  // The path from the root to the innermost open container. The pointers hold because only the
  // last one's items grow, and the items already in there are closed.
  std::vector<Node*> open_;
  std::string key_;
  std::size_t values_ = 0;
};

}  // namespace

std::string encodeBase64(std::string_view bytes) {
  // The extra byte is for the terminating zero that EVP_EncodeBlock writes, and resize drops it
  // again. For 4 bytes this reserves 9 and keeps 8.
  std::string text((bytes.size() + 2) / 3 * 4 + 1, 0);
  text.resize(EVP_EncodeBlock(bytesOf(text), bytesOf(bytes), int(bytes.size())));
  return text;
}

std::optional<std::string> decodeBase64(std::string_view given) {
  std::string text(given);
  std::erase_if(text, [](char c) { return c == ' ' || c == '\t' || c == '\r' || c == '\n'; });
  // Counts from the first '=' to the end, and gives 0 when there is none. "AB=C" yields 2 but does
  // not end in '=', so it is turned down.
  const std::size_t padding = text.size() - std::min(text.find('='), text.size());
  if (text.size() % 4 || padding > 2 || (padding && !text.ends_with('='))) return std::nullopt;
  std::string bytes(text.size() / 4 * 3, 0);
  if (EVP_DecodeBlock(bytesOf(bytes), bytesOf(text), int(text.size())) != int(bytes.size())) return std::nullopt;
  // The decoder turns padding into zero bytes and counts them, so they are cut off here: "QQ=="
  // decodes to 3 bytes, of which 1 stays.
  return bytes.substr(0, bytes.size() - padding);
}

std::optional<std::string> encryptAes(std::string_view bytes, std::string_view key) { return aes(bytes, key, true); }
std::optional<std::string> decryptAes(std::string_view bytes, std::string_view key) { return aes(bytes, key, false); }

std::string writeJson(const Node& node, bool pretty) {
  // Invalid UTF-8 is written as the replacement character, where the default handler would throw.
  return jsonOf(node).dump(pretty ? 4 : -1, ' ', false, Json::error_handler_t::replace);
}

std::optional<Node> parseJson(std::string_view text) {
  JsonReader reader;
  if (text.find('\0') != text.npos) return std::nullopt;  // the parser would take it for the end
  return Json::sax_parse(text, &reader) ? std::optional(std::move(reader.root)) : std::nullopt;
}

}  // namespace engine
