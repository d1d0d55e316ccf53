/*
 * Builds the set of reminders from the player's save and hands it to the NotificationManager,
 * which replaces the old schedule with it. CreateReminders runs four groups one after the other:
 * energy, spawners, daily reminders and features. They share one dictionary, in which a later
 * entry with the same key overwrites an earlier one. Daily reminders carry local due times and the
 * other groups UTC, so the UsesLocalTime flag must match the time that is stored.
 * LogUpcomingReminders builds the same set but only logs it.
 */
using Reminders = System.Collections.Generic.Dictionary<string, RibbonRoom.ScheduledReminder>;

namespace RibbonRoom;

/// <summary>
/// Decides which reminders the player gets while the game is not in use. Each time the game is paused, all reminders are replaced.
/// </summary>
public static class ReminderPlanner
{
    private const int MaxEnergyForReminder = 24;
    private const int DaysWithDailyReminder = 30;
    private const int DailyReminderHour = 18;

    /// <summary>
    /// The order matters only for ties: if two sets refill at the same moment, the earlier entry is
    /// used.
    /// </summary>
    private static readonly (int SetID, string TextKey)[] SpawnersWithReminder =
    [
        (ItemSetIDs.MakeUpBag, "key_notif_makeupready"),
        (ItemSetIDs.SportsBag, "key_notif_sportbag"),
        (ItemSetIDs.Bathroom, "key_notif_bathcabinet"),
        (ItemSetIDs.WishingTree, "key_notif_christmas"),
        (ItemSetIDs.SewingBox, "key_notif_sewingbox"),
        (ItemSetIDs.TokenPouch, "key_notif_tokenpouch"),
    ];

    /// <param name="usesTestDelay">True if all reminders should appear after a few seconds, for testers.</param>
    public static void ScheduleReminders(bool usesTestDelay)
    {
        // Returning here or at the next check leaves the existing schedule as it is.
        if (!CurrentGame.IsRemoteConfigActivated)
        {
            LogManager.LogWarningAlways("Schecule notifications not performed since Vesk Features not Activated!");
            return;
        }
        if (CurrentGame.Player is not { } player)
            return;
        // When the player has turned notifications off, the empty set is still passed on, because
        // that is what cancels the reminders scheduled earlier.
        var reminders = player.Settings.IsNotificationDisabled ? [] : CreateReminders(player);
        PlatformServices.Current.NotificationManager.ReplaceScheduledNotifications(reminders, usesTestDelay);
        LogManager.Log("Notifications scheduled. Total count: " + reminders.Count);
    }

    /// <summary>Logs the reminders that would be scheduled if the game were paused now, for testers.</summary>
    public static void LogUpcomingReminders()
    {
        if (CurrentGame.Player is not { } player)
            return;
        var reminders = CreateReminders(player);
        var utcNow = DateUtils.GetUtcNow();
        var localNow = DateUtils.ToLocalTime(utcNow);
        // Each due time is compared with the clock of its own kind. At UTC+2, a reminder for 18:00
        // local time would otherwise still count as upcoming at 19:00 local time, which is 17:00
        // UTC.
        var upcoming = reminders.Where(entry => entry.Value.DueTime > (entry.Value.Reminder.UsesLocalTime ? localNow : utcNow));
        var descriptions = upcoming.Select(entry =>
            $"Key: {entry.Key}\n{entry.Value.Reminder.Title}\n{entry.Value.Reminder.Text}\n------------\n"
        );
        LogManager.LogDebug($"Notification Log\n{string.Concat(descriptions)}Notifications scheduled. Total count: {reminders.Count}");
    }

    private static Reminders CreateReminders(PlayerSave player)
    {
        var reminders = new Reminders();
        AddOrLogFailure("energy refill", AddEnergyReminder);
        AddOrLogFailure("refill", AddSpawnerReminder);
        AddOrLogFailure("daily", AddDailyReminders);
        AddOrLogFailure("feature", AddFeatureReminders);
        return reminders;

        // Each group has its own try block, so a failure in one does not cost the player the
        // others. What the failed group added before the exception stays in the set.
        void AddOrLogFailure(string group, Action<Reminders, PlayerSave> add)
        {
            try
            {
                add(reminders, player);
            }
            catch (Exception e)
            {
                LogManager.LogFailedAction($"Notifications schedule failed for {group}. Message", e);
            }
        }
    }

    private static void AddEnergyReminder(Reminders reminders, PlayerSave player)
    {
        // Energy of exactly 24 still gets a reminder.
        if (player.User.Energy > MaxEnergyForReminder)
            return;
        var max = CurrentGame.MainBoardData.GetMaxEnergy();
        // The cast comes before the division, since integer division would give 0 for any partly
        // filled energy. With a maximum of 80, energy of 20 and a fill time of 8000 seconds, the
        // share is 0.75 and the reminder is due in 6000 seconds.
        float missingShare = (float)(max - player.User.Energy) / max;
        var secondsUntilFull = (int)(missingShare * CurrentGame.MainBoardData.TotalEnergyFillTime);
        var reminder = new Reminder(
            "EnergyRefill",
            GetText("key_notif_timeto_play_now") + " 🎮🎮🎮",
            "⚡⚡⚡⚡⚡:\uFE0F " + GetText("key_notif_energy_full")
        );
        reminders[reminder.Name] = new(reminder, DateUtils.GetUtcNow().AddSeconds(secondsUntilFull));
    }

    /// <summary>
    /// Adds a reminder for the time when an empty spawner is full again. Item sets with a spawner on the board that is not empty are
    /// ignored. Of the remaining spawners, the one that will be full first is used.
    /// </summary>
    private static void AddSpawnerReminder(Reminders reminders, PlayerSave player)
    {
        (int SetID, string TextKey)? firstSet = null;
        long firstRefillTime = long.MaxValue;
        foreach (var candidate in SpawnersWithReminder)
        {
            // Null means that the set has no refill to wait for. The strict comparison keeps the
            // earlier candidate on a tie.
            if (FindRefillTimeIfAllSpawnersAreEmpty(player, candidate.SetID) is { } refillTime && refillTime < firstRefillTime)
            {
                firstSet = candidate;
                firstRefillTime = refillTime;
            }
        }
        if (firstSet is not { } set)
            return;
        var reminder = new Reminder(
            "SpawnerRefillSet" + set.SetID,
            GetText("key_notif_spawner_full") + " 🎉🎉🎉🎉",
            GetText(set.TextKey) + " 🎮🎮🎮🎮"
        );
        reminders[reminder.Name] = new(reminder, DateUtils.FromUnixMilliseconds(firstRefillTime));
    }

    /// <summary>
    /// Returns the time when the first spawner of this item set will be full again. Returns null if the board has no spawner of this set,
    /// or if one of them is not empty.
    /// </summary>
    private static long? FindRefillTimeIfAllSpawnersAreEmpty(PlayerSave player, int itemSetId)
    {
        long? firstRefillTime = null;
        // Positions without an item are dropped here too, because a null SetID never equals the
        // given id.
        foreach (var item in player.Positions.Select(position => position.Item).Where(item => item?.SetID == itemSetId))
        {
            // Items of the set that are not tap spawners neither count as empty nor prevent the
            // reminder.
            if (CurrentGame.MainBoardData.GetItemData(item.ToItemInfo()) is not TapSpawnerBoardItem spawner)
                continue;
            // One spawner that can still be used is enough to make a reminder for the whole set
            // pointless.
            if (item!.SpawnerState != SpawnerState.NO_CAPACITY)
                return null;
            // The spawner first finishes charging and then grows to its big capacity, so both
            // times are added. A finish at 1,000,000 ms with 60,000 ms of growth gives 1,060,000;
            // a negative growth time adds nothing.
            var refillTime = item.ChargingFinishAtTick + Math.Max(0, spawner.GetMsToRechargeFromSmallToBigCapacity());
            if (firstRefillTime is null || refillTime < firstRefillTime)
                firstRefillTime = refillTime;
        }
        return firstRefillTime;
    }

    private static void AddDailyReminders(Reminders reminders, PlayerSave player)
    {
        // The calendar sends reminders only from the player level at which the prize wheel becomes available.
        var hasReachedPrizeWheelLevel = player.User.Level >= PrizeWheelFeature.RemoteConfig.Value.Level;
        var canRemindOfCalendar = hasReachedPrizeWheelLevel && !RemoteFeatures.CheckInCalendarSwitch.Value.Disabled;
        // Starts at 1, so the first daily reminder is tomorrow's, even if the game is paused
        // before 18:00 today.
        for (var day = 1; day <= DaysWithDailyReminder; day++)
        {
            var dueTime = DateUtils.GetStartOfToday(useUTC: false).AddDays(day).AddHours(DailyReminderHour);
            // These days get the reengagement reminder instead of the weekday one, so there is
            // never more than one a day. Days 7, 14 and 28 fall on today's weekday: if today is
            // Monday, those Mondays lose their usual text.
            var isReengagementDay = day is 3 or 7 or 14 or 28;
            if (isReengagementDay)
                AddReengagementReminder(reminders, day, dueTime);
            else
                AddWeekdayReminder(reminders, dueTime, canRemindOfCalendar);
        }
    }

    private static void AddReengagementReminder(Reminders reminders, int day, DateTime dueTime)
    {
        var channel = day == 3 ? NotificationManager.LowPriorityChannelID : NotificationManager.HighPriorityChannelID;
        var title = "🎨🎨 " + GetText("key_notif_help_orlen");
        AddReminderInLocalTime(reminders, "Reengagement" + day, title, GetText("key_notif_play_now") + " 🎮🎮🎮🎮", dueTime, channel);
    }

    private static void AddWeekdayReminder(Reminders reminders, DateTime dueTime, bool canRemindOfCalendar)
    {
        // The underscores keep the keys apart: without them, day 1 of month 11 and day 11 of month
        // 1 would both begin with 111.
        var date = $"{dueTime.Day}_{dueTime.Month}_{dueTime.Year}";
        // The pattern does not match null, so Tuesday, Thursday and Saturday go on to the
        // calendar. If the calendar may not remind, those days get nothing.
        if (GetWeekdayTexts(dueTime.DayOfWeek) is var (weekdayTitle, weekdayText))
            AddReminderInLocalTime(reminders, "Daily_" + date, weekdayTitle, weekdayText, dueTime);
        else if (canRemindOfCalendar)
        {
            var title = "🎁 " + GetText("key_notif_calendar_title");
            AddReminderInLocalTime(reminders, "Calendar_" + date, title, "📅 " + GetText("key_notif_calendar_text"), dueTime);
        }
    }

    /// <summary>
    /// The due time is already local, and the flag set here keeps ReplaceScheduledNotifications
    /// from converting it again. An empty channel ends up as the one with low priority.
    /// </summary>
    private static void AddReminderInLocalTime(
        Reminders reminders,
        string name,
        string title,
        string text,
        DateTime dueTime,
        string channel = ""
    ) => reminders[name] = new(new(name, title, text, UsesLocalTime: true), dueTime, channel);

    /// <summary>Returns the texts of the daily reminder, or null on the days when the reward calendar sends its own reminder.</summary>
    private static (string Title, string Text)? GetWeekdayTexts(DayOfWeek day) =>
        day switch
        {
            DayOfWeek.Monday => (GetText("key_notif_break") + " ☕🍰", GetText("key_notif_comeandplay")),
            DayOfWeek.Wednesday => (GetText("key_notif_ready_break") + " ☕🧁", GetText("key_notif_lets_play")),
            DayOfWeek.Friday => (GetText("key_notif_beat_levels"), GetText("key_notif_comeandplay") + " 🔥🔥🔥"),
            DayOfWeek.Sunday => (GetText("key_notif_clients_wait"), GetText("key_notif_perfect_makeover") + " 👩\u200D🦰👩\u200D🦱👩"),
            _ => null,
        };

    private static void AddFeatureReminders(Reminders reminders, PlayerSave player)
    {
        if (CurrentGame.Features is not { } features)
            return;
        // If one feature throws, the features after it are skipped as well, because the whole loop
        // belongs to one group.
        foreach (var feature in features.GetHandlers<ISystemNotificationHandler>())
        foreach (var (index, notification) in feature.GetNotifications().Index())
        {
            // The integer division drops the part below a second, so 1999 ms becomes 1 second.
            var dueTime = DateUtils.FromUnixSeconds(notification.TimeMs / 1000);
            bool hasText = !string.IsNullOrWhiteSpace(notification.Title) && !string.IsNullOrWhiteSpace(notification.Text);
            // The index counts rejected notifications too: if the first has no text, the second
            // still gets the prefix with 1. The reminder's name is the prefix alone, so a click
            // reports the feature and not the index. Past times are rejected here already, so the
            // test delay cannot bring them back.
            if (hasText && dueTime > DateUtils.GetUtcNow())
                reminders[feature.NotificationKeyPrefix + index] = new(
                    new(feature.NotificationKeyPrefix, notification.Title, notification.Text, UsesLocalTime: false, IsDroppedIfLate: true),
                    dueTime
                );
        }
    }

    private static string GetText(string textKey) => Localizer.GetText(textKey);
}
