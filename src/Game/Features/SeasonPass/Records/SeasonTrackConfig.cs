namespace RibbonRoom;

/// <summary>
/// The track of a season. Phases are numbered from 1. Numbers after the last phase stand for the steps of the bonus bank.
/// </summary>
public class SeasonTrackConfig
{
    /// <summary>True if the season also sells the super pass, and offers the passes for the last time after its end.</summary>
    public bool SuperPassActive;

    public List<SeasonTrackPhaseConfig> Phases = [];

    /// <summary>The phase before the first one, which can be claimed at once. Its paid reward comes with the pass itself.</summary>
    public SeasonTrackPhaseConfig FreePhase = new();

    public int BonusBankTotalGem;
    public int BonusBankPerPhasePoint;
    public int BonusBankPhaseGainedGem;
    public float DefaultPointMultiplier;
    public float SuperPointMultiplier;
    public int SuperPointInitialReward;

    /// <summary>True if the phases are numbered from 1 without gaps.</summary>
    internal bool ArePhasesNumberedWithoutGaps => Phases.Select(phase => phase.PhaseID).SequenceEqual(Enumerable.Range(1, Phases.Count));

    public int GetTotalTrackPoints()
    {
        // Icons call this method in every frame, so it uses a loop, which is faster than a LINQ query.
        int total = 0;
        foreach (var phase in Phases)
            total += phase.TotalPoint;
        return total;
    }

    public bool AreAllPhasesCompleted(int points) => points >= GetTotalTrackPoints();

    public int GetPhaseNumberAtPoints(int points)
    {
        if (points == 0)
            return 1;
        if (AreAllPhasesCompleted(points))
            return GetBankStepAtPoints(points);
        int reachedPhase = 1;
        int pointsAtPhaseEnd = 0;
        foreach (var phase in Phases)
        {
            pointsAtPhaseEnd += phase.TotalPoint;
            if (points >= pointsAtPhaseEnd)
                reachedPhase = phase.PhaseID + 1;
        }
        return reachedPhase;
    }

    public int GetPointsWithinPhase(int points)
    {
        if (AreAllPhasesCompleted(points))
            return GetPointsWithinBankStep(points);
        foreach (var phase in Phases)
        {
            if (points < phase.TotalPoint)
                break;
            points -= phase.TotalPoint;
        }
        return points;
    }

    /// <summary>Returns the total points at which a phase begins.</summary>
    public int GetPointsAtPhaseStart(int phase) =>
        phase == 0 ? 0 : Phases.TakeWhile(each => each.PhaseID < phase).Sum(each => each.TotalPoint);

    /// <summary>Returns the data of a phase, or creates it for a step of the bonus bank. <see cref="FreePhase"/> is not included.</summary>
    public SeasonTrackPhaseConfig? GetPhaseData(int phase) =>
        phase > Phases.Count ? CreateBankStepPhase(phase) : Phases.Find(each => each.PhaseID == phase);

    public SeasonTrackPhaseConfig CreateBankStepPhase(int phase) => new(phase, BonusBankPerPhasePoint);

    public int GetBankPoints(int points) => Math.Max(points - GetTotalTrackPoints(), 0);

    public int GetBankGems(int points) =>
        Math.Min(BonusBankTotalGem, DivideOrZero(GetBankPoints(points), BonusBankPerPhasePoint) * BonusBankPhaseGainedGem);

    public bool IsBankFull(int points) => AreAllPhasesCompleted(points) && GetBankGems(points) >= BonusBankTotalGem;

    /// <summary>
    /// Returns the number of the current step of the bonus bank. These numbers continue those of the phases. A full bank stays at its last
    /// step, and a season without a bank has one such step.
    /// </summary>
    public int GetBankStepAtPoints(int points)
    {
        int bankStep = DivideOrZero(GetBankPoints(points), BonusBankPerPhasePoint) + 1;
        int lastBankStep = Math.Max(1, DivideOrZero(BonusBankTotalGem, BonusBankPhaseGainedGem));
        return Phases.Count + Math.Min(bankStep, lastBankStep);
    }

    public int GetPointsWithinBankStep(int points)
    {
        if (IsBankFull(points))
            return BonusBankPerPhasePoint;
        int total = GetBankPoints(points);
        return total - DivideOrZero(total, BonusBankPerPhasePoint) * BonusBankPerPhasePoint;
    }

    // The divisor is 0 in a season without a bonus bank.
    private static int DivideOrZero(int dividend, int divisor) => divisor == 0 ? 0 : dividend / divisor;
}

public class SeasonTrackPhaseConfig
{
    public int PhaseID;

    /// <summary>The points of this phase alone, without those of earlier phases.</summary>
    public int TotalPoint;

    public RewardBundleData? Reward;
    public RewardBundleData? PaidReward;
    public bool IsBankPhase;

    public SeasonTrackPhaseConfig() { }

    public SeasonTrackPhaseConfig(int phaseID, int totalPoint) => (PhaseID, TotalPoint, IsBankPhase) = (phaseID, totalPoint, true);

    /// <summary>Returns the reward, or null if it is empty.</summary>
    public RewardBundleData? GetReward(bool isPaid)
    {
        var reward = isPaid ? PaidReward : Reward;
        return reward is { Items.Count: > 0 } or { Boosters.Count: > 0 } or { UnlimitedEnergy.Level: > 0 } ? reward : null;
    }
}
