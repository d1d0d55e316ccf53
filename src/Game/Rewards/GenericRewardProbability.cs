namespace RibbonRoom;

/// <summary>A table of values with their shares.</summary>
public class GenericRewardProbability
{
    public string? Name;
    public string? Notes;
    public List<GenericProbabilityItem> GenericProbabilityList = [];

    /// <summary>What the shares leave of a whole falls to the smallest.</summary>
    public long PickValueByProbability()
    {
        float roll = Rng.Value,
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
public class GenericProbabilityItem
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
