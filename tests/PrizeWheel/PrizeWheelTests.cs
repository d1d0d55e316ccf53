/*
 * Checks how the prize wheel picks, shows and grants rewards, and how the very first spin and the
 * change of day affect what comes next. Some tests give the handler slices made by hand, while
 * others open the wheel from the home screen and stop it. Many of these use SpinAndStopWheel,
 * which puts the wanted reward on the first wheel and so fits while the next spin is index 0.
 * Balances are noted before a spin and compared afterwards, and the next spin index shows whether
 * the spin was used up.
 */
using Tests.DailyTests;

namespace Tests.PrizeWheelTests;

public class PrizeWheelTests : HomeScreenTestBase
{
    private const string WheelIconButtonPath = "PrizeWheelIcon/Button";

    private const int FirstSpinIndex = 0,
        SecondSpinIndex = 1;

    private static PrizeWheelHandler WheelHandler => PrizeWheelHandler.Current!;

    private static PrizeWheelPopup WheelPopup => PopupManager.FindActivePopup<PrizeWheelPopup>()!;

    [Fact]
    public void TheFirstSliceWhoseCumulativeProbabilityReachesTheRandomNumberIsPicked()
    {
        // The probabilities add up to 0.5, 0.8 and 0.99.
        List<PrizeWheelSliceData> slices = [new() { Probability = 0.5f }, new() { Probability = 0.3f }, new() { Probability = 0.19f }];
        Assert.Equal(0, PrizeWheelHandler.PickSliceIndex(slices, roll: 0));
        // The sum has to be reached, not passed: at 0.5 the first slice still wins, while 0.6 lies
        // above 0.5 and within 0.8 and gives the second.
        Assert.Equal(0, PrizeWheelHandler.PickSliceIndex(slices, roll: 0.5f));
        Assert.Equal(1, PrizeWheelHandler.PickSliceIndex(slices, roll: 0.6f));
        Assert.Equal(2, PrizeWheelHandler.PickSliceIndex(slices, roll: 0.9f));
        // Rounding errors can make the last sum less than 1.
        Assert.Equal(2, PrizeWheelHandler.PickSliceIndex(slices, roll: 1));
    }

    /// <summary>A wheel always has eight slices.</summary>
    [Fact]
    public void WheelSlicesWithoutARewardAreFilledWithTheOtherRewards()
    {
        PrizeWheelSliceData gems = new() { GemAmount = 3 },
            booster = new() { BoosterID = 1 };
        PrizeWheelSliceData empty = new(),
            unknownJackpot = new() { JackpotLevel = 7 },
            unknownBooster = new() { BoosterID = 9 };
        // Three of the five slices give nothing: the empty one and those with an unknown jackpot
        // or booster. The two left are repeated in their order until there are eight, here in four
        // rounds.
        WheelHandler.WheelConfig = new()
        {
            SpinDataList = [new() { ItemDataList = [empty, gems, unknownJackpot, booster, unknownBooster] }],
        };
        Assert.Equal([gems, booster, gems, booster, gems, booster, gems, booster], WheelHandler.GetWheelSlices(0));
    }

    [Fact]
    public void AWheelSliceWithItsOwnRewardIsNotAJackpot()
    {
        ReachPrizeWheelLevelAndGoHome();
        // The slice has a reward of its own, so its jackpot level is ignored.
        Assert.Equal(
            [RewardEntry.CreateForCurrency((int)CollectableType.Gem, 3)],
            WheelHandler.GetSliceRewards(new() { GemAmount = 3, JackpotLevel = 1 })
        );
    }

    [Fact]
    public void TheWheelStopsAtThePickedSlice()
    {
        ReachPrizeWheelLevelAndGoHome();
        // Slice i holds i + 1 gems, so each number is on the wheel once and a label identifies its
        // slice.
        List<PrizeWheelSliceData> slices =
        [
            .. Enumerable.Range(1, PrizeWheelHandler.SliceCount).Select(gems => new PrizeWheelSliceData { GemAmount = gems }),
        ];
        WheelHandler.WheelConfig = new() { SpinDataList = [new() { ItemDataList = slices }] };
        Tap(WheelIconButtonPath);
        var spinner = WheelPopup.Spinner;
        for (int slice = 0; slice < PrizeWheelHandler.SliceCount; slice++)
        {
            var stopping = spinner.StopAtSlice(slice);
            Game.RunUntil(() => stopping.IsCompleted);
            // The slice on top is the one whose content has the greatest world Y. Its place among
            // the children must equal the index asked for, and its label must match the popup's
            // data, so that picture and reward agree.
            var highestSlice = spinner.WheelNode.Children.Index().MaxBy(each => each.Item.Children[0].WorldPosition.Y);
            Assert.Equal(slice, highestSlice.Index);
            Assert.Equal($"{WheelPopup.WheelSlices[slice].GemAmount}", highestSlice.Item.GetComponentInChildren<Label>()!.Text);
        }
    }

    [Fact]
    public void AJackpotGrantsAllItsRewards()
    {
        ReachPrizeWheelLevelAndGoHome();
        var (gems, energy, boosters) = (User.Gem, User.Energy, User.GetTotalBoosterCount());
        // The slice holds just a level, so the rewards come from the jackpot config, which
        // SpinAndStopWheel carries over.
        SpinAndStopWheel(new() { JackpotLevel = 1 });
        CloseNextRewardPresentation();
        WaitUntilIdle();
        // The smallest jackpot in the built-in config.
        const int JackpotGems = 15,
            JackpotEnergy = 50,
            JackpotBoosters = 1;
        Assert.Equal(gems + JackpotGems, User.Gem);
        Assert.Equal(energy + JackpotEnergy, User.Energy);
        Assert.Equal(boosters + JackpotBoosters, User.GetTotalBoosterCount());
        AssertGemAndEnergyCountersMatchSave();
    }

    [Fact]
    public void IfTheWheelsAnimationFailsTheRewardIsStillShownAndThePopupCloses()
    {
        ReachPrizeWheelLevelAndGoHome();
        Tap(WheelIconButtonPath);
        Game.RunFor(1);
        // The missing spinner makes the animation throw once the wheel is stopped, so the error is
        // announced as expected beforehand.
        Game.ExpectedErrorText = nameof(NullReferenceException);
        WheelPopup.Spinner = null!;
        Tap("StopButton");
        CloseNextRewardPresentation();
        WaitUntilIdle();
        Assert.Equal(SecondSpinIndex, WheelHandler.GetNextSpin()!.Value.SpinIndex);
        AssertGemAndEnergyCountersMatchSave();
    }

    [Fact]
    public void OnlyTheVeryFirstSpinIsFree()
    {
        const string FreeLabel = "PrizeWheelIcon/ClaimPanel",
            BadgeForFirstSpinOfDay = WheelIconButtonPath + "/Badge";
        PrizeWheelSpin secondSpinOfDay = new(SecondSpinIndex, SpinPaymentKind.Ad, IsGolden: false),
            firstSpinOfNextDay = new(FirstSpinIndex, SpinPaymentKind.Ad, IsGolden: false);
        ReachPrizeWheelLevelAndGoHome();
        Assert.True(IsVisible(FreeLabel));
        SpinAndStopWheel(new() { JackpotLevel = 1 });
        CloseNextRewardPresentation();
        WaitUntilIdle();
        Assert.Equal(secondSpinOfDay, WheelHandler.GetNextSpin());
        Tap("PrizeWheelPopup/CloseButton");

        // The next day begins at index 0 again, but that spin now costs an ad: the badge shows and
        // the free label does not.
        Game.ShiftClock(SecondsPerDay);
        WaitUntilIdle();
        Assert.True(IsVisible(BadgeForFirstSpinOfDay));
        Assert.False(IsVisible(FreeLabel));
        Assert.Equal(firstSpinOfNextDay, WheelHandler.GetNextSpin());
    }

    [Fact]
    public void ThePlayerKeepsTheSpinWhenLeavingATurningWheel()
    {
        ReachPrizeWheelLevelAndGoHome();
        // The first spin is free, so the wheel starts turning when it opens.
        Tap(WheelIconButtonPath);
        Assert.True(WheelPopup.IsSpinning);
        Tap("PrizeWheelPopup/CloseButton");
        Assert.Equal("none", Game.PopupName);
        Assert.Equal(FirstSpinIndex, WheelHandler.NextSpinIndex);
    }

    [Fact]
    public void TheRewardOfAStoppedSpinIsGrantedOnceDespiteACrash()
    {
        ReachPrizeWheelLevelAndGoHome();
        int gems = User.Gem;
        const int WonGems = 7;
        SpinAndStopWheel(new() { GemAmount = WonGems });
        // A second press must not grant the 7 gems again.
        Game.Tap("StopButton");
        const float SecondsUntilRewardIsSaved = 0.5f;
        Game.RunFor(SecondsUntilRewardIsSaved);
        // Writes the store out before the simulated crash, so that the restart finds what was
        // saved in this half second.
        KeyValueStore.Flush();
        RestartAndGoHome(isCrash: true);
        Assert.Equal(gems + WonGems, User.Gem);
        Assert.Equal(SecondSpinIndex, WheelHandler.NextSpinIndex);
    }

    [Fact]
    public void TheWheelCannotBeClosedRightAfterItWasStopped()
    {
        ReachPrizeWheelLevelAndGoHome();
        SpinAndStopWheel(new() { GemAmount = 7 });
        PopupManager.PopupStack.OnEscapePressed();
        PopupManager.PopupStack.OnBackgroundClicked();
        Game.RunFor(0.5f);
        Assert.Equal(nameof(PrizeWheelPopup), Game.PopupName);
    }

    [Fact]
    public void ASpinThatBeganBeforeMidnightDoesNotCountForTheNewDay()
    {
        ReachPrizeWheelLevelAndGoHome();
        int gems = User.Gem;
        const int WonGems = 7;
        // The clock passes midnight between start and stop. The gems are still granted, but the
        // new day keeps its first spin, index 0.
        SpinAndStopWheel(new() { GemAmount = WonGems }, actionWhileTurning: WaitUntilNextDay);
        CloseNextRewardPresentation();
        WaitUntilIdle();
        Assert.Equal(gems + WonGems, User.Gem);
        Assert.Equal(FirstSpinIndex, WheelHandler.NextSpinIndex);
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
        ReachPrizeWheelLevelAndGoHome();
        var counter = new SpinCounter();
        CurrentGame.Features!.StartHandler(counter);
        SpinAndStopWheel(new() { GemAmount = 7 });
        Assert.Equal(1, counter.SpinCount);
    }

    /// <summary>
    /// Puts a wheel with a single reward in place of the first one. The handler fills all eight
    /// slices with it, so the spin wins it whichever is picked. The later wheels keep their own
    /// slices. It relies on the free first spin, with which the tap on the icon already starts the
    /// wheel.
    /// </summary>
    private void SpinAndStopWheel(PrizeWheelSliceData reward, Action? actionWhileTurning = null)
    {
        var rules = WheelHandler.WheelConfig;
        WheelHandler.WheelConfig = new()
        {
            Level = rules.Level,
            JackpotHitLevels = rules.JackpotHitLevels,
            SpinDataList = [new() { ItemDataList = [reward] }, .. rules.SpinDataList.Skip(1)],
        };
        Tap(WheelIconButtonPath);
        actionWhileTurning?.Invoke();
        Game.Tap("StopButton");
    }

    /// <summary>
    /// Counts the calls of OnJackpotSpun. It is active at all times and available once initialized,
    /// so no condition of its own can hold a call back.
    /// </summary>
    private sealed class SpinCounter : FeatureHandlerBase, IPlayerActionHandler
    {
        public SpinCounter() => ID = 899;

        public int SpinCount { get; private set; }

        public override bool IsActive => true;

        public override void Initialize() => IsAvailable = true;

        public void OnJackpotSpun() => SpinCount++;
    }
}
