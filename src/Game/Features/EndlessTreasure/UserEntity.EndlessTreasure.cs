namespace VevazAzovaz.Model;

public partial class UserEntity
{
    /// <summary>When the cycle ends in which the two indexes count.</summary>
    public long EndlessTreasureCycleEnd;
}
