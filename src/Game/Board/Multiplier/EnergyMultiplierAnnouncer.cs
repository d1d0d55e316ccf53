/*
 * Waits for moments when new multipliers may have been reached, such as a started board, gained
 * energy or a return to the board camera. Each of them leads to UnlockAndAnnounceMultipliers,
 * which lets the handler unlock, activates the icon if needed and opens a due popup when nothing
 * is in its way. The main board must have been initialized first. A changed multiplier takes a
 * separate path and only shows its text.
 */
namespace RibbonRoom;

/// <summary>Announces unlocked multipliers with a popup when the player is on the board, and changed multipliers with a short text.</summary>
public sealed class EnergyMultiplierAnnouncer
    : GameComponent,
        IEventReceiver<BoardEvents.BoardInitialized>,
        IEventReceiver<ScreenChangeEvents.ScreenReadyForPopups>,
        IEventReceiver<CurrencyCounterEvents.UpdateEnergyCounter>,
        IEventReceiver<EnergyMultiplierEvents.MultiplierChanged>,
        IEventReceiver<ScreenEvents.NoDuePopupFound>
{
    public EnergyMultiplierSprites Sprites = null!;
    public EnergyMultiplierIcon Icon = null!;
    public FloatingMultiplierText FloatingMultiplierText = null!;

    private bool _isMainBoardInitialized,
        _isBoardReady = true;
    /// <summary>
    /// The energy that the counter shows, which can lag behind the saved amount.
    /// </summary>
    private int _energyShownOnCounter;

    private static EnergyMultiplierHandler Handler => CurrentGame.EnergyMultiplier;
    private static ScreenType? CurrentScreen => BoardSceneController.Instance?.ScreenNavigator.CurrentScreen;

    public override void OnEvent(ScreenEvents.BoardInteractivityChanged e) => _isBoardReady = e.IsInteractive;

    public void OnEvent(ScreenEvents.NoDuePopupFound e) => UnlockAndAnnounceMultipliers();

    public void OnEvent(EnergyMultiplierEvents.MultiplierChanged e) => FloatingMultiplierText.ShowMultiplier(e.Multiplier, Sprites);

    public void OnEvent(BoardEvents.BoardInitialized e)
    {
        _isMainBoardInitialized = !e.IsEventBoard;
        // Taken from the save before the unlock below, so that energy does not seem to be on its
        // way to the counter at the start.
        _energyShownOnCounter = e.PlayerSave.User.Energy;
        // Comes before the unlock, so that the handler first drops a multiplier that is no longer
        // available.
        Handler.LockUnavailableMultiplier();
        Handler.SetSprites(Sprites);
        UnlockAndAnnounceMultipliers();
    }

    public void OnEvent(ScreenChangeEvents.ScreenReadyForPopups e)
    {
        if (e.CameraOfNewScreen == e.CameraController.BoardCamera)
            UnlockAndAnnounceMultipliers();
    }

    public void OnEvent(CurrencyCounterEvents.UpdateEnergyCounter e)
    {
        if (e.IsEventEnergy)
            return;
        _energyShownOnCounter = e.CurrentEnergy;
        // Spent energy updates the shown amount but cannot reach a new multiplier, so only gains
        // go on.
        if (e.EnergyChange >= 1)
            UnlockAndAnnounceMultipliers();
    }

    private void UnlockAndAnnounceMultipliers()
    {
        var isMainBoardReady = _isBoardReady && _isMainBoardInitialized && CurrentScreen != ScreenType.BoardEventGameplay;
        if (!isMainBoardReady || Handler.Unlocks is not { } unlocks)
            return;
        // With 120 saved and 100 on the counter, 20 are still on their way, and the handler is
        // told so.
        var isEnergyFlyingToCounter = Handler.PlayerSave.User.Energy != _energyShownOnCounter;
        var duePopup = unlocks.UnlockMultipliers(isEnergyFlyingToCounter);
        // The inactive icon serves as the sign that the feature has not been started yet; one
        // multiplier unlocked by energy is enough to start it.
        if (!Icon.Node.Active && Handler.Entity!.EnergyUnlockedMultipliers.Count > 0)
            ActivateMultiplier(Handler.Entity.Multiplier);
        // The unlock above stands even if no popup can open at this moment.
        if (duePopup is { } popupType && CanOpenPopup())
        {
            EnergyMultiplierHandler.Log($"{popupType} popup triggered.");
            EnergyMultiplierPopup.Open(Handler, popupType, isAutomatic: true);
        }
    }

    /// <summary>
    /// Keeps an automatic popup from covering a tutorial or another popup, or from taking the place
    /// of one that is about to open.
    /// </summary>
    private bool CanOpenPopup() =>
        !Tutorials.IsTutorialActive
        && !PopupManager.IsAnyPopupActive()
        && CurrentScreen == ScreenType.Gameplay
        && !PopupManager.WillPopupOpenWhenIdle();

    private void ActivateMultiplier(int multiplier)
    {
        Handler.ActivateFeature();
        Icon.Initialize(Handler);
        Handler.Entity!.LogUnlockedMultipliers();
        EventBus<EnergyMultiplierEvents.MultiplierActivated>.Raise(new(multiplier));
        EnergyMultiplierHandler.Log($"Activated. Multiplier: {multiplier}");
    }
}
