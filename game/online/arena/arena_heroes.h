#pragma once
#include "game/app/service.h"
#include "game/online/backend/hero_upload.h"
#include "game/records/arena_data.h"
#include <map>

namespace online {

class ArenaUserInfo : public Object {
public:
    Ref<player_data::MainCharacterData> MainCharacterData;
    Ref<online::UserSeasonProgress> UserSeasonProgress;
};

// The heroes of other players that were looked at, until new leaderboards come: these may show others by now.
class CacheMainCharacterDataManager : public Object {
public:
    Ref<ArenaUserInfo> GetMainCharacterData(const std::string& userId) const {  // or none
        auto found = dict.find(userId);
        return found == dict.end() ? nullptr : found->second;
    }
    void CacheMainCharacterData(const std::string& userId, const Ref<ArenaUserInfo>& info) {
        dict.emplace(userId, info);
    }
    void Forget() { dict.clear(); }

private:
    std::map<std::string, Ref<ArenaUserInfo>> dict;
};

class AutoSaveArenaCharacterData : public AutoSaveCharacterData {
protected:
    Ref<MainCharacterDataStorage> Storage() const override {
        return Make<MainCharacterDataStorage>(RealtimeDatabase::At());
    }
    void OnSaved() override { app::Service::Get<CacheMainCharacterDataManager>()->Forget(); }  // this hero may be in it
};

}
