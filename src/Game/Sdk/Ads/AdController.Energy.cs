namespace RibbonRoom;

// Nobody pays for an ad with unlimited energy: its clock stands still meanwhile.
public abstract partial class AdController
{
    private bool _holdsEnergy;

    /// <summary>The calendar and the wheel may hold the clock already; that hold is theirs to end.</summary>
    private void HoldUnlimitedEnergy()
    {
        _holdsEnergy = CurrentGame.Player?.User.UnlimitedEnergyEntity.Active == true && !MasterController.Instance.UnlimitedEnergyCountdownPaused;
        if (_holdsEnergy)
            MasterController.Instance.HoldUnlimitedEnergy();
    }

    private void ReleaseUnlimitedEnergy()
    {
        if (_holdsEnergy)
            MasterController.Instance.ResumeUnlimitedEnergy();
        _holdsEnergy = false;
    }
}
