using Tests.DiariesTests;
using Tests.TutorialTests;

namespace Tests.CardAlbumTests;

public sealed class CardAlbumTutorialTests
{
    private const int AlbumTutorialId = (int)TutorialStepId.CardAlbum,
        AlbumHomeIconStep = (int)TutorialStepId.AlbumAtHome,
        AlbumPurposeStep = (int)TutorialStepId.AlbumPurpose,
        AlbumInfoButtonStep = (int)TutorialStepId.AlbumInfoButton;

    [Fact]
    public void ATutorialThatIsInterruptedByACrashStartsAgainUntilItIsCompleted()
    {
        using var game = new TutorialTestGame();
        HeadlessGame.EnableGameFeatures("CardAlbum");
        game.CrashInEveryStep();
        PlayAlbumTutorial(game);
        // The game crashes when a step first opens, and the tutorial then starts again.
        int[] expectedSteps =
        [
            // The first step opens before and after its crash, but is listed only once.
            AlbumHomeIconStep,
            AlbumPurposeStep,
            // The game has crashed in the second step.
            AlbumHomeIconStep,
            AlbumPurposeStep,
            AlbumInfoButtonStep,
            // The game has crashed in the last step.
            AlbumHomeIconStep,
            AlbumPurposeStep,
            AlbumInfoButtonStep,
        ];
        Assert.Equal(expectedSteps, game.AutoPlayer.SeenStepNumbers);
        Assert.True(game.Player.IsTutorialStepCompleted(AlbumTutorialId));
        Assert.Empty(game.SkippedStepMessages);
        Assert.Single(game.Player.FeatureEntity!.CardCollectionEntity!.AlbumEntities, album => album.IsStarted);
    }

    /// <summary>The recorded snapshot lists what each step highlights.</summary>
    [FactWithGameFonts]
    public void EachTutorialStepHighlightsItsSubject()
    {
        using var game = new TutorialTestGame();
        HeadlessGame.EnableGameFeatures("CardAlbum");
        SnapshotRecorder? snapshot = null;
        game.AutoPlayer.StepOpened += step => (snapshot ??= new(game)).AddEntry($"{(TutorialStepId)step}");
        PlayAlbumTutorial(game);
        snapshot!.CompareWithRecordedSnapshot("lesson album");
    }

    /// <summary>Otherwise the tutorial's text would stay on the screen.</summary>
    [Fact]
    public void TheTutorialEndsWhenTheAlbumEnds()
    {
        using var game = new TutorialTestGame();
        HeadlessGame.EnableGameFeatures("CardAlbum");
        var wasAlbumEnded = false;
        game.AutoPlayer.StepOpened = step =>
        {
            if (step == AlbumPurposeStep)
                EndAlbumAndAssertThatTutorialEnds();
        };
        PlayAlbumTutorial(game);
        Assert.True(wasAlbumEnded);

        void EndAlbumAndAssertThatTutorialEnds()
        {
            var album = CardAlbumManager.Current!.CurrentAlbum!;
            game.ShiftClock(album.MsUntilEnd / 1000 + 1);
            game.RunFor(2);
            wasAlbumEnded = true;
            Assert.Equal((int)TutorialStepId.None, game.ActiveStepNumber);
            Assert.False(PopupManager.IsPopupActive<CardAlbumPopupBase>());
            Assert.NotSame(album, CardAlbumManager.Current.CurrentAlbum);
        }
    }

    /// <summary>A discovery box opens during the first visit to the home screen, so the album waits for the second one.</summary>
    private static void PlayAlbumTutorial(TutorialTestGame game)
    {
        game.StartWithTutorials(10, AlbumTutorialId);
        game.Tap("HomeButton");
        game.RunFor(1);
        game.GoToBoard();
    }

    /// <summary>An unopened chest would delay the tutorial, and thereby the start of the album.</summary>
    [Fact]
    public void TheTutorialIsSkippedIfTheAlbumStartsBeforeALevelUpChestIsOpened()
    {
        using var game = new HeadlessGame(isDeveloper: true, hasTutorials: true);
        HeadlessGame.EnableGameFeatures("CardAlbum");
        game.StartAtLevel(12, uncompletedTutorialSteps: AlbumTutorialId);
        var album = CardAlbumManager.Current!.CurrentAlbum!;
        Assert.False(album.IsActive);
        LetChestOfLevelUpWait();
        PopupManager.Open<CardAlbumStartPopup>(popup => popup.Initialize(album));
        Assert.True(album.IsActive);
        Assert.True(album.IsTutorialCompleted);

        void LetChestOfLevelUpWait() => game.User.TempLevelUpPopupInfo.Set = true;
    }
}
