namespace RibbonRoom;

/// <summary>A table of values with their shares.</summary>
public class WeightedValueTable
{
    public string? Name;
    public string? Notes;
    public List<WeightedValue> GenericProbabilityList = [];

    /// <summary>What the shares leave of a whole falls to the smallest.</summary>
    public long PickRandomValue()
    {
        float roll = Rng.NextFloat,
            sum = 0;
        long picked = 0;
        foreach (var item in GenericProbabilityList.OrderByDescending(item => item.Percentage))
        {
            picked = (int)item.Value;
            sum += item.Percentage;
            if (sum >= roll)
                break;
        }
        return picked;
    }
}

/// <summary>One value and its share of 1.</summary>
public class WeightedValue
{
    public long Value;
    public float Percentage;
}

/// <summary>One item that a progressive item wishes for.</summary>
public class ProgressiveItemGoalData
{
    public int Index,
        SetID,
        Level;
}
