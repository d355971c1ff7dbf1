/*
 * Gathers stateless helpers for texts, versions, weighted draws, shot directions, records known by
 * field name, and the device. Bad arguments to the draws and the record lookups raise an error,
 * while an unreadable version is logged and reported through the return value. The draws share
 * gameRandom, so how many numbers a call takes from it affects whatever is drawn next. The
 * internet check answers later through its callback, from a coroutine.
 */
#include "game/ui_services/utils.h"
#include "engine/io/device.h"
#include "engine/core/lists.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/io/web.h"
#include "game/app/build_config.h"
#include <openssl/evp.h>

namespace ui_services::Utils {

// ---- Numbers and texts

std::string NumberQuantityFormat(int number) {
    return number > 999 ? Format("{0:#,#}", number) : std::to_string(number);
}

std::string FirstLetterUpcase(std::string_view text) {
    auto letters = ToLetters(text);
    // Cuts by letters and not by bytes, so a first letter of several bytes stays whole. The empty
    // case has to come first, as there is no first letter to take.
    return letters.empty() ? "" : ToUpper(FromLetters(letters.substr(0, 1))) + ToLower(FromLetters(letters.substr(1)));
}

std::string UppercaseWords(std::string_view value) {
    auto words = Split(ToLower(value), " ");
    for (auto& word : words) word = FirstLetterUpcase(word);
    return Join(words, " ");
}

std::string MD5(std::string_view text) {
    std::array<unsigned char, 16> digest;
    // MD5 yields exactly 16 bytes, which is what the array holds. The call returns 0 when the
    // library cannot provide the digest.
    if (!EVP_Digest(text.data(), text.size(), digest.data(), nullptr, EVP_md5(), nullptr))
        Raise(ErrorKind::NotSupported, "MD5");
    // Two digits for each byte keep leading zeros, so the result has 32 characters in all cases.
    return fmt::format("{:02x}", fmt::join(digest, ""));
}

std::string GetBytes(std::string_view text) {
    std::string bytes;
    // Counts by letter, so "é" becomes one "?"; GetString goes by byte and makes two of its UTF-8
    // form.
    for (char32_t letter : ToLetters(text)) bytes += letter < 128 ? char(letter) : '?';
    return bytes;
}

std::string GetString(std::string_view bytes) {
    std::string text;
    // The byte must be unsigned: as a signed char, values from 128 up would be negative and pass
    // the test.
    for (unsigned char byte : bytes) text += byte < 128 ? char(byte) : '?';
    return text;
}

std::string AppURL() { return "market://details?id=" + device::Package(); }

bool SeparateVersionInfo(std::string_view version, int& prefix, int& major, int& minor, int& patch) {
    // Cleared first, so after a failure the numbers behind the unreadable part are 0, while those
    // before it keep what was read.
    prefix = major = minor = patch = 0;
    auto parts = Split(version, ".");
    int* numbers[] = {&prefix, &major, &minor, &patch};
    for (std::size_t i = 0; i < 4; ++i) {
        // A missing part counts as unreadable, so "1.2.3" fails; parts after the fourth are not
        // looked at.
        auto number = i < parts.size() ? FindNumber<int>(parts[i]) : std::nullopt;
        if (!number) {
            LogError("\"{}\" is no version", version);
            return false;
        }
        *numbers[i] = *number;
    }
    return true;
}

bool IsOlderVersion(std::string_view currentVersion, std::string_view version, bool& error) {
    error = false;
    // An empty version on either side means not older, and is no error.
    if (currentVersion.empty() || version.empty()) return false;
    std::array<int, 4> a, b;
    if (!SeparateVersionInfo(currentVersion, a[0], a[1], a[2], a[3]) ||
        !SeparateVersionInfo(version, b[0], b[1], b[2], b[3]))
        return error = true;
    return a < b;
}

// ---- Chance and directions

int PickRandom(const std::vector<int>& singletons, const std::vector<float>& probabilities) {
    if (singletons.size() != probabilities.size()) Raise(ErrorKind::InvalidOperation, "Dimension mismatches");
    if (singletons.empty()) Raise(ErrorKind::InvalidOperation, "there is nothing to choose from");
    float sum = 0;
    for (float p : probabilities) sum += p;
    // The small margin lets through a sum that float rounding has pushed just above 1. A sum below
    // 1 is allowed.
    if (sum - 1 >= 0.0001f) Raise(ErrorKind::InvalidOperation, "Total of probabilities is bigger than 1");
    float drawn = gameRandom.Value(), bound = 0;
    // Walks the running total up to the drawn number: with 0.2, 0.5, 0.3 and a draw of 0.6 the
    // bounds are 0.2 and 0.7, so the second entry is taken.
    for (std::size_t i = 0; i < singletons.size(); ++i)
        if ((bound += probabilities[i]) >= drawn) return singletons[i];
    // Reached when the draw lies above the total, as 0.8 does for 0.2 and 0.3. The choice then
    // ignores the probabilities and takes a second number from the generator.
    return singletons[std::size_t(gameRandom.Range(0, int(singletons.size())))];
}

static Vector2 Turned(Vector2 ray, float degrees) { return Quaternion::AngleAxis(degrees, {0, 0, 1}) * Vector3(ray); }

std::vector<Vector2> MiddleRaysBetweenTwoRays(Vector2 ray1, Vector2 ray2, int middleCount) {
    // The count includes the two outer rays, which are not returned: 5 rays over 80 degrees give a
    // step of 20 and three results, at 20, 40 and 60 degrees from ray2. The minimum of 2 keeps the
    // divisor above zero and gives an empty list.
    int count = std::max(2, middleCount);
    float step = Angle(ray1, ray2) / float(count - 1);
    std::vector<Vector2> rays;
    // Each ray is turned counter-clockwise from the one before, starting at ray2, so ray1 has to
    // lie on that side of it.
    for (int i = 1; i < count - 1; ++i) rays.push_back(Turned(i == 1 ? ray2 : rays.back(), step));
    return rays;
}

std::vector<Vector2> GenerateSymmetricRaysFollowDirection(Vector2 direction, float angleStep, int rayCount) {
    std::vector<Vector2> rays;
    // Adds pairs outwards, and the direction itself last: 5 rays with a step of 10 come as 10,
    // -10, 20, -20, 0. Halving drops the remainder, so 4 gives the same five.
    for (int i = 1; i <= rayCount / 2; ++i)
        for (float side : {1.0f, -1.0f}) rays.push_back(Turned(direction, side * float(i) * angleStep));
    rays.push_back(direction);
    return rays;
}

// ---- Records, services, the device

std::string LogPropertyValue(const Ref<Object>& object, std::string_view prefix) {
    std::string text = std::string(prefix) + ' ';
    auto* type = object ? Type::Of(*object) : nullptr;
    // With no object, or one of an unregistered class, only the prefix and a space come back.
    if (type)
        for (auto& field : type->fields)
            field.Read(type->fromObject(object.Raw()), [&](const void* value) {
                text += std::string(field.name) + " : " + json::Write(field.type(), value, false) + ", ";
            });
    return text;
}

Document GetPropertyValue(std::string_view property, const Ref<Object>& source) {
    // The source is dereferenced at once, so it must not be null.
    auto* type = Type::Of(*source);
    auto* field = type ? type->Find(property) : nullptr;
    if (!field) Raise(ErrorKind::MissingKey, fmt::format("there is no property {}", property));
    Document found;
    // The value goes through JSON text, which lets a field of any type that can be written come
    // back as a Document.
    field->Read(type->fromObject(source.Raw()),
                [&](const void* value) { found = Document::Parse(json::Write(field->type(), value, false)); });
    return found;
}

Ref<Object> CreateObject(std::string_view nameSpace, std::string_view className) {
    auto name = nameSpace.empty() ? std::string(className) : fmt::format("{}.{}", nameSpace, className);
    auto* type = Type::ByName(name);
    // A registered class that has no maker raises the same error as an unknown name.
    if (!type || !type->make) Raise(ErrorKind::NullArgument, "there is no class " + name);
    return type->make();
}

std::string GetDeviceId() { return device::Identifier(); }

bool IsTester() { return Holds(Assets::Settings<app::BuildConfig>()->deviceTest, GetDeviceId()); }

bool checkPackageAppIsPresent(std::string_view packageName) { return device::IsInstalled(packageName); }
bool HasInstalledFbApp() { return checkPackageAppIsPresent("com.facebook.katana"); }

// Takes its parameters by value, because the coroutine goes on after its caller has returned and
// references could dangle.
static Routine AskAddress(Callback<bool> callback, std::string address) {
    auto request = WebRequest::Get(address);
    co_yield Until([&] { return request->Done(); });
    callback(request->Error().empty());
}
void CheckInternetConnection(Callback<bool> callback, std::string address) {
    app::VORNCoroutiner::StartCoroutine(AskAddress(std::move(callback), std::move(address)));
}

}
