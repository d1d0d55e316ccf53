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
    public void AClipRefillsTheSelectedSpawnerForNoGems()
    {
        var gems = User.Gem;
        Arrange(
            user => user.Level = 2,
            new()
            {
                SetID = 10,
                Level = 4,
                SpawnerState = SpawnerState.NO_CAPACITY,
                ChargingFinishAtTick = DateUtils.CurrentMillisecond() + 25_000,
            }
        );
        Tap(Middle);
        Watch("RewardedButtonView");
        Assert.True(SavedMiddle!.CurrentCapacity >= Game.ItemAt(3, 4)!.GetRewardedCapacity());
        Assert.NotEqual(SpawnerState.NO_CAPACITY, SavedMiddle.SpawnerState);
        Assert.Equal((gems, 1), (User.Gem, User.RewardedAdEntity.SpawnerRechargeAdCount));
    }

    [Fact]
    public void ABubbleWaitsForTheClipThatPopsIt()
    {
        Arrange(
            user => user.Level = 2,
            new()
            {
                SetID = 11,
                Level = 3,
                IsBubbled = true,
                BubbleFinishAtTick = DateUtils.CurrentMillisecond() + 60_000,
            }
        );
        Tap(Middle);
        SavedMiddle!.BubbleFinishAtTick = DateUtils.CurrentMillisecond() + 1500;
        Watch("BubbleRewardedButtonView");
        Assert.Equal(("11_3", false, 1), ($"{SavedMiddle}", SavedMiddle.IsBubbled, User.RewardedAdEntity.BubblePopAdCount));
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

    private static bool IsPlaying => Node.Root.GetAllInChildren<SalonClip>().Any();

    private void Watch(string button)
    {
        Game.Tap(button);
        Assert.True(IsPlaying);
        Game.StepUntil(() => !IsPlaying);
        Settle();
    }
}
