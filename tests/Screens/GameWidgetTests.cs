/*
 * Checks small widgets one at a time: toasts, countdowns, composed card pictures, leaderboard rows
 * and the figure of the quit popup. A test builds its widget under Canvas or through CreateView,
 * gives it a value and reads the resulting text, size or visibility. Time passes only through
 * Engine.RunFor, so fades and animations stand still between those calls. The toast tests get
 * their presenter from CreateWarningTextPresenter, and whoever checks reuse must keep that one
 * presenter, because another call builds another pool.
 */
namespace Tests.ScreensTests;

public class GameWidgetTests : UiTestBase
{
    /// <summary>
    /// xUnit creates a new instance for every test case, so the registration is repeated before
    /// each of them.
    /// </summary>
    public GameWidgetTests() => HeadlessGame.RegisterViewClasses();

    [Fact]
    public void AToastNearTheCornerOfTheScreenIsMovedInside()
    {
        var cornerOfScreen = Camera.CurrentVisibleArea.Min;
        var toast = ShowToast(CreateWarningTextPresenter(), position: cornerOfScreen);
        // The toast was requested at the minimum corner, so its own minimum is the point that
        // would stick out. The small expansion absorbs rounding when the toast touches the edge
        // exactly.
        Assert.True(Camera.CurrentVisibleArea.Expand(0.001f).Contains(toast.Text.Node.WorldRect.Min));
    }

    /// <summary>
    /// Long enough for the short message of ShowToast. Wide texts and sentences stay longer: the
    /// language tests below still find them fully visible after 2.5 seconds.
    /// </summary>
    private const float SecondsUntilToastHasFaded = 2;

    [Fact]
    public void AToastThatHasFadedIsReusedAndVisibleAgain()
    {
        var presenter = CreateWarningTextPresenter();
        var toast = ShowToast(presenter);
        Engine.RunFor(SecondsUntilToastHasFaded);
        var nextToast = ShowToast(presenter);
        Assert.Same(toast, nextToast);
        // The reused toast ended its first life at alpha 0. Half a second lets it fade in again,
        // and a toast that kept the old alpha would fail here.
        Engine.RunFor(0.5f);
        const int FullyVisible = 1;
        Assert.Equal(FullyVisible, toast.ContainerGroup.Alpha);
    }

    [Fact]
    public void AReusedToastCallsTheCallbackOfEachMessageOnce()
    {
        var presenter = CreateWarningTextPresenter();
        int firstCallbackCount = 0,
            secondCallbackCount = 0;
        ShowToast(presenter, () => firstCallbackCount++);
        Engine.RunFor(SecondsUntilToastHasFaded);
        ShowToast(presenter, () => secondCallbackCount++);
        // The second message needs time to appear and fade before its callback is due. If the
        // toast still held the first callback, the first count would now be 2.
        Engine.RunFor(0.5f + SecondsUntilToastHasFaded);
        Assert.Equal((1, 1), (firstCallbackCount, secondCallbackCount));
    }

    [Fact]
    public void ANewToastHidesThePreviousOne()
    {
        var presenter = CreateWarningTextPresenter();
        // Tuple elements are evaluated from left to right, so first is shown before second. No
        // time passes between them, so the first toast is still in use and the second message
        // needs another one.
        var (first, second) = (ShowToast(presenter), ShowToast(presenter));
        Assert.False(first.Text.Enabled);
        Assert.True(second.Text.Enabled);
    }

    [Fact]
    public void ToastsAreReusedInTheOrderInWhichTheyWereShown()
    {
        var presenter = CreateWarningTextPresenter();
        var (first, second) = (ShowToast(presenter), ShowToast(presenter));
        // In the first pass both toasts have faded and the older one is expected. In the second
        // pass the first has been shown again and has faded too, but second has been idle for
        // longer and must come next.
        foreach (var toast in new[] { first, second })
        {
            Engine.RunFor(SecondsUntilToastHasFaded);
            Assert.Same(toast, ShowToast(presenter));
            Assert.True(toast.Text.Enabled);
        }
    }

    [FactWithGameFonts]
    public void AShortToastHasOneLineInEveryLanguageAndFadesSoon() =>
        AssertToastFitsInEveryLanguage("key_notready", lineCount: 1, isStillVisibleAfterAWhile: false);

    [FactWithGameFonts]
    public void AToastThatIsWiderThanTheScreenHasTwoLinesInEveryLanguageAndIsShownForLonger() =>
        AssertToastFitsInEveryLanguage("key_town_movedout", lineCount: 2, isStillVisibleAfterAWhile: true);

    [FactWithGameFonts]
    public void AThankYouFitsOneLineInEveryLanguageAndIsShownForLonger() =>
        AssertToastFitsInEveryLanguage("key_rate_thanks", lineCount: 1, isStillVisibleAfterAWhile: true, WarningText.Options.Sentence);

    /// <summary>
    /// Shows the text in one language after another with the same presenter, so a toast that is
    /// still visible is followed directly by the next. Without options, the default ones apply.
    /// </summary>
    private void AssertToastFitsInEveryLanguage(
        string textKey,
        int lineCount,
        bool isStillVisibleAfterAWhile,
        WarningText.Options? options = null
    )
    {
        var presenter = CreateWarningTextPresenter();
        foreach (var language in Localizer.LanguageCodes)
        {
            LocalizedTexts.CurrentLanguage = language;
            var toast = presenter.ShowWithOptions(Camera.CurrentVisibleArea.Center, LocalizedTexts.Get(textKey), Canvas, options ?? new())!;
            // This moment separates the two durations: a short toast has faded completely (alpha
            // 0), while a longer one has not begun to fade (alpha 1).
            Engine.RunFor(2.5f);
            Assert.Equal(lineCount, toast.Text.LineCount);
            Assert.False(toast.Text.IsTooLargeForNode);
            Assert.InRange(toast.Container.Size.X, 0, Screen.Width);
            Assert.Equal(isStillVisibleAfterAWhile ? 1 : 0, toast.ContainerGroup.Alpha);
        }
    }

    private const long MsPerSecond = 1000,
        MsPerMinute = 60 * MsPerSecond,
        MsPerHour = 60 * MsPerMinute,
        MsPerDay = 24 * MsPerHour;

    /// <summary>
    /// Time is cut off, not rounded: 86,399,999 ms is still "23h 59m". Hours, minutes and seconds
    /// are padded to two digits in the leading place, as in "09h 59m", but days are not. A negative
    /// time counts as zero.
    /// </summary>
    [Theory]
    [InlineData(MsPerDay, "1d 0h")]
    [InlineData(MsPerDay - 1, "23h 59m")]
    [InlineData(10 * MsPerHour - 1, "09h 59m")]
    [InlineData(MsPerMinute + MsPerSecond, "01m 01s")]
    [InlineData(-1, "00m 00s")]
    public void ACountdownShowsItsTwoLargestUnits(long milliseconds, string text)
    {
        var countdown = CreateView<FeatureCountdownView>("Countdown");
        countdown.UpdateZeroPaddedCountdownText(milliseconds);
        Assert.Equal(text, countdown.CountdownText.Text);
    }

    [Theory]
    [InlineData(MsPerDay, true)]
    [InlineData(MsPerDay - 1, true)]
    [InlineData(10 * MsPerHour - 1, true)]
    [InlineData(MsPerMinute + MsPerSecond, true)]
    [InlineData(-1, false)]
    public void TheClockIconOfACountdownMovesUntilTheTimeIsOver(long remainingMilliseconds, bool isMoving)
    {
        // The clock icon follows the same call that sets the text, so one update is enough to
        // start or stop it.
        var countdown = CreateView<FeatureCountdownView>("Countdown");
        countdown.UpdateZeroPaddedCountdownText(remainingMilliseconds);
        Assert.Equal(isMoving, countdown.ClockIconAnimation!.Enabled);
    }

    [Fact]
    public void TheClockIconStopsWhenTheCountdownExpires()
    {
        var countdown = CreateView<FeatureCountdownView>("Countdown");
        // The positive time comes first so that the icon has a running state to leave. The overdue
        // time must then read like 0 and not like a negative duration.
        countdown.UpdateCountdownText(5_000);
        countdown.UpdateCountdownText(-5_000);
        Assert.Equal(TimeFormatter.GetCountdownText(0), countdown.CountdownText.Text);
        Assert.False(countdown.ClockIconAnimation!.Enabled);
    }

    [Fact]
    public void TheCountdownOfAnItemCanShowMoreThanAMinuteInSeconds()
    {
        const int MoreThanAMinute = 65;
        var clock = new Node("Clock", Canvas).AddComponent<SelectedItemCountdown>();
        (clock.CountdownText, clock.ClockIcon) = (clock.Node.AddComponent<Label>(), new Node("Icon", clock.Node));
        // This call shows minutes and seconds.
        clock.ShowRemainingTime(MoreThanAMinute, isRunning: true);
        // The text must change although the remaining time is the same.
        clock.ShowRemainingTimeInSeconds(MoreThanAMinute);
        // The expected text is "65" followed by the localized unit, not one minute and five
        // seconds. Skipping the update because 65 was already shown would leave the old format in
        // place.
        Assert.Equal(MoreThanAMinute + LocalizedTexts.Get("key_second_sec"), clock.CountdownText.Text);
    }

    [Fact]
    public void AFinishedCountdownCanStartAgain()
    {
        var countdown = CreateView<FeatureCountdownView>("Countdown");
        // Zero already counts as finished. The same view is then given a positive time, so both
        // texts have to swap back.
        countdown.ShowCountdownOrFinishedText(0);
        Assert.True(countdown.FinishedText.Node.IsActiveInTree);
        Assert.False(countdown.CountdownText.Node.IsActiveInTree);

        countdown.ShowCountdownOrFinishedText(5_000);
        Assert.True(countdown.CountdownText.Node.IsActiveInTree);
        Assert.False(countdown.FinishedText.Node.IsActiveInTree);
        Assert.Equal(TimeFormatter.GetCountdownText(5_000), countdown.CountdownText.Text);
    }

    /// <summary>
    /// The first sum is 90,061 seconds: one day and one hour, or 25 hours and one minute if days
    /// are not allowed. Below a minute only the seconds remain, without a leading "0m".
    /// </summary>
    [Theory]
    [InlineData(MsPerDay + MsPerHour + MsPerMinute + MsPerSecond, true, "1d 1h")]
    [InlineData(MsPerDay + MsPerHour + MsPerMinute + MsPerSecond, false, "25h 1m")]
    [InlineData(MsPerMinute + MsPerSecond, false, "1m 1s")]
    [InlineData(45 * MsPerSecond, true, "45s")]
    public void ADurationIsFormattedWithItsTwoLargestUnits(long milliseconds, bool useDays, string text)
    {
        const double IgnoredFraction = 0.5;
        // The integer division gives whole seconds, and the half second added to them must not
        // change the text.
        Assert.Equal(text, TimeFormatter.GetTwoUnitDurationText(milliseconds / MsPerSecond + IgnoredFraction, useDays));
    }

    [Fact]
    public void PartsOfACardPictureHaveTheirConfiguredSizeAndRotationAndANegativeSizeMirrorsThem()
    {
        const int CardSize = 300;
        var card = new Node("Card", Canvas) { Size = new(CardSize) }.AddComponent<ComposedCardPicture>();
        // Each part has a sprite, a position, a size in percent and an optional rotation.
        const string UsualPart = $"{ItemCodes.MakeupLevel5} 0 0 40",
            MirroredPart = $"{ItemCodes.MakeupLevel5} 0 0 -40 12";
        const string Backdrop = "coin";
        card.ShowPictureParts(Backdrop, $"{UsualPart}; {MirroredPart}");

        // The first child shows the backdrop.
        var parts = card.Node.Children.Skip(1).ToList();
        // 40 percent of 300 is 120. The part with -40 has the same positive width, and its sign
        // shows only in Flipped. A part without a fourth value has rotation 0.
        Assert.All(parts, part => Assert.Equal(0.4f * CardSize, part.Size.X));
        Assert.Equal([false, true], parts.Select(part => part.Flipped));
        Assert.Equal([0, 12], parts.Select(part => part.Rotation));
    }

    /// <summary>
    /// Ranks 3 and 4 lie on both sides of the limit. Medal and rank text exclude each other, so
    /// both are checked.
    /// </summary>
    [Theory]
    [InlineData(1, true)]
    [InlineData(3, true)]
    [InlineData(4, false)]
    public void TheFirstThreeRowsOfTheLeaderboardShowAMedalInsteadOfTheRank(int rank, bool hasMedal)
    {
        var row = CreateView<LeaderboardRow>("LeaderboardRow");
        row.ShowCurrentPlayer(rank, "Rosie", playerLevel: 5);
        Assert.Equal(hasMedal, row.MedalPicture.Node.IsActiveInTree);
        Assert.Equal(!hasMedal, row.RankText.Node.IsActiveInTree);
    }

    [Fact]
    public void TheFigureOfTheQuitPopupAppearsAfterAMomentAndPlaysAllItsAnimations()
    {
        const string FirstClip = "arrive",
            LastClip = "wave";
        var figure = CreateView<QuitPopup>(nameof(QuitPopup)).Node.GetComponentInChildren<Figure>()!;
        // The figure is still scaled to zero after 0.1 seconds and has its full size after 0.4
        // seconds in total, when the first clip is playing.
        Engine.RunFor(0.1f);
        Assert.Equal(Vector2.Zero, figure.Node.Scale);
        Engine.RunFor(0.3f);
        Assert.Equal(Vector2.One, figure.Node.Scale);
        Assert.Equal(FirstClip, figure.GetPlayback()!.ClipName);
        const float SecondsForAllAnimations = 10;
        // After this time the last clip must still be the current one, so the sequence neither
        // starts over nor ends without a playback.
        Engine.RunFor(SecondsForAllAnimations);
        Assert.Equal(LastClip, figure.GetPlayback()!.ClipName);
    }

    /// <summary>
    /// Builds a separate pool for each call, so toasts of one presenter cannot be handed out by
    /// another.
    /// </summary>
    private static WarningTextPresenter CreateWarningTextPresenter()
    {
        var viewPool = new Node("Master").AddComponent<CrossSceneViewPool>();
        viewPool.Initialize();
        return viewPool.WarningTextPresenter;
    }

    /// <summary>
    /// Shows a message that is short enough to fade within SecondsUntilToastHasFaded. Without a
    /// position it appears in the center of the visible area, away from the edges that would move
    /// it.
    /// </summary>
    private WarningText ShowToast(WarningTextPresenter presenter, Action? onFinished = null, Vector2? position = null) =>
        presenter.ShowWithOptions(
            position ?? Camera.CurrentVisibleArea.Center,
            "One chest at a time!",
            Canvas,
            new() { OnFinished = onFinished }
        )!;
}
