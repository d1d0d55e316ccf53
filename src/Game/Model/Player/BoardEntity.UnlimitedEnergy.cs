namespace RibbonRoom;

public partial class BoardEntity
{
    /// <param name="addedDuration">In milliseconds.</param>
    public void ExtendUnlimitedEnergy(long addedDuration)
    {
        var unlimited = User.UnlimitedEnergyEntity;
        // The countdown starts when the reward's animation has ended.
        if (!unlimited.Active)
        {
            unlimited.StartedTimeStampMs = 0;
            unlimited.Active = true;
        }
        unlimited.Duration += addedDuration;
    }
}
