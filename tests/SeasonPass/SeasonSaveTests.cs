using PassType = RibbonRoom.ShopSeasonPassPackage.SeasonPassPackageType;

namespace Tests.SeasonPassTests;

/// <summary>
/// The saved progress of a season, which is played with the track of <see cref="SeasonRulesTests.CreateTrack"/>: three phases of 100, 150 and 200
/// points. The reward of a phase has the phase's number as its id, and 100 more on the paid track.
/// </summary>
public class SeasonSaveTests
{
    private readonly SeasonTrackConfig _track = SeasonRulesTests.CreateTrack();
    private readonly SavedSeasonEntity _savedSeason = new(15);

    private Season Season => ResumeSeason(_savedSeason, _track);

    [Fact]
    public void ClaimableRewardsAreListedByPhaseWithTheFreePhaseLast()
    {
        const int FreePhase = 0,
            PaidTrack = 100;
        _savedSeason.Point = 99;
        var season = Season;
        Assert.Equal([FreePhase], GetRewardIds(season.ClaimableRewards));
        const int PointsOfTwoPhases = 100 + 150;
        season.AddSeasonPoints(PointsOfTwoPhases - 99);
        Assert.Equal([1, 2, FreePhase], GetRewardIds(season.ClaimableRewards));
        _savedSeason.TryMarkRewardAsClaimed(1, isPaid: false);
        Assert.Equal([2, FreePhase], GetRewardIds(season.ClaimableRewards));

        // The pass adds the paid rewards of the same phases.
        _savedSeason.SetPassType(PassType.GoldPass);
        Assert.Equal([PaidTrack + 1, 2, PaidTrack + 2, FreePhase], GetRewardIds(season.ClaimableRewards));
        Assert.Equal(4, season.ClaimableRewardCount);
    }

    /// <summary>Older versions added points only when the player returned to the home screen.</summary>
    [Fact]
    public void WaitingPointsOfAnOlderSaveAreAddedOnce()
    {
        const int OldPoints = 90,
            WaitingPoints = 30;
        (_savedSeason.Point, _savedSeason.WaitingPoint, _savedSeason.WaitingPopupPoint) = (OldPoints, WaitingPoints, WaitingPoints);
        // Each use of the property starts the season from the save again.
        foreach (var season in new[] { Season, Season })
        {
            Assert.Equal(OldPoints + WaitingPoints, _savedSeason.Point);
            Assert.Equal(2, season.CurrentPhaseNumber);
            Assert.Equal(WaitingPoints, _savedSeason.WaitingPopupPoint);
        }
    }

    /// <summary>The new config multiplies the points of each phase by seven and adds a fourth phase of 300.</summary>
    [Theory]
    [InlineData(99, 1, 99, 100, 7 * 150)]
    [InlineData(100 + 20, 2, 20, 150, 7 * 200)]
    [InlineData(100 + 150 + 199, 3, 199, 200, 7 * 300)]
    // All three phases are full. The bank's phases of 100 points follow.
    [InlineData(100 + 150 + 200 + 100 + 10, 5, 10, 100, 100)]
    public void AConfigChangeAffectsOnlyThePhasesAfterTheCurrentOne(
        int points,
        int currentPhase,
        int pointsInPhase,
        int pointsOfCurrentPhase,
        int pointsOfNextPhase
    )
    {
        _savedSeason.Point = points;
        ResumeSeason(_savedSeason, _track);

        var saved = SaveAndLoad(_savedSeason);
        var newTrack = SeasonRulesTests.CreateTrack();
        newTrack.Phases.Add(SeasonRulesTests.CreatePhase(4, 300));
        const int NewRewardAmount = 1000;
        newTrack.Phases.ForEach(each => (each.TotalPoint, each.Reward!.Items[0].Quantity) = (each.TotalPoint * 7, NewRewardAmount));
        newTrack.BonusBankPerPhasePoint = 700;
        var season = ResumeSeason(saved, newTrack);
        Assert.Equal(points, saved.Point);
        Assert.Equal(currentPhase, saved.Phase);
        Assert.Equal(pointsInPhase, newTrack.GetPointsWithinPhase(points));
        Assert.Equal(pointsOfCurrentPhase, newTrack.GetPhaseData(currentPhase)!.TotalPoint);
        Assert.Equal(pointsOfNextPhase, newTrack.GetPhaseData(currentPhase + 1)!.TotalPoint);
        // Rewards that were earned before the change keep their amounts.
        Assert.All(season.ClaimableRewards, reward => Assert.NotEqual(NewRewardAmount, reward.Items[0].Quantity));
    }

    /// <summary>A player who bought the pass was promised the rewards of all its phases.</summary>
    [Fact]
    public void PhasesRemovedFromTheConfigStayInARunningSeason()
    {
        _savedSeason.Point = 120;
        ResumeSeason(_savedSeason, _track);
        var saved = SaveAndLoad(_savedSeason);
        for (var starts = 0; starts < 2; starts++)
        {
            var newTrack = SeasonRulesTests.CreateTrack();
            newTrack.Phases.RemoveAll(phase => phase.PhaseID is 2 or 3);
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
    public void AnOlderSaveUsesTheOriginalPhasesIfItsPointsMatchThem(
        int points,
        int savedPhase,
        int expectedPhase,
        int expectedPointsInPhase
    )
    {
        var newTrack = new SeasonTrackConfig { Phases = [.. Enumerable.Range(1, 15).Select(id => SeasonRulesTests.CreatePhase(id, 100))] };
        (_savedSeason.Point, _savedSeason.Phase) = (points, savedPhase);
        ResumeSeason(_savedSeason, newTrack);
        Assert.Equal(points, _savedSeason.Point);
        Assert.Equal(expectedPhase, _savedSeason.Phase);
        Assert.Equal(expectedPointsInPhase, newTrack.GetPointsWithinPhase(points));
        // Phase 13 has not begun, so it follows the new config.
        Assert.Equal(100, newTrack.Phases[13 - 1].TotalPoint);
    }

    [Fact]
    public void SettingTheGoldPassDoesNotReplaceTheSuperPass()
    {
        _savedSeason.SetPassType(PassType.SuperPass);
        _savedSeason.IsPaidAnimationWaiting = false;
        _savedSeason.SetPassType(PassType.GoldPass);
        Assert.True(_savedSeason.IsPaid);
        Assert.True(_savedSeason.IsPaidSuper);
        Assert.False(_savedSeason.IsPaidAnimationWaiting);
        Assert.Single(_savedSeason.ClaimedPaidPhases!);
    }

    [Fact]
    public void ANewPassGrantsTheFreePhaseRewardBeforeItsAnimation()
    {
        const int FreePhase = 0;
        _savedSeason.SetPassType(PassType.SuperPass);
        Assert.True(_savedSeason.IsPaidAnimationWaiting);
        Assert.True(_savedSeason.IsRewardClaimed(FreePhase, isPaid: true));
    }

    [Fact]
    public void RemovingThePassResetsEverythingThatItUnlocked()
    {
        _savedSeason.SetPassType(PassType.SuperPass);
        _savedSeason.SetPassType(PassType.None);
        Assert.False(_savedSeason.IsPaid);
        Assert.False(_savedSeason.IsPaidSuper);
        Assert.False(_savedSeason.IsRewardClaimed(0, isPaid: true));
    }

    [Fact]
    public void EqualRewardsAreMergedIntoOneEntry()
    {
        var list = _track.Phases.SelectMany(phase => new[] { phase.Reward!, phase.PaidReward! }).GetValidRewards().CombineEqualRewards();
        // The three phases give 2, 3 and 4 gems on the free track, and 10 energy each on the paid track.
        Assert.Equal(2 + 3 + 4, list[0].Amount);
        Assert.Equal(3 * 10, list[1].Amount);
        // The config itself is unchanged.
        Assert.Equal(2, _track.Phases[0].Reward!.Items[0].Quantity);
    }

    private static Season ResumeSeason(SavedSeasonEntity save, SeasonTrackConfig rules)
    {
        var season = new Season(new() { JsonData = rules }, new(), save);
        season.RestoreSavedPhases();
        return season;
    }

    private static int[] GetRewardIds(IEnumerable<RewardBundleData> rewards) => [.. rewards.Select(reward => reward.Id)];

    private static SavedSeasonEntity SaveAndLoad(SavedSeasonEntity save) =>
        JsonConvert.DeserializeObject<SavedSeasonEntity>(JsonConvert.SerializeObject(save))!;
}
