#pragma once
#include "engine/core/signal.h"
#include <vector>

// While the game is in the background, the device reminds the player of what has become ready there.
namespace services {
using namespace engine;

// Schedules the reminders when the game is left, and takes them back when the player returns. A subclass has the way to
// the device.
class Notification : public Object {
public:
    // When things become ready: milliseconds of the game's clock.
    class Info : public Object {
    public:
        virtual std::int64_t StaminaIsFullAt() = 0;
        virtual std::int64_t NextDayAt() = 0;
        virtual int UnspentSkillPoints() = 0;
        virtual std::int64_t VendorShopIsRefreshedAt() = 0;
        virtual std::int64_t VodPointIsFullAt() = 0;
        virtual std::int64_t CurrentTimeInMillis() = 0;
        virtual std::int64_t DayInMillis() = 0;
        virtual void SaveListOfNotificationIds(const std::vector<int>& ids) = 0;
    };

    static inline Ref<Notification> instance;

    explicit Notification(Ref<Info> info) : info(std::move(info)) {}
    void SetInfo(Ref<Info> source) { info = std::move(source); }
    void SetDisable(bool on) { disabled = on; }

    void Start();  // the player is here
    void End();    // the player leaves

protected:
    virtual void PerformClearNotifications(const std::vector<int>& ids) = 0;
    virtual int PerformSendNotification(std::int64_t delay, const std::string& title, const std::string& message) = 0;
    virtual int PerformSendRepeatingNotification(std::int64_t delay, std::int64_t period, const std::string& title,
                                                 const std::string& message) = 0;

private:
    void Clear();
    void SendAt(std::int64_t time, const char* name, std::int64_t period = 0);
    void Send(std::int64_t delay, const char* name, std::int64_t period);

    Ref<Info> info;
    std::vector<int> idsOfNotificationInUsed;
    bool disabled = false;
};

class DefaultInfo : public Notification::Info {
public:
    std::int64_t StaminaIsFullAt() override;
    std::int64_t NextDayAt() override;
    int UnspentSkillPoints() override;
    std::int64_t VendorShopIsRefreshedAt() override;
    std::int64_t VodPointIsFullAt() override;
    std::int64_t CurrentTimeInMillis() override;
    std::int64_t DayInMillis() override { return 86400000; }
    void SaveListOfNotificationIds(const std::vector<int>& ids) override;

private:
    std::int64_t In(int seconds) { return CurrentTimeInMillis() + 1000 * std::int64_t(seconds); }
};

// Whatever repeats is posted once: leaving the game posts it again.
class DefaultNotification : public Notification {
public:
    using Notification::Notification;

protected:
    void PerformClearNotifications(const std::vector<int>& ids) override;
    int PerformSendNotification(std::int64_t delay, const std::string& title, const std::string& message) override;
    int PerformSendRepeatingNotification(std::int64_t delay, std::int64_t period, const std::string& title,
                                         const std::string& message) override;
};

// While the feature is closed.
class DisableNotification : public DefaultNotification {
public:
    using DefaultNotification::DefaultNotification;

protected:
    int PerformSendNotification(std::int64_t, const std::string&, const std::string&) override { return -1; }
};

class InitNotificationSystemCmd : public Command {
    void Execute() override;
};

}
