/*
 * Presents three popup types in one view: Main cycles through the affordable multipliers,
 * LevelUnlock announces a multiplier reached by level, and EnergyUnlock announces one with an
 * on/off switch. Open requests the popup, and Initialize reads the handler and its entity,
 * arranges the buttons and draws the view. A choice changes only _selectedMultiplier and is
 * broadcast as a preview. OnCloseClicked passes the announcement and the choice to the handler,
 * and OnPopupClosed broadcasts the saved multiplier if the preview still differs from it.
 */
using static RibbonRoom.EnergyMultiplierHandler;

namespace RibbonRoom;

/// <summary>Lets the player choose a multiplier, or announces a newly unlocked one.</summary>
public sealed class EnergyMultiplierPopup : BasePopup
{
    public Node ChangeMultiplierButton = null!,
        OkButton = null!,
        MultiplierSwitch = null!,
        FeatureNameText = null!;
    public Picture ChangeMultiplierButtonImage = null!,
        MultiplierSwitchImage = null!,
        EnergyImage = null!,
        ExampleItemImage = null!;
    public Label ChangeMultiplierButtonText = null!,
        InfoText = null!,
        MultiplierSwitchText = null!,
        EnergyCostText = null!,
        ExampleItemLevelText = null!;
    public Sprite MultiplierSwitchOnSprite = null!,
        MultiplierSwitchOffSprite = null!;

    /// <summary>The item set that illustrates the effect of a multiplier.</summary>
    public int ExampleItemSetId;

    private EnergyMultiplierHandler _handler = null!;
    private EnergyMultiplierPopupType _popupType;
    /// <summary>
    /// After Initialize this holds at least the multiplier 1, which the handler puts first. The Max
    /// and the modulo in this class rely on that.
    /// </summary>
    private List<int> _availableMultipliers = [];
    /// <summary>
    /// The announced multiplier stays 1 in the Main popup, which announces nothing.
    /// </summary>
    private int _announcedMultiplier = 1,
        _selectedMultiplier;
    private bool _isMultiplierSwitchOn;

    /// <summary>
    /// Usable only after Initialize has set the handler, and only if that handler has an entity.
    /// </summary>
    private EnergyMultiplierEntity Entity => _handler.Entity!;

    public override string GetNameForAnalytics() =>
        _popupType switch
        {
            EnergyMultiplierPopupType.EnergyUnlock => $"energy_multiplier_energy_unlock_x{_announcedMultiplier}",
            EnergyMultiplierPopupType.LevelUnlock => $"energy_multiplier_level_unlock_x{_announcedMultiplier}",
            _ => $"energy_multiplier_x{_availableMultipliers.Max()}",
        };

    public static void Open(EnergyMultiplierHandler handler, EnergyMultiplierPopupType popupType, bool isAutomatic = false)
    {
        // The request is dropped, not queued, during a tutorial or while another popup is active.
        if (!Tutorials.IsTutorialActive && !PopupManager.IsAnyPopupActive())
            PopupManager.Open<EnergyMultiplierPopup>(popup => popup.Initialize(handler, popupType), isAutomatic: isAutomatic);
    }

    public void Initialize(EnergyMultiplierHandler handler, EnergyMultiplierPopupType popupType)
    {
        _handler = handler;
        _popupType = popupType;
        Entity.SortUnlockedMultipliers();
        _selectedMultiplier = Entity.Multiplier;
        // A snapshot: energy gained while the popup is open does not add choices.
        _availableMultipliers = handler.GetAffordableMultipliers();
        PopupDetailForAnalytics = $"x{Entity.Multiplier}";
        // Needs the popup type, the selection and the available multipliers, so it comes after
        // they are set.
        ShowButtonsAndTitle();

        switch (popupType)
        {
            case EnergyMultiplierPopupType.LevelUnlock:
                // Only the highest multiplier is announced, so [2, 4] gives 4. DefaultIfEmpty
                // keeps Max from throwing if nothing is unlocked yet.
                _announcedMultiplier = Entity.LevelUnlockedMultipliers.DefaultIfEmpty(1).Max();
                UpdateView();
                break;
            case EnergyMultiplierPopupType.EnergyUnlock:
                _announcedMultiplier = Entity.EnergyUnlockedMultipliers.DefaultIfEmpty(1).Max();
                // The switch starts on, so a player who just closes the popup selects the new
                // multiplier. The level popup instead keeps the saved one selected.
                SwitchMultiplierAndUpdateView(isOn: true);
                break;
            default:
                UpdateView();
                break;
        }
    }

    private void ShowButtonsAndTitle()
    {
        // This can be true with a saved multiplier that is no longer affordable: with 4 selected
        // and [1, 2] available, the player can still change.
        var canChange = _availableMultipliers.Exists(multiplier => multiplier != _selectedMultiplier);
        ChangeMultiplierButton.Active = _popupType == EnergyMultiplierPopupType.Main && canChange;
        // Exactly one of the two buttons is visible, so the popup always offers one to press.
        OkButton.Active = !ChangeMultiplierButton.Active;
        var isLevelUnlock = _popupType == EnergyMultiplierPopupType.LevelUnlock;
        FeatureNameText.Active = isLevelUnlock;
        MultiplierSwitch.Active = _popupType == EnergyMultiplierPopupType.EnergyUnlock;
        TitleText!.Text = GetLocalizedString(isLevelUnlock ? "key_unlocked" : "key_feature_name");
    }

    public void OnChangeMultiplierClicked()
    {
        // Wraps around: in [1, 2, 4], the step after 4 is index 3 % 3 = 0, which is 1. A selection
        // missing from the list has index -1 and also leads to the first entry.
        var nextIndex = (_availableMultipliers.IndexOf(_selectedMultiplier) + 1) % _availableMultipliers.Count;
        PreviewMultiplier(_availableMultipliers[nextIndex]);
        AnimationPreset.GetByName("Arrive").StartAnimation(EnergyImage.Node);
        AnimationPreset.GetByName("Arrive").StartAnimation(ExampleItemImage.Node);
    }

    public void OnMultiplierSwitchClicked() => SwitchMultiplierAndUpdateView(!_isMultiplierSwitchOn);

    public override void OnCloseClicked()
    {
        _handler.Unlocks?.MarkAsAnnounced(_announcedMultiplier, _popupType);
        _handler.SelectMultiplier(_selectedMultiplier);
        PopupDetailForAnalytics = $"x{_selectedMultiplier}";
        base.OnCloseClicked();
    }

    /// <summary>The spawners and the button show the saved multiplier again, instead of the previewed one.</summary>
    public override void OnPopupClosed()
    {
        // The handler is still null if the popup closes without having been initialized.
        if (_handler != null && _selectedMultiplier != Entity.Multiplier)
            EventBus<EnergyMultiplierEvents.ShownMultiplierChanged>.Raise(new(Entity.Multiplier));
    }

    private void SwitchMultiplierAndUpdateView(bool isOn)
    {
        _isMultiplierSwitchOn = isOn;
        MultiplierSwitchImage.Sprite = isOn ? MultiplierSwitchOnSprite : MultiplierSwitchOffSprite;
        MultiplierSwitchText.Text = GetLocalizedString(isOn ? "key_on" : "key_off");
        // Off returns to the saved multiplier, not to 1. With 2 saved and 4 announced, the switch
        // alternates between 4 and 2.
        PreviewMultiplier(isOn ? _announcedMultiplier : Entity.Multiplier);
    }

    /// <summary>
    /// Changes what the board displays but leaves the entity alone, so the choice can still be
    /// dropped.
    /// </summary>
    private void PreviewMultiplier(int multiplier)
    {
        _selectedMultiplier = multiplier;
        UpdateView();
        EventBus<EnergyMultiplierEvents.ShownMultiplierChanged>.Raise(new(multiplier));
    }

    private void UpdateView()
    {
        // The unlock popups keep explaining the announced multiplier even when the switch is off
        // and another one is selected.
        var shownMultiplier = _popupType == EnergyMultiplierPopupType.Main ? _selectedMultiplier : _announcedMultiplier;
        // A multiplier without a config counts as needing no energy, and the texts below then
        // leave the requirement out.
        var unlockEnergy = _handler.Config!.FindMultiplierConfig(shownMultiplier)?.UnlockEnergy ?? 0;
        var levelIncrease = GetItemLevelIncrease(shownMultiplier);
        // The example starts from an item of level 1, so an increase of 2 shows level 3.
        var exampleItemLevel = 1 + levelIncrease;
        EnergyImage.Sprite = _handler.Sprites.GetEnergySprite(shownMultiplier);
        EnergyCostText.Text = $"{shownMultiplier}";
        ChangeMultiplierButtonImage.Sprite = _handler.Sprites.GetButtonSprite(shownMultiplier);
        ChangeMultiplierButtonText.Text = $"x{shownMultiplier}";
        ExampleItemImage.Sprite = CurrentGame.MainBoardData.GetItemData(ExampleItemSetId, exampleItemLevel)?.Image;
        ExampleItemLevelText.Text = $"{Localizer.GetText("key_level")} {exampleItemLevel}";
        InfoText.Text = _popupType switch
        {
            EnergyMultiplierPopupType.LevelUnlock => GetLocalizedString("key_level_popup_info", unlockEnergy, shownMultiplier),
            EnergyMultiplierPopupType.EnergyUnlock => GetUnlockInfoText(shownMultiplier, unlockEnergy),
            _ => GetMultiplierInfoText(shownMultiplier, unlockEnergy, levelIncrease),
        };
    }

    private string GetUnlockInfoText(int multiplier, int requiredEnergy)
    {
        if (requiredEnergy <= 0)
            return GetLocalizedString("key_energy_popup_info_no_energy", multiplier);
        // Shows the player's own energy once it exceeds the requirement: 100 required and 130
        // owned gives 130, while 80 owned gives 100.
        var shownEnergy = Math.Max(requiredEnergy, _handler.PlayerSave.User.Energy);
        return GetLocalizedString("key_energy_popup_info", shownEnergy, multiplier);
    }

    private string GetMultiplierInfoText(int multiplier, int requiredEnergy, int levelIncrease)
    {
        if (multiplier == 1)
            return GetInfoTextForMultiplierOne();
        var effectText = GetLocalizedString("key_main_popup_info2", multiplier, levelIncrease);
        // The requirement goes on a second line, and only if there is one.
        return requiredEnergy > 0 ? effectText + "\n" + GetLocalizedString("key_main_popup_info3", requiredEnergy) : effectText;
    }

    private string GetInfoTextForMultiplierOne()
    {
        // The list includes 1 in any case, so a single entry means that no higher multiplier is
        // affordable.
        var lacksEnergyToMultiply = _availableMultipliers.Count == 1;
        var explainedMultiplier = lacksEnergyToMultiply ? FindSmallestUnlockedMultiplier() : null;
        // Null either because the player can already choose a higher multiplier or because none
        // has been unlocked. Both cases get the general text; otherwise the text names the energy
        // that the smallest unlocked one needs.
        if (explainedMultiplier == null)
            return GetLocalizedString("key_main_popup_info1");
        return GetLocalizedString("key_level_popup_info", explainedMultiplier.UnlockEnergy, explainedMultiplier.Multiplier);
    }

    /// <summary>Returns the multiplier that the popup explains if the player lacks the energy to use any.</summary>
    private SingleMultiplierConfig? FindSmallestUnlockedMultiplier() =>
        _handler
            .GetUnlockedMultipliers()
            .Where(multiplier => multiplier > 1)
            .Order()
            .Select(_handler.Config!.FindMultiplierConfig)
            .FirstOrDefault();
}
