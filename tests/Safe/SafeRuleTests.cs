namespace Tests.SafeTests;

/// <summary>
/// How the safe fills and empties. In these tests tasks give 5 and 10 gems in turn, and a safe of the first size is full with 60.
/// </summary>
public class SafeRuleTests
{
    private static readonly SafeData Safe = new()
    {
        GemRewardConsecutive = [5, 10],
        MinMaxGems = [new() { Min = 30, Max = 60 }, new() { Min = 100, Max = 200 }],
    };

    [Fact]
    public void TheSafePopupIsDueWhenTheSafeCanBeBoughtAndWhenItIsFull()
    {
        var safe = new PiggyBankEntity();
        List<int> popupTasks = [];
        for (int task = 1; task <= 8; task++)
        {
            safe.AddGems(Safe, Safe.GetTaskGemReward(safe.PiggyBankLastTaskId), keepsOverflow: true);
            if (safe.ShowPiggyOnStart)
                popupTasks.Add(task);
            safe.ShowPiggyOnStart = false;
        }

        // After four tasks there are 30 gems, the minimum, and after eight there are 60.
        Assert.Equal([4, 8], popupTasks);
        Assert.Equal(60, safe.PiggyBankTotalGemCount);
        Assert.Equal(60, safe.WaitingPiggyBankGems);
        Assert.Equal(PiggyBankEntity.FullState, safe.PiggyBankLevel);
    }

    [Theory]
    [InlineData(55, 0, 5, 0, 60)]
    [InlineData(60, 0, 0, 10, 60)]
    [InlineData(60, 4, 4, 0, 60)]
    [InlineData(50, 0, 10, 0, 60)]
    public void GemsThatFindNoRoomAreSavedForTheNextSafeUnlessGemsWaitToBeShown(
        int total,
        int waiting,
        int waitingAfter,
        int overflow,
        int totalAfter
    )
    {
        var safe = new PiggyBankEntity
        {
            PiggyBankTotalGemCount = total,
            WaitingPiggyBankGems = waiting,
            PiggyBankLevel = 1,
        };
        safe.AddGems(Safe, 10, keepsOverflow: true);
        Assert.Equal(totalAfter, safe.PiggyBankTotalGemCount);
        Assert.Equal(waitingAfter, safe.WaitingPiggyBankGems);
        Assert.Equal(overflow, safe.NextLevelPiggyBankGems);
        // The home screen shows the popup when there are new gems in the safe.
        Assert.Equal(waitingAfter > 0, safe.ShowPiggyOnStart);
    }

    [Fact]
    public void AfterFiftyTasksTheCountOfTasksStartsAgain()
    {
        var safe = new PiggyBankEntity();
        for (int task = 1; task <= 51; task++)
            safe.AddGems(Safe, 0, keepsOverflow: true);
        Assert.Equal(1, safe.PiggyBankLastTaskId);
    }

    [Fact]
    public void BuyingTheSafeBringsTheNextSizeUntilTheLargest()
    {
        const int Overflow = 7;
        var safe = new PiggyBankEntity { PiggyBankTotalGemCount = 45, NextLevelPiggyBankGems = Overflow };
        for (int sale = 0; sale < 3; sale++)
            safe.EmptyAndEnlargeSafe(Safe.MinMaxGems.Count);
        const int LargestSize = 1;
        Assert.Equal(LargestSize, safe.PiggyBankMainLevel);
        Assert.Equal(0, safe.PiggyBankTotalGemCount);
        Assert.Equal(Overflow, safe.NextLevelPiggyBankGems);
    }
}
