/*
 * Checks the point arithmetic of a season track, the conversion of task coins to points, and the
 * schedule that yields the running and the following season. Track tests build a fresh track with
 * CreateTrack and query it by total points. Schedule tests pass a save, a time and a calendar to
 * the season finder, mostly through GetScheduledSeasons, and compare the result with dates from
 * GetSeasonStartMs. Building a schedule also writes season dates into the save, so a test that
 * changes the calendar first runs the old one over the same save. CreateTrack, CreatePhase and the
 * point constants also serve other season tests.
 */
namespace Tests.SeasonPassTests;

public class SeasonRulesTests
{
    private const long MsPerDay = DateUtils.MsPerDay;

    private const int MsPerHour = 3_600_000;

    /// <summary>
    /// Added up, phase 1 is full at 100 points, phase 2 at 250 and phase 3 at 450. These must stay
    /// constants because the InlineData attributes compute their rows from them.
    /// </summary>
    internal const int Phase1Points = 100,
        Phase2Points = 150,
        Phase3Points = 200,
        PointsForAllPhases = Phase1Points + Phase2Points + Phase3Points,
        PointsPerBonusBankPhase = 100;

    /// <summary>
    /// At 10 gems per 100 points, 50 gems make five bank phases, so the bank is full 500 points
    /// after the last ordinary phase, at 950 points in total.
    /// </summary>
    private const int MaxGemsInBonusBank = 50;
    private const int CurrentSeasonId = 15,
        NextSeasonId = 16;

    /// <summary>
    /// The two ids must differ. CreatePhase puts one on the free reward and the other on the paid
    /// reward, and the test that combines equal rewards expects a separate sum for each.
    /// </summary>
    private const int EnergySetId = 61,
        GemSetId = 62;

    /// <summary>The bank gives 10 gems for each 100 points after the three phases.</summary>
    internal static SeasonTrackConfig CreateTrack() =>
        new()
        {
            SuperPassActive = true,
            FreePhase = CreatePhase(0, 0),
            Phases = [CreatePhase(1, Phase1Points), CreatePhase(2, Phase2Points), CreatePhase(3, Phase3Points)],
            BonusBankTotalGem = MaxGemsInBonusBank,
            BonusBankPerPhasePoint = PointsPerBonusBankPhase,
            BonusBankPhaseGainedGem = 10,
            DefaultPointMultiplier = 1,
            SuperPointMultiplier = 1.5f,
            SuperPointInitialReward = 30,
        };

    /// <summary>
    /// The rows sit on the boundaries. A phase is left as soon as its points are reached, so 100
    /// points already mean phase 2 with 0 points in it, while 100 + 150 + 199 = 449 is still phase
    /// 3.
    /// </summary>
    [Theory]
    [InlineData(0, 1, 0)]
    [InlineData(99, 1, 99)]
    [InlineData(Phase1Points, 2, 0)]
    [InlineData(Phase1Points + 149, 2, 149)]
    [InlineData(Phase1Points + Phase2Points + 199, 3, 199)]
    public void PointsFillOnePhaseAfterTheOther(int points, int currentPhase, int pointsInPhase)
    {
        var track = CreateTrack();
        Assert.Equal(currentPhase, track.GetPhaseNumberAtPoints(points));
        Assert.Equal(pointsInPhase, track.GetPointsWithinPhase(points));
    }

    [Theory]
    [InlineData(0)]
    [InlineData(99)]
    [InlineData(Phase1Points)]
    [InlineData(Phase1Points + 149)]
    [InlineData(PointsForAllPhases - 1)]
    public void TheBonusBankStaysEmptyUntilAllPhasesAreFull(int points)
    {
        var track = CreateTrack();
        Assert.Equal(0, track.GetBonusBankGems(points));
        Assert.False(track.IsBonusBankFull(points));
        // At 449 points, one short of the bank, the phase number is 3 and its data must still be
        // that of an ordinary phase.
        Assert.False(track.GetPhaseData(track.GetPhaseNumberAtPoints(points))!.IsBankPhase);
    }

    /// <summary>Phases 4 to 8 are the bank. Each of them gives 10 gems for 100 points.</summary>
    [Theory]
    [InlineData(0, 4, 0, 0)]
    [InlineData(110, 5, 10, 10)]
    [InlineData(499, 8, 99, 40)]
    [InlineData(500, 8, 100, MaxGemsInBonusBank)]
    [InlineData(750, 8, 100, MaxGemsInBonusBank)]
    public void PointsAfterTheLastPhaseFillTheBonusBank(int pointsAfterLastPhase, int currentPhase, int pointsInPhase, int bankGems)
    {
        var track = CreateTrack();
        // With 499 further points, four bank phases are full (40 gems) and phase 8 holds 99. With
        // 500 the bank is full, but no phase 9 follows: the number stays 8 and the phase shows 100
        // points. At 750 the surplus changes nothing.
        var points = PointsForAllPhases + pointsAfterLastPhase;
        Assert.Equal(currentPhase, track.GetPhaseNumberAtPoints(points));
        Assert.Equal(pointsInPhase, track.GetPointsWithinPhase(points));
        Assert.Equal(bankGems, track.GetBonusBankGems(points));
        Assert.Equal(bankGems == MaxGemsInBonusBank, track.IsBonusBankFull(points));
        Assert.True(track.GetPhaseData(currentPhase)!.IsBankPhase);
    }

    [Fact]
    public void EachPhaseStartsWhereThePreviousOneEnds()
    {
        const int FreePhase = 0;
        var track = CreateTrack();
        // A phase starts at the sum of the sizes before it, here 0, 0, 100 and 250. The free phase
        // takes no points, so it shares its start with phase 1.
        Assert.Equal(0, track.GetPointsAtPhaseStart(FreePhase));
        Assert.Equal(0, track.GetPointsAtPhaseStart(1));
        Assert.Equal(Phase1Points, track.GetPointsAtPhaseStart(2));
        Assert.Equal(Phase1Points + Phase2Points, track.GetPointsAtPhaseStart(3));
    }

    /// <summary>The points within the bank are not counted.</summary>
    [Theory]
    [InlineData(4)]
    [InlineData(5)]
    public void EveryBonusBankPhaseStartsAtThePointTotalOfAllOrdinaryPhases(int bankPhase) =>
        Assert.Equal(PointsForAllPhases, CreateTrack().GetPointsAtPhaseStart(bankPhase));

    /// <summary>A missing bank counts as full.</summary>
    [Fact]
    public void AMissingBonusBankCountsAsFullWhenTheLastPhaseIsFull()
    {
        var track = CreateTrackWithoutBonusBank();
        // One point decides the result. At 449 the bank does not count as full although there is
        // nothing to fill, because phase 3 is still open.
        Assert.False(track.IsBonusBankFull(PointsForAllPhases - 1));
        Assert.True(track.IsBonusBankFull(PointsForAllPhases));
    }

    /// <summary>The rewards of a phase can be claimed only when the phase number has risen above it.</summary>
    [Fact]
    public void WhenTheLastPhaseOfATrackWithoutABonusBankIsFullThePhaseNumberStillRises()
    {
        const int LastPhase = 3;
        var track = CreateTrackWithoutBonusBank();
        Assert.Equal(LastPhase, track.GetPhaseNumberAtPoints(PointsForAllPhases - 1));
        // At 450 points the number becomes 4 although the track has three phases. If it stopped at
        // 3, the reward of phase 3 could not be claimed.
        Assert.Equal(LastPhase + 1, track.GetPhaseNumberAtPoints(PointsForAllPhases));
    }

    [Fact]
    public void ATrackWithoutABonusBankGivesNoGemsForFurtherPoints() =>
        Assert.Equal(0, CreateTrackWithoutBonusBank().GetBonusBankGems(PointsForAllPhases + 9999));

    private static SeasonTrackConfig CreateTrackWithoutBonusBank()
    {
        // CreateTrack returns a new object on each call, so clearing the bank values here does not
        // affect the tracks of other tests.
        var track = CreateTrack();
        (track.BonusBankTotalGem, track.BonusBankPerPhasePoint, track.BonusBankPhaseGainedGem) = (0, 0, 0);
        return track;
    }

    [Fact]
    public void TheFreePhaseIsNotAmongTheNumberedPhases()
    {
        const int FreePhase = 0;
        // The free phase has its own property on the track and is not in Phases, so code that
        // looks up phase 0 by number has to expect null.
        Assert.Null(CreateTrack().GetPhaseData(FreePhase));
    }

    /// <summary>
    /// 1 to 9 coins are worth 1 point, and 25 to 59 coins 4 points. Amounts between the ranges are worth nothing, and higher amounts as
    /// much as the last range.
    /// </summary>
    [Theory]
    [InlineData(0, 0)]
    [InlineData(1, 1)]
    [InlineData(12, 0)]
    [InlineData(25, 4)]
    [InlineData(59, 4)]
    [InlineData(9999, 4)]
    public void TheCoinsOfATaskDetermineItsSeasonPoints(int coins, int points)
    {
        var season = new SeasonConfig
        {
            CoinToSeasonPointMap =
            [
                new()
                {
                    // Both ends of a range are inclusive, as the rows with 25 and 59 coins show.
                    // 12 coins fall into the gap between 9 and 25 and give 0, while 9999 coins lie
                    // above the last range and still give its 4 points.
                    MinCoin = 1,
                    MaxCoin = 9,
                    SeasonPoints = 1,
                },
                new()
                {
                    MinCoin = 25,
                    MaxCoin = 59,
                    SeasonPoints = 4,
                },
            ],
        };
        Assert.Equal(points, season.GetSeasonPointsForCoins(coins));
    }

    /// <summary>
    /// With a null map there is no last range for high amounts to fall back on, so even 9999 coins
    /// must give 0 instead of failing.
    /// </summary>
    [Theory]
    [InlineData(0)]
    [InlineData(25)]
    [InlineData(9999)]
    public void TheCoinsOfATaskGiveNoSeasonPointsWithoutAConfiguredRange(int coins) =>
        Assert.Equal(0, new SeasonConfig { CoinToSeasonPointMap = null }.GetSeasonPointsForCoins(coins));

    [Fact]
    public void ASeasonRunsOnlyIfDeviceAndServerTimeAreWithinIt()
    {
        var season = new SeasonConfig { StartTime = 100, EndTime = 200 };
        // The start time belongs to the season and the end time does not: 100 is accepted, 200 is
        // rejected. Each clock is moved out of the season in turn while the other stays inside.
        Assert.True(season.IsSeasonRunningAt(localTimeMs: 100, serverTimeMs: 199));
        Assert.False(season.IsSeasonRunningAt(localTimeMs: 200, serverTimeMs: 199));
        Assert.False(season.IsSeasonRunningAt(localTimeMs: 150, serverTimeMs: 99));
        const long UnknownTime = 0;
        // A server time of 0 lies before the start, so the season does not run even though the
        // device time of 150 is within it.
        Assert.False(season.IsSeasonRunningAt(localTimeMs: 150, serverTimeMs: UnknownTime));
    }

    [Fact]
    public void TheCalendarReturnsTheCurrentAndTheNextSeasonWithAlternatingThemes()
    {
        var seasons = GetScheduledSeasons(new(), GetSeasonStartMs(CurrentSeasonId) + MsPerDay);
        // Ids start at 1 and the two labels repeat, so season 15 is at index 14, and 14 mod 2 = 0
        // selects the first label.
        Assert.Equal([(CurrentSeasonId, "odd"), (NextSeasonId, "even")], seasons.Select(season => (season.ID, season.ContentLabel)));
    }

    [Fact]
    public void ASeasonEndsAnHourBeforeTheNextOneStarts()
    {
        var seasons = GetScheduledSeasons(new(), GetSeasonStartMs(CurrentSeasonId) + MsPerDay);
        var (currentSeason, nextSeason) = (seasons[0], seasons[1]);
        Assert.Equal(GetSeasonStartMs(CurrentSeasonId), currentSeason.StartTime);
        // The gap comes from EndGapSeconds in the calendar, 3600 seconds. MsPerHour has to change
        // together with it.
        Assert.Equal(GetSeasonStartMs(NextSeasonId) - MsPerHour, currentSeason.EndTime);
        Assert.Equal(GetSeasonStartMs(NextSeasonId), nextSeason.StartTime);
    }

    [Fact]
    public void EachSeasonHasItsOwnCopyOfTheTrack()
    {
        var seasons = GetScheduledSeasons(new(), GetSeasonStartMs(CurrentSeasonId) + MsPerDay);
        // Restoring saved phases modifies the track of a season. If both seasons shared one
        // object, the sizes kept for the running season would leak into the next one.
        Assert.NotSame(seasons[0].JsonData, seasons[1].JsonData);
    }

    [Fact]
    public void AnOldSeasonStaysInTheScheduleUntilItsRewardsAreClaimed()
    {
        const int OldSeasonId = 12;
        // Being paid is enough to keep season 12. Season 11 is already removed, and season 13 has
        // neither points nor a pass, so neither of them may appear in the schedule.
        var oldSeason = new SavedSeasonEntity(OldSeasonId) { IsPaid = true };
        var completedSeason = new SavedSeasonEntity(11) { IsOpenedBefore = true, Removed = true };
        var seasonWithoutPoints = new SavedSeasonEntity(13);
        var save = new SeasonPassEntity { Seasons = [completedSeason, oldSeason, seasonWithoutPoints] };
        var now = GetSeasonStartMs(CurrentSeasonId) + MsPerDay;
        Assert.Equal([OldSeasonId, CurrentSeasonId, NextSeasonId], GetScheduledSeasons(save, now).Select(season => season.ID));
        // No dates were set on this entity, so the start follows from its id: 11 × 28 = 308 days
        // after the first season.
        Assert.Equal(GetSeasonStartMs(OldSeasonId), GetScheduledSeasons(save, now)[0].StartTime);

        // A season is removed once its last reward is claimed.
        oldSeason.Removed = true;
        Assert.Equal([CurrentSeasonId, NextSeasonId], GetScheduledSeasons(save, now).Select(season => season.ID));
    }

    /// <summary>
    /// Season ids count all seasons since the first one. If a new config makes seasons longer, the next season can get the id of an earlier
    /// one.
    /// </summary>
    [Fact]
    public void ANewSeasonWithAReusedIdDiscardsTheProgressOfTheEarlierSeason()
    {
        const int ReusedSeasonId = 13;
        SavedSeasonEntity oldSeason = new(ReusedSeasonId) { Point = 99, Removed = true },
            currentSeason = new(CurrentSeasonId) { IsPaid = true };
        var save = new SeasonPassEntity { Seasons = [oldSeason, currentSeason] };
        // This must run before the calendar changes. It stores the 28-day dates of season 15 in
        // the save, and the assertions below rely on them outlasting the new calendar.
        SaveDatesOfCurrentSeason();

        // The 15th season of 28 days ends when the 12th season of 35 days would end.
        var seasons = GetScheduledSeasons(save, GetSeasonStartMs(CurrentSeasonId) + MsPerDay, seasonDays: 35);
        // Counted from the first season, the 35-day season 12 covers days 385 to 420 and overlaps
        // the saved season 15, which began on day 392. It is therefore skipped, and season 13
        // follows on day 420. The order is by start, not by id.
        Assert.Equal([CurrentSeasonId, ReusedSeasonId], seasons.Select(season => season.ID));
        Assert.Equal([GetSeasonStartMs(CurrentSeasonId), GetSeasonStartMs(NextSeasonId)], seasons.Select(season => season.StartTime));
        // The old entry with 99 points has left the save itself, so the new season 13 cannot pick
        // up its points or its Removed flag.
        Assert.Equal([CurrentSeasonId], save.Seasons.Select(season => season.ID));

        void SaveDatesOfCurrentSeason() => GetScheduledSeasons(save, GetSeasonStartMs(CurrentSeasonId));
    }

    [Fact]
    public void ARunningSeasonContinuesIfANewCalendarStartsOnlyNextYear()
    {
        var calendar = CreateSeasonCalendar();
        const int YearAfterTheCurrentSeason = 2027;
        // Season 15 starts 392 days after the anchor in 2025, hence in 2026, so a calendar
        // anchored in 2027 has no season yet at the tested time.
        calendar.AnchorYear = YearAfterTheCurrentSeason;
        AssertRunningSeasonContinuesAndNoOtherStarts(newCalendar: calendar);
    }

    [Fact]
    public void ARunningSeasonContinuesIfANewCalendarIsEmpty()
    {
        var calendar = CreateSeasonCalendar();
        calendar.Seasons = [];
        AssertRunningSeasonContinuesAndNoOtherStarts(newCalendar: calendar);
    }

    [Fact]
    public void ARunningSeasonContinuesIfTheCalendarIsRemoved() => AssertRunningSeasonContinuesAndNoOtherStarts(newCalendar: null);

    private static void AssertRunningSeasonContinuesAndNoOtherStarts(SeasonalCycleConfig? newCalendar)
    {
        var now = GetSeasonStartMs(CurrentSeasonId) + MsPerDay;
        var save = new SeasonPassEntity { Seasons = [new(CurrentSeasonId) { Point = 84 }] };
        // The save receives the dates of the old calendar.
        GetScheduledSeasons(save, now);
        var rules = SeasonPassFeature.RemoteConfig.ReadBuiltInValue();
        // The finder is called directly because GetScheduledSeasons always supplies its own
        // calendar. Here the dates can come from the save alone, and Assert.Single also proves
        // that no next season is announced.
        var running = Assert.Single(CurrentAndNextSeasonFinder.GetCurrentAndNextSeasons(rules, newCalendar, save, now));
        Assert.Equal(CurrentSeasonId, running.ID);
        Assert.Equal(GetSeasonStartMs(CurrentSeasonId), running.StartTime);
        Assert.Equal(GetSeasonStartMs(NextSeasonId) - MsPerHour, running.EndTime);

        var saveOfNewPlayer = new SeasonPassEntity();
        // Without a saved season there are no dates to continue with, so the same calendar and
        // time give an empty schedule.
        Assert.Empty(CurrentAndNextSeasonFinder.GetCurrentAndNextSeasons(rules, newCalendar, saveOfNewPlayer, now));
    }

    /// <summary>Older versions saved this end date if the calendar contained no season.</summary>
    [Fact]
    public void ASeasonSavedWithEndDate2100IsTreatedAsFinished()
    {
        const int EndlessSeasonId = 1;
        var (endless, now) = (new SavedSeasonEntity(EndlessSeasonId) { Point = 9 }, GetSeasonStartMs(CurrentSeasonId) + MsPerDay);
        endless.SetDatesAndContentLabel(GetSeasonStartMs(EndlessSeasonId), DateUtils.ToUnixMilliseconds(new DateTime(2100, 1, 1)), "odd");
        var seasons = GetScheduledSeasons(new() { Seasons = [endless] }, now);
        Assert.Equal([EndlessSeasonId, CurrentSeasonId, NextSeasonId], seasons.Select(season => season.ID));
        // The saved end lies far after the tested time, yet the returned end must not. The season
        // still appears because its 9 points may have earned rewards, and seasons 15 and 16 are
        // scheduled beside it.
        Assert.InRange(seasons[0].EndTime, GetSeasonStartMs(EndlessSeasonId), now);
    }

    /// <summary>
    /// The only configured pass has ID 1, yet the tests expect ids such as 15 and 16: season ids
    /// come from the calendar or the save, and the pass supplies the track.
    /// </summary>
    private static List<SeasonConfig> GetScheduledSeasons(SeasonPassEntity save, long nowMs, int seasonDays = 28) =>
        CurrentAndNextSeasonFinder.GetCurrentAndNextSeasons(
            new()
            {
                SeasonPasses =
                [
                    new()
                    {
                        ID = 1,
                        Enabled = true,
                        JsonData = CreateTrack(),
                    },
                ],
            },
            CreateSeasonCalendar(seasonDays),
            save,
            nowMs
        );

    private static SeasonalCycleConfig CreateSeasonCalendar(int seasonDays = 28) =>
        new()
        {
            AnchorYear = 2025,
            AnchorMonth = 1,
            AnchorDay = 13,
            StartHourUTC = 8,
            EndGapSeconds = 3600,
            SeasonDurationDays = seasonDays,
            SeasonsPerCycle = 2,
            StartingID = 1,
            Seasons = [new() { ContentLabel = "odd" }, new() { ContentLabel = "even" }],
        };

    /// <summary>
    /// Always counts in seasons of 28 days, even in the test whose new calendar uses 35. Season 15
    /// starts 14 × 28 = 392 days after the anchor. The anchor and hour must match
    /// CreateSeasonCalendar.
    /// </summary>
    private static long GetSeasonStartMs(int seasonId) =>
        DateUtils.ToUnixMilliseconds(new DateTime(2025, 1, 13, 8, 0, 0)) + (seasonId - 1) * 28 * MsPerDay;

    internal static SeasonTrackPhaseConfig CreatePhase(int id, int points) =>
        new()
        {
            PhaseID = id,
            TotalPoint = points,
            Reward = new()
            {
                Id = id,
                Items =
                [
                    new()
                    {
                        // The amount grows with the phase (1 gem for the free phase, then 2, 3 and
                        // 4), so a reward taken from the wrong phase or added twice shows up in a
                        // sum.
                        SetId = GemSetId,
                        Level = 1,
                        Quantity = id + 1,
                    },
                ],
            },
            PaidReward = new()
            {
                Id = 100 + id,
                Items =
                [
                    new()
                    {
                        SetId = EnergySetId,
                        Level = 1,
                        Quantity = 10,
                    },
                ],
                UnlimitedEnergy = new() { Level = 1 },
            },
        };
}
