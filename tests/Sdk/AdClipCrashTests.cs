/*
 * Simulates crashes, closed windows and restarts at chosen moments of an ad clip, and compares the
 * reward with what should have been saved. The crash tests pass four delegates to one shared
 * method: one prepares the save, one opens the clip, and two read the reward and the clip count.
 * That method moves the crash later in each round and stops at the first reward. The remaining
 * tests leave the clip by closing or restarting the game, and compare the energy with what the
 * watched seconds have earned.
 */
using Tests.ScreensTests;

namespace Tests.SdkTests;

/// <summary>After a crash during an ad clip, either its reward is granted and the clip is counted, or neither.</summary>
public class AdClipCrashTests : ScreenTestBase
{
    private const int EnergyAtStart = 100,
        EnergyFromFirstAdClip = 30,
        EnergyFromSecondAdClip = 25,
        EnergyInDailySupply = 15;

    /// <summary>A clip lasts five seconds, and can be skipped with its reward after three.</summary>
    private static readonly float[] SecondsFromClipStartToCrash = [1, 4, 5.05f, 5.2f, 5.3f, 5.5f, 6.5f, 9];

    /// <summary>
    /// Energy becomes a number of rewards by integer division: 130 gives (130 - 100) / 30 = 1, and
    /// 100 gives 0.
    /// </summary>
    [Fact]
    public void AnEnergyRefillIsSavedTogetherWithTheNumberOfWatchedAdClips() =>
        CrashDuringAdClipsAndAssertRewardsMatchAdClipCount(
            prepare: () => { },
            openAdClip: () =>
            {
                Tap("EnergyPanel");
                Game.Tap("AdRefillButton");
            },
            getRewardCount: () => (User.Energy - EnergyAtStart) / EnergyFromFirstAdClip,
            getAdClipCount: () => User.RewardedAdEntity.EnergyRefillAdCount
        );

    /// <summary>
    /// The spawner starts without capacity, so a state other than NO_CAPACITY after the crash means
    /// that the recharge was saved.
    /// </summary>
    [Fact]
    public void ASpawnerRechargeIsSavedTogetherWithTheNumberOfWatchedAdClips() =>
        CrashDuringAdClipsAndAssertRewardsMatchAdClipCount(
            prepare: () => RestartWithChangedSave(user => user.Level = 2, EmptySpawner),
            openAdClip: () =>
            {
                Tap(MiddleCell);
                Game.Tap("RechargeSpawnerWithAdButtonView");
            },
            getRewardCount: () => SavedItemInMiddleCell!.SpawnerState == SpawnerState.NO_CAPACITY ? 0 : 1,
            getAdClipCount: () => User.RewardedAdEntity.SpawnerRechargeAdCount
        );

    /// <summary>
    /// A fresh bubble is placed before each crash. The reward counts as granted once the saved item
    /// is no longer bubbled.
    /// </summary>
    [Fact]
    public void ABubblePopIsSavedTogetherWithTheNumberOfWatchedAdClips() =>
        CrashDuringAdClipsAndAssertRewardsMatchAdClipCount(
            prepare: () => RestartWithChangedSave(user => user.Level = 2, CreateBubble(itemLevel: 3)),
            openAdClip: () =>
            {
                Tap(MiddleCell);
                Game.Tap("PopWithAdButton");
            },
            getRewardCount: () => SavedItemInMiddleCell!.IsBubbled ? 0 : 1,
            getAdClipCount: () => User.RewardedAdEntity.BubblePopAdCount
        );

    [Fact]
    public void ADailySupplyIsSavedTogetherWithTheNumberOfWatchedAdClips()
    {
        CrashDuringAdClipsAndAssertRewardsMatchAdClipCount(
            prepare: () => RestartWithChangedSave(user => user.Level = 5),
            openAdClip: () => BuyInShop(FindSupplyPaidByAd()),
            getRewardCount: () => (User.Energy - EnergyAtStart) / EnergyInDailySupply,
            getAdClipCount: () => FindSupplyPaidByAd().InitialStock - FindSupplyPaidByAd().RemainingStock
        );

        // The slot is searched again on each call, so after the restart the stock comes from the
        // supplies that are current then, and not from an object of the crashed game.
        static ShelfSlot FindSupplyPaidByAd() =>
            DailySuppliesHandler.Current!.Slots.Find(slot => slot.PriceType == ShelfSlotPriceType.Rewarded)!;
    }

    [Fact]
    public void AHotSaleIsSavedTogetherWithTheNumberOfWatchedAdClips()
    {
        // A delegate and not a stored slot, because the sale has to be looked up again after the
        // crash.
        var findSalePaidByAd = () => HotSalesHandler.Current!.Slots.Find(slot => slot.IsPaidByWatchingAd())!;
        CrashDuringAdClipsAndAssertRewardsMatchAdClipCount(
            prepare: () => RestartWithChangedSave(user => user.Level = 5),
            openAdClip: () => BuyInShop(findSalePaidByAd()),
            getRewardCount: () => User.ActiveRewards.Count,
            getAdClipCount: () => findSalePaidByAd().InitialStock - findSalePaidByAd().SavedSlot.RemainingCount
        );
    }

    [Theory]
    [InlineData(TooFewSecondsForReward, 0)]
    [InlineData(EnoughSecondsForReward, EnergyFromFirstAdClip)]
    [InlineData(SecondsUntilEndOfClip, EnergyFromFirstAdClip)]
    public void ClosingTheWindowDuringAnAdClipKeepsAnEarnedReward(float secondsWatched, int earnedEnergy)
    {
        Tap("EnergyPanel");
        Game.Tap("AdRefillButton");
        Game.RunFor(secondsWatched);
        Game.Close();
        Game.Start();
        Assert.Equal(EnergyAtStart + earnedEnergy, User.Energy);
    }

    /// <summary>
    /// Unlike closing the window, this restarts the app from within the running game, so an ad that
    /// was open before must not still be marked as open.
    /// </summary>
    [Theory]
    [InlineData(TooFewSecondsForReward, 0)]
    [InlineData(EnoughSecondsForReward, EnergyFromFirstAdClip)]
    [InlineData(SecondsUntilEndOfClip, EnergyFromFirstAdClip)]
    public void RestartingTheGameDuringAnAdClipKeepsAnEarnedReward(float secondsWatched, int earnedEnergy)
    {
        RestartDuringAdClip(secondsWatched);
        Assert.False(Game.GameRoot.IsAdOpen);
        Assert.Equal(EnergyAtStart + earnedEnergy, User.Energy);
    }

    /// <summary>
    /// A first clip of one second earns nothing, so the second clip still pays the first amount,
    /// 30. After four seconds the first clip has paid 30 and the next one adds 25, which makes 155
    /// energy.
    /// </summary>
    [Theory]
    [InlineData(TooFewSecondsForReward, EnergyFromFirstAdClip)]
    [InlineData(EnoughSecondsForReward, EnergyFromFirstAdClip + EnergyFromSecondAdClip)]
    [InlineData(SecondsUntilEndOfClip, EnergyFromFirstAdClip + EnergyFromSecondAdClip)]
    public void AfterARestartDuringAnAdClipTheNextClipIsRewardedAsUsual(float secondsWatched, int earnedEnergyOfBothClips)
    {
        RestartDuringAdClip(secondsWatched);
        Tap("EnergyPanel");
        Game.Tap("AdRefillButton");
        const float SecondsToWatchWholeClip = 5.5f;
        Game.RunFor(SecondsToWatchWholeClip);
        WaitUntilIdle();
        Assert.Equal(EnergyAtStart + earnedEnergyOfBothClips, User.Energy);
    }

    private void RestartDuringAdClip(float secondsWatched)
    {
        Tap("EnergyPanel");
        Game.Tap("AdRefillButton");
        Game.RunFor(secondsWatched);
        Game.GameRoot.GameRestart.RestartApp();
        Game.RunFor(0.5f);
        Game.RunUntil(() => Game.AcceptsInput);
        WaitUntilIdle();
    }

    /// <summary>
    /// One second is below the three after which a clip can be skipped with its reward, four is
    /// above, and 5.05 is just past the end.
    /// </summary>
    private const float TooFewSecondsForReward = 1,
        EnoughSecondsForReward = 4,
        SecondsUntilEndOfClip = 5.05f;

    /// <summary>
    /// Finds the card that shows exactly this slot and taps its position on the screen. First
    /// throws if the shop has no card for the slot.
    /// </summary>
    private void BuyInShop(ShelfSlot slot)
    {
        Tap("ShopButton");
        Game.Tap(
            Camera.WorldToScreen(Node.Root.GetComponentsInChildren<ShelfSlotView>().First(card => card.Slot == slot).Node.WorldPosition)
        );
    }

    /// <summary>Lets the game crash later and later in an ad clip, until the reward is granted.</summary>
    private void CrashDuringAdClipsAndAssertRewardsMatchAdClipCount(
        Action prepare,
        Action openAdClip,
        Func<int> getRewardCount,
        Func<int> getAdClipCount
    )
    {
        List<int> rewards = [];
        foreach (var time in SecondsFromClipStartToCrash)
        {
            prepare();
            // Read after the preparation, which may restart the game with another save. Only the
            // differences from these values are compared.
            var (rewardsBefore, adsBefore) = (getRewardCount(), getAdClipCount());
            openAdClip();
            Assert.True(Game.GameRoot.IsAdOpen);
            Game.RunFor(time);
            Game.SimulateCrash();
            Game.Start();
            rewards.Add(getRewardCount() - rewardsBefore);
            var countedAds = getAdClipCount() - adsBefore;
            Assert.True(rewards[^1] == countedAds, $"Crash after {time} seconds: {rewards[^1]} rewards, {countedAds} counted ads");
            // More rounds would blur the count: a second energy refill adds only 25, and (155 -
            // 100) / 30 is still 1.
            if (rewards[^1] > 0)
                break;
        }
        int rewardsAfterEarlyCrash = rewards[0],
            rewardsAfterLateCrash = rewards[^1];
        // Equal numbers alone would also hold if no clip were ever rewarded. So the first crash,
        // after one second, must leave no reward, and the last one tried must leave exactly one.
        Assert.Equal(0, rewardsAfterEarlyCrash);
        Assert.Equal(1, rewardsAfterLateCrash);
    }
}
