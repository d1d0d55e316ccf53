/*
 * Checks the rules of a season on the saved record alone, without running a game: which rewards
 * can be claimed, what a pass changes, and how a record goes on when the track's configuration has
 * changed. The tests set points on a record, join it to a track through Resume and then read the
 * record, the season or the track, as Resume may change the record and the track it is given.
 * Several pass the record through JSON first, as a saved game would.
 */
using PassType = RibbonRoom.ShopSeasonPassPackage.SeasonPassPackageType;

namespace Tests.SeasonPassTests;

/// <summary>What the player's record of a season allows her to take.</summary>
public class SeasonRecordTests
{
    private readonly SeasonPassJsonData _track = SeasonRulesTests.Track();
    private readonly SeasonPassItemEntity _record = new(15);

    /// <summary>
    /// Builds a new season over the same record and track at each reading, so a test that needs one
    /// lasting season keeps it in a variable.
    /// </summary>
    private Season Season => Resume(_record, _track);

    [Fact]
    public void ThePresentsOfFullPhasesWaitAndTheFreePhaseComesLast()
    {
        _record.Point = 99;
        var season = Season;
        Assert.Equal([0], Ids(season.ClaimableRewards));
        // 99 + 151 makes 250, which exactly fills the phases of 100 and 150 points.
        season.AddPoints(151);
        Assert.Equal([1, 2, 0], Ids(season.ClaimableRewards));
        _record.TryMarkAsClaimed(1, isPaid: false);
        Assert.Equal([2, 0], Ids(season.ClaimableRewards));

        _record.SetPass(PassType.GoldPass);
        // Paid rewards bear the phase number plus 100. The paid one of phase 0 is missing because
        // setting a pass marks it as claimed.
        Assert.Equal([101, 2, 102, 0], Ids(season.ClaimableRewards));
        Assert.Equal(4, season.ClaimableRewardCount);
    }

    /// <summary>Earlier versions kept points apart until she came home.</summary>
    [Fact]
    public void PointsThatWaitedInAnOlderRecordCountOnce()
    {
        (_record.Point, _record.WaitingPoint, _record.WaitingPopupPoint) = (90, 30, 30);
        // Both seasons are built before the first check. The first adds the waiting 30 to 90; if
        // the second did so again, the record would hold 150.
        foreach (var season in new[] { Season, Season })
            Assert.Equal((120, 2, 30), (_record.Point, season.CurrentPhase, _record.WaitingPopupPoint));
    }

    /// <summary>Phases of 100, 150 and 200 points become seven times as dear, and a fourth joins them.</summary>
    [Theory]
    [InlineData(99, 1, 99, 100, 1050)]
    [InlineData(120, 2, 20, 150, 1400)]
    [InlineData(449, 3, 199, 200, 2100)]
    [InlineData(560, 5, 10, 100, 100)]
    public void TheStepUnderWayKeepsItsNumbersAndTheNextTakesTheNew(int points, int phase, int inPhase, int whole, int next)
    {
        _record.Point = points;
        // Stores the old steps in the record; the round trip through JSON then shows that they
        // survive saving.
        Resume(_record, _track);
        var saved = JsonConvert.DeserializeObject<SeasonPassItemEntity>(JsonConvert.SerializeObject(_record))!;
        var today = SeasonRulesTests.Track();
        today.Phases.Add(SeasonRulesTests.Phase(4, 300));
        today.Phases.ForEach(each => (each.TotalPoint, each.Reward!.Items[0].Quantity) = (each.TotalPoint * 7, 1000));
        today.BonusBankPerPhasePoint = 700;

        var season = Resume(saved, today);

        // With 120 points, 20 lie in the second phase, which still takes 150, while the third now
        // takes 200 * 7 = 1400. With 560, the phases use 450 and one further step 100, so 10 lie
        // in step 5; there the next step keeps its 100 too.
        Assert.Equal(
            (points, phase, inPhase, whole, next),
            (
                saved.Point,
                saved.Phase,
                today.GetPointsIntoPhase(points),
                today.GetPhaseData(phase)!.TotalPoint,
                today.GetPhaseData(phase + 1)!.TotalPoint
            )
        );
        // The quantity 1000 marks today's rewards, so none of them may stand in for a reward
        // already earned.
        Assert.All(season.ClaimableRewards, prize => Assert.NotEqual(1000, prize.Items[0].Quantity));
    }

    /// <summary>A pass has promised them.</summary>
    [Fact]
    public void StepsThatOthersLackByNowStayOnHerTrack()
    {
        _record.Point = 120;
        Resume(_record, _track);
        var saved = JsonConvert.DeserializeObject<SeasonPassItemEntity>(JsonConvert.SerializeObject(_record))!;
        // The second start shows that the first did not overwrite the saved steps with the shorter
        // track.
        for (var starts = 0; starts < 2; starts++)
        {
            var today = SeasonRulesTests.Track();
            today.Phases.RemoveRange(1, 2);
            Resume(saved, today);
            Assert.Equal([1, 2, 3], today.Phases.Select(phase => phase.PhaseID));
        }
    }

    /// <summary>Records did not always keep their steps. The first took 5 points, and each 5 more than the one before.</summary>
    [Theory]
    [InlineData(385, 12, 12, 55)]
    [InlineData(385, 4, 4, 85)]
    [InlineData(385, 35, 4, 85)]
    public void AnOlderRecordGoesOnWithTheFirstStepsWhereItsPointsBearThemOut(int points, int saved, int phase, int inPhase)
    {
        var today = new SeasonPassJsonData { Phases = [.. Enumerable.Range(1, 15).Select(id => SeasonRulesTests.Phase(id, 100))] };
        (_record.Point, _record.Phase) = (points, saved);
        // Eleven old steps take 330 points, so 385 leaves 55 in the twelfth, which takes 60: the
        // saved phase fits. For phases 4 and 35 the old steps do not fit, so today's 100 each
        // apply, leaving 85 in the fourth.
        Resume(_record, today);
        Assert.Equal(
            (points, phase, inPhase, 100),
            (_record.Point, _record.Phase, today.GetPointsIntoPhase(points), today.Phases[12].TotalPoint)
        );
    }

    [Fact]
    public void APassNeverStepsDown()
    {
        _record.SetPass(PassType.SuperPass);
        Assert.True(_record.IsPaidAnimationWaiting && _record.IsRewardClaimed(0, isPaid: true));
        _record.IsPaidAnimationWaiting = false;
        // The lesser pass changes nothing: the super pass stays, the animation does not wait again
        // and phase 0 is not claimed twice. Only None, below, takes everything back.
        _record.SetPass(PassType.GoldPass);
        Assert.True(_record is { IsPaid: true, IsPaidSuper: true, IsPaidAnimationWaiting: false });
        Assert.Single(_record.ClaimedPaidPhases!);
        _record.SetPass(PassType.None);
        Assert.False(_record.IsPaid || _record.IsPaidSuper || _record.IsRewardClaimed(0, isPaid: true));
    }

    [Fact]
    public void TheSameThingsStandTogetherInAList()
    {
        var list = _track.Phases.SelectMany(phase => new[] { phase.Reward!, phase.PaidReward! }).GetValidEntries().MergeEqualEntries();
        Assert.Equal((9, 30), (list[0].Amount, list[1].Amount));
        // Merging must add up in entries of its own; the track's reward keeps its quantity.
        Assert.Equal(2, _track.Phases[0].Reward!.Items[0].Quantity);
    }

    /// <summary>
    /// Building the season is not enough: RestoreSavedPhases brings the record's steps into the
    /// given rules, which the tests read afterwards.
    /// </summary>
    private static Season Resume(SeasonPassItemEntity record, SeasonPassJsonData rules)
    {
        var season = new Season(new() { JsonData = rules }, new(), record);
        season.RestoreSavedPhases();
        return season;
    }

    private static int[] Ids(IEnumerable<EndlessTreasureOfferData> rewards) => [.. rewards.Select(reward => reward.Id)];
}
