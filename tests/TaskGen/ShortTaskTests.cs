/*
 * Checks when the extra task after an ad appears and that it stays apart from the generated tasks
 * in their slots. Each test starts a level, sets the limit or count it is about, and then lets
 * WatchAdAndWaitUntilShortTaskIsDue show an ad and move the clock past the wait. Whether ShortTask
 * is null afterwards is the result; reading it throws if there are ever two.
 * WaitForShortTaskInterval covers the pause before a further one.
 */
using Tests.TasksTests;
using static Tests.ItemCodes;

namespace Tests.TaskGenTests;

public sealed class ShortTaskTests() : GeneratedTaskTestBase(developer: true)
{
    /// <summary>The game offers this task for a while after an ad.</summary>
    private CustomerTask? ShortTask => SavedTasks.ActiveTasks.SingleOrDefault(task => task.BoardTaskType == BoardTaskType.Short);

    [Fact]
    public void ShortTasksComeAtIntervalsAfterAnAdUpToTheSessionLimit()
    {
        StartAtLevel(9, MakeupLevel3, MakeupLevel4, HairLevel3, HairLevel4);
        CurrentGame.Balance.BoardTasksConfig.SessionShortTaskLimit = 2;
        Assert.Null(ShortTask);
        WatchAdAndWaitUntilShortTaskIsDue();
        CompleteTask(ShortTask!);
        // Two seconds are far too few for the interval, so the next task must not follow directly
        // on the first.
        Game.RunFrames(20, 0.1f);
        Assert.Null(ShortTask);

        WaitForShortTaskInterval();
        CompleteTask(ShortTask!);
        // The second task was the last of the session.
        WaitForShortTaskInterval();
        Assert.Null(ShortTask);
        AssertEveryTaskHasACard();
    }

    [Fact]
    public void ShortTaskNeitherTakesATaskSlotNorUsesUpABackupTask()
    {
        StartAtLevel(9, MakeupLevel3, MakeupLevel4, HairLevel3, HairLevel4);
        WatchAdAndWaitUntilShortTaskIsDue();
        // Read while the extra task is on the strip, so only its completion lies between the two
        // counts.
        int backupTasksBefore = SavedTasks.BackupTaskCount;
        CompleteTask(ShortTask!);
        Game.RunFrames(20, 0.1f);
        Assert.Equal(Handler.Tier!.Config.TotalSlotCount, TasksInSlots.Count);
        Assert.Equal(backupTasksBefore, SavedTasks.BackupTaskCount);
    }

    [Fact]
    public void NoShortTaskComesAfterACompletedGeneratedTask()
    {
        StartAtLevel(9, MakeupLevel3, MakeupLevel4, HairLevel3, HairLevel4);
        // The order matters: a generated task is completed first, and the same ad and wait that
        // bring a task elsewhere then bring none.
        CompleteTask(TasksInSlots[0]);
        WatchAdAndWaitUntilShortTaskIsDue();
        Assert.Null(ShortTask);
    }

    [Fact]
    public void ShortTasksContinueAfterARestart()
    {
        StartAtLevel(9, MakeupLevel3, MakeupLevel4, HairLevel3, HairLevel4);
        WatchAdAndWaitUntilShortTaskIsDue();
        CompleteTask(ShortTask!);
        Game.GameRoot.GameRestart.RestartApp();
        Game.WaitForIdleTaskStrip();
        // After a restart two waits apply: the one before the first ad of a session, then the
        // usual interval.
        WaitUntilAdsAreAllowedAfterStart();
        WaitForShortTaskInterval();
        Assert.NotNull(ShortTask);

        void WaitUntilAdsAreAllowedAfterStart() => Game.ShiftClock(Installation.SavedData!.GetSecondsBeforeFirstInterstitial());
    }

    [Fact]
    public void NoShortTaskComesBelowTheMinimumLevel()
    {
        StartAtLevel(9, MakeupLevel3, MakeupLevel4, HairLevel3, HairLevel4);
        CurrentGame.Balance.BoardTasksConfig.ShortTaskMinLevel = 10;
        WatchAdAndWaitUntilShortTaskIsDue();
        Assert.Null(ShortTask);
    }

    [Fact]
    public void NoShortTaskComesAfterTheDailyLimit()
    {
        StartAtLevel(9, MakeupLevel3, MakeupLevel4, HairLevel3, HairLevel4);
        // Starts with the day's count already at its limit, so even the first ad brings nothing.
        SavedTasks.DailyShortTaskCount = CurrentGame.Balance.BoardTasksConfig.DailyShortTaskLimit;
        WatchAdAndWaitUntilShortTaskIsDue();
        Assert.Null(ShortTask);
    }

    [Fact]
    public void NoShortTaskComesAfterTheSessionLimit()
    {
        StartAtLevel(9, MakeupLevel3, MakeupLevel4, HairLevel3, HairLevel4);
        CurrentGame.ProgramSession.PlayerSession.AddedShortTaskCount = CurrentGame.Balance.BoardTasksConfig.SessionShortTaskLimit;
        WatchAdAndWaitUntilShortTaskIsDue();
        Assert.Null(ShortTask);
    }

    /// <summary>
    /// The rows cover both rewards, coins alone and XP alone. Without XP the level is already full
    /// when the task is completed, and its completion still has to trigger the level-up.
    /// </summary>
    [Theory]
    [InlineData(8, 3)]
    [InlineData(8, 0)]
    [InlineData(0, 3)]
    public void ShortTaskCompletesTheLevelWhetherItGrantsCoinsXpOrBoth(int coins, int xp)
    {
        StartAtLevel(11, MakeupLevel3, MakeupLevel4, HairLevel3, HairLevel4);
        WatchAdAndWaitUntilShortTaskIsDue();
        (ShortTask!.CoinReward, ShortTask.XP) = (coins, xp);
        // Exactly the task's own XP is lacking: with 3 XP the level stands 3 below its
        // requirement, with 0 it stands right at it.
        Game.User.LevelXP = SavedTasks.LastLevelXPRequirement - xp;

        CompleteTask(ShortTask);

        Assert.Equal(12, Game.User.Level);
        Assert.Equal(Handler.Tier!.Config.TotalSlotCount, TasksInSlots.Count);
        AssertEveryTaskHasACard();
        CompleteTask(TasksInSlots[0]);
    }

    /// <summary>
    /// Must be called while no extra task is on the strip, since it checks that none is there right
    /// after the ad. The 80 frames give the ad eight seconds. Only then is the clock moved by the
    /// gap that has to lie between a rewarded ad and the next interstitial.
    /// </summary>
    private void WatchAdAndWaitUntilShortTaskIsDue()
    {
        Game.Tap("EnergyPanel");
        Game.RunFrames(10, 0.1f);
        Game.Tap("AdRefillButton");
        Game.RunFrames(80, 0.1f);
        Game.WaitForIdleTaskStrip();
        Assert.NotEqual(0, CurrentGame.ProgramSession.LastAdShownAt);
        Assert.Null(ShortTask);
        Game.ShiftClock(Installation.SavedData!.GetSecondsFromRewardedAdToInterstitial());
        Game.RunFrames(20, 0.1f);
        Game.WaitForIdleTaskStrip();
    }

    /// <summary>
    /// Moves the clock by the whole interval and then runs two seconds, because the task is added
    /// only while the game runs.
    /// </summary>
    private void WaitForShortTaskInterval()
    {
        Game.ShiftClock(CurrentGame.Balance.BoardTasksConfig.ShortTaskIntervalSeconds);
        Game.RunFrames(20, 0.1f);
        Game.WaitForIdleTaskStrip();
    }
}
