using PassType = RibbonRoom.ShopSeasonPassPackage.SeasonPassPackageType;

namespace Tests.SeasonPassTests;

/// <summary>
/// The saved progress of a season with the track of <see cref="SeasonRulesTests.CreateTrack"/>. The reward of a phase has the phase's
/// number as its id, and 100 more on the paid track.
/// </summary>
public class SeasonSaveTests
{
    private readonly SeasonTrackConfig _track = SeasonRulesTests.CreateTrack();
    private readonly SavedSeasonEntity _savedSeason = new(15);

    private Season Season => ResumeSeason(_savedSeason, _track);

    private const int FreePhaseId = 0,
        PaidRewardIdOffset = 100;

    private const int PointsForTwoPhases = 100 + 150;

    [Fact]
    public void ClaimableRewardsAreListedByPhaseWithTheFreePhaseLast()
    {
        const int PointsBeforeFirstPhaseIsFull = 99;
        _savedSeason.Point = PointsBeforeFirstPhaseIsFull;
        var season = Season;
        Assert.Equal([FreePhaseId], GetRewardIds(season.ClaimableRewards));
        season.AddSeasonPoints(PointsForTwoPhases - PointsBeforeFirstPhaseIsFull);
        Assert.Equal([1, 2, FreePhaseId], GetRewardIds(season.ClaimableRewards));
    }

    [Fact]
    public void AClaimedRewardIsNoLongerClaimable()
    {
        _savedSeason.Point = PointsForTwoPhases;
        var season = Season;
        _savedSeason.TryMarkRewardAsClaimed(1, isPaidPassReward: false);
        Assert.Equal([2, FreePhaseId], GetRewardIds(season.ClaimableRewards));
    }

    [Fact]
    public void ThePassAddsThePaidRewardsOfFullPhasesToTheClaimableRewards()
    {
        _savedSeason.Point = PointsForTwoPhases;
        var season = Season;
        _savedSeason.TryMarkRewardAsClaimed(1, isPaidPassReward: false);
        _savedSeason.SetPassType(PassType.GoldPass);
        Assert.Equal([PaidRewardIdOffset + 1, 2, PaidRewardIdOffset + 2, FreePhaseId], GetRewardIds(season.ClaimableRewards));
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

    private const int PointsInBank = 100 + 10;

    [Theory]
    [InlineData(99, 1, 99)]
    [InlineData(100 + 20, 2, 20)]
    [InlineData(100 + 150 + 199, 3, 199)]
    [InlineData(100 + 150 + 200 + PointsInBank, 5, 10)]
    public void AConfigChangeKeepsThePointsAndThePhaseOfThePlayer(int points, int currentPhase, int pointsInPhase)
    {
        var (_, newTrack, saved) = ResumeWithChangedTrack(points);
        Assert.Equal(points, saved.Point);
        Assert.Equal(currentPhase, saved.Phase);
        Assert.Equal(pointsInPhase, newTrack.GetPointsWithinPhase(points));
    }

    [Theory]
    [InlineData(99, 100, 7 * 150)]
    [InlineData(100 + 20, 150, 7 * 200)]
    [InlineData(100 + 150 + 199, 200, 7 * 300)]
    [InlineData(100 + 150 + 200 + PointsInBank, 100, 100)]
    public void AConfigChangeAffectsOnlyThePhasesAfterTheCurrentOne(int points, int sizeOfCurrentPhase, int sizeOfNextPhase)
    {
        var (_, newTrack, saved) = ResumeWithChangedTrack(points);
        Assert.Equal(sizeOfCurrentPhase, newTrack.GetPhaseData(saved.Phase)!.TotalPoint);
        Assert.Equal(sizeOfNextPhase, newTrack.GetPhaseData(saved.Phase + 1)!.TotalPoint);
    }

    [Theory]
    [InlineData(99)]
    [InlineData(100 + 20)]
    [InlineData(100 + 150 + 199)]
    [InlineData(100 + 150 + 200 + PointsInBank)]
    public void RewardsEarnedBeforeAConfigChangeKeepTheirAmounts(int points)
    {
        var (season, _, _) = ResumeWithChangedTrack(points);
        Assert.All(season.ClaimableRewards, reward => Assert.NotEqual(NewRewardAmount, reward.Items[0].Quantity));
    }

    private const int NewRewardAmount = 1000;

    /// <summary>
    /// In the new config, each phase takes seven times its points, there is a fourth phase of 300, and all rewards are larger.
    /// </summary>
    private (Season Season, SeasonTrackConfig NewTrack, SavedSeasonEntity Saved) ResumeWithChangedTrack(int points)
    {
        _savedSeason.Point = points;
        ResumeSeason(_savedSeason, _track);
        var saved = SaveAndLoad(_savedSeason);

        var newTrack = SeasonRulesTests.CreateTrack();
        newTrack.Phases.Add(SeasonRulesTests.CreatePhase(4, 300));
        foreach (var phase in newTrack.Phases)
        {
            phase.TotalPoint *= 7;
            phase.Reward!.Items[0].Quantity = NewRewardAmount;
        }
        newTrack.BonusBankPerPhasePoint = 700;
        return (ResumeSeason(saved, newTrack), newTrack, saved);
    }

    /// <summary>A player who bought the pass was promised the rewards of all its phases.</summary>
    [Fact]
    public void PhasesRemovedFromTheConfigStayInARunningSeason()
    {
        const int PointsInSecondPhase = 100 + 20;
        _savedSeason.Point = PointsInSecondPhase;
        ResumeSeason(_savedSeason, _track);
        var saved = SaveAndLoad(_savedSeason);
        Assert.Equal([1, 2, 3], ResumeWithOnlyFirstPhaseAndGetPhases());

        Assert.Equal([1, 2, 3], ResumeWithOnlyFirstPhaseAndGetPhases());

        IEnumerable<int> ResumeWithOnlyFirstPhaseAndGetPhases()
        {
            var newTrack = SeasonRulesTests.CreateTrack();
            newTrack.Phases.RemoveAll(phase => phase.PhaseID is 2 or 3);
            ResumeSeason(saved, newTrack);
            return newTrack.Phases.Select(phase => phase.PhaseID);
        }
    }

    // 5 + 10 + ... + 55 points fill the first eleven original phases.
    private const int PointsForElevenPhasesOfOlderVersion = 330,
        PointsInOlderSave = PointsForElevenPhasesOfOlderVersion + 55;

    [Fact]
    public void AnOlderSaveKeepsItsPhaseIfItsPointsFitTheOriginalPhases()
    {
        var newTrack = ResumeOlderSaveAndGetTrack(savedPhase: 12);
        Assert.Equal(12, _savedSeason.Phase);
        Assert.Equal(PointsInOlderSave - PointsForElevenPhasesOfOlderVersion, newTrack.GetPointsWithinPhase(PointsInOlderSave));
    }

    [Theory]
    [InlineData(4)]
    [InlineData(35)]
    public void AnOlderSaveUsesTheNewPhasesIfItsPointsDoNotFitTheOriginalOnes(int savedPhase)
    {
        const int PointsOfThreeNewPhases = 300;
        var newTrack = ResumeOlderSaveAndGetTrack(savedPhase);
        Assert.Equal(4, _savedSeason.Phase);
        Assert.Equal(PointsInOlderSave - PointsOfThreeNewPhases, newTrack.GetPointsWithinPhase(PointsInOlderSave));
    }

    /// <summary>
    /// The saves of older versions do not contain the phases. Originally the first phase took 5 points, and each later one 5 more than the
    /// previous one.
    /// </summary>
    private SeasonTrackConfig ResumeOlderSaveAndGetTrack(int savedPhase)
    {
        const int PointsOfNewPhase = 100,
            PhaseThatHasNotBegun = 13;
        var newTrack = new SeasonTrackConfig
        {
            Phases = [.. Enumerable.Range(1, 15).Select(id => SeasonRulesTests.CreatePhase(id, PointsOfNewPhase))],
        };
        (_savedSeason.Point, _savedSeason.Phase) = (PointsInOlderSave, savedPhase);
        ResumeSeason(_savedSeason, newTrack);
        Assert.Equal(PointsInOlderSave, _savedSeason.Point);
        Assert.Equal(PointsOfNewPhase, newTrack.GetPhaseData(PhaseThatHasNotBegun)!.TotalPoint);
        return newTrack;
    }

    [Fact]
    public void SettingTheGoldPassDoesNotReplaceTheSuperPass()
    {
        _savedSeason.SetPassType(PassType.SuperPass);
        MarkAnimationOfSuperPassAsShown();
        _savedSeason.SetPassType(PassType.GoldPass);
        Assert.True(_savedSeason.IsPaid);
        Assert.True(_savedSeason.IsPaidSuper);
        Assert.False(_savedSeason.IsPaidAnimationWaiting);
        Assert.Single(_savedSeason.ClaimedPaidPhases!);

        void MarkAnimationOfSuperPassAsShown() => _savedSeason.IsPaidAnimationWaiting = false;
    }

    [Fact]
    public void ANewPassGrantsTheFreePhaseRewardBeforeItsAnimation()
    {
        _savedSeason.SetPassType(PassType.SuperPass);
        Assert.True(_savedSeason.IsPaidAnimationWaiting);
        Assert.True(_savedSeason.IsRewardClaimed(FreePhaseId, isPaidPassReward: true));
    }

    [Fact]
    public void RemovingThePassResetsEverythingThatItUnlocked()
    {
        _savedSeason.SetPassType(PassType.SuperPass);
        _savedSeason.SetPassType(PassType.None);
        Assert.False(_savedSeason.IsPaid);
        Assert.False(_savedSeason.IsPaidSuper);
        Assert.False(_savedSeason.IsRewardClaimed(FreePhaseId, isPaidPassReward: true));
    }

    [Fact]
    public void EqualRewardsOfSeveralPhasesAreMergedWithoutChangingTheConfig()
    {
        var rewards = _track.Phases.SelectMany(phase => new[] { phase.Reward!, phase.PaidReward! }).GetValidRewards().CombineEqualRewards();
        const int GemsOfFreeTrack = 2 + 3 + 4,
            EnergyOfPaidTrack = 3 * 10;
        Assert.Equal(GemsOfFreeTrack, rewards[0].Amount);
        Assert.Equal(EnergyOfPaidTrack, rewards[1].Amount);

        int gemsOfFirstPhase = _track.Phases[0].Reward!.Items[0].Quantity;
        const int ConfiguredGemsOfFirstPhase = 2;
        Assert.Equal(ConfiguredGemsOfFirstPhase, gemsOfFirstPhase);
    }

    private static Season ResumeSeason(SavedSeasonEntity save, SeasonTrackConfig track)
    {
        var season = new Season(new() { JsonData = track }, new(), save);
        season.RestoreSavedPhases();
        return season;
    }

    private static int[] GetRewardIds(IEnumerable<RewardBundleData> rewards) => [.. rewards.Select(reward => reward.Id)];

    private static SavedSeasonEntity SaveAndLoad(SavedSeasonEntity save) =>
        JsonConvert.DeserializeObject<SavedSeasonEntity>(JsonConvert.SerializeObject(save))!;
}
