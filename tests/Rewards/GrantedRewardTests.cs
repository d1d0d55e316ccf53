/*
 * Grants one reward that contains every kind of part used here and checks it twice: first what the
 * save gains, then what the player sees. The save changes at once, while the counters follow only
 * when the shown rewards have flown to them.
 */
using static Tests.ItemCodes;

namespace Tests.RewardsTests;

public sealed class GrantedRewardTests : RewardFxTests.RewardTestBase
{
    /// <summary>
    /// No item has this code, and granting it must leave a message in the log instead of an item.
    /// </summary>
    private const string UnknownItemCode = "9999_1";

    /// <summary>
    /// The expected gains are sums of these: 5 + 7 = 12 gems, 2 + 1 + 1 = 4 items and 3 boosters.
    /// </summary>
    private const int GemsOutsideChest = 5,
        GemsInChest = 7,
        ItemCountOutsideChestAndRewardBox = 2,
        ItemCountInChest = 1,
        ItemCountInRewardBox = 1,
        BoosterCount = 3;

    private static CombinedReward CreateRewardOfAllKinds() =>
        new()
        {
            Items =
            [
                new()
                {
                    SetIDLevel = HairLevel3,
                    Quantity = ItemCountOutsideChestAndRewardBox,
                    Sorting = 4,
                },
                new() { SetIDLevel = UnknownItemCode, Quantity = 1 },
            ],
            Collectables = [new() { Id = GemCurrencyId, Quantity = GemsOutsideChest }],
            UnlimitedEnergy = new() { Level = 1 },
            SupRewards = [new() { Boosters = [new() { Id = 1, Quantity = BoosterCount }] }],
            RangeBasedChests =
            [
                new()
                {
                    Collectables = [new() { Id = GemCurrencyId, Quantity = GemsInChest }],
                    Items = [new() { SetIDLevel = MakeupLevel2, Quantity = ItemCountInChest }],
                },
            ],
            RewardBoxItems = [new() { SetIDLevel = MakeupLevel4, Quantity = ItemCountInRewardBox }],
        };

    [Fact]
    public void AllPartsOfARewardAreGrantedExceptUnknownItems()
    {
        // The amounts are read before the grant, because the user may already own some.
        var (gems, items, boosters) = (User.Gem, User.ActiveRewards.Count, User.Boosters[0].BoosterCount);

        CreateRewardOfAllKinds().GrantReward("test").ShowThenFly();
        Assert.Equal(gems + GemsOutsideChest + GemsInChest, User.Gem);
        // An item with a quantity of 2 adds two entries to the list, so quantities and entries can
        // be compared directly.
        Assert.Equal(items + ItemCountOutsideChestAndRewardBox + ItemCountInChest + ItemCountInRewardBox, User.ActiveRewards.Count);
        Assert.Equal(boosters + BoosterCount, User.Boosters[0].BoosterCount);
        Assert.True(User.UnlimitedEnergyEntity.Active);
        Assert.Contains(Game.LogMessages, message => message.Contains(UnknownItemCode));
    }

    [Fact]
    public void AllPartsOfARewardAreShownBeforeTheCountersChange()
    {
        GoHome();
        int gems = User.Gem;

        CreateRewardOfAllKinds().GrantReward("test").ShowThenFly();
        // The gems are already in the save here, and the counter must still show the old number.
        Assert.Equal(gems, CurrencyCounters.DisplayedGems);
        WaitForRewardPresentation();
        Game.RunFor(3);
        string[] parts = ["gems", "unlimited energy", "boosters", "single items", "chest", "item of the reward box"];
        // A chest counts as one picture whatever it contains, and the unknown item gets none.
        Assert.Equal(parts.Length, DisplayedRewards.Count);

        TapRewardPresentation();
        WaitUntilRewardsHaveLanded();
        AssertCurrencyCountersMatchSave();
    }
}
