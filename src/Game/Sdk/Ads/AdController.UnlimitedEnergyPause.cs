namespace RibbonRoom;

// Nobody pays for an ad with unlimited energy: its clock stands still meanwhile.
public abstract partial class AdController
{
    private bool _isPausingUnlimitedEnergy;

    /// <summary>The calendar and the wheel may hold the clock already; that hold is theirs to end.</summary>
    private void PauseUnlimitedEnergy()
    {
        _isPausingUnlimitedEnergy =
            CurrentGame.Player?.User.UnlimitedEnergyEntity.Active == true && !MasterController.Instance.IsUnlimitedEnergyPaused;
        if (_isPausingUnlimitedEnergy)
            MasterController.Instance.PauseUnlimitedEnergy();
    }

    private void ResumeUnlimitedEnergy()
    {
        if (_isPausingUnlimitedEnergy)
            MasterController.Instance.ResumeUnlimitedEnergy();
        _isPausingUnlimitedEnergy = false;
    }
}
