#pragma once
#include "engine/io/realtime_database.h"
#include "game/records/user_data.h"

// An account's copy in the database, at "usersData/" and the id of the player who is signed in.
namespace player_data {

using CloudResult = Callback<bool, std::string>;  // the text is empty on success

enum class ErrorCode { NotExistedData = 0, Unknown, Ok };

class FirebaseUserDataSavingOperation : public Object {
public:
    explicit FirebaseUserDataSavingOperation(Ref<RealtimeDatabase> database) : database(std::move(database)) {}
    void Save(const std::string& userId, const Ref<UserData>& userData, CloudResult callback);

private:
    Ref<RealtimeDatabase> database;
};

class FirebaseUserDataLoadingOperation : public Object {
public:
    using Loaded = Callback<bool, std::string, ErrorCode, Ref<UserData>>;  // only the code tells whether it worked

    explicit FirebaseUserDataLoadingOperation(Ref<RealtimeDatabase> database) : database(std::move(database)) {}
    void Load(const std::string& userId, Loaded callback);

    // Heroes of the first releases can't be read as they stand: they lose their skills, and keep the dungeons they won.
    static std::string Correct(const std::string& rawJson);
    static Ref<UserData> Read(const std::string& rawJson);  // raises unless everything is there

private:
    Ref<RealtimeDatabase> database;
};

class FirebaseUserDataDeletingOperation : public Object {
public:
    explicit FirebaseUserDataDeletingOperation(Ref<RealtimeDatabase> database) : database(std::move(database)) {}
    void Delete(const std::string& userId, CloudResult callback);

private:
    Ref<RealtimeDatabase> database;
};

// "Canceled", "Faulted, exception: …" or nothing: how the database's calls are told of.
std::string OutcomeText(const DatabaseAnswer& answer);
bool IsUnanswered(const std::string& outcome);

}
