/*
 * Checks random amounts and values, and the exchange of card packs for placeholders while their
 * feature is inactive. The draw tests repeat a draw thousands of times and compare the counts with
 * the configured weights, within a tolerance. The exchange tests add the pair of card pack and
 * placeholder through RegisterPlaceholderOfCardPack before they ask for a replacement. Where a
 * whole object is to be changed, a TestRewardHolder is registered as well and its Item is read
 * afterwards.
 */
using Tests.ModelTests;
using static Tests.ItemCodes;

namespace Tests.RewardsTests;

public class RandomRewardTests : GameModelTestBase
{
    [Fact]
    public void RandomAmountsAreGrantedInProportionToTheirWeights()
    {
        // The config contains only the amounts 2 and 5, whose weights count twice. The weights of the amounts between them are
        // interpolated.
        const int WeightOfTwo = 2 * 10,
            WeightOfThree = 20,
            WeightOfFour = 30,
            WeightOfFive = 2 * 40,
            TotalWeight = WeightOfTwo + WeightOfThree + WeightOfFour + WeightOfFive,
            CountPerWeight = 100,
            Tolerance = 200;
        // Between the two configured points the weight rises by 10 for each coin: 10, 20, 30, 40.
        // The constants hold these values, with the two ends doubled.
        var coins = new ConfiguredCurrencyReward
        {
            Id = (int)CollectableType.Coin,
            QuantityWeightList = CreateAmountWeights((2, 10), (5, 40)),
        };
        // The weights add up to 150, so 15,000 rewards are granted and an amount is expected 100
        // times for each unit of its weight.
        var amounts = Enumerable.Range(0, TotalWeight * CountPerWeight).Select(_ => coins.GrantReward("").Rewards[0].Amount).ToList();

        AssertWeight(WeightOfTwo, amount: 2);
        AssertWeight(WeightOfThree, amount: 3);
        AssertWeight(WeightOfFour, amount: 4);
        AssertWeight(WeightOfFive, amount: 5);
        // The coins that the user gained must equal the sum of the reported amounts, so a grant
        // can't report one amount and pay another.
        Assert.Equal(amounts.Sum(), User.Coin - CurrentGame.Balance.InitialBoardConfig.InitialCoinAmount);

        // For the amount 4 the expected count is 30 * 100 = 3000, and 2800 to 3200 are accepted.
        void AssertWeight(int weight, int amount) =>
            Assert.InRange(
                amounts.Count(granted => granted == amount),
                weight * CountPerWeight - Tolerance,
                weight * CountPerWeight + Tolerance
            );
    }

    /// <summary>The missing 10 percent go to the least likely value.</summary>
    [Fact]
    public void ValuesArePickedInProportionToTheirPercentages()
    {
        // The percentages add up to 0.9, which leaves 1000 of the 10,000 draws. They go to 7, the
        // value with the lowest percentage, so 7 is expected 3000 times instead of 2000.
        const int MissingTenPercent = 1000,
            Tolerance = 200;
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
        // A lookup returns an empty group for a value that was never drawn, so such a value fails
        // the range check with a count of 0.
        foreach (var (value, expected) in new[] { (7, 2000 + MissingTenPercent), (8, 4000), (9, 3000) })
            Assert.InRange(drawn[value].Count(), expected - Tolerance, expected + Tolerance);
    }

    /// <summary>
    /// The item has no weights and must neither throw nor be granted. The booster has a single
    /// weight entry, so its draw can only give 2.
    /// </summary>
    [Fact]
    public void ARandomRewardWithoutWeightsIsSkippedAndTheOthersAreGranted()
    {
        var reward = new DailyChallengeRewardData
        {
            Items =
            [
                new()
                {
                    SetId = MakeupSetId,
                    Level = 1,
                    QuantityWeightList = null!,
                },
            ],
            Boosters = [new() { Id = 1, QuantityWeightList = [new() { Amount = 2, Weight = 1 }] }],
        };
        reward.GrantReward("test");
        Assert.Empty(User.ActiveRewards);
        Assert.Equal(2, User.GetTotalBoosterCount());
    }

    [Fact]
    public void CardPacksAreReplacedByTheirPlaceholdersEvenIfReplacingThemInOneObjectFails()
    {
        // This is the message of the exception that TestRewardHolder throws. It is announced
        // before the replacement, because the error is part of this test.
        Engine.ExpectedErrorText = "broken holder";
        TestRewardHolder failingHolder = new() { ThrowsWhenItemIsReplaced = true },
            holder = new();
        InactiveFeatureItemReplacer.RegisterObjectWithRewards(failingHolder);
        InactiveFeatureItemReplacer.RegisterObjectWithRewards(holder);
        RegisterPlaceholderOfCardPack();

        InactiveFeatureItemReplacer.ReplaceItemsInAllRewards();
        Assert.Equal(CardPackPlaceholder, holder.Item);
    }

    /// <summary>
    /// Both the card pack and its placeholder lead to the placeholder, so running the replacement a
    /// second time leaves a reward as it is.
    /// </summary>
    [Fact]
    public void ACardPackPlaceholderIsNotReplacedAgain()
    {
        RegisterPlaceholderOfCardPack();

        Assert.True(InactiveFeatureItemReplacer.TryGetFeatureItemOrPlaceholder(CardPackItem, out var replacement));
        Assert.Equal(CardPackPlaceholder, replacement);
        Assert.True(InactiveFeatureItemReplacer.TryGetFeatureItemOrPlaceholder(CardPackPlaceholder, out var replacementOfPlaceholder));
        Assert.Equal(CardPackPlaceholder, replacementOfPlaceholder);
    }

    [Fact]
    public void CardPackPlaceholdersAreReplacedByCardPacksBeforeTheRewardImagesAreUpdated()
    {
        TestRewardHolder holder = new();
        InactiveFeatureItemReplacer.RegisterObjectWithRewards(holder);
        RegisterPlaceholderOfCardPack();
        InactiveFeatureItemReplacer.ReplaceItemsInAllRewards();
        Assert.Equal(CardPackPlaceholder, holder.Item);

        // The thread that runs a frame becomes the game's thread.
        Engine.RunFrames();
        // The recorder has to exist before the replacement starts, or it could miss the event. It
        // is still empty once the item has changed, which proves the order of the two steps.
        var redrawn = new RecordedBusEvents<ItemRewardConversionEvents.UpdateRewardImages>();
        // The reward images are updated two frames later.
        InactiveFeatureItemReplacer.ReplaceItemsInBackground(FeatureType.CardCollection, ReplacementItemKind.FeatureItem);
        Assert.Equal(CardPackItem, holder.Item);
        Assert.Empty(redrawn);
        Engine.RunFrames(3);
        Assert.Single(redrawn);
    }

    /// <summary>
    /// A new TestRewardHolder starts with the first of these, and the tests expect one or the other
    /// after a replacement.
    /// </summary>
    private static readonly ItemInfo CardPackItem = ItemKeyConverter.ParseItemInfo(BlueCardPack),
        CardPackPlaceholder = ItemKeyConverter.ParseItemInfo(BlueCoffer);

    private static void RegisterPlaceholderOfCardPack() =>
        InactiveFeatureItemReplacer.AddFeatureItemAndPlaceholderPairs(
            FeatureType.CardCollection,
            [new() { FeatureItemSetIDLevel = BlueCardPack, GameItemSetIDLevel = BlueCoffer }]
        );

    private static List<RewardAmountWeight> CreateAmountWeights(params (int Amount, float Weight)[] amountWeights) =>
        [.. amountWeights.Select(point => new RewardAmountWeight { Amount = point.Amount, Weight = point.Weight })];

    /// <summary>
    /// Holds one item and swaps it by the rule that it is handed, as an object with rewards would.
    /// </summary>
    private sealed class TestRewardHolder : IHasRewardsWithFeatureItems
    {
        public bool ThrowsWhenItemIsReplaced { get; init; }
        public ItemInfo Item { get; private set; } = CardPackItem;

        /// <summary>
        /// Empty because the tests register the holders themselves.
        /// </summary>
        public void RegisterWithFeatureItemReplacer() { }

        public void ReplaceUnavailableItemRewards(ItemRewardConversionEvents.ItemReplacementRule replacementRule)
        {
            // Throws before Item is touched, so a failing holder keeps its card pack.
            if (ThrowsWhenItemIsReplaced)
                throw new InvalidOperationException("broken holder");
            // Without a match in the pairs Item stays as it is. ReplacementItemKind decides the
            // direction, from card pack to placeholder or back.
            if (
                InactiveFeatureItemReplacer.TryGetReplacementItem(
                    replacementRule.ReplacementItemKind,
                    replacementRule.FeatureItemAndPlaceholderPairs,
                    Item.SetID,
                    Item.Level,
                    out var other
                )
            )
                Item = other;
        }
    }
}
