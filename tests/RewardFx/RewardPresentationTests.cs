/*
 * Opens reward presentations in a headless game and checks what the player sees, how taps close
 * them and what happens afterwards. Most tests open one through RewardPresentationOpener or
 * ShowThenFly, wait until the continue button can be tapped, let game time pass and then inspect
 * DisplayedRewards or count callbacks. The running game and the helpers for waiting, tapping and
 * comparing currencies come from RewardTestBase. The tests advance the game themselves, so the
 * order of waits and taps decides which phase of the animation a tap meets.
 */
using Tests.StartupTests;
using static Tests.ItemCodes;

namespace Tests.RewardFxTests;

public sealed class RewardPresentationTests : RewardTestBase
{
    /// <summary>
    /// The item level runs through 1 to 5 and starts again: reward 1 has level 2, reward 4 has
    /// level 5 and reward 5 has level 1. The last argument differs for each reward, so even twenty
    /// rewards are distinct entries.
    /// </summary>
    private static void OpenRewardPresentation(string? chestArtName = null, int rewardCount = 1, Action? onClosing = null) =>
        RewardPresentationOpener.OpenRewardPresentation(
            Enumerable.Range(1, rewardCount).Select(level => RewardEntry.CreateForItem(11, 1 + level % 5, level)),
            new() { ChestArtName = chestArtName },
            onClosing ?? (() => { })
        );

    [Theory]
    // The first tap ends the animation in which the rewards appear.
    [InlineData(null, 0, 2)]
    // The animation is over, so one tap is enough.
    [InlineData(null, 4, 1)]
    // The first tap opens the chest.
    [InlineData("gift-box", 4, 2)]
    public void TheRewardsFlyWhenTheLastTapClosesTheirPresentation(string? chestPicture, float secondsBeforeFirstTap, int tapsUntilClosed)
    {
        int closings = 0;
        // The gems are added to the player but not yet to the counter. The queued flight has to
        // make up this difference of 9, which the comparison at the end of the test verifies.
        User.ChangeGems(9, updatesCounter: false);
        RewardFlights.QueueRewards(RewardEntry.CreateForCurrency(GemCurrencyId, 9));
        // The flight starts only in this callback, so the counter catches up only if closing the
        // presentation calls it.
        OpenRewardPresentation(chestPicture, onClosing: () =>
        {
            closings++;
            GrantedRewards.FlyQueuedRewards();
        });
        WaitForRewardPresentation();
        Game.RunFor(secondsBeforeFirstTap);
        // Makes all taps but the last: one if two are needed, none if one is enough. The
        // assertions after the loop show that the presentation is still open at that point.
        for (int tap = 1; tap < tapsUntilClosed; tap++)
        {
            TapRewardPresentation();
            WaitForRewardPresentation();
        }
        Assert.Equal(0, closings);
        Assert.Single(DisplayedRewards);

        DoubleTapContinueButton();
        Game.RunUntil(() => Game.PopupName == "none", 1);
        WaitUntilRewardsHaveLanded();
        Assert.Equal(1, closings);
        Assert.Empty(DisplayedRewards);
        AssertCurrencyCountersMatchSave();

        // The second tap must not call the callback again.
        void DoubleTapContinueButton()
        {
            Game.RunUntil(() => RewardFlights.WereRewardsDisplayedLongEnough);
            // The position is looked up once for both taps, since the first tap may already remove
            // the button.
            var button = Game.GetScreenPosition("ContinueButton");
            Game.Tap(button);
            Game.Tap(button);
        }
    }

    /// <summary>
    /// Both levels show their name, but only level 1, the start of the chain, gets the additional
    /// text.
    /// </summary>
    [Theory]
    [InlineData(1, true)]
    [InlineData(2, false)]
    public void ASingleItemShowsItsNameAndWhetherItIsTheFirstOfItsChain(int itemLevel, bool isMarkedAsFirst)
    {
        var item = RewardEntry.CreateForItem(HairSetId, itemLevel, 1);
        PresentRewardsAndWait(item);
        Assert.True(DisplayedRewards[0].NameText.Node.IsActiveInTree);
        Assert.Equal(item.Name, DisplayedRewards[0].NameText.Text);
        Assert.Equal(isMarkedAsFirst, DisplayedRewards[0].FirstItemOfChainText.Node.IsActiveInTree);
    }

    /// <summary>The player has had a hairpin, but never a tiara.</summary>
    [Theory]
    [InlineData(2, true)]
    [InlineData(6, true)]
    // There is no room for names.
    [InlineData(7, false)]
    public void AmongSeveralRewardsOnlyNewItemsShowTheirNames(int rewardCount, bool hasRoomForNames)
    {
        const int TiaraLevel = 8;
        // Makes the level 1 item a known one. Level 8 is left unmarked, so the tiara is the only
        // new item in the presentation.
        ItemCollectionHandler.Current!.TryMarkObtained(new(HairSetId, 1));
        var tiara = RewardEntry.CreateForItem(HairSetId, TiaraLevel, 1);
        // A count of 6 gives one tiara and five known items, whose names must stay hidden.
        PresentRewardsAndWait([tiara, .. Enumerable.Repeat(RewardEntry.CreateForItem(HairSetId, 1, 1), rewardCount - 1)]);
        // NameText is for a reward that is shown alone. Among several rewards, a new item uses
        // NewItemNameText instead.
        Assert.All(DisplayedRewards, reward => Assert.False(reward.NameText.Node.IsActiveInTree));
        Assert.Equal(
            hasRoomForNames ? [tiara.Name] : [],
            DisplayedRewards.Select(reward => reward.NewItemNameText).Where(text => text.Node.IsActiveInTree).Select(text => text.Text)
        );
    }

    /// <summary>
    /// The button can be tapped before the animation has ended, so three more seconds pass before
    /// the caller looks at the texts.
    /// </summary>
    private void PresentRewardsAndWait(params RewardEntry[] rewards)
    {
        RewardPresentationOpener.OpenRewardPresentation(rewards, new(), () => { });
        WaitForRewardPresentation();
        Game.RunFor(3);
    }

    [Fact]
    public void TheSizeOfAPictureDependsOnTheKindOfReward()
    {
        const int GemSize = 2,
            UnlimitedEnergySize = 3,
            Makeup2Size = 4,
            DefaultSize = 5;
        // Each entry has a different scale, so a lookup with the wrong key gives a wrong number.
        // Makeup of level 3 and coins have no entry of their own and must fall back to the default
        // of 5.
        var sizes = new AnimatedEpisodeCreationData
        {
            SingleUIScaleFactor =
            {
                ["currency_gem"] = GemSize,
                ["unlimited"] = UnlimitedEnergySize,
                [MakeupLevel2] = Makeup2Size,
                ["default"] = DefaultSize,
            },
        };
        Assert.Equal(GemSize, sizes.GetRewardImageScale(RewardEntry.CreateForCurrency(GemCurrencyId, 1)));
        Assert.Equal(UnlimitedEnergySize, sizes.GetRewardImageScale(RewardEntry.CreateForUnlimitedEnergy(60)));
        Assert.Equal(Makeup2Size, sizes.GetRewardImageScale(RewardEntry.CreateForItem(MakeupSetId, 2, 1)));
        Assert.Equal(DefaultSize, sizes.GetRewardImageScale(RewardEntry.CreateForItem(MakeupSetId, 3, 1)));
        Assert.Equal(DefaultSize, sizes.GetRewardImageScale(RewardEntry.CreateForCurrency(CoinCurrencyId, 1)));
    }

    [Fact]
    public void ADisplayOnlyRewardIsPresentedButDoesNotFly()
    {
        PresentGemsAndDisplayOnlyStar();
        const int GemsAndStar = 2;
        Assert.Equal(GemsAndStar, DisplayedRewards.Count);

        // Pictures are collected in each frame, because the flying objects are gone once the
        // rewards have landed. The set drops duplicates, so the number of flying gems does not
        // matter.
        HashSet<Sprite?> flyingPictures = [];
        Game.FrameCompleted += () =>
            flyingPictures.UnionWith(Node.Root.GetComponentsInChildren<FlyingObject>().Select(flyingObject => flyingObject.Picture.Sprite));
        TapRewardPresentation();
        WaitUntilRewardsHaveLanded();
        Assert.Equal([Sprite.Get("gem")], flyingPictures);
        AssertCurrencyCountersMatchSave();
    }

    [Fact]
    public void OpeningARewardPresentationIsReported()
    {
        // Created before the presentation opens, so that the opening event is recorded.
        var reports = new RecordedBusEvents<AnalyticsEvents.PopupOpenedOrClosed>();
        PresentGemsAndDisplayOnlyStar();
        var report = Assert.Single(reports);
        Assert.Equal("rewards-show-area", report.PopupName);
        Assert.Equal("auto_gameplay", report.OpenReason);
    }

    /// <summary>
    /// Grants gems and adds a star that is for display only, so two pictures appear but just one
    /// belongs to a granted reward. Returns after the animation has had time to run, so the next
    /// tap closes the presentation.
    /// </summary>
    private void PresentGemsAndDisplayOnlyStar()
    {
        RewardEntry
            .CreateForCurrency(GemCurrencyId, 5)
            .GrantReward("test")
            .ShowThenFly(new() { RewardsForDisplayOnly = [RewardEntry.CreateForDisplayOnly(Sprite.Get("star"))] });
        WaitForRewardPresentation();
        Game.RunFor(3);
    }

    [Fact]
    public void APresentationClosesEvenIfItsClosingCallbackFails()
    {
        OpenRewardPresentation(onClosing: () => throw new IOException("broken"));
        WaitForRewardPresentation();
        Game.RunFor(3);

        // The callback's exception comes out of the tap itself, wrapped with its message. The
        // popup must still disappear and the game accept input again, or the player would be
        // stuck.
        Assert.Contains("broken", Assert.Throws<HeadlessGameException>(TapRewardPresentation).Message);
        Game.RunFor(0.5f);
        Assert.Equal("none", Game.PopupName);
        Assert.True(Game.AcceptsInput);
    }

    /// <summary>The rewards are already granted when the presentation opens.</summary>
    [Fact]
    public void APresentationThatFailsToStartCanStillBeClosed()
    {
        int closings = 0;
        RewardPresentationOpener.OpenRewardPresentation(
            [RewardEntry.CreateForCurrency(GemCurrencyId, 5)],
            new OptionsForFailingPresentation(),
            () => closings++
        );
        // The failure shows up when the game runs on, not in the opening call. By then the popup
        // is open, and the callback must wait until the player closes it.
        Assert.Contains("broken", Assert.Throws<HeadlessGameException>(() => Game.RunFor(1)).Message);
        Assert.Equal(nameof(RewardPresentationPopup), Game.PopupName);
        Assert.Equal(0, closings);

        // The first tap skips the animation.
        TapRewardPresentation();
        TapRewardPresentation();
        Game.RunFor(0.5f);
        Assert.Equal("none", Game.PopupName);
        Assert.Equal(1, closings);
    }

    [Fact]
    public void EachPresentationCallsItsCallbackOnceEvenIfItIsSkipped()
    {
        int callbacksOfFirstPresentation = 0,
            callbacksOfSecondPresentation = 0;
        // The second presentation is requested before the first is closed, so each call of
        // SkipPresentation below handles one of them. Separate counters reveal a callback that is
        // lost, repeated or called for the wrong presentation.
        OpenRewardPresentation(onClosing: () => callbacksOfFirstPresentation++);
        new ConfiguredCurrencyReward { Id = CoinCurrencyId, Quantity = 30 }
            .GrantReward("test")
            .ShowThenFly(new() { RibbonColor = RibbonColor.Blue }, () => callbacksOfSecondPresentation++);

        SkipPresentation();
        SkipPresentation();

        Game.RunUntil(() => !PopupManager.IsPopupActive<RewardPresentationPopup>(), 3);
        WaitUntilRewardsHaveLanded();
        Assert.Equal(1, callbacksOfFirstPresentation);
        Assert.Equal(1, callbacksOfSecondPresentation);
        AssertCurrencyCountersMatchSave();

        // The first tap shortens the animation.
        void SkipPresentation()
        {
            WaitForRewardPresentation();
            // Two taps are enough for one presentation: one to shorten the animation and one to
            // close it. The second is left out if no presentation is active any more.
            for (int tap = 0; tap < 2 && PopupManager.IsPopupActive<RewardPresentationPopup>(); tap++)
            {
                TapRewardPresentation();
                Game.RunUntil(() => RewardFlights.WereRewardsDisplayedLongEnough);
                Game.RunFor(0.1f);
            }
        }
    }

    [Theory]
    [InlineData("rewards")]
    [InlineData("chest")]
    [InlineData("chest of the calendar")]
    [InlineData("chest of the level")]
    public void APlayerWhoTapsFastStillSeesTheRewards(string presentationName)
    {
        // Each interval is measured in the same game, so the popups are closed after each round.
        foreach (float secondsBetweenTaps in (float[])[0.1f, 0.2f, 0.35f])
        {
            double secondsVisible = TapThroughPresentationAndGetVisibleSeconds(presentationName, secondsBetweenTaps);
            // Less than 0.6 seconds would mean that fast taps skip the rewards; more than 1.5
            // would mean that they hardly speed up closing.
            Assert.InRange(secondsVisible, 0.6, 1.5);
            Game.CloseAllPopups();
        }
    }

    /// <summary>
    /// Taps at a fixed interval until the presentation has opened and closed again, and adds up the
    /// time in which rewards were visible. The flag hasOpened keeps the loop going while the
    /// presentation has not appeared yet, since no active popup would otherwise look like a closed
    /// one.
    /// </summary>
    private double TapThroughPresentationAndGetVisibleSeconds(string presentationName, float secondsBetweenTaps)
    {
        double secondsVisible = 0;
        bool hasOpened = false;
        Game.FrameCompleted += MeasureVisibility;
        OpenRewardPresentationByName(presentationName);
        for (int taps = 0; !hasOpened || PopupManager.IsPopupActive<RewardPresentationPopup>(); taps++)
        {
            // Stops an endless loop after 50 taps, which is 5 seconds of waiting at the shortest
            // interval and 17.5 at the longest.
            Assert.True(taps < 50, "The presentation does not close.");
            Game.Tap(new Vector2(taps % 2 == 0 ? 300 : 700, 1200));
            Game.RunFor(secondsBetweenTaps);
        }
        // The game lives on after this call, so the handler would otherwise keep running during
        // the next measurement.
        Game.FrameCompleted -= MeasureVisibility;
        return secondsVisible;

        void MeasureVisibility()
        {
            if (!PopupManager.IsPopupActive<RewardPresentationPopup>())
                return;
            hasOpened = true;
            // A reward counts as visible above half its full scale, so the first frames of its
            // appearance are left out. One such reward is enough, and a frame's time is added once
            // however many there are.
            if (DisplayedRewards.Exists(reward => reward.Node.Scale.X > 0.5f))
                secondsVisible += Time.RealDeltaSeconds;
        }
    }

    private void OpenRewardPresentationByName(string presentationName)
    {
        switch (presentationName)
        {
            case "chest of the calendar":
                // This task is not awaited, because the chest is claimed only by the taps that the
                // caller makes afterwards.
                CalendarRewardPopupOpener.ShowChestUntilClaimed(0, cancellationToken: default).FireAndForget();
                break;
            case "chest of the level":
                Game.CallCheat("XPChange", "Amount=1000");
                break;
            default:
                // Only "chest" gets a chest picture; "rewards" shows the rewards at once.
                OpenRewardPresentation(presentationName == "chest" ? "gift-box" : null);
                break;
        }
    }

    [Fact]
    public void UpToTwentyRewardsFitOnTheScreenAndHaveTheirMiddleAtTheSameHeight()
    {
        List<float> heightsOfMiddle = [];
        foreach (int count in (int[])[9, 12, 20])
        {
            OpenRewardPresentation(rewardCount: count);
            WaitForRewardPresentation();
            Game.RunFor(3);

            var positions = DisplayedRewards.ConvertAll(reward => reward.Node.WorldPosition);
            // Two rewards in the same place would make the number of distinct positions smaller
            // than the count.
            Assert.Equal(count, positions.Distinct().Count());
            const float Margin = 0.6f;
            // A negative expansion shrinks the visible area, so that each reward's center keeps a
            // distance from the edges.
            Assert.All(positions, position => Assert.True(Camera.CurrentVisibleArea.Expand(-Margin).Contains(position)));
            // The middle between the highest and lowest reward does not depend on the number of
            // rows: heights of 3 and -1 give 1.
            heightsOfMiddle.Add((positions.Max(position => position.Y) + positions.Min(position => position.Y)) / 2);
            TapRewardPresentation();
            // Rewards left over from this round would be counted among those of the next, so the
            // loop also waits until they are gone.
            Game.RunUntil(() => Game.PopupName == "none" && DisplayedRewards.Count == 0);
        }
        Assert.All(heightsOfMiddle, height => Assert.Equal(heightsOfMiddle[0], height, 0.2f));
    }

    /// <summary>
    /// Throws when the presentation is created, at which point the popup already exists, since it
    /// is passed in as the view.
    /// </summary>
    private sealed record OptionsForFailingPresentation : RewardPresentationOptions
    {
        public override RewardPresentationBase CreatePresentation(RewardPresentationPopup view, RewardPresentationRequest request) =>
            throw new IOException("broken");
    }
}
