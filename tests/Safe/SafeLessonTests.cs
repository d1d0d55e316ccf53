/*
 * Walks through the first lesson about the safe and checks that players who have already seen the
 * safe are spared it. Both tests return at level 14 with one step left to learn and come home to
 * the safe popup; only the saved flags differ.
 */
namespace Tests.SafeTests;

public class SafeLessonTests
{
    [Fact]
    public void The_first_safe_comes_with_an_explanation()
    {
        using var game = new HeadlessGame(isDeveloper: true, hasTutorials: true);
        HeadlessEngine.EnableFeatures("Safe");
        // The step left to learn here is the one that the last assertion expects to be completed.
        game.ReturnAt(14, toLearn: 126);
        Assert.True(game.ComeHomeTo<SafePopup>());
        game.RunUntil(() => TutorialController.Instance.ActiveTutorialStepId == TutorialStepId.SafeInfo && game.AcceptsInput);
        game.RunFor(1);
        game.Tap("SafePopup/InfoButton");
        game.RunFor(3);
        Assert.Equal(nameof(SafeInfoPopup), game.PopupName);
        // Escape closes only the explanation, and the safe popup beneath it must be on top again.
        game.PressKey(Key.Escape);
        game.RunFor(1);
        Assert.Equal(nameof(SafePopup), game.PopupName);
        Assert.True(game.Master.BoardEntity.IsTutorialStepCompleted(126));
    }

    [Fact]
    public void WhoKnewTheSafeBeforeItWasTaughtIsNotTaught()
    {
        using var game = new HeadlessGame(isDeveloper: true, hasTutorials: true);
        HeadlessEngine.EnableFeatures("Safe");
        game.ReturnAt(14, toLearn: 126);
        (SafeHandler.PlayerSafe.SeenPiggyBankInfoPopupBefore, SafeHandler.PlayerSafe.ShowPiggyOnStart) = (true, true);
        // Both flags are saved before the restart, so the popup is due again but counts as known.
        game.User.SaveBoard();
        game.Restart();
        Assert.True(game.ComeHomeTo<SafePopup>());
        game.RunFor(3);
        // Comparing both values at once shows that no lesson is running and that none is waiting.
        Assert.Equal(
            (TutorialStepId.None, false),
            (TutorialController.Instance.ActiveTutorialStepId, Lessons.IsPending(TutorialStepId.SafeInfo))
        );
    }
}
