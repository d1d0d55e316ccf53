using Tests.TasksTests;
using static Tests.ItemCodes;

namespace Tests.TaskGenTests;

public sealed class ExtraTaskTests() : GeneratedTaskTestBase(developer: true)
{
    /// <summary>The task that the game offers for a while after an ad, in addition to those of the slots.</summary>
    private BoardTaskItem? ExtraTask => State.ActiveTasks.SingleOrDefault(task => task.BoardTaskType == BoardTaskType.Short);

    [Fact]
    public void ExtraTasksComeOneAtATimeAfterAnAdUpToTheSessionLimit()
    {
        StartAt(9, Makeup3, Makeup4, Hair3, Hair4);
        Assert.Null(ExtraTask);
        WatchAd();
        int backups = State.BackupTaskCount;

        Serve(ExtraTask!);
        Game.RunFrames(20, 0.1f);
        Assert.Null(ExtraTask);
        Assert.Equal((Handler.TotalSlotCount, backups), (SlotTasks.Count, State.BackupTaskCount));

        WaitOutInterval();
        Serve(ExtraTask!);
        WaitOutInterval();
        Assert.Null(ExtraTask);
        AssertEveryTaskHasACard();
    }

    [Fact]
    public void NoExtraTaskComesAfterACompletedGeneratedTask()
    {
        StartAt(9, Makeup3, Makeup4, Hair3, Hair4);
        Serve(SlotTasks[0]);
        WatchAd();
        Assert.Null(ExtraTask);
    }

    [Fact]
    public void ExtraTasksContinueAfterARestart()
    {
        StartAt(9, Makeup3, Makeup4, Hair3, Hair4);
        WatchAd();
        Serve(ExtraTask!);
        Game.Master.RestartApp();
        Game.WaitForIdleTaskStrip();
        Game.ShiftClock(ConfigClient.AnalyticsEntity!.GetInterstitialInitialInterval());
        WaitOutInterval();
        Assert.NotNull(ExtraTask);
    }

    [Fact]
    public void NoExtraTaskComesBelowTheMinimumLevel()
    {
        StartAt(9, Makeup3, Makeup4, Hair3, Hair4);
        CurrentGame.Balance.BalanceBoardTaskConfig.ShortTaskMinLevel = 10;
        WatchAd();
        Assert.Null(ExtraTask);
    }

    [Fact]
    public void NoExtraTaskComesAfterTheDailyLimit()
    {
        StartAt(9, Makeup3, Makeup4, Hair3, Hair4);
        State.DailyShortTaskCount = CurrentGame.Balance.BalanceBoardTaskConfig.DailyShortTaskLimit;
        WatchAd();
        Assert.Null(ExtraTask);
    }

    [Fact]
    public void NoExtraTaskComesAfterTheLimitOfTheSession()
    {
        StartAt(9, Makeup3, Makeup4, Hair3, Hair4);
        CurrentGame.Session.ShortTaskCount = CurrentGame.Balance.BalanceBoardTaskConfig.SessionShortTaskLimit;
        WatchAd();
        Assert.Null(ExtraTask);
    }

    [Theory]
    [InlineData(8, 3)]
    [InlineData(8, 0)]
    [InlineData(0, 3)]
    public void ExtraTaskCanCompleteTheLevelEvenWithoutXp(int coins, int xp)
    {
        StartAt(11, Makeup3, Makeup4, Hair3, Hair4);
        WatchAd();
        (ExtraTask!.CoinReward, ExtraTask.XP) = (coins, xp);
        Game.User.LevelXP = State.LastLevelXPRequirement - xp;

        Serve(ExtraTask);

        Assert.Equal((12, Handler.TotalSlotCount), (Game.User.Level, SlotTasks.Count));
        AssertEveryTaskHasACard();
        Serve(SlotTasks[0]);
    }

    private void WatchAd()
    {
        Game.Tap("EnergyPanel");
        Game.RunFrames(10, 0.1f);
        Game.Tap("AdRefillButton");
        Game.RunFrames(80, 0.1f);
        Game.WaitForIdleTaskStrip();
        Assert.NotEqual(0, CurrentGame.Session.LastAdShownAt);
        Assert.Null(ExtraTask);
        Game.ShiftClock(ConfigClient.AnalyticsEntity!.GetInterstitialIntervalAfterRewardedAd());
        Game.RunFrames(20, 0.1f);
        Game.WaitForIdleTaskStrip();
    }

    private void WaitOutInterval()
    {
        Game.ShiftClock(CurrentGame.Balance.BalanceBoardTaskConfig.ShortTaskIntervalSeconds);
        Game.RunFrames(20, 0.1f);
        Game.WaitForIdleTaskStrip();
    }
}
