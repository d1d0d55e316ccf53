/*
 * Each test turns one source of rewards into prizes and compares the whole result as a short text,
 * so order, kind, id, level and amount are checked at once. Payment merges its prizes by itself,
 * while the other sources go through the overloads of RewardsShowAreaRaiser.Convert.
 */
namespace Tests.RewardFxTests;

public class ConversionTests
{
    /// <summary>
    /// Kinds without a letter of their own fall to u and show only their amount, so 5400 seconds of
    /// unlimited energy read u5400. Only items carry a level, as in i7_3x3.
    /// </summary>
    private static string Describe(IEnumerable<Prize> rewards) =>
        string.Join(
            ' ',
            rewards.Select(prize =>
                prize.Kind switch
                {
                    GameRewardType.Collectable => $"c{prize.Id}x{prize.Amount}",
                    GameRewardType.Booster => $"b{prize.Id}x{prize.Amount}",
                    GameRewardType.Item => $"i{prize.Id}_{prize.Level}x{prize.Amount}",
                    _ => $"u{prize.Amount}",
                }
            )
        );

    [Fact]
    public void A_payment_adds_equal_things_up_in_the_place_of_the_first()
    {
        var payment = new Payment(
            Prize.Currency(63, 5),
            Prize.Currency(62, 2),
            Prize.Item(7, 3, 1),
            Prize.UnlimitedEnergy(3600),
            Prize.Currency(63, 3),
            Prize.Item(7, 4, 1),
            Prize.UnlimitedEnergy(1800),
            Prize.Item(7, 3, 2)
        );
        // Currency 63 gives 5 + 3 = 8, item 7 of level 3 gives 1 + 2 = 3 and the energy 3600 +
        // 1800 = 5400. Item 7 of level 4 stays apart, because the level is part of what makes two
        // items equal.
        Assert.Equal("c63x8 c62x2 i7_3x3 u5400 i7_4x1", Describe(payment.Prizes));
    }

    /// <summary>
    /// Currency 61 names no quantity and drops out, and a duration of 30 becomes 30 * 60 = 1800.
    /// </summary>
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

        // The null entry is skipped, and the booster of the block is missing although the block is
        // in the list.
        Assert.Equal("i7_3x1 c63x9 b1x2", Describe(RewardsShowAreaRaiser.Convert([main, null, block])));
        Assert.Equal("b4x1", Describe(RewardsShowAreaRaiser.Convert(block)));
    }

    /// <summary>
    /// Gems and a booster are both set, yet only the gems come out.
    /// </summary>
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
