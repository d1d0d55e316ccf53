/*
 * Tests the view pool, the tooltip, the progress bars and the notification badge by what a caller
 * or player can observe. A widget is either put together from nodes on the Canvas or loaded with
 * CreateView, then changed by calls or taps, and its state is read afterwards. Animations advance
 * only while the engine runs, so the time between two steps decides whether a test sees a finished
 * animation or interrupts one. Helpers such as CreateProgressBar and IsChestTooltipOpenAfterTaps
 * hold the setup that several tests share.
 */
namespace Tests.EngineTests;

public class WidgetTests : UiTestBase
{
    [Fact]
    public void AnObjectPoolReusesCopiesInTheOrderInWhichTheyWereReturned()
    {
        const string ViewName = "Badge",
            PoolKey = "badge";
        var pool = Canvas.AddComponent<ViewPool>();
        pool.Initialize([new(ViewName, PoolKey, InitialCopyCount: 2)]);
        // A copy can be requested by the key of the pool or by the name of the view, and both
        // requests draw on the same pool.
        var (first, second) = (pool.TakeViewCopy(PoolKey)!, pool.TakeViewCopy(ViewName)!);
        pool.ReturnViewCopy(second);
        pool.ReturnViewCopy(first);

        // The copy that was returned first must come back first, as in a queue. A stack would hand
        // them out the other way round.
        Assert.Same(second, pool.TakeViewCopy(PoolKey));
        Assert.Same(first, pool.TakeViewCopy(PoolKey));
    }

    [Fact]
    public void AnObjectPoolIgnoresForeignNodesAndCopiesThatAreReturnedTwice()
    {
        var pool = Canvas.AddComponent<ViewPool>();
        pool.Initialize([new("Badge", "badge")]);
        var (copy, foreignNode) = (pool.TakeViewCopy("badge")!, new Node("Foreign"));
        pool.ReturnViewCopy(copy);
        pool.ReturnViewCopy(copy);
        pool.ReturnViewCopy(foreignNode);

        Assert.Same(copy, pool.TakeViewCopy("badge"));
        // The pool must be empty by now, so it has to create a copy. Getting the old copy would
        // mean that its second return was stored too, and getting the foreign node would mean that
        // the pool had accepted it.
        var newCopy = pool.TakeViewCopy("badge");
        Assert.DoesNotContain(newCopy, new[] { copy, foreignNode });
    }

    [Fact]
    public void AnObjectPoolDoesNotReuseACopyThatWasDestroyedWithItsParent()
    {
        var (pool, scene) = (Canvas.AddComponent<ViewPool>(), new Node("Scene"));
        pool.Initialize([new("Badge", "badge")]);
        // The copy is still a child of the scene after its return, so destroying the scene
        // destroys it while the pool may still hold a reference to it. The pool must then hand out
        // a living copy instead.
        pool.ReturnViewCopy(pool.TakeViewCopy("badge", scene)!);
        scene.Destroy();
        Assert.True(pool.TakeViewCopy("badge").IsAlive());
    }

    /// <summary>
    /// A target is the name of a node or, as here, a position. This one lies on neither the chest
    /// nor the tooltip.
    /// </summary>
    private const string EmptyScreenTapTarget = "px:20,1800";

    [Theory]
    [InlineData("Chest")]
    // The second tap closes the tooltip.
    [InlineData("Chest", "Chest", "Chest")]
    [InlineData("Chest", EmptyScreenTapTarget, "Chest")]
    public void TappingAChestOpensItsTooltipIfItIsClosed(params string[] tappedPlaces) =>
        Assert.True(IsChestTooltipOpenAfterTaps(tappedPlaces));

    [Theory]
    [InlineData("Chest")]
    [InlineData("Tooltip")]
    [InlineData(EmptyScreenTapTarget)]
    public void ATapAnywhereClosesTheOpenTooltipOfAChest(string tappedPlace) =>
        Assert.False(IsChestTooltipOpenAfterTaps("Chest", tappedPlace));

    private bool IsChestTooltipOpenAfterTaps(params string[] tappedTargets)
    {
        var chest = new Node("Chest", Canvas) { Size = new(100, 100), Position = new(-300, 0) };
        var tooltip = new Node("Tooltip", Canvas) { Size = new(100, 100), Position = new(300, 0) }.AddComponent<TooltipPanel>();
        // The tooltip starts inactive, so the first tap on the chest opens it. Three taps on the
        // chest therefore open, close and open it.
        tooltip.Node.SetActive(false);
        chest.AddComponent<Button>().Clicked += () => tooltip.OpenOrClose(chest);
        foreach (var place in tappedTargets)
        {
            Engine.Tap(place);
            // A second is enough for the tooltip to open or close before the next tap, or before
            // its state is read.
            Engine.RunFor(1);
        }
        return tooltip.Node.Active;
    }

    [Fact]
    public void ATooltipThatIsOpenedWhileItClosesStaysOpen()
    {
        var tooltip = new Node("Tooltip", Canvas).AddComponent<TooltipPanel>();
        tooltip.Open();
        tooltip.Close();
        // Two frames start the closing without finishing it. Opening the tooltip now must cancel
        // the rest of it, or the tooltip would disappear during the following second.
        Engine.RunFrames(2);
        tooltip.Open();
        Engine.RunFor(1);
        Assert.True(tooltip.Node.Active);
    }

    [Fact]
    public void AnOpenTooltipThatIsOpenedAgainCanStillBeClosed()
    {
        var tooltip = new Node("Tooltip", Canvas).AddComponent<TooltipPanel>();
        tooltip.Open();
        Engine.RunFor(1);
        // The tooltip is already open, so this call has nothing to show, but it must not keep the
        // following Close from working.
        tooltip.Open();
        tooltip.Close();
        Engine.RunFor(1);
        Assert.False(tooltip.Node.Active);
    }

    [Fact]
    public void TheAnimationOfAProgressBarReturnsFalseIfTheBarHasNotChanged()
    {
        const int UnchangedValue = 2;
        var bar = CreateProgressBar(max: 10, UnchangedValue);
        // RunUntilCompleted runs frames until the animation has ended and passes on its result,
        // which tells whether the value was a new one.
        var hasChanged = Engine.RunUntilCompleted(bar.AnimateToValueAndWait(UnchangedValue));
        Assert.False(hasChanged);
    }

    [Fact]
    public void AProgressBarIsFullIfItsValueExceedsItsMaximum()
    {
        var bar = CreateProgressBar(max: 10, value: 2);
        var hasChanged = Engine.RunUntilCompleted(bar.AnimateToValueAndWait(25));
        Assert.True(hasChanged);
        // 25 of 10 would be 2.5, so the fraction must be limited to 1.
        Assert.Equal(1, bar.GetFilledFraction());
    }

    [Fact]
    public void AProgressBarCanChangeWithoutAnimation()
    {
        var bar = CreateProgressBar(max: 10, value: 2);
        // No frame runs before the assertion, so the bar must show 4 of 10 immediately.
        bar.AnimateToValue(4, new() { SkipsAnimation = true });
        Assert.Equal(0.4f, bar.GetFilledFraction());
    }

    [Fact]
    public void InitializingAProgressBarCompletesItsAnimation()
    {
        var bar = CreateProgressBar(max: 10, value: 4);
        const float DurationBeyondTimeout = 100;
        // The animation would take 100 seconds, but the wait below gives up after one, so it can
        // complete in time only if Initialize ends it.
        var animation = bar.AnimateToValueAndWait(5, duration: DurationBeyondTimeout);
        Engine.RunFor(0.1f);
        bar.Initialize(max: 0, current: 0);
        // The result is still true, because the value was to change from 4 to 5. The maximum of 0
        // must give an empty bar and not a division by zero.
        Assert.True(Engine.RunUntilCompleted(animation, timeoutSeconds: 1));
        Assert.Equal(0, bar.GetFilledFraction());
    }

    /// <summary>The round ends of the fill need at least this width.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    [InlineData(50)]
    [InlineData(100)]
    public void TheFillOfAProgressBarIsAtLeastAsWideAsItIsHigh(int percent)
    {
        var bar = CreateProgressBar(max: 100, value: percent);
        Engine.RunFor(0.1f);
        var wholeArea = bar.GetFillArea().Size;
        // In an area of 300 by 40, for example, one percent would be 3 wide and is raised to 40,
        // while 50 percent gives 150. The minimum also applies at 0 percent, where the next test
        // expects the fill to be disabled.
        Assert.Equal(MathF.Max(wholeArea.Y, wholeArea.X * percent / 100), bar.FillImage.Node.Size.X);
    }

    [Theory]
    [InlineData(0, false)]
    [InlineData(1, true)]
    [InlineData(50, true)]
    [InlineData(100, true)]
    public void AProgressBarShowsItsFillUnlessItIsEmpty(int percent, bool isFillVisible)
    {
        var bar = CreateProgressBar(max: 100, value: percent);
        Engine.RunFor(0.1f);
        Assert.Equal(isFillVisible, bar.FillImage.Enabled);
    }

    [Theory]
    [InlineData("empty: the head is on the left", 10, 0, -ProgressRingRadius, 0)]
    [InlineData("a quarter: the head is at the top", 15, 0.25f, 0, ProgressRingRadius)]
    [InlineData("half: the head is on the right", 20, 0.5f, ProgressRingRadius, 0)]
    public void TheHeadOfACircularProgressBarIsAtTheEndOfItsFill(
        string state,
        int value,
        float expectedFill,
        float expectedX,
        float expectedY
    )
    {
        // The range has 20 steps, so the value 15 fills (15 - 10) / 20 = 0.25. The head starts on
        // the left and moves clockwise over the top, with y pointing up.
        var ring = CreateProgressRingFromTenToThirty();
        ring.SetValue(value);
        Assert.Equal(expectedFill, ring.FillMask.Fill, 0.001f);
        Assert.True(
            Vector2.Distance(new(expectedX, expectedY), ring.FillEndMarker.Position) <= 0.01f,
            $"{state}: {ring.FillEndMarker.Position}"
        );
    }

    [Fact]
    public void AFullCircularProgressBarStillShowsItsHead()
    {
        var ring = CreateProgressRingFromTenToThirty();
        ring.SetValue(ring.MaxValue);
        // At the maximum, the head is back where it started, but it must not be hidden as if there
        // were no progress.
        Assert.True(ring.FillEndMarker.Active);
    }

    private const float ProgressRingRadius = 100;

    private ProgressRingWithText CreateProgressRingFromTenToThirty()
    {
        var ring = new Node("Ring", Canvas).AddComponent<ProgressRingWithText>();
        ring.FillEndMarker = new Node("Head", ring.Node);
        // The mask is twice as wide as the radius, so the head has to move at a distance of 100
        // from the middle.
        ring.FillMask = new Node("Mask", ring.Node) { Size = new(2 * ProgressRingRadius) }.AddComponent<Picture>();
        ring.SetRange(10, 30);
        return ring;
    }

    /// <summary>The circular progress bar has a gap of 5 percent at each end. Without progress, one percent is filled.</summary>
    [Theory]
    [InlineData("more than full", 20, 25, 0.95f)]
    [InlineData("half full", 20, 10, 0.5f)]
    [InlineData("without progress", 20, 0, 0.01f)]
    [InlineData("without a maximum", 0, 0, 0)]
    public void ACircularProgressBarNeverFillsTheWholeCircle(string state, int max, int value, float expectedFill)
    {
        var ring = CreateView<ProgressRing>("ProgressRing");
        ring.alwaysEmptyPercent = 10;
        ring.Initialize(max, value);
        // Half full gives 0.05 + 0.9 * 0.5 = 0.5, and 25 of 20 counts as full, which gives 0.95. A
        // maximum of 0 leaves the circle empty, without the one percent.
        Assert.True(MathF.Abs(expectedFill - ring.circleFillImage.Fill) <= 0.0001f, $"{state}: {ring.circleFillImage.Fill}");
    }

    [Theory]
    [InlineData(0, false)]
    [InlineData(1, true)]
    [InlineData(2, true)]
    public void ANotificationBadgeWithACountIsHiddenOnlyAtZero(int count, bool isShown)
    {
        var badge = CreateView<NotificationBadge>("Badge");
        const int PreviousCount = 3;
        // The badge is visible first, so that a count of 0 really has to hide it.
        badge.ShowCount(PreviousCount);
        badge.ShowCount(count);
        Assert.Equal(isShown, badge.IsBadgeShown());
        Assert.Equal(isShown, badge.NotificationText.Node.IsActiveInTree);
    }

    [Theory]
    [InlineData(0, false)]
    [InlineData(1, true)]
    [InlineData(2, true)]
    public void AHiddenNotificationBadgeAppearsAgainUnlessItsCountIsZero(int count, bool isShown)
    {
        var badge = CreateView<NotificationBadge>("Badge");
        const int PreviousCount = 3;
        badge.ShowCount(PreviousCount);
        badge.ShowCount(count);
        badge.HideBadge();
        // The badge must be updated although the count is the same.
        badge.ShowCount(count);
        Assert.Equal(isShown, badge.IsBadgeShown());
        // The text must be up to date even if the badge stays hidden, so a count of 0 gives "0".
        Assert.Equal($"{count}", badge.NotificationText.Text);
    }

    private const float SecondsUntilMiddleOfHop = 3.5f;

    [Fact]
    public void AHoppingBadgeWithATextDoesNotChangeToAnExclamationMark()
    {
        var badge = CreateView<NotificationBadge>("Badge");
        badge.ShowHoppingBadge(showsText: true);
        // This call has no effect, because the badge is already hopping.
        badge.ShowHoppingBadge(showsText: false);
        Engine.RunFor(SecondsUntilMiddleOfHop);
        Assert.False(badge.ExclamationMark.Active);
    }

    [Fact]
    public void HidingAHoppingBadgeEndsItsAnimation()
    {
        var badge = CreateView<NotificationBadge>("Badge");
        badge.ShowHoppingBadge(showsText: true);
        Engine.RunFor(SecondsUntilMiddleOfHop);
        Assert.True(badge.Badge.Scale.X > 1, "A hopping badge is larger than usual.");

        badge.HideBadge();
        Assert.False(badge.IsBadgeShown());
        // No frame runs after HideBadge, so it must stop the tweens and reset the scale itself.
        // The count covers all running tweens, so a single one left over would fail the test.
        Assert.Equal(0, ActiveTweens.Count);
        Assert.Equal(Vector2.One, badge.Badge.Scale);
    }

    private ProgressBar CreateProgressBar(int max, int value)
    {
        var bar = CreateView<ProgressBar>("ProgressBar");
        bar.Initialize(max, value);
        return bar;
    }
}
