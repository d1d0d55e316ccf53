/*
 * Checks how a calendar config and a moment in time turn into event dates, board weeks, seasons
 * and offers, by handing them to the static resolver and comparing the answer with times worked
 * out by hand. The weekly tests share the three-week _calendar and add the lists they need before
 * the first lookup, while the season tests build a cycle of their own. Moments are written as
 * offsets from MondayMs, the start of week 0. xUnit creates a new instance of the class for each
 * test case, so a change to _calendar does not reach the next one.
 */
using static RibbonRoom.FeatureCalendarResolver;
using static Tests.ItemCodes;

namespace Tests.BoardWeeksTests;

public class FeatureCalendarTests
{
    /// <summary>
    /// The eight hours match StartHourUTC of the rotation below. If one changes without the other,
    /// the offsets in the tests no longer fall on week boundaries.
    /// </summary>
    private const long HourMs = MsPerHour,
        DayMs = MsPerDay,
        WeekMs = MsPerWeek,
        MondayMs = StartOfWeekCountMs + 8 * HourMs;

    /// <summary>
    /// A cycle of three weeks that start on Monday at 8:00. Event 7 runs on the last three days of week 0, and event 3 for two days from
    /// day 2 of week 1. Week 2 has no board event.
    /// </summary>
    private readonly FeatureCalendarConfig _calendar = new()
    {
        WeeklyRotation = new()
        {
            CycleWeeks = 3,
            StartHourUTC = 8,
            Weeks =
            [
                new()
                {
                    // Days 4 to 6 reach exactly to the end of the week, so the last millisecond of
                    // week 0 still belongs to event 7.
                    WeekIndex = 0,
                    Parts = [CreatePart(startDay: 4, days: 3, eventID: 7)],
                    // The id of a board event may equal that of a recurring event, which must not get a date from it.
                    FullWeekEvents =
                    [
                        new()
                        {
                            IsBoardEvent = true,
                            BoardEventIndex = 10100,
                            EventID = 7,
                        },
                    ],
                },
                new()
                {
                    WeekIndex = 1,
                    Parts = [CreatePart(startDay: 2, days: 2, eventID: 3)],
                    FullWeekEvents = [new() { IsBoardEvent = true, BoardEventIndex = 10200 }],
                },
                new() { WeekIndex = 2 },
            ],
        },
    };

    /// <summary>
    /// In the first row the event is in its last millisecond and keeps its date in week 0. One
    /// millisecond later the search moves on by a whole cycle, to week 3. The chapter goes up by
    /// one per cycle and wraps at ChapterCount, 3: event 7 has chapter 2 in week 0, 3 in week 3,
    /// and 2 again in week 9.
    /// </summary>
    [Theory]
    [InlineData(7, WeekMs - 1, 4 * DayMs, 2)]
    [InlineData(7, WeekMs, 3 * WeekMs + 4 * DayMs, 3)]
    [InlineData(3, 0, WeekMs + 2 * DayMs, 2)]
    [InlineData(7, 9 * WeekMs, 9 * WeekMs + 4 * DayMs, 2)]
    public void ARecurringEventGetsItsFirstDateThatHasNotEnded(int eventID, long now, long start, int chapter)
    {
        var eventRun = FindScheduledRecurringEvent(_calendar, eventID, MondayMs + now)!.Value;
        Assert.Equal(MondayMs + start, eventRun.TeaserStartMs);
        Assert.Equal(MondayMs + start, eventRun.StartMs);
        Assert.Equal(chapter, eventRun.ChapterNumber);
    }

    /// <summary>The event runs from January 17 on, which is in its second period. The period of the other event is over by then.</summary>
    [Fact]
    public void AnEventGetsTheThemeOfTheTimeOfTheYear()
    {
        // Event 3 starts on day 2 of week 1, which is January 22, long after its only period. It
        // then gets an empty label, not null.
        _calendar.YearlyThemeOverrides =
        [
            new() { EventID = 7, Periods = [CreateWeekInJanuary(6, "snow"), CreateWeekInJanuary(13, "thaw")] },
            new() { EventID = 3, Periods = [CreateWeekInJanuary(6, "rain")] },
        ];
        Assert.Equal("thaw", FindTheme(eventID: 7));
        Assert.Equal("", FindTheme(eventID: 3));

        string FindTheme(int eventID) => FindScheduledRecurringEvent(_calendar, eventID, MondayMs)!.Value.ContentLabel;

        // Both end days count, so adding 6 makes seven days: the period from 13 lasts until
        // January 19 and contains the 17th.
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

    /// <summary>
    /// A week that has begun is returned until its last millisecond. In the last row week 2 has no
    /// board event, so the search goes on to week 3, which is week 0 of the next cycle and has
    /// index 10100 again.
    /// </summary>
    [Theory]
    [InlineData(WeekMs - 1, 0, 10100)]
    [InlineData(WeekMs, WeekMs, 10200)]
    [InlineData(2 * WeekMs + DayMs, 3 * WeekMs, 10100)]
    public void ABoardWeekTakesAWholeWeek(long now, long start, int index) =>
        Assert.Equal(new(MondayMs + start, MondayMs + start, WeekMs, index), FindScheduledBoardWeek(_calendar, MondayMs + now));

    /// <summary>Week 0 starts on January 13, and so only weeks 0 and 1 are in the period of the New Year event.</summary>
    [Fact]
    public void AYearlyBoardEventCanAlternateWithTheDefaultOnes()
    {
        // With a default list set, week 0 yields a default event and not the 10100 that the
        // rotation names for it. Week 1 starts on January 20, the last day of the period, and
        // still gets the New Year event. Weeks 3 and 4 are outside of the period and take the
        // defaults in list order.
        AddNewYearEvent(alternatesWithDefaults: true);
        Assert.Equal(
            [SecondDefaultEventIndex, NewYearEventIndex, FirstDefaultEventIndex, SecondDefaultEventIndex],
            FindBoardEvents(0, 1, 3, 4)
        );
    }

    [Fact]
    public void AYearlyBoardEventCanReplaceTheDefaultOnesDuringItsPeriod()
    {
        // Without alternation both weeks of the period get the New Year event, and the defaults
        // return only after it.
        AddNewYearEvent(alternatesWithDefaults: false);
        Assert.Equal([NewYearEventIndex, NewYearEventIndex, FirstDefaultEventIndex], FindBoardEvents(0, 1, 3));
    }

    [Fact]
    public void ASingleDefaultBoardEventRunsInEachWeekOutsideOfYearlyPeriods()
    {
        AddNewYearEvent(alternatesWithDefaults: false);
        // This must follow AddNewYearEvent, which sets the list to three defaults. With those,
        // weeks 3 and 4 would differ; with one they get the same event.
        _calendar.DefaultBoardEventIndexes = [FirstDefaultEventIndex];
        Assert.Equal([FirstDefaultEventIndex, FirstDefaultEventIndex], FindBoardEvents(3, 4));
    }

    private const int FirstDefaultEventIndex = 20100,
        SecondDefaultEventIndex = 20200,
        ThirdDefaultEventIndex = 20300,
        NewYearEventIndex = 30100;

    /// <summary>
    /// Replaces both lists of _calendar. The period runs over New Year, as its start month is later
    /// than its end month.
    /// </summary>
    private void AddNewYearEvent(bool alternatesWithDefaults)
    {
        _calendar.DefaultBoardEventIndexes = [FirstDefaultEventIndex, SecondDefaultEventIndex, ThirdDefaultEventIndex];
        _calendar.BoardEventYearlyThemes =
        [
            new()
            {
                StartMonth = 12,
                StartDay = 20,
                EndMonth = 1,
                EndDay = 20,
                BoardEventIndex = NewYearEventIndex,
                AlternateWithDefaults = alternatesWithDefaults,
            },
        ];
    }

    /// <summary>
    /// Asks at the exact start of each week. Only the index is compared, and a week for which
    /// nothing is found fails the test at Value.
    /// </summary>
    private IEnumerable<int> FindBoardEvents(params int[] weeks) =>
        weeks.Select(week => FindScheduledBoardWeek(_calendar, MondayMs + week * WeekMs)!.Value.BoardEventIndex);

    [Fact]
    public void AGapBetweenTwoPartsLastsUntilTheNextPart()
    {
        // A moment outside of the parts is reported with this part index. Event 3 starts only on
        // day 2 of week 1, so the first two days of that week are a gap that ends where the part
        // starts.
        const int Gap = -1;
        Assert.Equal(new(1, Gap, MondayMs + WeekMs, MondayMs + WeekMs + 2 * DayMs), GetCurrentPartInfo(_calendar, MondayMs + WeekMs));
        // One millisecond earlier is still in the part of week 0, whose end is the same moment as
        // the start of the gap: a start belongs to its span, an end does not.
        Assert.Equal(new(0, 0, MondayMs + 4 * DayMs, MondayMs + WeekMs), GetCurrentPartInfo(_calendar, MondayMs + WeekMs - 1));
        Assert.Equal(0, GetCurrentPartInfo(_calendar, MondayMs + 4 * DayMs)?.PartIndex);
        // A config without a rotation gives null and does not throw.
        Assert.Null(GetCurrentPartInfo(new(), MondayMs));
    }

    /// <summary>
    /// A season has 28 days, so day 60 is in season 2 and day 90 in season 3, counted from 0, and
    /// the ID is 100 plus that number. The label depends on the place in the cycle of three: place
    /// 2 is past the two listed seasons and gets the last label, "b", while season 3 is at place 0
    /// again and gets "a". Before the anchor date there is no season.
    /// </summary>
    [Theory]
    [InlineData(-1, null, null)]
    [InlineData(0, 100, "a")]
    [InlineData(60, 102, "b")]
    [InlineData(90, 103, "a")]
    public void SeasonNumbersKeepIncreasingWhenTheCycleStartsAgain(int day, int? contentID, string? label)
    {
        var season = FindScheduledSeason(CreateCycleOfFourWeekSeasons(), StartOfWeekCountMs + day * DayMs);
        Assert.Equal((contentID, label), (season?.SeasonId, season?.ContentLabel));
    }

    [Fact]
    public void ASeasonEndsAnHourBeforeTheNextOneIfTheConfigHasAGap()
    {
        var cycle = CreateCycleOfFourWeekSeasons();
        cycle.EndGapSeconds = 3600;
        // Day 60 is in the third season.
        var season = FindScheduledSeason(cycle, StartOfWeekCountMs + 60 * DayMs)!.Value;
        // The gap is taken from the end only. The season starts on day 56 as it would without a
        // gap, and ends an hour before day 84.
        Assert.Equal(StartOfWeekCountMs + 2 * 28 * DayMs, season.StartMs);
        Assert.Equal(StartOfWeekCountMs + 3 * 28 * DayMs - HourMs, season.EndMs);
    }

    /// <summary>The part is in week 1. It starts on day 3 and lasts for two days.</summary>
    [Theory]
    [InlineData(0, 3, null)]
    [InlineData(1, 2, null)]
    [InlineData(1, 3, "spring")]
    [InlineData(1, 4, "spring")]
    [InlineData(1, 5, null)]
    public void AnOfferIsThereOnlyOnTheDaysOfItsCalendarPart(int week, int day, string? offer)
    {
        // The range covers the whole year, so that the date never decides and only the calendar
        // part does.
        SeasonalOfferDateRange CreateYearRoundOffer(string id) =>
            new()
            {
                OfferID = id,
                StartMonth = 1,
                StartDay = 1,
                EndMonth = 12,
                EndDay = 31,
            };
        // Covers days 3 and 4; on day 5 the offer is gone.
        OfferPartSlot part = new()
        {
            StartDay = 3,
            DurationDays = 2,
            SeasonalOfferIDs = ["spring"],
        };
        // The offer "another" is listed first and is in season too, but the part does not name it,
        // so it must not be chosen. Week 0 has no slot at all.
        _calendar.OfferCalendar = new()
        {
            Weeks = [new() { WeekIndex = 1, Parts = [part] }],
            SeasonalDateRanges = [CreateYearRoundOffer("another"), CreateYearRoundOffer("spring")],
        };
        // No record of the player is passed, so an offer must also be found without any counts.
        Assert.Equal(offer, ResolveOffer(_calendar, MondayMs + week * WeekMs + day * DayMs, popupOffersEntity: null)?.OfferID);
    }

    /// <summary>
    /// The dates include the day before and the day after the longest period. In the first row the
    /// end comes before the start in the year, so the period runs over New Year.
    /// </summary>
    [Theory]
    // The last text lists which of the test's dates are in the period.
    [InlineData(12, 20, 1, 20, "20.12. 31.12. 1.1. 20.1.")]
    [InlineData(1, 1, 1, 20, "1.1. 20.1.")]
    [InlineData(12, 20, 12, 31, "20.12. 31.12.")]
    [InlineData(12, 31, 12, 31, "31.12.")]
    public void APeriodIncludesItsFirstAndLastDay(int month, int day, int endMonth, int endDay, string days) =>
        Assert.Equal(
            days,
            string.Join(
                ' ',
                new[] { (2025, 12, 19), (2025, 12, 20), (2025, 12, 31), (2026, 1, 1), (2026, 1, 20), (2026, 1, 21) }
                    .Select(date => new DateTimeOffset(date.Item1, date.Item2, date.Item3, 12, 0, 0, TimeSpan.Zero))
                    .Where(date => IsDateInPeriod(date.ToUnixTimeMilliseconds(), month, day, endMonth, endDay))
                    .Select(date => $"{date.Day}.{date.Month}.")
            )
        );

    /// <summary>
    /// The expected values fit months of 30 days: (2 - 1) * 30 + 12 - 13 = 29, and over New Year
    /// (13 - 11) * 30 + 5 - 20 = 45. A period of a single day has length 0.
    /// </summary>
    [Theory]
    [InlineData(1, 13, 2, 12, 29)]
    [InlineData(11, 20, 1, 5, 45)]
    [InlineData(3, 8, 3, 8, 0)]
    public void TheLengthOfAPeriodIsCorrectAlsoOverNewYear(int month, int day, int endMonth, int endDay, int days) =>
        Assert.Equal(
            days,
            GetLengthInDays(
                new()
                {
                    StartMonth = month,
                    StartDay = day,
                    EndMonth = endMonth,
                    EndDay = endDay,
                }
            )
        );

    /// <summary>
    /// Both seasonal offers start on January 13, the first day of week 0, and are over by week 5. Then the generic offers take turns.
    /// </summary>
    [Fact]
    public void SeasonalOffersAlternateAndEachOccurrenceIsCountedOnce()
    {
        // "long" is named first, yet "short" is expected in week 0, so the order of this list does
        // not decide.
        OfferPartSlot part = new()
        {
            DurationDays = 7,
            SeasonalOfferIDs = ["long", "short"],
            DefaultOfferIDs = ["generic_1plus1"],
        };
        _calendar.OfferCalendar = new()
        {
            Weeks = [.. Enumerable.Range(0, 3).Select(week => new OfferWeekSlot { WeekIndex = week, Parts = [part] })],
            SeasonalDateRanges = [CreateOfferFromJanuary13("long", 2, 12), CreateOfferFromJanuary13("short", 2, 2)],
            Generic1Plus1OfferIDs = ["even", "odd"],
        };
        // The same record goes into each lookup, because ResolveOffer counts in it which offers
        // were shown, and the next choice depends on that.
        var offersOfPlayer = new PopupOffersEntity();
        // Week 0 is asked for twice. Odd weeks are asked for an hour after their start.
        int[] weeks = [0, 0, 1, 2, 5, 6];
        // The query is lazy, so the offers are resolved in week order while Assert.Equal reads
        // them, and the counts must be checked after it. Asking twice in week 0 gives "short" both
        // times. Then the two take turns until both are over. For the default ID generic_1plus1 an
        // entry of Generic1Plus1OfferIDs is returned: week 5 takes the second, week 6 the first.
        Assert.Equal(
            ["short", "short", "long", "short", "odd", "even"],
            weeks.Select(week => ResolveOffer(_calendar, MondayMs + week * WeekMs + week % 2 * HourMs, offersOfPlayer)?.OfferID)
        );
        // "short" was shown in weeks 0 and 2. The second lookup in week 0 added nothing, or this
        // would be 3.
        Assert.Equal(2, offersOfPlayer.YearlyOfferShowCounts!["short"]);
        Assert.Equal(1, offersOfPlayer.YearlyOfferShowCounts["long"]);
        const int NextYear = 53;
        // After 53 weeks it is January 2026, and the counts of 2025 no longer apply.
        Assert.Empty(GetYearlyOfferCounts(offersOfPlayer, MondayMs + NextYear * WeekMs));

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

    [Fact]
    public void ABoardEventThatReusesTheConfigOfAnotherUsesItsOwnItemSets()
    {
        // Set IDs occur in three places here: the cells of the board, the goals of a task and the
        // extra items of a task. The remapping must reach all of them.
        var item = new EventBoardConfigItem
        {
            InitialPositionData = [new() { SetID = 20103 }, new() { SetID = 62 }, new() { SetID = 100010 }],
            Tasks =
            {
                TaskList =
                [
                    new(1, preCondition: false, 1, [new(20102, 2, 1)], 0, 5, 0)
                    {
                        // Set and level share one string here. Only the set may change, and the
                        // level after the underscore must stay.
                        ExtraItems = [new() { SetIDLevel = "20103_2" }, new() { SetIDLevel = Gem1 }],
                    },
                ],
            },
        };
        // The sets 20101 to 20199 belong to the event 20100. All other items stay as they are.
        RemapBoardEventSetIDs(item, 30500);
        // The last two digits are kept: 20103 becomes 30503 and 20102 becomes 30502. The item
        // itself is changed.
        Assert.Equal([30503, 62, 100010], item.InitialPositionData.Select(cell => cell.SetID));
        Assert.Equal(30502, item.Tasks.TaskList[0].GetSavedGoals()[0].ItemSet);
        Assert.Equal(["30503_2", Gem1], item.Tasks.TaskList[0].ExtraItems!.Select(extra => extra.SetIDLevel));
    }

    /// <summary>
    /// ChapterCount is what makes the chapter numbers in the tests above wrap after 3.
    /// </summary>
    private static WeekPart CreatePart(int startDay, int days, int eventID) =>
        new()
        {
            StartDay = startDay,
            DurationDays = days,
            Events = [new() { EventID = eventID, ChapterCount = 3 }],
        };

    /// <summary>
    /// Three seasons of 28 days make a cycle of 84 days, but only two are listed, so the third has
    /// no entry of its own.
    /// </summary>
    private static SeasonalCycleConfig CreateCycleOfFourWeekSeasons() =>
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
