/*
 * Keeps the portrait choice pending until the player saves. Initialize fills the views and the
 * grid from the current player; clicks on tiles arrive as AvatarIconSelected events and change
 * only the preview. OnSaveClicked starts SaveProfile, which stores the portrait at once and then
 * waits for the nickname request. The popup closes only if the name is accepted.
 */
namespace RibbonRoom;

/// <summary>The player's profile, with avatar, nickname, ID and level, and the portraits from which the player can choose.</summary>
public sealed partial class AvatarPopup : BasePopup, IEventReceiver<MetaEvents.AvatarIconSelected>
{
    public Node WarningTextPosition = null!;
    public Picture AvatarImage = null!;
    public NicknameField NicknameField = null!;
    public Label UserIDText = null!,
        LevelText = null!;
    public ProgressBar LevelProgressBar = null!;
    public RewardView LevelUpChestView = null!;

    private AvatarEntity _avatarEntity = null!;
    private MetaData _metaData = null!;
    /// <summary>
    /// The portrait in the preview. It differs from the saved SelectedAvatarIconID until
    /// SaveProfile copies it there.
    /// </summary>
    private string _selectedPortraitId = "",
        _userID = "";

    private static AvatarPortraitController AvatarPortraitController => MasterController.Instance.AvatarPortraitController;

    public override string GetReportedName() => "avatar_popup";

    public void Initialize()
    {
        var boardEntity = CurrentGame.Player!;
        _metaData = CurrentGame.MainBoardData.MetaData;
        _avatarEntity = boardEntity.User.AvatarEntity!;
        NicknameField.Initialize();
        SelectAvatar(_avatarEntity.SelectedAvatarIconID);
        _userID = SDKController.Instance?.AnalyticsEntity?.IdentifierEntity?.DeviceID ?? "";
        // Splits the ID over two lines: 7 characters become 3 and 4. The field keeps the ID
        // without the line break for copying.
        UserIDText.Text = _userID.Insert(_userID.Length / 2, "\n");
        ShowLevel(boardEntity.User);
        // A character counts as finished when the next one has moved in. No character follows the last one, so one level is added after her
        // makeover.
        var meta = boardEntity.Meta;
        // With 10 characters and MetaLevel 10, level is 10 during the last makeover and 11 after
        // it, so the grid then counts character 10 as finished.
        var isLastCharacterFinished = meta.WaitingNewCharacter && meta.MetaLevel == _metaData.Characters.Count;
        var level = isLastCharacterFinished ? meta.MetaLevel + 1 : meta.MetaLevel;
        // Must read the last shown level before it is overwritten below, or no tile would be
        // unlocked with an animation.
        CreateAvatarIcons(_avatarEntity.LastShownAvatarIconLevel, level);
        ShrinkToFitList(AvatarGrid);
        _avatarEntity.LastShownAvatarIconLevel = level;
        EventBusRaiser.SaveBoard();
    }

    public void OnEvent(MetaEvents.AvatarIconSelected e)
    {
        if (!e.IsLocked)
        {
            SelectAvatar(e.SelectedPortraitId);
            return;
        }

        Nickname.ShowToast("key_avatar_locked_icon_warning", WarningTextPosition);
    }

    public void OnSaveClicked() => SaveProfile().FireAndForget();

    public void OnCopyUserIdClicked()
    {
        if (_userID == "")
            return;
        Device.Clipboard = _userID;
        LogManager.Log("Copied to clipboard: " + _userID);
        Nickname.ShowToast("key_avatar_copied", UserIDText.Node);
    }

    private async Task SaveProfile()
    {
        // Compared before the saved ID is overwritten, because the toast at the end depends on the
        // result too.
        var hasNewPicture = _selectedPortraitId != _avatarEntity.SelectedAvatarIconID;
        if (hasNewPicture)
        {
            _avatarEntity.SelectedAvatarIconID = _selectedPortraitId;
            EventBusRaiser.SaveBoard();
            EventBus<EntityUpdateEvents.SelectedAvatarChanged>.Raise(new());
            EventBus<ReportEvents.ProfilePictureChanged>.Raise(new(_selectedPortraitId));
        }
        // Blocks input until the method ends, on the early return as well.
        using var hold = ScreenInput.Block(this);
        var isNameSaved = await BackendWaitIndicator.ShowSpinnerDuringRequest(NicknameField.SaveNameOrKeepEditing());
        // A rejected name leaves the popup open for another try, but the new portrait is already
        // saved.
        if (!isNameSaved || IsDestroyed)
            return;
        if (hasNewPicture)
            Nickname.ShowToast("key_successfully_changed", Node);
        OnCloseClicked();
    }

    private void SelectAvatar(string? portraitId)
    {
        _selectedPortraitId = string.IsNullOrEmpty(portraitId) ? AvatarPortraitController.DefaultPortraitId : portraitId;
        // If the portrait has no sprite, the previous picture stays.
        AvatarImage.Sprite = AvatarPortraitController.GetPortrait(_selectedPortraitId).Sprite ?? AvatarImage.Sprite;
    }

    private void ShowLevel(UserEntity user)
    {
        var config = CurrentGame.Balance.BalanceLevelRewardConfig;
        var level = config.LevelData.GetCurrentLevelData(user);
        LevelText.Text = user.Level.ToString();
        LevelProgressBar.Initialize(level.TotalXP, user.LevelXP);
        // Shows progress such as 30/100, or no text if the config turns it off.
        LevelProgressBar.ProgressText!.Text = config.XPShowConfig.ShowLevelProgressBar ? $"{user.LevelXP}/{level.TotalXP}" : "";
        var chest = RewardEntry.CreateChest(0, level.LevelUpReward.GetValidEntries()) with
        {
            Sprite = _metaData.ChestSprites.LevelUpChestSprite,
        };
        LevelUpChestView.ShowReward(chest, opensTooltip: true);
    }
}
