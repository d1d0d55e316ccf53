namespace RibbonRoom;

/// <summary>Plays the chime of a task that has become ready: once when several do together, and not on the home screen.</summary>
public sealed class TaskGoSoundController
{
    private const double CooldownSeconds = 0.25;

    private double _lastPlayed = double.NegativeInfinity;

    public void PlayTaskGoSound()
    {
        if (Device.Uptime - _lastPlayed < CooldownSeconds || !CurrentGame.IsBoardShown)
            return;
        _lastPlayed = Device.Uptime;
        SoundRaiser.Raise(SoundController.Sounds.TaskGoReady);
    }
}
