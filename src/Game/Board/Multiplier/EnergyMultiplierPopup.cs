using static RibbonRoom.EnergyMultiplierHandler;

namespace RibbonRoom;

/// <summary>Why the multiplier's popup is open.</summary>
public enum EnergyMultiplierPopupType
{
    Main,
    LevelUnlock,
    EnergyUnlock,
}

/// <summary>Lets the player choose a multiplier, or announces one that has come within reach.</summary>
public sealed class EnergyMultiplierPopup : BasePopup
{
    public Node ChangeButton = null!,
        OkButton = null!,
        SwitchButton = null!,
        LevelUnlockTitle = null!;
    public Picture ChangeButtonImage = null!,
        SwitchButtonImage = null!,
        EnergyImage = null!,
        ExampleItemImage = null!;
    public Label ChangeButtonText = null!,
        InfoText = null!,
        SwitchButtonText = null!,
        CostText = null!,
        ExampleItemLevelText = null!;
    public Sprite SwitchOnBackground = null!,
        SwitchOffBackground = null!;

    /// <summary>The chain whose items illustrate what a tap gives.</summary>
    public int ExampleItemSetId;

    private EnergyMultiplierHandler _handler = null!;
    private EnergyMultiplierPopupType _popupType;
    private List<int> _availableMultipliers = [];
    private int _unlockedMultiplier = 1,
        _selectedMultiplier;
    private bool _isSwitchButtonOn;

    private EnergyMultiplierEntity Entity => _handler.Entity!;

    public override string GetReportedName() =>
        _popupType switch
        {
            EnergyMultiplierPopupType.EnergyUnlock => $"energy_multiplier_energy_unlock_x{_unlockedMultiplier}",
            EnergyMultiplierPopupType.LevelUnlock => $"energy_multiplier_level_unlock_x{_unlockedMultiplier}",
            _ => $"energy_multiplier_x{_availableMultipliers.Max()}",
        };

    public static void Open(EnergyMultiplierHandler handler, EnergyMultiplierPopupType popupType, bool isAutomatic = false)
    {
        if (!PopupManager.PopupService.IsTutorialActive() && !PopupManager.IsAnyPopupActive())
            PopupManager.Open<EnergyMultiplierPopup>(popup => popup.Initialize(handler, popupType), isAutomatic: isAutomatic);
    }

    public void Initialize(EnergyMultiplierHandler handler, EnergyMultiplierPopupType popupType)
    {
        (_handler, _popupType) = (handler, popupType);
        Entity.SortUnlockedMultipliers();
        (_selectedMultiplier, _availableMultipliers, ReportDetail) = (
            Entity.Multiplier,
            handler.GetAffordableMultipliers(),
            $"x{Entity.Multiplier}"
        );
        var (isMain, isLevel) = (popupType == EnergyMultiplierPopupType.Main, popupType == EnergyMultiplierPopupType.LevelUnlock);
        // A button that changes nothing would only puzzle her.
        ChangeButton.Active = isMain && _availableMultipliers.Exists(multiplier => multiplier != _selectedMultiplier);
        (OkButton.Active, LevelUnlockTitle.Active, SwitchButton.Active) = (!ChangeButton.Active, isLevel, !isMain && !isLevel);
        TitleText!.Text = GetLocalizedString(isLevel ? "key_unlocked" : "key_feature_name");
        if (!isMain)
            _unlockedMultiplier = (isLevel ? Entity.LevelUnlockedMultipliers : Entity.EnergyUnlockedMultipliers).Append(1).Max();
        if (SwitchButton.Active)
            SetSwitch(true);
        else
            UpdateView();
    }

    public void OnChangeMultiplierClicked()
    {
        PreviewMultiplier(_availableMultipliers[(_availableMultipliers.IndexOf(_selectedMultiplier) + 1) % _availableMultipliers.Count]);
        AnimationLoop.Named("Arrive").StartAnimation(EnergyImage.Node);
        AnimationLoop.Named("Arrive").StartAnimation(ExampleItemImage.Node);
    }

    public void OnSwitchClicked() => SetSwitch(!_isSwitchButtonOn);

    public override void OnCloseClicked()
    {
        EventBus<EnergyMultiplierEvents.PopupClosed>.Raise(new(_selectedMultiplier, _unlockedMultiplier, _popupType));
        ReportDetail = $"x{_selectedMultiplier}";
        base.OnCloseClicked();
    }

    /// <summary>However it closed, the spawners and the button go back from the preview to what is saved.</summary>
    public override void OnPopupClosed()
    {
        if (_handler != null && _selectedMultiplier != Entity.Multiplier)
            EventBus<EnergyMultiplierEvents.ShownMultiplierChanged>.Raise(new(Entity.Multiplier));
    }

    private void SetSwitch(bool isOn)
    {
        _isSwitchButtonOn = isOn;
        SwitchButtonImage.Sprite = isOn ? SwitchOnBackground : SwitchOffBackground;
        SwitchButtonText.Text = GetLocalizedString(isOn ? "key_on" : "key_off");
        PreviewMultiplier(isOn ? _unlockedMultiplier : Entity.Multiplier);
    }

    private void PreviewMultiplier(int multiplier)
    {
        _selectedMultiplier = multiplier;
        UpdateView();
        EventBus<EnergyMultiplierEvents.ShownMultiplierChanged>.Raise(new(multiplier));
    }

    private void UpdateView()
    {
        var shown = _popupType == EnergyMultiplierPopupType.Main ? _selectedMultiplier : _unlockedMultiplier;
        var (energy, levels) = (_handler.Config!.GetMultiplierOptions(shown)?.UnlockEnergy ?? 0, GetLevelIncrease(shown));
        (EnergyImage.Sprite, CostText.Text) = (_handler.Sprites.GetEnergySprite(shown), $"{shown}");
        (ChangeButtonImage.Sprite, ChangeButtonText.Text) = (_handler.Sprites.GetButtonSprite(shown), $"x{shown}");
        ExampleItemImage.Sprite = CurrentGame.MainBoardData.GetExactItemData(ExampleItemSetId, 1 + levels)?.Image;
        ExampleItemLevelText.Text = $"{Localizer.GetText("key_level")} {1 + levels}";
        InfoText.Text = _popupType switch
        {
            EnergyMultiplierPopupType.LevelUnlock => GetLocalizedString("key_level_popup_info", energy, shown),
            EnergyMultiplierPopupType.EnergyUnlock when energy > 0 => GetLocalizedString(
                "key_energy_popup_info",
                Math.Max(energy, _handler.BoardEntity.User.Energy),
                shown
            ),
            EnergyMultiplierPopupType.EnergyUnlock => GetLocalizedString("key_energy_popup_info_no_energy", shown),
            _ when shown == 1 && _availableMultipliers.Count == 1 && FindNextUnlockedMultiplier() is { } next => GetLocalizedString(
                "key_level_popup_info",
                next.UnlockEnergy,
                next.Multiplier
            ),
            _ when shown == 1 => GetLocalizedString("key_main_popup_info1"),
            _ => GetLocalizedString("key_main_popup_info2", shown, levels)
                + (energy > 0 ? "\n" + GetLocalizedString("key_main_popup_info3", energy) : ""),
        };
    }

    /// <summary>The smallest multiplier that she has, but lacks the energy to switch on.</summary>
    private EnergyMultiplierOptions? FindNextUnlockedMultiplier() =>
        _handler
            .GetUnlockedMultipliers()
            .Where(multiplier => multiplier > 1)
            .Order()
            .Select(_handler.Config!.GetMultiplierOptions)
            .FirstOrDefault();
}
