/*
 * Extends the player's unlimited energy and passes the added time on to the running game's
 * animations, if there is a MasterController.
 */
namespace RibbonRoom.Model;

public partial class BoardEntity
{
    /// <param name="addedDuration">In milliseconds.</param>
    public void AddUnlimitedEnergyDuration(long addedDuration)
    {
        var unlimited = User.UnlimitedEnergyEntity;
        if (!unlimited.Active)
        {
            MasterController.Instance?.SetUnlimitedEnergyCountDownPaused(true, false);
            (unlimited.StartedTimeStampMs, unlimited.Active) = (DateUtils.CurrentMillisecond(), true);
        }
        // A running period keeps its start and only grows: 1800000 plus 600000 makes 2400000.
        unlimited.Duration += addedDuration;
        MasterController.Instance?.MasterAnimationController.ExpectUnlimitedEnergy(addedDuration);
    }
}
