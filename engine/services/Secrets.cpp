/*
 * Keeps texts by name in one JSON object, sealed with a random key that lies beside it. Reading
 * tries the copies of file and key until a pair opens, then makes the other copies equal to it. A
 * change opens the whole object, alters it, and seals and writes it anew; files that no longer
 * open are first renamed with a number. A text found in the plain preferences is erased there only
 * once the sealed files are written.
 */
#include "engine/services/Secrets.h"

#include <sodium.h>

#include "engine/core/Log.h"
#include "engine/json/JsonBuilder.h"
#include "engine/services/Files.h"
#include "engine/services/Preferences.h"

namespace {

/// Each stands on the disk twice, since a single damaged byte makes it worthless.
constexpr std::array<std::string_view, 2> files = {"secrets", "secrets.copy"},
                                          keyFiles = {"secrets.key", "secrets.key.copy"};

std::string RandomBytes(size_t count) {
    std::string bytes(count, '\0');
    randombytes_buf(bytes.data(), bytes.size());
    return bytes;
}

const unsigned char* Raw(const std::string& bytes) { return reinterpret_cast<const unsigned char*>(bytes.data()); }
unsigned char* Raw(std::string& bytes) { return reinterpret_cast<unsigned char*>(bytes.data()); }

struct Opened {
    std::string content, key;
};

/// Opens the secrets; nothing when the key doesn't fit, or either is damaged.
std::optional<Opened> Open(const std::string& sealed, std::string key) {
    // A sealed file is the nonce, the MAC and then the text, so 24 + 16 bytes longer than its
    // content: 42 bytes hold a text of 2. Only the nonce is skipped below, since the call expects
    // the MAC in front of the text.
    constexpr size_t overhead = crypto_secretbox_NONCEBYTES + crypto_secretbox_MACBYTES;
    if (key.size() != crypto_secretbox_KEYBYTES || sealed.size() < overhead) return std::nullopt;
    std::string content(sealed.size() - overhead, '\0');
    if (crypto_secretbox_open_easy(Raw(content), Raw(sealed) + crypto_secretbox_NONCEBYTES,
                                   sealed.size() - crypto_secretbox_NONCEBYTES, Raw(sealed), Raw(key)) != 0)
        return std::nullopt;
    return Opened{std::move(content), std::move(key)};
}

bool WriteTwice(const std::array<std::string_view, 2>& names, const std::string& content) {
    // A missing file differs from any content and so is written. The second copy is touched only
    // once the first is right, so a failure on the first leaves the second as it was.
    for (const std::string_view name : names)
        if (PlayerFiles::Read(name) != content && !PlayerFiles::Write(name, content)) return false;
    return true;
}

/// The first copies that can be opened; the others become like them.
std::optional<Opened> Open() {
    for (const std::string_view file : files) {
        for (const std::string_view keyFile : keyFiles) {
            const std::string sealed = PlayerFiles::Read(file).value_or("");
            std::optional<Opened> opened = Open(sealed, PlayerFiles::Read(keyFile).value_or(""));
            if (!opened) continue;
            WriteTwice(keyFiles, opened->key) && WriteTwice(files, sealed);
            return opened;
        }
    }
    return std::nullopt;
}

bool Exists(std::string_view name) {
    std::error_code error;
    return std::filesystem::exists(PlayerFiles::Path(name), error);
}

std::string Aside(std::string_view name, int number) { return std::string(name) + ".damaged" + std::to_string(number); }

// Counts up to the first free number. Either file is enough, since perhaps only one of the two was
// there to be renamed.
int KeptAside() {
    int number = 0;
    while (Exists(Aside(files[0], number + 1)) || Exists(Aside(files[1], number + 1))) number++;
    return number;
}

/// Keeps damaged files, since somebody may still be able to repair them.
void PutAside() {
    // One number for all four names shows which belong together: secrets.damaged2 goes with
    // secrets.key.damaged2.
    const int number = KeptAside() + 1;
    std::error_code missing;
    for (const auto& names : {files, keyFiles})
        for (const std::string_view name : names)
            std::filesystem::rename(PlayerFiles::Path(name), PlayerFiles::Path(Aside(name, number)), missing);
}

bool Seal(const std::string& content, const std::string& key) {
    // New for each writing, since the key stays the same and a nonce must not serve twice with one
    // key.
    const std::string nonce = RandomBytes(crypto_secretbox_NONCEBYTES);
    std::string sealed(crypto_secretbox_MACBYTES + content.size(), '\0');
    crypto_secretbox_easy(Raw(sealed), Raw(content), content.size(), Raw(nonce), Raw(key));
    // The key comes first: a text sealed with a key that isn't on the disk could never be opened.
    return WriteTwice(keyFiles, key) && WriteTwice(files, nonce + sealed);
}

using Texts = std::initializer_list<std::pair<std::string_view, std::string_view>>;

bool Keep(Texts texts) {
    if (sodium_init() < 0) return false;
    if (!Secrets::Damaged().empty()) PutAside();
    const Opened known = Open().value_or(Opened{"{}", RandomBytes(crypto_secretbox_KEYBYTES)});
    JsonBuilder secrets = Json::Parse(known.content);
    for (const auto& [name, text] : texts) secrets[name] = text;
    return Seal(secrets.Text(), known.key);
}

}  // namespace

std::string Secrets::Text(std::string_view name) {
    const Json known = Json::Parse(Open().value_or(Opened()).content)[name];
    std::string text(known.RawText());
    if (Preferences::Has(name)) {
        // The sealed text wins; the plain one counts only when there is none. If Keep fails, the
        // plain one is still returned and stays in the preferences.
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

std::string Secrets::Damaged() {
    const bool any = Exists(files[0]) || Exists(files[1]);
    if (!any || Open()) return "";
    Log::Error("the secrets can't be opened: the files or their keys are damaged");
    // The number that PutAside takes next: with secrets.damaged1 present, this is
    // secrets.damaged2.
    return Aside(files[0], KeptAside() + 1);
}

void Secrets::DeleteAll() {
    // Counted before the deletions, since KeptAside looks for the very files that the loop
    // removes.
    const int kept = KeptAside();
    for (const auto& names : {files, keyFiles}) {
        for (const std::string_view name : names) {
            PlayerFiles::Delete(name);
            for (int number = 1; number <= kept; number++) PlayerFiles::Delete(Aside(name, number));
        }
    }
}
