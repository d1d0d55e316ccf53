namespace RibbonRoom;

// Pauses the countdown of unlimited energy during an ad, so that the player loses none of its time.
public abstract partial class AdController
{
    private bool _isPausingUnlimitedEnergy;

    /// <summary>Pauses the countdown of unlimited energy, unless another feature has already paused it and will resume it.</summary>
    private void PauseUnlimitedEnergy()
    {
        _isPausingUnlimitedEnergy =
            CurrentGame.Player?.User.UnlimitedEnergyEntity.Active == true && !GameRoot.Instance.EnergyRefill.IsUnlimitedEnergyPaused;
        if (_isPausingUnlimitedEnergy)
            GameRoot.Instance.EnergyRefill.PauseUnlimitedEnergy();
    }

    private void ResumeUnlimitedEnergy()
    {
        if (_isPausingUnlimitedEnergy)
            GameRoot.Instance.EnergyRefill.ResumeUnlimitedEnergy();
        _isPausingUnlimitedEnergy = false;
    }
}
