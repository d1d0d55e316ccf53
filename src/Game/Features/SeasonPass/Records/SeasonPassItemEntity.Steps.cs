namespace RibbonRoom;

// New numbers begin with the next step: those up to the one under way stay as the player came to know them.
public partial class SeasonPassItemEntity
{
    /// <summary>What a step took, times its number, when the record did not keep its steps yet.</summary>
    private const int FirstPointsPerStep = 5;

    /// <summary>The free phase and those that the player has begun, with the prizes that she saw there.</summary>
    public List<SeasonPassPhaseData>? BegunPhases;

    /// <summary>Those behind them, as she last saw them. There may come more, but not fewer: that many her pass has promised.</summary>
    public List<SeasonPassPhaseData>? PhasesAhead;

    /// <summary>Its numbers, once it has begun; 0 until then.</summary>
    public int BegunBankTotalGem;
    public int BegunBankPerPhasePoint;
    public int BegunBankPhaseGainedGem;

    /// <summary>Puts what has begun into the place of what the season would ask today.</summary>
    public void KeepBegunSteps(SeasonPassJsonData rules)
    {
        if (BegunPhases == null)
            FindFirstSteps(rules);
        else if (BegunPhases.Count > 0)
        {
            rules.FreePhase = BegunPhases[0];
            bool isBankBegun = BegunBankPerPhasePoint > 0;
            var ahead = rules.Phases.Skip(BegunPhases.Count - 1).ToList();
            rules.Phases = [.. BegunPhases.Skip(1), .. isBankBegun ? [] : ahead.Concat((PhasesAhead ?? []).Skip(ahead.Count))];
            if (isBankBegun)
                (rules.BonusBankTotalGem, rules.BonusBankPerPhasePoint, rules.BonusBankPhaseGainedGem) = (
                    BegunBankTotalGem,
                    BegunBankPerPhasePoint,
                    BegunBankPhaseGainedGem
                );
        }
        UpdatePhase(rules);
    }

    public void ForgetSteps() => (BegunPhases, PhasesAhead, BegunBankPerPhasePoint) = (null, null, 0);

    private void UpdatePhase(SeasonPassJsonData rules)
    {
        Phase = GetWaitingPhase(rules);
        if (!IsTouched())
            return;
        BegunPhases ??= [rules.FreePhase];
        BegunPhases.AddRange(rules.Phases.Take(Phase).Skip(BegunPhases.Count - 1));
        PhasesAhead = [.. rules.Phases.Skip(BegunPhases.Count - 1)];
        if (Phase > rules.Phases.Count && BegunBankPerPhasePoint == 0)
            (BegunBankTotalGem, BegunBankPerPhasePoint, BegunBankPhaseGainedGem) = (
                rules.BonusBankTotalGem,
                rules.BonusBankPerPhasePoint,
                rules.BonusBankPhaseGainedGem
            );
    }

    /// <summary>Where the player's points reach her step only by the first numbers, those are what she played by.</summary>
    private void FindFirstSteps(SeasonPassJsonData rules)
    {
        if (Phase <= GetWaitingPhase(rules))
            return;
        var today = rules.Phases.ConvertAll(phase => phase.TotalPoint);
        rules.Phases.ForEach(phase => phase.TotalPoint = FirstPointsPerStep * phase.PhaseID);
        int reached = GetWaitingPhase(rules) == Phase ? Phase : 0;
        for (int i = reached; i < today.Count; i++)
            rules.Phases[i].TotalPoint = today[i];
    }
}
