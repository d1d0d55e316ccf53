namespace RibbonRoom;

public partial class PlayerSave
{
    /// <param name="addedMs">In milliseconds.</param>
    public void ExtendUnlimitedEnergy(long addedMs)
    {
        // Otherwise the new time would be added to a period that ended long ago.
        TryEndUnlimitedEnergy();
        var unlimited = User.UnlimitedEnergyEntity;
        // The countdown starts when the reward's animation has ended.
        if (!unlimited.Active)
        {
            unlimited.StartedTimeStampMs = 0;
            unlimited.Active = true;
        }
        unlimited.Duration += addedMs;
    }

    /// <summary>Ends unlimited energy if its time is over, and returns whether it did.</summary>
    public bool TryEndUnlimitedEnergy()
    {
        if (!User.UnlimitedEnergyEntity.IsUsedUp(DateUtils.GetCurrentUnixMilliseconds()))
            return false;
        User.UnlimitedEnergyEntity = new();
        return true;
    }
}
