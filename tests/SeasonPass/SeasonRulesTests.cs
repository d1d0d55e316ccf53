namespace Tests.SeasonPassTests;

/// <summary>How points fill a season's track, and which seasons the calendar returns.</summary>
public class SeasonRulesTests
{
    private const long MsPerDay = DateUtils.OneDayInMilliSeconds;

    private const int MsPerHour = 3_600_000;

    private const int SparkSetId = 61,
        GemSetId = 62;

    /// <summary>Creates a track with three phases of 100, 150 and 200 points, and a bank that gets 10 gems for each 100 further points.</summary>
    internal static SeasonPassJsonData CreateTrack() =>
        new()
        {
            SuperPassActive = true,
            FreePhase = CreatePhase(0, 0),
            Phases = [CreatePhase(1, 100), CreatePhase(2, 150), CreatePhase(3, 200)],
            BonusBankTotalGem = 50,
            BonusBankPerPhasePoint = 100,
            BonusBankPhaseGainedGem = 10,
            DefaultPointMultiplier = 1,
            SuperPointMultiplier = 1.5f,
            SuperPointInitialReward = 30,
        };

    [Theory]
    [InlineData(0, 1, 0, 0)]
    [InlineData(99, 1, 99, 0)]
    [InlineData(100, 2, 0, 0)]
    [InlineData(249, 2, 149, 0)]
    [InlineData(449, 3, 199, 0)]
    [InlineData(450, 4, 0, 0)]
    [InlineData(560, 5, 10, 10)]
    [InlineData(949, 8, 99, 40)]
    [InlineData(950, 8, 100, 50)]
    [InlineData(1200, 8, 100, 50)]
    public void PointsFillThePhasesFirstAndThenTheBank(int points, int phase, int pointsInPhase, int bankGems)
    {
        var track = CreateTrack();
        Assert.Equal(phase, track.GetPhaseAtPoints(points));
        Assert.Equal(pointsInPhase, track.GetPointsIntoPhase(points));
        Assert.Equal(bankGems, track.GetBankGems(points));
        Assert.Equal(bankGems == track.BonusBankTotalGem, track.IsBankFull(points));
        Assert.Equal(phase > track.Phases.Count, track.GetPhaseData(phase)!.IsBankPhase);
    }

    [Fact]
    public void EachPhaseStartsWhereThePreviousOneEnds()
    {
        var pointsAtStart = Enumerable.Range(0, 6).Select(CreateTrack().GetPointsAtPhaseStart);
        Assert.Equal([0, 0, 100, 100 + 150, 100 + 150 + 200, 100 + 150 + 200], pointsAtStart);
    }

    [Fact]
    public void ATrackWithoutABankEndsWithItsLastPhase()
    {
        const int AllPoints = 100 + 150 + 200;
        var track = CreateTrack();
        (track.BonusBankTotalGem, track.BonusBankPerPhasePoint, track.BonusBankPhaseGainedGem) = (0, 0, 0);
        Assert.False(track.IsBankFull(AllPoints - 1));
        Assert.True(track.IsBankFull(AllPoints));
        // The rewards of a phase can be claimed only once the next phase is reached.
        Assert.Equal(3, track.GetPhaseAtPoints(AllPoints - 1));
        Assert.Equal(4, track.GetPhaseAtPoints(AllPoints));
        Assert.Equal(0, track.GetBankGems(9999));
        Assert.Equal(0, track.GetPhaseData(0)?.PhaseID ?? 0);
    }

    [Theory]
    [InlineData(0, 0)]
    [InlineData(1, 1)]
    [InlineData(12, 0)]
    [InlineData(25, 4)]
    [InlineData(59, 4)]
    [InlineData(9999, 4)]
    public void TheCoinsOfATaskDetermineItsSeasonPoints(int coins, int points)
    {
        var season = new SeasonPassConfigItem
        {
            CoinToSeasonPointMap =
            [
                new()
                {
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
        Assert.Equal(points, season.GetSeasonPointsForCoin(coins));
        season.CoinToSeasonPointMap = null;
        Assert.Equal(0, season.GetSeasonPointsForCoin(coins));
    }

    [Fact]
    public void ASeasonRunsOnlyIfDeviceAndServerTimeAreWithinIt()
    {
        var season = new SeasonPassConfigItem { StartTime = 100, EndTime = 200 };
        Assert.True(season.IsRunningAt(100, 199));
        Assert.False(season.IsRunningAt(200, 199));
        Assert.False(season.IsRunningAt(150, 99));
        // The server time is still unknown.
        Assert.False(season.IsRunningAt(150, 0));
    }

    [Fact]
    public void TheCalendarReturnsTheCurrentAndTheNextSeasonWithAlternatingThemes()
    {
        var seasons = GetSeasons(new(), GetSeasonStart(15) + MsPerDay);
        Assert.Equal([(15, "odd"), (16, "even")], seasons.Select(season => (season.ID, season.ContentLabel)));
        Assert.Equal(GetSeasonStart(15), seasons[0].StartTime);
        Assert.Equal(GetSeasonStart(16) - MsPerHour, seasons[0].EndTime);
        Assert.Equal(GetSeasonStart(16), seasons[1].StartTime);
        Assert.NotSame(seasons[0].JsonData, seasons[1].JsonData);
    }

    [Fact]
    public void AnOldSeasonWithUnclaimedRewardsStaysAvailable()
    {
        var save = new SeasonPassEntity
        {
            Seasons = [new(11) { IsOpenedBefore = true, Removed = true }, new(12) { IsPaid = true }, new(13)],
        };
        Assert.Equal([12, 15, 16], GetSeasons(save, GetSeasonStart(15) + MsPerDay).Select(season => season.ID));
        Assert.Equal(GetSeasonStart(12), GetSeasons(save, GetSeasonStart(15) + MsPerDay)[0].StartTime);
        save.Seasons[1].Removed = true;
        Assert.Equal([15, 16], GetSeasons(save, GetSeasonStart(15) + MsPerDay).Select(season => season.ID));
    }

    /// <summary>
    /// If a new config makes seasons longer, fewer seasons have started since the first one. So the next season gets an id that the save
    /// already contains.
    /// </summary>
    [Fact]
    public void ANewSeasonWithAReusedIdDiscardsTheOldSave()
    {
        var save = new SeasonPassEntity { Seasons = [new(13) { Point = 99, Removed = true }, new(15) { IsPaid = true }] };
        GetSeasons(save, GetSeasonStart(15));
        var seasons = GetSeasons(save, GetSeasonStart(15) + MsPerDay, days: 35);
        Assert.Equal([(15, GetSeasonStart(15)), (13, GetSeasonStart(16))], seasons.Select(season => (season.ID, season.StartTime)));
        Assert.Equal([15], save.Seasons.Select(season => season.ID));
    }

    [Fact]
    public void WithoutACalendarOnlyThePlayersRunningSeasonContinues()
    {
        var now = GetSeasonStart(15) + MsPerDay;
        var startsNextYear = CreateCycle();
        startsNextYear.AnchorYear = 2027;
        var hasNoSeasons = CreateCycle();
        hasNoSeasons.Seasons = [];
        var save = new SeasonPassEntity { Seasons = [new(15) { Point = 84 }] };
        GetSeasons(save, now);
        var rules = SeasonPassFeature.Config.ReadBuiltIn();
        foreach (var cycle in new[] { startsNextYear, hasNoSeasons, null })
        {
            var running = Assert.Single(SeasonCalendar.GetRelevantSeasons(rules, cycle, save, now));
            Assert.Equal(15, running.ID);
            Assert.Equal((GetSeasonStart(15), GetSeasonStart(16) - MsPerHour), (running.StartTime, running.EndTime));
            Assert.Empty(SeasonCalendar.GetRelevantSeasons(rules, cycle, new(), now));
        }
    }

    /// <summary>Older versions started a season with this end date if the calendar contained none.</summary>
    [Fact]
    public void ASeasonSavedWithEndDate2100IsTreatedAsFinished()
    {
        var (endless, now) = (new SeasonPassItemEntity(1) { Point = 9 }, GetSeasonStart(15) + MsPerDay);
        endless.SetDatesAndContent(GetSeasonStart(1), DateUtils.ToUnixMilliseconds(new DateTime(2100, 1, 1)), "odd");
        var seasons = GetSeasons(new() { Seasons = [endless] }, now);
        Assert.Equal([1, 15, 16], seasons.Select(season => season.ID));
        Assert.InRange(seasons[0].EndTime, GetSeasonStart(1), now);
    }

    private static List<SeasonPassConfigItem> GetSeasons(SeasonPassEntity save, long now, int days = 28) =>
        SeasonCalendar.GetRelevantSeasons(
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
            CreateCycle(days),
            save,
            now
        );

    private static SeasonalCycleConfig CreateCycle(int days = 28) =>
        new()
        {
            AnchorYear = 2025,
            AnchorMonth = 1,
            AnchorDay = 13,
            StartHourUTC = 8,
            EndGapSeconds = 3600,
            SeasonDurationDays = days,
            SeasonsPerCycle = 2,
            StartingID = 1,
            Seasons = [new() { ContentLabel = "odd" }, new() { ContentLabel = "even" }],
        };

    private static long GetSeasonStart(int id) =>
        DateUtils.ToUnixMilliseconds(new DateTime(2025, 1, 13, 8, 0, 0)) + (id - 1) * 28 * MsPerDay;

    /// <summary>Creates a phase that gives one gem more than its id on the free track, and 10 energy on the paid track.</summary>
    internal static SeasonPassPhaseData CreatePhase(int id, int points) =>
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
                        SetId = SparkSetId,
                        Level = 1,
                        Quantity = 10,
                    },
                ],
                UnlimitedEnergy = new() { Level = 1 },
            },
        };
}
