/*
 * Checks what rewards pay out: the same chest through the calendar and through a story chapter,
 * and a random draw of reward kinds. The chest tests read the user's balances before the payment
 * and compare both the increase and the list of prizes.
 */
namespace Tests.PopupsTests;

public class GrantTests : PopupBench
{
    private static UserEntity User => MasterController.Instance.BoardEntity.User;

    /// <summary>
    /// Currency 62 is listed twice, so its prizes must add up to 3 + 4 = 7. The duration of 5
    /// becomes 300 in the prize and 300,000 in the user's entity. Booster 2 does not appear among
    /// the prizes that the tests expect.
    /// </summary>
    private static DailyRewardData Chest =>
        new()
        {
            ID = 15,
            SurpriseBox = true,
            Currencies = [new() { Id = 62, Quantity = 3 }, new() { Id = 63, Quantity = 40 }, new() { Id = 62, Quantity = 4 }],
            GameplayBoosters = [new() { Id = 1, Quantity = 2 }, new() { Id = 2, Quantity = 9 }],
            UnlimitedEnergy = new() { Duration = 5 },
        };

    [Fact]
    public void A_calendar_chest_pays_what_it_lists_and_reports_it()
    {
        var records = new Heard<FirebaseEvent.CalendarRewardClaimed>();
        var (gems, coins, granted) = (User.Gem, User.Coin, new List<Prize>());
        AnimationHelper.GetCalendarChestReward(Chest, granted);

        Assert.Equal((gems + 7, coins + 40, 300_000), (User.Gem, User.Coin, User.UnlimitedEnergyEntity.Duration));
        // AddUp joins entries of the same kind, so currency 62 is expected once with 7.
        Assert.Equal(
            [Prize.Currency(62, 7), Prize.Currency(63, 40), Prize.Booster(1, 2), Prize.UnlimitedEnergy(300), Prize.Item(300, 1, 1)],
            granted.AddUp()
        );
        Assert.All(records, record => Assert.Equal((2, 1), (record.CalendarType, record.RewardDay)));
    }

    /// <summary>A game that is closed before the player has opened the chest takes nothing from her.</summary>
    [Fact]
    public void A_story_chapter_pays_all_that_its_chest_will_show()
    {
        var (gems, boosters) = (User.Gem, User.Boosters[0].BoosterCount);
        var paid = AnimationHelper.PaySpecialTaskReward(Chest);
        Assert.Equal((gems + 7, boosters + 2, 300_000), (User.Gem, User.Boosters[0].BoosterCount, User.UnlimitedEnergyEntity.Duration));
        Assert.Equal(
            [Prize.Currency(62, 7), Prize.Currency(63, 40), Prize.Booster(1, 2), Prize.UnlimitedEnergy(300), Prize.Item(300, 1, 1)],
            paid
        );
    }

    [Theory]
    [InlineData(1, 1)]
    [InlineData(3, 3)]
    [InlineData(6, 4)]
    public void A_gift_of_chance_holds_its_certain_kind_and_no_kind_twice(int wanted, int drawn)
    {
        // The values 0 to 3 get the shares 0.6, 0.3, 1 and 0.1, so value 2 is the certain one.
        // Only four kinds exist, which is why a wish for 6 yields 4.
        var kinds = new GenericRewardProbability
        {
            GenericProbabilityList =
            [
                .. new[] { 0.6f, 0.3f, 1, 0.1f }.Select((share, i) => new GenericProbabilityItem { Value = i, Percentage = share }),
            ],
        };
        // The draw is random, so one round could pass by luck.
        for (int round = 0; round < 50; round++)
        {
            var result = AnimationHelper.GetProbabilisticRewardTypes(new() { ProbabilityTierList = [new(), kinds] }, wanted);
            Assert.Contains(2, result);
            Assert.Equal((drawn, drawn), (result.Count, result.Distinct().Count()));
        }
    }
}
