/*
 * Checks that a makeover task is paid, rewarded and marked as completed together or not at all.
 * The constructor saves a begun reward with the level and number of the task, and
 * CompleteAndPayForTask returns what was granted, or null if the task was not completed. The tests
 * change the coins or the saved reward first, and then compare the money and the completed tasks.
 */
namespace RulesTests;

public sealed class MakeoverTaskCompletionTests : RulesTestBase
{
    private static readonly MakeoverTask Task = new()
    {
        Level = 1,
        TaskNo = 1,
        CoinAmount = 50,
    };

    private static readonly CombinedReward Reward = new() { Collectables = [new() { Id = (int)CollectableType.Gem, Quantity = 3 }] };

    public MakeoverTaskCompletionTests() =>
        Player.Meta.BegunRewards = [
            new()
            {
                CharacterLevel = Task.Level,
                TaskNo = Task.TaskNo,
                MetaCharacterReward = Reward,
            },
        ];

    private static GrantedRewards? CompleteTask() => CompleteTask(Task);

    private static GrantedRewards? CompleteTask(MakeoverTask task) =>
        MakeoverTaskCompletion.CompleteAndPayForTask(Player, task, selectedOptionIndex: 1, paymentScreenForAnalytics: "");

    private static (int Coins, int Gems) Money => (Player.User.Coin, Player.User.Gem);

    [Fact]
    public void ATaskIsPaidAndRewardedOnlyOnce()
    {
        // The coins are enough for two payments, so the second call can only return null because
        // the task is already completed. 50 of the 100 coins must remain.
        Player.User.Coin = 2 * Task.CoinAmount;
        int gems = Player.User.Gem;
        Assert.Single(CompleteTask()!.Rewards);
        Assert.Equal(1, Player.Meta.FindCompletedTask(Task)!.SelectedOptionIndex);
        Assert.Null(CompleteTask());
        Assert.Equal((Task.CoinAmount, gems + 3), Money);
    }

    [Fact]
    public void WithoutEnoughCoinsTheTaskStaysOpen()
    {
        Player.User.Coin = Task.CoinAmount - 1;
        var before = Money;
        Assert.Null(CompleteTask());
        Assert.Equal(before, Money);
        Assert.Null(Player.Meta.FindCompletedTask(Task));
    }

    /// <summary>
    /// Naming IReward again makes calls through the interface reach this throwing method instead of
    /// the base class's. Creating the reward does not fail yet, only reading its contents does.
    /// </summary>
    private sealed class FailingReward : ConfiguredCurrencyReward, IReward
    {
        IEnumerable<RewardEntry> IReward.GetAllRewards() => throw new InvalidOperationException(nameof(FailingReward));
    }

    [Fact]
    public void IfTheRewardFailsTheTaskStaysOpenAndCostsNothing()
    {
        Player.User.Coin = Task.CoinAmount;
        // The saved reward is replaced and not edited, because the static Reward object is shared
        // by all tests of the class.
        Player.Meta.BegunRewards![0].MetaCharacterReward = new() { Collectables = [new FailingReward()] };
        var before = Money;
        Assert.Throws<InvalidOperationException>(CompleteTask);
        Assert.Equal(before, Money);
        Assert.Null(Player.Meta.FindCompletedTask(Task));
    }

    /// <summary>Otherwise the next start would complete the task without its chest.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AfterTheFinalTaskTheNextCharacterIsWaitingUnlessTheRewardFails(bool doesRewardFail)
    {
        // This task has its own number, so the begun reward must get the same one. No price is set
        // for it, so the test needs no coins.
        var finalTask = new MakeoverTask { Level = 1, TaskNo = Board.MakeoverData.GetFinalTaskNumber(1) };
        Player.Meta.BegunRewards![0].TaskNo = finalTask.TaskNo;
        if (doesRewardFail)
            Player.Meta.BegunRewards[0].MetaCharacterReward = new() { Collectables = [new FailingReward()] };
        // Record.Exception returns the exception instead of letting it end the test, so the flag
        // can be checked after a failure too.
        Assert.Equal(doesRewardFail, Record.Exception(() => CompleteTask(finalTask)) != null);
        Assert.Equal(!doesRewardFail, Player.Meta.WaitingNewCharacter);
    }
}
