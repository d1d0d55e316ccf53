namespace RibbonRoom;

/// <summary>
/// The track of a season. Phases are numbered from 1. Numbers after the last phase stand for the steps of the bonus bank.
/// </summary>
public class SeasonPassJsonData
{
    /// <summary>True if the season also sells the super pass, and a last chance at its end.</summary>
    public bool SuperPassActive;

    public List<SeasonPassPhaseData> Phases = [];

    /// <summary>The phase before the first one, which can be claimed at once. Its paid reward comes with the pass itself.</summary>
    public SeasonPassPhaseData FreePhase = new();

    public int BonusBankTotalGem;
    public int BonusBankPerPhasePoint;
    public int BonusBankPhaseGainedGem;
    public float DefaultPointMultiplier;
    public float SuperPointMultiplier;
    public int SuperPointInitialReward;

    /// <summary>True if the phases are numbered from 1 without gaps.</summary>
    internal bool ArePhasesInOrder => Phases.Select(phase => phase.PhaseID).SequenceEqual(Enumerable.Range(1, Phases.Count));

    public int GetTotalTrackPoints()
    {
        // Icons call this in every frame, so it uses a loop, which is faster than a query.
        int total = 0;
        foreach (var phase in Phases)
            total += phase.TotalPoint;
        return total;
    }

    public bool AreAllPhasesCompleted(int points) => points >= GetTotalTrackPoints();

    public int GetPhaseAtPoints(int points)
    {
        if (points == 0)
            return 1;
        if (AreAllPhasesCompleted(points))
            return GetBankPhaseAtPoints(points);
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

    /// <summary>Returns the points within the current phase.</summary>
    public int GetPointsIntoPhase(int points)
    {
        if (AreAllPhasesCompleted(points))
            return GetPointsIntoBankPhase(points);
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
    public SeasonPassPhaseData? GetPhaseData(int phase) =>
        phase > Phases.Count ? CreateBankPhase(phase) : Phases.Find(each => each.PhaseID == phase);

    public SeasonPassPhaseData CreateBankPhase(int phase) => new(phase, BonusBankPerPhasePoint);

    public int GetBankPoints(int points) => Math.Max(points - GetTotalTrackPoints(), 0);

    public int GetBankGems(int points) =>
        Math.Min(BonusBankTotalGem, DivideOrZero(GetBankPoints(points), BonusBankPerPhasePoint) * BonusBankPhaseGainedGem);

    public bool IsBankFull(int points) => AreAllPhasesCompleted(points) && GetBankGems(points) >= BonusBankTotalGem;

    /// <summary>
    /// Returns the step of the bonus bank. A full bank stays at its last step. A season without a bank also has one step, which follows the
    /// last phase.
    /// </summary>
    public int GetBankPhaseAtPoints(int points)
    {
        int bankStep = DivideOrZero(GetBankPoints(points), BonusBankPerPhasePoint) + 1;
        int lastBankStep = Math.Max(1, DivideOrZero(BonusBankTotalGem, BonusBankPhaseGainedGem));
        return Phases.Count + Math.Min(bankStep, lastBankStep);
    }

    public int GetPointsIntoBankPhase(int points)
    {
        if (IsBankFull(points))
            return BonusBankPerPhasePoint;
        int total = GetBankPoints(points);
        return total - DivideOrZero(total, BonusBankPerPhasePoint) * BonusBankPerPhasePoint;
    }

    // The divisor is 0 in a season without a bonus bank.
    private static int DivideOrZero(int dividend, int divisor) => divisor == 0 ? 0 : dividend / divisor;
}

public class SeasonPassPhaseData
{
    public int PhaseID;

    /// <summary>The points of this phase alone, without those of earlier phases.</summary>
    public int TotalPoint;

    public EndlessTreasureOfferData? Reward;
    public EndlessTreasureOfferData? PaidReward;
    public bool IsBankPhase;

    public SeasonPassPhaseData() { }

    public SeasonPassPhaseData(int phaseID, int totalPoint) => (PhaseID, TotalPoint, IsBankPhase) = (phaseID, totalPoint, true);

    /// <summary>Returns the reward, or null if it is empty.</summary>
    public EndlessTreasureOfferData? GetReward(bool isPaid)
    {
        var reward = isPaid ? PaidReward : Reward;
        return reward is { Items.Count: > 0 } or { Boosters.Count: > 0 } or { UnlimitedEnergy.Level: > 0 } ? reward : null;
    }
}
