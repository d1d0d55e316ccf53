namespace RibbonRoom;

/// <summary>The player's profile: avatar, nickname, id and level, and the faces to choose from.</summary>
public sealed partial class AvatarPopup : BasePopup, IEventReceiver<MetaEvent.OnAvatarIconSelect>
{
    public Node WarningTextPosition = null!;
    public Picture AvatarImage = null!;
    public UserNameInputFieldController UserNameInputFieldController = null!;
    public Label UserIDText = null!,
        LevelText = null!;
    public ProgressBar LevelProgressBar = null!;
    public BaseRewardImage LevelReward = null!;

    private AvatarEntity _avatar = null!;
    private MetaData _metaData = null!;
    private string _selectedAvatarIconID = "",
        _userID = "";

    private static AvatarPortraitController Portraits => MasterController.Instance.AvatarPortraitController;

    public override string GetName() => "avatar_popup";

    public void Initialize()
    {
        var (boardEntity, metaData) = (CurrentGame.Player!, CurrentGame.MainBoard.MetaData);
        (_avatar, _metaData) = (boardEntity.User.AvatarEntity!, metaData);
        UserNameInputFieldController.Initialize();
        SetCurrentAvatarIcon(_avatar.SelectedAvatarIconID);
        _userID = SDKController.Instance?.AnalyticsEntity?.IdentifierEntity?.DeviceID ?? "";
        UserIDText.Text = _userID.Insert(_userID.Length / 2, "\n");
        ShowLevel(boardEntity.User);
        // Nobody comes after the last character, so she counts as finished with her makeover.
        var meta = boardEntity.Meta;
        var level = meta.WaitingNewCharacter && meta.MetaLevel == metaData.MetaCharacterList.Count ? meta.MetaLevel + 1 : meta.MetaLevel;
        CreateTiles(_avatar.LastShownAvatarIconLevel, level);
        FitTo(AvatarIconContentParent);
        _avatar.LastShownAvatarIconLevel = level;
        EventBusRaiser.SaveBoard();
    }

    public void OnEvent(MetaEvent.OnAvatarIconSelect e)
    {
        if (!e.IsLocked)
        {
            SetCurrentAvatarIcon(e.SelectedCharacterID);
            return;
        }

        Nickname.Toast("key_avatar_locked_icon_warning", WarningTextPosition);
    }

    public void SaveClick() => Save().Forget();

    public void CopyUserIDClick()
    {
        if (_userID == "")
            return;
        Device.Clipboard = _userID;
        LogManager.Log("Copied to clipboard: " + _userID);
        Nickname.Toast("key_avatar_copied", UserIDText.Node);
    }

    private async Task Save()
    {
        var hasNewPicture = _selectedAvatarIconID != _avatar.SelectedAvatarIconID;
        if (hasNewPicture)
        {
            _avatar.SelectedAvatarIconID = _selectedAvatarIconID;
            EventBusRaiser.SaveBoard();
            EventBus<EntityUpdateEvent.OnSelectedAvatarImageChanged>.Raise(new());
            EventBus<ReportEvent.ProfilePictureChange>.Raise(new(_selectedAvatarIconID));
        }
        using var hold = ScreenInput.Hold(this);
        if (!await BackendWaitIndicator.ShowUntil(UserNameInputFieldController.Save()) || IsDestroyed)
            return;
        if (hasNewPicture)
            Nickname.Toast("key_successfully_changed", Node);
        ClosePopupClick();
    }

    private void SetCurrentAvatarIcon(string? id)
    {
        _selectedAvatarIconID = string.IsNullOrEmpty(id) ? AvatarPortraitController.DefaultAvatar : id;
        AvatarImage.Sprite = Portraits.GetCachedPortrait(_selectedAvatarIconID).PortraitSprite ?? AvatarImage.Sprite;
    }

    private void ShowLevel(UserEntity user)
    {
        var config = CurrentGame.Balance.BalanceLevelRewardConfig;
        var level = config.LevelData.GetCurrentLevelData(user);
        LevelText.Text = user.Level.ToString();
        LevelProgressBar.Initialize(level.TotalXP, user.LevelXP);
        LevelProgressBar.ProgressTextRatio!.Text = config.XPShowConfig.ShowLevelProgressBar ? $"{user.LevelXP}/{level.TotalXP}" : "";
        var chest = RewardEntry.Chest(0, level.LevelUpReward.Read()) with { Picture = _metaData.MetaCommonAssetContainer.LevelUpChestSprite };
        LevelReward.Show(chest, tellsMore: true);
    }
}
