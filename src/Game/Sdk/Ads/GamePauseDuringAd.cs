namespace RibbonRoom;

/// <summary>Pauses the countdowns of unlimited energy and bubbles during an ad, so that the player loses none of their time.</summary>
internal sealed class GamePauseDuringAd(Node nodeOfCountdownPause)
{
    private bool _isPausingUnlimitedEnergy;
    private BubbleCountdownPause? _bubbleCountdownPause;

    public void Pause()
    {
        PauseUnlimitedEnergy();
        _bubbleCountdownPause = nodeOfCountdownPause.AddComponent<BubbleCountdownPause>();
    }

    public void Resume()
    {
        Log.RunAndLogErrors(ResumeUnlimitedEnergy);
        _bubbleCountdownPause?.RemoveFromNode();
        _bubbleCountdownPause = null;
    }

    /// <summary>Pauses the countdown of unlimited energy, unless another feature has already paused it and will resume it.</summary>
    private void PauseUnlimitedEnergy()
    {
        _isPausingUnlimitedEnergy =
            CurrentGame.Player?.User.UnlimitedEnergyEntity.Active == true && !CurrentGame.EnergyRefill.IsUnlimitedEnergyPaused;
        if (_isPausingUnlimitedEnergy)
            CurrentGame.EnergyRefill.PauseUnlimitedEnergy();
    }

    private void ResumeUnlimitedEnergy()
    {
        if (_isPausingUnlimitedEnergy)
            CurrentGame.EnergyRefill.ResumeUnlimitedEnergy();
        _isPausingUnlimitedEnergy = false;
    }
}
