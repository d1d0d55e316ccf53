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
        List<PrizeWheelItemData> slices = [new() { Probability = 0.5f }, new() { Probability = 0.3f }, new() { Probability = 0.19f }];
        Assert.Equal([0, 0, 1, 2, 2], new[] { 0, 0.5f, 0.6f, 0.9f, 1 }.Select(number => PrizeWheelHandler.PickSliceIndex(slices, number)));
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
        Handler.WheelConfig = new()
        {
            SpinDataList =
            [
                new()
                {
                    ItemDataList =
                    [
                        .. Enumerable.Range(1, PrizeWheelHandler.SliceCount).Select(gems => new PrizeWheelItemData { GemAmount = gems }),
                    ],
                },
            ],
        };
        Tap(IconButtonPath);
        var machine = WheelPopup.Spinner;
        for (int slot = 0; slot < PrizeWheelHandler.SliceCount; slot++)
        {
            var stopping = machine.StopAtSlice(slot);
            Game.RunUntil(() => stopping.IsCompleted);
            var highest = machine.WheelNode.Children.Index().MaxBy(each => each.Item.Children[0].WorldPosition.Y);
            Assert.Equal(slot, highest.Index);
            Assert.Equal($"{WheelPopup.WheelSlices[slot].GemAmount}", highest.Item.GetComponentInChildren<Label>()!.Text);
        }
    }

    [Fact]
    public void AJackpotGrantsAllItsRewardsAndTheNextSpinsNeedAnAd()
    {
        SetLevelAndGoHome();
        Assert.True(IsVisible("PrizeWheelIcon/ClaimPanel"));
        var (gems, energy, boosters) = (User.Gem, User.Energy, User.GetTotalBoosterCount());
        Spin(new() { JackpotLevel = 1 });
        CloseNextRewardsShow();
        WaitUntilIdle();
        const int JackpotGems = 15,
            JackpotEnergy = 50;
        Assert.Equal((gems + JackpotGems, energy + JackpotEnergy), (User.Gem, User.Energy));
        Assert.Equal(boosters + 1, User.GetTotalBoosterCount());
        AssertCountersMatchSave();
        Assert.Equal(new(1, SpinPaymentKind.Ad, IsGolden: false), Handler.GetNextSpin());
        Tap("PrizeWheelPopup/CloseButton");

        Game.ShiftClock(SecondsPerDay);
        WaitUntilIdle();
        Assert.True(IsVisible(IconButtonPath + "/Badge"));
        // The icon says "free" only for a spin without an ad.
        Assert.False(IsVisible("PrizeWheelIcon/ClaimPanel"));
        Assert.Equal(new(0, SpinPaymentKind.Ad, IsGolden: false), Handler.GetNextSpin());
    }

    [Fact]
    public void LeavingTheWheelWhileItTurnsUsesNoSpin()
    {
        SetLevelAndGoHome();
        Tap(IconButtonPath);
        Tap("PrizeWheelPopup/CloseButton");
        Assert.Equal(("none", 0), (Game.PopupName, Handler.NextSpinIndex));
    }

    [Fact]
    public void AStoppedSpinCannotBeClosedAndIsGrantedOnceDespiteACrash()
    {
        SetLevelAndGoHome();
        int gems = User.Gem;

        Spin(new() { GemAmount = 7 });
        Game.Tap("StopButton");
        PopupManager.PopupService.OnEscapePressed();
        PopupManager.PopupService.OnBackgroundClicked();
        Game.RunFor(0.5f);
        Assert.Equal(nameof(PrizeWheelPopup), Game.PopupName);
        Store.Flush();
        Restart(isKilled: true);
        Assert.Equal((gems + 7, 1), (User.Gem, Handler.NextSpinIndex));
    }

    [Fact]
    public void ASpinOverMidnightDoesNotCountForTheNewDay()
    {
        SetLevelAndGoHome();
        int gems = User.Gem;
        Spin(new() { GemAmount = 7 }, () =>
        {
            Game.ShiftClock(SecondsPerDay);
            Game.RunFor(2);
        });
        CloseNextRewardsShow();
        WaitUntilIdle();
        Assert.Equal(gems + 7, User.Gem);
        Assert.Equal((0, nameof(PrizeWheelPopup)), (Handler.NextSpinIndex, Game.PopupName));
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
