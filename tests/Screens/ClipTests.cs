/*
 * Tests rewarded ad clips: what they pay for energy, spawners, bubbles and chests, how many a day
 * are offered, and what waits while one plays. Most tests set up a state with Arrange, tap their
 * way to the offer and call Watch, which plays the clip to its end. Tests about a moment within a
 * clip tap the button themselves and advance the game in small steps. Results are read from User,
 * from the saved item in the middle cell and from the texts on screen.
 */
namespace Tests.ScreensTests;

public class ClipTests : ScreenTest
{
    [Theory]
    [InlineData("board")]
    [InlineData("home")]
    public void ClipsPayTheDaysAmountsOfEnergyUntilTheCapAndAgainAfterMidnight(string screen)
    {
        Arrange(user => user.Level = 2);
        if (screen == "home")
            Tap("HomeButton");
        List<int> paid = [];
        // Ends when the popup no longer offers a clip. The limit of ten keeps a cap that fails
        // from looping without end.
        for (Tap("EnergyPanel"); Sees("AdRefillButton") && paid.Count < 10; Tap("EnergyPanel"))
        {
            var before = User.Energy;
            Watch("AdRefillButton");
            Game.RunFor(2);
            paid.Add(User.Energy - before);
            // The counter must show the new total, and the energy popup must have closed without a
            // tap.
            Assert.Equal((User.Energy.ToString(), "none"), (TopBar.EnergyText.Text, Game.PopupName));
        }
        // Six clips, so 30 + 25 + 4 * 20 = 135 energy a day.
        Assert.Equal([30, 25, 20, 20, 20, 20], paid);

        // Fifteen hours must cross midnight, so the test's clock has to start at nine in the
        // morning or later.
        Game.ShiftClock(15 * 3600);
        Arrange();
        Tap("EnergyPanel");
        Assert.Equal("+30", TextOf("AdEnergyAmountText"));
    }

    [Fact]
    public void AfterThreeSecondsAClipMayBeLeftWithItsPrizeAlsoOffline()
    {
        Device.IsOnline = false;
        Tap("EnergyPanel");
        Game.Tap("AdRefillButton");
        // A request during a clip must have no effect: with its reward the energy would end at
        // 1130 instead of 130.
        AdController.ShowRewardedOrWarning(Node.Root, "a second one", () => User.Energy += 1000);
        Game.RunFor(2);
        // Escape after 2 seconds must not end the clip, which still plays at 2.5. The next Escape,
        // at 3.2 seconds, does.
        Game.PressKey(Key.Escape);
        Game.RunFor(0.5f);
        Assert.True(IsPlaying);
        Game.RunFor(0.7f);
        Game.PressKey(Key.Escape);
        Game.RunFor(0.1f);
        Assert.False(IsPlaying);
        Settle();
        Assert.Equal((130, 1, "none"), (User.Energy, User.RewardedAdEntity.EnergyRefillAdCount, Game.PopupName));
    }

    [Fact]
    public void WhereNoClipIsReadySheIsToldSoAndMayAskAgain()
    {
        AdCheats.SetAds(LocalAdNetwork.AdBehavior.None);
        Tap("EnergyPanel");
        Game.Tap("AdRefillButton");
        Game.RunFor(0.3f);
        var toast = Assert.Single(Node.Root.GetComponentsInChildren<WarningText>(activeOnly: true));
        Assert.Equal((Localizer.GetText("key_notready"), 100), (toast.Text.Text, User.Energy));
        // The energy popup is still open, so the same button can be tapped again without going
        // back to the panel.
        AdCheats.SetAds();
        Watch("AdRefillButton");
        Assert.Equal(130, User.Energy);
    }

    [Fact]
    public void AClipRefillsTheSelectedSpawnerForNoGems()
    {
        var gems = User.Gem;
        Arrange(user => user.Level = 2, ChargingSpawner);
        Tap(Middle);
        Watch("RechargeWithAdButtonView");
        Assert.True(SavedMiddle!.CurrentCapacity >= Game.FindItem(3, 4)!.GetAdClipRewardCapacity());
        Assert.NotEqual(SpawnerState.NO_CAPACITY, SavedMiddle.SpawnerState);
        Assert.Equal((gems, 1), (User.Gem, User.RewardedAdEntity.SpawnerRechargeAdCount));

        // The next clip comes nearer each time that it runs dry.
        var emptiesToGo = SavedMiddle.NoCapacityCounter;
        Game.FindItem(3, 4)!.SetSpawnerState(SpawnerState.NO_CAPACITY);
        Assert.Equal(emptiesToGo - 1, SavedMiddle.NoCapacityCounter);
    }

    [Fact]
    public void ABubbleWaitsForTheClipThatPopsIt()
    {
        Arrange(user => user.Level = 2, Bubble(3));
        Tap(Middle);
        // The bubble is due in 1.5 seconds, while the clip is still running. It must not burst
        // before the clip frees the item.
        SavedMiddle!.BubbleFinishAtTick = DateUtils.GetCurrentMilliseconds() + 1500;
        Watch("PopWithAdButton");
        Assert.Equal(("11_3", false, 1), ($"{SavedMiddle}", SavedMiddle.IsBubbled, User.RewardedAdEntity.BubblePopAdCount));
    }

    [Theory]
    [InlineData("RechargeWithAdButtonView", 1, true)]
    [InlineData("RechargeWithAdButtonView", 2, false)]
    [InlineData("PopWithAdButton", 1, true)]
    [InlineData("PopWithAdButton", 2, false)]
    public void NoClipIsOfferedBeyondTheDaysLast(string button, int watched, bool isOffered)
    {
        // Sets both counts, though each case looks at one. With caps of 2, one watched clip leaves
        // a last offer and two leave none.
        User.RewardedAdEntity.SpawnerRechargeAdCount = User.RewardedAdEntity.BubblePopAdCount = watched;
        Arrange(user => user.Level = 2, button == "RechargeWithAdButtonView" ? ChargingSpawner : Bubble(3));
        Balance.BalanceRewardedAdConfig = new()
        {
            ConfigItemList =
            [
                new()
                {
                    Active = true,
                    NthDayIntervalEnd = 9999,
                    SpawnerRechargeAdCap = 2,
                    BubblePopAdCap = 2,
                },
            ],
        };
        Tap(Middle);
        Assert.Equal(isOffered, Sees(button));
    }

    [Fact]
    public void AClipEndsAChestsWait()
    {
        Arrange(middle: new() { SetID = 111, Level = 1 });
        Balance.BalanceItemSetConfig.UseVariantItemDictionary = true;
        Tap(Middle);
        // The wait has to be running before a clip can skip it.
        Tap("StartUnlockingButton");
        Watch("SkipWithAdButton");
        Assert.Equal(ChestState.CHARGED, SavedMiddle!.ChestState);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AClipCostsNoUnlimitedEnergyAndEndsOnlyItsOwnHold(bool isHeldBefore)
    {
        User.UnlimitedEnergyEntity = new()
        {
            Active = true,
            StartedTimeStampMs = DateUtils.GetCurrentMilliseconds(),
            Duration = 600_000,
        };
        if (isHeldBefore)
            Game.Master.PauseUnlimitedEnergy();
        AdController.Instance!.ShowRewarded("test");
        Game.RunFor(1);
        Assert.True(Game.Master.IsUnlimitedEnergyPaused);
        Game.RunFor(5);
        // The clip may lift the pause that it set itself, but not one from before.
        Assert.Equal(isHeldBefore, Game.Master.IsUnlimitedEnergyPaused);
        Game.Master.ResumeUnlimitedEnergy();
        var unlimited = User.UnlimitedEnergyEntity;
        // Six seconds have passed. Had they all been charged, 594,000 ms would be left, which is
        // below the range.
        Assert.InRange(unlimited.StartedTimeStampMs + unlimited.Duration - DateUtils.GetCurrentMilliseconds(), 598_000, 600_000);
    }

    [Fact]
    public void ABubbleWaitsAsLongAsTheShopIsOpenAlsoAfterAClipInIt()
    {
        Arrange(user => user.Level = 5, Bubble(3));
        // Due in 5 seconds, yet more than 13 seconds pass in the shop. Once it is closed, the
        // bubble must last 2 more seconds and be gone after 8.
        SavedMiddle!.BubbleFinishAtTick = DateUtils.GetCurrentMilliseconds() + 5000;
        Tap("ShopButton");
        var supply = Node
            .Root.GetComponentInChildren<ShopDailySuppliesController>()!
            .Cards.Single(card => card.Slot.PriceType == ShelfSlotPriceType.Rewarded);
        Game.Tap(Camera.WorldToScreen(supply.Node.WorldPosition));
        Game.RunFor(8);
        Tap(Anywhere);
        Game.RunFor(5);
        Assert.Equal((nameof(ShopPopup), true), (Game.PopupName, SavedMiddle.IsBubbled));
        Game.PressKey(Key.Escape);
        Game.RunFor(2);
        Assert.True(SavedMiddle.IsBubbled);
        Game.RunFor(6);
        Assert.False(SavedMiddle.IsBubbled);
    }

    // One that has ended only fades.
    private static bool IsPlaying => Node.Root.GetComponentsInChildren<AdClip>().Any(clip => clip.Enabled);

    /// <summary>
    /// The check after the tap matters: if no clip had started, RunUntil would return at once and
    /// the failure would show up only later, as a missing reward.
    /// </summary>
    private void Watch(string button)
    {
        Game.Tap(button);
        Assert.True(IsPlaying);
        Game.RunUntil(() => !IsPlaying);
        Settle();
    }
}
