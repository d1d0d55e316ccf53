namespace RibbonRoom;

/// <summary>Plays a sound when a task can be completed. It does not play on the home screen.</summary>
public sealed class TaskReadySound
{
    private const double CooldownSeconds = 0.25;

    private double _lastPlayedAtUptime = double.NegativeInfinity;

    public void Play()
    {
        if (Device.ProgramUptimeSeconds - _lastPlayedAtUptime < CooldownSeconds || !CurrentGame.IsBoardShown)
            return;
        _lastPlayedAtUptime = Device.ProgramUptimeSeconds;
        SoundEffects.Play(SoundController.Sounds.TaskGoReady);
    }
}
