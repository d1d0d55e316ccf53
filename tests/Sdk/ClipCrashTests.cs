/*
 * Crashes the game at several moments of a rewarded clip and checks that the prize and its counter
 * are saved together or not at all. Each kind of prize gives Crash four functions: one prepares
 * the game, one starts the clip, and two read the prize and the count from the saved state. Crash
 * goes through CrashTimes until a prize survives the restart. Two further tests leave the clip by
 * closing the window or restarting the app, and compare the energy.
 */
using Tests.ScreensTests;

namespace Tests.SdkTests;

/// <summary>A crash around a clip: at the next start its prize is there and counted, or neither is.</summary>
public class ClipCrashTests : ScreenTest
{
    /// <summary>In the clip, after its third second, and around its end.</summary>
    private static readonly float[] CrashTimes = [1, 4, 5.05f, 5.2f, 5.3f, 5.5f, 6.5f, 9];

    /// <summary>
    /// Energy starts at 100 and the refill gives 30, so 130 reads as (130 - 100) / 30 = 1. The
    /// integer division drops a smaller gain.
    /// </summary>
    [Fact]
    public void Energy() =>
        Crash(
            () => { },
            () =>
            {
                Tap("EnergyPanel");
                Game.Tap("AdRefillButton");
            },
            () => (User.Energy - 100) / 30,
            () => User.RewardedAdEntity.EnergyRefillAdCount
        );

    /// <summary>
    /// The spawner is arranged anew before each crash; having any state but NO_CAPACITY afterwards
    /// counts as the prize.
    /// </summary>
    [Fact]
    public void AnEmptySpawner() =>
        Crash(
            () => Arrange(user => user.Level = 2, ChargingSpawner),
            () =>
            {
                Tap(Middle);
                Game.Tap("RechargeWithAdButtonView");
            },
            () => SavedMiddle!.SpawnerState == SpawnerState.NO_CAPACITY ? 0 : 1,
            () => User.RewardedAdEntity.SpawnerRechargeAdCount
        );

    [Fact]
    public void ABubble() =>
        Crash(
            () => Arrange(user => user.Level = 2, Bubble(3)),
            () =>
            {
                Tap(Middle);
                Game.Tap("PopWithAdButton");
            },
            () => SavedMiddle!.IsBubbled ? 0 : 1,
            () => User.RewardedAdEntity.BubblePopAdCount
        );

    [Fact]
    public void ASupply()
    {
        // A function and not a stored slot, because after the restart the slot must be read from
        // the current handler.
        var supplies = () => DailySuppliesHandler.Current!.Slots.Find(slot => slot.PriceType == ShelfSlotPriceType.Rewarded)!;
        Crash(
            () => Arrange(user => user.Level = 5),
            () => BuyInShop(supplies()),
            () => (User.Energy - 100) / 15,
            () => supplies().InitialStock - supplies().RemainingStock
        );
    }

    [Fact]
    public void ASale()
    {
        var sale = () => HotSalesHandler.Current!.Slots.Find(slot => slot.IsPaidByAd())!;
        Crash(
            () => Arrange(user => user.Level = 5),
            () => BuyInShop(sale()),
            () => User.ActiveRewards.Count,
            () => sale().InitialStock - sale().SlotEntity.RemainingCount
        );
    }

    /// <summary>After three seconds a clip may be left with its prize; closing the window is a way to leave.</summary>
    [Theory]
    [InlineData(1, 0)]
    [InlineData(4, 30)]
    [InlineData(5.05, 30)]
    public void AWindowThatIsClosedOverAClipTakesNoPrizeAway(float seconds, int energy)
    {
        Tap("EnergyPanel");
        Game.Tap("AdRefillButton");
        Game.RunFor(seconds);
        Game.Close();
        Game.Start();
        Assert.Equal(100 + energy, User.Energy);
    }

    [Theory]
    [InlineData(1, 0, 30)]
    [InlineData(4, 30, 25)]
    [InlineData(5.05, 30, 25)]
    public void AClipWhoseSceneGoesAwayEndsAndPaysWhatWasEarnedAndSoDoesTheNext(float seconds, int paid, int paidNext)
    {
        Tap("EnergyPanel");
        Game.Tap("AdRefillButton");
        Game.RunFor(seconds);
        // Restarts the app while the clip is open, without ending the whole game as Close does.
        Game.Master.RestartApp();
        Game.RunFor(0.5f);
        Game.RunUntil(() => Game.AcceptsInput);
        Settle();
        Assert.Equal((false, 100 + paid), (Game.Master.IsAdOpen, User.Energy));
        Tap("EnergyPanel");
        Game.Tap("AdRefillButton");
        // The second clip pays 30 if the first paid nothing, otherwise 25: after 4 seconds the
        // total is 100 + 30 + 25 = 155, after 1 second 100 + 0 + 30 = 130.
        Game.RunFor(5.5f);
        Settle();
        Assert.Equal(100 + paid + paidNext, User.Energy);
    }

    private void BuyInShop(ShelfSlot slot)
    {
        Tap("ShopButton");
        // Finds the card by its slot and taps its place on the screen; First throws if no card
        // shows the slot.
        Game.Tap(Camera.WorldToScreen(Node.Root.GetComponentsInChildren<ShelfCard>().First(card => card.Slot == slot).Node.WorldPosition));
    }

    private void Crash(Action arrange, Action ask, Func<int> paid, Func<int> counted)
    {
        List<int> prizes = [];
        foreach (var time in CrashTimes)
        {
            arrange();
            // Read again in each round, so that the comparison covers the current clip alone.
            var (paidBefore, countedBefore) = (paid(), counted());
            ask();
            // Without an open clip, a prize of zero would prove nothing about the crash.
            Assert.True(Game.Master.IsAdOpen);
            Game.RunFor(time);
            Game.SimulateCrash();
            Game.Start();
            prizes.Add(paid() - paidBefore);
            // The time stands on both sides so that a failure names the moment of the crash.
            Assert.Equal((time, prizes[^1]), (time, counted() - countedBefore));
            // A further round could misread the prize: a second refill of 25 makes 155, and 55 /
            // 30 is still 1, a gain of 0.
            if (prizes[^1] > 0)
                break;
        }
        // The crash after one second must give nothing and the last one tried exactly one prize,
        // so the change has to lie within CrashTimes.
        Assert.Equal((0, 1), (prizes[0], prizes[^1]));
    }
}
