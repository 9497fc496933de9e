#include "engine/services/Secrets.h"

#include <sodium.h>

#include "engine/core/Log.h"
#include "engine/json/JsonBuilder.h"
#include "engine/services/Files.h"
#include "engine/services/Preferences.h"

namespace {

constexpr std::string_view file = "secrets", keyFile = "secrets.key";

std::string RandomBytes(size_t count) {
    std::string bytes(count, '\0');
    randombytes_buf(bytes.data(), bytes.size());
    return bytes;
}

const unsigned char* Raw(const std::string& bytes) { return reinterpret_cast<const unsigned char*>(bytes.data()); }
unsigned char* Raw(std::string& bytes) { return reinterpret_cast<unsigned char*>(bytes.data()); }

/// Nothing as long as there is no key, or none that could be one.
std::string Key() {
    const std::string key = PlayerFiles::Read(keyFile).value_or("");
    return key.size() == crypto_secretbox_KEYBYTES ? key : "";
}

Json Open() {
    const std::optional<std::string> sealed = PlayerFiles::Read(file);
    if (!sealed) return {};
    const std::string key = Key();
    constexpr size_t overhead = crypto_secretbox_NONCEBYTES + crypto_secretbox_MACBYTES;
    if (!key.empty() && sealed->size() >= overhead) {
        std::string content(sealed->size() - overhead, '\0');
        if (crypto_secretbox_open_easy(Raw(content), Raw(*sealed) + crypto_secretbox_NONCEBYTES,
                                       sealed->size() - crypto_secretbox_NONCEBYTES, Raw(*sealed), Raw(key)) == 0) {
            return Json::Parse(std::move(content));
        }
    }
    Log::Error("the secrets can't be opened: the file or its key is damaged");
    return {};
}

bool Seal(const std::string& content) {
    std::string key = Key();
    if (key.empty()) {
        key = RandomBytes(crypto_secretbox_KEYBYTES);
        if (!PlayerFiles::Write(keyFile, key)) return false;
    }
    const std::string nonce = RandomBytes(crypto_secretbox_NONCEBYTES);
    std::string sealed(crypto_secretbox_MACBYTES + content.size(), '\0');
    crypto_secretbox_easy(Raw(sealed), Raw(content), content.size(), Raw(nonce), Raw(key));
    return PlayerFiles::Write(file, nonce + sealed);
}

using Texts = std::initializer_list<std::pair<std::string_view, std::string_view>>;

bool Keep(Texts texts) {
    if (sodium_init() < 0) return false;
    JsonBuilder secrets = Open();
    for (const auto& [name, text] : texts) secrets[name] = text;
    return Seal(secrets.Text());
}

}  // namespace

std::string Secrets::Text(std::string_view name) {
    const Json known = Open()[name];
    std::string text(known.RawText());
    if (Preferences::Has(name)) {
        if (!known) text = Preferences::Text(name);
        if (known || Keep({{name, text}})) Preferences::Erase(name);
    }
    return text;
}

void Secrets::Set(Texts texts) {
    if (!Keep(texts)) return;
    for (const auto& [name, text] : texts)
        if (Preferences::Has(name)) Preferences::Erase(name);
}

void Secrets::DeleteAll() {
    PlayerFiles::Delete(file);
    PlayerFiles::Delete(keyFile);
}
