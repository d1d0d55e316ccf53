namespace RibbonRoom;

// How far the player has come. New numbers begin with the next step: those up to the one under way stay as she came to know them.
public sealed partial class Season
{
    /// <summary>What a step took, times its number, when the record did not keep its steps yet.</summary>
    private const int FirstPointsPerStep = 5;

    /// <summary>The step under way.</summary>
    public int Phase => Rules.FindPhaseFromPoints(record.Point);

    /// <summary>Whether there is nothing left to earn.</summary>
    public bool IsFull => IsFullWith(record.Point);

    /// <summary>Points count only for a player who has seen what they are for.</summary>
    public bool TakesPoints => !IsOver && record.IsOpenedBefore && !IsFull;

    /// <summary>For every task.</summary>
    public float PointMultiplier => Rules.DefaultPointMultiplier * (record.IsPaidSuper ? Rules.SuperPointMultiplier : 1);

    public bool IsFullWith(int points) => HasPassSide ? Rules.IsBankFull(points) : Rules.IsAllPhasesCompleted(points);

    public void AddPoints(int count)
    {
        record.Point += count;
        record.WaitingPopupPoint += count;
        KeepSteps();
    }

    /// <summary>The player goes on where she was: what she has begun takes the place of what the season would ask today.</summary>
    public void Resume()
    {
        // Earlier versions kept them apart until she came home.
        (record.Point, record.WaitingPoint) = (record.Point + record.WaitingPoint, 0);
        if (record.BegunPhases == null)
            FindFirstSteps();
        else if (record.BegunPhases is [var free, .. var begun])
        {
            Rules.FreePhase = free;
            bool isBankBegun = record.BegunBankPerPhasePoint > 0;
            var ahead = Rules.Phases.Skip(begun.Count).ToList();
            Rules.Phases = [.. begun, .. isBankBegun ? [] : ahead.Concat((record.PhasesAhead ?? []).Skip(ahead.Count))];
            if (isBankBegun)
                (Rules.BonusBankTotalGem, Rules.BonusBankPerPhasePoint, Rules.BonusBankPhaseGainedGem) = (
                    record.BegunBankTotalGem,
                    record.BegunBankPerPhasePoint,
                    record.BegunBankPhaseGainedGem
                );
        }
        KeepSteps();
    }

    /// <summary>Under other numbers she keeps the step that she has reached.</summary>
    public void BeginPhaseAnew()
    {
        record.Phase = Math.Min(record.Phase, Rules.Phases.Count);
        (record.Point, record.WaitingPopupPoint) = (Rules.FindPointsFromPhase(record.Phase), 0);
    }

    private void KeepSteps()
    {
        (record.Phase, record.IsBonusBankFull) = (Phase, IsFull);
        if (!record.IsTouched())
            return;
        record.BegunPhases ??= [Rules.FreePhase];
        record.BegunPhases.AddRange(Rules.Phases.Take(record.Phase).Skip(record.BegunPhases.Count - 1));
        record.PhasesAhead = [.. Rules.Phases.Skip(record.BegunPhases.Count - 1)];
        if (record.Phase > Rules.Phases.Count && record.BegunBankPerPhasePoint == 0)
            (record.BegunBankTotalGem, record.BegunBankPerPhasePoint, record.BegunBankPhaseGainedGem) = (
                Rules.BonusBankTotalGem,
                Rules.BonusBankPerPhasePoint,
                Rules.BonusBankPhaseGainedGem
            );
    }

    /// <summary>Where the player's points reach her step only by the first numbers, those are what she played by.</summary>
    private void FindFirstSteps()
    {
        if (record.Phase <= Phase)
            return;
        var today = Rules.Phases.ConvertAll(phase => phase.TotalPoint);
        Rules.Phases.ForEach(phase => phase.TotalPoint = FirstPointsPerStep * phase.PhaseID);
        int reached = Phase == record.Phase ? record.Phase : 0;
        for (int i = reached; i < today.Count; i++)
            Rules.Phases[i].TotalPoint = today[i];
    }
}
