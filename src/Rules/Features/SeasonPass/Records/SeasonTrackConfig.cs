namespace RibbonRoom;

/// <summary>
/// The phases (levels) of a season, with their rewards. They are numbered from 1, and the steps of the bonus bank continue this numbering.
/// </summary>
public class SeasonTrackConfig
{
    /// <summary>True if the season also sells the super pass, and offers the passes for the last time after its end.</summary>
    public bool SuperPassActive;

    public List<SeasonTrackPhaseConfig> Phases = [];

    /// <summary>An additional phase before phase 1. Its rewards need no points.</summary>
    public SeasonTrackPhaseConfig FreePhase = new();

    public int BonusBankTotalGem;
    public int BonusBankPerPhasePoint;
    public int BonusBankPhaseGainedGem;
    public float DefaultPointMultiplier;
    public float SuperPointMultiplier;
    public int SuperPointInitialReward;

    internal bool ArePhasesNumberedWithoutGaps => Phases.Select(phase => phase.PhaseID).SequenceEqual(Enumerable.Range(1, Phases.Count));

    public int GetTotalTrackPoints()
    {
        // A loop is faster than a LINQ query, and icons call this method in every frame.
        int total = 0;
        foreach (var phase in Phases)
            total += phase.TotalPoint;
        return total;
    }

    public bool AreAllPhasesCompleted(int seasonPoints) => seasonPoints >= GetTotalTrackPoints();

    public int GetPhaseNumberAtPoints(int seasonPoints)
    {
        if (seasonPoints == 0)
            return 1;
        if (AreAllPhasesCompleted(seasonPoints))
            return GetReachedBonusBankPhaseNumber(seasonPoints);
        int reachedPhase = 1;
        int pointsAtPhaseEnd = 0;
        foreach (var phase in Phases)
        {
            pointsAtPhaseEnd += phase.TotalPoint;
            if (seasonPoints >= pointsAtPhaseEnd)
                reachedPhase = phase.PhaseID + 1;
        }
        return reachedPhase;
    }

    public int GetPointsWithinPhase(int seasonPoints)
    {
        if (AreAllPhasesCompleted(seasonPoints))
            return GetPointsWithinBonusBankPhase(seasonPoints);
        foreach (var phase in Phases)
        {
            if (seasonPoints < phase.TotalPoint)
                break;
            seasonPoints -= phase.TotalPoint;
        }
        return seasonPoints;
    }

    /// <summary>Returns the total points at which a phase begins.</summary>
    public int GetPointsAtPhaseStart(int phaseNumber) =>
        phaseNumber == 0 ? 0 : Phases.TakeWhile(each => each.PhaseID < phaseNumber).Sum(each => each.TotalPoint);

    /// <summary>
    /// Returns the data of a phase, or creates it for a phase of the bonus bank. <see cref="FreePhase"/> is not included.
    /// </summary>
    public SeasonTrackPhaseConfig? GetPhaseData(int phaseNumber) =>
        phaseNumber > Phases.Count ? CreateBonusBankPhase(phaseNumber) : Phases.Find(each => each.PhaseID == phaseNumber);

    public SeasonTrackPhaseConfig CreateBonusBankPhase(int phaseNumber) => new(phaseNumber, BonusBankPerPhasePoint);

    public int GetBonusBankPoints(int seasonPoints) => Math.Max(seasonPoints - GetTotalTrackPoints(), 0);

    public int GetBonusBankGems(int seasonPoints) =>
        Math.Min(BonusBankTotalGem, DivideOrReturnZero(GetBonusBankPoints(seasonPoints), BonusBankPerPhasePoint) * BonusBankPhaseGainedGem);

    public bool IsBonusBankFull(int seasonPoints) =>
        AreAllPhasesCompleted(seasonPoints) && GetBonusBankGems(seasonPoints) >= BonusBankTotalGem;

    /// <summary>
    /// Returns the number of the current phase of the bonus bank. If the track has 30 phases, the first one of the bank is 31. A full bank
    /// stays at its last phase. A season without a bank has one such phase.
    /// </summary>
    public int GetReachedBonusBankPhaseNumber(int seasonPoints)
    {
        int bankPhase = DivideOrReturnZero(GetBonusBankPoints(seasonPoints), BonusBankPerPhasePoint) + 1;
        int lastBankPhase = Math.Max(1, DivideOrReturnZero(BonusBankTotalGem, BonusBankPhaseGainedGem));
        return Phases.Count + Math.Min(bankPhase, lastBankPhase);
    }

    public int GetPointsWithinBonusBankPhase(int seasonPoints)
    {
        if (IsBonusBankFull(seasonPoints))
            return BonusBankPerPhasePoint;
        int total = GetBonusBankPoints(seasonPoints);
        return total - DivideOrReturnZero(total, BonusBankPerPhasePoint) * BonusBankPerPhasePoint;
    }

    // The divisor is 0 in a season without a bonus bank.
    private static int DivideOrReturnZero(int dividend, int divisor) => divisor == 0 ? 0 : dividend / divisor;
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
    public RewardBundleData? GetReward(bool isPaidPassReward)
    {
        var reward = isPaidPassReward ? PaidReward : Reward;
        return reward is { Items.Count: > 0 } or { Boosters.Count: > 0 } or { UnlimitedEnergy.Level: > 0 } ? reward : null;
    }
}
