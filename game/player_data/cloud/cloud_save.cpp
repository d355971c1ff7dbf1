/*
 * Writes, deletes and reads back one account record per user id in the database. Saving works on a
 * copy made through JSON, packs its heroes, postfixes its dictionary keys and stores the text.
 * Loading goes the other way: it repairs the raw JSON, parses it, takes the postfixes off, unpacks
 * and then looks for flaws. The two orders mirror each other, so a new step in one needs its
 * counterpart at the matching place in the other.
 */
#include "game/player_data/cloud/cloud_save.h"
#include "engine/core/document.h"
#include "engine/core/guard.h"
#include "game/player_data/cloud/hero_compression.h"
#include "game/player_data/cloud/key_postfix.h"
#include "game/records/progress_data.h"

namespace player_data {

using lobby::NodeProgress;
using lobby::NodeStatus;

static std::string PathOf(const std::string& userId) { return "usersData/" + userId; }

// IsUnanswered recognises these texts by their wording, so the two must change together. An end
// other than Canceled or Faulted gives the empty text.
std::string OutcomeText(const DatabaseAnswer& answer) {
    switch (answer.end) {
        case CallEnd::Canceled: return "Canceled";
        case CallEnd::Faulted:
            return fmt::format("Faulted, exception: {}\n{}\n{}", answer.message, answer.innerMessage,
                               answer.innerTrace);
        default: return "";
    }
}

// Details follow the word in a faulted text, hence the prefix test. The "Append error: " of Save
// gives false here.
bool IsUnanswered(const std::string& outcome) { return outcome == "Canceled" || outcome.starts_with("Faulted"); }

// ---- Saving

static std::string TextToStore(const Ref<UserData>& account) {
    // Packing takes records out of the heroes, so it works on a copy and the caller's account
    // stays whole.
    auto copy = json::To<Ref<UserData>>(json::From(account));
    Guard(LogLevel::Error, "Compress Error", [&] { UserDataCompressOperation().Compress(copy); });
    // The packed texts were made before this step and hold their keys without postfixes. Read
    // therefore takes postfixes off before it unpacks.
    Appender().AppendPostfixToDictionaryKeys(copy);
    return json::From(copy);
}

void FirebaseUserDataSavingOperation::Save(const std::string& userId, const Ref<UserData>& userData,
                                           CloudResult callback) {
    std::string text;
    try {
        text = TextToStore(userData);
    } catch (const std::exception& error) {
        LogException(error, "the account's copy for the cloud");
        return callback(false, "Append error: ");
    }
    database->SetJson(PathOf(userId), text,
                      [=](const DatabaseAnswer& answer) { callback(bool(answer), OutcomeText(answer)); });
}

void FirebaseUserDataDeletingOperation::Delete(const std::string& userId, CloudResult callback) {
    database->Remove(PathOf(userId),
                     [=](const DatabaseAnswer& answer) { callback(bool(answer), OutcomeText(answer)); });
}

// ---- Loading

static Document WithoutSkills(Document skills) {
    for (auto* name : {"activeSkillRuneData", "signatureSkillLevelDatas", "passiveSkillLevelDatas"})
        skills.Set(name, Document::Map());
    return skills;
}

// The dungeons came as a list of nodes, with nothing at the numbers between them.
static Document NodesByKey(const Document& nodes) {
    OrderedMap<Ref<NodeProgress>> byKey;
    for (const Document& node : nodes.Elements()) {
        if (node.IsNone()) continue;
        auto progress = Make<NodeProgress>(node["nodeId"].Whole());
        progress->status = ToEnum<NodeStatus>(node["status"].Text());
        // The key comes from the node's own id, not from its place in the list: id 3 becomes "3_".
        // If an id is repeated, the later node wins.
        byKey[fmt::format("{}_", progress->nodeId)] = progress;
    }
    return Document::From(byKey);
}

static Document Corrected(Document hero) {
    hero.Set("characterSkillData", WithoutSkills(hero["characterSkillData"]));
    for (auto* name : {"pvePresetData", "pvpPresetData"}) {
        Document preset = hero[name];
        preset.Set("skillEquippedData", WithoutSkills(preset["skillEquippedData"]));
        hero.Set(name, preset);
    }
    Document map = hero["worldMapData"];
    if (map["nodeDict"].IsList()) hero.Set("worldMapData", map.Set("nodeDict", NodesByKey(map["nodeDict"])));
    return hero;
}

// Tries the full conversion and drops the result; an empty reference counts as unreadable too.
// Correct leaves a readable hero alone, because the repair costs the skills.
static bool IsReadable(const Document& hero) {
    try {
        return bool(hero.To<Ref<MainCharacterData>>());
    } catch (const std::exception&) {
        return false;
    }
}

std::string FirebaseUserDataLoadingOperation::Correct(const std::string& rawJson) {
    Document account = Document::Parse(rawJson);
    Document::List heroes = account["MainCharacterCollectDatas"].Elements();
    for (Document& hero : heroes)
        if (!IsReadable(hero)) hero = Corrected(hero);
    return account.Set("MainCharacterCollectDatas", heroes).ToJson();
}

Ref<UserData> FirebaseUserDataLoadingOperation::Read(const std::string& rawJson) {
    auto account = json::To<Ref<UserData>>(Correct(rawJson));
    RemovePostfixFromDictionaryKeys(account);
    UserDataDecompressOperation().Decompress(account);
    const std::string flaw = account->FindFlaw();
    // An account without heroes passes even with a flaw. With heroes a flaw raises, and Load
    // reports that as ErrorCode::Unknown.
    if (!account->MainCharacterCollectDatas.empty() && !flaw.empty()) Raise(ErrorKind::BadData, flaw);
    return account;
}

void FirebaseUserDataLoadingOperation::Load(const std::string& userId, Loaded callback) {
    Log("Load userId: {}", userId);
    database->Read(PathOf(userId), [=](const DatabaseAnswer& answer) {
        if (!answer) {
            LogRoutineError("{}", answer.end == CallEnd::Canceled ? "Cancel" : "Faulted");
            return callback(false, OutcomeText(answer), ErrorCode::Unknown, nullptr);
        }
        if (answer.json == "null") {
            Log("no data");
            // The flag is true because the call itself worked; the code tells a new player from a
            // damaged copy.
            return callback(true, "no data", ErrorCode::NotExistedData, nullptr);
        }
        Ref<UserData> account;
        try {
            account = Read(answer.json);
        } catch (const std::exception& error) {
            LogRoutineError("the account's copy can't be used: {}", error.what());
            return callback(true, error.what(), ErrorCode::Unknown, nullptr);
        }
        // This call stands outside the try block, so an exception from the callback isn't taken
        // for a damaged copy, which would call it a second time.
        callback(true, "", ErrorCode::Ok, account);
    });
}

}
