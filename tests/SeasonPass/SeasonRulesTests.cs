namespace Tests.SeasonPassTests;

/// <summary>The arithmetic of a season's track, and which seasons there are.</summary>
public class SeasonRulesTests
{
    private const long Day = DateUtils.OneDayInMilliSeconds;

    internal static SeasonPassJsonData Track() =>
        new()
        {
            SuperPassActive = true,
            FreePhase = Phase(0, 0),
            Phases = [Phase(1, 100), Phase(2, 150), Phase(3, 200)],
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
    public void PointsFillThePhasesAndThenTheBank(int points, int phase, int inPhase, int gems)
    {
        var track = Track();
        Assert.Equal(
            (phase, inPhase, gems, gems == 50),
            (track.GetPhaseAtPoints(points), track.GetPointsIntoPhase(points), track.GetBankGems(points), track.IsBankFull(points))
        );
        Assert.Equal(phase > 3, track.GetPhaseData(phase)!.IsBankPhase);
    }

    [Fact]
    public void APhaseBeginsWhereTheOneBeforeEnds()
    {
        Assert.Equal([0, 0, 100, 250, 450, 450], Enumerable.Range(0, 6).Select(Track().GetPointsAtPhaseStart));
        var withoutBank = Track();
        (withoutBank.BonusBankTotalGem, withoutBank.BonusBankPerPhasePoint, withoutBank.BonusBankPhaseGainedGem) = (0, 0, 0);
        Assert.Equal((false, true), (withoutBank.IsBankFull(449), withoutBank.IsBankFull(450)));
        // Else the presents of the last phase could not be claimed.
        Assert.Equal((3, 4), (withoutBank.GetPhaseAtPoints(449), withoutBank.GetPhaseAtPoints(450)));
        Assert.Equal((0, 0), (withoutBank.GetBankGems(9999), withoutBank.GetPhaseData(0)?.PhaseID ?? 0));
    }

    [Theory]
    [InlineData(0, 0)]
    [InlineData(1, 1)]
    [InlineData(12, 0)]
    [InlineData(25, 4)]
    [InlineData(59, 4)]
    [InlineData(9999, 4)]
    public void ATasksCoinsDecideItsPoints(int coins, int points)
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
    public void ASeasonRunsWhileBothClocksAgree()
    {
        var season = new SeasonPassConfigItem { StartTime = 100, EndTime = 200 };
        Assert.True(season.IsRunningAt(100, 199));
        Assert.False(season.IsRunningAt(200, 199));
        Assert.False(season.IsRunningAt(150, 99));
        Assert.False(season.IsRunningAt(150, 0));
    }

    [Fact]
    public void TheCycleGivesThisSeasonAndTheNextWithFacesThatTakeTurns()
    {
        var seasons = Resolve(new(), Start(15) + Day);
        Assert.Equal([(15, "odd"), (16, "even")], seasons.Select(season => (season.ID, season.ContentLabel)));
        Assert.Equal((Start(15), Start(16) - 3_600_000, Start(16)), (seasons[0].StartTime, seasons[0].EndTime, seasons[1].StartTime));
        Assert.NotSame(seasons[0].JsonData, seasons[1].JsonData);
    }

    [Fact]
    public void ASeasonThatOwesThePlayerSomethingStaysHoweverLongSheIsAway()
    {
        var record = new SeasonPassEntity
        {
            Seasons = [new(11) { IsOpenedBefore = true, Removed = true }, new(12) { IsPaid = true }, new(13)],
        };
        Assert.Equal([12, 15, 16], Resolve(record, Start(15) + Day).Select(season => season.ID));
        Assert.Equal(Start(12), Resolve(record, Start(15) + Day)[0].StartTime);
        record.Seasons[1].Removed = true;
        Assert.Equal([15, 16], Resolve(record, Start(15) + Day).Select(season => season.ID));
    }

    /// <summary>In longer seasons fewer have begun, so that the next one has a number that she knows from last year.</summary>
    [Fact]
    public void ANumberThatComesAgainBeginsAnewWhenHerSeasonIsOver()
    {
        var record = new SeasonPassEntity { Seasons = [new(13) { Point = 99, Removed = true }, new(15) { IsPaid = true }] };
        Resolve(record, Start(15));
        var seasons = Resolve(record, Start(15) + Day, days: 35);
        Assert.Equal([(15, Start(15)), (13, Start(16))], seasons.Select(season => (season.ID, season.StartTime)));
        Assert.Equal([15], record.Seasons.Select(season => season.ID));
    }

    [Fact]
    public void WhereTheCalendarHasNoTurnOnlyHerOwnSeasonGoesOn()
    {
        var (later, empty, now) = (Cycle(), Cycle(), Start(15) + Day);
        later.AnchorYear = 2027;
        empty.Seasons = [];
        var record = new SeasonPassEntity { Seasons = [new(15) { Point = 84 }] };
        Resolve(record, now);
        var rules = SeasonPassFeature.Config.ReadBuiltIn();
        foreach (var cycle in new[] { later, empty, null })
        {
            var hers = Assert.Single(SeasonCalendar.GetRelevantSeasons(rules, cycle, record, now));
            Assert.Equal((15, Start(15), Start(16) - 3_600_000), (hers.ID, hers.StartTime, hers.EndTime));
            Assert.Empty(SeasonCalendar.GetRelevantSeasons(rules, cycle, new(), now));
        }
    }

    /// <summary>Earlier versions began it where the calendar had no turn.</summary>
    [Fact]
    public void ASeasonUntil2100PaysAndMakesRoom()
    {
        var (endless, now) = (new SeasonPassItemEntity(1) { Point = 9 }, Start(15) + Day);
        endless.SetDatesAndContent(Start(1), DateUtils.ToUnixMilliseconds(new DateTime(2100, 1, 1)), "odd");
        var seasons = Resolve(new() { Seasons = [endless] }, now);
        Assert.Equal([1, 15, 16], seasons.Select(season => season.ID));
        Assert.InRange(seasons[0].EndTime, Start(1), now);
    }

    private static List<SeasonPassConfigItem> Resolve(SeasonPassEntity record, long now, int days = 28) =>
        SeasonCalendar.GetRelevantSeasons(
            new()
            {
                SeasonPasses =
                [
                    new()
                    {
                        ID = 1,
                        Enabled = true,
                        JsonData = Track(),
                    },
                ],
            },
            Cycle(days),
            record,
            now
        );

    private static SeasonalCycleConfig Cycle(int days = 28) =>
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

    private static long Start(int id) => DateUtils.ToUnixMilliseconds(new DateTime(2025, 1, 13, 8, 0, 0)) + (id - 1) * 28 * Day;

    internal static SeasonPassPhaseData Phase(int id, int points) =>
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
                        SetId = 62,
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
                        SetId = 61,
                        Level = 1,
                        Quantity = 10,
                    },
                ],
                UnlimitedEnergy = new() { Level = 1 },
            },
        };
}
