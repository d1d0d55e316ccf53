namespace RibbonRoom;

// What the player may take, and what she has taken. The free phase is open from the first day on, and comes last in every list.
public partial class SeasonPassItemEntity
{
    public const int FreePhaseID = 0;

    /// <returns>False if it was claimed already.</returns>
    public bool PerformClaim(int phaseID, bool withPass)
    {
        var claimed = withPass ? ClaimedPaidPhases ??= [] : ClaimedRegularPhases ??= [];
        if (claimed.Contains(phaseID))
            return false;
        claimed.Add(phaseID);
        return true;
    }

    public bool IsPhaseItemClaimed(int phaseId, bool withPass) =>
        (withPass ? ClaimedPaidPhases : ClaimedRegularPhases)?.Contains(phaseId) == true;

    /// <summary>Whether its points are reached and, on the pass side, the pass is there.</summary>
    public bool IsPhaseOpen(SeasonPassJsonData rules, int phaseID, bool withPass) =>
        (!withPass || IsPaid) && (phaseID == FreePhaseID || phaseID < rules.FindPhaseFromPoints(Point));

    public List<EndlessTreasureOfferData> GetUnclaimedRewards(SeasonPassJsonData rules) =>
        [
            .. ReachedPhases(rules)
                .SelectMany(phase => new[] { Unclaimed(phase, withPass: false), Unclaimed(phase, withPass: true) })
                .OfType<EndlessTreasureOfferData>(),
        ];

    public int CountUnclaimedRewards(SeasonPassJsonData rules) => CountUnclaimed(rules, GetAllPoints());

    /// <summary>Those that can be taken now. The others wait until the player has seen their points arrive.</summary>
    public int CountOpenRewards(SeasonPassJsonData rules) => CountUnclaimed(rules, Point);

    // Icons ask for it in every frame.
    private int CountUnclaimed(SeasonPassJsonData rules, int points)
    {
        int reached = rules.FindPhaseFromPoints(points),
            count = CountUnclaimed(rules.FreePhase);
        foreach (var phase in rules.Phases)
            if (phase.PhaseID < reached)
                count += CountUnclaimed(phase);
        return count;
    }

    public List<int> GetPhasesUnclaimedAtEnd(SeasonPassJsonData rules, bool withPass) =>
        [.. UnclaimedAtEnd(rules, withPass).Select(phase => phase.PhaseID)];

    /// <returns>What is to be paid for them.</returns>
    public List<EndlessTreasureOfferData> ClaimAllAtEnd(SeasonPassJsonData rules, bool withPass)
    {
        var left = UnclaimedAtEnd(rules, withPass);
        left.ForEach(phase => PerformClaim(phase.PhaseID, withPass));
        return [.. left.Select(phase => phase.GetReward(withPass)).OfType<EndlessTreasureOfferData>()];
    }

    /// <summary>What a pass would have brought: the last chance offers it.</summary>
    public List<EndlessTreasureOfferData> GetGoldPassRewards(SeasonPassJsonData rules) =>
        [
            .. rules
                .Phases.Where(phase => phase.PhaseID < GetWaitingPhase(rules))
                .Select(phase => phase.PaidReward)
                .OfType<EndlessTreasureOfferData>(),
        ];

    private IEnumerable<SeasonPassPhaseData> ReachedPhases(SeasonPassJsonData rules)
    {
        int reached = rules.FindPhaseFromPoints(GetAllPoints());
        return rules.Phases.Where(phase => phase.PhaseID < reached).Append(rules.FreePhase);
    }

    private List<SeasonPassPhaseData> UnclaimedAtEnd(SeasonPassJsonData rules, bool withPass) =>
        withPass && !IsPaid ? [] : [.. ReachedPhases(rules).Where(phase => !IsPhaseItemClaimed(phase.PhaseID, withPass))];

    private int CountUnclaimed(SeasonPassPhaseData phase) =>
        (Unclaimed(phase, withPass: false) == null ? 0 : 1) + (Unclaimed(phase, withPass: true) == null ? 0 : 1);

    private EndlessTreasureOfferData? Unclaimed(SeasonPassPhaseData phase, bool withPass) =>
        (withPass && !IsPaid) || IsPhaseItemClaimed(phase.PhaseID, withPass) ? null : phase.GetReward(withPass);
}
