namespace VevazAzovaz.Sound;

/// <summary>
/// The game names the moments that a phone would let the player feel. A desktop cannot: nobody answers
/// <see cref="HapticEvent.PlayHaptic"/>, and a new player's record says so.
/// </summary>
public sealed partial class CustomHapticController : BaseSubscriber, IEventReceiver<BoardEvent.InitializeBoard>
{
    public void OnEvent(BoardEvent.InitializeBoard e)
    {
        if (e.IsFirstSession)
            e.BoardEntity.Settings.IsVibrationDisabled = true;
    }

    protected override void OnStart() => LogManager.LogAll("Haptics: IsSupported = False, MeetsAdvancedRequirements = False");
}
