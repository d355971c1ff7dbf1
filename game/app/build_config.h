#pragma once
#include "engine/core/describe.h"

namespace app {
using namespace engine;

ENUM(LoadAssetsMode, Resources = 0, Bundle)

// The settings of this build.
class BuildConfig : public Object {
    RECORD(BuildConfig)
    FIELD(bool, isBuildDev) = false;            // see IsDevelopment
    FIELD(std::string, countryServiceAddress);  // without it the device's clock serves
    FIELD(std::string, timeServiceAddress);     // without it the device's clock serves
    FIELD(std::string, timeServiceKey);
    FIELD(std::string, backendAddress);           // of a lantern_server; without one the game serves itself
    FIELD(std::vector<std::string>, deviceTest);  // the identifiers of testers' devices
    FIELD(std::string, guestDomain);              // of the e-mail addresses under which guests have accounts
    FIELD(std::string, guestPassword);            // all of theirs; the service lets only a guest's own device in
    FIELD(LoadAssetsMode, loadAssetsMode) = LoadAssetsMode::Resources;  // Bundle: the listed bundles are fetched first

    // A development build begins in the developers' scene. Keys that grant or cheat ask this first.
    static bool IsDevelopment();
    // Makes this run one, before the first scene. It keeps its saves and settings in a folder of its own, so whatever
    // is tried there leaves the player's alone.
    static void BeginDevelopment();
};

// The developers' switches.
class DevTools : public Object {
    RECORD(DevTools)
    FIELD(bool, enableTimeOffset) = false;
    FIELD(int, offsetDays) = 0;
    FIELD(int, offsetHours) = 0;
    FIELD(int, offsetMinutes) = 0;
    FIELD(int, offsetSeconds) = 0;
    FIELD(bool, overrideSceneStart) = false;
    FIELD(std::string, sceneStart);
    FIELD(std::string, pvpLeftData);  // the two heroes of the duel's test scene, as JSON
    FIELD(std::string, pvpRightData);

    // Carried along; nothing reads them.
    FIELD(bool, disableBundleNotify) = false;
    FIELD(bool, overrideLevelInit) = false;
    FIELD(bool, disableLoadConfigDynamic) = false;
    FIELD(bool, overrideSeasonId) = false;
    FIELD(bool, disableRemoteFirebaseConfig) = false;
    FIELD(bool, disableCachedFirebaseConfig) = false;
    FIELD(int, levelInit) = 0;
    FIELD(int, seasonId) = 1;
    FIELD(std::string, environment);
    FIELD(std::string, database);
    FIELD(std::string, cloudFunction);
};

}
