/*
 * Breaks popups on purpose, with initializers and handlers that throw, a missing animation step or
 * stopped tweens, and checks how the popup queue and the input recover. TryOpenPopup opens a popup
 * and hands back whatever is on top of the stack. The assertion helpers then let a queued popup
 * replace the broken one and merge two items on the board. An exception logged on purpose would
 * make later steps of the game throw, so the tests empty LoggedErrors before they play on.
 */
namespace Tests.PopupsTests;

/// <summary>After an exception in a popup, the next popup must open and the board must stay playable.</summary>
public class FailingPopupTests : PopupTestBase
{
    private static readonly Exception SimulatedException = new InvalidOperationException("It always fails.");

    [Fact]
    public void TheNextPopupOpensIfAPopupCannotInitialize()
    {
        // The broken popup is queued first, so the single call below has to get past its failure
        // to reach the notice.
        PopupManager.OpenWhenIdle<NoticePopup>(() => TryOpenPopup(_ => throw SimulatedException));
        OpenNoticePopupWhenIdle("next");
        DuePopupOpener.TryOpenDuePopupImmediately();
        Assert.Equal(["next"], OpenPopupNames);
        AssertBoardIsPlayableAfterPopup();
    }

    [Fact]
    public void APopupOpensCompletelyEvenIfAnOpeningFinishedHandlerThrows()
    {
        var popup = TryOpenPopup(popup => popup.OpeningFinished += () => throw SimulatedException)!;
        RunUntilExceptionIsLogged();
        AssertPopupIsOpenAndNextPopupCanOpen(popup);

        void RunUntilExceptionIsLogged()
        {
            // Emptied beforehand, so that the exception expected below comes from this second of
            // play and not from an older error.
            Game.LoggedErrors.Clear();
            Assert.Throws<HeadlessGameException>(() => Game.RunFor(1));
        }
    }

    [Fact]
    public void APopupOpensCompletelyEvenIfAStepOfItsOpeningAnimationIsMissing()
    {
        const string MissingStep = "missing";
        // This changes the shared preset itself and not a copy, so the null step must be in place
        // before the popup opens and be removed afterwards.
        var steps = (IDictionary<string, AnimationStep>)AnimationPreset.GetByName("PopupOpen").AnimationItems;
        steps[MissingStep] = null!;
        var popup = TryOpenPopup(_ => { })!;
        // Other tests use the same animation.
        steps.Remove(MissingStep);
        Game.LoggedErrors.Clear();
        AssertPopupIsOpenAndNextPopupCanOpen(popup);
    }

    [Fact]
    public void APopupOpensCompletelyEvenIfItsOpeningAnimationIsStopped()
    {
        var popup = TryOpenPopup(_ => { })!;
        // With its tweens gone, the animation cannot bring the popup to full size, so the popup
        // must get there without it.
        popup.Node.KillTweens();
        AssertPopupIsOpenAndNextPopupCanOpen(popup);
    }

    [Fact]
    public void FeaturesAndPopupsThatThrowAreSkippedWhenTheNextPopupIsChosen()
    {
        // Three sources fail in different ways: a feature that throws when asked, a popup whose
        // action throws, and one that throws while it initializes. None of them may keep "next"
        // from opening now or "last" from opening after it.
        AddFeatureThatThrows();
        AddPopupsThatThrow();
        OpenNoticePopupWhenIdle("next");
        AddFeatureWithDuePopup(PopupPriority.News, () => OpenNoticePopup("last"));

        DuePopupOpener.TryOpenDuePopupImmediately();
        Assert.Equal(["next"], OpenPopupNames);
        PopupManager.FindActivePopup()!.OnCloseClicked();
        DuePopupOpener.TryOpenDuePopupImmediately();
        Assert.Equal(["last"], OpenPopupNames);
        Game.LoggedErrors.Clear();

        static void AddFeatureThatThrows() => PopupRequestingTestFeature.StartTestFeatureThatRequestsPopups(() => throw SimulatedException);

        static void AddPopupsThatThrow()
        {
            AddFeatureWithDuePopup(PopupPriority.RequestedByPlayer, () => throw SimulatedException);
            // This popup fails to open, so it stays due forever.
            AddFeatureWithDuePopup(PopupPriority.RequestedByPlayer, () => TryOpenPopup(_ => throw SimulatedException));
        }
    }

    /// <summary>
    /// The test feature returns a new request whenever it is asked, so its popup stays due even
    /// after it has opened. The request is limited to the gameplay screen.
    /// </summary>
    private static void AddFeatureWithDuePopup(PopupPriority priority, Action open) =>
        PopupRequestingTestFeature.StartTestFeatureThatRequestsPopups(() => new(priority, open) { RequiredScreen = ScreenType.Gameplay });

    [Fact]
    public void APopupThatClosesItselfAtOnceDoesNotReopenInEveryFrame()
    {
        // The popup remains due after it has closed, so without a brake it would open again during
        // the second that follows and push this count above 1.
        var timesOpened = 0;
        AddFeatureWithDuePopup(PopupPriority.News, () => TryOpenPopup(CloseAtOnce));
        DuePopupOpener.TryOpenDuePopupImmediately();
        Game.RunFor(1);
        Assert.Equal(1, timesOpened);
        Assert.True(ScreenIdleCheck.IsScreenIdleWithoutPopup);

        void CloseAtOnce(BasePopup popup)
        {
            timesOpened++;
            popup.Close();
        }
    }

    [Fact]
    public void InputStaysBlockedUntilTheLastOfSeveralPopupsHasOpened()
    {
        var lower = OpenNoticePopup("lower");
        // The delay of 0.2 seconds creates a moment in which the lower popup has opened and the
        // upper one has not. Input must still be blocked then.
        Game.RunFor(0.2f);
        var upper = OpenNoticePopup("upper");
        Game.RunUntil(() => !lower.IsOpening);
        Assert.True(upper.IsOpening);
        Assert.True(Pointer.IsBlocked);
        Game.RunUntil(() => !upper.IsOpening);
        Assert.False(Pointer.IsBlocked);
    }

    [Fact]
    public void APopupWithoutAnOpeningAnimationLightensTheDimBackgroundOfThePopupBelow()
    {
        var lower = OpenNoticePopup("lower");
        Game.RunFor(1);
        const float DimOfSinglePopup = 0.8f,
            DimBelowAnotherPopup = 0.4f;
        Assert.Equal(DimOfSinglePopup, lower.Layer!.ActiveBackground!.DimPicture.Alpha, 0.01f);
        // This popup has no opening animation.
        CircularLoadingPopup.Open();
        // No frame has run since the second popup opened, so the dim must drop from 0.8 to 0.4 at
        // once and not through an animation.
        Assert.Equal(DimBelowAnotherPopup, lower.Layer!.ActiveBackground!.DimPicture.Alpha, 0.01f);
    }

    [Fact]
    public void APopupThatCannotBeClosedAfterAnErrorClosesAtTheThirdAttempt()
    {
        var popup = OpenNoticePopup("stuck");
        // Escape has no effect on such a popup, as the first three presses show. Once an error has
        // been logged, three presses must close it.
        popup.ClosesOnlyByButtons = true;
        Game.RunFor(1);
        PressEscapeSeveralTimes();
        Assert.Equal(["stuck"], OpenPopupNames);

        Log.Exception(SimulatedException);
        Game.LoggedErrors.Clear();
        PressEscapeSeveralTimes();
        Assert.Empty(OpenPopupNames);
        Assert.True(ScreenIdleCheck.IsScreenIdleWithoutPopup);

        void PressEscapeSeveralTimes()
        {
            for (var attempt = 0; attempt < 3; attempt++)
            {
                Game.PressKey(Key.Escape);
                Game.RunFor(0.5f);
            }
        }
    }

    [Fact]
    public void AnInputBlockThatAnErrorHasLeftBehindEndsAfterSomeSeconds()
    {
        // The result is discarded, so the test itself never ends this block.
        _ = InputBlocker.Block();
        const int SecondsOfAnyBlock = 12;
        // The same 12 seconds are used twice: without an error they must leave the block in place,
        // and after an error they must be enough to end it.
        Game.RunFor(SecondsOfAnyBlock);
        Assert.True(Pointer.IsBlocked);

        Log.Exception(SimulatedException);
        Game.LoggedErrors.Clear();
        Game.RunFor(SecondsOfAnyBlock);
        Assert.False(Pointer.IsBlocked);
    }

    /// <summary>
    /// Returns null if no popup is open after the attempt. Callers that expect success therefore
    /// add "!".
    /// </summary>
    private static BasePopup? TryOpenPopup(Action<NoticePopup> initialize)
    {
        PopupManager.Open(initialize, isAutomatic: true);
        return PopupStack.FindPopupInTopLayer();
    }

    /// <summary>
    /// Escape closes the given popup, and 0.2 seconds later the queued notice must have taken its
    /// place. The final board check closes that notice.
    /// </summary>
    private void AssertPopupIsOpenAndNextPopupCanOpen(BasePopup popup)
    {
        Game.RunFor(1);
        Assert.Equal(Vector2.One, popup.Node.Scale);
        Assert.True(popup.IsOpeningAnimationFinished);
        OpenNoticePopupWhenIdle("next");
        Game.PressKey(Key.Escape);
        Game.RunFor(0.2f);
        Assert.Equal(["next"], OpenPopupNames);
        AssertBoardIsPlayableAfterPopup();
    }

    /// <summary>
    /// Escape closes the popup that is still open. The drag then yields a level 2 item only if
    /// neither a popup nor an input block is left.
    /// </summary>
    private void AssertBoardIsPlayableAfterPopup()
    {
        Game.LoggedErrors.Clear();
        Game.RunFor(1);
        Game.PressKey(Key.Escape);
        Game.RunFor(1);
        Game.Drag("1,5", "2,5");
        Game.RunFor(1);
        Assert.Equal(ItemCodes.MakeupLevel2, $"{Game.FindItem(2, 5)?.Entity}");
    }
}
