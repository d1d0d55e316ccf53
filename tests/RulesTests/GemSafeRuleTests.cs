/*
 * Checks how a gem safe fills up with the gems of completed tasks, when its popup is due, and what
 * a purchase changes. All state is in a PiggyBankEntity that each test creates, while the rules
 * are one shared object that the tests only read. Small helpers give the entity's fields names
 * that fit their role in the tests. Adding gems depends on three things: the gems already in the
 * safe, those the player has not seen yet, and the capacity of the current size.
 */
namespace RulesTests;

public class GemSafeRuleTests
{
    /// <summary>
    /// The two entries of MinMaxGems are the sizes of the safe. A new safe has size 0, so most
    /// tests use the minimum of 30 and the maximum of 60.
    /// </summary>
    private static readonly GemSafeRules GemSafeRules = new()
    {
        GemRewardConsecutive = [5, 10],
        MinMaxGems = [new() { Min = 30, Max = 60 }, new() { Min = 100, Max = 200 }],
    };

    // Tasks give 5 and 10 gems in turn. The minimum is 30 gems, and the capacity 60.
    private const int TasksUntilSafeCanBeBought = 4,
        TasksUntilSafeIsFull = 8;

    [Fact]
    public void TheSafePopupIsDueWhenTheSafeCanBeBoughtAndWhenItIsFull()
    {
        var safe = new PiggyBankEntity();
        List<int> tasksWithPopup = [];
        // The total after each task is 5, 15, 20, 30, 35, 45, 50 and 60. It reaches the minimum at
        // task 4 and the capacity at task 8.
        for (int task = 1; task <= TasksUntilSafeIsFull; task++)
        {
            AddGemsOfNextTask(safe);
            if (IsSafePopupDue(safe))
                tasksWithPopup.Add(task);
            // The flag is cleared after each task, so that a popup found later was requested by a
            // later task.
            MarkSafePopupAsShown(safe);
        }
        Assert.Equal([TasksUntilSafeCanBeBought, TasksUntilSafeIsFull], tasksWithPopup);
    }

    [Fact]
    public void TasksFillTheSafeUpToItsCapacity()
    {
        var safe = new PiggyBankEntity();
        for (int task = 1; task <= TasksUntilSafeIsFull; task++)
            AddGemsOfNextTask(safe);
        Assert.Equal(SafeCapacity, safe.PiggyBankTotalGemCount);
        // No gems have been shown to the player in this test, so all 60 still count as unseen.
        Assert.Equal(SafeCapacity, GetUnseenGemCount(safe));
        Assert.Equal(PiggyBankEntity.FullState, safe.PiggyBankLevel);
    }

    /// <summary>
    /// The reward is looked up before AddGems counts the task, so a new safe starts with the first
    /// reward, 5 gems.
    /// </summary>
    private static void AddGemsOfNextTask(PiggyBankEntity safe) =>
        safe.AddGems(GemSafeRules, GemSafeRules.GetTaskGemReward(safe.PiggyBankLastTaskId), keepsExcessForNextSafe: true);

    private static bool IsSafePopupDue(PiggyBankEntity safe) => safe.ShowPiggyOnStart;

    private static void MarkSafePopupAsShown(PiggyBankEntity safe) => safe.ShowPiggyOnStart = false;

    private static int GetUnseenGemCount(PiggyBankEntity safe) => safe.WaitingPiggyBankGems;

    private static int GetGemsForNextSafe(PiggyBankEntity safe) => safe.NextLevelPiggyBankGems;

    private const int SafeCapacity = 60,
        TenGems = 10;

    /// <summary>
    /// With 55 gems, only 5 of the 10 fit. The other 5 are lost although keepsExcessForNextSafe is
    /// true, because the safe was not full before.
    /// </summary>
    [Theory]
    [InlineData(SafeCapacity - 10, 10)]
    [InlineData(SafeCapacity - 5, 5)]
    public void ASafeThatIsNotFullTakesTheGemsThatFitAndTheRestIsLost(int gemsBefore, int takenGems)
    {
        var safe = CreateSafe(gemsBefore, unseenGems: 0);
        AddTenGems(safe);
        Assert.Equal(SafeCapacity, safe.PiggyBankTotalGemCount);
        Assert.Equal(takenGems, GetUnseenGemCount(safe));
        Assert.Equal(0, GetGemsForNextSafe(safe));
    }

    [Fact]
    public void GemsEarnedWhileTheSafeIsFullAreKeptForTheNextSafe()
    {
        var safe = CreateSafe(SafeCapacity, unseenGems: 0);
        // The safe was full and had no unseen gems, so all ten gems go to the next safe, and the
        // popup count of unseen gems stays 0.
        AddTenGems(safe);
        Assert.Equal(SafeCapacity, safe.PiggyBankTotalGemCount);
        Assert.Equal(0, GetUnseenGemCount(safe));
        Assert.Equal(TenGems, GetGemsForNextSafe(safe));
    }

    /// <summary>While the safe contains unseen gems, the game assumes that it has only just become full.</summary>
    [Fact]
    public void GemsEarnedWhileTheSafeIsFullAreLostIfThePlayerHasNotSeenTheFullSafeYet()
    {
        const int UnseenGems = 4;
        var safe = CreateSafe(SafeCapacity, unseenGems: UnseenGems);
        AddTenGems(safe);
        Assert.Equal(SafeCapacity, safe.PiggyBankTotalGemCount);
        Assert.Equal(UnseenGems, GetUnseenGemCount(safe));
        Assert.Equal(0, GetGemsForNextSafe(safe));
    }

    [Theory]
    [InlineData(SafeCapacity - 10, 0, true)]
    [InlineData(SafeCapacity - 5, 0, true)]
    // The player has not seen the full safe yet.
    [InlineData(SafeCapacity, 4, true)]
    // The player has already seen the full safe.
    [InlineData(SafeCapacity, 0, false)]
    public void TheSafePopupIsDueUntilThePlayerHasSeenTheFullSafe(int gemsBefore, int unseenGems, bool isPopupDue)
    {
        var safe = CreateSafe(gemsBefore, unseenGems);
        AddTenGems(safe);
        Assert.Equal(isPopupDue, IsSafePopupDue(safe));
    }

    /// <summary>
    /// The state is BuyableState even with 60 gems, so the tests expect a full safe to be
    /// recognised by its gem count.
    /// </summary>
    private static PiggyBankEntity CreateSafe(int gems, int unseenGems) =>
        new()
        {
            PiggyBankTotalGemCount = gems,
            WaitingPiggyBankGems = unseenGems,
            PiggyBankLevel = PiggyBankEntity.BuyableState,
        };

    private static void AddTenGems(PiggyBankEntity safe) => safe.AddGems(GemSafeRules, TenGems, keepsExcessForNextSafe: true);

    [Fact]
    public void TheTaskCountOfTheSafeRestartsAfterFiftyTasks()
    {
        // Task 51 is the first one after the restart and must have the number 1, not 51 or 0.
        const int FirstTaskOfNextCount = 50 + 1;
        var safe = new PiggyBankEntity();
        for (int task = 1; task <= FirstTaskOfNextCount; task++)
            CountTask();
        Assert.Equal(1, safe.PiggyBankLastTaskId);

        // A task counts even if it gives no gems.
        void CountTask() => safe.AddGems(GemSafeRules, gems: 0, keepsExcessForNextSafe: true);
    }

    [Fact]
    public void EachPurchaseMakesTheNextSafeLargerUpToTheLargestSize()
    {
        const int SmallSize = 0,
            LargestSize = 1;
        var safe = new PiggyBankEntity();
        Assert.Equal(SmallSize, safe.PiggyBankMainLevel);
        // The first purchase raises the size from 0 to 1. The rules have only two sizes, so the
        // second and third purchase must leave it at 1.
        for (int purchase = 1; purchase <= 3; purchase++)
        {
            safe.EmptyAndEnlarge(gemSafeSizeCount: GemSafeRules.MinMaxGems.Count);
            Assert.Equal(LargestSize, safe.PiggyBankMainLevel);
        }
    }

    [Fact]
    public void BuyingTheSafeEmptiesItButKeepsTheGemsAlreadyEarnedForTheNextSafe()
    {
        const int GemsForNextSafe = 7;
        // The 45 gems are removed by the purchase. The 7 gems stay in their own field and are not
        // moved into the new safe's total, which is therefore 0.
        var safe = new PiggyBankEntity { PiggyBankTotalGemCount = 45, NextLevelPiggyBankGems = GemsForNextSafe };
        safe.EmptyAndEnlarge(gemSafeSizeCount: GemSafeRules.MinMaxGems.Count);
        Assert.Equal(0, safe.PiggyBankTotalGemCount);
        Assert.Equal(GemsForNextSafe, GetGemsForNextSafe(safe));
    }
}
