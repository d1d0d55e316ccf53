/*
 * Checks how points turn into claimed steps and coins in a recurring event. The step and points
 * live in one saved entity, and each test reads and changes them through short-lived
 * EventStepProgress objects built on it.
 */
namespace RulesTests;

public sealed class EventStepProgressTests : RulesTestBase
{
    private const int CoinsOfFirstStep = 5,
        CoinsOfSecondStep = 7;

    /// <summary>
    /// Progress builds a new object at each access, so a change is visible to the next access only
    /// if it is stored in this entity.
    /// </summary>
    private readonly RecurringEventEntity _savedEvent = new() { Step = 1 };

    /// <summary>The steps need 10 and 20 points.</summary>
    private EventStepProgress Progress =>
        new(_savedEvent, new() { Rewards = [CreateStep(10, CoinsOfFirstStep), CreateStep(20, CoinsOfSecondStep)] });

    private static RecurringEventStepData CreateStep(int neededPoints, int coins) =>
        new() { NeededPoint = neededPoints, Collectables = [new() { Id = (int)CollectableType.Coin, Quantity = coins }] };

    /// <summary>
    /// Surplus points move on to the next step: 29 - 10 leaves 19, one too few for step 2, while 35
    /// - 10 - 20 leaves 5 at step 3, one past the last step.
    /// </summary>
    [Theory]
    [InlineData(1, 9, 1, 9)]
    [InlineData(1, 10, 2, 0)]
    [InlineData(1, 29, 2, 19)]
    [InlineData(2, 19, 2, 19)]
    [InlineData(1, 35, 3, 5)]
    public void APlayerClaimsAsManyStepsAsThePointsAllow(int step, int points, int expectedStep, int expectedPoints)
    {
        Progress.JumpToStep(step, points);
        var coinsBefore = Player.User.Coin;
        // The forecast must not change the saved progress, because the claim below starts from it
        // and still has to pay the coins.
        Assert.Equal((expectedStep, expectedPoints), Progress.GetProgressAfterClaims());

        Progress.ClaimSteps("test");

        Assert.Equal((expectedStep, expectedPoints), (Progress.CurrentStepNumber, Progress.PointsInCurrentStep));
        int[] coinsByStep = [CoinsOfFirstStep, CoinsOfSecondStep];
        // Step numbers start at 1 and indexes at 0: going from step 1 to 3 takes the range 0..2, 5
        // + 7 = 12 coins. An unchanged step gives an empty range and 0 coins.
        Assert.Equal(coinsByStep[(step - 1)..(expectedStep - 1)].Sum(), Player.User.Coin - coinsBefore);
    }

    [Fact]
    public void ASingleClaimLeavesTheNextStepClaimable()
    {
        // 30 points pay for both steps (10 + 20), so one claim leaves exactly the 20 points that
        // step 2 needs.
        Progress.AddPoints(30);
        Progress.ClaimSteps("test", maxStepCount: 1);
        Assert.Equal((2, 1), (Progress.CurrentStepNumber, Progress.ClaimableStepCount));
    }

    [Fact]
    public void StepsThatNeedNoPointsAreNotClaimedWithPoints()
    {
        EventStepProgress progress = new(_savedEvent, new() { Rewards = [CreateStep(0, CoinsOfFirstStep)] });
        progress.AddPoints(50);
        Assert.False(progress.IsCurrentStepClaimable);
        Assert.Empty(progress.ClaimSteps("test").Rewards);

        progress.CompleteCurrentStep();
        Assert.True(progress.AreAllStepsCompleted);
    }

    [Fact]
    public void AnEventWithoutStepsIsNeverCompleted() => Assert.False(new EventStepProgress(_savedEvent, new()).AreAllStepsCompleted);

    [Fact]
    public void TheSavedStepsReplaceThoseOfAChangedConfig()
    {
        // Three points complete the saved step but would not reach the 10 points of the first
        // configured step.
        _savedEvent.SavedActiveRewards = [CreateStep(3, CoinsOfFirstStep)];
        Progress.AddPoints(3);
        Assert.True(Progress.AreAllRemainingStepsClaimable);
    }
}
