namespace Tests.RewardFxTests;

public class ConversionTests
{
    private static string Describe(IEnumerable<IEpisodeReward> rewards) =>
        string.Join(
            ' ',
            rewards.Select(reward =>
                reward switch
                {
                    CurrencyEpisodeReward currency => $"c{currency.Id}x{currency.Quantity}",
                    GameplayBoosterEpisodeReward booster => $"b{booster.Id}x{booster.Quantity}",
                    ItemEpisodeReward item => $"i{item.GetStringValue()}x{item.Quantity}",
                    _ => $"u{((UnlimitedEnergyReward)reward).Seconds}",
                }
            )
        );

    [Fact]
    public void Packing_adds_equal_rewards_up_in_the_first_of_them()
    {
        var first = new CurrencyEpisodeReward(63, 5);
        var packed = RewardsShowAreaRaiser.PackEpisodeRewards([
            first,
            new CurrencyEpisodeReward(62, 2),
            null,
            new ItemEpisodeReward(7, 3, 1),
            new UnlimitedEnergyReward(3600),
            new CurrencyEpisodeReward(63, 3),
            new ItemEpisodeReward(7, 4, 1),
            new UnlimitedEnergyReward(1800),
            new ItemEpisodeReward(7, 3, 2),
        ]);

        Assert.Equal("c63x8 c62x2 i7_3x3 u5400 i7_4x1", Describe(packed));
        Assert.Equal(8, first.Quantity);
    }

    [Fact]
    public void A_calendar_day_drops_what_is_empty_and_counts_its_minutes_in_seconds() =>
        Assert.Equal(
            "c62x5 u1800 i7_2x1",
            Describe(
                RewardsShowAreaRaiser.Convert(
                    new DailyRewardData
                    {
                        Currencies = [new() { Id = 61 }, new() { Id = 62, Quantity = 5 }],
                        UnlimitedEnergy = new() { Duration = 30 },
                        Item = new()
                        {
                            Id = 7,
                            Level = 2,
                            Quantity = 1,
                        },
                    }
                )
            )
        );

    [Fact]
    public void A_composite_reward_gives_items_then_currencies_then_boosters_and_a_block_counts_only_alone()
    {
        var block = new GameSupReward { Boosters = [new() { Id = 4, Quantity = 1 }] };
        var main = new GameMainReward
        {
            Boosters = [new() { Id = 1, Quantity = 2 }],
            Collectables = [new() { Id = 63, Quantity = 9 }],
            Items = [new() { SetIDLevel = "7_3", Quantity = 1 }],
        };

        Assert.Equal("i7_3x1 c63x9 b1x2", Describe(RewardsShowAreaRaiser.Convert([main, null, block])));
        Assert.Equal("b4x1", Describe(RewardsShowAreaRaiser.Convert(block)));
    }

    [Fact]
    public void A_jackpot_prize_is_one_reward() =>
        Assert.Equal(
            "c62x3",
            Describe(
                RewardsShowAreaRaiser.Convert(
                    new DailyJackpotHandler(PrizeWheelFeature.Config.Value).RewardsOf(
                        new()
                        {
                            GemAmount = 3,
                            BoosterID = 1,
                            BoosterAmount = 1,
                        }
                    )
                )
            )
        );
}
