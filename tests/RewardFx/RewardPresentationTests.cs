using static Tests.ItemCodes;

namespace Tests.RewardFxTests;

public sealed class RewardPresentationTests : RewardTestBase
{
    private static void OpenRewardPresentation(string? figure = null, int rewards = 1, Action? onClosing = null) =>
        RewardPresentationOpener.OpenRewardPresentation(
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
    public void TheRewardsFlyAfterTheLastTapClosesTheirPresentation(string? figure, float secondsBeforeTap, int taps)
    {
        int closings = 0;
        User.ChangeGems(9, sendUpdate: false);
        RewardFlights.QueueRewards(RewardEntry.CreateCurrency(GemId, 9));
        OpenRewardPresentation(figure, onClosing: () =>
        {
            closings++;
            GrantedRewards.FlyQueuedRewards();
        });
        WaitForRewardPresentation();
        Game.RunFor(secondsBeforeTap);

        for (int tap = 1; tap < taps; tap++)
        {
            TapRewardPresentation();
            WaitForRewardPresentation();
        }

        Assert.Equal(0, closings);
        Assert.Single(DisplayedRewards);

        // The second tap of a double tap is ignored.
        Game.RunUntil(() => RewardFlights.WereRewardsDisplayedLongEnough);
        var place = Game.GetScreenPosition("ContinueButton");
        Game.Tap(place);
        Game.Tap(place);
        Game.RunUntil(() => Game.PopupName == "none", 1);
        WaitUntilRewardsHaveLanded();
        Assert.Equal(1, closings);
        Assert.Empty(DisplayedRewards);
        AssertCountersMatchSave();
    }

    [Fact]
    public void ASingleRewardShowsItsNameAndWhetherItIsTheFirstItemOfItsChain()
    {
        var firstItem = RewardEntry.CreateItem(12, 1, 1);
        var secondItem = RewardEntry.CreateItem(12, 2, 1);

        ShowRewards(firstItem);
        AssertShownName(firstItem.Name);
        Assert.True(IsMarkedAsFirstOfChain());
        CloseShow();

        ShowRewards(secondItem);
        AssertShownName(secondItem.Name);
        Assert.False(IsMarkedAsFirstOfChain());
        CloseShow();

        // Two rewards leave no room for texts.
        ShowRewards(firstItem, firstItem);
        Assert.False(DisplayedRewards[0].NameText.Node.IsActiveInTree);
        Assert.False(IsMarkedAsFirstOfChain());
        CloseShow();

        void ShowRewards(params RewardEntry[] rewards)
        {
            RewardPresentationOpener.OpenRewardPresentation(rewards, new(), () => { });
            WaitForRewardPresentation();
            Game.RunFor(3);
        }

        void AssertShownName(string name)
        {
            Assert.True(DisplayedRewards[0].NameText.Node.IsActiveInTree);
            Assert.Equal(name, DisplayedRewards[0].NameText.Text);
        }

        bool IsMarkedAsFirstOfChain() => DisplayedRewards[0].FirstItemOfChainText.Node.IsActiveInTree;

        void CloseShow()
        {
            TapRewardPresentation();
            Game.RunUntil(() => Game.PopupName == "none" && DisplayedRewards.Count == 0);
        }
    }

    [Fact]
    public void TheSizeOfAPictureDependsOnTheKindOfReward()
    {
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
            // The last two rewards have no size of their own, so they get the default size.
            RewardEntry.CreateItem(MakeupSetId, 3, 1),
            RewardEntry.CreateCurrency(CoinId, 1),
        ];
        Assert.Equal([2, 3, 4, 5, 5], rewards.Select(sizes.GetImageScale));
    }

    [Fact]
    public void ADisplayOnlyRewardIsPresentedButDoesNotFly()
    {
        var screens = new RecordedBusEvents<AnalyticsEvents.PopupOpenedOrClosed>();
        RewardEntry
            .CreateCurrency(GemId, 5)
            .GrantReward("test")
            .ShowThenFly(new() { DisplayOnlyRewards = [RewardEntry.CreateForDisplayOnly(Sprite.Get("star"))] });
        WaitForRewardPresentation();
        var screen = Assert.Single(screens);
        Assert.Equal("rewards-show-area", screen.PopupName);
        Assert.Equal("auto_gameplay", screen.Reason);
        Assert.Equal(2, DisplayedRewards.Count);
        Game.RunFor(3);
        TapRewardPresentation();
        WaitUntilRewardsHaveLanded();
        AssertCountersMatchSave();
    }

    [Fact]
    public void APresentationClosesEvenIfItsClosingCallbackFails()
    {
        OpenRewardPresentation(onClosing: () => throw new IOException("broken"));
        WaitForRewardPresentation();
        Game.RunFor(3);

        Assert.Contains("broken", Assert.Throws<HeadlessGameException>(TapRewardPresentation).Message);
        Game.RunFor(0.5f);
        Assert.Equal("none", Game.PopupName);
        Assert.True(Game.AcceptsInput);
    }

    /// <summary>The rewards are already granted when the presentation opens. They only fly to their counters when it closes.</summary>
    [Fact]
    public void APresentationThatFailsToStartCanStillBeClosed()
    {
        int closings = 0;
        RewardPresentationOpener.OpenRewardPresentation([RewardEntry.CreateCurrency(GemId, 5)], new FailingPresentationOptions(), () =>
            closings++
        );
        Assert.Contains("broken", Assert.Throws<HeadlessGameException>(() => Game.RunFor(1)).Message);
        Assert.Equal(nameof(RewardPresentationPopup), Game.PopupName);
        Assert.Equal(0, closings);

        TapRewardPresentation();
        TapRewardPresentation();
        Game.RunFor(0.5f);
        Assert.Equal("none", Game.PopupName);
        Assert.Equal(1, closings);
    }

    [Fact]
    public void EachPresentationCallsItsCallbackOnceEvenIfItIsSkipped()
    {
        Game.RunFrames();
        int callbacksOfFirstShow = 0,
            callbacksOfSecondShow = 0;
        OpenRewardPresentation(onClosing: () => callbacksOfFirstShow++);
        new GameCollectableReward { Id = CoinId, Quantity = 30 }
            .GrantReward("test")
            .ShowThenFly(new() { RibbonColor = RibbonColor.Blue }, () => callbacksOfSecondShow++);

        SkipShow();
        SkipShow();

        Game.RunUntil(() => !PopupManager.IsPopupActive<RewardPresentationPopup>(), 3);
        WaitUntilRewardsHaveLanded();
        Assert.Equal(1, callbacksOfFirstShow);
        Assert.Equal(1, callbacksOfSecondShow);
        AssertCountersMatchSave();

        // The first tap shortens the animation, and the second one closes the presentation.
        void SkipShow()
        {
            WaitForRewardPresentation();
            for (int tap = 0; tap < 2 && PopupManager.IsPopupActive<RewardPresentationPopup>(); tap++)
            {
                TapRewardPresentation();
                Game.RunUntil(() => RewardFlights.WereRewardsDisplayedLongEnough);
                Game.RunFor(0.1f);
            }
        }
    }

    /// <summary>Fast taps shorten the presentation, but the rewards stay visible for at least 0.6 seconds.</summary>
    [Theory]
    [InlineData("rewards")]
    [InlineData("chest")]
    [InlineData("chest of the calendar")]
    [InlineData("chest of the level")]
    public void APlayerWhoTapsFastStillSeesTheRewards(string presentationName)
    {
        foreach (float secondsBetweenTaps in (float[])[0.1f, 0.2f, 0.35f])
        {
            double lastSeenOpen = 0,
                secondsVisible = 0;
            Game.FrameCompleted += MeasureTimes;
            OpenRewardPresentationByName(presentationName);
            for (int taps = 0; lastSeenOpen == 0 || PopupManager.IsPopupActive<RewardPresentationPopup>(); taps++)
            {
                Assert.True(taps < 50, "It doesn't close.");
                Game.Tap(new Vector2(taps % 2 == 0 ? 300 : 700, 1200));
                Game.RunFor(secondsBetweenTaps);
            }
            Game.FrameCompleted -= MeasureTimes;
            Assert.InRange(secondsVisible, 0.6, 1.5);
            Game.ClosePopupsUntil(() => false);

            void MeasureTimes()
            {
                if (!PopupManager.IsPopupActive<RewardPresentationPopup>())
                    return;
                lastSeenOpen = Time.RealSeconds;
                if (DisplayedRewards.Exists(plate => plate.Node.Scale.X > 0.5f))
                    secondsVisible += Time.RealDeltaSeconds;
            }
        }
    }

    private void OpenRewardPresentationByName(string presentationName)
    {
        switch (presentationName)
        {
            case "chest of the calendar":
                CalendarRewardPopupOpener.ShowChest(0, cancellationToken: default).FireAndForget();
                break;
            case "chest of the level":
                Game.CallCheat("XPChange", "Amount=1000");
                break;
            default:
                OpenRewardPresentation(presentationName == "chest" ? "gift-box" : null);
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
            OpenRewardPresentation(rewards: count);
            WaitForRewardPresentation();
            Game.RunFor(3);

            var places = DisplayedRewards.ConvertAll(plate => plate.Node.WorldPosition);
            Assert.Equal(count, places.Distinct().Count());
            Assert.All(places, place => Assert.True(Camera.CurrentVisibleArea.Expand(-0.6f).Contains(place)));
            middles.Add((places.Max(place => place.Y) + places.Min(place => place.Y)) / 2);
            TapRewardPresentation();
            Game.RunUntil(() => Game.PopupName == "none" && DisplayedRewards.Count == 0);
        }
        Assert.All(middles, middle => Assert.Equal(middles[0], middle, 0.2f));
    }

    private sealed record FailingPresentationOptions : RewardPresentationOptions
    {
        public override RewardPresentationBase CreatePresentation(RewardPresentationPopup view, RewardPresentationRequest request) =>
            throw new IOException("broken");
    }
}
