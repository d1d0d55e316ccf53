namespace Tests.GroundworkTests;

public class WidgetTests : UiBench
{
    [Fact]
    public void A_pool_hands_out_its_oldest_copy_and_takes_each_back_once()
    {
        var pool = Canvas.AddComponent<ObjectPooler>();
        pool.Initialize([new("Badge", "badge", InitialCount: 2)]);
        var (first, second) = (pool.TakeCopy("badge")!, pool.TakeCopy("Badge")!);
        foreach (var copy in new[] { second, first, second, new Node("Foreign") })
            pool.ReturnCopy(copy);
        Assert.Equal([second, first], [pool.TakeCopy("badge"), pool.TakeCopy("badge")]);
        Assert.DoesNotContain(pool.TakeCopy("badge"), new[] { first, second });
    }

    [Fact]
    public void A_copy_that_died_with_its_last_parent_is_not_handed_out()
    {
        var (pool, scene) = (Canvas.AddComponent<ObjectPooler>(), new Node("Scene"));
        pool.Initialize([new("Badge", "badge")]);
        pool.ReturnCopy(pool.TakeCopy("badge", scene)!);
        scene.Destroy();
        Assert.True(pool.TakeCopy("badge").IsAlive());
    }

    [Theory]
    [InlineData("Chest", true)]
    [InlineData("Chest Chest", false)]
    [InlineData("Chest Bubble", false)]
    [InlineData("Chest px:20,1800", false)]
    [InlineData("Chest Chest Chest", true)]
    [InlineData("Chest px:20,1800 Chest", true)]
    public void What_is_in_a_chest_is_told_at_one_tap_until_the_next_wherever_that_goes(string taps, bool isTold)
    {
        var chest = new Node("Chest", Canvas) { Size = new(100, 100), Position = new(-300, 0) };
        var bubble = new Node("Bubble", Canvas) { Size = new(100, 100), Position = new(300, 0) }.AddComponent<TooltipPanel>();
        bubble.Node.SetActive(false);
        chest.AddComponent<Button>().Clicked += () => bubble.Toggle(chest);
        foreach (var place in taps.Split(' '))
        {
            Bench.Tap(place);
            Bench.RunFor(1);
        }
        Assert.Equal(isTold, bubble.Node.Active);
    }

    [Fact]
    public void A_toast_stays_on_screen_calls_back_once_and_is_used_again()
    {
        var factory = new Node("Master").AddComponent<CommonFactoryService>();
        factory.Initialize();
        int calls = 0;
        var options = new WarningText.Options { OnFinished = () => calls++ };
        WarningText Throw() =>
            factory.WarningTextFactory.ShowWithOptions(Camera.CurrentVisibleArea.Min, "One chest at a time!", Canvas, options)!;

        var toast = Throw();
        Assert.True(Camera.CurrentVisibleArea.Expand(0.001f).Contains(toast.Text.Node.WorldRect.Min));
        Bench.RunFor(2);
        Assert.Same(toast, Throw());
        Bench.RunFor(0.5f);
        Assert.Equal(1, toast.Text.Alpha);
        Bench.RunFor(2);
        Assert.Equal(2, calls);
        Assert.Equal([false, true], new[] { Throw(), Throw() }.Select(each => each.Text.Enabled));
        // One that another has covered is seen again the next time.
        for (int turn = 0; turn < 2; turn++)
        {
            Bench.RunFor(3);
            Assert.True(Throw().Text.Enabled);
        }
    }

    /// <summary>In every language, and there is time to read it.</summary>
    [Theory]
    [NeedsFonts]
    [InlineData("key_notready", 1, 0)]
    [InlineData("key_town_movedout", 2, 1)]
    public void AToastThatIsWiderThanTheScreenHasASecondLine(string key, int lines, float alphaLater)
    {
        var factory = new Node("Master").AddComponent<CommonFactoryService>();
        factory.Initialize();
        foreach (var language in Localizer.Languages)
        {
            LocalizedTexts.Language = language;
            var text = factory
                .WarningTextFactory.ShowWithOptions(Camera.CurrentVisibleArea.Center, LocalizedTexts.Get(key), Canvas, new())!
                .Text;
            Bench.RunFor(2.5f);
            Assert.Equal((lines, false, alphaLater), (text.LineCount, text.IsTooLargeForNode, text.Alpha));
        }
    }

    [Fact]
    public void ABubbleThatIsOpenedAgainAsItClosesCanBeClosedAgain()
    {
        var bubble = new Node("Bubble", Canvas).AddComponent<TooltipPanel>();
        foreach (bool isOpen in (bool[])[true, false])
        {
            bubble.Open();
            bubble.Close();
            Bench.RunFrames(2);
            if (isOpen)
                bubble.Open();
            Bench.RunFor(1);
            Assert.Equal(isOpen, bubble.Node.Active);
        }
    }

    [Fact]
    public void An_awaited_fill_returns_when_it_arrives_and_when_it_is_stopped()
    {
        var bar = Create<ProgressBar>("ProgressBar");
        bar.Initialize(10, 2);
        Assert.False(Bench.RunUntilCompleted(bar.AnimateToValueAndWait(2)));
        Assert.True(Bench.RunUntilCompleted(bar.AnimateToValueAndWait(25)));
        Assert.Equal(1, bar.GetShownShare());
        bar.AnimateToValue(4, new() { SkipsAnimation = true });
        Assert.Equal(0.4f, bar.GetShownShare());

        var stopped = bar.AnimateToValueAndWait(5, duration: 100);
        Bench.RunFor(0.1f);
        bar.Initialize(0, 0);
        Assert.True(Bench.RunUntilCompleted(stopped, timeoutSeconds: 1));
        Assert.Equal(0, bar.GetShownShare());
    }

    /// <summary>Its two round ends need as much.</summary>
    [Theory]
    [InlineData(0, false)]
    [InlineData(1, true)]
    [InlineData(50, true)]
    [InlineData(100, true)]
    public void A_bar_with_little_in_it_is_as_wide_as_it_is_high(int value, bool isSeen)
    {
        var bar = Create<ProgressBar>("ProgressBar");
        bar.Initialize(100, value);
        Bench.RunFor(0.1f);
        var (room, fill) = (bar.GetFillArea().Size, bar.FillImage.Node.Size);
        Assert.Equal((isSeen, MathF.Max(room.Y, room.X * value / 100)), (bar.FillImage.Enabled, fill.X));
    }

    /// <summary>The way to the next prize begins at the last one.</summary>
    [Theory]
    [InlineData(10, 0, -1, 0)]
    [InlineData(15, 0.25f, 0, 1)]
    [InlineData(20, 0.5f, 1, 0)]
    public void A_head_rides_round_the_ring_on_the_end_of_its_fill(int value, float fill, float x, float y)
    {
        var ring = new Node("Ring", Canvas).AddComponent<CircularImageProgressBar>();
        (ring.HeadNode, ring.FillMask) = (
            new Node("Head", ring.Node),
            new Node("Mask", ring.Node) { Size = new(200) }.AddComponent<Picture>()
        );
        ring.SetMinMax(10, 30);
        ring.SetValue(value);
        Assert.Equal(fill, ring.FillMask.Fill, 0.001f);
        Assert.Equal(0, Vector2.Distance(100 * new Vector2(x, y), ring.HeadNode.Position), 0.01f);
        ring.SetValue(ring.Max);
        Assert.True(ring.HeadNode.Active);
    }

    [Theory]
    [InlineData(20, 25, 0.95f)]
    [InlineData(20, 10, 0.5f)]
    [InlineData(20, 0, 0.01f)]
    [InlineData(0, 0, 0)]
    public void A_ring_leaves_its_offset_free(int max, int value, float fill)
    {
        var ring = Create<CircleFillHandler>("ProgressRing");
        ring.offset = 10;
        ring.Initialize(max, value);
        Assert.Equal(fill, ring.circleFillImage.Fill, 0.0001f);
    }

    [Theory]
    [InlineData(86_400_000, "1d 0h")]
    [InlineData(86_399_999, "23h 59m")]
    [InlineData(35_999_999, "09h 59m")]
    [InlineData(61_000, "01m 01s")]
    [InlineData(-1, "00m 00s")]
    public void A_countdown_shows_its_two_largest_units(long milliseconds, string text)
    {
        var countdown = Create<FeatureCountdownView>("Countdown");
        countdown.SetRemainingTimeInTwoUnits(milliseconds);
        Assert.Equal(text, countdown.CountdownText.Text);
        Assert.Equal(milliseconds >= 0, countdown.ClockAnimator!.Enabled);
    }

    [Fact]
    public void A_countdown_that_has_run_out_stands_still_at_nothing()
    {
        var countdown = Create<FeatureCountdownView>("Countdown");
        countdown.SetRemainingTime(5_000);
        countdown.SetRemainingTime(-5_000);
        Assert.Equal((TimeTexts.GetCountdownText(0), false), (countdown.CountdownText.Text, countdown.ClockAnimator!.Enabled));
    }

    [Fact]
    public void The_clock_beside_an_item_tells_seconds_from_a_span_of_the_same_length()
    {
        var clock = new Node("Clock", Canvas).AddComponent<InfoAreaCountdown>();
        (clock.CountdownText, clock.ClockIcon) = (clock.Node.AddComponent<Label>(), new Node("Icon", clock.Node));
        clock.ShowDuration(65, isRunning: true);
        clock.ShowSecondsOnly(65);
        Assert.Equal("65" + LocalizedTexts.Get("key_second_sec"), clock.CountdownText.Text);
    }

    [Fact]
    public void A_countdown_can_begin_anew_after_it_has_finished()
    {
        var countdown = Create<FeatureCountdownView>("Countdown");
        countdown.ShowRemainingTimeOrFinished(0);
        Assert.Equal((false, true), (countdown.CountdownText.Node.IsActiveInTree, countdown.FinishedText.Node.IsActiveInTree));
        countdown.ShowRemainingTimeOrFinished(5_000);
        Assert.Equal((true, false), (countdown.CountdownText.Node.IsActiveInTree, countdown.FinishedText.Node.IsActiveInTree));
        Assert.Equal(TimeTexts.GetCountdownText(5_000), countdown.CountdownText.Text);
    }

    [Theory]
    [InlineData(90_061, true, "1d 1h")]
    [InlineData(90_061, false, "25h 1m")]
    [InlineData(61, false, "1m 1s")]
    [InlineData(45, true, "45s")]
    public void Remaining_time_is_told_in_its_two_largest_units(long seconds, bool days, string text) =>
        Assert.Equal(text, AnimationHelper.FormatDuration(seconds + 0.5, days));

    [Theory]
    [InlineData(0, false)]
    [InlineData(1, true)]
    [InlineData(2, true)]
    public void A_badge_that_counts_shows_from_the_first_thing_on_and_goes_with_the_last(int count, bool isShown)
    {
        var badge = Create<NotificationBadge>("Badge");
        badge.ShowCount(3);
        badge.ShowCount(count);
        Assert.Equal((isShown, isShown), (badge.IsActive(), badge.NotificationText.Node.IsActiveInTree));
        badge.HideBadge();
        badge.ShowCount(count);
        Assert.Equal((isShown, $"{count}"), (badge.IsActive(), badge.NotificationText.Text));
    }

    [Fact]
    public void A_negative_size_mirrors_a_part_of_a_cards_picture()
    {
        var card = new Node("Card", Canvas) { Size = new(300) }.AddComponent<CardPicture>();
        card.Show("coin", "11_5 0 0 40; 11_5 0 0 -40 12");
        Assert.Equal(
            [(120, false, 0), (120, true, 12)],
            card.Node.Children.Skip(1).Select(part => (part.Size.X, part.Flipped, part.Rotation))
        );
    }

    [Theory]
    [InlineData(1, true)]
    [InlineData(3, true)]
    [InlineData(4, false)]
    public void The_first_three_of_a_town_have_medals(int place, bool hasMedal)
    {
        var row = Create<LeaderboardRow>("LeaderboardItem");
        row.ShowOwnRow(place, "Rosie", level: 5);
        Assert.Equal((hasMedal, !hasMedal), (row.MedalPicture.Node.IsActiveInTree, row.RankText.Node.IsActiveInTree));
    }

    [Fact]
    public void A_hopping_badge_keeps_its_look_until_it_is_stopped()
    {
        var badge = Create<NotificationBadge>("Badge");
        badge.ShowHopping(isText: true);
        badge.ShowHopping(isText: false);
        Bench.RunFor(3.5f);
        Assert.False(badge.ExclamationMark.Active);
        Assert.True(badge.Badge.Scale.X > 1);
        badge.HideBadge();
        Assert.Equal((false, 0, Vector2.One), (badge.IsActive(), Tweens.Count, badge.Badge.Scale));
    }

    [Fact]
    public void A_failed_task_is_reported_briefly_and_its_error_reaches_the_caller()
    {
        var reports = new Heard<ReportEvents.AsyncTaskFailed>();
        var error = new InvalidOperationException(new string('x', 500));
        var run = LoggingTaskRunner.Run(Task.FromException<int>(error));
        Bench.Errors.Clear();
        Assert.Same(error, run.Exception!.InnerException);
        Assert.Equal(90, Assert.Single(reports).ExceptionMessage.Length);
        Assert.StartsWith("Error at WidgetTests.", reports[0].ExceptionMessage);
    }

    [Fact]
    public void A_figure_that_plays_by_itself_waits_unseen_and_ends_in_its_last_clip()
    {
        var figure = Create<QuitPopup>(nameof(QuitPopup)).Node.GetComponentInChildren<Figure>()!;
        Bench.RunFor(0.1f);
        Assert.Equal(Vector2.Zero, figure.Node.Scale);
        Bench.RunFor(0.3f);
        Assert.Equal((Vector2.One, "arrive"), (figure.Node.Scale, figure.GetPlayback()!.Name));
        Bench.RunFor(10);
        Assert.Equal("wave", figure.GetPlayback()!.Name);
    }
}
