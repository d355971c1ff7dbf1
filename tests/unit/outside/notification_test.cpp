/*
 * Tests reminders at both ends: how delays follow from the player's times, and what the desktop's
 * notify-send is finally given. For the first, SetInfo supplies fixed times and Posted records
 * delays instead of posting them. End schedules the reminders and Start clears them.
 */
#include "game/outside/notification.h"
#include "engine/io/files.h"
#include "engine/io/reminders.h"
#include "tests/unit/await.h"
#include "tests/unit/temporary_folder.h"
#include <gtest/gtest.h>
#include <sys/stat.h>

using namespace services;

struct SetInfo : Notification::Info {
    // Times are in milliseconds. Stamina is full exactly now and the vendor's time has passed,
    // while the day and video times lie ahead.
    std::int64_t now = 5000, stamina = 5000, day = 9000, vendor = 4000, video = 6500;
    int skillPoints = 2;
    std::vector<int> saved;
    std::int64_t StaminaIsFullAt() override { return stamina; }
    std::int64_t NextDayAt() override { return day; }
    int UnspentSkillPoints() override { return skillPoints; }
    std::int64_t VendorShopIsRefreshedAt() override { return vendor; }
    std::int64_t VodPointIsFullAt() override { return video; }
    std::int64_t CurrentTimeInMillis() override { return now; }
    std::int64_t DayInMillis() override { return 700; }
    void SaveListOfNotificationIds(const std::vector<int>& ids) override { saved = ids; }
};

struct Posted : Notification {
    using Notification::Notification;
    std::vector<std::int64_t> delays;
    void PerformClearNotifications(const std::vector<int>&) override { delays.clear(); }
    // The running count serves as the id, so the number of saved ids can be checked against the
    // number of delays.
    int PerformSendNotification(std::int64_t delay, const std::string&, const std::string&) override {
        delays.push_back(delay);
        return int(delays.size());
    }
    int PerformSendRepeatingNotification(std::int64_t delay, std::int64_t, const std::string& title,
                                         const std::string& message) override {
        return PerformSendNotification(delay, title, message);
    }
};

TEST(Reminders, TellWhatBecomesReadyWhileThePlayerIsAway) {
    using Delays = std::vector<std::int64_t>;
    auto info = Make<SetInfo>();
    auto reminders = Make<Posted>(info);
    reminders->End();
    // Here 1500 is 6500 - 5000, and 4000 matches 9000 - 5000. Stamina that is full now and two
    // skill points add nothing.
    EXPECT_EQ(reminders->delays, (Delays{4000, 1500, 4000}));
    info->skillPoints = 3;
    info->stamina = 5001;
    reminders->End();  // the game ends after the pause
    // Stamina now adds 5001 - 5000 = 1, and the third skill point adds 700, the length of a day
    // here. Five entries rather than eight show that End clears the earlier reminders before it
    // schedules again.
    EXPECT_EQ(reminders->delays, (Delays{1, 4000, 700, 1500, 4000}));
    EXPECT_EQ(info->saved.size(), 5u);
    reminders->Start();
    EXPECT_TRUE(reminders->delays.empty());
    reminders->SetDisable(true);
    reminders->End();
    EXPECT_TRUE(reminders->delays.empty());
}

TEST(Reminders, ReachTheDesktopWordForWord) {
    TemporaryFolder folder;
    const std::string program = folder.path + "/notify-send", told = folder.path + "/told";
    // The script writes each argument followed by a bar into a side file and then renames it, so
    // the awaited file is complete as soon as it exists.
    files::Write(program, "#!/bin/sh\nprintf '%s|' \"$@\" > " + told + ".part\nmv " + told + ".part " + told + "\n");
    chmod(program.c_str(), 0700);
    const std::string before = getenv("PATH");
    // The folder goes first in PATH, so the script is found before a real notify-send. PATH is put
    // back only after the wait, because the post is delayed.
    setenv("PATH", (folder.path + ":" + before).c_str(), 1);
    reminders::Post(0.01, "$(date)", "-5 'stamina'");
    Await([&] { return files::Exists(told); }, [] {});
    setenv("PATH", before.c_str(), 1);
    // The "--" ends the options, so a message that begins with "-5" is not read as one, and
    // "$(date)" arrives without a shell expanding it.
    EXPECT_EQ(files::Read(told), "--app-name=Lantern Road|--|$(date)|-5 'stamina'|");
}
