/*
 * Checks that daily and timed rewards come back when they are due and only once, even when the
 * clock is set ahead or back. The constructor fills a table with a name, a check and a way to use
 * up each reward. The test first uses up all of them, then performs its steps one by one and
 * compares the names of the rewards that became available with the text of the step. Collecting
 * these names also uses the rewards up, so a reward that shows up in a later step was granted
 * anew.
 */
using Tests.BoardWeeksTests;

namespace Tests.StartupTests;

public sealed class TimedRewardTests : IDisposable
{
    private const int SecondsPerHour = 3600,
        SecondsPerDay = 24 * SecondsPerHour;
    /// <summary>
    /// The names must stand in the same order as in the table of rewards, because the test compares
    /// whole texts and not sets of names.
    /// </summary>
    private const string DailyRewardNames = "wheel calendar supplies cheapEnergy adClips challenge newTimedTask",
        TimedRewardNames = "energy spawner chest bubble unlimitedEnergyEnded timedTaskEnded";

    private readonly BoardWeekTestGame _game = new();
    private readonly (string Name, Func<bool> IsAvailable, Action Use)[] _timedRewards;

    /// <summary>
    /// xUnit creates a new instance for each row of data, so every row starts with its own game,
    /// one day later and on the home screen.
    /// </summary>
    public TimedRewardTests()
    {
        HeadlessGame.EnableGameFeatures("DailyChallenge");
        _game.Restart(SecondsPerDay);
        _game.GoHome();
        const string EmptyBackpack = "20_5 empty",
            ChargingChest = "170_1 charging",
            BubbledLipstick = "11_3 bubbled";
        var calendar = new DailyCalendar();
        // The functions read User and TimedTask through properties on each call, so the table
        // stays valid after a restart has replaced these objects. Energy counts as available only
        // at 100: starting from 0, an hour is too short for that and a day is enough. The timed
        // task lasts one hour, as 1000 turns its seconds into milliseconds.
        _timedRewards =
        [
            ("wheel", () => User.DailyJackpotSpinLevel == 0, () => User.DailyJackpotSpinLevel = 1),
            ("calendar", () => calendar.IsTodaysGiftClaimable, () => User.DailyReward.CheckInToday()),
            (
                "supplies",
                () => DailySupplies.HasFreeItemInStock(),
                () => DailySupplies.Slots.ForEach(slot => slot.GrantRewardAndReportSale())
            ),
            ("cheapEnergy", () => User.CurrentEnergyPriceIndex == 0, () => User.CurrentEnergyPriceIndex = 2),
            ("adClips", () => User.RewardedAdEntity.EnergyRefillAdCount == 0, () => User.RewardedAdEntity.EnergyRefillAdCount = 3),
            (
                "challenge",
                () => DailyChallengeTask.TaskState != DailyChallengeTaskState.Claimed,
                () => DailyChallengeTask.TaskState = DailyChallengeTaskState.Claimed
            ),
            ("newTimedTask", () => !TimedTask.HasStartedToday(), () => TimedTask.TaskStartTime = CurrentTimeMs),
            ("energy", () => User.Energy >= 100, () => (User.Energy, User.NextEnergyUpdatesAt) = (0, CurrentTimeMs + 120_000)),
            ("spawner", () => IsCellEmptyOrMatching(3, 3, item => item.CurrentCapacity > 40), () => _game.PutItem(EmptyBackpack, 3, 3)),
            (
                "chest",
                () => IsCellEmptyOrMatching(3, 4, item => item.ChargingFinishAtTick <= CurrentTimeMs),
                () => _game.PutItem(ChargingChest, 3, 4)
            ),
            (
                "bubble",
                () => IsCellEmptyOrMatching(3, 5, item => !item.IsBubbled || item.BubbleFinishAtTick <= CurrentTimeMs),
                () => _game.PutItem(BubbledLipstick, 3, 5)
            ),
            ("unlimitedEnergyEnded", () => !User.UnlimitedEnergyEntity.Active, GiveUnlimitedEnergy),
            (
                "timedTaskEnded",
                () => TimedTask.GetRemainingMs() <= 0,
                () =>
                    TimedTask.SetTimesAndWhetherPickedRandomly(
                        CurrentTimeMs,
                        CurrentTimeMs + 1000L * SecondsPerHour,
                        wasPickedRandomly: false
                    )
            ),
        ];
    }

    private static long CurrentTimeMs => DateUtils.GetCurrentUnixMilliseconds();
    private static DailySuppliesHandler DailySupplies => DailySuppliesHandler.Current!;
    /// <summary>
    /// Looked up on each use, because the saved day, and with it the task, can change with the
    /// date.
    /// </summary>
    private static DailyChallengeTaskEntity DailyChallengeTask =>
        CurrentGame.Features!.GetHandler<DailyChallengeDayHandler>()!.SavedDay.TaskEntityList[0];
    private UserEntity User => _game.User;
    private TimeLimitedTaskEntity TimedTask => _game.GameRoot.PlayerSave.BoardTask.TimeLimitedTaskEntity!;

    public void Dispose() => _game.Dispose();

    /// <param name="steps">
    /// Each step has the form "action: rewards". After the action, exactly these rewards are available, and the test uses them before the
    /// next step. The action "+1h" sets the clock ahead by one hour. With "evening", the test starts half a minute before midnight. With
    /// "minimize" and "close", the player is away for three days.
    /// </param>
    [Theory]
    // With the clock ahead, the player gets energy and items early, but nothing ends. Setting it back grants nothing twice.
    [InlineData("+1h: spawner chest", "-1h:", "+1h:", "-1h:")]
    [InlineData("+24h: " + DailyRewardNames + " energy spawner chest", "-24h:", "+24h:", "-24h:")]
    [InlineData("+8760h: " + DailyRewardNames + " energy spawner chest", "-8760h:", "+8760h:", "-8760h:")]
    // Each earlier date has its own daily supplies and daily challenge.
    [InlineData("-24h: supplies challenge", "+24h:", "-24h:", "+24h:")]
    [InlineData("-72h: supplies challenge", "restart:", "+72h:", "restart:")]
    // A new day begins at midnight, whichever screen or popup is open.
    [InlineData("evening:", "midnight: " + DailyRewardNames)]
    [InlineData("evening:", "popup:", "midnight: " + DailyRewardNames)]
    [InlineData("evening:", "event:", "midnight: " + DailyRewardNames)]
    // The daily challenge does not change while the player is on the board.
    [InlineData("evening:", "board:", "midnight: wheel calendar supplies cheapEnergy adClips newTimedTask", "home: challenge")]
    [InlineData("minimize: " + DailyRewardNames + " " + TimedRewardNames)]
    [InlineData("close: " + DailyRewardNames + " " + TimedRewardNames)]
    public void EachDailyOrTimedRewardIsAvailableOnlyOnce(params string[] steps)
    {
        // With ten hours left until midnight, this moves the clock by 36,000 - 30 seconds. It has
        // to happen before the rewards are used, so that they count as used on the day that is
        // about to end.
        if (steps[0] == "evening:")
            _game.ShiftClock(DateUtils.GetMillisecondsToMidnight(useUTC: false) / 1000.0 - 30);
        // From here on nothing is available, so each name found later comes from the step just
        // performed.
        foreach (var reward in _timedRewards)
            reward.Use();
        foreach (var step in steps)
        {
            var action = step.Split(':')[0];
            PerformAction(action);
            // If nothing is available, the text ends in a space after the colon. Trimming it makes
            // "-1h: " equal to the step "-1h:".
            Assert.Equal(step, $"{action}: {UseAvailableRewardsAndGetNames()}".TrimEnd());
        }
        // The rewards that lie on the main board do not count as available while the event's board
        // is open, so the player has to go back first.
        if (_game.Board.IsEventBoard)
            PerformAction("leave");
        PerformAction("home");
        // Whatever the clock did before, three days away must bring back each reward exactly once.
        // This shows that no step has blocked one for good.
        PerformAction("minimize");
        Assert.Equal($"{DailyRewardNames} {TimedRewardNames}", UseAvailableRewardsAndGetNames());
    }

    private void PerformAction(string action)
    {
        // Only clock steps can be read as a number: "+24h" becomes "+24" and then 24, "-1h"
        // becomes -1, while "home" stays text and goes on to the names below.
        if (int.TryParse(action.TrimEnd('h'), out var hours))
        {
            _game.ShiftClock(hours * SecondsPerHour);
            // Tells the game that the clock has jumped. The step "midnight" moves the clock
            // without this call.
            App.TryNotifyListenersOfComputerSleep();
        }
        else if (action == "midnight")
            _game.ShiftClock(DateUtils.GetMillisecondsToMidnight(useUTC: false) / 1000.0);
        else if (action == "minimize")
            _game.MinimizeWindowFor(3 * SecondsPerDay);
        else if (action == "close")
            _game.Restart(3 * SecondsPerDay);
        else if (action == "restart")
            _game.Restart();
        else if (action == "home")
            _game.GoHome();
        else if (action == "popup")
            PopupManager.Open<CalendarPopup>(popup => popup.Initialize());
        else if (action == "event")
            _game.OpenEventBoard();
        else if (action == "board")
        {
            // An open popup could cover the button, so the popups are closed before the tap.
            _game.CloseAllPopups();
            _game.Tap("PlayButton");
            _game.RunUntil(() => _game.ScreenName == "board");
        }
        else if (action == "leave")
            _game.ReturnToMainBoard();
        // Gives the game a second to react. An action without a branch, such as "evening", does
        // nothing but this.
        _game.RunFor(1);
    }

    private string UseAvailableRewardsAndGetNames()
    {
        // The list is completed before anything is used. Without ToList the checks would run again
        // for the names, after the rewards had been used, and find none.
        var due = _timedRewards.Where(reward => reward.IsAvailable()).ToList();
        due.ForEach(reward => reward.Use());
        return string.Join(' ', due.Select(reward => reward.Name));
    }

    /// <summary>
    /// An empty cell counts as available, since the item placed there has gone, as a bubble can. On
    /// the event's board the same coordinates mean other cells, so the answer there is false.
    /// </summary>
    private bool IsCellEmptyOrMatching(int x, int y, Predicate<ItemEntity> condition) =>
        !_game.Board.IsEventBoard && (_game.FindItem(x, y) is not { } item || condition(item.Entity));

    /// <summary>
    /// Lasts 30 minutes from now.
    /// </summary>
    private void GiveUnlimitedEnergy() =>
        User.UnlimitedEnergyEntity = new()
        {
            Active = true,
            StartedTimeStampMs = CurrentTimeMs,
            Duration = 1800_000,
        };
}
