/*
 * Decides when multipliers become available and introduces them to the player. Board, screen,
 * energy and pending-popup events lead to UnlockAndAnnounceMultipliers, which records new unlocks
 * in the entity, activates the button and opens an unlock popup that is due. MultiplierPopupClosed
 * brings back the result, which is stored in the same entity. BoardInitialized must come first,
 * because it caches the entity, and without one the unlock check and the popup result are ignored.
 */
namespace RibbonRoom;

/// <summary>Unlocks multipliers by player level and energy, opens their popups and saves the player's choice.</summary>
public sealed class EnergyMultiplierUnlocker
    : GameComponent,
        IEventReceiver<BoardEvents.BoardInitialized>,
        IEventReceiver<ScreenChangeEvents.ScreenReadyForPopups>,
        IEventReceiver<PlayerDataEvents.UpdateEnergyCounter>,
        IEventReceiver<EnergyMultiplierEvents.MultiplierPopupClosed>,
        IEventReceiver<EnergyMultiplierEvents.MultiplierLowered>,
        IEventReceiver<ScreenEvents.OpenEventScreen>,
        IEventReceiver<EnergyMultiplierEvents.OpenPendingMultiplierPopups>
{
    public EnergyMultiplierSprites Sprites = null!;
    public EnergyMultiplierIcon Icon = null!;
    public FloatingMultiplierText FloatingMultiplierText = null!;

    private EnergyMultiplierEntity? _entity;
    private bool _isEventBoard,
        _isBoardReady = true;
    /// <summary>
    /// The energy last reported for the counter, which can lag behind the user's real energy.
    /// </summary>
    private int _energyShownOnCounter;

    private static EnergyMultiplierHandler Handler => CurrentGame.EnergyMultiplier;

    /// <summary>
    /// The flag starts as true, so unlocking need not wait for a first event. Becoming interactive
    /// does not itself start a check; the next event that does will see the new value.
    /// </summary>
    public override void OnEvent(ScreenEvents.BoardInteractivityChanged e) => _isBoardReady = e.IsInteractive;

    /// <summary>
    /// Blocks unlocking from now on, until BoardInitialized reports a board that is not an event
    /// board.
    /// </summary>
    public void OnEvent(ScreenEvents.OpenEventScreen e) => _isEventBoard = true;

    public void OnEvent(EnergyMultiplierEvents.OpenPendingMultiplierPopups e) => UnlockAndAnnounceMultipliers();

    public void OnEvent(BoardEvents.BoardInitialized e)
    {
        _entity = Handler.Entity;
        _isEventBoard = e.IsEventBoard;
        _energyShownOnCounter = e.PlayerSave.User.Energy;
        // Lowers a saved multiplier that is above the highest unlocked one: 8 saved with [1, 2, 4]
        // unlocked gives 4. The list has at least the entry 1, so Max has a value.
        _entity?.Multiplier = Math.Clamp(_entity.Multiplier, 1, Handler.GetUnlockedMultipliers().Max());
        // Must precede the check below, which may initialize the icon, and the icon draws itself
        // with these sprites.
        Handler.SetSprites(Sprites);
        UnlockAndAnnounceMultipliers();
    }

    public void OnEvent(ScreenChangeEvents.ScreenReadyForPopups e)
    {
        if (e.CameraOfNewScreen == e.CameraController.BoardCamera)
            UnlockAndAnnounceMultipliers();
    }

    public void OnEvent(PlayerDataEvents.UpdateEnergyCounter e)
    {
        if (e.IsEventEnergy)
            return;
        // Stored before the check, which compares it with the user's energy.
        _energyShownOnCounter = e.CurrentEnergy;
        // Spending energy cannot unlock anything, so only a gain starts the check.
        if (e.EnergyChange >= 1)
            UnlockAndAnnounceMultipliers();
    }

    public void OnEvent(EnergyMultiplierEvents.MultiplierPopupClosed e)
    {
        if (_entity is not { } entity)
            return;
        AddUnlockAndMarkAsAnnounced(entity, e.PopupType, e.AnnouncedMultiplier);
        // Compared before the next line overwrites the old value.
        var hasMultiplierChanged = e.SelectedMultiplier != entity.Multiplier;
        entity.Multiplier = e.SelectedMultiplier;
        if (hasMultiplierChanged)
            FloatingMultiplierText.ShowMultiplier(entity.Multiplier, Sprites);
        // An unlock popup changes the lists of announced multipliers even if the selection stays
        // the same, so it needs a save too.
        if (hasMultiplierChanged || e.PopupType != EnergyMultiplierPopupType.Main)
            EventRaiser.RequestPlayerDataSave();
    }

    private static void AddUnlockAndMarkAsAnnounced(
        EnergyMultiplierEntity entity,
        EnergyMultiplierPopupType popupType,
        int unlockedMultiplier
    )
    {
        if (popupType == EnergyMultiplierPopupType.LevelUnlock)
        {
            TryAddNewMultipliers(entity.LevelUnlockedMultipliers, [unlockedMultiplier]);
            // Marks all level unlocks as shown, not just the announced one. If 2 and 4 are
            // unlocked together, the popup for 4 covers both.
            TryAddNewMultipliers(entity.LevelUnlockPopupShownMultipliers, entity.LevelUnlockedMultipliers);
        }
        else if (popupType == EnergyMultiplierPopupType.EnergyUnlock)
        {
            TryAddNewMultipliers(entity.EnergyUnlockedMultipliers, [unlockedMultiplier]);
            TryAddNewMultipliers(entity.EnergyUnlockPopupShownMultipliers, entity.EnergyUnlockedMultipliers);
            // Reaching a multiplier by energy settles its level unlock as well, so no level popup
            // follows for it.
            MarkMultipliersAsUnlockedByLevelAndAnnounced(entity, entity.EnergyUnlockedMultipliers);
        }
    }

    private static void MarkMultipliersAsUnlockedByLevelAndAnnounced(EnergyMultiplierEntity entity, List<int> multipliers)
    {
        TryAddNewMultipliers(entity.LevelUnlockedMultipliers, multipliers);
        TryAddNewMultipliers(entity.LevelUnlockPopupShownMultipliers, multipliers);
    }

    /// <summary>
    /// The handler has already stored the lowered value and requests the save itself, so only the
    /// banner is left to show.
    /// </summary>
    public void OnEvent(EnergyMultiplierEvents.MultiplierLowered e) => FloatingMultiplierText.ShowMultiplier(e.Multiplier, Sprites);

    /// <summary>
    /// Extends the first list in place and returns whether it grew. Known [2] with new [2, 4]
    /// becomes [2, 4] and returns true; a repeat returns false and so causes no save.
    /// </summary>
    private static bool TryAddNewMultipliers(List<int> knownMultipliers, List<int> newMultipliers)
    {
        var missing = newMultipliers.Except(knownMultipliers).ToList();
        knownMultipliers.AddRange(missing);
        return missing.Count > 0;
    }

    private void UnlockAndAnnounceMultipliers()
    {
        if (!_isBoardReady || _isEventBoard || _entity is not { } entity || Handler.Config is not { IsActive: true } config)
            return;
        var user = Handler.PlayerSave.User;
        // The energy options are picked from these, so a multiplier needs both conditions. Enough
        // energy below the required level unlocks nothing.
        var optionsForLevel = config.MultiplierOptions.FindAll(option => option.UnlockLevel <= user.Level);

        // Energy that is still flying to the counter does not unlock a multiplier yet.
        var isEnergyFlyingToCounter = user.Energy != _energyShownOnCounter;
        List<SingleMultiplierConfig> optionsForEnergy = isEnergyFlyingToCounter
            ? []
            : optionsForLevel.FindAll(option => option.UnlockEnergy <= user.Energy);

        // Recorded before the next step, which reads the energy unlocks to decide on activation.
        UnlockMultipliers(entity, optionsForLevel, optionsForEnergy);
        // The icon's active node doubles as the sign that the feature is activated, so later
        // checks skip this step.
        if (!Icon.Node.Active && entity.EnergyUnlockedMultipliers.Count > 0)
            ActivateMultiplier(entity.Multiplier);
        OpenPendingUnlockPopup(entity, optionsForLevel, optionsForEnergy);
    }

    private static void UnlockMultipliers(
        EnergyMultiplierEntity entity,
        List<SingleMultiplierConfig> unlockedByLevel,
        List<SingleMultiplierConfig> unlockedByEnergy
    )
    {
        // Two separate calls on purpose of effect: joined in one || expression, a new level unlock
        // would skip the energy list.
        var hasNewForLevel = TryAddNewMultipliers(entity.LevelUnlockedMultipliers, GetMultipliersFromConfigs(unlockedByLevel));
        var hasNewForEnergy = TryAddNewMultipliers(entity.EnergyUnlockedMultipliers, GetMultipliersFromConfigs(unlockedByEnergy));
        if (hasNewForLevel || hasNewForEnergy)
            EventRaiser.RequestPlayerDataSave();
    }

    private void OpenPendingUnlockPopup(
        EnergyMultiplierEntity entity,
        List<SingleMultiplierConfig> unlockedByLevel,
        List<SingleMultiplierConfig> unlockedByEnergy
    )
    {
        // The lists of shown popups are filled when a popup closes, not when it is requested. A
        // popup that could not open therefore stays due and is tried again at the next check.
        var isLevelPopupDue = unlockedByLevel.Exists(option => !entity.LevelUnlockPopupShownMultipliers.Contains(option.Multiplier));
        var isEnergyPopupDue = unlockedByEnergy.Exists(option => !entity.EnergyUnlockPopupShownMultipliers.Contains(option.Multiplier));
        // Energy goes first, since closing that popup also marks the level announcement as shown.
        if (isEnergyPopupDue)
            TryOpenMultiplierUnlockPopup(EnergyMultiplierPopupType.EnergyUnlock, "Energy Unlock Popup Triggered.");
        else if (isLevelPopupDue)
            TryOpenMultiplierUnlockPopup(EnergyMultiplierPopupType.LevelUnlock, "Level Unlock Popup Triggered.");
    }

    private static List<int> GetMultipliersFromConfigs(List<SingleMultiplierConfig> configs) =>
        configs.ConvertAll(option => option.Multiplier);

    private void TryOpenMultiplierUnlockPopup(EnergyMultiplierPopupType popupType, string logMessage)
    {
        if (IsTutorialActive() || PopupManager.IsAnyPopupActive())
            return;
        // Without a scene controller the screen is null, which differs from Gameplay, so this
        // returns as well.
        if (BoardSceneController.Instance?.ScreenNavigator.CurrentScreen != ScreenType.Gameplay || PopupManager.WillPopupOpenWhenIdle())
            return;
        EnergyMultiplierHandler.Log(logMessage);
        EnergyMultiplierPopup.Open(Handler, popupType, isAutomatic: true);
    }

    private void ActivateMultiplier(int multiplier)
    {
        // Comes before the icon and the event, because the handler gives out no tooltip or spawner
        // sprite until it is activated.
        Handler.ActivateFeature();
        Icon.Initialize(Handler);
        Handler.Entity!.LogUnlockedMultipliers();
        EventBus<EnergyMultiplierEvents.MultiplierActivated>.Raise(new(multiplier));
        EnergyMultiplierHandler.Log($"Activated. Multiplier: {multiplier}");
    }
}
