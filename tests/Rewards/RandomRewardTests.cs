using Tests.ModelTests;

namespace Tests.RewardsTests;

public class RandomRewardTests : ModelTestBase
{
    [Fact]
    public void RandomAmountsFollowTheirWeightsAndAreGranted()
    {
        var coins = new GameCollectableReward { Id = (int)CollectableType.Coin, QuantityWeightList = CreateWeights((2, 10), (5, 40)) };
        var amounts = Enumerable.Range(0, 15_000).Select(_ => coins.GrantReward("").Rewards[0].Amount).ToList();
        foreach (var (amount, expected) in new[] { (2, 2000), (3, 2000), (4, 3000), (5, 8000) })
            Assert.InRange(amounts.Count(drawn => drawn == amount), expected - 200, expected + 200);
        Assert.Equal(amounts.Sum(), User.Coin - CurrentGame.Balance.BalanceInitialBoardConfig.InitialCoinAmount);
    }

    /// <summary>The percentages add up to 90, and the rest goes to the smallest value.</summary>
    [Fact]
    public void EachValueOfATableIsPickedAsOftenAsItsPercentageSays()
    {
        var table = new WeightedValueTable
        {
            GenericProbabilityList =
            [
                new() { Value = 7, Percentage = 0.2f },
                new() { Value = 8, Percentage = 0.4f },
                new() { Value = 9, Percentage = 0.3f },
            ],
        };
        var drawn = Enumerable.Range(0, 10_000).Select(_ => table.PickRandomValue()).ToLookup(value => value);
        foreach (var (value, expected) in new[] { (7, 3000), (8, 4000), (9, 3000) })
            Assert.InRange(drawn[value].Count(), expected - 200, expected + 200);
    }

    [Fact]
    public void ARewardWithoutWeightsIsLeftOutAndTheOthersAreGranted()
    {
        var reward = new DailyChallengeRewardData
        {
            Items =
            [
                new()
                {
                    SetId = 11,
                    Level = 1,
                    QuantityWeightList = null!,
                },
            ],
            Boosters = [new() { Id = 1, QuantityWeightList = [new() { Amount = 2, Weight = 1 }] }],
        };
        reward.GrantReward("test");
        Assert.Equal((0, 2), (User.ActiveRewards.Count, User.GetTotalBoosterCount()));
    }

    [Fact]
    public void CardPacksAreReplacedByTheirPlaceholdersEvenIfOneRewardHolderFails()
    {
        Engine.ExpectedErrorText = "broken holder";
        FeatureItemReplacer.Initialize();
        TestRewardHolder failingHolder = new() { Fails = true },
            holder = new();
        FeatureItemReplacer.RegisterRewardHolder(failingHolder);
        FeatureItemReplacer.RegisterRewardHolder(holder);
        FeatureItemReplacer.AddPlaceholdersOfFeature(
            FeatureType.CardCollection,
            [new() { FeatureItemSetIDLevel = "1_2", GameItemSetIDLevel = "602_1" }]
        );

        FeatureItemReplacer.ConvertRewardsOfAllHolders();
        Assert.Equal(new ItemInfo(602, 1), holder.Item);
        Assert.True(FeatureItemReplacer.TryGetItemOrPlaceholder(new(1, 2), out var shown));
        Assert.Equal(holder.Item, shown);
        Assert.True(FeatureItemReplacer.TryGetItemOrPlaceholder(shown, out var again));
        Assert.Equal(shown, again);

        // Running a frame makes this thread the game's thread, so that the tasks awaited below continue in the game's frames.
        Engine.RunFrames();
        var redrawn = new RecordedEvents<ItemRewardConvertEvents.UpdateRewardImages>();
        FeatureItemReplacer.ConvertAllRewardsAndImages(FeatureType.CardCollection, ItemRewardConvertType.FeatureItem);
        Assert.Equal((new ItemInfo(1, 2), 0), (holder.Item, redrawn.Count));
        Engine.RunFrames(3);
        Assert.Single(redrawn);
    }

    private static List<GameQuantityWeight> CreateWeights(params (int Amount, float Weight)[] points) =>
        [.. points.Select(point => new GameQuantityWeight { Amount = point.Amount, Weight = point.Weight })];

    private sealed class TestRewardHolder : IFeatureItemRewardHolder
    {
        public bool Fails { get; init; }
        public ItemInfo Item { get; private set; } = new(1, 2);

        public void InitializeItemRewardConversion() { }

        public void ConvertRewards(ItemRewardConvertEvents.FeatureAvailabilityChanged e)
        {
            if (Fails)
                throw new InvalidOperationException("broken holder");
            if (FeatureItemReplacer.TryGetCounterpartItem(e.ConversionType, e.ItemConversionConfigs, Item.SetID, Item.Level, out var other))
                Item = other;
        }
    }
}
