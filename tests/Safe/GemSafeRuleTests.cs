/*
 * Checks the arithmetic of the safe on plain PiggyBankEntity objects, without starting a game.
 * AddGemsToSafe splits a reward between the total, the gems that wait to be shown and the gems
 * kept for the next safe, and it sets ShowPiggyOnStart when a popup is due. EmptyAndEnlargeSafe
 * then prepares the next safe after a sale.
 */
namespace Tests.SafeTests;

/// <summary>
/// How the safe fills and empties. In these tests tasks give 5 and 10 gems in turn, and a safe of the first size is full with 60.
/// </summary>
public class GemSafeRuleTests
{
    /// <summary>
    /// The two entries of MinMaxGems are the two sizes of the safe, and a new entity uses the
    /// first.
    /// </summary>
    private static readonly SafeData Safe = new()
    {
        GemRewardConsecutive = [5, 10],
        MinMaxGems = [new() { Min = 30, Max = 60 }, new() { Min = 100, Max = 200 }],
    };

    [Fact]
    public void TheSafePopupIsDueWhenTheSafeCanBeBoughtAndWhenItIsFull()
    {
        // The tasks give 5 and 10 gems in turn, so the minimum of 30 gems is reached after four tasks, and the capacity of 60 after eight.
        const int TasksUntilMinimum = 4,
            TasksUntilFull = 8;
        var safe = new PiggyBankEntity();
        List<int> tasksWithPopup = [];
        for (int task = 1; task <= TasksUntilFull; task++)
        {
            // The reward is chosen by the number of tasks counted so far, which this call raises.
            // The total therefore runs 5, 15, 20, 30, 35, 45, 50, 60.
            safe.AddGemsToSafe(Safe, Safe.GetTaskGemReward(safe.PiggyBankLastTaskId), keepsOverflow: true);
            if (safe.ShowPiggyOnStart)
                tasksWithPopup.Add(task);
            // Without this reset, the flag set by the fourth task would also count for the tasks
            // after it.
            safe.ShowPiggyOnStart = false;
        }

        Assert.Equal([TasksUntilMinimum, TasksUntilFull], tasksWithPopup);
        Assert.Equal(SafeCapacity, safe.PiggyBankTotalGemCount);
        Assert.Equal(SafeCapacity, safe.WaitingPiggyBankGems);
        Assert.Equal(PiggyBankEntity.FullState, safe.PiggyBankLevel);
    }

    private const int SafeCapacity = 60,
        AddedGems = 10;

    /// <summary>
    /// With 55 gems, only 5 of the 10 added gems fit. The other 5 are not kept for the next safe,
    /// because the safe was not yet full before this reward.
    /// </summary>
    [Theory]
    [InlineData(SafeCapacity - 10, 10)]
    [InlineData(SafeCapacity - 5, 5)]
    public void TheSafeTakesOnlyAsManyGemsAsFitIntoIt(int gemsBefore, int takenGems)
    {
        var safe = AddGemsToSafe(gemsBefore, waitingGems: 0);
        Assert.Equal(SafeCapacity, safe.PiggyBankTotalGemCount);
        Assert.Equal(takenGems, safe.WaitingPiggyBankGems);
        Assert.Equal(0, safe.NextLevelPiggyBankGems);
        // The home screen shows the popup when there are new gems in the safe.
        Assert.True(safe.ShowPiggyOnStart);
    }

    [Fact]
    public void GemsForAFullSafeAreKeptForTheNextSafe()
    {
        // The safe is full and no gems wait to be shown, so the whole reward of 10 goes to the
        // next safe.
        var safe = AddGemsToSafe(SafeCapacity, waitingGems: 0);
        Assert.Equal(SafeCapacity, safe.PiggyBankTotalGemCount);
        Assert.Equal(0, safe.WaitingPiggyBankGems);
        Assert.Equal(AddedGems, safe.NextLevelPiggyBankGems);
        Assert.False(safe.ShowPiggyOnStart);
    }

    [Fact]
    public void GemsForAFullSafeAreLostWhileEarlierGemsWaitToBeShown()
    {
        const int WaitingGems = 4;
        // The 4 waiting gems are the only difference from the test above, and they make the reward
        // of 10 disappear.
        var safe = AddGemsToSafe(SafeCapacity, WaitingGems);
        Assert.Equal(SafeCapacity, safe.PiggyBankTotalGemCount);
        Assert.Equal(WaitingGems, safe.WaitingPiggyBankGems);
        Assert.Equal(0, safe.NextLevelPiggyBankGems);
        Assert.True(safe.ShowPiggyOnStart);
    }

    private static PiggyBankEntity AddGemsToSafe(int gemsBefore, int waitingGems)
    {
        var safe = new PiggyBankEntity
        {
            PiggyBankTotalGemCount = gemsBefore,
            WaitingPiggyBankGems = waitingGems,
            PiggyBankLevel = 1,
        };
        safe.AddGemsToSafe(Safe, AddedGems, keepsOverflow: true);
        return safe;
    }

    [Fact]
    public void TheTaskCountOfTheSafeRestartsAfterFiftyTasks()
    {
        var safe = new PiggyBankEntity();
        // Rewards of 0 gems still count as tasks. The 51st call counts as the first task of a new
        // round.
        for (int task = 1; task <= 51; task++)
            safe.AddGemsToSafe(Safe, 0, keepsOverflow: true);
        Assert.Equal(1, safe.PiggyBankLastTaskId);
    }

    [Fact]
    public void EachPurchaseMakesTheNextSafeLargerUpToTheLargestSize()
    {
        const int Overflow = 7;
        var safe = new PiggyBankEntity { PiggyBankTotalGemCount = 45, NextLevelPiggyBankGems = Overflow };
        // The first sale raises the size index from 0 to 1, and the two further sales leave it
        // there. The overflow of 7 stays in its own field, as emptying does not move it into the
        // new safe.
        for (int sale = 0; sale < 3; sale++)
            safe.EmptyAndEnlargeSafe(Safe.MinMaxGems.Count);
        // The sizes are counted from 0, and there are two.
        const int LargestSize = 1;
        Assert.Equal(LargestSize, safe.PiggyBankMainLevel);
        Assert.Equal(0, safe.PiggyBankTotalGemCount);
        Assert.Equal(Overflow, safe.NextLevelPiggyBankGems);
    }
}
