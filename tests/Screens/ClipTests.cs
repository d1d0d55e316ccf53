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
        for (Tap("EnergyPanelBackground"); Sees("AdRefillBtn") && paid.Count < 10; Tap("EnergyPanelBackground"))
        {
            var before = User.Energy;
            Watch("AdRefillBtn");
            Game.Step(2);
            paid.Add(User.Energy - before);
            Assert.Equal((User.Energy.ToString(), "none"), (TopBar.EnergyText.Text, Game.PopupName));
        }
        Assert.Equal([30, 25, 20, 20, 20, 20], paid);

        Game.MoveClock(15 * 3600);
        Arrange();
        Tap("EnergyPanelBackground");
        Assert.Equal("+30", TextOf("RewardedAmountText"));
    }

    [Fact]
    public void AfterThreeSecondsAClipMayBeLeftWithItsPrizeAlsoOffline()
    {
        Device.IsOnline = false;
        Tap("EnergyPanelBackground");
        Game.Tap("AdRefillBtn");
        AdController.Watch(Node.Root, "a second one", () => User.Energy += 1000);
        Game.Step(2);
        Game.PressKey(Key.Escape);
        Game.Step(0.5f);
        Assert.True(IsPlaying);
        Game.Step(0.7f);
        Game.PressKey(Key.Escape);
        Game.Step(0.1f);
        Assert.False(IsPlaying);
        Settle();
        Assert.Equal((130, 1, "none"), (User.Energy, User.RewardedAdEntity.EnergyRefillAdCount, Game.PopupName));
    }

    [Fact]
    public void WhereNoClipIsReadySheIsToldSoAndMayAskAgain()
    {
        AdCheats.SetAds(LocalAds.AdBehavior.None);
        Tap("EnergyPanelBackground");
        Game.Tap("AdRefillBtn");
        Game.Step(0.3f);
        var toast = Assert.Single(Node.Root.GetAllInChildren<WarningText>(activeOnly: true));
        Assert.Equal((Localizer.Text("key_notready"), 100), (toast.Text.Text, User.Energy));
        AdCheats.SetAds();
        Watch("AdRefillBtn");
        Assert.Equal(130, User.Energy);
    }

    [Fact]
    public void AClipRefillsTheSelectedSpawnerForNoGems()
    {
        var gems = User.Gem;
        Arrange(user => user.Level = 2, ChargingSpawner);
        Tap(Middle);
        Watch("RewardedButtonView");
        Assert.True(SavedMiddle!.CurrentCapacity >= Game.ItemAt(3, 4)!.GetRewardedCapacity());
        Assert.NotEqual(SpawnerState.NO_CAPACITY, SavedMiddle.SpawnerState);
        Assert.Equal((gems, 1), (User.Gem, User.RewardedAdEntity.SpawnerRechargeAdCount));

        // The next clip comes nearer each time that it runs dry.
        var emptiesToGo = SavedMiddle.NoCapacityCounter;
        Game.ItemAt(3, 4)!.SetSpawnerState(SpawnerState.NO_CAPACITY);
        Assert.Equal(emptiesToGo - 1, SavedMiddle.NoCapacityCounter);
    }

    [Fact]
    public void ABubbleWaitsForTheClipThatPopsIt()
    {
        Arrange(user => user.Level = 2, Bubble(3));
        Tap(Middle);
        SavedMiddle!.BubbleFinishAtTick = DateUtils.CurrentMillisecond() + 1500;
        Watch("BubbleRewardedButtonView");
        Assert.Equal(("11_3", false, 1), ($"{SavedMiddle}", SavedMiddle.IsBubbled, User.RewardedAdEntity.BubblePopAdCount));
    }

    [Theory]
    [InlineData("RewardedButtonView", 1, true)]
    [InlineData("RewardedButtonView", 2, false)]
    [InlineData("BubbleRewardedButtonView", 1, true)]
    [InlineData("BubbleRewardedButtonView", 2, false)]
    public void NoClipIsOfferedBeyondTheDaysLast(string button, int watched, bool isOffered)
    {
        User.RewardedAdEntity.SpawnerRechargeAdCount = User.RewardedAdEntity.BubblePopAdCount = watched;
        Arrange(user => user.Level = 2, button == "RewardedButtonView" ? ChargingSpawner : Bubble(3));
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
        Tap("ChestUnlockButtonView");
        Watch("ChestRewardedButtonView");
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
            StartedTimeStampMs = DateUtils.CurrentMillisecond(),
            Duration = 600_000,
        };
        if (isHeldBefore)
            Game.Master.HoldUnlimitedEnergy();
        AdController.Instance!.ShowRewarded("test");
        Game.Step(1);
        Assert.True(Game.Master.UnlimitedEnergyCountdownPaused);
        Game.Step(5);
        Assert.Equal(isHeldBefore, Game.Master.UnlimitedEnergyCountdownPaused);
        Game.Master.ResumeUnlimitedEnergy();
        var unlimited = User.UnlimitedEnergyEntity;
        Assert.InRange(unlimited.StartedTimeStampMs + unlimited.Duration - DateUtils.CurrentMillisecond(), 598_000, 600_000);
    }

    [Fact]
    public void ABubbleWaitsAsLongAsTheShopIsOpenAlsoAfterAClipInIt()
    {
        Arrange(user => user.Level = 5, Bubble(3));
        SavedMiddle!.BubbleFinishAtTick = DateUtils.CurrentMillisecond() + 5000;
        Tap("ShopButton");
        var supply = Node
            .Root.GetInChildren<ShopDailySuppliesController>()!
            .Cards.Single(card => card.Slot.SlotType == SupplyPriceType.Rewarded);
        Game.Tap(Camera.ToScreen(supply.Node.WorldPosition));
        Game.Step(8);
        Tap(Anywhere);
        Game.Step(5);
        Assert.Equal((nameof(ShopPopup), true), (Game.PopupName, SavedMiddle.IsBubbled));
        Game.PressKey(Key.Escape);
        Game.Step(2);
        Assert.True(SavedMiddle.IsBubbled);
        Game.Step(6);
        Assert.False(SavedMiddle.IsBubbled);
    }

    // One that has ended only fades.
    private static bool IsPlaying => Node.Root.GetAllInChildren<AdClip>().Any(clip => clip.Enabled);

    private void Watch(string button)
    {
        Game.Tap(button);
        Assert.True(IsPlaying);
        Game.StepUntil(() => !IsPlaying);
        Settle();
    }
}
