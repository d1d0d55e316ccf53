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
        MiniTitle = null!;
    public Picture ChangeButtonImage = null!,
        SwitchButtonImage = null!,
        EnergyImage = null!,
        ResultImage = null!;
    public Label ChangeButtonText = null!,
        InfoText = null!,
        SwitchButtonText = null!,
        CostText = null!,
        LevelText = null!;
    public Sprite OnButtonBackgroundSprite = null!,
        OffButtonBackgroundSprite = null!;

    /// <summary>The chain whose items illustrate what a tap gives.</summary>
    public int SampleSetId;

    private EnergyMultiplierHandler _handler = null!;
    private EnergyMultiplierPopupType _popupType;
    private List<int> _availableMultipliers = [];
    private int _unlockedMultiplier = 1,
        _selectedMultiplier;
    private bool _isSwitchButtonOn;

    private EnergyMultiplierEntity Entity => _handler.Entity!;

    public override string GetName() =>
        _popupType switch
        {
            EnergyMultiplierPopupType.EnergyUnlock => $"energy_multiplier_energy_unlock_x{_unlockedMultiplier}",
            EnergyMultiplierPopupType.LevelUnlock => $"energy_multiplier_level_unlock_x{_unlockedMultiplier}",
            _ => $"energy_multiplier_x{_availableMultipliers.Max()}",
        };

    public static void Open(EnergyMultiplierHandler handler, EnergyMultiplierPopupType popupType, bool byItself = false)
    {
        if (!PopupManager.Service.IsTutorialActive() && !PopupManager.IsAnyPopupActive())
            PopupManager.Open<EnergyMultiplierPopup>(popup => popup.Initialize(handler, popupType), byItself: byItself);
    }

    public void Initialize(EnergyMultiplierHandler handler, EnergyMultiplierPopupType popupType)
    {
        (_handler, _popupType) = (handler, popupType);
        Entity.SortUnlocks();
        (_selectedMultiplier, _availableMultipliers, Detail) = (
            Entity.Multiplier,
            handler.GetAvailableMultipliers(),
            $"x{Entity.Multiplier}"
        );
        var (isMain, isLevel) = (popupType == EnergyMultiplierPopupType.Main, popupType == EnergyMultiplierPopupType.LevelUnlock);
        // A button that changes nothing would only puzzle her.
        ChangeButton.Active = isMain && _availableMultipliers.Exists(multiplier => multiplier != _selectedMultiplier);
        (OkButton.Active, MiniTitle.Active, SwitchButton.Active) = (!ChangeButton.Active, isLevel, !isMain && !isLevel);
        TitleText!.Text = GetLocalizedString(isLevel ? "key_unlocked" : "key_feature_name");
        if (!isMain)
            _unlockedMultiplier = (isLevel ? Entity.LevelUnlockedMultipliers : Entity.EnergyUnlockedMultipliers).Append(1).Max();
        if (SwitchButton.Active)
            SetSwitch(true);
        else
            UpdateView();
    }

    public void ChangeMultiplierClicked()
    {
        Select(_availableMultipliers[(_availableMultipliers.IndexOf(_selectedMultiplier) + 1) % _availableMultipliers.Count]);
        AnimationLoop.Named("Arrive").StartAnim(EnergyImage.Node);
        AnimationLoop.Named("Arrive").StartAnim(ResultImage.Node);
    }

    public void SwitchButtonClicked() => SetSwitch(!_isSwitchButtonOn);

    public override void ClosePopupClick()
    {
        EventBus<EnergyMultiplierEvents.PopupClosed>.Raise(new(_selectedMultiplier, _unlockedMultiplier, _popupType));
        Detail = $"x{_selectedMultiplier}";
        base.ClosePopupClick();
    }

    /// <summary>However it closed, the spawners and the button go back from the preview to what is saved.</summary>
    public override void OnPopupClosed()
    {
        if (_handler != null && _selectedMultiplier != Entity.Multiplier)
            EventBus<EnergyMultiplierEvents.MultiplierViewChanged>.Raise(new(Entity.Multiplier));
    }

    private void SetSwitch(bool isOn)
    {
        _isSwitchButtonOn = isOn;
        SwitchButtonImage.Sprite = isOn ? OnButtonBackgroundSprite : OffButtonBackgroundSprite;
        SwitchButtonText.Text = GetLocalizedString(isOn ? "key_on" : "key_off");
        Select(isOn ? _unlockedMultiplier : Entity.Multiplier);
    }

    private void Select(int multiplier)
    {
        _selectedMultiplier = multiplier;
        UpdateView();
        EventBus<EnergyMultiplierEvents.MultiplierViewChanged>.Raise(new(multiplier));
    }

    private void UpdateView()
    {
        var shown = _popupType == EnergyMultiplierPopupType.Main ? _selectedMultiplier : _unlockedMultiplier;
        var (energy, levels) = (_handler.Config!.GetMultiplierOptions(shown)?.UnlockEnergy ?? 0, LevelIncrease(shown));
        (EnergyImage.Sprite, CostText.Text) = (_handler.Assets.GetEnergySprite(shown), $"{shown}");
        (ChangeButtonImage.Sprite, ChangeButtonText.Text) = (_handler.Assets.GetButtonSprite(shown), $"x{shown}");
        ResultImage.Sprite = CurrentGame.MainBoard.GetExactItemData(SampleSetId, 1 + levels)?.Image;
        LevelText.Text = $"{Localizer.Text("key_level")} {1 + levels}";
        InfoText.Text = _popupType switch
        {
            EnergyMultiplierPopupType.LevelUnlock => GetLocalizedString("key_level_popup_info", energy, shown),
            EnergyMultiplierPopupType.EnergyUnlock when energy > 0 => GetLocalizedString(
                "key_energy_popup_info",
                Math.Max(energy, _handler.BoardEntity.User.Energy),
                shown
            ),
            EnergyMultiplierPopupType.EnergyUnlock => GetLocalizedString("key_energy_popup_info_no_energy", shown),
            _ when shown == 1 && _availableMultipliers.Count == 1 && FindNext() is { } next => GetLocalizedString(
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
    private EnergyMultiplierOptions? FindNext() =>
        _handler
            .GetUnlockedMultipliers()
            .Where(multiplier => multiplier > 1)
            .Order()
            .Select(_handler.Config!.GetMultiplierOptions)
            .FirstOrDefault();
}
