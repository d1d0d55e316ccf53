/*
 * Plays the season tutorial in a headless game and checks its order, its end, and what interrupts
 * it: a due offer, a crash, another popup, an early closing. xUnit builds the class anew for each
 * test, so the constructor gives every test its own game with the four season steps open, and
 * Dispose ends it. Most tests go home, let the AutoPlayer follow the tutorial to some step,
 * disturb it there, and then read the active step or the steps seen.
 */
using Tests.PopupsTests;
using Tests.TutorialTests;

namespace Tests.SeasonPassTests;

public sealed class SeasonTutorialTests : IDisposable
{
    private const int NoStep = 0,
        CurrentSeasonId = 15;

    private const int SeasonPointsStepId = (int)TutorialStepId.SeasonPoints;

    /// <summary>
    /// The order counts: tests compare this list with the steps seen, take its first entry as the
    /// beginning and the rest as what follows the icon.
    /// </summary>
    private static readonly int[] SeasonTutorialStepIds =
    [
        (int)TutorialStepId.SeasonIcon,
        (int)TutorialStepId.SeasonFirstPresent,
        SeasonPointsStepId,
        (int)TutorialStepId.SeasonPass,
    ];

    private readonly TutorialTestGame _game = new(developer: true);

    public SeasonTutorialTests()
    {
        HeadlessGame.EnableGameFeatures("SeasonPass");
        _game.StartWithTutorials(9);
        // Comes after the start, so that these four are open whatever the start has left
        // completed.
        foreach (var step in SeasonTutorialStepIds)
            _game.Player.ResetTutorialStep(step);
    }

    public void Dispose() => _game.Dispose();

    [Fact]
    public void TheTutorialLeadsFromTheHomeIconThroughTheFreeRewardToThePass()
    {
        const int FreePhase = 0;
        _game.Tap("HomeButton");
        _game.AutoPlayer.PlayUntilStep(SeasonPointsStepId);
        // The tap that closes the tutorial's text also claims the free reward.
        Assert.True(_game.User.SeasonPassEntity.FindSavedSeason(CurrentSeasonId)!.IsRewardClaimed(FreePhase, isPaidPassReward: false));
        _game.AutoPlayer.PlayUntil(AreAllStepsCompleted);
        // Compares the whole sequence, so a step that is repeated, left out or out of order fails.
        Assert.Equal(SeasonTutorialStepIds, _game.AutoPlayer.SeenStepNumbers);
        Assert.Empty(_game.SkippedStepMessages);
    }

    [Fact]
    public void AnOfferThatIsDueDoesNotOpenBeforeTheSeasonTutorial()
    {
        // Requested before the way home, so that the offer is already waiting when the tutorial
        // could begin.
        PopupRequestingTestFeature.StartTestFeatureThatRequestsPopups(() =>
            new(PopupPriority.Offer, () =>
                PopupManager.Open<NoticePopup>(popup => popup.Initialize("key_ok", "key_ok", "offer"), isAutomatic: true)
            )
        );
        _game.Tap("HomeButton");
        // Stops at whichever comes first, a step or a popup; the two checks below then tell which
        // of them won.
        _game.RunUntil(() => _game.ActiveStepNumber != NoStep || PopupManager.IsAnyPopupActive());
        Assert.Equal("none", _game.PopupName);
        Assert.Equal(SeasonTutorialStepIds[0], _game.ActiveStepNumber);
    }

    [Fact]
    public void TheTutorialContinuesAtTheSameStepAfterACrash()
    {
        _game.CrashInEveryStep();
        while (!AreAllStepsCompleted())
        {
            ReturnToTutorial();
            _game.AutoPlayer.FollowTutorial();
        }
        // A step broken off by a crash is seen again afterwards, so repeats are dropped and only
        // the order of first sights counts.
        Assert.Equal(SeasonTutorialStepIds, _game.AutoPlayer.SeenStepNumbers.Distinct());
        Assert.Empty(_game.SkippedStepMessages);

        // On the home screen some steps open only with the season's popup.
        void ReturnToTutorial()
        {
            if (_game.ScreenName == "board")
                _game.Tap("HomeButton");
            // Gives a step time to begin by itself; the icon is tapped only if none has.
            _game.RunFor(3);
            if (_game.ActiveStepNumber == NoStep && HeadlessEngine.FindVisibleNode("SeasonPassIcon/Button") != null)
                _game.Tap("SeasonPassIcon/Button");
        }
    }

    [Fact]
    public void TheTutorialIsHiddenBehindAnotherPopup()
    {
        _game.Tap("HomeButton");
        _game.AutoPlayer.PlayUntilStep(SeasonPointsStepId);
        _game.RunFor(1);
        Assert.True(IsTutorialShown());
        PopupManager.Open<SeasonPassInfoPopup>(popup => popup.Initialize(CurrentGame.Season!));
        _game.RunFor(1);
        Assert.False(IsTutorialShown());
        PopupManager.Close<SeasonPassInfoPopup>();
        // The hint has to come back by itself once the popup is closed, as nothing is tapped here.
        _game.RunUntil(IsTutorialShown);

        bool IsTutorialShown() => _game.Overlay.HandOrArrowTarget != null;
    }

    [Fact]
    public void APlayerWhoClosesTheTrackBeforeItsTutorialGetsTheTutorialAtTheNextOpening()
    {
        // At the first opening, the track scrolls for some seconds before the tutorial starts.
        _game.User.SeasonPassEntity.FindSavedSeason(CurrentSeasonId)!.IsOpenedBefore = false;
        _game.Tap("HomeButton");
        _game.AutoPlayer.PlayUntilStep(SeasonTutorialStepIds[0]);
        _game.Tap("SeasonPassIcon/Button");
        _game.RunFor(1);
        // One second after the tap the track is still scrolling, so it closes before its own step
        // has begun.
        _game.PressKey(Key.Escape);
        _game.RunFor(1);
        Assert.Equal("none", _game.PopupName);

        _game.Tap("SeasonPassIcon/Button");
        _game.AutoPlayer.PlayUntil(AreAllStepsCompleted);
        // The first tap on the icon has completed the first step.
        Assert.Equal(SeasonTutorialStepIds[1..], _game.AutoPlayer.SeenStepNumbers);
    }

    [Fact]
    public void ClosingTheTrackDoesNotEndATutorialThatMustWaitForTheNextCustomer()
    {
        _game.DelayNewTutorialTopics();
        _game.Tap("HomeButton");
        _game.RunUntil(() => _game.ScreenName == "home" && _game.AcceptsInput);
        _game.Tap("SeasonPassIcon/Button");
        _game.RunFor(3);
        Assert.Equal(NoStep, _game.ActiveStepNumber);
        _game.PressKey(Key.Escape);
        _game.RunFor(1);
        // Neither the tap on the icon nor the closing may mark a step as done while the tutorial
        // is held back.
        Assert.DoesNotContain(SeasonTutorialStepIds, _game.Player.IsTutorialStepCompleted);
    }

    [Fact]
    public void TheTutorialEndsWithItsSeason()
    {
        _game.Tap("HomeButton");
        _game.AutoPlayer.PlayUntilStep(SeasonPointsStepId);
        _game.ShiftClock(SeasonTestGame.SecondsUntilSeasonEnd);
        _game.RunFor(2);
        Assert.Equal(NoStep, _game.ActiveStepNumber);
        // The clock passes the season's end during the third step, so the fourth counts as
        // completed without having been shown.
        Assert.True(AreAllStepsCompleted());
    }

    private bool AreAllStepsCompleted() => _game.Player.AreTutorialStepsCompleted(SeasonTutorialStepIds);
}
