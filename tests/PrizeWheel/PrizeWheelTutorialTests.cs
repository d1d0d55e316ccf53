namespace Tests.PrizeWheelTests;

public sealed class PrizeWheelTutorialTests : IDisposable
{
    private readonly HeadlessGame _game = new(isDeveloper: true, hasTutorials: true);

    public void Dispose() => _game.Dispose();

    /// <summary>Otherwise the first spin of the second day needs an ad.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void APlayerWhoLeftTheTutorialBeforeStoppingTheWheelHasAFreeSpinTheNextDay(bool hasStopped)
    {
        ReturnWithPendingTutorial();
        _game.GoHomeAndClosePopupsUntil(() => TutorialController.Instance.ActiveTutorialStepId == TutorialStepId.PrizeWheelIcon);
        _game.Tap("PrizeWheelIcon/Button");
        _game.RunFor(2);
        Assert.Null(HeadlessEngine.FindVisibleNode("PrizeWheelPopup/CloseButton"));
        if (hasStopped)
            _game.Tap("StopButton");
        const int OneDay = 24 * 3600;
        _game.Restart(OneDay);
        Assert.Equal(
            new(0, hasStopped ? SpinPaymentKind.Ad : SpinPaymentKind.Nothing, IsGolden: false),
            PrizeWheelHandler.Current!.GetNextSpin()
        );
    }

    [Fact]
    public void APlayerWhoKnowsTheWheelFromAnOlderVersionGetsNoTutorial()
    {
        ReturnWithPendingTutorial();
        _game.User.SeenDailyJackpotBefore = true;
        _game.User.SaveBoard();
        _game.Restart();
        _game.GoHomeAndClosePopupsUntil(() => false);
        Assert.Equal(TutorialStepId.None, Lessons.NextHomeTutorial);
        Assert.Equal(TutorialStepId.None, TutorialController.Instance.ActiveTutorialStepId);
        Assert.False(Lessons.IsPending(TutorialStepId.PrizeWheelStop));
    }

    private void ReturnWithPendingTutorial() =>
        _game.StartAtLevel(6, toLearn: [(int)TutorialStepId.PrizeWheelIcon, (int)TutorialStepId.PrizeWheelStop]);
}
