namespace Tests.SafeTests;

public class GemSafeTutorialTests
{
    private const int MinPlayerLevelForSafe = 14;

    [Fact]
    public void TheFirstSafePopupExplainsTheSafe()
    {
        using var game = new HeadlessGame(isDeveloper: true, hasTutorials: true);
        HeadlessEngine.EnableFeatures("Safe");
        game.StartAtLevel(MinPlayerLevelForSafe, uncompletedTutorialSteps: (int)TutorialStepId.SafeInfo);
        Assert.True(game.GoHomeAndClosePopupsUntil<SafePopup>());
        game.RunUntil(() => TutorialController.Instance.ActiveTutorialStepId == TutorialStepId.SafeInfo && game.AcceptsInput);
        game.RunFor(1);
        game.Tap("SafePopup/InfoButton");
        game.RunFor(3);
        Assert.Equal(nameof(SafeInfoPopup), game.PopupName);
        game.PressKey(Key.Escape);
        game.RunFor(1);
        Assert.Equal(nameof(SafePopup), game.PopupName);
        Assert.True(game.Master.PlayerSave.IsTutorialStepCompleted((int)TutorialStepId.SafeInfo));
    }

    [Fact]
    public void APlayerWhoKnowsTheSafeFromAnOlderVersionGetsNoTutorial()
    {
        using var game = new HeadlessGame(isDeveloper: true, hasTutorials: true);
        HeadlessEngine.EnableFeatures("Safe");
        game.StartAtLevel(MinPlayerLevelForSafe, uncompletedTutorialSteps: (int)TutorialStepId.SafeInfo);
        // An older version has shown the safe, but did not save the tutorial step.
        (SafeHandler.SavedSafe.SeenPiggyBankInfoPopupBefore, SafeHandler.SavedSafe.ShowPiggyOnStart) = (true, true);
        game.User.SavePlayerData();
        game.Restart();
        Assert.True(game.GoHomeAndClosePopupsUntil<SafePopup>());
        game.RunFor(3);
        Assert.Equal(TutorialStepId.None, TutorialController.Instance.ActiveTutorialStepId);
        Assert.False(Tutorials.IsStepPending(TutorialStepId.SafeInfo));
    }
}
