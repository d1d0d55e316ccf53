namespace RibbonRoom;

/// <summary>A table of values and their probabilities.</summary>
public class WeightedValueTable
{
    public string? Name;
    public string? Notes;
    public List<WeightedValue> GenericProbabilityList = [];

    /// <summary>
    /// Picks a random value. If the probabilities add up to less than 1, the remaining probability goes to the least likely value.
    /// </summary>
    public long PickRandomValue()
    {
        float roll = Rng.NextFloat;
        float sum = 0;
        long picked = 0;
        var valuesWithLeastLikelyLast = GenericProbabilityList.OrderByDescending(item => item.Percentage);
        foreach (var item in valuesWithLeastLikelyLast)
        {
            picked = (int)item.Value;
            sum += item.Percentage;
            if (sum >= roll)
                break;
        }
        return picked;
    }
}

/// <summary>A value and its probability between 0 and 1.</summary>
public class WeightedValue
{
    public long Value;
    public float Percentage;
}

/// <summary>An item that a machine requires to reach its next level.</summary>
public class ProgressiveItemGoalData
{
    public int Index,
        SetID,
        Level;
}
