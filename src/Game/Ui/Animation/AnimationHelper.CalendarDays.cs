/*
 * Pays out a calendar day's reward. The first claim checks the player in, grants all that GrantDay
 * reads from the day and raises one event; the repeat after an ad grants a reduced copy of the
 * day, with neither check-in nor event. Both go through GrantDay, which pays currency before
 * goods.
 */
namespace VevazAzovaz.Ui;

// The first six days of a calendar week.
public static partial class AnimationHelper
{
    /// <summary>Checks in and pays. One record reports the claim, with the last kind paid.</summary>
    public static FirebaseEvent.CalendarRewardClaimed GetCalendarDayReward(DailyRewardData day, int week)
    {
        // Must come before the record is built, which reads TotalProgress afterwards.
        User.DailyReward.ProgressReward();
        var (amount, type) = GrantDay(day);
        var report = new FirebaseEvent.CalendarRewardClaimed(
            amount,
            type,
            User.DailyReward.TotalProgress,
            "calendar_daily",
            week,
            day.Rewarded,
            false,
            day.ID % 7
        );
        EventBus<FirebaseEvent.CalendarRewardClaimed>.Raise(report);
        return report;
    }

    /// <summary>An ad doubles only the first kind that the day holds.</summary>
    public static void GetCalendarDayRewardAgain(DailyRewardData day) =>
        GrantDay(
            day switch
            {
                { Currencies.Count: > 0 } => new() { Currencies = day.Currencies },
                { GameplayBoosters.Count: > 0 } => new() { GameplayBoosters = day.GameplayBoosters },
                { UnlimitedEnergy.Duration: > 0 } => new() { UnlimitedEnergy = day.UnlimitedEnergy },
                { Item.Quantity: > 0 } => new() { Item = day.Item },
                _ => day,
            }
        );

    private static (string Amount, string Type) GrantDay(DailyRewardData day)
    {
        List<Prize> granted = [];
        // Stays a pair of empty texts if the day pays nothing.
        var last = ("", "");
        if (day.Currencies is [var currency, ..])
        {
            // Only the first currency entry is read. A gem entry pays gems, any other id pays
            // energy.
            bool isGem = currency.Id == (int)CollectableType.Gem;
            int id = (int)(isGem ? CollectableType.Gem : CollectableType.Energy);
            Pay(new GameCollectableReward { Id = id, Quantity = currency.Quantity }, CalendarTrigger, granted);
            last = ($"{currency.Quantity}", isGem ? "gem" : "energy");
        }
        // Each kind reported here replaces the currency in the result. With 20 gems and no goods
        // it stays "20" and "gem".
        PayGoods(day, CalendarTrigger, granted, (amount, type) => last = ($"{amount}", type));
        return last;
    }
}
