/*
 * Checks what the game does when it is paused, minimized or asleep: it saves, schedules reminders,
 * shows the due ones as notifications and reports pauses and clicks. Tests of the schedule pause
 * the app or call ReminderPlanner and then look for the result with FindReminder. Tests of shown
 * notifications replace Device.SystemNotificationSender, and some use a NotificationManager of
 * their own to keep the game's reminders out. Recorders of events or notifications only see what
 * comes after them, so they are created before the action.
 */
using static Tests.ItemCodes;

namespace Tests.StartupTests;

public sealed class MinimizedGameTests : IDisposable
{
    private static readonly string SportsBagReminderName = $"SpawnerRefillSet{SportsBagSetId}";

    private readonly HeadlessGame _game = new HeadlessGame(isDeveloper: true).Start();

    public void Dispose() => _game.Dispose();

    /// <summary>
    /// Compares the whole JSON text, so another space or property in it would hide the reminder.
    /// Returns null if no reminder has the name and throws if several have it.
    /// </summary>
    private static NotificationCenter.Notification? FindReminder(string name) =>
        PlatformServices.Current.NotificationManager.Center.ScheduledNotificationsById.Values.SingleOrDefault(each =>
            each.JsonWithReminderName == $$"""{"Name":"{{name}}"}"""
        );

    [Fact]
    public void EachPauseAndEachReturnRaisesOneEvent()
    {
        var notifiedPauses = new RecordedBusEvents<BoardEvents.AppPauseChanged>();
        // A call that repeats the previous state raises no event.
        foreach (bool isPaused in (bool[])[true, true, false, true, false, false])
            _game.GameRoot.Node.GetComponent<GamePause>()!.OnPauseChanged(isPaused);
        // The second and the sixth call repeat the state before them, which leaves four events.
        Assert.Equal([true, false, true, false], notifiedPauses.Select(notice => notice.IsPaused));
    }

    /// <summary>The operating system may end a minimized game without notice.</summary>
    [Fact]
    public void MinimizingTheGameSavesIt()
    {
        const int Coins = 4321;
        _game.User.Coin = Coins;
        App.SetPaused(true);
        // A crash skips the save of a normal close, so only the save made by the pause can bring
        // the coins back.
        _game.SimulateCrash();
        _game.Start();
        Assert.Equal(Coins, _game.User.Coin);
    }

    [Fact]
    public void AReminderForFullEnergyIsScheduledIfLessThanAQuarterIsLeft()
    {
        const int EnergyLeft = 24,
            MaxEnergy = 100;
        _game.User.Energy = EnergyLeft;
        App.SetPaused(true);

        var secondsUntilReminder = (FindReminder("EnergyRefill")!.DueTime - Device.LocalNow).TotalSeconds;
        // With 24 of 100 left, 76 are missing, so the reminder is due after 0.76 of the time that
        // a complete refill takes.
        const double MissingShare = (double)(MaxEnergy - EnergyLeft) / MaxEnergy;
        Assert.Equal(MissingShare * CurrentGame.MainBoardData.TotalEnergyFillTime, secondsUntilReminder, tolerance: 1);
    }

    [Fact]
    public void NoReminderForFullEnergyIsScheduledIfAQuarterIsLeft()
    {
        // Exactly a quarter is the limit and already counts as enough; 24 in the test above is the
        // highest value below it.
        const int QuarterOfMaxEnergy = 25;
        _game.User.Energy = QuarterOfMaxEnergy;
        App.SetPaused(true);
        Assert.Null(FindReminder("EnergyRefill"));
    }

    /// <summary>Reminders of the reward calendar have no unlock level of their own.</summary>
    [Theory]
    [InlineData(-1, false)]
    [InlineData(0, true)]
    public void CalendarRemindersStartAtTheUnlockLevelOfThePrizeWheel(int levelsAboveUnlockLevel, bool isReminded)
    {
        // The two cases lie on either side of the limit: one level below it there are no calendar
        // reminders, and at the level itself there are.
        _game.User.Level = PrizeWheelFeature.RemoteConfig.Value.Level + levelsAboveUnlockLevel;
        Assert.Equal(isReminded, _game.ScheduleAndGetNotifications().Any(reminder => reminder.JsonWithReminderName!.Contains("Calendar_")));
    }

    [Fact]
    public void NoSpawnerReminderIsScheduledIfOneSpawnerOfTheSetStillHasItems()
    {
        PutTwoSportsBagsOnBoard(hasSecondBagItems: true);
        ReminderPlanner.ScheduleReminders(usesTestDelay: false);
        Assert.Null(FindReminder(SportsBagReminderName));
    }

    [Fact]
    public void IfAllSpawnersOfASetAreEmptyAReminderIsDueWhenTheFirstIsFull()
    {
        PutTwoSportsBagsOnBoard(hasSecondBagItems: false);
        ReminderPlanner.ScheduleReminders(usesTestDelay: false);
        Assert.StartsWith("Your sports bag", FindReminder(SportsBagReminderName)!.Text);
        // The second bag is full only after a day.
        Assert.True(FindReminder(SportsBagReminderName)!.DueTime < Device.LocalNow.AddDays(1));
    }

    /// <summary>
    /// Replaces the items on the first two places of the board with spawners of the same set. The
    /// first finishes charging now and the second a day later, because the index is multiplied by
    /// the milliseconds of a day.
    /// </summary>
    private void PutTwoSportsBagsOnBoard(bool hasSecondBagItems)
    {
        var places = _game.GameRoot.PlayerSave.Positions.Take(2).ToList();
        foreach (var (index, place) in places.Index())
            place.Item = new()
            {
                SetID = SportsBagSetId,
                Level = 4,
                ChargingFinishAtTick = DateUtils.GetCurrentUnixMilliseconds() + index * DateUtils.MsPerDay,
            };
        // Only the second bag gets an explicit state, which decides whether the set still has
        // items; the first keeps the state of a new item.
        places[1].Item!.SpawnerState = hasSecondBagItems ? SpawnerState.SMALL_CAPACITY : SpawnerState.NO_CAPACITY;
    }

    [Fact]
    public void TheReminderToReturnAfterThreeDaysHasLowPriority()
    {
        ReminderPlanner.ScheduleReminders(usesTestDelay: false);
        Assert.Equal(NotificationManager.LowPriorityChannelID, FindReminder("Reengagement3")!.ChannelID);
    }

    [Fact]
    public void TheReminderToReturnAfterSevenDaysIsDueInTheEvening()
    {
        const int EveningHour = 18;
        ReminderPlanner.ScheduleReminders(usesTestDelay: false);
        // Date drops the time of day, so the reminder is due at 18:00 seven days from today, no
        // matter at what hour it is scheduled.
        Assert.Equal(Device.LocalNow.Date.AddDays(7).AddHours(EveningHour), FindReminder("Reengagement7")!.DueTime);
    }

    [Fact]
    public void OverdueRemindersAreNotScheduled() =>
        Assert.Equal(["in an hour", "in two hours"], ScheduleOneOverdueAndTwoFutureReminders(areAllShownImmediately: false));

    [Fact]
    public void OverdueRemindersAreScheduledIfATesterWantsToSeeAllImmediately() =>
        Assert.Equal(["in an hour", "an hour ago", "in two hours"], ScheduleOneOverdueAndTwoFutureReminders(areAllShownImmediately: true));

    /// <summary>
    /// Returns the titles of the scheduled notifications in the order in which the manager stored
    /// them. The overdue reminder stands between the other two, so the result also shows whether it
    /// keeps its place.
    /// </summary>
    private static List<string> ScheduleOneOverdueAndTwoFutureReminders(bool areAllShownImmediately)
    {
        static ScheduledReminder CreateReminder(string name, int hours) => new(new(name, name, ""), Device.UtcNow.AddHours(hours));
        var manager = new NotificationManager(new());
        ScheduledReminder[] reminders =
        [
            CreateReminder("in an hour", 1),
            CreateReminder("an hour ago", -1),
            CreateReminder("in two hours", 2),
        ];
        manager.ReplaceScheduledNotifications(reminders.ToDictionary(each => each.Reminder.Name), areAllShownImmediately);

        var scheduled = manager.Center.ScheduledNotificationsById.Values.ToList();
        // The numbers start at 100 and have no gaps: an overdue reminder that is left out uses up
        // none. Two notifications get 100 and 101.
        Assert.Equal(Enumerable.Range(100, scheduled.Count), scheduled.Select(notification => notification.Id));
        return scheduled.ConvertAll(notification => notification.Title);
    }

    [Theory]
    [InlineData("""{"Name":"EnergyRefill"}""", 1)]
    [InlineData("not JSON", 0)]
    public void ANotificationThatOpensTheGameIsReportedIfItsDataIsReadable(string data, int expectedClickReports)
    {
        // Must exist before Initialize, which reports the click. Unreadable data must cause
        // neither a report nor an exception.
        var clickReports = new RecordedBusEvents<AnalyticsEvents.NotificationClicked>();
        new NotificationManager(new() { NotificationThatOpenedGame = new(100, "", "", Device.LocalNow, "", data) }).Initialize();
        Assert.Equal(expectedClickReports, clickReports.Count);
    }

    [Fact]
    public void AMinimizedGameShowsANotificationWhenEnergyIsFullAndReportsTheClickOnIt()
    {
        var clickHandlersByShownText = RecordShownNotifications();
        var reportedClicks = new RecordedBusEvents<AnalyticsEvents.NotificationClicked>();
        _game.User.Energy = 0;
        // A refill from zero takes much longer than a minute, so nothing may be shown yet.
        _game.MinimizeWindowFor(60);
        Assert.Empty(clickHandlersByShownText);

        // A whole refill time and one more second are enough, whatever the first minute has
        // already restored.
        _game.MinimizeWindowFor(CurrentGame.MainBoardData.TotalEnergyFillTime + 1);
        var clickNotification = clickHandlersByShownText.Single(shown => shown.Key.EndsWith(EnergyIsFullText)).Value;
        // Calls the handler that the game passed along with the notification, as the system does
        // after a click.
        clickNotification();
        Assert.Equal("EnergyRefill", reportedClicks.Single().ReminderData.Name);
    }

    [Fact]
    public void TheNextPauseRemovesAnOldNotification()
    {
        var clickHandlersByShownText = RecordShownNotifications();
        _game.User.Energy = 0;
        _game.MinimizeWindowFor(CurrentGame.MainBoardData.TotalEnergyFillTime + 1);
        var oldNotification = clickHandlersByShownText.Keys.Single(text => text.EndsWith(EnergyIsFullText));

        // One second is too short for a new notification, but the pause must call the function
        // that removes the old one.
        _game.MinimizeWindowFor(1);
        Assert.DoesNotContain(oldNotification, clickHandlersByShownText.Keys);
    }

    /// <summary>
    /// The tests compare only the end of a shown text with this, so other words may come before it.
    /// </summary>
    private static string EnergyIsFullText => Localizer.GetText("key_notif_energy_full");

    /// <summary>Returns the click handlers of the shown notifications by their texts.</summary>
    private static Dictionary<string, Action> RecordShownNotifications()
    {
        var clickHandlersByShownText = new Dictionary<string, Action>();
        Device.SystemNotificationSender = (title, text, onClicked) =>
        {
            // The text is the key, so a second notification with the same text replaces the first.
            clickHandlersByShownText[text] = onClicked;
            // The game receives this function and calls it to remove the notification, so the
            // dictionary holds only those still on the screen.
            return () => clickHandlersByShownText.Remove(text);
        };
        return clickHandlersByShownText;
    }

    [Fact]
    public void AfterTheComputerSleptTheDueNotificationAndTheLatestMissedOneThatIsStillValidAreShown()
    {
        const int MinutesAsleep = 480;
        var shownTitles = new List<string>();
        Device.SystemNotificationSender = (title, _, _) =>
        {
            shownTitles.Add(title);
            // This sender gives the game no way to remove a notification.
            return null;
        };
        ScheduledReminder[] reminders =
        [
            CreateReminder("older and missed", dueAfterMinutes: 60),
            CreateReminder("newer and missed", dueAfterMinutes: 120),
            CreateReminder("missed and no longer valid", dueAfterMinutes: 180, isDroppedWhenMissed: true),
            CreateReminder("due now", MinutesAsleep, isDroppedWhenMissed: true),
            CreateReminder("not due yet", MinutesAsleep + 1),
        ];
        var manager = new NotificationManager(new());
        manager.ReplaceScheduledNotifications(reminders.ToDictionary(each => each.Reminder.Name), usesTestDelay: false);

        // After 480 minutes, the reminders for 60, 120 and 180 were missed. The one for 180 is
        // dropped and 120 is later than 60, so only "newer and missed" is left of them. The one
        // for 480 is due right now and is shown although it would be dropped if missed. The one
        // for 481 has to wait.
        _game.ShiftClock(MinutesAsleep * 60);
        manager.ShowDueNotifications();
        // The second call must show nothing again, neither what was already shown nor the older
        // reminder that was passed over.
        manager.ShowDueNotifications();
        Assert.Equal(["due now", "newer and missed"], shownTitles);

        static ScheduledReminder CreateReminder(string name, int dueAfterMinutes, bool isDroppedWhenMissed = false) =>
            new(new(name, name, "", IsDroppedIfLate: isDroppedWhenMissed), Device.UtcNow.AddMinutes(dueAfterMinutes));
    }

    [Fact]
    public void APauseReportsTheFrameRateSinceThePreviousPauseIfThePlayerHasPlayed()
    {
        const int SecondsPlayed = 10,
            FramesPerSecond = 60;
        var reports = new RecordedBusEvents<AnalyticsEvents.AppPaused>();
        // This pause reports the frame rate of the start.
        _game.MinimizeWindowFor(1);
        _game.RunFor(SecondsPlayed);
        _game.MinimizeWindowFor(1);
        // The player has not played since the previous pause.
        _game.MinimizeWindowFor(1);

        // Of three pauses, the first reports the start and the second the 10 seconds played; the
        // third reports nothing. The last report is therefore the one about the time played.
        Assert.Equal(2, reports.Count);
        Assert.Equal(SecondsPlayed, reports.Last().FpsMeasurementSeconds, tolerance: 0.1);
        Assert.Equal(FramesPerSecond, reports.Last().FpsMeasurement.FpsEntity.FpsMean, tolerance: 0.5);
    }

    [Fact]
    public void DevelopersSeeTheFrameRateOnTheScreen()
    {
        _game.RunFor(10);
        // The game runs at 60 frames per second here, and the counter shows one decimal.
        Assert.Equal("60.0", _game.GameRoot.Node.GetComponentInChildren<FPSCounter>()!.FpsText.Text);
    }
}
