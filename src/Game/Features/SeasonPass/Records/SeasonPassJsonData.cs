namespace RibbonRoom;

/// <summary>
/// The track of a season. A phase number says where a total of points stands on it: 1 while the first phase is not yet full, and
/// beyond the last phase the steps of the gem bank.
/// </summary>
public class SeasonPassJsonData
{
    /// <summary>The season sells the super pass beside the gold pass, and offers a last chance at its end.</summary>
    public bool SuperPassActive;

    public List<SeasonPassPhaseData> Phases = [];

    /// <summary>Comes before the first phase, and can be claimed at once. Its paid reward comes with the pass itself.</summary>
    public SeasonPassPhaseData FreePhase = new();

    public int BonusBankTotalGem;
    public int BonusBankPerPhasePoint;
    public int BonusBankPhaseGainedGem;
    public float DefaultPointMultiplier;
    public float SuperPointMultiplier;
    public int SuperPointInitialReward;

    /// <summary>The phases have the numbers from 1 on, each once.</summary>
    internal bool ArePhasesInOrder => Phases.Select(phase => phase.PhaseID).SequenceEqual(Enumerable.Range(1, Phases.Count));

    public int GetTotalTrackPoints()
    {
        // Icons ask in every frame, and a query would leave garbage each time.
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

    /// <summary>How far the phase in progress is filled.</summary>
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

    /// <summary>The total at which a phase begins.</summary>
    public int GetPointsAtPhaseStart(int phase) =>
        phase == 0 ? 0 : Phases.TakeWhile(each => each.PhaseID < phase).Sum(each => each.TotalPoint);

    /// <summary>Steps of the bank are made up as they are asked for. The free phase is none of the track's.</summary>
    public SeasonPassPhaseData? GetPhaseData(int phase) =>
        phase > Phases.Count ? CreateBankPhase(phase) : Phases.Find(each => each.PhaseID == phase);

    public SeasonPassPhaseData CreateBankPhase(int phase) => new(phase, BonusBankPerPhasePoint);

    public int GetBankPoints(int points) => Math.Max(points - GetTotalTrackPoints(), 0);

    public int GetBankGems(int points) =>
        Math.Min(BonusBankTotalGem, DivideOrZero(GetBankPoints(points), BonusBankPerPhasePoint) * BonusBankPhaseGainedGem);

    public bool IsBankFull(int points) => AreAllPhasesCompleted(points) && GetBankGems(points) >= BonusBankTotalGem;

    /// <summary>A full bank stays in its last step. There is one even without a bank, for only it lies behind the last phase.</summary>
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

    // A season without a bank has no steps.
    private static int DivideOrZero(int dividend, int divisor) => divisor == 0 ? 0 : dividend / divisor;
}

/// <summary>One phase of a season's track.</summary>
public class SeasonPassPhaseData
{
    public int PhaseID;

    /// <summary>Counted from the end of the phase before.</summary>
    public int TotalPoint;

    public EndlessTreasureOfferData? Reward;
    public EndlessTreasureOfferData? PaidReward;
    public bool IsBankPhase;

    public SeasonPassPhaseData() { }

    public SeasonPassPhaseData(int phaseID, int totalPoint) => (PhaseID, TotalPoint, IsBankPhase) = (phaseID, totalPoint, true);

    /// <summary>None where there is nothing in it.</summary>
    public EndlessTreasureOfferData? GetReward(bool isPaid)
    {
        var reward = isPaid ? PaidReward : Reward;
        return reward is { Items.Count: > 0 } or { Boosters.Count: > 0 } or { UnlimitedEnergy.Level: > 0 } ? reward : null;
    }
}
