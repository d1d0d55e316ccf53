/*
 * Keeps the lists of multipliers unlocked by level and by energy, and of those whose popup has
 * been seen. Board, camera and energy events call UnlockAndAnnounceMultipliers, which fills the
 * unlocked lists, starts the feature and opens at most one popup. When a popup closes, its event
 * marks multipliers as seen and stores the selected one. BoardInitialized must come first, since
 * it sets the entity on which the rest depends.
 */
namespace RibbonRoom;

/// <summary>Unlocks multipliers by player level and energy, opens their popups and saves the player's choice.</summary>
public sealed class EnergyMultiplierController
    : GameComponent,
        IEventReceiver<BoardEvents.BoardInitialized>,
        IEventReceiver<CameraEvents.CameraChangeHandled>,
        IEventReceiver<PlayerDataEvents.UpdateEnergyCounter>,
        IEventReceiver<EnergyMultiplierEvents.MultiplierPopupClosed>,
        IEventReceiver<EnergyMultiplierEvents.MultiplierLowered>,
        IEventReceiver<ScreenEvents.OpenEventScreen>,
        IEventReceiver<EnergyMultiplierEvents.OpenPendingMultiplierPopups>
{
    public EnergyMultiplierSprites Sprites = null!;
    public EnergyMultiplierIcon Icon = null!;
    public FloatingMultiplierText FloatingAmountText = null!;

    /// <summary>
    /// Null until a board is initialized, and then still null if the handler has none; unlocking
    /// and popup results are skipped in that case.
    /// </summary>
    private EnergyMultiplierEntity? _entity;
    private bool _isEventBoard,
        _isGameplayEnabled = true;
    /// <summary>
    /// The main energy amount last reported to the counter; it may lag behind the player's real
    /// energy.
    /// </summary>
    private int _shownEnergyAmount;

    private static EnergyMultiplierHandler Handler => MasterController.Instance.FeatureManager.EnergyMultiplierHandler;

    public override void OnEvent(ScreenEvents.GameplayEnabledChanged e) => _isGameplayEnabled = e.IsEnabled;

    /// <summary>
    /// Blocks unlocking until the next BoardInitialized says which board is open.
    /// </summary>
    public void OnEvent(ScreenEvents.OpenEventScreen e) => _isEventBoard = true;

    public void OnEvent(EnergyMultiplierEvents.OpenPendingMultiplierPopups e) => UnlockAndAnnounceMultipliers();

    public void OnEvent(BoardEvents.BoardInitialized e)
    {
        _entity = Handler.Entity;
        _isEventBoard = e.IsEventBoard;
        _shownEnergyAmount = e.BoardEntity.User.Energy;
        // A saved x4 becomes x2 if x2 is now the highest unlocked. Max needs a list that is not
        // empty, and its result must be at least 1.
        _entity?.Multiplier = Math.Clamp(_entity.Multiplier, 1, Handler.GetUnlockedMultipliers().Max());
        Handler.SetSprites(Sprites);
        UnlockAndAnnounceMultipliers();
    }

    public void OnEvent(CameraEvents.CameraChangeHandled e)
    {
        if (e.CurrentCamera == e.CameraController.BoardCamera)
            UnlockAndAnnounceMultipliers();
    }

    public void OnEvent(PlayerDataEvents.UpdateEnergyCounter e)
    {
        if (e.IsEventEnergy)
            return;
        _shownEnergyAmount = e.CurrentAmount;
        // Spending only updates the shown amount; a gain of 1 or more can reach a new threshold.
        if (e.ChangeAmount >= 1)
            UnlockAndAnnounceMultipliers();
    }

    public void OnEvent(EnergyMultiplierEvents.MultiplierPopupClosed e)
    {
        if (_entity is not { } entity)
            return;
        if (e.PopupType == EnergyMultiplierPopupType.LevelUnlock)
        {
            AddMissingMultipliersTo(entity.LevelUnlockedMultipliers, [e.UnlockedMultiplier]);
            // Marks all multipliers unlocked by level as seen, not just the one in the popup, so
            // that several unlocked together do not each bring a popup.
            AddMissingMultipliersTo(entity.LevelUnlockPopupShownMultipliers, entity.LevelUnlockedMultipliers);
        }
        else if (e.PopupType == EnergyMultiplierPopupType.EnergyUnlock)
        {
            AddMissingMultipliersTo(entity.EnergyUnlockedMultipliers, [e.UnlockedMultiplier]);
            AddMissingMultipliersTo(entity.EnergyUnlockPopupShownMultipliers, entity.EnergyUnlockedMultipliers);
            // An energy unlock implies the level unlock. Filling both level lists keeps a level
            // popup from following for the same multiplier.
            AddMissingMultipliersTo(entity.LevelUnlockedMultipliers, entity.EnergyUnlockedMultipliers);
            AddMissingMultipliersTo(entity.LevelUnlockPopupShownMultipliers, entity.EnergyUnlockedMultipliers);
        }

        // Compared before the assignment on the next line, which would make both values equal.
        var hasMultiplierChanged = e.SelectedMultiplier != entity.Multiplier;
        entity.Multiplier = e.SelectedMultiplier;
        if (hasMultiplierChanged)
            FloatingAmountText.ShowMultiplier(entity.Multiplier, Sprites);
        // Closing the main popup without a new choice changes nothing, so it needs no save. The
        // unlock popups may have added to the lists and always save.
        if (hasMultiplierChanged || e.PopupType != EnergyMultiplierPopupType.Main)
            EventBusRaiser.SavePlayerData();
    }

    public void OnEvent(EnergyMultiplierEvents.MultiplierLowered e) => FloatingAmountText.ShowMultiplier(e.Multiplier, Sprites);

    /// <summary>
    /// Adds what is missing to the first list in place and returns true if it grew. Known 1, 2 with
    /// 2, 4 becomes 1, 2, 4; a second call adds nothing and returns false.
    /// </summary>
    private static bool AddMissingMultipliersTo(List<int> knownMultipliers, List<int> multipliers)
    {
        var missing = multipliers.Except(knownMultipliers).ToList();
        knownMultipliers.AddRange(missing);
        return missing.Count > 0;
    }

    private void UnlockAndAnnounceMultipliers()
    {
        if (!_isGameplayEnabled || _isEventBoard || _entity is not { } entity || Handler.Config is not { IsActive: true } config)
            return;
        var user = Handler.BoardEntity.User;
        var optionsForLevel = config.MultiplierOptions.FindAll(option => option.UnlockLevel <= user.Level);

        // While energy is still flying to the counter, the amount of energy unlocks no multiplier.
        var isAllEnergyShown = user.Energy == _shownEnergyAmount;
        // Chosen from the options that already fit the level, so enough energy alone unlocks
        // nothing. An option for level 10 and 100 energy stays locked at level 9 with 500 energy.
        List<SingleMultiplierConfig> optionsForEnergy = isAllEnergyShown
            ? optionsForLevel.FindAll(option => option.UnlockEnergy <= user.Energy)
            : [];

        var hasNewForLevel = AddMissingMultipliersTo(entity.LevelUnlockedMultipliers, GetMultipliersOfConfigs(optionsForLevel));
        var hasNewForEnergy = AddMissingMultipliersTo(entity.EnergyUnlockedMultipliers, GetMultipliersOfConfigs(optionsForEnergy));
        // Both lists are filled before this check, so one save covers both.
        if (hasNewForLevel || hasNewForEnergy)
            EventBusRaiser.SavePlayerData();
        // An active icon means that the feature has been started, so this does not repeat. A level
        // unlock alone does not start it.
        if (!Icon.Node.Active && entity.EnergyUnlockedMultipliers.Count > 0)
            ActivateFeature(entity.Multiplier);

        // Judged by the popups already seen, not by what was unlocked just now. A popup that could
        // not open therefore remains due at the next call.
        var isLevelPopupDue = optionsForLevel.Exists(option => !entity.LevelUnlockPopupShownMultipliers.Contains(option.Multiplier));
        var isEnergyPopupDue = optionsForEnergy.Exists(option => !entity.EnergyUnlockPopupShownMultipliers.Contains(option.Multiplier));
        // Energy goes first, because closing its popup settles the level popup of the same
        // multipliers too.
        if (isEnergyPopupDue)
            TryOpenUnlockPopup(EnergyMultiplierPopupType.EnergyUnlock, "Energy Unlock Popup Triggered.");
        else if (isLevelPopupDue)
            TryOpenUnlockPopup(EnergyMultiplierPopupType.LevelUnlock, "Level Unlock Popup Triggered.");
    }

    private static List<int> GetMultipliersOfConfigs(List<SingleMultiplierConfig> options) =>
        options.ConvertAll(option => option.Multiplier);

    /// <summary>
    /// Gives up silently if a tutorial, another popup or another screen is in the way. Nothing is
    /// marked as seen here, so a later event can try again.
    /// </summary>
    private void TryOpenUnlockPopup(EnergyMultiplierPopupType popupType, string logMessage)
    {
        if (IsTutorialActive() || PopupManager.IsAnyPopupActive())
            return;
        if (SceneController.Instance?.ScreenNavigator.CurrentScreen != ScreenType.Gameplay || PopupManager.WillDuePopupOpen())
            return;
        EnergyMultiplierHandler.Log(logMessage);
        EnergyMultiplierPopup.Open(Handler, popupType, isAutomatic: true);
    }

    /// <summary>
    /// Needs the handler's entity. The event goes out after the icon is set up, and lets the marks
    /// on spawners take over the multiplier.
    /// </summary>
    private void ActivateFeature(int multiplier)
    {
        Handler.ActivateFeature();
        Icon.Initialize(Handler);
        Handler.Entity!.LogUnlockedMultipliers();
        EventBus<EnergyMultiplierEvents.MultiplierActivated>.Raise(new(multiplier));
        EnergyMultiplierHandler.Log($"Activated. Multiplier: {multiplier}");
    }
}
