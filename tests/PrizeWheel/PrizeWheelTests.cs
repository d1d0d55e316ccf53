using Tests.DailyTests;

namespace Tests.PrizeWheelTests;

/// <summary>The daily prize wheel: its slices, its rewards, and what happens when a spin is interrupted.</summary>
public class PrizeWheelTests : DailyTestBase
{
    private const string IconButtonPath = "PrizeWheelIcon/Button";

    private static PrizeWheelHandler Handler => PrizeWheelHandler.Current!;

    private static PrizeWheelPopup WheelPopup => PopupManager.FindActivePopup<PrizeWheelPopup>()!;

    [Fact]
    public void TheFirstSliceWhoseTotalProbabilityReachesTheRandomNumberIsPicked()
    {
        // The total probabilities are 0.5, 0.8 and 0.99.
        List<PrizeWheelItemData> slices = [new() { Probability = 0.5f }, new() { Probability = 0.3f }, new() { Probability = 0.19f }];
        Assert.Equal(0, PrizeWheelHandler.PickSliceIndex(slices, 0));
        Assert.Equal(0, PrizeWheelHandler.PickSliceIndex(slices, 0.5f));
        Assert.Equal(1, PrizeWheelHandler.PickSliceIndex(slices, 0.6f));
        Assert.Equal(2, PrizeWheelHandler.PickSliceIndex(slices, 0.9f));
        // Rounding errors can leave a rest, which counts for the last slice.
        Assert.Equal(2, PrizeWheelHandler.PickSliceIndex(slices, 1));
    }

    [Fact]
    public void SlicesWithoutARewardAreReplacedByTheOthers()
    {
        PrizeWheelItemData gems = new() { GemAmount = 3 },
            booster = new() { BoosterID = 1 };
        PrizeWheelItemData empty = new(),
            unknownJackpot = new() { JackpotLevel = 7 },
            unknownBooster = new() { BoosterID = 9 };
        Handler.WheelConfig = new() { SpinDataList = [new() { ItemDataList = [empty, gems, unknownJackpot, booster, unknownBooster] }] };
        Assert.Equal([gems, booster, gems, booster, gems, booster, gems, booster], Handler.GetWheelSlices(0));
    }

    [Fact]
    public void ASliceWithItsOwnRewardIsNotAJackpot()
    {
        SetLevelAndGoHome();
        Assert.Equal(
            [RewardEntry.CreateCurrency((int)CollectableType.Gem, 3)],
            Handler.GetSliceRewards(new() { GemAmount = 3, JackpotLevel = 1 })
        );
    }

    [Fact]
    public void TheWheelStopsAtThePickedSlice()
    {
        SetLevelAndGoHome();
        // The first slice gives one gem, the second gives two, and so on.
        List<PrizeWheelItemData> slices =
        [
            .. Enumerable.Range(1, PrizeWheelHandler.SliceCount).Select(gems => new PrizeWheelItemData { GemAmount = gems }),
        ];
        Handler.WheelConfig = new() { SpinDataList = [new() { ItemDataList = slices }] };
        Tap(IconButtonPath);
        var spinner = WheelPopup.Spinner;
        for (int slice = 0; slice < PrizeWheelHandler.SliceCount; slice++)
        {
            var stopping = spinner.StopAtSlice(slice);
            Game.RunUntil(() => stopping.IsCompleted);
            var highestSlice = spinner.WheelNode.Children.Index().MaxBy(each => each.Item.Children[0].WorldPosition.Y);
            Assert.Equal(slice, highestSlice.Index);
            Assert.Equal($"{WheelPopup.WheelSlices[slice].GemAmount}", highestSlice.Item.GetComponentInChildren<Label>()!.Text);
        }
    }

    [Fact]
    public void AJackpotGrantsAllItsRewards()
    {
        SetLevelAndGoHome();
        var (gems, energy, boosters) = (User.Gem, User.Energy, User.GetTotalBoosterCount());
        Spin(new() { JackpotLevel = 1 });
        CloseNextRewardsShow();
        WaitUntilIdle();
        const int JackpotGems = 15,
            JackpotEnergy = 50,
            JackpotBoosters = 1;
        Assert.Equal(gems + JackpotGems, User.Gem);
        Assert.Equal(energy + JackpotEnergy, User.Energy);
        Assert.Equal(boosters + JackpotBoosters, User.GetTotalBoosterCount());
        AssertCountersMatchSave();
    }

    [Fact]
    public void OnlyTheFirstSpinEverIsFreeAndAllLaterOnesNeedAnAd()
    {
        const string FreeLabel = "PrizeWheelIcon/ClaimPanel";
        SetLevelAndGoHome();
        Assert.True(IsVisible(FreeLabel));
        Spin(new() { JackpotLevel = 1 });
        CloseNextRewardsShow();
        WaitUntilIdle();
        Assert.Equal(new(1, SpinPaymentKind.Ad, IsGolden: false), Handler.GetNextSpin());
        Tap("PrizeWheelPopup/CloseButton");

        Game.ShiftClock(SecondsPerDay);
        WaitUntilIdle();
        Assert.True(IsVisible(IconButtonPath + "/Badge"));
        Assert.False(IsVisible(FreeLabel));
        Assert.Equal(new(0, SpinPaymentKind.Ad, IsGolden: false), Handler.GetNextSpin());
    }

    [Fact]
    public void LeavingTheWheelWhileItTurnsUsesNoSpin()
    {
        SetLevelAndGoHome();
        Tap(IconButtonPath);
        Tap("PrizeWheelPopup/CloseButton");
        Assert.Equal("none", Game.PopupName);
        Assert.Equal(0, Handler.NextSpinIndex);
    }

    [Fact]
    public void AStoppedSpinCannotBeClosedAndIsGrantedOnceDespiteACrash()
    {
        SetLevelAndGoHome();
        int gems = User.Gem;
        const int WonGems = 7;
        Spin(new() { GemAmount = WonGems });
        Game.Tap("StopButton");
        PopupManager.PopupService.OnEscapePressed();
        PopupManager.PopupService.OnBackgroundClicked();
        Game.RunFor(0.5f);
        Assert.Equal(nameof(PrizeWheelPopup), Game.PopupName);
        Store.Flush();
        Restart(isKilled: true);
        Assert.Equal(gems + WonGems, User.Gem);
        Assert.Equal(1, Handler.NextSpinIndex);
    }

    [Fact]
    public void ASpinOverMidnightDoesNotCountForTheNewDay()
    {
        SetLevelAndGoHome();
        int gems = User.Gem;
        const int WonGems = 7;
        Spin(new() { GemAmount = WonGems }, whileTurning: WaitUntilNextDay);
        CloseNextRewardsShow();
        WaitUntilIdle();
        Assert.Equal(gems + WonGems, User.Gem);
        Assert.Equal(0, Handler.NextSpinIndex);
        Assert.Equal(nameof(PrizeWheelPopup), Game.PopupName);

        void WaitUntilNextDay()
        {
            Game.ShiftClock(SecondsPerDay);
            Game.RunFor(2);
        }
    }

    [Fact]
    public void FeaturesThatCountSpinsAreNotifiedOfEachSpin()
    {
        SetLevelAndGoHome();
        var counter = new SpinCounter();
        CurrentGame.Features!.StartHandler(counter);
        Spin(new() { GemAmount = 7 });
        Assert.Equal(1, counter.SpinCount);
    }

    private void Spin(PrizeWheelItemData prize, Action? whileTurning = null)
    {
        var rules = Handler.WheelConfig;
        Handler.WheelConfig = new()
        {
            Level = rules.Level,
            JackpotHitLevels = rules.JackpotHitLevels,
            SpinDataList = [new() { ItemDataList = [prize] }, .. rules.SpinDataList.Skip(1)],
        };
        Tap(IconButtonPath);
        whileTurning?.Invoke();
        Game.Tap("StopButton");
    }

    private sealed class SpinCounter : FeatureHandlerBase, IPlayerActionHandler
    {
        public SpinCounter() => ID = 899;

        public int SpinCount { get; private set; }

        public override bool IsActive => true;

        public override void Initialize() => IsInitialized = true;

        public void OnJackpotSpun() => SpinCount++;
    }
}
