/*
 * Tests how the first popup of the safe and its tutorial step SafeInfo depend on each other. Each
 * game starts with tutorials on and this step uncompleted. The popup must lead into the tutorial,
 * must wait while new topics are delayed, and must come without a lesson for players who already
 * know the safe.
 */
namespace Tests.SafeTests;

public class GemSafeTutorialTests
{
    private const int MinPlayerLevelForSafe = 14;

    [Fact]
    public void TheFirstSafePopupExplainsTheSafe()
    {
        using var game = new HeadlessGame(isDeveloper: true, hasTutorials: true);
        HeadlessGame.EnableGameFeatures("Safe");
        game.StartAtLevel(MinPlayerLevelForSafe, uncompletedTutorialSteps: (int)TutorialStepId.SafeInfo);
        Assert.True(game.GoHomeAndClosePopupsUntil<GemSafePopup>());
        // The step can be active before the game accepts input, and a tap in between would be
        // lost, so both are awaited.
        game.RunUntil(() => Tutorials.ActiveStepId == TutorialStepId.SafeInfo && game.AcceptsInput);
        game.RunFor(1);
        // The tutorial points at this button.
        game.Tap("GemSafePopup/InfoButton");
        game.RunFor(3);
        Assert.Equal(nameof(GemSafeInfoPopup), game.PopupName);
        game.PressKey(Key.Escape);
        game.RunFor(1);
        Assert.Equal(nameof(GemSafePopup), game.PopupName);
        // Following the tutorial to the info popup and back is what completes the step.
        Assert.True(game.GameRoot.PlayerSave.IsTutorialStepCompleted((int)TutorialStepId.SafeInfo));
    }

    [Fact]
    public void TheFirstSafePopupWaitsUntilItsTutorialCanFollow()
    {
        const int SixHours = 6 * 3600;
        using var game = new HeadlessGame(isDeveloper: true, hasTutorials: true);
        HeadlessGame.EnableGameFeatures("Safe");
        // Starting one level too low keeps the safe locked, so its popup cannot appear before the
        // topics are delayed.
        game.StartAtLevel(MinPlayerLevelForSafe - 1, uncompletedTutorialSteps: (int)TutorialStepId.SafeInfo);
        game.User.Level = MinPlayerLevelForSafe;
        game.DelayNewTutorialTopics();
        game.Restart();
        // The level is now high enough, so only the delay of the tutorial holds the popup back.
        Assert.False(game.GoHomeAndClosePopupsUntil<GemSafePopup>());

        // Six hours are longer than the four that a new topic waits at most for a served customer.
        game.Restart(secondsLater: SixHours);
        Assert.True(game.GoHomeAndClosePopupsUntil<GemSafePopup>());
        game.RunUntil(() => Tutorials.ActiveStepId == TutorialStepId.SafeInfo);
    }

    [Fact]
    public void APlayerWhoKnowsTheSafeFromAnOlderVersionGetsNoTutorial()
    {
        using var game = new HeadlessGame(isDeveloper: true, hasTutorials: true);
        HeadlessGame.EnableGameFeatures("Safe");
        game.StartAtLevel(MinPlayerLevelForSafe, uncompletedTutorialSteps: (int)TutorialStepId.SafeInfo);
        // An older version has shown the safe without saving the tutorial step.
        (GemSafeHandler.SavedGemSafe.SeenPiggyBankInfoPopupBefore, GemSafeHandler.SavedGemSafe.ShowPiggyOnStart) = (true, true);
        // The flags must be saved, because the restart is what has to recognise the player as an
        // experienced one.
        game.User.SavePlayerData();
        game.Restart();
        Assert.True(game.GoHomeAndClosePopupsUntil<GemSafePopup>());
        game.RunFor(3);
        Assert.Equal(TutorialStepId.None, Tutorials.ActiveStepId);
        // The step must not be pending either, or the lesson could still come later.
        Assert.False(Tutorials.IsStepPending(TutorialStepId.SafeInfo));
    }
}
