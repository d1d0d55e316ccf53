/*
 * Tests how open popups behave as a stack: how dark the screen gets, what Escape, background taps
 * and purchases close, what is reported and what is left behind. A typical test opens notice
 * popups through the helpers of PopupTestBase, lets game time pass with RunFor or RunFrames, and
 * then checks OpenPopupNames, recorded reports or the darkness of a rendered image. Dim
 * backgrounds change gradually, so the length of a wait, or its absence, is part of what a test
 * checks.
 */
namespace Tests.PopupsTests;

public class PopupStackTests : PopupTestBase
{
    /// <summary>A darkness of 1 is black.</summary>
    private const float DarknessBehindOnePopup = 0.8f;

    /// <summary>The lower popup darkens the screen by 40 %, and the upper one the rest by 85 %.</summary>
    private const float DarknessBehindTwoPopups = 1 - (1 - 0.4f) * (1 - 0.85f);

    /// <summary>
    /// Must stay outside the notice popup, or the taps in these tests would no longer hit the dim
    /// background.
    /// </summary>
    private static readonly Vector2 ScreenPositionBesidePopup = new(560, 100);

    /// <summary>Returns how much the dim backgrounds darken a white area.</summary>
    private static float MeasureDarknessBehindPopups()
    {
        // A white picture stretched over the popup container gives a known starting colour, so the
        // result does not depend on the screen behind the popups.
        var paper = new Node("Paper", PopupManager.FindPopupContainers()!.DefaultPopupContainer.Node).AddComponent<Picture>(p =>
            p.Solid = true
        );
        paper.Node.Stretch();
        using var image = Renderer.CaptureImage(0.1f);
        using var pixels = image.PeekPixels();
        // The paper must go before the next measurement or node count. The pixels were captured
        // above and can still be read.
        paper.Node.Destroy();
        // Maps a green value of 255 to 0 and one of 0x19 (25) to 1. With a darkness of 0.8, green
        // is 255 - 0.8 * 230 = 71, and (255 - 71) / 230 gives 0.8 again.
        return (255f - pixels.GetPixelColor(2, 2).Green) / (255 - 0x19);
    }

    /// <summary>
    /// The notice lies between two popups that match, so the test shows that closing goes by the
    /// condition and not by the position in the stack.
    /// </summary>
    [Fact]
    public void APurchaseClosesAllPopupsThatLedToItAndNoOthers()
    {
        // A purchase closes only popups that can lead to the shop.
        PopupManager.Open<EnergyPopup>(popup => popup.Initialize());
        OpenNoticePopup("notice");
        PopupManager.Open<InventoryPopup>(popup => popup.Initialize());
        PopupManager.PopupStack.CloseMatchingPopups(popup => popup.ClosesAfterPurchase());
        Assert.Equal(["notice"], OpenPopupNames);
    }

    [Fact]
    public void TheDimBackgroundsOfAllPopupsAddUp()
    {
        OpenNoticePopup("lower");
        Game.RunFor(0.5f);
        Assert.Equal(DarknessBehindOnePopup, MeasureDarknessBehindPopups(), 0.01f);
        var upper = OpenNoticePopup("upper");
        Game.RunFor(0.5f);
        // The expected value is 1 - 0.6 * 0.15 = 0.91, not the plain sum of 0.4 and 0.85.
        Assert.Equal(DarknessBehindTwoPopups, MeasureDarknessBehindPopups(), 0.01f);

        upper.OnCloseClicked();
        // Measured with no time in between: the darkness must still be between 0.8 and 0.92, so it
        // may neither jump below the level of one popup nor rise. Half a second later it has
        // settled at 0.8.
        Assert.InRange(MeasureDarknessBehindPopups(), DarknessBehindOnePopup, DarknessBehindTwoPopups + 0.01f);
        Game.RunFor(0.5f);
        Assert.Equal(DarknessBehindOnePopup, MeasureDarknessBehindPopups(), 0.01f);
    }

    /// <summary>
    /// Both popups close in the same frame. Right afterwards the screen must still be at least as
    /// dark as behind one popup, and only after half a second fully bright.
    /// </summary>
    [Fact]
    public void TheScreenGetsBrightGraduallyWhenTwoPopupsCloseTogether()
    {
        var (lower, upper) = (OpenNoticePopup("lower"), OpenNoticePopup("upper"));
        Game.RunFor(0.5f);
        upper.OnCloseClicked();
        lower.OnCloseClicked();
        Assert.InRange(MeasureDarknessBehindPopups(), DarknessBehindOnePopup, DarknessBehindTwoPopups + 0.01f);
        Game.RunFor(0.5f);
        Assert.Equal(0, MeasureDarknessBehindPopups(), 0.01f);
    }

    [Fact]
    public void ClosingALowerPopupKeepsTheDimBackgroundOfTheUpperOne()
    {
        var (lower, upper) = (OpenNoticePopup("lower"), OpenNoticePopup("upper"));
        lower.OnCloseClicked();
        Game.RunFor(0.5f);
        // An upper popup darkens by 0.85 while another lies below it. Once it is alone, its own
        // background must settle at the 0.8 of a single popup, which is compared here without a
        // tolerance.
        Assert.Equal(DarknessBehindOnePopup, upper.Layer!.ActiveBackground!.DimPicture.Alpha);
        Assert.Equal(DarknessBehindOnePopup, MeasureDarknessBehindPopups(), 0.01f);
    }

    [Fact]
    public void APopupThatFollowsTwoClosedPopupsHasTheUsualDimBackground()
    {
        var (lower, upper) = (OpenNoticePopup("lower"), OpenNoticePopup("upper"));
        // This one only waits in the queue, because two popups are open. It can open after both
        // have been closed.
        OpenNoticePopupWhenIdle("next");
        lower.OnCloseClicked();
        Game.RunFor(0.5f);
        upper.OnCloseClicked();
        // Opens the waiting popup at once, without running a frame. The measurement below
        // therefore happens while the background has just passed from one popup to the next, and
        // it must already show 0.8.
        DuePopupOpener.TryOpenDuePopupImmediately();
        Assert.Equal(["next"], OpenPopupNames);
        Assert.Equal(DarknessBehindOnePopup, MeasureDarknessBehindPopups(), 0.01f);
    }

    [Fact]
    public void TheScreenDoesNotFlashWhenOnePopupFollowsAnother()
    {
        var first = OpenNoticePopup("first");
        Game.RunFor(1);
        first.Close();
        OpenNoticePopup("second");
        // The first pass measures before any frame has run since the change, the later ones after
        // one more frame each. A single bright or doubly dark frame among them fails the test.
        for (int frame = 0; frame < 20; frame++)
        {
            Assert.Equal(DarknessBehindOnePopup, MeasureDarknessBehindPopups(), 0.02f);
            Game.RunFrames(1);
        }
    }

    [Fact]
    public void TheScreenStaysBrightUntilADelayedPopupOpens()
    {
        const float DelaySeconds = 0.8f;
        var popup = OpenNoticePopup("late");
        popup.DelayOpening(DelaySeconds);
        // Stops 0.1 seconds before the delay ends, at 0.7 seconds, when the background must not
        // have begun to darken.
        Game.RunFor(DelaySeconds - 0.1f);
        Assert.Equal(0, MeasureDarknessBehindPopups(), 0.02f);
        Game.RunFor(1);
        Assert.Equal(DarknessBehindOnePopup, MeasureDarknessBehindPopups(), 0.02f);
        // By now 1.7 seconds have passed, 0.9 of them after the delay, so the popup must have
        // reached its full size.
        Assert.Equal(Vector2.One, popup.Node.Scale);
    }

    /// <summary>Only five sorting orders exist for popups.</summary>
    [Fact]
    public void TheSixthPopupUsesTheSortingOrderOfTheFirst() =>
        Assert.Equal(
            [100, 200, 300, 400, 500, 100],
            Enumerable.Range(0, 6).Select(i => Sorting.GetLayerAndOrder(OpenNoticePopup($"{i}").Node).Order)
        );

    /// <summary>
    /// The first Escape comes right after the upper popup was opened and must be ignored; it must
    /// not fall through to the lower one either. The second comes a second later and closes the
    /// upper popup alone.
    /// </summary>
    [Fact]
    public void EscapeClosesOnlyTheTopPopupAndOnlyAfterItHasOpened()
    {
        OpenNoticePopup("lower");
        Game.RunFor(1);
        OpenNoticePopup("upper");
        Game.PressKey(Key.Escape);
        Game.RunFor(1);
        Assert.Equal(["lower", "upper"], OpenPopupNames);
        Game.PressKey(Key.Escape);
        Game.RunFor(1);
        Assert.Equal(["lower"], OpenPopupNames);
    }

    /// <summary>
    /// OpenNoticePopup opens with isAutomatic set and must stay silent. The direct call of Open
    /// leaves it out and counts as an action of the player. Each call of GetSoundsSinceLastCall
    /// starts a new list, so each check covers only the step before it.
    /// </summary>
    [Fact]
    public void APopupMakesASoundOnlyIfThePlayerOpensOrClosesIt()
    {
        Game.RunFor(1);
        IgnoreSoundsOfGameStart();
        OpenNoticePopup("automatic");
        Game.RunFor(1);
        Assert.Empty(Game.GetSoundsSinceLastCall());
        PopupManager.Open<NoticePopup>(popup => popup.Initialize("key_ok", "key_ok", "opened by the player"));
        Game.RunFor(1);
        Assert.Equal(["ButtonPress"], Game.GetSoundsSinceLastCall());
        Game.PressKey(Key.Escape);
        Game.RunFor(1);
        Assert.Equal(["ButtonPress"], Game.GetSoundsSinceLastCall());

        void IgnoreSoundsOfGameStart() => Game.GetSoundsSinceLastCall();
    }

    /// <summary>
    /// The tap comes a second after opening, so it is ignored because the popup opened
    /// automatically and not because it is still opening.
    /// </summary>
    [Fact]
    public void ATapBesideAPopupThatOpenedAutomaticallyDoesNotCloseIt()
    {
        OpenNoticePopup("open");
        Game.RunFor(1);
        Game.Tap(ScreenPositionBesidePopup);
        Assert.Equal(["open"], OpenPopupNames);
    }

    /// <summary>
    /// The same popup is tapped twice at the same place, and only ClosesOnlyByButtons changes in
    /// between, so nothing else can explain the different results.
    /// </summary>
    [Fact]
    public void ATapBesideAPopupClosesItUnlessOnlyItsButtonsMayCloseIt()
    {
        var popup = OpenNoticePopupWithClickableBackground();
        popup.ClosesOnlyByButtons = true;
        Game.Tap(ScreenPositionBesidePopup);
        Assert.Equal(["open"], OpenPopupNames);
        popup.ClosesOnlyByButtons = false;
        Game.Tap(ScreenPositionBesidePopup);
        Assert.Empty(OpenPopupNames);
    }

    /// <summary>Popups share one dim background. It must not keep the settings of the previous popup.</summary>
    [Fact]
    public void ATapBesideAPopupDoesNotCloseItJustBecauseItClosedThePreviousPopup()
    {
        // Leaves the shared background with IgnoresClicks set to false. The next popup opens
        // automatically and must set it back, or the second tap would close it.
        OpenNoticePopupWithClickableBackground();
        Game.Tap(ScreenPositionBesidePopup);
        Assert.Empty(OpenPopupNames);
        OpenNoticePopup("another");
        Game.RunFor(1);
        Game.Tap(ScreenPositionBesidePopup);
        Assert.Equal(["another"], OpenPopupNames);
    }

    /// <summary>
    /// A popup opened by OpenNoticePopup ignores taps on its background. The second of waiting lets
    /// it open fully before the background is made clickable.
    /// </summary>
    private BasePopup OpenNoticePopupWithClickableBackground()
    {
        var popup = OpenNoticePopup("open");
        Game.RunFor(1);
        popup.Layer!.ActiveBackground!.IgnoresClicks = false;
        return popup;
    }

    [Fact]
    public void DecliningAnOfferClosesItTogetherWithItsConfirmationPopup()
    {
        OpenAndDeclineOffer(confirmationPopupName: "sure");
        Assert.Empty(OpenPopupNames);
    }

    /// <summary>
    /// No time passes between opening and declining, so the measured duration would be about 0 and
    /// the report must show the minimum of 500 ms. The recorder has to exist before the popups open
    /// in order to hear their reports.
    /// </summary>
    [Fact]
    public void TheReportOfTheClosedConfirmationPopupContainsThePlayersAnswer()
    {
        const string ConfirmationPopupName = "sure",
            AnswerOfPlayer = "Give up",
            ReasonForOpeningOffer = "auto_gameplay";
        // The reported duration is always at least half a second.
        const int ShortestReportedDurationMs = 500;
        var reports = new RecordedBusEvents<AnalyticsEvents.PopupOpenedOrClosed>();
        OpenAndDeclineOffer(ConfirmationPopupName);
        var closingReport = Assert.Single(reports, report => report is { IsClosed: true, PopupName: ConfirmationPopupName });
        Assert.Equal(AnswerOfPlayer, closingReport.PopupDetail);
        Assert.Equal(ReasonForOpeningOffer, closingReport.OpenReason);
        Assert.Equal(ShortestReportedDurationMs, closingReport.OpenDurationMs);
        Assert.Equal(0, closingReport.MaxScrollPercent);
    }

    /// <summary>
    /// The decline button belongs to the confirmation popup, but it must close the offer below as
    /// well. DeclineOfferPopup knows which one from the offer it was given.
    /// </summary>
    private static void OpenAndDeclineOffer(string confirmationPopupName)
    {
        var offer = OpenNoticePopup("offer");
        DeclineOfferPopup.Open(confirmationPopupName, offer, DeclineOfferPopup.DefaultTitleKey, DeclineOfferPopup.DefaultDescriptionKey);
        PopupManager.FindActivePopup<DeclineOfferPopup>()!.OnDeclineOfferClicked();
    }

    /// <summary>
    /// An offer whose answer to IsOfferLostWhenDeclined can be chosen by a test.
    /// </summary>
    private sealed class Offer : BasePopup
    {
        /// <summary>
        /// Set while the component is being added. If left out it is false, which stands for an
        /// offer that will return.
        /// </summary>
        public bool IsLostWhenDeclined;

        public override bool IsOfferLostWhenDeclined => IsLostWhenDeclined;

        public override string GetNameForAnalytics() => "offer";
    }

    [Fact]
    public void EscapeDeclinesAnOfferThatWillReturn() =>
        Assert.Equal("Give up", PressEscapeAndGetReportedAnswer(isOfferLostWhenDeclined: false));

    [Fact]
    public void EscapeDoesNotDeclineAnOfferThatWillNotReturn() =>
        Assert.Equal("Rethink", PressEscapeAndGetReportedAnswer(isOfferLostWhenDeclined: true));

    /// <summary>
    /// Asks for confirmation, presses Escape and returns the answer in the closing report. The
    /// second before the key is needed because Escape is ignored while a popup opens. Escape must
    /// close the confirmation popup in both cases; only the answer differs.
    /// </summary>
    private string PressEscapeAndGetReportedAnswer(bool isOfferLostWhenDeclined)
    {
        var reports = new RecordedBusEvents<AnalyticsEvents.PopupOpenedOrClosed>();
        // The offer is a plain node and is not opened through PopupManager, so the two reports
        // expected below are the opening and closing of the confirmation popup.
        var offer = new Node("Offer", Node.Root).AddComponent<Offer>(offer => offer.IsLostWhenDeclined = isOfferLostWhenDeclined);
        DeclineOfferPopup.Open("sure", offer, "key_ok", "key_ok", "key_free");
        Game.RunFor(1);
        Game.PressKey(Key.Escape);
        Game.RunFor(1);
        Assert.Empty(OpenPopupNames);
        Assert.Equal([false, true], reports.Select(report => report.IsClosed));
        // The opening report has no answer yet, so its detail is empty.
        Assert.Equal("", reports.First().PopupDetail);
        return reports.Last().PopupDetail;
    }

    [Fact]
    public void ADeclineOfferPopupShowsTheGivenTextOnItsDeclineButton()
    {
        var offer = new Node("Offer", Node.Root).AddComponent<Offer>();
        DeclineOfferPopup.Open("sure", offer, "key_ok", "key_ok", "key_free");
        Assert.Equal(LocalizedTexts.Get("key_free"), PopupManager.FindActivePopup<DeclineOfferPopup>()!.DeclineButtonText.Text);
    }

    /// <summary>
    /// The day is remembered for each popup class, so QuitPopup does not count as opened. A shift
    /// of 24 hours reaches the next date whatever the time of day at which the test runs.
    /// </summary>
    [Fact]
    public void APopupThatOpenedYesterdayDoesNotCountAsOpenedToday()
    {
        OpenNoticePopup("seen");
        Assert.True(PopupManager.WasOpenedToday<NoticePopup>());
        Assert.False(PopupManager.WasOpenedToday<QuitPopup>());
        const int OneDay = 86_400;
        Game.ShiftClock(OneDay);
        Assert.False(PopupManager.WasOpenedToday<NoticePopup>());
    }

    /// <summary>
    /// Most popups have a layer of their own, which is destroyed with them. A popup that is a fixed part of its screen has none.
    /// </summary>
    [Fact]
    public void ClosingAPopupThatIsAFixedPartOfItsScreenOnlyHidesItWithoutAReport()
    {
        var reports = new RecordedBusEvents<AnalyticsEvents.PopupOpenedOrClosed>();
        // PopupManager would give the popup a layer.
        var popup = ViewFactory.Create<NoticePopup>("NoticePopup");
        PopupStack.AddToActivePopups(popup);
        // Without a layer the popup is not found as the top one, yet a click on the background
        // must still reach it through the list of active popups.
        Assert.Null(PopupStack.FindPopupInTopLayer());
        PopupStack.OnBackgroundClicked();
        Assert.True(popup.IsAlive());
        Assert.False(popup.Node.Active);
        Assert.False(PopupManager.IsAnyPopupActive());
        // Destroyed before the reports are checked, so that a report sent on destruction would be
        // noticed too.
        popup.Node.Destroy();
        Assert.Empty(reports);
    }

    /// <summary>
    /// The container is destroyed with the popup still open, so Close is never called on it. The
    /// stack must stop counting it as active, or the queue would wait forever.
    /// </summary>
    [Fact]
    public void PopupsThatAreDestroyedWithTheirScreenDoNotBlockTheNextOne()
    {
        OpenNoticePopup("lost");
        Game.RunFor(1);
        PopupManager.FindPopupContainers()!.Node.Destroy();
        ViewFactory.Create("PopupContainer");
        OpenNoticePopupWhenIdle("next");
        DuePopupOpener.TryOpenDuePopupImmediately();
        Assert.Equal(["next"], OpenPopupNames);
    }

    [Fact]
    public void OpeningAndClosingTwoHundredPopupsLeavesNoNodesLayersOrTweensBehind()
    {
        var screen = PopupManager.FindPopupContainers()!.Node;
        (int Nodes, int Layers, int Tweens) Count()
        {
            // Lets running animations end before counting, or their nodes and tweens would look
            // like leftovers.
            Game.RunFor(1);
            return (screen.GetSelfAndDescendants().Count(), PopupStack.ActiveLayers.Count, ActiveTweens.Count);
        }

        // The first popup may create objects that are kept for later ones. It is opened before the
        // first count so that they do not count as a leak.
        OpenNoticePopup("warm-up").OnCloseClicked();
        var before = Count();
        for (int i = 0; i < 200; i++)
        {
            var popup = OpenNoticePopup("again");
            // Most popups close before they are visible.
            var hasTimeToOpen = i % 20 == 0;
            // Every twentieth popup, 10 of the 200, gets 30 frames. The other 190 are closed in
            // the frame in which they were opened, which tests that an unfinished opening is
            // cleaned up too.
            Game.RunFrames(hasTimeToOpen ? 30 : 0);
            popup.OnCloseClicked();
        }
        Assert.Equal(before, Count());
    }
}
