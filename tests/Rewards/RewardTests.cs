/*
 * Checks the reward model without screens: drawing and paying amounts, amount texts, aggregation,
 * sorting, conversion of level and daily challenge data, flight order and the exchange of card
 * packs for other items. The tests use the User, Live and Board of the ModelBench base class.
 * Weights builds weighted amounts, and Described turns rewards into short strings, so that a whole
 * list is compared at once. Holder stands for an object that shows an item and is told when that
 * item must be exchanged.
 */
using Tests.ModelTests;
using VevazAzovaz.DailyChallenge;

namespace Tests.RewardsTests;

public class RewardTests : ModelBench
{
    /// <summary>
    /// Linear steps between the two points give the amounts 2 to 5 the weights 10, 20, 30 and 40.
    /// With both ends doubled they are 20, 20, 30 and 80, in sum 150, so 15,000 draws give 100 hits
    /// per unit of weight: 2000, 2000, 3000 and 8000.
    /// </summary>
    [Fact]
    public void TheEndsOfARangeWeighDouble()
    {
        var coins = new GameCollectableReward { Id = 63, QuantityWeightList = Weights((2, 10), (5, 40)) };
        var amounts = Enumerable.Range(0, 15_000).Select(_ => coins.Pay("").Prizes[0].Amount).ToList();
        // The draws are random, so the counts get some room. The largest standard deviation here
        // is about 61, for the amount 5, so 200 is more than three of them.
        foreach (var (amount, expected) in new[] { (2, 2000), (3, 2000), (4, 3000), (5, 8000) })
            Assert.InRange(amounts.Count(drawn => drawn == amount), expected - 200, expected + 200);
        // Each draw was also paid, so the reported prizes must add up to the coins gained since
        // the start.
        Assert.Equal(amounts.Sum(), User.Coin - Live.Balance.BalanceInitialBoardConfig.InitialCoinAmount);
    }

    /// <summary>
    /// A single item has no text, but a single currency unit reads "1". Two points with the same
    /// amount collapse into one number instead of "100-100", and a reward box shows no amount even
    /// for 4.
    /// </summary>
    [Fact]
    public void AmountsReadAsPlayersExpect()
    {
        (IReward Reward, string Text)[] cases =
        [
            (new GameItemReward { Quantity = 1 }, ""),
            (new GameItemReward { Quantity = 3 }, "x3"),
            (new GameBoosterReward { QuantityWeightList = Weights((4, 1)) }, "x4"),
            (new GameItemReward { QuantityWeightList = Weights((2, 1), (5, 1)) }, "2-5"),
            (new GameCollectableReward { Quantity = 1 }, "1"),
            (new GameCollectableReward { QuantityWeightList = Weights((100, 1), (100, 1)) }, "100"),
            (new GameRewardBoxReward { Quantity = 4 }, ""),
        ];
        Assert.Equal(cases.Select(row => row.Text), cases.Select(row => row.Reward.GetAmountString()));
    }

    [Fact]
    public void AggregatingSumsWhatIsTheSame()
    {
        IReward[] rewards =
        [
            new GameMainReward { Items = [new() { SetIDLevel = "12_3", Quantity = 2 }], Collectables = [new() { Id = 63, Quantity = 50 }] },
            new GameItemReward { SetIDLevel = "12_3", Quantity = 1 },
            new GameCollectableReward { Id = 63, Quantity = 25 },
            new GameRangeBasedChestReward(),
        ];
        // The nested and the loose rewards merge by id: 2 + 1 of 12_3 and 50 + 25 of 63. The chest
        // comes first although it was added last, and its empty amount leaves a trailing space.
        Assert.Equal(["RangeBasedChest ", "12_3 x3", "63 75"], Described(rewards.AggregateRewards()));
    }

    [Fact]
    public void EveryPartHasAPlaceInTheOrderOfTheConfigurationWhichStaysAsItIs()
    {
        var reward = new GameMainReward
        {
            Items = [new() { SetIDLevel = "11_1", Sorting = 5 }],
            Boosters = [new() { Id = 1, Sorting = 2 }],
            EventCurrencyReward = new() { Sorting = 9 },
            RangeBasedChests = [new() { Sorting = 2 }, new() { Sorting = 7 }],
            RewardBoxItems = [new() { SetIDLevel = "70_1" }],
        };
        // The box has no Sorting set and comes first. Then follow 2, 2, 5, 7 and 9, where the
        // booster precedes the chest with the same number.
        string[] places = ["RewardBox", "1", "RangeBasedChest", "11_1", "RangeBasedChest", "EventCurrency"];
        var sorted = reward.GetSortedReward();
        Assert.Equal(places, sorted.Select(part => part.ToStringValue()));
        // Five of the six parts implement ISortedReward, and their numbers 2, 2, 5, 7 and 9 become
        // 1 to 5 without gaps or ties.
        Assert.Equal([1, 2, 3, 4, 5], sorted.OfType<ISortedReward>().Select(part => part.Sorting));
        // The configured parts keep their own numbers, so the renumbering must not write into
        // them.
        Assert.Equal((5, 2, 9), (reward.Items[0].Sorting, reward.Boosters[0].Sorting, reward.EventCurrencyReward.Sorting));
    }

    [Fact]
    public void ALevelsChestBecomesNumberedRewards()
    {
        var parts = RewardDataConverter.Convert(
            new LevelUpReward
            {
                MinGemCount = 2,
                MaxGemCount = 5,
                MinCoinCount = 10,
                MaxCoinCount = 10,
                Rewards =
                [
                    new()
                    {
                        ItemSet = 201,
                        ItemLevel = 1,
                        Amount = 2,
                    },
                ],
                Boosters = [new() { ID = 4, Amount = 1 }],
            }
        );
        // Unequal bounds become a range, while 10 to 10 becomes one number. The single booster has
        // no amount text, hence the space after 4.
        Assert.Equal(["62 2-5", "63 10", "201_1 x2", "4 "], Described(parts));
        Assert.Equal([1, 2, 3, 4], parts.Cast<ISortedReward>().Select(part => part.Sorting));
    }

    /// <summary>
    /// The item has no weights and must pay nothing, but it must neither throw nor keep the booster
    /// beside it from being paid. The booster's only weight makes its amount of 2 certain.
    /// </summary>
    [Fact]
    public void ADailyChallengeRewardWithoutWeightsCostsOnlyItself()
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
        reward.Draw().Pay("test");
        Assert.Equal((0, 2), (User.ActiveRewards.Count, User.GetTotalBoosterCount()));
    }

    [Fact]
    public void CurrenciesFlyFirstAndDiscoveriesLast()
    {
        List<RewardData> batch = [new(true), RewardData.GetBoosterRewardData(2, 1)];
        batch.AddRange(new[] { 202, 60, 70, 71, 11, 62, 63, 61 }.Select(id => RewardData.GetItemRewardData(Board, id, 1, 1)));
        // Order without a comparer uses the comparison of RewardData itself. The batch is filled
        // in another order, so the expected one can't come from insertion. The 0 is the id of
        // new(true), which lands behind the normal items, with only 202 after it.
        Assert.Equal([61, 63, 62, 2, 11, 71, 70, 60, 0, 202], batch.Order().Select(reward => reward.Id));
    }

    [Fact]
    public void CardPacksBecomeTheirStandInsAndOneFailingHolderStopsNoOther()
    {
        ItemRewardConvertHandler.Initialize();
        Holder broken = new() { Fails = true },
            sound = new();
        // The failing holder is registered first, so an exception that ended the round would leave
        // the second one without its exchange.
        ItemRewardConvertHandler.TryAddConvertHandler(broken);
        ItemRewardConvertHandler.TryAddConvertHandler(sound);
        ItemRewardConvertHandler.AddItemRewardConvertLogic(
            FeatureType.CardCollection,
            [new() { FeatureItemSetIDLevel = "1_2", GameItemSetIDLevel = "602_1" }]
        );

        ItemRewardConvertHandler.RaiseConvertHandlers();
        Assert.Equal(new ItemInfo(602, 1), sound.Item);
        Assert.True(ItemRewardConvertHandler.TryGetConversionItem(new(1, 2), out var shown));
        Assert.Equal(sound.Item, shown);

        // A step makes this thread the game's, so that what is awaited next continues in its frames.
        Bench.Frames();
        var redrawn = new Heard<ItemRewardConvertEvent.UpdateRewardImages>();
        // The holder gets its feature item back at once, but the event to redraw images is raised
        // only in a later frame. That is why the count is 0 here and one after three more frames.
        ItemRewardConvertHandler.ChangeFeatureStatus(FeatureType.CardCollection, ItemRewardConvertType.FeatureItem);
        Assert.Equal((new ItemInfo(1, 2), 0), (sound.Item, redrawn.Count));
        Bench.Frames(3);
        Assert.Single(redrawn);
    }

    private static List<GameQuantityWeight> Weights(params (int Amount, float Weight)[] points) =>
        [.. points.Select(point => new GameQuantityWeight { Amount = point.Amount, Weight = point.Weight })];

    /// <summary>
    /// Joins value and amount text with a space, which stays at the end if the amount text is
    /// empty.
    /// </summary>
    private static IEnumerable<string> Described(List<IReward> rewards) =>
        rewards.Select(reward => $"{reward.ToStringValue()} {reward.GetAmountString()}");

    private sealed class Holder : IItemRewardConvertHandler
    {
        public bool Fails { get; init; }
        public ItemInfo Item { get; private set; } = new(1, 2);

        public void InitializeItemRewardConversion() { }

        /// <summary>
        /// Looks up the counterpart of the item it holds now, so repeated updates lead from 1_2 to
        /// 602_1 and back. If there is none, the item stays as it is.
        /// </summary>
        public void ItemRewardConvertUpdated(ItemRewardConvertEvent.FeatureStatusUpdated e)
        {
            if (Fails)
                throw new InvalidOperationException("broken holder");
            if (ItemRewardConvertHandler.TryGetBackupItem(e.ItemRewardConvertType, e.ConvertConfigs, Item.SetID, Item.Level, out var other))
                Item = other;
        }
    }
}
