namespace Tests.SafeTests;

public class SafeLessonTests
{
    [Fact]
    public void The_first_safe_comes_with_an_explanation()
    {
        using var game = new HeadlessGame(developer: true, lessons: true);
        HeadlessEngine.AlsoRun("Safe");
        game.ReturnAt(14, toLearn: 126);
        Assert.True(game.ComeHomeTo<SafePopup>());
        game.StepUntil(() => TutorialController.Instance.ActiveIndex == TutorialIndex.SafeInfo && game.TakesInput);
        game.Step(1);
        game.Tap("SafePopup/InfoButton");
        game.Step(3);
        Assert.Equal(nameof(SafeInfoPopup), game.PopupName);
        game.PressKey(Key.Escape);
        game.Step(1);
        Assert.Equal(nameof(SafePopup), game.PopupName);
        Assert.True(game.Master.BoardEntity.IsTutorialStepCompleted(126));
    }

    [Fact]
    public void WhoKnewTheSafeBeforeItWasTaughtIsNotTaught()
    {
        using var game = new HeadlessGame(developer: true, lessons: true);
        HeadlessEngine.AlsoRun("Safe");
        game.ReturnAt(14, toLearn: 126);
        (SafeHandler.Record.SeenPiggyBankInfoPopupBefore, SafeHandler.Record.ShowPiggyOnStart) = (true, true);
        game.User.SaveBoard();
        game.Reopen();
        Assert.True(game.ComeHomeTo<SafePopup>());
        game.Step(3);
        Assert.Equal((TutorialIndex.None, false), (TutorialController.Instance.ActiveIndex, Lessons.IsPending(TutorialIndex.SafeInfo)));
    }
}
