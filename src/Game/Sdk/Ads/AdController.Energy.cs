namespace RibbonRoom.Sdk;

// Nobody pays for an ad with unlimited energy: its clock stands still meanwhile.
public abstract partial class AdController
{
    private long _energyHeldSince;

    /// <summary>The calendar and the wheel may hold the clock already; that hold is theirs to end.</summary>
    private void HoldUnlimitedEnergy()
    {
        _energyHeldSince = 0;
        if (Live.Player?.User.UnlimitedEnergyEntity is not { Active: true } || MasterController.Instance.UnlimitedEnergyCountdownPaused)
            return;
        _energyHeldSince = DateUtils.CurrentMillisecond();
        MasterController.Instance.SetUnlimitedEnergyCountDownPaused(true, false);
    }

    private void ReleaseUnlimitedEnergy()
    {
        if (_energyHeldSince == 0)
            return;
        if (Live.Player?.User.UnlimitedEnergyEntity is { Active: true } unlimited)
            unlimited.StartedTimeStampMs += DateUtils.CurrentMillisecond() - _energyHeldSince;
        _energyHeldSince = 0;
        MasterController.Instance.SetUnlimitedEnergyCountDownPaused(false, false);
    }
}
