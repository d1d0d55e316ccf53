/*
 * Covers what a pause of the app sets off: one event per change, a save, scheduled reminders,
 * shown notifications and the report of the frame rate. Each test begins with a game already
 * started in developer mode. Some tests pause or minimise that game, while others call the
 * scheduler directly or create a notification manager of their own, so that they control its
 * reminders. Reminders are read back from the notification centre, and replaced device functions
 * record what would be shown to the player.
 */
namespace Tests.StartupTests;

/// <summary>What happens when the game is minimised: saving, notifications and reports.</summary>
public sealed class PauseTests : IDisposable
{
    private readonly HeadlessGame _game = new HeadlessGame(isDeveloper: true).Start();

    public void Dispose() => _game.Dispose();

    /// <summary>
    /// The data must equal this JSON exactly, so a reminder with further fields is not found. The
    /// result is null if none matches, and two matches throw.
    /// </summary>
    private static NotificationCentre.Notification? FindReminder(string name) =>
        NotificationManager.Instance.Centre.ScheduledNotificationsById.Values.SingleOrDefault(each =>
            each.Data == $$"""{"Name":"{{name}}"}"""
        );

    [Fact]
    public void EachPauseAndEachReturnRaisesOneEvent()
    {
        // Must exist before the changes, because it records only what is raised from then on.
        var notifiedPauses = new RecordedEvents<BoardEvents.AppPauseChanged>();
        // The second true and the last false repeat the current state, so six calls may raise only
        // four events.
        foreach (bool isPaused in (bool[])[true, true, false, true, false, false])
            _game.Master.OnPauseChanged(isPaused);
        Assert.Equal([true, false, true, false], notifiedPauses.Select(notice => notice.IsPaused));
    }

    /// <summary>The system may end a minimised game without notice.</summary>
    [Fact]
    public void APauseSavesTheGame()
    {
        _game.User.Coin = 4321;
        App.SetPaused(true);
        // The game ends here without closing normally, so the coins can only come from the save
        // made by the pause.
        _game.SimulateCrash();
        _game.Start();
        Assert.Equal(4321, _game.User.Coin);
    }

    [Theory]
    [InlineData(24, true)]
    [InlineData(25, false)]
    public void AReminderForFullEnergyIsScheduledOnlyIfEnergyIsLow(int energy, bool isReminded)
    {
        _game.User.Energy = energy;
        App.SetPaused(true);

        // Null if no reminder was scheduled. The comparison below turns that into 0, which is also
        // what is expected at 25 energy.
        var secondsUntilReminder = (FindReminder("EnergyRefill")?.FireTime - Device.LocalNow)?.TotalSeconds;
        // 76 of 100 energy are missing.
        var expectedSeconds = isReminded ? 0.76 * _game.Master.MainBoardData.TotalEnergyFillTime : 0;
        Assert.Equal(expectedSeconds, secondsUntilReminder ?? 0, tolerance: 1);
    }

    [Theory]
    [InlineData(-1, false)]
    [InlineData(0, true)]
    public void CalendarRemindersStartAtTheLevelOfThePrizeWheel(int levelsAhead, bool isReminded)
    {
        // Measured from the configured level, so the test follows a change of that configuration.
        _game.User.Level = PrizeWheelFeature.Config.Value.Level + levelsAhead;
        Assert.Equal(isReminded, _game.ScheduleAndGetReminders().Any(reminder => reminder.Data!.Contains("Calendar_")));
    }

    [Fact]
    public void ASpawnerReminderIsScheduledOnlyIfAllSpawnersOfTheSetAreEmpty()
    {
        const int SportsBagSet = 20;
        var spawners = _game.Master.BoardEntity.Positions.Take(2).ToList();
        // The first spawner is charged now and the second one day later, so the two can be told
        // apart by the time of the reminder.
        foreach (var (index, place) in spawners.Index())
            place.Item = new()
            {
                SetID = SportsBagSet,
                Level = 4,
                ChargingFinishAtTick = DateUtils.GetCurrentUnixMilliseconds() + index * DateUtils.OneDayInMilliSeconds,
            };
        // One spawner of the set still has something left, so no reminder may be scheduled yet.
        spawners[1].Item!.SpawnerState = SpawnerState.SMALL_CAPACITY;
        NotificationScheduler.ScheduleNotifications(usesTestDelay: false);
        Assert.Null(FindReminder("SpawnerRefillSet20"));

        spawners[1].Item!.SpawnerState = SpawnerState.NO_CAPACITY;
        NotificationScheduler.ScheduleNotifications(usesTestDelay: false);
        Assert.StartsWith("Your sports bag", FindReminder("SpawnerRefillSet20")!.Text);
        // Less than a day away, so the time comes from the spawner that is charged first and not
        // from the last one.
        Assert.True(FindReminder("SpawnerRefillSet20")!.FireTime < Device.LocalNow.AddDays(1));
    }

    [Fact]
    public void RemindersToReturnAreScheduledWithLowPriorityInTheEvening()
    {
        NotificationScheduler.ScheduleNotifications(usesTestDelay: false);
        Assert.Equal(NotificationManager.LowPriorityChannelID, FindReminder("Reengagement3")!.ChannelID);
        // Counted from the start of today, so it is 18:00 on the seventh day whatever the current
        // time is.
        Assert.Equal(Device.LocalNow.Date.AddDays(7).AddHours(18), FindReminder("Reengagement7")!.FireTime);
    }

    /// <summary>Reminder b is due in the past.</summary>
    /// <param name="scheduled">The ids and names of the scheduled reminders.</param>
    [Theory]
    [InlineData(false, "100 a, 101 c")]
    [InlineData(true, "100 a, 101 b, 102 c")]
    public void PastRemindersAreLeftOutUnlessAllAreShownImmediately(bool immediate, string scheduled)
    {
        ScheduledReminder CreateReminder(string name, int hours) => new(new(name, name, ""), Device.UtcNow.AddHours(hours));
        var manager = new NotificationManager(new());
        // Ids begin at 100 and are given only to reminders that are scheduled. When b is left out,
        // c therefore gets 101 instead of 102.
        manager.ReplaceScheduledNotifications(
            new[] { CreateReminder("a", 1), CreateReminder("b", -1), CreateReminder("c", 2) }.ToDictionary(each => each.Reminder.Name),
            immediate
        );

        Assert.Equal(
            scheduled,
            string.Join(", ", manager.Centre.ScheduledNotificationsById.Values.Select(each => $"{each.Id} {each.Title}"))
        );
    }

    [Theory]
    [InlineData("""{"Name":"EnergyRefill"}""", 1)]
    [InlineData("not JSON", 0)]
    public void AnOpeningNotificationIsReportedIfItsDataIsReadable(string data, int clicks)
    {
        var heard = new RecordedEvents<ReportEvents.NotificationClicked>();
        // Unreadable data must neither raise the event nor throw.
        new NotificationManager(new() { NotificationThatOpenedGame = new(100, "", "", Device.LocalNow, "", data) }).Initialize();
        Assert.Equal(clicks, heard.Count);
    }

    [Fact]
    public void AMinimisedGameShowsDueNotificationsAndReportsClicks()
    {
        var (shown, clicks) = (new Dictionary<string, Action>(), new RecordedEvents<ReportEvents.NotificationClicked>());
        // Stands in for the system's notifications. The dictionary holds the click action of each
        // visible text, and the returned function takes the text away again.
        Device.ShowNotification = (title, text, clicked) =>
        {
            shown[text] = clicked;
            return () => shown.Remove(text);
        };
        // Energy is not full after a minute.
        _game.User.Energy = 0;
        _game.MinimizeWindowFor(60);
        Assert.Empty(shown);
        // One second more than filling from zero to the maximum takes, so the reminder is
        // certainly due.
        _game.MinimizeWindowFor(_game.Master.MainBoardData.TotalEnergyFillTime + 1);
        // Takes the pair apart into the shown text and its click action. Single fails if the
        // notification was shown under more than one text.
        var (full, click) = shown.Single(notice => notice.Key.EndsWith(Localizer.GetText("key_notif_energy_full")));

        click();
        Assert.Equal("EnergyRefill", clicks.Single().IntentData.Name);
        // The next short absence must remove the old notification, which happens through the
        // function returned above.
        _game.MinimizeWindowFor(1);
        Assert.DoesNotContain(full, shown.Keys);
    }

    [Fact]
    public void AfterASleepOnlyTheNewestValidNotificationIsShown()
    {
        var shown = new List<string>();
        Device.ShowNotification = (title, _, _) =>
        {
            shown.Add(title);
            // There is nothing to hide again in this test.
            return null;
        };
        ScheduledReminder CreateReminder(string name, int minutes, bool isOfItsHour = false) =>
            new(new(name, name, "", IsDroppedWhenMissed: isOfItsHour), Device.UtcNow.AddMinutes(minutes));
        var manager = new NotificationManager(new());
        ScheduledReminder[] reminders =
        [
            CreateReminder("come back", 60),
            CreateReminder("energy is full", 120),
            CreateReminder("the party ends in four hours", 180, isOfItsHour: true),
            CreateReminder("the party begins", 480, isOfItsHour: true),
            CreateReminder("later", 481),
        ];
        // After 480 minutes, "the party begins" is due at that very moment, and "energy is full"
        // is still valid. "The party ends in four hours" was missed by 300 minutes and is dropped,
        // "come back" is older than the energy reminder, and "later" is due one minute afterwards.
        manager.ReplaceScheduledNotifications(reminders.ToDictionary(each => each.Reminder.Name), usesTestDelay: false);

        // The computer sleeps until the second last reminder is due, after 480 minutes.
        _game.ShiftClock(480 * 60);
        manager.ShowDueNotifications();
        // Called again to show that further calls neither repeat a notification nor bring up the
        // older one.
        manager.ShowDueNotifications();
        Assert.Equal("the party begins, energy is full", string.Join(", ", shown));
    }

    [Fact]
    public void EachPauseReportsTheFrameRateOfItsPlaySession()
    {
        var reports = new RecordedEvents<ReportEvents.AppPaused>();
        // Ends the play session that began with the start of the game, so the next report covers
        // only the ten seconds that follow.
        _game.MinimizeWindowFor(1);
        _game.RunFor(10);
        _game.MinimizeWindowFor(1);
        // The player has not played since the previous pause, so this pause is not reported.
        _game.MinimizeWindowFor(1);

        // The first two pauses are reported. The third follows without any play in between and
        // adds nothing.
        Assert.Equal(2, reports.Count);
        Assert.Equal(10, reports.Last().MeasuredSeconds, tolerance: 0.1);
        Assert.Equal(60, reports.Last().FpsAnalysisResult.FpsEntity.FpsMean, tolerance: 0.5);
        // Developers also see the current frame rate on the screen.
        Assert.Equal("60.0", _game.Master.Node.GetComponentInChildren<FPSCounter>()!.FpsText.Text);
    }
}
