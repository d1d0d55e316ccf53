namespace RibbonRoom;

/// <summary>Unlocks the multipliers by level and by energy, announces them, and keeps the player's choice.</summary>
public sealed class EnergyMultiplierController
    : BaseSubscriber,
        IEventReceiver<BoardEvent.InitializeBoard>,
        IEventReceiver<CameraEvent.CameraChangeCompletedPostEvent>,
        IEventReceiver<EntityUpdateEvent.EnergyUpdateUI>,
        IEventReceiver<EnergyMultiplierEvents.PopupClosed>,
        IEventReceiver<EnergyMultiplierEvents.SteppedDown>,
        IEventReceiver<CanvasEvent.OpenEventScreen>,
        IEventReceiver<EnergyMultiplierEvents.CheckMultiplierPopups>
{
    public EnergyMultiplierAssetContainer Assets = null!;
    public EnergyMultiplierIcon Icon = null!;
    public EnergyMultiplierFloatingText FloatingText = null!;

    private EnergyMultiplierEntity? _entity;
    private bool _isEventBoard,
        _isGameplayEnabled = true;
    private int _uiEnergy;

    private static EnergyMultiplierHandler Handler => MasterController.Instance.MasterFeatureHandler.EnergyMultiplierHandler;

    public override void OnEvent(CanvasEvent.GameplayStatusUpdate e) => _isGameplayEnabled = e.EnableGameplay;

    public void OnEvent(CanvasEvent.OpenEventScreen e) => _isEventBoard = true;

    public void OnEvent(EnergyMultiplierEvents.CheckMultiplierPopups e) => CheckMultipliers();

    public void OnEvent(BoardEvent.InitializeBoard e)
    {
        (_entity, _isEventBoard, _uiEnergy) = (Handler.Entity, e.IsEventBoard, e.BoardEntity.User.Energy);
        _entity?.Multiplier = Math.Clamp(_entity.Multiplier, 1, Handler.GetUnlockedMultipliers().Max());
        Handler.SetData(Assets);
        CheckMultipliers();
    }

    public void OnEvent(CameraEvent.CameraChangeCompletedPostEvent e)
    {
        if (e.CurrentCamera == e.CameraController.GameplayCamera)
            CheckMultipliers();
    }

    public void OnEvent(EntityUpdateEvent.EnergyUpdateUI e)
    {
        if (e.IsEventEnergy)
            return;
        _uiEnergy = e.CurrentAmount;
        if (e.ChangeAmount >= 1)
            CheckMultipliers();
    }

    public void OnEvent(EnergyMultiplierEvents.PopupClosed e)
    {
        if (_entity is not { } entity)
            return;
        if (e.PopupType == EnergyMultiplierPopupType.LevelUnlock)
        {
            Include(entity.LevelUnlockedMultipliers, [e.UnlockedMultiplier]);
            Include(entity.LevelUnlockPopupShownMultipliers, entity.LevelUnlockedMultipliers);
        }
        else if (e.PopupType == EnergyMultiplierPopupType.EnergyUnlock)
        {
            Include(entity.EnergyUnlockedMultipliers, [e.UnlockedMultiplier]);
            Include(entity.EnergyUnlockPopupShownMultipliers, entity.EnergyUnlockedMultipliers);
            Include(entity.LevelUnlockedMultipliers, entity.EnergyUnlockedMultipliers);
            Include(entity.LevelUnlockPopupShownMultipliers, entity.EnergyUnlockedMultipliers);
        }

        var changed = e.SelectedMultiplier != entity.Multiplier;
        entity.Multiplier = e.SelectedMultiplier;
        if (changed)
            FloatingText.Initialize(entity.Multiplier, Assets);
        if (changed || e.PopupType != EnergyMultiplierPopupType.Main)
            EventBusRaiser.SaveBoard();
    }

    public void OnEvent(EnergyMultiplierEvents.SteppedDown e) => FloatingText.Initialize(e.Multiplier, Assets);

    private static bool Include(List<int> list, List<int> multipliers)
    {
        var more = multipliers.Except(list).ToList();
        list.AddRange(more);
        return more.Count > 0;
    }

    private void CheckMultipliers()
    {
        if (!_isGameplayEnabled || _isEventBoard || _entity is not { } entity || Handler.Config is not { IsActive: true } config)
            return;
        var user = Handler.BoardEntity.User;
        var (levelPending, energyPending, isNew) = (false, false, false);
        foreach (var option in config.MultiplierOptions.Where(option => option.UnlockLevel <= user.Level))
        {
            levelPending |= !entity.LevelUnlockPopupShownMultipliers.Contains(option.Multiplier);
            isNew |= Include(entity.LevelUnlockedMultipliers, [option.Multiplier]);

            // Energy that is still flying to the counter does not count yet.
            if (user.Energy != _uiEnergy || user.Energy < option.UnlockEnergy)
                continue;
            energyPending |= !entity.EnergyUnlockPopupShownMultipliers.Contains(option.Multiplier);
            isNew |= Include(entity.EnergyUnlockedMultipliers, [option.Multiplier]);
        }

        if (isNew)
            EventBusRaiser.SaveBoard();
        if (!Icon.Node.Active && entity.EnergyUnlockedMultipliers.Count > 0)
            ActivateMultiplier(entity.Multiplier);
        if (!(levelPending || energyPending) || IsTutorialActive() || PopupManager.IsAnyPopupActive())
            return;
        if (SceneController.Instance?.ScreenNavigator.CurrentScreen != ScreenType.Gameplay || PopupManager.WillPopupOpen())
            return;
        EnergyMultiplierHandler.Log(energyPending ? "Energy Unlock Popup Triggered." : "Level Unlock Popup Triggered.");
        EnergyMultiplierPopup.Open(
            Handler,
            energyPending ? EnergyMultiplierPopupType.EnergyUnlock : EnergyMultiplierPopupType.LevelUnlock,
            byItself: true
        );
    }

    private void ActivateMultiplier(int multiplier)
    {
        Handler.SetActive();
        Icon.Initialize(Handler);
        Handler.Entity!.LogUnlocks();
        EventBus<EnergyMultiplierEvents.MultiplierActivated>.Raise(new(multiplier));
        EnergyMultiplierHandler.Log($"Activated. Multiplier: {multiplier}");
    }
}
