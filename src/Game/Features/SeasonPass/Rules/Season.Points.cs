namespace RibbonRoom;

// How far the player has come. New numbers begin with the next step: those up to the one under way stay as she came to know them.
public sealed partial class Season
{
    /// <summary>What a step took, times its number, when the record did not keep its steps yet.</summary>
    private const int LegacyPointsPerPhase = 5;

    /// <summary>The step under way.</summary>
    public int CurrentPhase => TrackConfig.GetPhaseAtPoints(saved.Point);

    /// <summary>Whether there is nothing left to earn.</summary>
    public bool IsEverythingEarned => IsEverythingEarnedAtPoints(saved.Point);

    /// <summary>Points count only for a player who has seen what they are for.</summary>
    public bool CanGainPoints => !IsOver && saved.IsOpenedBefore && !IsEverythingEarned;

    /// <summary>For every task.</summary>
    public float PointMultiplier => TrackConfig.DefaultPointMultiplier * (saved.IsPaidSuper ? TrackConfig.SuperPointMultiplier : 1);

    public bool IsEverythingEarnedAtPoints(int points) =>
        HasPaidRewards ? TrackConfig.IsBankFull(points) : TrackConfig.AreAllPhasesCompleted(points);

    public void AddPoints(int count)
    {
        saved.Point += count;
        saved.WaitingPopupPoint += count;
        SavePhases();
    }

    /// <summary>The player goes on where she was: what she has begun takes the place of what the season would ask today.</summary>
    public void RestoreSavedPhases()
    {
        // Earlier versions kept them apart until she came home.
        saved.Point += saved.WaitingPoint;
        saved.WaitingPoint = 0;
        if (saved.BegunPhases == null)
            RestoreLegacyPhases();
        else if (saved.BegunPhases.Count > 0)
            RestoreBegunPhases(freePhase: saved.BegunPhases[0], begunPhases: saved.BegunPhases[1..]);
        SavePhases();
    }

    private void RestoreBegunPhases(SeasonPassPhaseData freePhase, List<SeasonPassPhaseData> begunPhases)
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

    /// <summary>Under other numbers she keeps the step that she has reached.</summary>
    public void ResetPointsToPhaseStart()
    {
        saved.Phase = Math.Min(saved.Phase, TrackConfig.Phases.Count);
        saved.Point = TrackConfig.GetPointsAtPhaseStart(saved.Phase);
        saved.WaitingPopupPoint = 0;
    }

    private void SavePhases()
    {
        saved.Phase = CurrentPhase;
        saved.IsBonusBankFull = IsEverythingEarned;
        if (!saved.HasAnyProgress())
            return;
        saved.BegunPhases ??= [TrackConfig.FreePhase];
        int savedPhaseCount = saved.BegunPhases.Count - 1;
        saved.BegunPhases.AddRange(TrackConfig.Phases.Take(saved.Phase).Skip(savedPhaseCount));
        saved.PhasesAhead = [.. TrackConfig.Phases.Skip(saved.BegunPhases.Count - 1)];
        bool hasJustReachedBank = saved.Phase > TrackConfig.Phases.Count && saved.BegunBankPerPhasePoint == 0;
        if (!hasJustReachedBank)
            return;
        saved.BegunBankTotalGem = TrackConfig.BonusBankTotalGem;
        saved.BegunBankPerPhasePoint = TrackConfig.BonusBankPerPhasePoint;
        saved.BegunBankPhaseGainedGem = TrackConfig.BonusBankPhaseGainedGem;
    }

    /// <summary>Where the player's points reach her step only by the first numbers, those are what she played by.</summary>
    private void RestoreLegacyPhases()
    {
        if (saved.Phase <= CurrentPhase)
            return;
        var configuredPoints = TrackConfig.Phases.ConvertAll(phase => phase.TotalPoint);
        TrackConfig.Phases.ForEach(phase => phase.TotalPoint = LegacyPointsPerPhase * phase.PhaseID);
        bool wasPlayedByLegacyPoints = CurrentPhase == saved.Phase;
        int legacyPhaseCount = wasPlayedByLegacyPoints ? saved.Phase : 0;
        for (int i = legacyPhaseCount; i < configuredPoints.Count; i++)
            TrackConfig.Phases[i].TotalPoint = configuredPoints[i];
    }
}
