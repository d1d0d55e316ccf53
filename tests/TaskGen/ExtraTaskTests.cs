/*
 * Checks the conditions under which the extra task appears after an ad, and what completing it
 * does to slots, backup tasks and the player's level. Each test starts with StartAtLevel, which
 * fills the slots, and then calls WatchAdAndWaitUntilExtraTaskIsDue. Limits and the minimum level
 * are changed between these two calls, so that they apply before the task could be offered. For
 * another extra task, WaitForExtraTaskInterval has to follow the completion of the last one.
 */
using Tests.TasksTests;
using static Tests.ItemCodes;

namespace Tests.TaskGenTests;

public sealed class ExtraTaskTests() : GeneratedTaskTestBase(developer: true)
{
    /// <summary>The game offers this task for a while after an ad, besides those of the slots.</summary>
    private CustomerTask? ExtraTask => SavedTasks.ActiveTasks.SingleOrDefault(task => task.BoardTaskType == BoardTaskType.Short);

    [Fact]
    public void ExtraTasksComeOneByOneAfterAnAdUpToTheLimitOfTheSession()
    {
        StartAtLevel(9, MakeupLevel3, MakeupLevel4, HairLevel3, HairLevel4);
        Assert.Null(ExtraTask);
        WatchAdAndWaitUntilExtraTaskIsDue();
        CompleteTask(ExtraTask!);
        Game.RunFrames(20, 0.1f);
        // Completing the task does not bring the next one at once, although the frames give the
        // game time to offer it.
        Assert.Null(ExtraTask);

        // The second task comes after an interval, and is the last of the session.
        WaitForExtraTaskInterval();
        CompleteTask(ExtraTask!);
        WaitForExtraTaskInterval();
        Assert.Null(ExtraTask);
        AssertEveryTaskHasACard();
    }

    [Fact]
    public void ExtraTaskUsesNeitherASlotNorABackupTask()
    {
        StartAtLevel(9, MakeupLevel3, MakeupLevel4, HairLevel3, HairLevel4);
        WatchAdAndWaitUntilExtraTaskIsDue();
        // The count is read while the extra task is already active, so the comparison covers its
        // completion and not its arrival.
        int backupTasksBefore = SavedTasks.BackupTaskCount;
        CompleteTask(ExtraTask!);
        Game.RunFrames(20, 0.1f);
        Assert.Equal(Handler.TotalTaskSlotCount, TasksInSlots.Count);
        Assert.Equal(backupTasksBefore, SavedTasks.BackupTaskCount);
    }

    [Fact]
    public void NoExtraTaskComesAfterACompletedGeneratedTask()
    {
        StartAtLevel(9, MakeupLevel3, MakeupLevel4, HairLevel3, HairLevel4);
        CompleteTask(TasksInSlots[0]);
        // The ad and the wait are the same as in the other tests, so the completed slot task is
        // what keeps the extra task away.
        WatchAdAndWaitUntilExtraTaskIsDue();
        Assert.Null(ExtraTask);
    }

    [Fact]
    public void ExtraTasksContinueAfterARestart()
    {
        StartAtLevel(9, MakeupLevel3, MakeupLevel4, HairLevel3, HairLevel4);
        WatchAdAndWaitUntilExtraTaskIsDue();
        CompleteTask(ExtraTask!);
        Game.Master.RestartApp();
        Game.WaitForIdleTaskStrip();
        // Two waits must pass here: the one before ads after a start, and the interval since the
        // completed extra task.
        WaitUntilAdsAreAllowedAfterStart();
        WaitForExtraTaskInterval();
        Assert.NotNull(ExtraTask);

        // Extra tasks come only while ads may be shown too.
        void WaitUntilAdsAreAllowedAfterStart() => Game.ShiftClock(ConfigClient.AnalyticsSaveData!.GetSecondsBeforeFirstInterstitial());
    }

    [Fact]
    public void NoExtraTaskComesBelowTheMinimumLevel()
    {
        StartAtLevel(9, MakeupLevel3, MakeupLevel4, HairLevel3, HairLevel4);
        // The minimum is one level above the player's level 9.
        CurrentGame.Balance.BoardTasksConfig.ShortTaskMinLevel = 10;
        WatchAdAndWaitUntilExtraTaskIsDue();
        Assert.Null(ExtraTask);
    }

    [Fact]
    public void NoExtraTaskComesAfterTheDailyLimit()
    {
        StartAtLevel(9, MakeupLevel3, MakeupLevel4, HairLevel3, HairLevel4);
        // The daily count is kept with the saved tasks, that of the session in
        // CurrentGame.Session. Setting it to the limit spares the test from completing so many
        // tasks.
        SavedTasks.DailyShortTaskCount = CurrentGame.Balance.BoardTasksConfig.DailyShortTaskLimit;
        WatchAdAndWaitUntilExtraTaskIsDue();
        Assert.Null(ExtraTask);
    }

    [Fact]
    public void NoExtraTaskComesAfterTheLimitOfTheSession()
    {
        StartAtLevel(9, MakeupLevel3, MakeupLevel4, HairLevel3, HairLevel4);
        CurrentGame.Session.ShortTaskCount = CurrentGame.Balance.BoardTasksConfig.SessionShortTaskLimit;
        WatchAdAndWaitUntilExtraTaskIsDue();
        Assert.Null(ExtraTask);
    }

    [Theory]
    [InlineData(8, 3)]
    [InlineData(8, 0)]
    [InlineData(0, 3)]
    public void ExtraTaskCompletesTheLevelWhetherItGrantsCoinsXpOrBoth(int coins, int xp)
    {
        StartAtLevel(11, MakeupLevel3, MakeupLevel4, HairLevel3, HairLevel4);
        WatchAdAndWaitUntilExtraTaskIsDue();
        (ExtraTask!.CoinReward, ExtraTask.XP) = (coins, xp);
        // The player lacks exactly the XP that the task grants: 3 below the requirement for 3 XP,
        // and already at it for 0 XP. In the second case the level must still rise when a task
        // that grants only coins is completed.
        Game.User.LevelXP = SavedTasks.LastLevelXPRequirement - xp;

        CompleteTask(ExtraTask);

        Assert.Equal(12, Game.User.Level);
        Assert.Equal(Handler.TotalTaskSlotCount, TasksInSlots.Count);
        AssertEveryTaskHasACard();
        // Completing a slot task after the level-up shows that the new tasks can be played.
        CompleteTask(TasksInSlots[0]);
    }

    private void WatchAdAndWaitUntilExtraTaskIsDue()
    {
        Game.Tap("EnergyPanel");
        Game.RunFrames(10, 0.1f);
        Game.Tap("AdRefillButton");
        Game.RunFrames(80, 0.1f);
        Game.WaitForIdleTaskStrip();
        Assert.NotEqual(0, CurrentGame.Session.LastAdShownAt);
        // The ad alone is not enough, as the task becomes due only with the clock shift that
        // follows.
        Assert.Null(ExtraTask);
        Game.ShiftClock(ConfigClient.AnalyticsSaveData!.GetSecondsFromRewardedAdToInterstitial());
        Game.RunFrames(20, 0.1f);
        Game.WaitForIdleTaskStrip();
    }

    private void WaitForExtraTaskInterval()
    {
        Game.ShiftClock(CurrentGame.Balance.BoardTasksConfig.ShortTaskIntervalSeconds);
        Game.RunFrames(20, 0.1f);
        Game.WaitForIdleTaskStrip();
    }
}
