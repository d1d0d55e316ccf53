/*
 * Checks which recurring event, board week, offer, season or part of a week the feature calendar
 * gives for a moment in time. Most tests express time as an offset from the Monday at 8:00 when
 * week 0 starts, and small helpers add that offset, call the calendar and compare the result. The
 * season tests use a separate cycle that starts at StartOfWeekZeroMs, without the 8 hours. Tests
 * add themes, default board events or offers to the shared three-week config before they search
 * it. xUnit creates a new instance of the class for each test case, so these changes do not reach
 * other tests.
 */
using System.Globalization;
using static RibbonRoom.FeatureCalendar;
using static Tests.ItemCodes;

namespace RulesTests;

public class FeatureCalendarTests
{
    /// <summary>
    /// Both values repeat settings of _featureCalendar: 3 is its CycleWeeks, and 8 its
    /// StartHourUTC. They must change together, or all expected times shift.
    /// </summary>
    private const long MsPerCalendarCycle = 3 * MsPerWeek,
        FirstMondayTimestampMs = StartOfWeekZeroMs + 8 * DateUtils.MsPerHour;

    /// <summary>
    /// These are the startDay values of the two events, 4 and 2. Days count from 0, so they mean
    /// Friday and Wednesday at 8:00.
    /// </summary>
    private const long MsFromMondayToWeekendEvent = 4 * DateUtils.MsPerDay,
        MsFromMondayToMidweekEvent = 2 * DateUtils.MsPerDay;

    /// <summary>The chapter changes with each cycle of the calendar.</summary>
    private const int StoryChapterInFirstCalendarCycle = 2,
        StoryChapterInSecondCalendarCycle = 3;

    private const int WeekendEventId = 7,
        MidweekEventId = 3,
        BoardWeekIdInFirstCalendarWeek = 10100,
        BoardWeekIdInSecondCalendarWeek = 10200;

    /// <summary>
    /// Three weeks that start on Monday at 8:00. Events run on the last three days of week 0, and on two days from day 2 of week 1.
    /// </summary>
    private readonly FeatureCalendarConfig _featureCalendar = new()
    {
        WeeklyRotation = new()
        {
            CycleWeeks = 3,
            StartHourUTC = 8,
            Weeks =
            [
                new()
                {
                    // Days 4 to 6 reach exactly to the end of the week, so the end of the event
                    // and the start of week 1 are the same moment.
                    WeekIndex = 0,
                    Parts = [CreateScheduledDays(startDay: 4, dayCount: 3, WeekendEventId)],
                    // Board events and recurring events can have the same ID, but the recurring event must not get its date from this one.
                    FullWeekEvents =
                    [
                        new()
                        {
                            IsBoardEvent = true,
                            BoardEventIndex = BoardWeekIdInFirstCalendarWeek,
                            EventID = WeekendEventId,
                        },
                    ],
                },
                new()
                {
                    WeekIndex = 1,
                    Parts = [CreateScheduledDays(startDay: 2, dayCount: 2, MidweekEventId)],
                    FullWeekEvents = [new() { IsBoardEvent = true, BoardEventIndex = BoardWeekIdInSecondCalendarWeek }],
                },
                new() { WeekIndex = 2 },
            ],
        },
    };

    [Fact]
    public void ARecurringEventKeepsItsDateUntilTheEndOfItsLastDay()
    {
        // The event ends after 4 + 3 = 7 days. The end itself is excluded, which makes this its
        // last millisecond.
        const long LastMomentOfEvent = MsPerWeek - 1;
        AssertNextEventRun(
            WeekendEventId,
            nowMs: LastMomentOfEvent,
            expectedStartMs: MsFromMondayToWeekendEvent,
            StoryChapterInFirstCalendarCycle
        );
    }

    [Fact]
    public void ARecurringEventThatHasEndedGetsItsDateInTheNextCycle()
    {
        // One millisecond later than in the previous test, the run is over. The next one is in
        // week 3, which repeats week 0, so it starts after 3 weeks and 4 days and has the next
        // chapter.
        AssertNextEventRun(
            WeekendEventId,
            nowMs: MsPerWeek,
            expectedStartMs: MsPerCalendarCycle + MsFromMondayToWeekendEvent,
            StoryChapterInSecondCalendarCycle
        );
    }

    [Fact]
    public void ARecurringEventOfTheNextWeekAlreadyHasItsDateThisWeek()
    {
        // The search has to look past the current week: the event starts in week 1 on day 2, 9
        // days ahead. That is still the first cycle, so the chapter is 2.
        const long StartOfFirstWeek = 0;
        AssertNextEventRun(
            MidweekEventId,
            nowMs: StartOfFirstWeek,
            expectedStartMs: MsPerWeek + MsFromMondayToMidweekEvent,
            StoryChapterInFirstCalendarCycle
        );
    }

    [Fact]
    public void TheStoryChaptersOfARecurringEventRepeatAfterThreeCalendarCycles()
    {
        // CreateScheduledDays gives each event 3 chapters, so cycle 3, counted from 0, has the
        // same chapter as cycle 0.
        AssertNextEventRun(
            WeekendEventId,
            nowMs: 3 * MsPerCalendarCycle,
            expectedStartMs: 3 * MsPerCalendarCycle + MsFromMondayToWeekendEvent,
            StoryChapterInFirstCalendarCycle
        );
    }

    /// <summary>The first event starts in the week of its second theme, and the other one after the week of its only theme.</summary>
    [Fact]
    public void AnEventGetsTheThemeForItsTimeOfYear()
    {
        _featureCalendar.YearlyThemeOverrides =
        [
            new()
            {
                // Week 0 starts on January 13, so this event starts on January 17. That is in the
                // second period, January 13 to 19, and after the first, January 6 to 12.
                EventID = WeekendEventId,
                Periods = [CreateWeekInJanuary(startDay: 6, "snow"), CreateWeekInJanuary(startDay: 13, "thaw")],
            },
            new() { EventID = MidweekEventId, Periods = [CreateWeekInJanuary(startDay: 6, "rain")] },
        ];
        Assert.Equal("thaw", FindTheme(WeekendEventId));
        const string NoTheme = "";
        // The midweek event starts on January 22, ten days after its only period has ended. The
        // result is then an empty label, not null.
        Assert.Equal(NoTheme, FindTheme(MidweekEventId));

        string FindTheme(int eventID) => FindScheduledRecurringEvent(_featureCalendar, eventID, FirstMondayTimestampMs)!.Value.ContentLabel;

        // The end day is included, so adding 6 makes a period of seven days. The start day can be
        // at most 25, as the period must end in January.
        static ThemePeriod CreateWeekInJanuary(int startDay, string theme) =>
            new()
            {
                StartMonth = 1,
                StartDay = startDay,
                EndMonth = 1,
                EndDay = startDay + 6,
                ContentLabel = theme,
            };
    }

    [Fact]
    public void ABoardWeekTakesAWholeWeek()
    {
        // The last millisecond of week 0 still belongs to its board event, and the next
        // millisecond already to that of week 1.
        AssertScheduledBoardWeek(nowMs: MsPerWeek - 1, expectedStartMs: 0, BoardWeekIdInFirstCalendarWeek);
        AssertScheduledBoardWeek(nowMs: MsPerWeek, expectedStartMs: MsPerWeek, BoardWeekIdInSecondCalendarWeek);
    }

    [Fact]
    public void AWeekWithoutABoardEventIsFollowedByTheFirstEventOfTheNextCycle()
    {
        // This is the Tuesday of week 2, which has no FullWeekEvents. The search therefore goes on
        // to week 3, the first of the next cycle, and returns a start in the future.
        const long DuringWeekWithoutBoardEvent = 2 * MsPerWeek + DateUtils.MsPerDay;
        AssertScheduledBoardWeek(DuringWeekWithoutBoardEvent, expectedStartMs: MsPerCalendarCycle, BoardWeekIdInFirstCalendarWeek);
    }

    [Fact]
    public void AYearlyBoardEventCanAlternateWithTheDefaultEvents()
    {
        // If only weeks with a board event are numbered, week 3 has number 3 and week 4 number 4.
        // With three default events, 3 % 3 = 0 selects the first, and 4 % 3 = 1 the second.
        AddNewYearEvent(alternatesWithDefaultEvents: true);
        // Week 0 has the board week number 1, which selects the second default event.
        Assert.Equal(SecondBoardWeekIdInDefaultList, FindScheduledBoardWeekId(weekNumber: 0));
        Assert.Equal(NewYearBoardWeekId, FindScheduledBoardWeekId(weekNumber: 1));
        // The New Year event ends in week 1, and week 2 has no board event.
        Assert.Equal(FirstBoardWeekIdInDefaultList, FindScheduledBoardWeekId(weekNumber: 3));
        Assert.Equal(SecondBoardWeekIdInDefaultList, FindScheduledBoardWeekId(weekNumber: 4));
    }

    [Fact]
    public void AYearlyBoardEventCanReplaceTheDefaultEventsDuringItsPeriod()
    {
        // Without alternation, week 0 also gets the New Year event, where the previous test
        // expects a default event.
        AddNewYearEvent(alternatesWithDefaultEvents: false);
        Assert.Equal(NewYearBoardWeekId, FindScheduledBoardWeekId(weekNumber: 0));
        Assert.Equal(NewYearBoardWeekId, FindScheduledBoardWeekId(weekNumber: 1));
        // The New Year event ends in week 1, and week 2 has no board event.
        Assert.Equal(FirstBoardWeekIdInDefaultList, FindScheduledBoardWeekId(weekNumber: 3));
    }

    [Fact]
    public void TheOnlyDefaultBoardEventRunsInEachWeekWithoutAYearlyEvent()
    {
        AddNewYearEvent(alternatesWithDefaultEvents: false);
        // This must follow AddNewYearEvent, which sets a list of three. With a single entry, week
        // 4 gets the same event as week 3 instead of the second default event.
        _featureCalendar.DefaultBoardEventIndexes = [FirstBoardWeekIdInDefaultList];
        Assert.Equal(FirstBoardWeekIdInDefaultList, FindScheduledBoardWeekId(weekNumber: 3));
        Assert.Equal(FirstBoardWeekIdInDefaultList, FindScheduledBoardWeekId(weekNumber: 4));
    }

    /// <summary>
    /// None of these IDs occurs in the weekly rotation, so a result also shows that the lists take
    /// precedence over its BoardEventIndex values 10100 and 10200.
    /// </summary>
    private const int FirstBoardWeekIdInDefaultList = 20100,
        SecondBoardWeekIdInDefaultList = 20200,
        ThirdBoardWeekIdInDefaultList = 20300,
        NewYearBoardWeekId = 30100;

    /// <summary>
    /// Changes only the lists that select the event. The weekly rotation stays as it is, so week 2
    /// still has no board event.
    /// </summary>
    private void AddNewYearEvent(bool alternatesWithDefaultEvents)
    {
        _featureCalendar.DefaultBoardEventIndexes =
        [
            FirstBoardWeekIdInDefaultList,
            SecondBoardWeekIdInDefaultList,
            ThirdBoardWeekIdInDefaultList,
        ];
        _featureCalendar.BoardEventYearlyThemes =
        [
            new()
            {
                // The period continues after New Year. Week 0 starts on January 13, and week 1 on
                // January 20, the last day of the period, so both are inside it.
                StartMonth = 12,
                StartDay = 20,
                EndMonth = 1,
                EndDay = 20,
                BoardEventIndex = NewYearBoardWeekId,
                AlternateWithDefaults = alternatesWithDefaultEvents,
            },
        ];
    }

    private const string LongSeasonalOfferId = "long",
        ShortSeasonalOfferId = "short",
        GenericOfferIdForEvenWeeks = "even",
        GenericOfferIdForOddWeeks = "odd";

    /// <summary>Both offers start on the first day of week 0, and are over by week 5.</summary>
    private void AddSeasonalAndGenericOffers()
    {
        // The part lasts all 7 days and is used for all three weeks, so there is an offer at any
        // time. The tests never expect the default ID itself: without a seasonal offer, they
        // expect one of the Generic1Plus1OfferIDs.
        OfferWeekPartConfig part = new()
        {
            DurationDays = 7,
            SeasonalOfferIDs = [LongSeasonalOfferId, ShortSeasonalOfferId],
            DefaultOfferIDs = ["generic_1plus1"],
        };
        _featureCalendar.OfferCalendar = new()
        {
            Weeks = [.. Enumerable.Range(0, 3).Select(week => new OfferWeekConfig { WeekIndex = week, Parts = [part] })],
            SeasonalDateRanges =
            [
                CreateOfferFromJanuary13(LongSeasonalOfferId, endMonth: 2, endDay: 12),
                CreateOfferFromJanuary13(ShortSeasonalOfferId, endMonth: 2, endDay: 2),
            ],
            Generic1Plus1OfferIDs = [GenericOfferIdForEvenWeeks, GenericOfferIdForOddWeeks],
        };

        static SeasonalOfferDateRange CreateOfferFromJanuary13(string id, int endMonth, int endDay) =>
            new()
            {
                OfferID = id,
                StartMonth = 1,
                StartDay = 13,
                EndMonth = endMonth,
                EndDay = endDay,
            };
    }

    /// <summary>Both times count from the start of the calendar's first week.</summary>
    private void AssertNextEventRun(int eventID, long nowMs, long expectedStartMs, int expectedChapter)
    {
        // If no run is found, reading Value throws an exception, so the test fails here and not at
        // an assertion.
        var eventRun = FindScheduledRecurringEvent(_featureCalendar, eventID, FirstMondayTimestampMs + nowMs)!.Value;
        // CreateScheduledDays sets no teaser, so the teaser is expected to start together with the
        // event.
        Assert.Equal(FirstMondayTimestampMs + expectedStartMs, eventRun.TeaserStartMs);
        Assert.Equal(FirstMondayTimestampMs + expectedStartMs, eventRun.StartMs);
        Assert.Equal(expectedChapter, eventRun.StoryChapterNumber);
    }

    /// <summary>Both times count from the start of the calendar's first week.</summary>
    private void AssertScheduledBoardWeek(long nowMs, long expectedStartMs, int expectedBoardWeekId)
    {
        var start = FirstMondayTimestampMs + expectedStartMs;
        // The whole value is compared, so a wrong duration or a missing board week also fails this
        // assertion.
        Assert.Equal(
            new(TeaserStartMs: start, EventStartMs: start, EventDurationMs: MsPerWeek, expectedBoardWeekId),
            FindScheduledBoardWeek(_featureCalendar, FirstMondayTimestampMs + nowMs)
        );
    }

    /// <summary>
    /// Returns null if no offer is scheduled, which lets the tests check days without an offer.
    /// </summary>
    private string? FindScheduledOfferId(long msSinceFirstMonday) =>
        FindScheduledOffer(_featureCalendar, FirstMondayTimestampMs + msSinceFirstMonday)?.OfferID;

    /// <summary>Returns which of these dates are in a period: December 19, 20 and 31, and January 1, 20 and 21.</summary>
    private static IEnumerable<string> FindExampleDatesInYearlyPeriod(int startMonth, int startDay, int endMonth, int endDay)
    {
        // The dates lie on both sides of the limits used by the tests. They come from two years
        // because a yearly period depends only on the month and day.
        DateTime[] dates = [new(2025, 12, 19), new(2025, 12, 20), new(2025, 12, 31), new(2026, 1, 1), new(2026, 1, 20), new(2026, 1, 21)];
        // Noon is far from both ends of the day, so the results do not depend on the exact moment
        // when a date changes. The invariant culture keeps the month names in English on any
        // machine.
        return dates
            .Where(date => IsInYearlyDateRange(DateUtils.ToUnixMilliseconds(date.AddHours(12)), startMonth, startDay, endMonth, endDay))
            .Select(date => date.ToString("MMMM d", CultureInfo.InvariantCulture));
    }

    /// <summary>
    /// For a week without a board event, this would return the ID of the following one, so the
    /// tests do not use it for week 2.
    /// </summary>
    private int FindScheduledBoardWeekId(int weekNumber) =>
        FindScheduledBoardWeek(_featureCalendar, FirstMondayTimestampMs + weekNumber * MsPerWeek)!.Value.BoardWeekId;

    [Fact]
    public void AGapLastsFromTheStartOfTheWeekToItsFirstScheduledDays()
    {
        const int Gap = -1;
        // The only part of week 1 starts on day 2, so the gap lasts from Monday to Wednesday, both
        // at 8:00.
        const long StartOfWeek1 = FirstMondayTimestampMs + MsPerWeek,
            StartOfFirstPart = StartOfWeek1 + MsFromMondayToMidweekEvent;
        Assert.Equal(
            new(WeekIndexInCalendarCycle: 1, PartIndexInWeek: Gap, PartStartMs: StartOfWeek1, PartEndMs: StartOfFirstPart),
            FindCurrentPartOfWeek(_featureCalendar, StartOfWeek1)
        );
    }

    [Fact]
    public void ScheduledDaysIncludeTheirFirstAndLastMillisecond()
    {
        // The start belongs to the part, but the end does not: End - 1 is the last moment inside,
        // although PartEndMs is End itself.
        const long Start = FirstMondayTimestampMs + MsFromMondayToWeekendEvent,
            End = FirstMondayTimestampMs + MsPerWeek;
        Assert.Equal(0, FindCurrentPartOfWeek(_featureCalendar, Start)?.PartIndexInWeek);
        Assert.Equal(new(WeekIndexInCalendarCycle: 0, PartIndexInWeek: 0, Start, End), FindCurrentPartOfWeek(_featureCalendar, End - 1));
    }

    /// <summary>
    /// A config without weeks gives null, which differs from the part index -1 of a gap in a
    /// calendar that has weeks.
    /// </summary>
    [Fact]
    public void AnEmptyCalendarHasNeitherScheduledDaysNorGaps() => Assert.Null(FindCurrentPartOfWeek(new(), FirstMondayTimestampMs));

    [Fact]
    public void SeasonNumbersKeepIncreasingWhileTheThemesRepeat()
    {
        // FirstSeasonId repeats the StartingID of the cycle config, and a cycle has 3 seasons of
        // 28 days, 84 days in all.
        const int FirstSeasonId = 100,
            SeasonDays = 28,
            StartOfSecondCycle = 3 * SeasonDays;
        AssertSeason(day: 0, FirstSeasonId, expectedTheme: "a");
        // The config has only two themes, so the third season also uses the second one.
        AssertSeason(day: 2 * SeasonDays + 4, FirstSeasonId + 2, expectedTheme: "b");
        // Day 90 is in season 3, counted from 0, as 90 / 28 = 3. The ID goes on to 100 + 3, while
        // 3 % 3 = 0 selects the first theme again.
        AssertSeason(day: StartOfSecondCycle + 6, FirstSeasonId + 3, expectedTheme: "a");

        static void AssertSeason(int day, int expectedId, string expectedTheme)
        {
            var season = FindScheduledSeason(CreateCycleOf28DaySeasons(), StartOfWeekZeroMs + day * DateUtils.MsPerDay)!.Value;
            Assert.Equal(expectedId, season.SeasonId);
            Assert.Equal(expectedTheme, season.ContentLabel);
        }
    }

    /// <summary>
    /// A time one day before the anchor date must give null, not a season with an ID below 100.
    /// </summary>
    [Fact]
    public void ThereIsNoSeasonBeforeTheFirstCycle() =>
        Assert.Null(FindScheduledSeason(CreateCycleOf28DaySeasons(), StartOfWeekZeroMs - DateUtils.MsPerDay));

    [Fact]
    public void ASeasonEndsAnHourBeforeTheNextOneIfTheConfigHasAGap()
    {
        var cycle = CreateCycleOf28DaySeasons();
        // The helper returns a new config at each call, so the gap affects only this test.
        cycle.EndGapSeconds = 3600;
        const long SeasonMs = 4 * MsPerWeek,
            StartOfThirdSeason = StartOfWeekZeroMs + 2 * SeasonMs;
        var season = FindScheduledSeason(cycle, StartOfThirdSeason + 4 * DateUtils.MsPerDay)!.Value;
        Assert.Equal(StartOfThirdSeason, season.StartMs);
        // The gap of 3600 seconds shortens the end only: the season starts on time and lasts 28
        // days minus one hour.
        Assert.Equal(StartOfThirdSeason + SeasonMs - DateUtils.MsPerHour, season.EndMs);
    }

    [Fact]
    public void AnOfferIsAvailableOnlyOnItsScheduledDays()
    {
        const int FirstDay = 3;
        OfferWeekPartConfig part = new()
        {
            StartDay = FirstDay,
            DurationDays = 2,
            SeasonalOfferIDs = ["spring"],
        };
        // Both offers are in season all year, but only "spring" is named in the scheduled part.
        // The other one comes first in the list, so a search that ignored the part's IDs would
        // return it.
        _featureCalendar.OfferCalendar = new()
        {
            Weeks = [new() { WeekIndex = 1, Parts = [part] }],
            SeasonalDateRanges = [CreateYearRoundOffer("another"), CreateYearRoundOffer("spring")],
        };
        // The part covers days 3 and 4 of week 1. Day 2 is too early, and the start of day 5 is
        // already too late. The last assertion tries day 3 of week 0, for which the offer calendar
        // has no entry.
        Assert.Null(FindScheduledOfferId(MsPerWeek + (FirstDay - 1) * DateUtils.MsPerDay));
        Assert.Equal("spring", FindScheduledOfferId(MsPerWeek + FirstDay * DateUtils.MsPerDay));
        Assert.Equal("spring", FindScheduledOfferId(MsPerWeek + (FirstDay + 1) * DateUtils.MsPerDay));
        Assert.Null(FindScheduledOfferId(MsPerWeek + (FirstDay + 2) * DateUtils.MsPerDay));
        Assert.Null(FindScheduledOfferId(FirstDay * DateUtils.MsPerDay));

        static SeasonalOfferDateRange CreateYearRoundOffer(string id) =>
            new()
            {
                OfferID = id,
                StartMonth = 1,
                StartDay = 1,
                EndMonth = 12,
                EndDay = 31,
            };
    }

    [Fact]
    public void APeriodIncludesItsFirstAndLastDay() =>
        Assert.Equal(["January 1", "January 20"], FindExampleDatesInYearlyPeriod(startMonth: 1, startDay: 1, endMonth: 1, endDay: 20));

    /// <summary>
    /// The start is later in the year than the end, so a date matches if it is on or after December
    /// 20, or on or before January 20.
    /// </summary>
    [Fact]
    public void APeriodCanContinueAfterNewYear() =>
        Assert.Equal(
            ["December 20", "December 31", "January 1", "January 20"],
            FindExampleDatesInYearlyPeriod(startMonth: 12, startDay: 20, endMonth: 1, endDay: 20)
        );

    /// <summary>
    /// The period ends with the year and must not continue into January.
    /// </summary>
    [Fact]
    public void APeriodCanEndOnTheLastDayOfTheYear() =>
        Assert.Equal(
            ["December 20", "December 31"],
            FindExampleDatesInYearlyPeriod(startMonth: 12, startDay: 20, endMonth: 12, endDay: 31)
        );

    /// <summary>
    /// Equal start and end dates mean one day, and must not be taken for a period that runs through
    /// the whole year.
    /// </summary>
    [Fact]
    public void APeriodCanBeASingleDay() =>
        Assert.Equal(["December 31"], FindExampleDatesInYearlyPeriod(startMonth: 12, startDay: 31, endMonth: 12, endDay: 31));

    /// <summary>
    /// January 13 to the end of a 30-day month is 17 days, and 12 days of February make 29. The
    /// start day is not counted, so a single day gives 0.
    /// </summary>
    [Theory]
    [InlineData("from January 13 to February 12", 1, 13, 2, 12, 17 + 12)]
    [InlineData("from November 20 to January 5", 11, 20, 1, 5, 10 + 30 + 5)]
    [InlineData("a single day", 3, 8, 3, 8, 0)]
    public void TheDaysFromTheStartToTheEndOfAPeriodAreCountedWithMonthsOf30Days(
        string period,
        int startMonth,
        int startDay,
        int endMonth,
        int endDay,
        int expectedDays
    )
    {
        var days = CountDaysInDateRange(
            new()
            {
                StartMonth = startMonth,
                StartDay = startDay,
                EndMonth = endMonth,
                EndDay = endDay,
            }
        );
        // Assert.True is used for its message, which names the period that failed.
        Assert.True(expectedDays == days, $"{period}: {days} days");
    }

    [Fact]
    public void SeasonalOffersAlternateWeekByWeek()
    {
        AddSeasonalAndGenericOffers();
        // The config lists the long offer first, but week 0 must get the short one. Weeks 0 to 2
        // start on January 13, 20 and 27, when both offers are in season.
        Assert.Equal(ShortSeasonalOfferId, FindScheduledOfferId(msSinceFirstMonday: 0));
        Assert.Equal(LongSeasonalOfferId, FindScheduledOfferId(MsPerWeek));
        Assert.Equal(ShortSeasonalOfferId, FindScheduledOfferId(2 * MsPerWeek));
    }

    [Fact]
    public void GenericOffersAlternateWhenTheSeasonalOffersAreOver()
    {
        // Week 5 starts on February 17, after the longer offer has ended on February 12.
        const int FirstWeekWithoutSeasonalOffers = 5;
        AddSeasonalAndGenericOffers();
        // The number of the week since week 0 decides, not its index in the cycle: week 5 has the
        // index 2 in the three-week cycle, but gets the offer for odd weeks.
        Assert.Equal(GenericOfferIdForOddWeeks, FindScheduledOfferId(FirstWeekWithoutSeasonalOffers * MsPerWeek));
        Assert.Equal(GenericOfferIdForEvenWeeks, FindScheduledOfferId((FirstWeekWithoutSeasonalOffers + 1) * MsPerWeek));
    }

    [Fact]
    public void EachWeekOfASeasonalOfferIsCountedOnceAndTheCountStartsOverEachYear()
    {
        AddSeasonalAndGenericOffers();
        var offersOfPlayer = new PopupOffersEntity();
        // The game looks for the offer several times a week, but must count each week once.
        foreach (var time in new[] { 0, 0, MsPerWeek, MsPerWeek + DateUtils.MsPerHour, 2 * MsPerWeek })
        {
            var now = FirstMondayTimestampMs + time;
            // The five calls fall into three weeks. The short offer runs in weeks 0 and 2, and the
            // long one in week 1, which gives the counts 2 and 1 below.
            offersOfPlayer.CountSeasonalOffer(FindScheduledOffer(_featureCalendar, now)!.Value, now);
        }
        Assert.Equal(2, offersOfPlayer.YearlyOfferShowCounts![ShortSeasonalOfferId]);
        Assert.Equal(1, offersOfPlayer.YearlyOfferShowCounts[LongSeasonalOfferId]);
        // 53 weeks are 371 days, which leads from January 13, 2025 to January 19, 2026. The counts
        // of the old year must not appear there.
        const int WeeksToNextYear = 53;
        Assert.Empty(offersOfPlayer.GetOfferShowCountsThisYear(FirstMondayTimestampMs + WeeksToNextYear * MsPerWeek));
    }

    /// <summary>The sets 20101 to 20199 belong to the event 20100.</summary>
    [Fact]
    public void ABoardEventThatReusesTheConfigOfAnotherUsesItsOwnItemSets()
    {
        // The last two digits are kept: set 20103 of event 20100 becomes 30500 + 3 = 30503. The
        // gem and main board sets do not belong to the event and must stay unchanged.
        const int OtherEventSet2 = 20102,
            OtherEventSet3 = 20103,
            OwnSet2 = 30502,
            OwnSet3 = 30503,
            MainBoardSet = 100010,
            GemSet = (int)CollectableType.Gem;
        // Set IDs occur in three places: board cells, task goals, and the extra items of a task.
        // Extra items hold them as text, where "20103_2" must become "30503_2" with the same
        // level.
        var config = new BoardWeekConfig
        {
            InitialPositionData = [new() { SetID = OtherEventSet3 }, new() { SetID = GemSet }, new() { SetID = MainBoardSet }],
            Tasks =
            {
                TaskList =
                [
                    new(1, preCondition: false, 1, [new(OtherEventSet2, 2, 1)], 0, 5, 0)
                    {
                        ExtraItems = [new() { SetIDLevel = $"{OtherEventSet3}_2" }, new() { SetIDLevel = GemLevel1 }],
                    },
                ],
            },
        };
        const int OwnEventIndex = 30500;
        // The IDs are replaced in the config itself, so the assertions read the same object again.
        ReplaceItemSetIdsForBoardWeek(config, OwnEventIndex);
        Assert.Equal([OwnSet3, GemSet, MainBoardSet], config.InitialPositionData.Select(cell => cell.SetID));
        Assert.Equal(OwnSet2, config.Tasks.TaskList[0].GetSavedGoals()[0].ItemSet);
        Assert.Equal([$"{OwnSet3}_2", GemLevel1], config.Tasks.TaskList[0].ExtraItems!.Select(extra => extra.SetIDLevel));
    }

    /// <summary>
    /// The chapter count of 3 is what the test of repeating story chapters relies on.
    /// </summary>
    private static EventWeekPartConfig CreateScheduledDays(int startDay, int dayCount, int eventID) =>
        new()
        {
            StartDay = startDay,
            DurationDays = dayCount,
            Events = [new() { EventID = eventID, ChapterCount = 3 }],
        };

    /// <summary>
    /// The anchor date is the day of StartOfWeekZeroMs, from which the season tests count their
    /// days. If one of them changes, the other must follow.
    /// </summary>
    private static SeasonalCycleConfig CreateCycleOf28DaySeasons() =>
        new()
        {
            AnchorYear = 2025,
            AnchorMonth = 1,
            AnchorDay = 13,
            SeasonDurationDays = 28,
            SeasonsPerCycle = 3,
            StartingID = 100,
            Seasons = [new() { ContentLabel = "a" }, new() { ContentLabel = "b" }],
        };
}
