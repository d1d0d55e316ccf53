namespace VevazAzovaz.Sound;

/// <summary>A desktop cannot vibrate: nobody answers <see cref="HapticEvent.PlayHaptic"/>, and a new player's record says so.</summary>
public sealed partial class CustomHapticController : BaseSubscriber, IEventReceiver<BoardEvent.InitializeBoard>
{
    public void OnEvent(BoardEvent.InitializeBoard e)
    {
        if (e.IsFirstSession)
            e.BoardEntity.Settings.IsVibrationDisabled = true;
    }

    protected override void OnStart() => LogManager.LogAll("Haptics: IsSupported = False, MeetsAdvancedRequirements = False");
}
