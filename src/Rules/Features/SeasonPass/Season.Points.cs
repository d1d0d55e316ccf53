namespace RibbonRoom;

// The player's points and phases. Phases that the player has begun don't change with the configuration.
public sealed partial class Season
{
    /// <summary>Used for old saves without phases, where the first phase required 5 points, the second 10, and so on.</summary>
    private const int LegacyPointsPerPhase = 5;

    public int CurrentPhaseNumber => TrackConfig.GetPhaseNumberAtPoints(saved.Point);

    public bool AreAllRewardsEarned => AreAllRewardsEarnedAtPoints(saved.Point);

    /// <summary>True if the player can earn points, which requires that the season was opened.</summary>
    public bool CanGainPoints => !HasSeasonEnded && saved.IsOpenedBefore && !AreAllRewardsEarned;

    /// <summary>The factor by which the season points of every task are multiplied.</summary>
    public float PointMultiplier => TrackConfig.DefaultPointMultiplier * (saved.IsPaidSuper ? TrackConfig.SuperPointMultiplier : 1);

    public bool AreAllRewardsEarnedAtPoints(int seasonPoints) =>
        HasPaidRewards ? TrackConfig.IsBonusBankFull(seasonPoints) : TrackConfig.AreAllPhasesCompleted(seasonPoints);

    public void AddSeasonPoints(int points)
    {
        saved.Point += points;
        saved.WaitingPopupPoint += points;
        SavePhases();
    }

    /// <summary>Replaces the configured phases with those that the player has already begun.</summary>
    public void RestoreSavedPhases()
    {
        // Earlier versions saved new points separately.
        saved.Point += saved.WaitingPoint;
        saved.WaitingPoint = 0;
        if (saved.BegunPhases == null)
            RestoreLegacyPointsPerPhase();
        else if (saved.BegunPhases.Count > 0)
            RestoreBegunPhases(freePhase: saved.BegunPhases[0], begunPhases: saved.BegunPhases[1..]);
        SavePhases();
    }

    private void RestoreBegunPhases(SeasonTrackPhaseConfig freePhase, List<SeasonTrackPhaseConfig> begunPhases)
    {
        TrackConfig.FreePhase = freePhase;
        bool isBankBegun = saved.BegunBankPerPhasePoint > 0;
        if (isBankBegun)
        {
            TrackConfig.Phases = begunPhases;
            TrackConfig.BonusBankTotalGem = saved.BegunBankTotalGem;
            TrackConfig.BonusBankPerPhasePoint = saved.BegunBankPerPhasePoint;
            TrackConfig.BonusBankPhaseGainedGem = saved.BegunBankPhaseGainedGem;
            return;
        }
        var configuredPhasesAhead = TrackConfig.Phases.Skip(begunPhases.Count).ToList();
        var phasesMissingInConfig = (saved.PhasesAhead ?? []).Skip(configuredPhasesAhead.Count);
        TrackConfig.Phases = [.. begunPhases, .. configuredPhasesAhead, .. phasesMissingInConfig];
    }

    /// <summary>Sets the player's points to the start of the saved phase after the configuration has changed.</summary>
    public void ResetPointsToPhaseStart()
    {
        saved.Phase = Math.Min(saved.Phase, TrackConfig.Phases.Count);
        saved.Point = TrackConfig.GetPointsAtPhaseStart(saved.Phase);
        saved.WaitingPopupPoint = 0;
    }

    private void SavePhases()
    {
        saved.Phase = CurrentPhaseNumber;
        saved.IsBonusBankFull = AreAllRewardsEarned;
        if (!saved.HasPlayerStartedSeason())
            return;
        SaveBegunPhases();
        bool isBankReached = saved.Phase > TrackConfig.Phases.Count;
        bool isBankSaved = saved.BegunBankPerPhasePoint != 0;
        if (isBankReached && !isBankSaved)
            SaveBonusBankSettings();
    }

    private void SaveBegunPhases()
    {
        const int freePhaseCount = 1;
        saved.BegunPhases ??= [TrackConfig.FreePhase];
        int savedPhaseCount = saved.BegunPhases.Count - freePhaseCount;
        var newlyBegunPhases = TrackConfig.Phases.Take(saved.Phase).Skip(savedPhaseCount);
        saved.BegunPhases.AddRange(newlyBegunPhases);
        saved.PhasesAhead = [.. TrackConfig.Phases.Skip(saved.BegunPhases.Count - freePhaseCount)];
    }

    private void SaveBonusBankSettings()
    {
        saved.BegunBankTotalGem = TrackConfig.BonusBankTotalGem;
        saved.BegunBankPerPhasePoint = TrackConfig.BonusBankPerPhasePoint;
        saved.BegunBankPhaseGainedGem = TrackConfig.BonusBankPhaseGainedGem;
    }

    /// <summary>
    /// Old saves contain the player's phase, but not the points that each phase required at that time. If the saved phase only fits the
    /// player's points with the old requirements, these are restored for all phases up to it.
    /// </summary>
    private void RestoreLegacyPointsPerPhase()
    {
        if (saved.Phase <= CurrentPhaseNumber)
            return;
        var configuredPoints = TrackConfig.Phases.ConvertAll(phase => phase.TotalPoint);
        TrackConfig.Phases.ForEach(phase => phase.TotalPoint = LegacyPointsPerPhase * phase.PhaseID);
        bool wasPlayedByLegacyPoints = CurrentPhaseNumber == saved.Phase;
        int legacyPhaseCount = wasPlayedByLegacyPoints ? saved.Phase : 0;
        for (int i = legacyPhaseCount; i < configuredPoints.Count; i++)
            TrackConfig.Phases[i].TotalPoint = configuredPoints[i];
    }
}
