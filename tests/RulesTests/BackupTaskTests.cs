/*
 * Checks how backup tasks accumulate over time. Each test shifts the clock and calls `Update`
 * through `CountTasksAfter`, then reads the count from the player's saved tasks, which the rules
 * object shares. A countdown needs a first update to begin, so tests start with
 * `CountTasksAfter(0)`.
 */
namespace RulesTests;

/// <summary>There can be three backup tasks. The first is added after one minute, and each further one after two minutes.</summary>
public sealed class BackupTaskTests : RulesTestBase
{
    private readonly BackupTasks _backupTasks;

    public BackupTaskTests()
    {
        // Without this flag no countdown would start, as the test with `StopRefill` shows.
        SavedTasks.HasHadCooldownSinceLastReset = true;
        _backupTasks = new(SavedTasks, new() { BackupTaskCount = 3, BackupTaskCooldownSeconds = [60, 120] });
    }

    private static SavedTasksEntity SavedTasks => Player.BoardTask;

    private int CountTasksAfter(int seconds)
    {
        PassTime(seconds);
        _backupTasks.Update(lastCooldownEndMs: null);
        return SavedTasks.BackupTaskCount;
    }

    [Fact]
    public void BackupTasksAreAddedUpToTheLimit()
    {
        Assert.Equal(0, CountTasksAfter(0));
        Assert.Equal(0, CountTasksAfter(59));
        // Steps add up: 59 + 1 seconds reach the first limit of 60, and 119 + 1 reach the second
        // of 120.
        Assert.Equal(1, CountTasksAfter(1));
        Assert.Equal(1, CountTasksAfter(119));
        Assert.Equal(2, CountTasksAfter(1));
        Assert.Equal(3, CountTasksAfter(10_000));
    }

    [Fact]
    public void CompletedTaskStopsTheCountdownUntilThereWasAnotherCooldown()
    {
        CountTasksAfter(0);
        _backupTasks.StopRefill();
        Assert.Equal(0, CountTasksAfter(10_000));
        SavedTasks.HasHadCooldownSinceLastReset = true;
        CountTasksAfter(0);
        Assert.Equal(1, CountTasksAfter(60));
    }

    [Fact]
    public void NoBackupTaskIsAddedWhileASlotHasACooldown()
    {
        CountTasksAfter(0);
        SavedTasks.SlotCooldowns.Add(new());
        Assert.Equal(0, CountTasksAfter(10_000));
    }

    [Fact]
    public void ClockThatIsSetBackDoesNotMakeTheCountdownLonger()
    {
        CountTasksAfter(0);
        CountTasksAfter(-10_000);
        // After the jump back, 60 seconds are enough, not 10,060.
        Assert.Equal(1, CountTasksAfter(60));
    }
}
