/*
 * Watches rewarded ad clips in a running game and checks what they give: energy, a recharged
 * spawner, a popped bubble, an unlocked chest or a shop supply. Most tests prepare a save, restart
 * with it, select the item in the middle cell and let WatchAdClip tap a button and wait for the
 * clip to end. Others start a clip through AdController, to see what else may happen during it.
 * Time matters throughout: daily limits, the earliest moment to close a clip, and countdowns that
 * must pause.
 */
using static Tests.ItemCodes;

namespace Tests.ScreensTests;

public class AdClipTests : ScreenTestBase
{
    private const int FullEnergy = 100,
        EnergyFromFirstAdClip = 30;

    [Theory]
    [InlineData("board")]
    [InlineData("home")]
    public void AdClipsGiveEnergyUpToADailyLimitThatIsResetAtMidnight(string screen)
    {
        RestartWithChangedSave(user => user.Level = 2);
        if (screen == "home")
            Tap("HomeButton");
        List<int> energyPerClip = [];
        // The panel is tapped again after each round because a watched clip closes the popup. The
        // loop ends when the button is no longer offered; the limit of 10 stops it if that never
        // happens.
        for (Tap("EnergyPanel"); IsVisible("AdRefillButton") && energyPerClip.Count < 10; Tap("EnergyPanel"))
        {
            var before = User.Energy;
            WatchAdClip("AdRefillButton");
            Game.RunFor(2);
            energyPerClip.Add(User.Energy - before);
            Assert.Equal(User.Energy.ToString(), TopBar.EnergyText.Text);
            Assert.Equal("none", Game.PopupName);
        }
        // These are the values of RewardedAdEnergyRewardList.
        Assert.Equal([30, 25, 20, 20, 20, 20], energyPerClip);

        // Past midnight the list starts again, so the next offer is its first value, 30, and not a
        // seventh clip.
        Game.ShiftClock(SecondsUntilNextDay);
        RestartWithChangedSave();
        Tap("EnergyPanel");
        Assert.Equal("+30", GetText("AdEnergyAmountText"));
    }

    [Fact]
    public void AnAdClipClosedAfterThreeSecondsGivesItsEnergyEvenOffline()
    {
        Device.IsOnline = false;
        Tap("EnergyPanel");
        Game.Tap("AdRefillButton");

        // After two seconds the clip cannot be closed yet.
        Game.RunFor(2);
        // Two seconds into the clip this must do nothing, and at 2.5 seconds it still plays. The
        // next Escape comes at about 3.2 seconds, past the limit of three, and closes it.
        Game.PressKey(Key.Escape);
        Game.RunFor(0.5f);
        Assert.True(IsAdClipPlaying);

        Game.RunFor(0.7f);
        Game.PressKey(Key.Escape);
        Game.RunFor(0.1f);
        Assert.False(IsAdClipPlaying);

        WaitUntilIdle();
        Assert.Equal(FullEnergy + EnergyFromFirstAdClip, User.Energy);
        Assert.Equal(1, User.RewardedAdEntity.EnergyRefillAdCount);
        Assert.Equal("none", Game.PopupName);
    }

    [Fact]
    public void ASecondAdClipCannotStartDuringTheFirst()
    {
        Tap("EnergyPanel");
        Game.Tap("AdRefillButton");
        // Asks for a clip directly, as the playing one covers the buttons. If it were shown too,
        // its reward of 1000 would stand out against the expected 130.
        AdController.ShowRewardedAdOrWarning(Node.Root, "second clip", () => User.Energy += 1000);
        Game.RunUntil(() => !IsAdClipPlaying);
        WaitUntilIdle();
        Assert.Equal(FullEnergy + EnergyFromFirstAdClip, User.Energy);
    }

    [Fact]
    public void TheAdButtonShowsAMessageUntilAnAdClipIsAvailable()
    {
        AdCheats.SetAds(LocalAdNetwork.AdBehavior.None);
        Tap("EnergyPanel");
        Game.Tap("AdRefillButton");
        Game.RunFor(0.3f);
        var toast = Assert.Single(Node.Root.GetComponentsInChildren<WarningText>(activeOnly: true));
        Assert.Equal(Localizer.GetText("key_notready"), toast.Text.Text);
        Assert.Equal(FullEnergy, User.Energy);
        // The energy popup is still open after the message, so the same button can be tapped again
        // without going through EnergyPanel.
        AdCheats.SetAds();
        WatchAdClip("AdRefillButton");
        Assert.Equal(FullEnergy + EnergyFromFirstAdClip, User.Energy);
    }

    [Fact]
    public void AnAdClipRechargesTheSelectedSpawnerWithoutGems()
    {
        var gems = User.Gem;
        RechargeSpawnerWithAdClip();
        Assert.True(
            SavedItemInMiddleCell!.CurrentCapacity >= ((RechargingSpawnerBoardItem)SpawnerInMiddleCell.Data).Config.RewardedCapacity
        );
        Assert.NotEqual(SpawnerState.NO_CAPACITY, SavedItemInMiddleCell.SpawnerState);
        Assert.Equal(gems, User.Gem);
        Assert.Equal(1, User.RewardedAdEntity.SpawnerRechargeAdCount);
    }

    /// <summary>A recharged spawner must run empty several times before the next clip is offered.</summary>
    [Fact]
    public void RunningEmptyBringsASpawnerCloserToItsNextAdClipOffer()
    {
        RechargeSpawnerWithAdClip();
        var emptiesUntilNextClip = SavedItemInMiddleCell!.NoCapacityCounter;
        // Sets the state directly in place of tapping the spawner until it is empty; the change to
        // NO_CAPACITY is what takes one from the counter.
        SpawnerInMiddleCell.Charging.SetSpawnerState(SpawnerState.NO_CAPACITY);
        Assert.Equal(emptiesUntilNextClip - 1, SavedItemInMiddleCell.NoCapacityCounter);
    }

    /// <summary>
    /// Looks the item up at each use, so that it is the one on the board after the restart. Cell
    /// 3,4 is the middle cell that the tests tap.
    /// </summary>
    private ItemController SpawnerInMiddleCell => Game.FindItem(3, 4)!;

    private void RechargeSpawnerWithAdClip()
    {
        RestartWithChangedSave(user => user.Level = 2, EmptySpawner);
        Tap(MiddleCell);
        WatchAdClip("RechargeSpawnerWithAdButtonView");
    }

    [Fact]
    public void ABubbleDoesNotExpireDuringTheAdClipThatPopsIt()
    {
        RestartWithChangedSave(user => user.Level = 2, CreateBubble(itemLevel: 3));
        Tap(MiddleCell);
        // The bubble would expire while the ad clip still plays.
        SavedItemInMiddleCell!.BubbleFinishAtTick = DateUtils.GetCurrentUnixMilliseconds() + 1500;
        WatchAdClip("PopWithAdButton");
        Assert.Equal(MakeupLevel3, $"{SavedItemInMiddleCell}");
        Assert.False(SavedItemInMiddleCell.IsBubbled);
        Assert.Equal(1, User.RewardedAdEntity.BubblePopAdCount);
    }

    [Theory]
    [InlineData(DailyAdClipLimit - 1, true)]
    [InlineData(DailyAdClipLimit, false)]
    public void AdClipsForASpawnerAreOfferedOnlyUntilTheirDailyLimit(int watchedClipCount, bool isOffered)
    {
        // Set before the helper restarts the game, so that the count is part of the save that the
        // game loads.
        User.RewardedAdEntity.SpawnerRechargeAdCount = watchedClipCount;
        SetAdClipLimitAndSelectItem(EmptySpawner);
        Assert.Equal(isOffered, IsVisible("RechargeSpawnerWithAdButtonView"));
    }

    [Theory]
    [InlineData(DailyAdClipLimit - 1, true)]
    [InlineData(DailyAdClipLimit, false)]
    public void AdClipsForABubbleAreOfferedOnlyUntilTheirDailyLimit(int watchedClipCount, bool isOffered)
    {
        User.RewardedAdEntity.BubblePopAdCount = watchedClipCount;
        SetAdClipLimitAndSelectItem(CreateBubble(itemLevel: 3));
        Assert.Equal(isOffered, IsVisible("PopWithAdButton"));
    }

    /// <summary>
    /// Two clips a day, so the theories try a count of 1, where one more is offered, and 2, where
    /// none is.
    /// </summary>
    private const int DailyAdClipLimit = 2;

    private void SetAdClipLimitAndSelectItem(ItemEntity item)
    {
        RestartWithChangedSave(user => user.Level = 2, item);
        // Replaced after the restart and before the tap, so that the limit is in force when the
        // item is selected and its buttons are chosen.
        Balance.RewardedAdsConfig = new()
        {
            ConfigItemList =
            [
                new()
                {
                    Active = true,
                    NthDayIntervalEnd = 9999,
                    SpawnerRechargeAdCap = DailyAdClipLimit,
                    BubblePopAdCap = DailyAdClipLimit,
                },
            ],
        };
        Tap(MiddleCell);
    }

    [Fact]
    public void AnAdClipUnlocksAChestAtOnce()
    {
        RestartWithChangedSave(itemInMiddleCell: CreateItem(WoodenChest));
        // Without this setting, chests cannot be unlocked by ad clips.
        Balance.ItemSetsConfigOfMainBoard.UseVariantItemDictionary = true;
        Tap(MiddleCell);
        Tap("StartUnlockingButton");
        WatchAdClip("SkipUnlockTimeWithAdButton");
        Assert.Equal(ChestState.CHARGED, SavedItemInMiddleCell!.ChestState);
    }

    [Fact]
    public void UnlimitedEnergyIsPausedOnlyDuringAnAdClip()
    {
        StartUnlimitedEnergy();
        StartAdClip();
        Assert.True(Game.GameRoot.EnergyRefill.IsUnlimitedEnergyPaused);
        FinishAdClip();
        Assert.False(Game.GameRoot.EnergyRefill.IsUnlimitedEnergyPaused);
        AssertNoUnlimitedEnergyWasUsed();
    }

    [Fact]
    public void UnlimitedEnergyThatWasPausedBeforeAnAdClipStaysPaused()
    {
        StartUnlimitedEnergy();
        // This pause belongs to the test and not to the clip, so the end of the clip must not lift
        // it.
        Game.GameRoot.EnergyRefill.PauseUnlimitedEnergy();
        StartAdClip();
        Assert.True(Game.GameRoot.EnergyRefill.IsUnlimitedEnergyPaused);
        FinishAdClip();
        Assert.True(Game.GameRoot.EnergyRefill.IsUnlimitedEnergyPaused);
        AssertNoUnlimitedEnergyWasUsed();
    }

    private const int TenMinutesMs = 600_000;

    private void StartUnlimitedEnergy() =>
        User.UnlimitedEnergyEntity = new()
        {
            Active = true,
            StartedTimeStampMs = DateUtils.GetCurrentUnixMilliseconds(),
            Duration = TenMinutesMs,
        };

    private void StartAdClip()
    {
        AdController.Instance!.ShowRewardedAd("test");
        Game.RunFor(1);
    }

    /// <summary>
    /// Long enough for the clip to end by itself, with no Escape.
    /// </summary>
    private void FinishAdClip() => Game.RunFor(5);

    private void AssertNoUnlimitedEnergyWasUsed()
    {
        // One of the tests arrives here still paused, so the pause has to end before the time left
        // is worked out.
        Game.GameRoot.EnergyRefill.ResumeUnlimitedEnergy();
        var unlimited = User.UnlimitedEnergyEntity;
        var leftMs = unlimited.StartedTimeStampMs + unlimited.Duration - DateUtils.GetCurrentUnixMilliseconds();
        // The clip takes about 1 + 5 seconds. If they were counted, about 594,000 ms would be
        // left, below the lower bound of 598,000; the 2,000 leave room for the moments outside the
        // pause.
        Assert.InRange(leftMs, TenMinutesMs - 2000, TenMinutesMs);
    }

    [Fact]
    public void ABubbleDoesNotExpireWhileTheShopIsOpenEvenAfterAnAdClipInTheShop()
    {
        const int SecondsLeft = 5;
        RestartWithChangedSave(user => user.Level = 5, CreateBubble(itemLevel: 3));
        // The purchase and the wait after it keep the shop open for at least 8 + 5 seconds, so a
        // countdown that ran on would have ended there. After closing, 2 seconds still leave some
        // of the five, and 6 more use them up.
        SavedItemInMiddleCell!.BubbleFinishAtTick = DateUtils.GetCurrentUnixMilliseconds() + SecondsLeft * 1000;
        Tap("ShopButton");
        BuySupplyWithAdClip();
        Game.RunFor(SecondsLeft);
        Assert.Equal(nameof(ShopPopup), Game.PopupName);
        Assert.True(SavedItemInMiddleCell.IsBubbled);

        // The countdown paused in the shop.
        Game.PressKey(Key.Escape);
        Game.RunFor(2);
        Assert.True(SavedItemInMiddleCell.IsBubbled);
        Game.RunFor(SecondsLeft + 1);
        Assert.False(SavedItemInMiddleCell.IsBubbled);

        void BuySupplyWithAdClip()
        {
            var supply = Node
                .Root.GetComponentInChildren<ShopDailySuppliesSection>()!
                .SlotViews.Single(card => card.Slot.PriceType == ShelfSlotPriceType.Rewarded);
            // The slot is found by its price type, so it is tapped where it stands on the screen
            // and not by a node name.
            Game.Tap(Camera.WorldToScreen(supply.Node.WorldPosition));
            Game.RunFor(8);
            Tap(EmptyScreenPosition);
        }
    }

    // A clip that has ended is disabled, but its node stays during the fade-out.
    private static bool IsAdClipPlaying => Node.Root.GetComponentsInChildren<AdClip>().Any(clip => clip.Enabled);

    private void WatchAdClip(string button)
    {
        Game.Tap(button);
        // Without this check, a button that starts no clip would pass unseen, since the wait below
        // ends at once when none is playing.
        Assert.True(IsAdClipPlaying);
        Game.RunUntil(() => !IsAdClipPlaying);
        WaitUntilIdle();
    }
}
