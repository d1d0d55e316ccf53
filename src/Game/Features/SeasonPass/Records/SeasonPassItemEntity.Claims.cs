namespace RibbonRoom.TimedFeatures;

// What the player may take, and what she has taken. The free phase is open from the first day on, and comes last in every list.
public partial class SeasonPassItemEntity
{
    public const int FreePhaseID = 0;

    /// <returns>False if it was claimed already.</returns>
    public bool PerformClaim(int phaseID, bool isPaid)
    {
        var claimed = isPaid ? ClaimedPaidPhases ??= [] : ClaimedRegularPhases ??= [];
        if (claimed.Contains(phaseID))
            return false;
        claimed.Add(phaseID);
        return true;
    }

    public bool IsPhaseItemClaimed(int phaseId, bool isPaid) =>
        (isPaid ? ClaimedPaidPhases : ClaimedRegularPhases)?.Contains(phaseId) == true;

    /// <summary>Whether its points are reached and, on the pass side, the pass is there.</summary>
    public bool IsPhaseOpen(SeasonPassJsonData rules, int phaseID, bool isPaid) =>
        (!isPaid || IsPaid) && (phaseID == FreePhaseID || phaseID < rules.FindPhaseFromPoints(Point));

    public List<EndlessTreasureOfferData> GetUnclaimedRewards(SeasonPassJsonData rules, bool includeWaitingPoints) =>
        [
            .. PhasesBelow(rules, includeWaitingPoints ? GetAllPoints() : Point)
                .SelectMany(phase => new[] { Unclaimed(phase, isPaid: false), Unclaimed(phase, isPaid: true) })
                .OfType<EndlessTreasureOfferData>(),
        ];

    /// <summary>Their number, which icons ask for in every frame.</summary>
    public int CountUnclaimedRewards(SeasonPassJsonData rules, bool includeWaitingPoints)
    {
        int reached = rules.FindPhaseFromPoints(includeWaitingPoints ? GetAllPoints() : Point),
            count = CountUnclaimed(rules.FreePhase);
        foreach (var phase in rules.Phases)
            if (phase.PhaseID < reached)
                count += CountUnclaimed(phase);
        return count;
    }

    public List<int> GetUnclaimedRewardsFinishPhases(SeasonPassJsonData rules, bool isPaidReward) =>
        [.. UnclaimedAtEnd(rules, isPaidReward).Select(phase => phase.PhaseID)];

    /// <summary>Marks them claimed.</summary>
    public List<EndlessTreasureOfferData> GetUnclaimedRewardsFinish(SeasonPassJsonData rules, bool isPaidReward)
    {
        var left = UnclaimedAtEnd(rules, isPaidReward);
        left.ForEach(phase => PerformClaim(phase.PhaseID, isPaidReward));
        return [.. left.Select(phase => phase.GetReward(isPaidReward)).OfType<EndlessTreasureOfferData>()];
    }

    /// <summary>What a pass would have brought: the last chance offers it.</summary>
    public List<EndlessTreasureOfferData> GetGoldPassRewards(SeasonPassJsonData rules) =>
        [
            .. rules
                .Phases.Where(phase => phase.PhaseID < GetWaitingPhase(rules))
                .Select(phase => phase.PaidReward)
                .OfType<EndlessTreasureOfferData>(),
        ];

    private static IEnumerable<SeasonPassPhaseData> PhasesBelow(SeasonPassJsonData rules, int points)
    {
        int reached = rules.FindPhaseFromPoints(points);
        return rules.Phases.Where(phase => phase.PhaseID < reached).Append(rules.FreePhase);
    }

    private List<SeasonPassPhaseData> UnclaimedAtEnd(SeasonPassJsonData rules, bool isPaid) =>
        isPaid && !IsPaid ? [] : [.. PhasesBelow(rules, GetAllPoints()).Where(phase => !IsPhaseItemClaimed(phase.PhaseID, isPaid))];

    private int CountUnclaimed(SeasonPassPhaseData phase) =>
        (Unclaimed(phase, isPaid: false) == null ? 0 : 1) + (Unclaimed(phase, isPaid: true) == null ? 0 : 1);

    private EndlessTreasureOfferData? Unclaimed(SeasonPassPhaseData phase, bool isPaid) =>
        (isPaid && !IsPaid) || IsPhaseItemClaimed(phase.PhaseID, isPaid) ? null : phase.GetReward(isPaid);
}
