using PassType = RibbonRoom.ShopSeasonPassPackage.SeasonPassPackageType;

namespace Tests.SeasonPassTests;

/// <summary>
/// The saved progress of a season, which is played with the track of <see cref="SeasonRulesTests.CreateTrack"/>: three phases of 100, 150 and 200
/// points. The reward of a phase has the phase's number as its id, and 100 more on the paid track.
/// </summary>
public class SeasonSaveTests
{
    private readonly SeasonPassJsonData _track = SeasonRulesTests.CreateTrack();
    private readonly SeasonPassItemEntity _saved = new(15);

    private Season Season => ResumeSeason(_saved, _track);

    [Fact]
    public void ClaimableRewardsAreListedByPhaseWithTheFreePhaseLast()
    {
        _saved.Point = 99;
        var season = Season;
        Assert.Equal([0], GetRewardIds(season.ClaimableRewards));
        // 250 points fill the first two phases.
        season.AddPoints(250 - 99);
        Assert.Equal([1, 2, 0], GetRewardIds(season.ClaimableRewards));
        _saved.TryMarkRewardAsClaimed(1, isPaid: false);
        Assert.Equal([2, 0], GetRewardIds(season.ClaimableRewards));

        _saved.SetPassType(PassType.GoldPass);
        Assert.Equal([101, 2, 102, 0], GetRewardIds(season.ClaimableRewards));
        Assert.Equal(4, season.ClaimableRewardCount);
    }

    /// <summary>Older versions added points only when the player returned to the home screen.</summary>
    [Fact]
    public void WaitingPointsOfAnOlderSaveAreAddedOnce()
    {
        (_saved.Point, _saved.WaitingPoint, _saved.WaitingPopupPoint) = (90, 30, 30);
        // Each use of the property starts the season from the save again.
        foreach (var season in new[] { Season, Season })
        {
            Assert.Equal(90 + 30, _saved.Point);
            Assert.Equal(2, season.CurrentPhase);
            Assert.Equal(30, _saved.WaitingPopupPoint);
        }
    }

    /// <summary>The new config multiplies the points of each phase by seven and adds a fourth phase of 300.</summary>
    [Theory]
    [InlineData(99, 1, 99, 100, 7 * 150)]
    [InlineData(120, 2, 20, 150, 7 * 200)]
    [InlineData(449, 3, 199, 200, 7 * 300)]
    // All phases are full, and the bank's phases of 100 points have begun.
    [InlineData(560, 5, 10, 100, 100)]
    public void AConfigChangeAffectsOnlyThePhasesAfterTheCurrentOne(
        int points,
        int phase,
        int pointsInPhase,
        int neededPoints,
        int neededPointsOfNextPhase
    )
    {
        _saved.Point = points;
        ResumeSeason(_saved, _track);
        var saved = JsonConvert.DeserializeObject<SeasonPassItemEntity>(JsonConvert.SerializeObject(_saved))!;
        var newTrack = SeasonRulesTests.CreateTrack();
        newTrack.Phases.Add(SeasonRulesTests.CreatePhase(4, 300));
        const int NewRewardAmount = 1000;
        newTrack.Phases.ForEach(each => (each.TotalPoint, each.Reward!.Items[0].Quantity) = (each.TotalPoint * 7, NewRewardAmount));
        newTrack.BonusBankPerPhasePoint = 700;

        var season = ResumeSeason(saved, newTrack);

        Assert.Equal((points, phase), (saved.Point, saved.Phase));
        Assert.Equal(pointsInPhase, newTrack.GetPointsIntoPhase(points));
        Assert.Equal(neededPoints, newTrack.GetPhaseData(phase)!.TotalPoint);
        Assert.Equal(neededPointsOfNextPhase, newTrack.GetPhaseData(phase + 1)!.TotalPoint);
        Assert.All(season.ClaimableRewards, reward => Assert.NotEqual(NewRewardAmount, reward.Items[0].Quantity));
    }

    /// <summary>A player who bought the pass was promised the rewards of all its phases.</summary>
    [Fact]
    public void PhasesRemovedFromTheConfigStayInARunningSeason()
    {
        _saved.Point = 120;
        ResumeSeason(_saved, _track);
        var saved = JsonConvert.DeserializeObject<SeasonPassItemEntity>(JsonConvert.SerializeObject(_saved))!;
        for (var starts = 0; starts < 2; starts++)
        {
            var newTrack = SeasonRulesTests.CreateTrack();
            newTrack.Phases.RemoveRange(1, 2);
            ResumeSeason(saved, newTrack);
            Assert.Equal([1, 2, 3], newTrack.Phases.Select(phase => phase.PhaseID));
        }
    }

    /// <summary>
    /// The saves of older versions do not contain the phases. In the original config the first phase took 5 points, and each later one 5 more
    /// than the previous one. In the new config each takes 100.
    /// </summary>
    [Theory]
    // 5 + 10 + ... + 55 = 330 points fill the first eleven original phases.
    [InlineData(385, 12, 12, 385 - 330)]
    [InlineData(385, 4, 4, 385 - 300)]
    // 385 points cannot have filled 34 phases, so the new config applies.
    [InlineData(385, 35, 4, 385 - 300)]
    public void AnOlderSaveUsesTheOriginalPhasesIfItsPointsMatchThem(int points, int savedPhase, int phase, int pointsInPhase)
    {
        var newTrack = new SeasonPassJsonData { Phases = [.. Enumerable.Range(1, 15).Select(id => SeasonRulesTests.CreatePhase(id, 100))] };
        (_saved.Point, _saved.Phase) = (points, savedPhase);
        ResumeSeason(_saved, newTrack);
        Assert.Equal((points, phase), (_saved.Point, _saved.Phase));
        Assert.Equal(pointsInPhase, newTrack.GetPointsIntoPhase(points));
        Assert.Equal(100, newTrack.Phases[12].TotalPoint);
    }

    [Fact]
    public void SettingTheGoldPassDoesNotReplaceTheSuperPass()
    {
        _saved.SetPassType(PassType.SuperPass);
        Assert.True(_saved.IsPaidAnimationWaiting);
        Assert.True(_saved.IsRewardClaimed(0, isPaid: true));
        _saved.IsPaidAnimationWaiting = false;
        _saved.SetPassType(PassType.GoldPass);
        Assert.True(_saved is { IsPaid: true, IsPaidSuper: true, IsPaidAnimationWaiting: false });
        Assert.Single(_saved.ClaimedPaidPhases!);
    }

    [Fact]
    public void RemovingThePassResetsEverythingThatItUnlocked()
    {
        _saved.SetPassType(PassType.SuperPass);
        _saved.SetPassType(PassType.None);
        Assert.False(_saved.IsPaid);
        Assert.False(_saved.IsPaidSuper);
        Assert.False(_saved.IsRewardClaimed(0, isPaid: true));
    }

    [Fact]
    public void EqualRewardsAreMergedIntoOneEntry()
    {
        var list = _track.Phases.SelectMany(phase => new[] { phase.Reward!, phase.PaidReward! }).GetValidEntries().MergeEqualEntries();
        // The three phases give 2, 3 and 4 gems on the free track, and 10 energy each on the paid track.
        Assert.Equal(2 + 3 + 4, list[0].Amount);
        Assert.Equal(3 * 10, list[1].Amount);
        // The config itself is unchanged.
        Assert.Equal(2, _track.Phases[0].Reward!.Items[0].Quantity);
    }

    private static Season ResumeSeason(SeasonPassItemEntity save, SeasonPassJsonData rules)
    {
        var season = new Season(new() { JsonData = rules }, new(), save);
        season.RestoreSavedPhases();
        return season;
    }

    private static int[] GetRewardIds(IEnumerable<EndlessTreasureOfferData> rewards) => [.. rewards.Select(reward => reward.Id)];
}
