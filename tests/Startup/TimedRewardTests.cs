using Tests.BoardWeeksTests;

namespace Tests.StartupTests;

/// <summary>All that time brings, whichever way it passes: nothing is lost for good, and nothing can be had twice.</summary>
public sealed class TimedThingsTests : IDisposable
{
    private const int Hour = 3600,
        Day = 24 * Hour;
    private const string Daily = "wheel calendar supplies refills clips party hurry",
        Waits = "energy spawner chest bubble unlimited customer";

    private readonly EventPlay _game = new();
    private readonly (string Name, Func<bool> IsDue, Action Use)[] _things;

    public TimedThingsTests()
    {
        HeadlessEngine.EnableFeatures("DailyChallenge");
        _game.Restart(Day);
        _game.GoHome();
        var calendar = new DailyCalendarHandler();
        _things =
        [
            ("wheel", () => User.DailyJackpotSpinLevel == 0, () => User.DailyJackpotSpinLevel = 1),
            ("calendar", () => calendar.IsDayClaimable, () => User.DailyReward.CheckInToday()),
            ("supplies", () => Supplies.HasFreeItemInStock(), () => Supplies.Slots.ForEach(slot => slot.GrantAndReport())),
            ("refills", () => User.CurrentEnergyPriceIndex == 0, () => User.CurrentEnergyPriceIndex = 2),
            ("clips", () => User.RewardedAdEntity.EnergyRefillAdCount == 0, () => User.RewardedAdEntity.EnergyRefillAdCount = 3),
            ("party", () => Party.TaskState != DailyChallengeTaskState.Claimed, () => Party.TaskState = DailyChallengeTaskState.Claimed),
            ("hurry", () => !Customer.HasStartedToday(), () => Customer.TaskStartTime = Now),
            ("energy", () => User.Energy >= 100, () => (User.Energy, User.NextEnergyUpdatesAt) = (0, Now + 120_000)),
            ("spawner", () => IsAt(3, 3, item => item.CurrentCapacity > 40), () => _game.PutItem("20_5 empty", 3, 3)),
            ("chest", () => IsAt(3, 4, item => item.ChargingFinishAtTick <= Now), () => _game.PutItem("170_1 charging", 3, 4)),
            (
                "bubble",
                () => IsAt(3, 5, item => !item.IsBubbled || item.BubbleFinishAtTick <= Now),
                () => _game.PutItem("11_3 bubbled", 3, 5)
            ),
            ("unlimited", () => !User.UnlimitedEnergyEntity.Active, GiveUnlimitedEnergy),
            ("customer", () => Customer.GetRemainingMs() <= 0, () => Customer.SetTimes(Now, Now + 1000L * Hour, isRandom: false)),
        ];
    }

    private static long Now => DateUtils.GetCurrentMilliseconds();
    private static DailySuppliesHandler Supplies => DailySuppliesHandler.Current!;
    private static DailyChallengeTaskEntity Party => CurrentGame.Features!.GetHandler<DailyChallengeDayHandler>()!.Entity.TaskEntityList[0];
    private UserEntity User => _game.User;
    private TimeLimitedTaskEntity Customer => _game.Master.BoardEntity.BoardTask.TimeLimitedTaskEntity!;

    public void Dispose() => _game.Dispose();

    /// <param name="course">Deeds, or hours by which the clock is set, each with what can be had after it; it is used up at once.</param>
    [Theory]
    // What a clock that is set ahead would end goes on.
    [InlineData("+1: spawner chest", "-1:", "+1:", "-1:")]
    [InlineData("+24: " + Daily + " energy spawner chest", "-24:", "+24:", "-24:")]
    [InlineData("+8760: " + Daily + " energy spawner chest", "-8760:", "+8760:", "-8760:")]
    // Yesterday had supplies and a party of its own.
    [InlineData("-24: supplies party", "+24:", "-24:", "+24:")]
    [InlineData("-72: supplies party", "restart:", "+72:", "restart:")]
    [InlineData("evening:", "midnight: " + Daily)]
    [InlineData("evening:", "popup:", "midnight: " + Daily)]
    [InlineData("evening:", "event:", "midnight: " + Daily)]
    [InlineData("evening:", "board:", "midnight: wheel calendar supplies refills clips hurry", "home: party")]
    [InlineData("minimise: " + Daily + " " + Waits)]
    [InlineData("close: " + Daily + " " + Waits)]
    public void EachThingComesBackOnce(params string[] course)
    {
        if (course[0] == "evening:")
            _game.ShiftClock(DateUtils.GetMillisecondsToMidnight(useUTC: false) / 1000.0 - 30);
        foreach (var thing in _things)
            thing.Use();
        foreach (var step in course)
        {
            var deed = step.Split(':')[0];
            Do(deed);
            Assert.Equal(step, $"{deed}: {TakeWhatIsDue()}".TrimEnd());
        }
        if (_game.Board.IsEventBoard)
            Do("leave");
        // Nobody's party ends under her hands.
        Do("home");
        Do("minimise");
        Assert.Equal($"{Daily} {Waits}", TakeWhatIsDue());
    }

    private void Do(string deed)
    {
        if (int.TryParse(deed, out var hours))
        {
            _game.ShiftClock(hours * Hour);
            App.TryPauseForSleep();
        }
        else if (deed == "midnight")
            _game.ShiftClock(DateUtils.GetMillisecondsToMidnight(useUTC: false) / 1000.0);
        else if (deed == "minimise")
            _game.MinimizeFor(3 * Day);
        else if (deed == "close")
            _game.Restart(3 * Day);
        else if (deed == "restart")
            _game.Restart();
        else if (deed == "home")
            _game.GoHome();
        else if (deed == "popup")
            PopupManager.Open<CalendarPopup>(popup => popup.Initialize());
        else if (deed == "event")
            _game.Enter();
        else if (deed == "board")
        {
            _game.ListenFor(() => false);
            _game.Tap("PlayButton");
            _game.RunUntil(() => _game.ScreenName == "board");
        }
        else if (deed == "leave")
            _game.Leave();
        _game.RunFor(1);
    }

    private string TakeWhatIsDue()
    {
        var due = _things.Where(thing => thing.IsDue()).ToList();
        due.ForEach(thing => thing.Use());
        return string.Join(' ', due.Select(thing => thing.Name));
    }

    private bool IsAt(int x, int y, Predicate<ItemEntity> isSo) =>
        !_game.Board.IsEventBoard && (_game.FindItem(x, y) is not { } item || isSo(item.Entity));

    private void GiveUnlimitedEnergy() =>
        User.UnlimitedEnergyEntity = new()
        {
            Active = true,
            StartedTimeStampMs = Now,
            Duration = 1800_000,
        };
}
