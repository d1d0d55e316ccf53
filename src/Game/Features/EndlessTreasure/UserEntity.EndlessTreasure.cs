namespace VevazAzovaz.Model;

public partial class UserEntity
{
    /// <summary>When the cycle ends in which the two indexes count.</summary>
    public long EndlessTreasureCycleEnd;

    /// <summary>The end of the last cycle whose trail has opened by itself.</summary>
    public long EndlessTreasureShownCycle;
}
