/*
 * Feeds a config and a moment to the calendar's static resolvers and compares what they return:
 * turns of recurring events, board weeks, gaps between parts, seasons, date ranges and offers.
 * Another test covers the renumbering of set IDs. Tests change the calendar field freely, because
 * xUnit makes a new instance of the class for each case. Many moments are offsets from Monday, the
 * start of week 0; seasons count from WeekAnchorMs. Only the offer test with a PopupOffersEntity
 * carries a record from one resolver call to the next.
 */
using static RibbonRoom.FeatureCalendarResolver;

namespace Tests.BoardWeeksTests;

public class CalendarTests
{
    /// <summary>
    /// Monday includes the same 8 hours as StartHourUTC below, so an offset of 0 is the first
    /// millisecond of week 0. WeekAnchorMs is midnight UTC on 13 January 2025, as the season tests
    /// bear out, so week 1 starts on 20 January and week 3 on 3 February.
    /// </summary>
    private const long Hour = MsPerHour,
        Day = MsPerDay,
        Week = MsPerWeek,
        Monday = WeekAnchorMs + 8 * Hour;

    /// <summary>Three weeks from Monday 8:00. Event 7 ends week 0, event 3 starts on day 2 of week 1; week 2 has no board week.</summary>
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
                    WeekIndex = 0,
                    Parts = [Part(4, 3, 7)],
                    // It is no turn of the event that has its number.
                    FullWeekEvents =
                    [
                        new()
                        {
                            // Were this counted as a turn, event 7 would start on day 0 in the
                            // first row of the turn test, not on day 4.
                            IsBoardEvent = true,
                            BoardEventIndex = 10100,
                            EventID = 7,
                        },
                    ],
                },
                new()
                {
                    WeekIndex = 1,
                    Parts = [Part(2, 2, 3)],
                    FullWeekEvents = [new() { IsBoardEvent = true, BoardEventIndex = 10200 }],
                },
                new() { WeekIndex = 2 },
            ],
        },
    };

    /// <summary>
    /// The end of a turn is exclusive: at Week - 1 event 7 is still in its turn, at Week it waits
    /// for day 4 of the next cycle. Chapters go up by one each cycle and wrap at ChapterCount, 3:
    /// cycle 0 gives 2, cycle 1 gives 3, cycle 3 gives 2 again.
    /// </summary>
    [Theory]
    [InlineData(7, Week - 1, 4 * Day, 2)]
    [InlineData(7, Week, 3 * Week + 4 * Day, 3)]
    [InlineData(3, 0, Week + 2 * Day, 2)]
    [InlineData(7, 9 * Week, 9 * Week + 4 * Day, 2)]
    public void An_event_gets_the_first_turn_that_has_not_ended(int eventID, long now, long start, int chapter)
    {
        var turn = ResolveRecurringEvent(_calendar, eventID, Monday + now)!.Value;
        Assert.Equal((Monday + start, Monday + start, chapter), (turn.TeaserStartTime, turn.StartTime, turn.Chapter));
    }

    [Fact]
    public void An_event_wears_the_dress_of_its_season()
    {
        ThemePeriod Period(int day, string label) =>
            new()
            {
                StartMonth = 1,
                StartDay = day,
                EndMonth = 1,
                EndDay = day + 6,
                ContentLabel = label,
            };
        // Each event looks only at its own periods. Event 7's turn starts on 17 January, within
        // the second one (13 to 19); event 3's starts on 22 January, after "rain" ended on the
        // 12th.
        _calendar.YearlyThemeOverrides =
        [
            new() { EventID = 7, Periods = [Period(6, "snow"), Period(13, "thaw")] },
            new() { EventID = 3, Periods = [Period(6, "rain")] },
        ];
        Assert.Equal(("thaw", ""), (LabelOf(7), LabelOf(3)));

        string LabelOf(int eventID) => ResolveRecurringEvent(_calendar, eventID, Monday)!.Value.ContentLabel;
    }

    /// <summary>
    /// The last moment falls in week 2, which has no board week, so the answer is week 0 of the
    /// next cycle, three weeks from Monday.
    /// </summary>
    [Theory]
    [InlineData(Week - 1, 0, 10100)]
    [InlineData(Week, Week, 10200)]
    [InlineData(2 * Week + Day, 3 * Week, 10100)]
    public void A_board_event_takes_a_whole_week(long now, long start, int index) =>
        Assert.Equal(new(Monday + start, Monday + start, Week, index), ResolveBoardWeek(_calendar, Monday + now));

    [Fact]
    public void A_theme_over_the_new_year_takes_turns_with_the_usual_board_events()
    {
        _calendar.DefaultBoardEventIndexes = [20100, 20200, 20300];
        _calendar.BoardEventYearlyThemes =
        [
            new()
            {
                StartMonth = 12,
                StartDay = 20,
                EndMonth = 1,
                EndDay = 20,
                BoardEventIndex = 30100,
                AlternateWithDefaults = true,
            },
        ];
        // These weeks start on 13 and 20 January and 3 and 10 February. The first two are in the
        // theme, as its last day counts, so one gets a default and the other 30100. The defaults
        // also take the place of the 10100 and 10200 set in the weeks.
        Assert.Equal([20200, 30100, 20100, 20200], EventsOf(0, 1, 3, 4));
        _calendar.BoardEventYearlyThemes[0].AlternateWithDefaults = false;
        Assert.Equal([30100, 30100, 20100], EventsOf(0, 1, 3));
        _calendar.DefaultBoardEventIndexes = [40100];
        Assert.Equal([40100, 40100], EventsOf(3, 4));

        IEnumerable<int> EventsOf(params int[] weeks) =>
            weeks.Select(week => ResolveBoardWeek(_calendar, Monday + week * Week)!.Value.BoardEventIndex);
    }

    [Fact]
    public void A_gap_lasts_until_the_next_part()
    {
        // Part index -1 marks a gap, which here runs from the start of week 1 to day 2, when its
        // part begins. A part includes its first moment and excludes its end.
        Assert.Equal(new(1, -1, Monday + Week, Monday + Week + 2 * Day), GetCurrentPartInfo(_calendar, Monday + Week));
        Assert.Equal(new(0, 0, Monday + 4 * Day, Monday + Week), GetCurrentPartInfo(_calendar, Monday + Week - 1));
        Assert.Equal(0, GetCurrentPartInfo(_calendar, Monday + 4 * Day)?.PartIndex);
        Assert.Null(GetCurrentPartInfo(new(), Monday));
    }

    /// <summary>
    /// Day 60 is in the third season (60 / 28 = 2), hence ID 100 + 2. Only two labels exist for
    /// three seasons, so the third keeps the last one, "b". Day 90 opens a new cycle: the label
    /// returns to "a" while the ID goes on to 103.
    /// </summary>
    [Theory]
    [InlineData(-1, null, null)]
    [InlineData(0, 100, "a")]
    [InlineData(60, 102, "b")]
    [InlineData(90, 103, "a")]
    public void Seasons_count_on_across_cycles(int day, int? contentID, string? label)
    {
        var season = ResolveSeason(SeasonsOfFourWeeks(), WeekAnchorMs + day * Day);
        Assert.Equal((contentID, label), (season?.SeasonId, season?.ContentLabel));
    }

    [Fact]
    public void ASeasonEndsBeforeTheNextBegins()
    {
        var cycle = SeasonsOfFourWeeks();
        cycle.EndGapSeconds = 3600;
        var season = ResolveSeason(cycle, WeekAnchorMs + 60 * Day)!.Value;
        // The gap is cut from the end only: the third season still starts on day 56, and its end
        // is an hour before day 84.
        Assert.Equal((WeekAnchorMs + 56 * Day, WeekAnchorMs + 84 * Day - Hour), (season.StartTime, season.EndTime));
    }

    /// <summary>From its fourth day on, for two days.</summary>
    [Theory]
    [InlineData(0, 3, null)]
    [InlineData(1, 2, null)]
    [InlineData(1, 3, "spring")]
    [InlineData(1, 4, "spring")]
    [InlineData(1, 5, null)]
    public void AnOfferComesOnTheDaysOfItsWeek(int week, int day, string? offer)
    {
        SeasonalOfferDateRange Always(string id) =>
            new()
            {
                OfferID = id,
                StartMonth = 1,
                StartDay = 1,
                EndMonth = 12,
                EndDay = 31,
            };
        OfferPartSlot part = new()
        {
            StartDay = 3,
            DurationDays = 2,
            SeasonalOfferIDs = ["spring"],
        };
        // "another" is listed first and is in date all year, but the part doesn't name it, so it
        // must not be chosen.
        _calendar.OfferCalendar = new()
        {
            Weeks = [new() { WeekIndex = 1, Parts = [part] }],
            SeasonalDateRanges = [Always("another"), Always("spring")],
        };
        Assert.Equal(offer, ResolveOffer(_calendar, Monday + week * Week + day * Day, popupOffersEntity: null)?.OfferID);
    }

    /// <summary>
    /// A start later in the year than the end means a range over the new year. The dates tried
    /// include 19 December and 21 January, one day outside the widest range, and no row expects
    /// them.
    /// </summary>
    [Theory]
    [InlineData(12, 20, 1, 20, "20.12. 31.12. 1.1. 20.1.")]
    [InlineData(1, 1, 1, 20, "1.1. 20.1.")]
    [InlineData(12, 20, 12, 31, "20.12. 31.12.")]
    [InlineData(12, 31, 12, 31, "31.12.")]
    public void Both_ends_of_a_season_belong_to_it(int month, int day, int endMonth, int endDay, string days) =>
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
    /// The expected numbers count each month as 30 days and leave out one end: 13 January to 12
    /// February is 30 - 1 = 29, and 20 November to 5 January is 2 * 30 - 15 = 45.
    /// </summary>
    [Theory]
    [InlineData(1, 13, 2, 12, 29)]
    [InlineData(11, 20, 1, 5, 45)]
    [InlineData(3, 8, 3, 8, 0)]
    public void A_seasonal_offer_lasts_so_many_days_also_over_the_new_year(int month, int day, int endMonth, int endDay, int days) =>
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

    [Fact]
    public void Seasonal_offers_take_turns_and_each_turn_is_counted_once()
    {
        OfferPartSlot part = new()
        {
            DurationDays = 7,
            SeasonalOfferIDs = ["long", "short"],
            DefaultOfferIDs = ["generic_1plus1"],
        };
        _calendar.OfferCalendar = new()
        {
            Weeks = [.. Enumerable.Range(0, 3).Select(week => new OfferWeekSlot { WeekIndex = week, Parts = [part] })],
            SeasonalDateRanges = [Season("long", 13, 2, 12), Season("short", 13, 2, 2)],
            Generic1Plus1OfferIDs = ["even", "odd"],
        };
        var record = new PopupOffersEntity();
        // The offer shown less often wins, and on a tie the shorter season: "short" at 0:0, "long"
        // at 0:1, "short" at 1:1. The repeated week 0 adds no count. Weeks 5 and 6 lie after both
        // seasons, so the generic default applies and picks by odd or even week. The query is lazy
        // and each call may change the record, so the order of the weeks matters.
        Assert.Equal(
            ["short", "short", "long", "short", "odd", "even"],
            // From the very moment in which the last one ends.
            new[] { 0, 0, 1, 2, 5, 6 }.Select(week => ResolveOffer(_calendar, Monday + week * Week + week % 2 * Hour, record)?.OfferID)
        );
        Assert.Equal((2, 1), (record.YearlyOfferShowCounts!["short"], record.YearlyOfferShowCounts["long"]));
        // 53 weeks on it is January 2026, and the counts of 2025 no longer apply.
        Assert.Empty(GetYearlyOfferCounts(record, Monday + 53 * Week));

        static SeasonalOfferDateRange Season(string id, int januaryDay, int endMonth, int endDay) =>
            new()
            {
                OfferID = id,
                StartMonth = 1,
                StartDay = januaryDay,
                EndMonth = endMonth,
                EndDay = endDay,
            };
    }

    [Fact]
    public void A_borrowed_balance_names_the_sets_of_the_event_that_borrows_it()
    {
        var item = new EventBoardConfigItem
        {
            InitialPositionData = [new() { SetID = 20103 }, new() { SetID = 62 }, new() { SetID = 100010 }],
            Tasks =
            {
                TaskList =
                [
                    new(1, preCondition: false, 1, [new(20102, 2, 1)], 0, 5, 0)
                    {
                        ExtraItems = [new() { SetIDLevel = "20103_2" }, new() { SetIDLevel = "62_1" }],
                    },
                ],
            },
        };
        // Sets of a board event keep their offset within it: 20103 becomes 30500 + 3. The numbers
        // 62 and 100010 stay as they are. Cells, goals and extra items are all renumbered in
        // place, and the "_2" level suffix survives.
        RemapBoardEventSetIDs(item, 30500);
        Assert.Equal([30503, 62, 100010], item.InitialPositionData.Select(cell => cell.SetID));
        Assert.Equal(30502, item.Tasks.TaskList[0].GetSavedGoals()[0].ItemSet);
        Assert.Equal(["30503_2", "62_1"], item.Tasks.TaskList[0].ExtraItems!.Select(extra => extra.SetIDLevel));
    }

    /// <summary>
    /// Days count from 0 at the week's start hour, so Part(4, 3, 7) fills days 4 to 6 and ends with
    /// the week.
    /// </summary>
    private static WeekPart Part(int startDay, int days, int eventID) =>
        new()
        {
            StartDay = startDay,
            DurationDays = days,
            Events = [new() { EventID = eventID, ChapterCount = 3 }],
        };

    private static SeasonalCycleConfig SeasonsOfFourWeeks() =>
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
