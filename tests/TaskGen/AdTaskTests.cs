/*
 * Checks when the game offers the task of type Short that follows a watched ad. Each test starts
 * at a chosen level with items on the board, and calls WatchClip, which shows the ad and then
 * moves the clock past the interval that follows it. Extra searches the active tasks again at each
 * use, so it shows the state of that moment. A further extra task needs WaitOutInterval as well.
 */
using Tests.TasksTests;

namespace Tests.TaskGenTests;

public sealed class AdTaskTests() : GeneratedGame(developer: true)
{
    /// <summary>
    /// SingleOrDefault throws if two such tasks are active, so each read also checks that they come
    /// one at a time.
    /// </summary>
    private BoardTaskItem? Extra => State.ActiveTasks.SingleOrDefault(task => task.BoardTaskType == BoardTaskType.Short);

    [Fact]
    public void Extra_tasks_come_only_after_an_ad_one_at_a_time_and_within_the_limit_of_a_run()
    {
        StartAt(9, "11_3", "11_4", "12_3", "12_4");
        Assert.Null(Extra);
        WatchClip();
        int backups = State.BackupTaskCount;

        Serve(Extra!);
        Game.RunFrames(20, 0.1f);
        Assert.Null(Extra);
        // Serving the extra task must neither empty a slot nor spend a backup task.
        Assert.Equal((Handler.TotalSlotCount, backups), (SlotTasks.Count, State.BackupTaskCount));

        WaitOutInterval();
        Serve(Extra!);
        WaitOutInterval();
        Assert.Null(Extra);
        AssertEveryTaskHasACard();
    }

    [Fact]
    public void A_generated_task_that_is_done_ends_the_offers()
    {
        StartAt(9, "11_3", "11_4", "12_3", "12_4");
        Serve(SlotTasks[0]);
        WatchClip();
        Assert.Null(Extra);
    }

    [Fact]
    public void ARestartDoesNotEndTheOffers()
    {
        StartAt(9, "11_3", "11_4", "12_3", "12_4");
        WatchClip();
        Serve(Extra!);
        Game.Master.RestartApp();
        Game.Settle();
        // A restart begins a new wait before ads, which has to pass in addition to the interval
        // between extra tasks.
        Game.ShiftClock(ConfigClient.AnalyticsEntity!.GetInterstitialInitialInterval());
        WaitOutInterval();
        Assert.NotNull(Extra);
    }

    [Theory]
    [InlineData("level")]
    [InlineData("day")]
    [InlineData("run")]
    public void NoExtraTaskComesBeforeItsLevelNorBeyondTheLimits(string limit)
    {
        StartAt(9, "11_3", "11_4", "12_3", "12_4");
        var config = CurrentGame.Balance.BalanceBoardTaskConfig;
        if (limit == "level")
            config.ShortTaskMinLevel = 10;
        else if (limit == "day")
            State.DailyShortTaskCount = config.DailyShortTaskLimit;
        else
            CurrentGame.Session.ShortTaskCount = config.SessionShortTaskLimit;
        WatchClip();
        Assert.Null(Extra);
    }

    [Theory]
    [InlineData(8, 3)]
    [InlineData(8, 0)]
    [InlineData(0, 3)]
    public void An_extra_task_can_complete_the_level_even_when_no_star_flies(int coins, int xp)
    {
        StartAt(11, "11_3", "11_4", "12_3", "12_4");
        WatchClip();
        (Extra!.CoinReward, Extra.XP) = (coins, xp);
        // The level lacks exactly the XP of the reward. With 0 XP the requirement is already met,
        // and serving the task must still raise the level from 11 to 12.
        Game.User.LevelXP = State.LastLevelXPRequirement - xp;

        Serve(Extra);

        Assert.Equal((12, Handler.TotalSlotCount), (Game.User.Level, SlotTasks.Count));
        AssertEveryTaskHasACard();
        Serve(SlotTasks[0]);
    }

    private void WatchClip()
    {
        Game.Tap("EnergyPanel");
        Game.RunFrames(10, 0.1f);
        Game.Tap("AdRefillButton");
        Game.RunFrames(80, 0.1f);
        Game.Settle();
        Assert.NotEqual(0, CurrentGame.Session.LastAdShownAt);
        // Nothing is offered directly after the ad, so it is the clock shift below that makes the
        // task due.
        Assert.Null(Extra);
        Game.ShiftClock(ConfigClient.AnalyticsEntity!.GetInterstitialIntervalAfterRewardedAd());
        Game.RunFrames(20, 0.1f);
        Game.Settle();
    }

    private void WaitOutInterval()
    {
        Game.ShiftClock(CurrentGame.Balance.BalanceBoardTaskConfig.ShortTaskIntervalSeconds);
        Game.RunFrames(20, 0.1f);
        Game.Settle();
    }
}
