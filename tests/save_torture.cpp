// Kills a writing game at random moments. Every start afterwards must find a whole save, none older than the last
// finished write.
//     save_torture [writes]
#include "game/player_data/save_controller.h"
#include "game/records/items/hero_skills.h"
#include "game/records/items/inventory.h"
#include "game/records/progress_data.h"
#include "game/records/user_data.h"
#include "tests/unit/temporary_folder.h"
#include <csignal>
#include <fmt/core.h>
#include <random>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

using namespace player_data;

// Parent and child share one int that holds the number of the last finished save. In each round
// the parent forks a child that loads and saves without end, waits for a finished save, kills the
// child after a random delay, then loads the save itself and compares. The rounds go on until the
// number found reaches the wanted count of writes.
static constexpr int itemsOfHero = 50;

static Ref<UserData> NewPlayer() {
    auto account = Make<UserData>()->InitData();
    auto hero = Make<MainCharacterData>();
    hero->inventoryData = Make<items::InventoryData>();
    hero->_characterEquippedEquipmentData = Make<items::CharacterEquippedEquipmentData>();
    hero->characterSkillData = Make<items::CharacterSkillData>();
    hero->worldMapData = Make<lobby::WorldMapData>();
    for (int i = 1; i <= itemsOfHero; ++i)
        hero->inventoryData->equipmentCollectDatas[std::to_string(i)] =
            Make<items::EquipmentCollectData>(Make<items::EquipmentConfigId>(), i);
    account->AddCharacter(hero);
    account->SetSelectCharacter(hero->id);
    return account;
}

// Loads as a start does, and writes until it is killed. Each save carries its number as the hero's experience.
[[noreturn]] static void Play(volatile int* finished) {
    auto saves = Make<SaveAndLoadDataController>();
    // Numbering goes on from the save that was found, so it grows across kills.
    auto account = saves->HasUserData() ? saves->LoadUserData() : NewPlayer();
    saves->SetTarget(account);
    saves->SetValidated();
    for (auto hero = account->GetCurrentCharacterData();;) {
        ++hero->exp;
        // The number is shared only after the save returns. A kill between the two can leave save
        // 8 on disk with 7 noted, which main accepts; the other order would report a loss that
        // never happened.
        saves->ForceSave();
        *finished = hero->exp;
        saves->OnSimTime(1000);
    }
}

// It stays to be waited for.
static bool HasEnded(pid_t game) {
    siginfo_t end{};
    // WNOWAIT leaves the child to the waitpid in main. With WNOHANG, si_pid stays 0 while it runs.
    return waitid(P_PID, id_t(game), &end, WEXITED | WNOHANG | WNOWAIT) != 0 || end.si_pid != 0;
}

int main(int count, char** arguments) {
    const int writes = count > 1 ? std::atoi(arguments[1]) : 2000;
    TemporaryFolder folder;
    auto* finished = static_cast<volatile int*>(
        mmap(nullptr, sizeof(int), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0));
    std::mt19937 random(std::random_device{}());
    int kills = 0, saved = 0;
    for (; saved < writes; ++kills) {
        // Waiting for a change from this value gives each child at least one finished save, so the
        // count grows and the loop ends.
        const int before = *finished;
        pid_t game = fork();
        if (game == 0) Play(finished);
        while (*finished == before && !HasEnded(game)) usleep(200);
        usleep(random() % 50'000);
        // Play never returns, so a child that is gone here has failed.
        if (HasEnded(game)) {
            fmt::print("after {} kills: the game has ended by itself\n", kills);
            return 1;
        }
        kill(game, SIGKILL);
        // The child must be gone before the save is read, or it could still be writing.
        waitpid(game, nullptr, 0);
        try {
            auto account = Make<SaveAndLoadDataController>()->LoadUserData();
            auto hero = account->GetCurrentCharacterData();
            saved = hero->exp;
            if (saved < *finished)
                Raise(ErrorKind::BadData, fmt::format("save {} was finished, but {} was found", *finished, saved));
            if (hero->inventoryData->equipmentCollectDatas.size() != itemsOfHero)
                Raise(ErrorKind::BadData, "items are missing");
        } catch (const std::exception& error) {
            fmt::print("after {} kills: {}\n", kills + 1, error.what());
            return 1;
        }
    }
    fmt::print("{} writes, {} kills: every start found the last save\n", saved, kills);
}
