/*
 * Checks how a season and its save work together: which rewards can be claimed, what a pass
 * unlocks, and how a running season survives a changed config. Each test prepares a
 * SavedSeasonEntity and passes it with a track to ResumeSeason, which restores the saved phases
 * and may modify both objects. Config tests resume once with the old track so that its phases
 * enter the save, send the save through JSON, and resume again with a different track. Tests of
 * older saves skip that first step, so their save holds points and a phase number but no phase
 * sizes.
 */
namespace Tests.SeasonPassTests;

/// <summary>The id of a reward is the number of its phase, plus 100 on the paid track.</summary>
public class SeasonSaveTests
{
    /// <summary>
    /// xUnit creates a new instance of the class for each test case, so tests may modify this track
    /// and the save below without affecting one another.
    /// </summary>
    private readonly SeasonTrackConfig _track = SeasonRulesTests.CreateTrack();
    private readonly SavedSeasonEntity _savedSeason = new(15);

    /// <summary>
    /// Each read builds a new Season over the same save and track and restores the phases again.
    /// Tests that need one continuous season therefore keep it in a local variable.
    /// </summary>
    private Season Season => ResumeSeason(_savedSeason, _track);

    private const int FreePhaseId = 0,
        PaidRewardIdOffset = 100;

    private const int Phase1Points = SeasonRulesTests.Phase1Points,
        Phase2Points = SeasonRulesTests.Phase2Points,
        Phase3Points = SeasonRulesTests.Phase3Points,
        PointsForTwoPhases = Phase1Points + Phase2Points;

    [Fact]
    public void ClaimableRewardsAreSortedByPhaseAndTheRewardOfTheFreePhaseIsLast()
    {
        const int PointsBeforeFirstPhaseIsFull = 99;
        _savedSeason.Point = PointsBeforeFirstPhaseIsFull;
        var season = Season;
        Assert.Equal([FreePhaseId], GetRewardIds(season.ClaimableRewards));
        // Adds 151 points to the 99, which gives 250: exactly enough to fill phases 1 and 2. The
        // free phase was claimable from the start, but moves behind them.
        season.AddSeasonPoints(PointsForTwoPhases - PointsBeforeFirstPhaseIsFull);
        Assert.Equal([1, 2, FreePhaseId], GetRewardIds(season.ClaimableRewards));
    }

    [Fact]
    public void AClaimedRewardIsNoLongerClaimable()
    {
        _savedSeason.Point = PointsForTwoPhases;
        var season = Season;
        // The reward is marked on the save after the season was created. The season must see this,
        // so its list of claimable rewards has to reflect the current state of the save.
        _savedSeason.TryMarkRewardAsClaimed(1, isPaidPassReward: false);
        Assert.Equal([2, FreePhaseId], GetRewardIds(season.ClaimableRewards));
    }

    [Fact]
    public void ThePassAddsThePaidRewardsOfFullPhasesToTheClaimableRewards()
    {
        _savedSeason.Point = PointsForTwoPhases;
        var season = Season;
        _savedSeason.TryMarkRewardAsClaimed(1, isPaidPassReward: false);
        _savedSeason.SetPassType(SeasonPassType.GoldPass);
        // Free and paid rewards alternate by phase. Reward 1 is missing because it was claimed,
        // and reward 100 because buying the pass already grants the paid reward of the free phase.
        Assert.Equal([PaidRewardIdOffset + 1, 2, PaidRewardIdOffset + 2, FreePhaseId], GetRewardIds(season.ClaimableRewards));
        Assert.Equal(4, season.ClaimableRewardCount);
    }

    /// <summary>Older versions added points only when the player returned to the home screen.</summary>
    [Fact]
    public void SeasonPointsNotYetAddedInAnOlderSaveAreAddedOnce()
    {
        const int OldPoints = 90,
            WaitingPoints = 30;
        (_savedSeason.Point, _savedSeason.WaitingPoint, _savedSeason.WaitingPopupPoint) = (OldPoints, WaitingPoints, WaitingPoints);
        // Each use of the property Season loads the save again.
        foreach (var season in new[] { Season, Season })
        {
            // The array reads Season twice before the loop body runs, so the save has been loaded
            // twice by now. The points must be 90 + 30 = 120, which is phase 2, and not 150.
            Assert.Equal(OldPoints + WaitingPoints, _savedSeason.Point);
            Assert.Equal(2, season.CurrentPhaseNumber);
            // The season's popup still has to show these points as new.
            Assert.Equal(WaitingPoints, _savedSeason.WaitingPopupPoint);
        }
    }

    private const int PointsForAllPhases = SeasonRulesTests.PointsForAllPhases,
        PointsPerBonusBankPhase = SeasonRulesTests.PointsPerBonusBankPhase;

    // In the new config, each phase takes seven times its points.
    private const int PhasePointsFactorInNewConfig = 7,
        PointsOfAddedPhase = 300;

    [Theory]
    [InlineData(99, 1, 99)]
    [InlineData(Phase1Points + 20, 2, 20)]
    [InlineData(PointsForTwoPhases + 199, 3, 199)]
    [InlineData(PointsForAllPhases + PointsPerBonusBankPhase + 10, 5, 10)]
    public void AConfigChangeKeepsThePointsAndThePhaseOfThePlayer(int points, int currentPhase, int pointsInPhase)
    {
        var (_, newTrack, saved) = ResumeWithNewConfig(points);
        Assert.Equal(points, saved.Point);
        // The last row has 450 + 100 + 10 = 560 points, which is bank phase 5 with 10 points. With
        // the enlarged phases of the new config, the same total would not even fill phase 1, which
        // takes 700.
        Assert.Equal(currentPhase, saved.Phase);
        Assert.Equal(pointsInPhase, newTrack.GetPointsWithinPhase(points));
    }

    [Theory]
    [InlineData(99, Phase1Points, PhasePointsFactorInNewConfig * Phase2Points)]
    [InlineData(Phase1Points + 20, Phase2Points, PhasePointsFactorInNewConfig * Phase3Points)]
    [InlineData(PointsForTwoPhases + 199, Phase3Points, PhasePointsFactorInNewConfig * PointsOfAddedPhase)]
    // Once the player has reached the bank, none of its phases changes.
    [InlineData(PointsForAllPhases + PointsPerBonusBankPhase + 10, PointsPerBonusBankPhase, PointsPerBonusBankPhase)]
    public void AConfigChangeAffectsOnlyThePhasesAfterTheCurrentOne(int points, int sizeOfCurrentPhase, int sizeOfNextPhase)
    {
        var (_, newTrack, saved) = ResumeWithNewConfig(points);
        Assert.Equal(sizeOfCurrentPhase, newTrack.GetPhaseData(saved.Phase)!.TotalPoint);
        // At 449 points phase 3 keeps its 200 points, while the added phase 4 comes with the new
        // size of 7 × 300 = 2100. At 560 points the bank has begun, so phases 5 and 6 both stay at
        // 100 and the new size of 700 is ignored.
        Assert.Equal(sizeOfNextPhase, newTrack.GetPhaseData(saved.Phase + 1)!.TotalPoint);
    }

    [Theory]
    [InlineData(99)]
    [InlineData(Phase1Points + 20)]
    [InlineData(PointsForTwoPhases + 199)]
    [InlineData(PointsForAllPhases + PointsPerBonusBankPhase + 10)]
    public void RewardsEarnedBeforeAConfigChangeKeepTheirAmounts(int points)
    {
        var (season, _, _) = ResumeWithNewConfig(points);
        // At 120 points the reward of phase 1 is claimable, and taking it from the new config
        // would give 1000 gems. At 99 points the list holds just the reward of the free phase,
        // which the new config leaves alone.
        Assert.All(season.ClaimableRewards, reward => Assert.NotEqual(NewRewardAmount, reward.Items[0].Quantity));
    }

    private const int NewRewardAmount = 1000;

    /// <summary>The new config has larger phases and rewards, and one more phase.</summary>
    private (Season Season, SeasonTrackConfig NewTrack, SavedSeasonEntity Saved) ResumeWithNewConfig(int points)
    {
        _savedSeason.Point = points;
        // The first resume writes the phases of the old config into the save. Without it the save
        // would look like an older one that lacks phase sizes.
        ResumeSeason(_savedSeason, _track);
        // The round trip through JSON proves that the phases survive as saved data and not merely
        // as references to objects of the old track.
        var saved = SaveAndLoad(_savedSeason);

        var newTrack = SeasonRulesTests.CreateTrack();
        newTrack.Phases.Add(SeasonRulesTests.CreatePhase(4, PointsOfAddedPhase));
        foreach (var phase in newTrack.Phases)
        {
            phase.TotalPoint *= PhasePointsFactorInNewConfig;
            phase.Reward!.Items[0].Quantity = NewRewardAmount;
        }
        newTrack.BonusBankPerPhasePoint *= PhasePointsFactorInNewConfig;
        // ResumeSeason changes newTrack and saved in place. The tuple holds the same objects, so
        // callers see the track after restoring and not the config as built above.
        return (ResumeSeason(saved, newTrack), newTrack, saved);
    }

    /// <summary>The player may have bought the pass for the rewards of these phases.</summary>
    [Fact]
    public void PhasesRemovedFromTheConfigStayInARunningSeason()
    {
        const int PointsInSecondPhase = Phase1Points + 20;
        _savedSeason.Point = PointsInSecondPhase;
        ResumeSeason(_savedSeason, _track);
        var saved = SaveAndLoad(_savedSeason);
        // With 120 points the player is in phase 2. Phase 3 has not begun, but it has to come back
        // as well.
        Assert.Equal([1, 2, 3], ResumeWithOnlyFirstPhaseAndGetPhases());

        // The first start with the new config has saved the phases again.
        Assert.Equal([1, 2, 3], ResumeWithOnlyFirstPhaseAndGetPhases());

        // Both calls resume the same save with a fresh track that lacks phases 2 and 3. If the
        // first call saved the shortened track, the second would return phase 1 alone.
        IEnumerable<int> ResumeWithOnlyFirstPhaseAndGetPhases()
        {
            var newTrack = SeasonRulesTests.CreateTrack();
            newTrack.Phases.RemoveAll(phase => phase.PhaseID is 2 or 3);
            ResumeSeason(saved, newTrack);
            return newTrack.Phases.Select(phase => phase.PhaseID);
        }
    }

    // Originally, phase 1 took 5 points, phase 2 took 10, and so on.
    private const int PointsForElevenPhasesOfOlderVersion = 330,
        PointsInOlderSave = PointsForElevenPhasesOfOlderVersion + 55;

    /// <summary>
    /// An older save does not contain how many points each phase took. If its points fit the original phases, these still apply.
    /// </summary>
    [Fact]
    public void AnOlderSaveKeepsItsPhaseIfItsPointsFitTheOriginalPhases()
    {
        const int OriginalPhaseAtThesePoints = 12;
        var newTrack = ResumeOlderSaveAndGetTrack(savedPhase: OriginalPhaseAtThesePoints);
        Assert.Equal(OriginalPhaseAtThesePoints, _savedSeason.Phase);
        // Phase n originally took 5 × n points, so eleven phases took 5 × 66 = 330. The 385 points
        // of the save are thus 55 into phase 12, which matches the saved number.
        Assert.Equal(PointsInOlderSave - PointsForElevenPhasesOfOlderVersion, newTrack.GetPointsWithinPhase(PointsInOlderSave));
    }

    /// <summary>The points of the save lead to phase 12 with the original phases, and to phase 4 with the new ones.</summary>
    [Theory]
    [InlineData(4)]
    [InlineData(35)]
    public void AnOlderSaveUsesTheNewPhasesIfItsPointsDoNotFitTheOriginalOnes(int savedPhase)
    {
        const int PointsOfThreeNewPhases = 300;
        var newTrack = ResumeOlderSaveAndGetTrack(savedPhase);
        // With new phases of 100 points, 385 points are 85 into phase 4. A saved 4 agrees with
        // that; a saved 35 fits neither set of phases and is corrected to 4.
        Assert.Equal(4, _savedSeason.Phase);
        Assert.Equal(PointsInOlderSave - PointsOfThreeNewPhases, newTrack.GetPointsWithinPhase(PointsInOlderSave));
    }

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
        // Holds in both cases: even if the original sizes apply up to phase 12, phase 13 takes its
        // 100 points from the new config.
        Assert.Equal(PointsOfNewPhase, newTrack.GetPhaseData(PhaseThatHasNotBegun)!.TotalPoint);
        return newTrack;
    }

    [Fact]
    public void SettingTheGoldPassAfterTheSuperPassChangesNothing()
    {
        _savedSeason.SetPassType(SeasonPassType.SuperPass);
        // The flag has to be cleared between the two purchases. Otherwise the assertion below
        // could not tell whether the gold pass had set it again.
        MarkAnimationOfSuperPassAsShown();
        _savedSeason.SetPassType(SeasonPassType.GoldPass);
        Assert.True(_savedSeason.IsPaid);
        Assert.True(_savedSeason.IsPaidSuper);
        Assert.False(_savedSeason.IsPaidAnimationWaiting);
        // Two passes grant the paid reward of the free phase only once.
        Assert.Single(_savedSeason.ClaimedPaidPhases!);

        void MarkAnimationOfSuperPassAsShown() => _savedSeason.IsPaidAnimationWaiting = false;
    }

    [Fact]
    public void BuyingAPassMakesItsAnimationDue()
    {
        _savedSeason.SetPassType(SeasonPassType.SuperPass);
        Assert.True(_savedSeason.IsPaidAnimationWaiting);
    }

    /// <summary>The free phase needs no points, so its paid reward is granted with the pass.</summary>
    [Fact]
    public void ANewPassGrantsThePaidRewardOfTheFreePhase()
    {
        _savedSeason.SetPassType(SeasonPassType.SuperPass);
        Assert.True(_savedSeason.IsRewardClaimed(FreePhaseId, isPaidPassReward: true));
    }

    [Fact]
    public void RemovingThePassResetsEverythingThatItUnlocked()
    {
        _savedSeason.SetPassType(SeasonPassType.SuperPass);
        _savedSeason.SetPassType(SeasonPassType.None);
        Assert.False(_savedSeason.IsPaid);
        Assert.False(_savedSeason.IsPaidSuper);
        // The paid reward of the free phase was granted together with the pass, so its claimed
        // mark has to go as well.
        Assert.False(_savedSeason.IsRewardClaimed(FreePhaseId, isPaidPassReward: true));
    }

    [Fact]
    public void EqualRewardsOfSeveralPhasesAreCombinedWithoutChangingTheConfig()
    {
        var rewards = _track.Phases.SelectMany(phase => new[] { phase.Reward!, phase.PaidReward! }).GetValidRewards().CombineEqualRewards();
        const int GemsOfFreeTrack = 2 + 3 + 4,
            EnergyOfPaidTrack = 3 * 10;
        // The free reward of each phase comes first in the sequence, so gems lead the combined
        // list. Their amounts are 2, 3 and 4, because CreatePhase gives one more than the phase
        // number.
        Assert.Equal(GemsOfFreeTrack, rewards[0].Amount);
        Assert.Equal(EnergyOfPaidTrack, rewards[1].Amount);

        int gemsOfFirstPhase = _track.Phases[0].Reward!.Items[0].Quantity;
        const int ConfiguredGemsOfFirstPhase = 2;
        // Guards against adding the sums into the items of the config: the first gem item would
        // then hold 9 instead of 2.
        Assert.Equal(ConfiguredGemsOfFirstPhase, gemsOfFirstPhase);
    }

    private static Season ResumeSeason(SavedSeasonEntity save, SeasonTrackConfig track)
    {
        var season = new Season(new() { JsonData = track }, new(), save);
        // Creating a Season does not restore the phases by itself here. This call brings track and
        // save into line, so it has to come before any assertion on either.
        season.RestoreSavedPhases();
        return season;
    }

    private static int[] GetRewardIds(IEnumerable<RewardBundleData> rewards) => [.. rewards.Select(reward => reward.Id)];

    private static SavedSeasonEntity SaveAndLoad(SavedSeasonEntity save) =>
        JsonConvert.DeserializeObject<SavedSeasonEntity>(JsonConvert.SerializeObject(save))!;
}
