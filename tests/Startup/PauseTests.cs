namespace Tests.StartupTests;

/// <summary>What the game leaves behind when it is put away.</summary>
public sealed class PauseTests : IDisposable
{
    private readonly HeadlessGame _game = new HeadlessGame(isDeveloper: true).Start();

    public void Dispose() => _game.Dispose();

    private static NotificationCentre.Notification? Reminder(string name) =>
        NotificationManager.Instance.Centre.ScheduledNotificationsById.Values.SingleOrDefault(each =>
            each.Data == $$"""{"Name":"{{name}}"}"""
        );

    [Fact]
    public void EveryPauseIsToldOnceAndSoIsItsEndHoweverSoonItComes()
    {
        var told = new Heard<BoardEvents.AppPauseChanged>();
        foreach (bool isPaused in (bool[])[true, true, false, true, false, false])
            _game.Master.OnPauseChanged(isPaused);
        Assert.Equal([true, false, true, false], told.Select(notice => notice.IsPaused));
    }

    /// <summary>The system may end a game that is put away without a word.</summary>
    [Fact]
    public void WhatWasDoneBeforeThePauseOutlivesAGameThatNeverComesBack()
    {
        _game.User.Coin = 4321;
        App.SetPaused(true);
        _game.SimulateCrash();
        _game.Start();
        Assert.Equal(4321, _game.User.Coin);
    }

    [Theory]
    [InlineData(24, true)]
    [InlineData(25, false)]
    public void LowEnergyIsRemindedOfWhenItIsFullAgain(int energy, bool reminded)
    {
        _game.User.Energy = energy;
        App.SetPaused(true);

        var seconds = (Reminder("EnergyRefill")?.FireTime - Device.LocalNow)?.TotalSeconds;
        Assert.Equal(reminded ? 0.76 * _game.Master.MainBoardData.TotalEnergyFillTime : 0, seconds ?? 0, tolerance: 1);
    }

    /// <summary>It comes with the prize wheel.</summary>
    [Theory]
    [InlineData(-1, false)]
    [InlineData(0, true)]
    public void OnlyWhoHasTheCalendarIsRemindedOfIt(int levelsAhead, bool reminded)
    {
        _game.User.Level = PrizeWheelFeature.Config.Value.Level + levelsAhead;
        Assert.Equal(reminded, _game.ScheduleReminders().Any(reminder => reminder.Data!.Contains("Calendar_")));
    }

    [Fact]
    public void ASpawnerSetIsRemindedOfOnlyWhenAllOfItIsEmpty()
    {
        var spawners = _game.Master.BoardEntity.Positions.Take(2).ToList();
        foreach (var (index, place) in spawners.Index())
            place.Item = new()
            {
                SetID = 20,
                Level = 4,
                ChargingFinishAtTick = DateUtils.GetCurrentMilliseconds() + index * 86_400_000,
            };
        spawners[1].Item!.SpawnerState = SpawnerState.SMALL_CAPACITY;
        NotificationScheduler.ScheduleNotifications(usesTestDelay: false);
        Assert.Null(Reminder("SpawnerRefillSet20"));

        spawners[1].Item!.SpawnerState = SpawnerState.NO_CAPACITY;
        NotificationScheduler.ScheduleNotifications(usesTestDelay: false);
        Assert.StartsWith("Your sports bag", Reminder("SpawnerRefillSet20")!.Text);
        Assert.True(Reminder("SpawnerRefillSet20")!.FireTime < Device.LocalNow.AddDays(1));
        Assert.Equal(NotificationManager.LowPriorityChannelID, Reminder("Reengagement3")!.ChannelID);
        Assert.Equal(Device.LocalNow.Date.AddDays(7).AddHours(18), Reminder("Reengagement7")!.FireTime);
    }

    [Theory]
    [InlineData(false, "100 a, 101 c")]
    [InlineData(true, "100 a, 101 b, 102 c")]
    public void ARemindersPastTimeUsesNoIdUnlessAllComeAtOnce(bool immediate, string scheduled)
    {
        ScheduledReminder In(string name, int hours) => new(new(name, name, ""), Device.UtcNow.AddHours(hours));
        var manager = new NotificationManager(new());
        manager.SetNotifications(new[] { In("a", 1), In("b", -1), In("c", 2) }.ToDictionary(each => each.Reminder.Name), immediate);

        Assert.Equal(
            scheduled,
            string.Join(", ", manager.Centre.ScheduledNotificationsById.Values.Select(each => $"{each.Id} {each.Title}"))
        );
    }

    [Theory]
    [InlineData("""{"Name":"EnergyRefill"}""", 1)]
    [InlineData("not JSON", 0)]
    public void TheReminderThatOpenedTheGameIsReported(string data, int clicks)
    {
        var heard = new Heard<ReportEvents.NotificationClicked>();
        new NotificationManager(new() { NotificationThatOpenedGame = new(100, "", "", Device.LocalNow, "", data) }).Initialize();
        Assert.Equal(clicks, heard.Count);
    }

    [Fact]
    public void WhileTheWindowIsPutAwayTheSystemShowsWhatIsDueAndAClickIsReported()
    {
        var (shown, clicks) = (new Dictionary<string, Action>(), new Heard<ReportEvents.NotificationClicked>());
        Device.ShowNotification = (title, text, clicked) =>
        {
            shown[text] = clicked;
            return () => shown.Remove(text);
        };
        _game.User.Energy = 0;
        _game.MinimizeFor(60);
        Assert.Empty(shown);
        _game.MinimizeFor(_game.Master.MainBoardData.TotalEnergyFillTime + 1);
        var (full, click) = shown.Single(notice => notice.Key.EndsWith(Localizer.GetText("key_notif_energy_full")));

        click();
        Assert.Equal("EnergyRefill", clicks.Single().IntentData.Name);
        _game.MinimizeFor(1);
        Assert.DoesNotContain(full, shown.Keys);
    }

    [Fact]
    public void OfWhatASleepingComputerHasMissedOnlyTheNewestThatIsStillTrueIsShown()
    {
        var shown = new List<string>();
        Device.ShowNotification = (title, _, _) =>
        {
            shown.Add(title);
            return null;
        };
        ScheduledReminder In(string name, int minutes, bool isOfItsHour = false) =>
            new(new(name, name, "", IsDroppedWhenMissed: isOfItsHour), Device.UtcNow.AddMinutes(minutes));
        var manager = new NotificationManager(new());
        ScheduledReminder[] reminders =
        [
            In("come back", 60),
            In("energy is full", 120),
            In("the party ends in four hours", 180, isOfItsHour: true),
            In("the party begins", 480, isOfItsHour: true),
            In("later", 481),
        ];
        manager.SetNotifications(reminders.ToDictionary(each => each.Reminder.Name), usesTestDelay: false);

        _game.ShiftClock(8 * 3600);
        manager.ShowDueNotifications();
        manager.ShowDueNotifications();
        Assert.Equal("the party begins, energy is full", string.Join(", ", shown));
    }

    [Fact]
    public void EachPeriodsFrameRateIsReportedOnceAndADeveloperSeesItAllTheTime()
    {
        var reports = new Heard<ReportEvents.AppPaused>();
        _game.MinimizeFor(1);
        _game.RunFor(10);
        _game.MinimizeFor(1);
        _game.MinimizeFor(1);

        Assert.Equal(2, reports.Count);
        Assert.Equal(10, reports.Last().ElapsedTime, tolerance: 0.1);
        Assert.Equal(60, reports.Last().FpsAnalysisResult.FpsEntity.FpsMean, tolerance: 0.5);
        Assert.Equal("60.0", _game.Master.Node.GetComponentInChildren<FPSCounter>()!.FpsText.Text);
    }
}
