namespace RibbonRoom;

public partial class PlayerSave
{
    /// <param name="addedMs">In milliseconds.</param>
    public void ExtendUnlimitedEnergy(long addedMs)
    {
        var unlimited = User.UnlimitedEnergyEntity;
        // The countdown starts when the reward's animation has ended.
        if (!unlimited.Active)
        {
            unlimited.StartedTimeStampMs = 0;
            unlimited.Active = true;
        }
        unlimited.Duration += addedMs;
    }
}
