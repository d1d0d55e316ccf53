namespace Tests.SafeTests;

/// <summary>How the safe fills and empties.</summary>
public class SafeRuleTests
{
    private static readonly SafeData Safe = new()
    {
        GemRewardConsecutive = [5, 10],
        MinMaxGems = [new() { Min = 30, Max = 60 }, new() { Min = 100, Max = 200 }],
    };

    [Fact]
    public void It_can_be_opened_at_the_fourth_task_and_is_full_at_the_eighth()
    {
        var safe = new PiggyBankEntity();
        List<int> calls = [];
        for (int task = 1; task <= 8; task++)
        {
            safe.AddGems(Safe, Safe.GetTaskGemReward(safe.PiggyBankLastTaskId), keepsOverflow: true);
            if (safe.ShowPiggyOnStart)
                calls.Add(task);
            safe.ShowPiggyOnStart = false;
        }

        Assert.Equal([4, 8], calls);
        Assert.Equal((60, 60, PiggyBankEntity.FullState), (safe.PiggyBankTotalGemCount, safe.WaitingPiggyBankGems, safe.PiggyBankLevel));
    }

    [Theory]
    [InlineData(55, 0, 5, 0, 60)]
    [InlineData(60, 0, 0, 10, 60)]
    [InlineData(60, 4, 4, 0, 60)]
    [InlineData(50, 0, 10, 0, 60)]
    public void What_finds_no_room_is_kept_once_nothing_waits(int total, int waiting, int waitingAfter, int overflow, int totalAfter)
    {
        var safe = new PiggyBankEntity
        {
            PiggyBankTotalGemCount = total,
            WaitingPiggyBankGems = waiting,
            PiggyBankLevel = 1,
        };
        safe.AddGems(Safe, 10, keepsOverflow: true);
        Assert.Equal(
            (waitingAfter, overflow, totalAfter),
            (safe.WaitingPiggyBankGems, safe.NextLevelPiggyBankGems, safe.PiggyBankTotalGemCount)
        );
        // What is new in it is shown at home.
        Assert.Equal(waitingAfter > 0, safe.ShowPiggyOnStart);
    }

    [Fact]
    public void AfterFiftyTasksTheRoundBeginsAnew()
    {
        var safe = new PiggyBankEntity();
        for (int task = 1; task <= 51; task++)
            safe.AddGems(Safe, 0, keepsOverflow: true);
        Assert.Equal(1, safe.PiggyBankLastTaskId);
    }

    [Fact]
    public void Opening_it_brings_the_next_size_and_the_largest_repeats()
    {
        var safe = new PiggyBankEntity { PiggyBankTotalGemCount = 45, NextLevelPiggyBankGems = 7 };
        for (int sale = 0; sale < 3; sale++)
            safe.EmptyAndEnlargeSafe(Safe.MinMaxGems.Count);
        Assert.Equal((1, 0, 7), (safe.PiggyBankMainLevel, safe.PiggyBankTotalGemCount, safe.NextLevelPiggyBankGems));
    }
}
