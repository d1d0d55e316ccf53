namespace Tests.PrizeWheelTests;

public sealed class WheelLessonTests : IDisposable
{
    private readonly HeadlessGame _game = new(developer: true, lessons: true);

    public void Dispose() => _game.Dispose();

    /// <summary>With clips to be had, no other spin of a second day is free.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void OnlyWhoHasNeverStoppedTheWheelFindsItFreeTheNextDay(bool stops)
    {
        Return();
        _game.ComeHomeTo(() => TutorialController.Instance.ActiveIndex == TutorialIndex.PrizeWheelIcon);
        _game.Tap("PrizeWheelIcon/ButtonComponent");
        _game.Step(2);
        Assert.Null(HeadlessEngine.Visible("PrizeWheelPopup/CloseButton"));
        if (stops)
            _game.Tap("StopButton");
        _game.Reopen(24 * 3600);
        Assert.Equal(new(0, stops ? SpinPrice.Ad : SpinPrice.Nothing, IsGolden: false), PrizeWheelHandler.Current!.GetOffer());
    }

    [Fact]
    public void WhoKnewTheWheelBeforeItWasTaughtIsNotTaught()
    {
        Return();
        _game.User.SeenDailyJackpotBefore = true;
        _game.User.SaveBoard();
        _game.Reopen();
        _game.ComeHomeTo(() => false);
        Assert.Equal((TutorialIndex.None, TutorialIndex.None), (Lessons.DueAtHome, TutorialController.Instance.ActiveIndex));
        Assert.False(Lessons.IsPending(TutorialIndex.PrizeWheelStop));
    }

    private void Return() => _game.ReturnAt(6, toLearn: [(int)TutorialIndex.PrizeWheelIcon, (int)TutorialIndex.PrizeWheelStop]);
}
