/*
 * Checks when daily gifts and chests can be claimed and how a streak ends. The constructor
 * prepares the save, and the tests then claim gifts through `ClaimTodaysGift` and move the clock
 * or call `OnNewDay`.
 */
namespace RulesTests;

public sealed class DailyCalendarTests : RulesTestBase
{
    private const int SecondsPerDay = 24 * 60 * 60;

    private readonly DailyCalendar _calendar = new();

    public DailyCalendarTests() => _calendar.RepairAndInitializeSave();

    [Fact]
    public void TheNextGiftIsDueAtMidnightEvenIfTheClockIsSetBack()
    {
        Assert.True(_calendar.IsTodaysGiftClaimable);
        ClaimTodaysGift();
        // This stops one second before midnight, and the two seconds below go past it.
        PassTime(_calendar.MsUntilNextDay / 1000 - 1);
        Assert.False(_calendar.IsTodaysGiftClaimable);
        PassTime(2);
        Assert.True(_calendar.IsTodaysGiftClaimable);
        PassTime(-SecondsPerDay);
        Assert.False(_calendar.IsTodaysGiftClaimable);
    }

    [Theory]
    [InlineData(true, 0, 1)]
    [InlineData(false, 0, 0)]
    [InlineData(true, 1, 0)]
    public void AStreakEndsAfterADayWithoutACheckIn(bool wasGiftClaimed, int daysMissed, int expectedStreak)
    {
        ClaimTodaysGift();
        _calendar.CalendarSave.CheckedInToday = wasGiftClaimed;
        _calendar.OnNewDay(daysMissed);
        // The streak is reset by an unclaimed gift or a missed day, while the total progress keeps
        // its 1.
        Assert.Equal(expectedStreak, _calendar.CalendarSave.VolatileProgress);
        Assert.Equal(1, _calendar.CalendarSave.TotalProgress);
    }

    [Fact]
    public void EachChestIsReachedOnItsDayInEveryRound()
    {
        List<int> daysWithChest = [];
        for (int day = 1; day <= 60; day++)
        {
            // The gift is claimed first, because the chest of a day is reached only with that
            // day's progress.
            ClaimTodaysGift();
            if (_calendar.GetClaimableChestIndex() is >= 0 and var chestIndex)
            {
                daysWithChest.Add(day);
                Assert.NotEmpty(_calendar.ClaimChest(chestIndex).Rewards);
            }
            Assert.False(_calendar.IsAnyRewardClaimable, $"day {day}");
            PassTime(SecondsPerDay);
        }
        // A round has 30 days, so the chests of days 8, 18 and 30 return on days 38, 48 and 60.
        Assert.Equal([8, 18, 30, 38, 48, 60], daysWithChest);
    }

    private void ClaimTodaysGift() => _calendar.ClaimDayReward(_calendar.GetDailyRewards()[_calendar.CurrentDayIndex]);
}
