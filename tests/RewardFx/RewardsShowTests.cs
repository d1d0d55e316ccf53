/*
 * Plays the popup that presents rewards, from opening through taps to the flight of the rewards,
 * and checks that it closes once, calls back once and leaves the counters equal to the save. Most
 * tests open it with OpenRewardsShow, wait until it is there, let its animation run and then tap.
 * How much time passes before a tap decides what the tap does: an early one ends the animation, a
 * later one closes the show. Other tests cover callbacks or options that throw, two shows in a
 * row, very fast taps and the layout of many rewards.
 */
using static Tests.ItemCodes;

namespace Tests.RewardFxTests;

public sealed class RewardsShowTests : RewardTestBase
{
    /// <summary>
    /// The last argument runs from 1 to the number of rewards, so no two entries are equal although
    /// the levels repeat after five: they go 2, 3, 4, 5, 1, 2 and so on.
    /// </summary>
    private static void OpenRewardsShow(string? figure = null, int rewards = 1, Action? onClosing = null) =>
        RewardsShowOpener.OpenRewardsShow(
            Enumerable.Range(1, rewards).Select(level => RewardEntry.CreateItem(11, 1 + level % 5, level)),
            new() { ChestFigureName = figure },
            onClosing ?? (() => { })
        );

    [Theory]
    // The first tap ends the animation in which the rewards appear.
    [InlineData(null, 0, 2)]
    // The animation is over, so one tap is enough.
    [InlineData(null, 4, 1)]
    // The first tap opens the chest.
    [InlineData("gift-box", 4, 2)]
    public void AShowClosesAfterItsLastTapAndThenItsRewardsFly(string? figure, float secondsBeforeTap, int taps)
    {
        int closings = 0;
        // The save gets nine gems without an update, and the same nine are queued as a flight. The
        // comparison of the counters with the save at the end therefore covers them.
        User.ChangeGems(9, sendUpdate: false);
        RewardFlights.QueueRewards(RewardEntry.CreateCurrency(GemId, 9));
        OpenRewardsShow(figure, onClosing: () =>
        {
            closings++;
            GrantedRewards.FlyQueuedRewards();
        });
        WaitForRewardsShow();
        Game.RunFor(secondsBeforeTap);

        // The loop starts at 1 and leaves out the last tap, so two taps mean one pass here and one
        // tap means none. The show must still be open afterwards.
        for (int tap = 1; tap < taps; tap++)
        {
            TapRewardsShow();
            WaitForRewardsShow();
        }

        Assert.Equal(0, closings);
        Assert.Single(RewardPictures);

        // A double tap closes the show once.
        Game.RunUntil(() => RewardFlights.WereRewardsDisplayedLongEnough);
        // The position is looked up once, because the first of the two taps may already take the
        // button away.
        var place = Game.GetScreenPosition("ContinueButton");
        Game.Tap(place);
        Game.Tap(place);
        Game.RunUntil(() => Game.PopupName == "none", 1);
        WaitUntilRewardsHaveLanded();
        Assert.Equal(1, closings);
        Assert.Empty(RewardPictures);
        AssertCountersMatchSave();
    }

    [Fact]
    public void ASingleRewardShowsItsNameAndWhetherItIsTheFirstItemOfItsChain()
    {
        var firstItem = RewardEntry.CreateItem(12, 1, 1);
        var secondItem = RewardEntry.CreateItem(12, 2, 1);

        ShowRewards(firstItem);
        AssertShownName(firstItem.Name);
        // The two items share a set and differ in level, so only level 1 may carry the mark.
        Assert.True(IsMarkedAsFirstOfChain());
        CloseShow();

        ShowRewards(secondItem);
        AssertShownName(secondItem.Name);
        Assert.False(IsMarkedAsFirstOfChain());
        CloseShow();

        // Two rewards leave no room for texts.
        ShowRewards(firstItem, firstItem);
        Assert.False(RewardPictures[0].NameText.Node.IsActiveInTree);
        Assert.False(IsMarkedAsFirstOfChain());
        CloseShow();

        void ShowRewards(params RewardEntry[] rewards)
        {
            RewardsShowOpener.OpenRewardsShow(rewards, new(), () => { });
            WaitForRewardsShow();
            // Three seconds let the appearance finish, so that the single tap in CloseShow closes
            // the show instead of ending the animation.
            Game.RunFor(3);
        }

        void AssertShownName(string name)
        {
            Assert.True(RewardPictures[0].NameText.Node.IsActiveInTree);
            Assert.Equal(name, RewardPictures[0].NameText.Text);
        }

        bool IsMarkedAsFirstOfChain() => RewardPictures[0].FirstItemOfChainText.Node.IsActiveInTree;

        void CloseShow()
        {
            TapRewardsShow();
            // Waiting for the pictures to go as well keeps the next show from finding an old one
            // at index 0.
            Game.RunUntil(() => Game.PopupName == "none" && RewardPictures.Count == 0);
        }
    }

    [Fact]
    public void TheSizeOfAPictureDependsOnTheKindOfReward()
    {
        // The factors all differ, so a picture that takes its size from the wrong key is noticed.
        // The initializer adds the entries to the dictionary that the object already has.
        var sizes = new AnimatedEpisodeCreationData
        {
            SingleUIScaleFactor =
            {
                ["currency_gem"] = 2,
                ["unlimited"] = 3,
                [Makeup2] = 4,
                ["default"] = 5,
            },
        };
        RewardEntry[] rewards =
        [
            RewardEntry.CreateCurrency(GemId, 1),
            RewardEntry.CreateUnlimitedEnergy(60),
            RewardEntry.CreateItem(MakeupSetId, 2, 1),
            // The last two have no size of their own, and get the default.
            RewardEntry.CreateItem(MakeupSetId, 3, 1),
            RewardEntry.CreateCurrency(CoinId, 1),
        ];
        Assert.Equal([2, 3, 4, 5, 5], rewards.Select(sizes.GetImageScale));
    }

    [Fact]
    public void ADisplayOnlyRewardIsShownButDoesNotFly()
    {
        // The recorder has to exist before the show opens, or it would miss the event of the
        // opening.
        var screens = new RecordedEvents<ReportEvents.PopupStatusChanged>();
        RewardEntry
            .CreateCurrency(GemId, 5)
            .GrantReward("test")
            .ShowThenFly(new() { DisplayOnlyRewards = [RewardEntry.CreateDisplayOnly(Sprite.Get("star"))] });
        WaitForRewardsShow();
        var screen = Assert.Single(screens);
        Assert.Equal("rewards-show-area", screen.PopupName);
        Assert.Equal("auto_gameplay", screen.Reason);
        // One picture is for the gems and one for the star that is only displayed.
        Assert.Equal(2, RewardPictures.Count);
        Game.RunFor(3);
        TapRewardsShow();
        WaitUntilRewardsHaveLanded();
        AssertCountersMatchSave();
    }

    [Fact]
    public void AShowClosesEvenIfItsClosingCallbackFails()
    {
        OpenRewardsShow(onClosing: () => throw new IOException("broken"));
        WaitForRewardsShow();
        Game.RunFor(3);

        // The exception of the callback comes out of the tap that closes the show, wrapped, with
        // its message kept.
        Assert.Contains("broken", Assert.Throws<HeadlessGameException>(TapRewardsShow).Message);
        Game.RunFor(0.5f);
        Assert.Equal("none", Game.PopupName);
        // A failed callback must not leave the game blocked, so both the popup and the input are
        // checked.
        Assert.True(Game.AcceptsInput);
    }

    /// <summary>The rewards are granted before the show, and fly when it closes.</summary>
    [Fact]
    public void AShowThatFailsToStartCanStillBeClosed()
    {
        int closings = 0;
        RewardsShowOpener.OpenRewardsShow([RewardEntry.CreateCurrency(GemId, 5)], new FailingShowOptions(), () => closings++);
        Assert.Contains("broken", Assert.Throws<HeadlessGameException>(() => Game.RunFor(1)).Message);
        // The popup is already open when the creation of its show fails, and the callback has to
        // wait until the player closes it.
        Assert.Equal(nameof(RewardsShowPopup), Game.PopupName);
        Assert.Equal(0, closings);

        TapRewardsShow();
        TapRewardsShow();
        Game.RunFor(0.5f);
        Assert.Equal("none", Game.PopupName);
        Assert.Equal(1, closings);
    }

    [Fact]
    public void TheCallbacksOfTwoShowsAreCalledOnceEachEvenIfThePlayerSkipsTheShows()
    {
        Game.RunFrames();
        int callbacksOfFirstShow = 0,
            callbacksOfSecondShow = 0;
        OpenRewardsShow(onClosing: () => callbacksOfFirstShow++);
        // This second show is requested while the first has not been skipped yet, so each callback
        // must stay tied to its own show.
        new GameCollectableReward { Id = CoinId, Quantity = 30 }
            .GrantReward("test")
            .ShowThenFly(new() { RibbonColor = RibbonColor.Blue }, () => callbacksOfSecondShow++);

        SkipShow();
        SkipShow();

        Game.RunUntil(() => !PopupManager.IsPopupActive<RewardsShowPopup>(), 3);
        WaitUntilRewardsHaveLanded();
        Assert.Equal(1, callbacksOfFirstShow);
        Assert.Equal(1, callbacksOfSecondShow);
        AssertCountersMatchSave();

        // The first tap shortens the animation, and the second one closes the show.
        void SkipShow()
        {
            WaitForRewardsShow();
            // Two taps at most belong to one show, and the loop ends sooner if the popup has gone.
            // A third tap could already hit the next show.
            for (int tap = 0; tap < 2 && PopupManager.IsPopupActive<RewardsShowPopup>(); tap++)
            {
                TapRewardsShow();
                Game.RunUntil(() => RewardFlights.WereRewardsDisplayedLongEnough);
                Game.RunFor(0.1f);
            }
        }
    }

    /// <summary>Fast taps shorten the show, but the rewards stay visible for at least 0.6 seconds.</summary>
    [Theory]
    [InlineData("rewards")]
    [InlineData("chest")]
    [InlineData("chest of the calendar")]
    [InlineData("chest of the level")]
    public void APlayerWhoTapsFastStillSeesTheRewards(string show)
    {
        // Each rhythm gets a whole show of its own, with times that start at zero.
        foreach (float secondsBetweenTaps in (float[])[0.1f, 0.2f, 0.35f])
        {
            double lastSeenOpen = 0,
                secondsVisible = 0;
            Game.FrameCompleted += MeasureTimes;
            OpenRewardsShowByName(show);
            // Zero in lastSeenOpen means that the popup has not been seen yet. Without that part
            // the loop would end at once for a show that opens some frames after its request.
            for (int taps = 0; lastSeenOpen == 0 || PopupManager.IsPopupActive<RewardsShowPopup>(); taps++)
            {
                // The limit stops an endless loop: 50 taps take 5 seconds at the fastest rhythm
                // and 17.5 at the slowest.
                Assert.True(taps < 50, "It doesn't close.");
                // The taps alternate between two places, x = 300 and x = 700.
                Game.Tap(new Vector2(taps % 2 == 0 ? 300 : 700, 1200));
                Game.RunFor(secondsBetweenTaps);
            }
            // A handler left in place would keep on measuring during the shows that follow.
            Game.FrameCompleted -= MeasureTimes;
            Assert.InRange(secondsVisible, 0.6, 1.5);
            Game.ClosePopupsUntil(() => false);

            void MeasureTimes()
            {
                if (!PopupManager.IsPopupActive<RewardsShowPopup>())
                    return;
                lastSeenOpen = Time.RealSeconds;
                // A picture counts as visible once it has grown past half its size, and one such
                // picture is enough for the frame to be added.
                if (RewardPictures.Exists(plate => plate.Node.Scale.X > 0.5f))
                    secondsVisible += Time.RealDeltaSeconds;
            }
        }
    }

    /// <summary>
    /// Two of the names go through the openers of the calendar and of a level gain. The other two
    /// share the default branch, where only "chest" gets a chest figure. A show may open later than
    /// this method returns, which is why the caller waits to see it.
    /// </summary>
    private void OpenRewardsShowByName(string show)
    {
        switch (show)
        {
            case "chest of the calendar":
                CalendarRewardsShowOpener.ShowChest(0, cancellationToken: default).FireAndForget();
                break;
            case "chest of the level":
                Game.CallCheat("XPChange", "Amount=1000");
                break;
            default:
                OpenRewardsShow(show == "chest" ? "gift-box" : null);
                break;
        }
    }

    /// <summary>The middle of all rewards is at the same height, however full the last row is.</summary>
    [Fact]
    public void UpToTwentyRewardsFitOnTheScreen()
    {
        List<float> middles = [];
        foreach (int count in (int[])[9, 12, 20])
        {
            OpenRewardsShow(rewards: count);
            WaitForRewardsShow();
            Game.RunFor(3);

            var places = RewardPictures.ConvertAll(plate => plate.Node.WorldPosition);
            // Equal positions would collapse here, so the count proves that no two pictures lie
            // exactly on each other.
            Assert.Equal(count, places.Distinct().Count());
            // The centres must keep a distance of 0.6 from the edge, since a centre on the edge
            // would leave half the picture outside.
            Assert.All(places, place => Assert.True(Camera.CurrentVisibleArea.Expand(-0.6f).Contains(place)));
            // The middle lies between the highest and the lowest row, so rows at 4 and 1 give 2.5.
            // How many pictures a row holds does not matter.
            middles.Add((places.Max(place => place.Y) + places.Min(place => place.Y)) / 2);
            TapRewardsShow();
            Game.RunUntil(() => Game.PopupName == "none" && RewardPictures.Count == 0);
        }
        Assert.All(middles, middle => Assert.Equal(middles[0], middle, 0.2f));
    }

    /// <summary>
    /// Throws at the moment the popup asks its options for the show, which is after the popup has
    /// opened.
    /// </summary>
    private sealed record FailingShowOptions : RewardsShowOptions
    {
        public override RewardsShowBase CreateShow(RewardsShowPopup view, RewardsShowRequest request) => throw new IOException("broken");
    }
}
