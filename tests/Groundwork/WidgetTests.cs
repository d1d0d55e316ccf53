/*
 * Checks small interface parts one by one: pooled copies, tooltips, toasts, progress bars,
 * countdowns, badges, card pictures and a popup figure. Tests build a part from a named view or
 * from bare nodes under the canvas, change it, and run the engine for as long as its animation
 * needs. Where no time is run between a call and its check, the effect has to be immediate.
 * Expected values are often taken at the limits, such as zero, a value above the maximum or a
 * negative time. CreateProgressBar, CreateToastFactory and ShowToast hold the setup that several
 * tests share.
 */
namespace Tests.GroundworkTests;

public class WidgetTests : UiTestBase
{
    [Fact]
    public void AnObjectPoolReusesCopiesInTheOrderInWhichTheyWereReturned()
    {
        var pool = Canvas.AddComponent<ObjectPooler>();
        pool.Initialize([new("Badge", "badge", InitialCount: 2)]);
        // Both spellings draw from the same pool.
        var (first, second) = (pool.TakeCopy("badge")!, pool.TakeCopy("Badge")!);
        // Returning a copy twice, or a node that is not from the pool, has no effect.
        foreach (var copy in new[] { second, first, second, new Node("Foreign") })
            pool.ReturnCopy(copy);
        // Copies come back first in, first out: second was returned before first.
        Assert.Equal([second, first], [pool.TakeCopy("badge"), pool.TakeCopy("badge")]);
        // Had the repeated return been stored, this third request would hand out second again
        // while it is in use.
        Assert.DoesNotContain(pool.TakeCopy("badge"), new[] { first, second });
    }

    [Fact]
    public void AnObjectPoolDoesNotReuseACopyThatWasDestroyedWithItsParent()
    {
        var (pool, scene) = (Canvas.AddComponent<ObjectPooler>(), new Node("Scene"));
        pool.Initialize([new("Badge", "badge")]);
        // The copy is taken with the scene as its parent and is already back in the pool when the
        // scene is destroyed, so the pool must check whether a stored copy is alive.
        pool.ReturnCopy(pool.TakeCopy("badge", scene)!);
        scene.Destroy();
        Assert.True(pool.TakeCopy("badge").IsAlive());
    }

    [Theory]
    [InlineData("Chest", true)]
    [InlineData("Chest Chest", false)]
    [InlineData("Chest Tooltip", false)]
    [InlineData("Chest px:20,1800", false)]
    [InlineData("Chest Chest Chest", true)]
    [InlineData("Chest px:20,1800 Chest", true)]
    public void TappingAChestOpensItsTooltipAndTheNextTapAnywhereClosesIt(string taps, bool isOpen)
    {
        // The chest and the tooltip are 600 apart and 100 wide, so a tap on one cannot hit the
        // other.
        var chest = new Node("Chest", Canvas) { Size = new(100, 100), Position = new(-300, 0) };
        var tooltip = new Node("Tooltip", Canvas) { Size = new(100, 100), Position = new(300, 0) }.AddComponent<TooltipPanel>();
        tooltip.Node.SetActive(false);
        chest.AddComponent<Button>().Clicked += () => tooltip.Toggle(chest);
        // Each word is one tap, on a node or on a pixel. For "Chest Chest", the second tap both
        // lands outside the tooltip and clicks the chest, and must not close and reopen it.
        foreach (var target in taps.Split(' '))
        {
            Engine.Tap(target);
            // Opening or closing has to finish before the next tap or the final check.
            Engine.RunFor(1);
        }
        Assert.Equal(isOpen, tooltip.Node.Active);
    }

    [Fact]
    public void AToastForTheCornerOfTheScreenIsMovedInside()
    {
        var toast = ShowToast(CreateToastFactory());
        // The toast is requested at the minimum corner, so this is the corner that would stick
        // out. The small margin allows for rounding.
        Assert.True(Camera.CurrentVisibleArea.Expand(0.001f).Contains(toast.Text.Node.WorldRect.Min));
    }

    [Fact]
    public void AFadedToastIsReusedForTheNextMessageAndCallsBackOncePerMessage()
    {
        var factory = CreateToastFactory();
        int callbackCount = 0;
        var toast = ShowToast(factory, () => callbackCount++);
        Engine.RunFor(2);
        // The same object is returned only if the first message has faded within the two seconds.
        Assert.Same(toast, ShowToast(factory, () => callbackCount++));
        Engine.RunFor(0.5f);
        // Fading has left the text transparent, so reuse has to restore its alpha.
        Assert.Equal(1, toast.Text.Alpha);
        Engine.RunFor(2);
        Assert.Equal(2, callbackCount);
    }

    [Fact]
    public void ANewToastHidesThePreviousOneAndBothCanBeShownAgain()
    {
        var factory = CreateToastFactory();
        // The tuple is evaluated from left to right, so the second toast appears while the first
        // is still shown.
        var (first, second) = (ShowToast(factory), ShowToast(factory));
        Assert.False(first.Text.Enabled);
        Assert.True(second.Text.Enabled);
        // Two toasts exist, so there are two rounds. A toast that was hidden early must be enabled
        // again when it is reused.
        for (int i = 0; i < 2; i++)
        {
            Engine.RunFor(3);
            Assert.True(ShowToast(factory).Text.Enabled);
        }
    }

    /// <summary>This applies to every language. A longer text is also shown for longer.</summary>
    [Theory]
    [NeedsFonts]
    [InlineData("key_notready", 1, 0)]
    [InlineData("key_town_movedout", 2, 1)]
    public void AToastThatIsWiderThanTheScreenHasASecondLine(string key, int lineCount, float alphaAfterAWhile)
    {
        var factory = CreateToastFactory();
        foreach (var language in Localizer.LanguageCodes)
        {
            // The language has to be set before the text is looked up.
            LocalizedTexts.Language = language;
            var text = factory.ShowWithOptions(Camera.CurrentVisibleArea.Center, LocalizedTexts.Get(key), Canvas, new())!.Text;
            // By now the text with one line has faded to 0, while the one with two lines is still
            // fully visible.
            Engine.RunFor(2.5f);
            Assert.Equal(lineCount, text.LineCount);
            Assert.False(text.IsTooLargeForNode);
            Assert.Equal(alphaAfterAWhile, text.Alpha);
        }
    }

    [Fact]
    public void ATooltipThatIsOpenedWhileItClosesStaysOpenAndCanBeClosedLater()
    {
        var tooltip = new Node("Tooltip", Canvas).AddComponent<TooltipPanel>();
        tooltip.Open();
        tooltip.Close();
        // Two frames start the closing but do not complete it.
        Engine.RunFrames(2);
        tooltip.Open();
        // Long enough for the interrupted closing to end. If it were still running, it would
        // deactivate the tooltip here.
        Engine.RunFor(1);
        Assert.True(tooltip.Node.Active);

        // Opening an open tooltip must not keep the following Close from working.
        tooltip.Open();
        tooltip.Close();
        Engine.RunFor(1);
        Assert.False(tooltip.Node.Active);
    }

    [Fact]
    public void TheAnimationOfAProgressBarReturnsWhetherTheBarHasChanged()
    {
        var bar = CreateProgressBar(max: 10, value: 2);
        // The bar already shows 2, so nothing changes and the result is false.
        Assert.False(Engine.RunUntilCompleted(bar.AnimateToValueAndWait(2)));
        // 25 exceeds the maximum of 10, so the bar stops at a share of 1.
        Assert.True(Engine.RunUntilCompleted(bar.AnimateToValueAndWait(25)));
        Assert.Equal(1, bar.GetShownShare());
    }

    [Fact]
    public void AProgressBarCanChangeWithoutAnimation()
    {
        var bar = CreateProgressBar(max: 10, value: 2);
        bar.AnimateToValue(4, new() { SkipsAnimation = true });
        // No frame has run since the call, so the share of 4 / 10 must be there at once.
        Assert.Equal(0.4f, bar.GetShownShare());
    }

    [Fact]
    public void InitializingAProgressBarCompletesItsAnimation()
    {
        var bar = CreateProgressBar(max: 10, value: 4);
        // With a duration of 100 s the animation cannot end by itself within this test, so only
        // Initialize can complete it.
        var animation = bar.AnimateToValueAndWait(5, duration: 100);
        Engine.RunFor(0.1f);
        bar.Initialize(0, 0);
        Assert.True(Engine.RunUntilCompleted(animation, timeoutSeconds: 1));
        // A maximum of 0 gives an empty bar and not the undefined result of 0 / 0.
        Assert.Equal(0, bar.GetShownShare());
    }

    /// <summary>A fill that is narrower than its height could not have round ends. An empty bar shows no fill.</summary>
    [Theory]
    [InlineData(0, false)]
    [InlineData(1, true)]
    [InlineData(50, true)]
    [InlineData(100, true)]
    public void TheFillOfAProgressBarIsAtLeastAsWideAsItIsHigh(int value, bool isVisible)
    {
        var bar = CreateProgressBar(max: 100, value);
        Engine.RunFor(0.1f);
        var area = bar.GetFillArea().Size;
        Assert.Equal(isVisible, bar.FillImage.Enabled);
        // A value of 1 would give one percent of the width, so the height takes over as the
        // minimum. At 0 the width is still the height, and only the disabled image hides the fill.
        Assert.Equal(MathF.Max(area.Y, area.X * value / 100), bar.FillImage.Node.Size.X);
    }

    /// <summary>The ring shows the progress from 10 to 30 and has a radius of 100.</summary>
    [Theory]
    [InlineData(10, 0, -1, 0)]
    [InlineData(15, 0.25f, 0, 1)]
    [InlineData(20, 0.5f, 1, 0)]
    public void TheHeadOfACircularProgressBarIsAtTheEndOfItsFill(int value, float fill, float x, float y)
    {
        var ring = new Node("Ring", Canvas).AddComponent<CircularImageProgressBar>();
        (ring.HeadNode, ring.FillMask) = (
            new Node("Head", ring.Node),
            new Node("Mask", ring.Node) { Size = new(200) }.AddComponent<Picture>()
        );
        ring.SetRange(10, 30);
        ring.SetValue(value);
        // The share counts from the lower end of the range: (15 - 10) / (30 - 10) = 0.25.
        Assert.Equal(fill, ring.FillMask.Fill, 0.001f);
        // The head starts at (-100, 0), passes (0, 100) at a quarter and reaches (100, 0) at half.
        // The radius is half the mask's size of 200.
        Assert.Equal(0, Vector2.Distance(100 * new Vector2(x, y), ring.HeadNode.Position), 0.01f);
        ring.SetValue(ring.Max);
        Assert.True(ring.HeadNode.Active);
    }

    [Theory]
    [InlineData(20, 25, 0.95f)]
    [InlineData(20, 10, 0.5f)]
    [InlineData(20, 0, 0.01f)]
    [InlineData(0, 0, 0)]
    public void ACircularProgressBarNeverFillsTheWholeCircle(int max, int value, float fill)
    {
        var ring = CreateView<CircleFillHandler>("ProgressRing");
        ring.alwaysEmptyPercent = 10;
        ring.Initialize(max, value);
        // A value above the maximum stops at 0.95, and a value of 0 still shows 0.01. Only a
        // maximum of 0 leaves the ring empty.
        Assert.Equal(fill, ring.circleFillImage.Fill, 0.0001f);
    }

    [Theory]
    [InlineData(86_400_000, "1d 0h")]
    [InlineData(86_399_999, "23h 59m")]
    [InlineData(35_999_999, "09h 59m")]
    [InlineData(61_000, "01m 01s")]
    [InlineData(-1, "00m 00s")]
    public void ACountdownShowsItsTwoLargestUnits(long milliseconds, string text)
    {
        var countdown = CreateView<FeatureCountdownView>("Countdown");
        // Units are cut off and not rounded: one millisecond less than a day is "23h 59m". Hours
        // below ten get a leading zero, and a negative time counts as zero.
        countdown.SetRemainingTimeInTwoUnits(milliseconds);
        Assert.Equal(text, countdown.CountdownText.Text);
    }

    [Theory]
    [InlineData(86_400_000, true)]
    [InlineData(86_399_999, true)]
    [InlineData(35_999_999, true)]
    [InlineData(61_000, true)]
    [InlineData(-1, false)]
    public void TheClockOfACountdownMovesUntilTheTimeIsOver(long milliseconds, bool isMoving)
    {
        var countdown = CreateView<FeatureCountdownView>("Countdown");
        countdown.SetRemainingTimeInTwoUnits(milliseconds);
        Assert.Equal(isMoving, countdown.ClockAnimator!.Enabled);
    }

    [Fact]
    public void AnExpiredCountdownShowsZeroAndItsClockStops()
    {
        var countdown = CreateView<FeatureCountdownView>("Countdown");
        // The clock has to be running first, so that the next call is what stops it.
        countdown.SetRemainingTime(5_000);
        countdown.SetRemainingTime(-5_000);
        Assert.Equal(TimeTexts.GetCountdownText(0), countdown.CountdownText.Text);
        Assert.False(countdown.ClockAnimator!.Enabled);
    }

    [Fact]
    public void TheCountdownOfAnItemChangesFromMinutesToSecondsForTheSameDuration()
    {
        var clock = new Node("Clock", Canvas).AddComponent<InfoAreaCountdown>();
        (clock.CountdownText, clock.ClockIcon) = (clock.Node.AddComponent<Label>(), new Node("Icon", clock.Node));
        clock.ShowDuration(65, isRunning: true);
        // The duration is the same as before, but the text must still change. All 65 seconds are
        // shown, without carrying a minute.
        clock.ShowSecondsOnly(65);
        Assert.Equal("65" + LocalizedTexts.Get("key_second_sec"), clock.CountdownText.Text);
    }

    [Fact]
    public void AFinishedCountdownCanStartAgain()
    {
        var countdown = CreateView<FeatureCountdownView>("Countdown");
        countdown.ShowRemainingTimeOrFinished(0);
        Assert.True(countdown.FinishedText.Node.IsActiveInTree);
        Assert.False(countdown.CountdownText.Node.IsActiveInTree);

        // The two labels exclude each other, so a new time must hide the finished text as well as
        // show the countdown.
        countdown.ShowRemainingTimeOrFinished(5_000);
        Assert.True(countdown.CountdownText.Node.IsActiveInTree);
        Assert.False(countdown.FinishedText.Node.IsActiveInTree);
        Assert.Equal(TimeTexts.GetCountdownText(5_000), countdown.CountdownText.Text);
    }

    /// <summary>
    /// 90,061 s are 1 day, 1 hour, 1 minute and 1 second. Without days, the day becomes 24 more
    /// hours, hence "25h 1m". The half second that is added must be dropped and not rounded up.
    /// </summary>
    [Theory]
    [InlineData(90_061, true, "1d 1h")]
    [InlineData(90_061, false, "25h 1m")]
    [InlineData(61, false, "1m 1s")]
    [InlineData(45, true, "45s")]
    public void ADurationIsFormattedWithItsTwoLargestUnitsWithOrWithoutDays(long seconds, bool useDays, string text) =>
        Assert.Equal(text, AnimationHelper.FormatDuration(seconds + 0.5, useDays));

    [Theory]
    [InlineData(0, false)]
    [InlineData(1, true)]
    [InlineData(2, true)]
    public void ANotificationBadgeWithACountIsHiddenOnlyAtZero(int count, bool isShown)
    {
        var badge = CreateView<NotificationBadge>("Badge");
        // The badge is visible before the tested count is set, so a count of 0 has to hide it
        // actively.
        badge.ShowCount(3);
        badge.ShowCount(count);
        Assert.Equal(isShown, badge.IsActive());
        Assert.Equal(isShown, badge.NotificationText.Node.IsActiveInTree);

        badge.HideBadge();
        // The count is the same as before HideBadge, and must still bring the badge back.
        badge.ShowCount(count);
        Assert.Equal(isShown, badge.IsActive());
        // The text is written even for 0, when the badge is hidden.
        Assert.Equal($"{count}", badge.NotificationText.Text);
    }

    [Fact]
    public void APartOfACardPictureWithNegativeSizeIsMirrored()
    {
        const int CardSize = 300;
        var card = new Node("Card", Canvas) { Size = new(CardSize) }.AddComponent<CardPicture>();
        // Each part has a sprite, a position, a size in percent of the card and an optional rotation.
        card.Show("coin", "11_5 0 0 40; 11_5 0 0 -40 12");

        // The first child of the card is not one of the two parts.
        var parts = card.Node.Children.Skip(1).ToList();
        // 40 percent of 300 is 120. The part with -40 has the same positive width, and its sign
        // only sets Flipped.
        Assert.All(parts, part => Assert.Equal(0.4f * CardSize, part.Size.X));
        Assert.Equal([false, true], parts.Select(part => part.Flipped));
        Assert.Equal([0, 12], parts.Select(part => part.Rotation));
    }

    [Theory]
    [InlineData(1, true)]
    [InlineData(3, true)]
    [InlineData(4, false)]
    public void TheFirstThreeRowsOfTheLeaderboardShowAMedalInsteadOfTheRank(int rank, bool hasMedal)
    {
        var row = CreateView<LeaderboardRow>("LeaderboardItem");
        row.ShowOwnRow(rank, "Rosie", level: 5);
        Assert.Equal(hasMedal, row.MedalPicture.Node.IsActiveInTree);
        Assert.Equal(!hasMedal, row.RankText.Node.IsActiveInTree);
    }

    [Fact]
    public void AnExclamationMarkDoesNotReplaceTheTextOfAHoppingBadge()
    {
        var badge = CreateView<NotificationBadge>("Badge");
        badge.ShowHopping(isText: true);
        // The later request without text must leave the text in place.
        badge.ShowHopping(isText: false);
        Engine.RunFor(3.5f);
        Assert.False(badge.ExclamationMark.Active);
    }

    [Fact]
    public void HidingAHoppingBadgeEndsItsAnimation()
    {
        var badge = CreateView<NotificationBadge>("Badge");
        badge.ShowHopping(isText: true);
        Engine.RunFor(3.5f);
        Assert.True(badge.Badge.Scale.X > 1, "The badge is in the middle of a hop.");

        badge.HideBadge();
        Assert.False(badge.IsActive());
        // HideBadge has to remove the running animation itself, as no frame runs before this
        // check. A tween left behind would go on changing the scale that was just reset.
        Assert.Equal(0, Tweens.Count);
        Assert.Equal(Vector2.One, badge.Badge.Scale);
    }

    [Fact]
    public void TheFigureOfTheQuitPopupAppearsAfterAMomentAndPlaysItsClipsUpToTheLast()
    {
        var figure = CreateView<QuitPopup>(nameof(QuitPopup)).Node.GetComponentInChildren<Figure>()!;
        // The figure is still hidden after 0.1 s and has its full size after 0.4 s in total.
        Engine.RunFor(0.1f);
        Assert.Equal(Vector2.Zero, figure.Node.Scale);
        Engine.RunFor(0.3f);
        Assert.Equal((Vector2.One, "arrive"), (figure.Node.Scale, figure.GetPlayback()!.Name));
        Engine.RunFor(10);
        // Ten seconds are enough to pass the earlier clips, and the last one remains.
        Assert.Equal("wave", figure.GetPlayback()!.Name);
    }

    private ProgressBar CreateProgressBar(int max, int value)
    {
        var bar = CreateView<ProgressBar>("ProgressBar");
        bar.Initialize(max, value);
        return bar;
    }

    /// <summary>
    /// Initialize has to run before the toast factory is read from the service.
    /// </summary>
    private static WarningTextFactory CreateToastFactory()
    {
        var factory = new Node("Master").AddComponent<CommonFactoryService>();
        factory.Initialize();
        return factory.WarningTextFactory;
    }

    /// <summary>Shows a toast at the corner of the screen.</summary>
    private WarningText ShowToast(WarningTextFactory factory, Action? onFinished = null) =>
        factory.ShowWithOptions(Camera.CurrentVisibleArea.Min, "One chest at a time!", Canvas, new() { OnFinished = onFinished })!;
}
