/*
 * Checks what the wheel's tutorial leaves behind after a restart: a free spin or one for an ad,
 * and no lesson for a player who already knows the wheel. Return sets up a player at level 6 with
 * both wheel steps unlearned, and the tests go on from there in the game that xUnit's new instance
 * has created for them.
 */
namespace Tests.PrizeWheelTests;

public sealed class WheelLessonTests : IDisposable
{
    private readonly HeadlessGame _game = new(isDeveloper: true, hasTutorials: true);

    public void Dispose() => _game.Dispose();

    /// <summary>With clips to be had, no other spin of a second day is free.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void OnlyWhoHasNeverStoppedTheWheelFindsItFreeTheNextDay(bool stops)
    {
        Return();
        _game.ComeHomeTo(() => TutorialController.Instance.ActiveTutorialStepId == TutorialStepId.PrizeWheelIcon);
        _game.Tap("PrizeWheelIcon/Button");
        _game.RunFor(2);
        Assert.Null(HeadlessEngine.FindVisibleNode("PrizeWheelPopup/CloseButton"));
        // Without this tap the tutorial is left with the wheel open and the next spin costs
        // Nothing; with it, the spin costs an Ad.
        if (stops)
            _game.Tap("StopButton");
        _game.Restart(24 * 3600);
        Assert.Equal(
            new(0, stops ? SpinPaymentKind.Ad : SpinPaymentKind.Nothing, IsGolden: false),
            PrizeWheelHandler.Current!.GetNextSpin()
        );
    }

    [Fact]
    public void WhoKnewTheWheelBeforeItWasTaughtIsNotTaught()
    {
        Return();
        _game.User.SeenDailyJackpotBefore = true;
        _game.User.SaveBoard();
        _game.Restart();
        // The condition never holds, so no tutorial step can end the walk home early.
        _game.ComeHomeTo(() => false);
        Assert.Equal(
            (TutorialStepId.None, TutorialStepId.None),
            (Lessons.NextHomeTutorial, TutorialController.Instance.ActiveTutorialStepId)
        );
        Assert.False(Lessons.IsPending(TutorialStepId.PrizeWheelStop));
    }

    private void Return() => _game.ReturnAt(6, toLearn: [(int)TutorialStepId.PrizeWheelIcon, (int)TutorialStepId.PrizeWheelStop]);
}
