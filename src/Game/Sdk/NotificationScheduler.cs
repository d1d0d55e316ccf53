/*
 * Builds a set of reminders from the player's current state and hands it to NotificationManager as
 * a whole. Collect fills one dictionary in four steps: the energy refill, one spawner refill, the
 * evenings of the coming days and the reminders of the game's features. The key is the reminder's
 * name, so a later entry with the same name replaces the earlier one. LogNotifications runs the
 * same collection but only writes it to the log.
 */
using Reminders = System.Collections.Generic.Dictionary<string, RibbonRoom.NotificationItemScheduled>;

namespace RibbonRoom;

/// <summary>Decides what the player is reminded of while away. Each pause replaces the whole set.</summary>
public static class NotificationScheduler
{
    private const int LowEnergy = 24;
    private const int DaysAhead = 30;
    private const int EveningHour = 18;

    /// <summary>
    /// The order decides ties: if two sets are full again at the same moment, the one listed first
    /// gets the reminder.
    /// </summary>
    private static readonly (int SetID, string TextKey)[] WatchedSpawners =
    [
        (ItemSetIDs.MakeUpBag, "key_notif_makeupready"),
        (ItemSetIDs.SportsBag, "key_notif_sportbag"),
        (ItemSetIDs.Bathroom, "key_notif_bathcabinet"),
        (ItemSetIDs.WishingTree, "key_notif_christmas"),
        (ItemSetIDs.SewingBox, "key_notif_sewingbox"),
        (ItemSetIDs.TokenPouch, "key_notif_tokenpouch"),
    ];

    /// <param name="immediate">For testers: everything comes in a few seconds.</param>
    public static void ScheduleNotifications(bool immediate)
    {
        // AddEvenings reads remote settings, so nothing is collected before they are activated.
        // The reminders set earlier are left as they are in that case.
        if (!ConfigClient.FeaturesActivated)
        {
            LogManager.LogWarningToAll("Schecule notifications not performed since Vesk Features not Activated!");
            return;
        }
        if (CurrentGame.Player is not { } player)
            return;
        // With notifications turned off, an empty set is still passed on instead of returning
        // early, because the call is what replaces the earlier reminders.
        var reminders = player.Settings.IsNotificationDisabled ? [] : Collect(player);
        NotificationManager.Instance.SetNotifications(reminders, immediate);
        LogManager.Log("Notifications scheduled. Total count: " + reminders.Count);
    }

    /// <summary>For testers: what a pause would schedule now.</summary>
    public static void LogNotifications()
    {
        if (CurrentGame.Player is not { } player)
            return;
        var (reminders, now) = (Collect(player), DateUtils.ReturnCurrentDate());
        // Reminders with PreventConvertToLocal hold a local time, so they are compared with the
        // local time, and the others with the unconverted one. Mixing the two would shift the
        // comparison by the time zone's offset.
        var coming = reminders.Where(entry =>
            entry.Value.ScheduleAt > (entry.Value.NotificationItem.PreventConvertToLocal ? DateUtils.ToLocal(now) : now)
        );
        LogManager.LogDebug(
            "Notification Log\n"
                + string.Concat(
                    coming.Select(entry =>
                        $"Key: {entry.Key}\n{entry.Value.NotificationItem.Title}\n{entry.Value.NotificationItem.Text}\n------------\n"
                    )
                )
                + $"Notifications scheduled. Total count: {reminders.Count}"
        );
    }

    private static Reminders Collect(BoardEntity player)
    {
        var reminders = new Reminders();
        Guarded("energy refill", AddEnergyRefill);
        Guarded("refill", AddSpawnerRefill);
        Guarded("daily", AddEvenings);
        Guarded("feature", AddFeatures);
        return reminders;

        // An exception ends only its own group. Entries which that group had already added stay in
        // the dictionary, and the following groups still run.
        void Guarded(string group, Action<Reminders, BoardEntity> add)
        {
            try
            {
                add(reminders, player);
            }
            catch (Exception e)
            {
                LogManager.LogFailure($"Notifications schedule failed for {group}. Message", e);
            }
        }
    }

    private static void AddEnergyRefill(Reminders reminders, BoardEntity player)
    {
        // The limit is inclusive: with 24 energy the reminder is scheduled, with 25 it is not.
        if (player.User.Energy > LowEnergy)
            return;
        var max = CurrentGame.MainBoard.GetMaxUserEnergy();
        // Takes the missing share of the full refill time. With a maximum of 100 and 20 energy
        // left, that is 80 / 100, so 0.8 of TotalEnergyFillTime. The cast to float keeps the
        // fraction, which a division of whole numbers would drop.
        var seconds = (int)((float)(max - player.User.Energy) / max * CurrentGame.MainBoard.TotalEnergyFillTime);
        var item = new NotificationItem(
            "EnergyRefill",
            Text("key_notif_timeto_play_now") + " 🎮🎮🎮",
            "⚡⚡⚡⚡⚡:\uFE0F " + Text("key_notif_energy_full")
        );
        reminders[item.Name] = new(item, DateUtils.ReturnCurrentDate().AddSeconds(seconds));
    }

    /// <summary>Of the sets whose spawners are all empty, only the one that is full again first is worth a reminder.</summary>
    private static void AddSpawnerRefill(Reminders reminders, BoardEntity player)
    {
        var (set, fullAt) = WatchedSpawners
            .Select(set => (set, fullAt: FullAgainAt(player, set.SetID)))
            .Where(each => each.fullAt > 0)
            .OrderBy(each => each.fullAt)
            .FirstOrDefault();
        // FirstOrDefault yields a default tuple when no set qualifies, so 0 means that there is
        // nothing to remind of.
        if (fullAt == 0)
            return;
        var item = new NotificationItem(
            "SpawnerRefillSet" + set.SetID,
            Text("key_notif_spawner_full") + " 🎉🎉🎉🎉",
            Text(set.TextKey) + " 🎮🎮🎮🎮"
        );
        reminders[item.Name] = new(item, DateUtils.UnixTimeStampMsToDateTime(fullAt));
    }

    /// <summary>0 while the set has no spawner on the board, or one that can still be tapped.</summary>
    private static long FullAgainAt(BoardEntity player, int setID)
    {
        // 0 stands for "none found yet". The first empty spawner therefore sets the value and
        // later ones can only lower it.
        long earliest = 0;
        foreach (var item in player.Positions.Select(position => position.Item).Where(item => item?.SetID == setID))
        {
            // Other items of the set are passed over, so they neither count as a spawner nor
            // prevent the reminder.
            if (CurrentGame.MainBoard.GetExactItemData(item.ToItemInfo()) is not BoardItemDefaultSpawner spawner)
                continue;
            // A single spawner with capacity left rules out the whole set, even if empty ones were
            // found before it.
            if (item!.SpawnerState != SpawnerState.NO_CAPACITY)
                return 0;
            // In milliseconds. Charges that finish at 1000 and 5000 with a gap of 500 give 1500
            // and 5500, so the method returns 1500. A negative gap counts as 0 and cannot move the
            // time before the end of the charge.
            var fullAt = item.ChargingFinishAtTick + Math.Max(0, spawner.GetTimeBetweenSmallAndBigCapacity());
            earliest = earliest == 0 ? fullAt : Math.Min(earliest, fullAt);
        }
        return earliest;
    }

    private static void AddEvenings(Reminders reminders, BoardEntity player)
    {
        // Both conditions are needed: the player has reached the level of the prize wheel, and the
        // calendar is not switched off remotely.
        var hasCalendar = player.User.Level >= PrizeWheelFeature.Config.Value.Level && !RemoteFeatures.CalendarSwitch.Value.Disabled;
        for (var day = 1; day <= DaysAhead; day++)
        {
            // Day 1 is tomorrow at 18:00, so the current day gets no evening reminder.
            var at = DateUtils.GetDayStartTime(useUTC: false).AddDays(day).AddHours(EveningHour);
            var date = $"{at.Day}_{at.Month}_{at.Year}";
            // Each day gets at most one reminder, and the first matching branch wins. If day 7 is
            // a Monday, only "Reengagement7" is added, without the Monday text. Tuesdays,
            // Thursdays and Saturdays fall through to the calendar and stay empty without it.
            if (day is 3 or 7 or 14 or 28)
            {
                Add(
                    "Reengagement" + day,
                    "🎨🎨 " + Text("key_notif_help_orlen"),
                    Text("key_notif_play_now") + " 🎮🎮🎮🎮",
                    day == 3 ? NotificationManager.LowPriorityChannelID : NotificationManager.HighPriorityChannelID
                );
            }
            else if (WeekdayWords(at.DayOfWeek) is var (title, text))
                Add("Daily_" + date, title, text);
            else if (hasCalendar)
                Add("Calendar_" + date, "🎁 " + Text("key_notif_calendar_title"), "📅 " + Text("key_notif_calendar_text"));

            // The time is already local, hence PreventConvertToLocal. The day number or date in
            // each name keeps the evenings from overwriting each other.
            void Add(string name, string heading, string body, string channel = "") =>
                reminders[name] = new(new(name, heading, body, PreventConvertToLocal: true), at, channel);
        }
    }

    /// <summary>None on the days that belong to the reward calendar.</summary>
    private static (string Title, string Text)? WeekdayWords(DayOfWeek day) =>
        day switch
        {
            DayOfWeek.Monday => (Text("key_notif_break") + " ☕🍰", Text("key_notif_comeandplay")),
            DayOfWeek.Wednesday => (Text("key_notif_ready_break") + " ☕🧁", Text("key_notif_lets_play")),
            DayOfWeek.Friday => (Text("key_notif_beat_levels"), Text("key_notif_comeandplay") + " 🔥🔥🔥"),
            DayOfWeek.Sunday => (Text("key_notif_clients_wait"), Text("key_notif_perfect_makeover") + " 👩\u200D🦰👩\u200D🦱👩"),
            _ => null,
        };

    private static void AddFeatures(Reminders reminders, BoardEntity player)
    {
        if (CurrentGame.Features is not { } features)
            return;
        foreach (var feature in features.GetHandlers<INotificationHandler>())
        {
            if (!feature.IsNotificationAvailable())
                continue;
            // One feature can supply several reminders, and the index selects the title, text and
            // time of each.
            for (var i = 0; i < feature.GetNotificationCount(); i++)
            {
                var item = new NotificationItem(
                    feature.GetTag(),
                    feature.GetTitle(i),
                    feature.GetDesc(i),
                    feature.IsUseUTC(),
                    IsOfItsHour: true
                );
                var at = DateUtils.UnixTimeStampToDateTime(feature.GetDateScheduledSeconds(i));
                // A reminder with a blank title or text, or with a time that has passed, is left
                // out. The index is added to the key because all reminders of a feature share its
                // tag: three of them under "Tag" become "Tag0", "Tag1" and "Tag2" instead of
                // replacing one another.
                if (!string.IsNullOrWhiteSpace(item.Title) && !string.IsNullOrWhiteSpace(item.Text) && at > DateUtils.ReturnCurrentDate())
                    reminders[item.Name + i] = new(item, at);
            }
        }
    }

    private static string Text(string key) => Localizer.Text(key);
}
