namespace RibbonRoom;

// How far the player has come. New numbers begin with the next step: those up to the one under way stay as she came to know them.
public sealed partial class Season
{
    /// <summary>What a step took, times its number, when the record did not keep its steps yet.</summary>
    private const int LegacyPointsPerPhase = 5;

    /// <summary>The step under way.</summary>
    public int CurrentPhase => TrackConfig.GetPhaseAtPoints(record.Point);

    /// <summary>Whether there is nothing left to earn.</summary>
    public bool IsEverythingEarned => IsEverythingEarnedAtPoints(record.Point);

    /// <summary>Points count only for a player who has seen what they are for.</summary>
    public bool CanGainPoints => !IsOver && record.IsOpenedBefore && !IsEverythingEarned;

    /// <summary>For every task.</summary>
    public float PointMultiplier => TrackConfig.DefaultPointMultiplier * (record.IsPaidSuper ? TrackConfig.SuperPointMultiplier : 1);

    public bool IsEverythingEarnedAtPoints(int points) =>
        HasPaidRewards ? TrackConfig.IsBankFull(points) : TrackConfig.AreAllPhasesCompleted(points);

    public void AddPoints(int count)
    {
        record.Point += count;
        record.WaitingPopupPoint += count;
        SavePhases();
    }

    /// <summary>The player goes on where she was: what she has begun takes the place of what the season would ask today.</summary>
    public void RestoreSavedPhases()
    {
        // Earlier versions kept them apart until she came home.
        (record.Point, record.WaitingPoint) = (record.Point + record.WaitingPoint, 0);
        if (record.BegunPhases == null)
            RestoreLegacyPhases();
        else if (record.BegunPhases is [var free, .. var begun])
        {
            TrackConfig.FreePhase = free;
            bool isBankBegun = record.BegunBankPerPhasePoint > 0;
            var ahead = TrackConfig.Phases.Skip(begun.Count).ToList();
            TrackConfig.Phases = [.. begun, .. isBankBegun ? [] : ahead.Concat((record.PhasesAhead ?? []).Skip(ahead.Count))];
            if (isBankBegun)
                (TrackConfig.BonusBankTotalGem, TrackConfig.BonusBankPerPhasePoint, TrackConfig.BonusBankPhaseGainedGem) = (
                    record.BegunBankTotalGem,
                    record.BegunBankPerPhasePoint,
                    record.BegunBankPhaseGainedGem
                );
        }
        SavePhases();
    }

    /// <summary>Under other numbers she keeps the step that she has reached.</summary>
    public void ResetPointsToPhaseStart()
    {
        record.Phase = Math.Min(record.Phase, TrackConfig.Phases.Count);
        (record.Point, record.WaitingPopupPoint) = (TrackConfig.GetPointsAtPhaseStart(record.Phase), 0);
    }

    private void SavePhases()
    {
        (record.Phase, record.IsBonusBankFull) = (CurrentPhase, IsEverythingEarned);
        if (!record.HasAnyProgress())
            return;
        record.BegunPhases ??= [TrackConfig.FreePhase];
        record.BegunPhases.AddRange(TrackConfig.Phases.Take(record.Phase).Skip(record.BegunPhases.Count - 1));
        record.PhasesAhead = [.. TrackConfig.Phases.Skip(record.BegunPhases.Count - 1)];
        if (record.Phase > TrackConfig.Phases.Count && record.BegunBankPerPhasePoint == 0)
            (record.BegunBankTotalGem, record.BegunBankPerPhasePoint, record.BegunBankPhaseGainedGem) = (
                TrackConfig.BonusBankTotalGem,
                TrackConfig.BonusBankPerPhasePoint,
                TrackConfig.BonusBankPhaseGainedGem
            );
    }

    /// <summary>Where the player's points reach her step only by the first numbers, those are what she played by.</summary>
    private void RestoreLegacyPhases()
    {
        if (record.Phase <= CurrentPhase)
            return;
        var today = TrackConfig.Phases.ConvertAll(phase => phase.TotalPoint);
        TrackConfig.Phases.ForEach(phase => phase.TotalPoint = LegacyPointsPerPhase * phase.PhaseID);
        int reached = CurrentPhase == record.Phase ? record.Phase : 0;
        for (int i = reached; i < today.Count; i++)
            TrackConfig.Phases[i].TotalPoint = today[i];
    }
}
