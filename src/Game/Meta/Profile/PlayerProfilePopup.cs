/*
 * Fills the profile popup from the player's save and writes back what the player changes.
 * Initialize must run first, because the other methods read the entities it stores. A tap on a
 * portrait changes only _selectedPortraitId and the large picture; the saved choice follows when
 * the player presses save. Saving stores the picture first, then waits for the nickname, and
 * closes the popup only if the name was accepted.
 */
namespace RibbonRoom;

/// <summary>The player's profile, and the portraits from which the player can choose.</summary>
public sealed partial class PlayerProfilePopup : BasePopup, IEventReceiver<HomeScreenEvents.AvatarIconSelected>
{
    public Node WarningTextPosition = null!;
    public Picture AvatarImage = null!;
    public NicknameField NicknameField = null!;
    public Label UserIDText = null!,
        PlayerLevelText = null!;
    public ProgressBar PlayerLevelProgressBar = null!;
    public RewardView LevelUpChestView = null!;

    private AvatarEntity _avatarEntity = null!;
    private MakeoverData _makeoverData = null!;
    private string _selectedPortraitId = "",
        _userID = "";

    private static AvatarPortraitController AvatarPortraitController => GameRoot.Instance.AvatarPortraitController;

    public override string GetNameForAnalytics() => "avatar_popup";

    public void Initialize()
    {
        var playerSave = CurrentGame.Player!;
        _makeoverData = CurrentGame.MainBoardData.MakeoverData;
        _avatarEntity = playerSave.User.AvatarEntity!;
        NicknameField.Initialize();
        SelectAvatar(_avatarEntity.SelectedAvatarIconID);
        _userID = Installation.DeviceId;
        // Breaks the ID into two lines for display: "abcdefg" becomes "abc" and "defg". The field
        // _userID keeps it whole for the clipboard.
        UserIDText.Text = _userID.Insert(_userID.Length / 2, "\n");
        ShowPlayerLevel(playerSave.User);
        var firstUnfinishedAtLastOpening = _avatarEntity.LastShownAvatarIconLevel;
        var firstUnfinishedNow = GetLevelOfFirstUnfinishedCharacter(playerSave.Meta);
        CreateAvatarIcons(firstNewCharacterLevel: firstUnfinishedAtLastOpening, firstUnfinishedCharacterLevel: firstUnfinishedNow);
        ShrinkPopupHeightToFitList(AvatarGrid);
        // Must come after the icons are created from the old value. Stored earlier, both levels
        // would be equal and no portrait would play its unlock animation.
        _avatarEntity.LastShownAvatarIconLevel = firstUnfinishedNow;
        EventRaiser.RequestPlayerDataSave();
    }

    public void OnSaveClicked() => SaveAvatarAndNickname().FireAndForget();

    public void OnCopyUserIdClicked()
    {
        if (_userID == "")
            return;
        Device.Clipboard = _userID;
        LogManager.Log("Copied to clipboard: " + _userID);
        NicknameValidator.ShowToast("key_avatar_copied", UserIDText.Node);
    }

    private async Task SaveAvatarAndNickname()
    {
        // Compared before saving, since SaveSelectedAvatar makes both IDs equal and the message
        // below still needs the answer.
        var hasNewPicture = _selectedPortraitId != _avatarEntity.SelectedAvatarIconID;
        if (hasNewPicture)
            SaveSelectedAvatar();
        // Lasts until the method ends, on the early return as well.
        using var inputBlock = InputBlocker.Block(this);
        var isNameSaved = await BackendRequestRunner.ShowSpinnerDuringRequest(NicknameField.SaveNameOrKeepEditing());
        // After a refused name the popup stays open, though a new picture is already saved. The
        // popup may also have been destroyed during the request.
        if (!isNameSaved || IsDestroyed)
            return;
        if (hasNewPicture)
            NicknameValidator.ShowToast("key_successfully_changed", Node);
        OnCloseClicked();
    }

    private void SaveSelectedAvatar()
    {
        _avatarEntity.SelectedAvatarIconID = _selectedPortraitId;
        EventRaiser.RequestPlayerDataSave();
        // Raised after the new ID is stored, so receivers that read the entity find the new
        // choice.
        EventBus<PlayerDataEvents.SelectedAvatarChanged>.Raise(new());
        EventBus<AnalyticsEvents.AvatarChanged>.Raise(new(_selectedPortraitId));
    }

    private void SelectAvatar(string? portraitId)
    {
        _selectedPortraitId = string.IsNullOrEmpty(portraitId) ? AvatarPortraitController.DefaultPortraitId : portraitId;
        // If the portrait has no sprite, the picture shown so far stays.
        AvatarImage.Sprite = AvatarPortraitController.GetPortrait(_selectedPortraitId).Sprite ?? AvatarImage.Sprite;
    }

    private void ShowPlayerLevel(UserEntity user)
    {
        var config = CurrentGame.Balance.LevelRewardsConfig;
        var level = config.LevelData.GetCurrentLevelRow(user);
        PlayerLevelText.Text = user.Level.ToString();
        PlayerLevelProgressBar.Initialize(level.TotalXP, user.LevelXP);
        // The setting hides only the numbers; the bar itself is filled either way.
        PlayerLevelProgressBar.ProgressText!.Text = config.XPShowConfig.ShowLevelProgressBar
            ? $"{NumberFormatter.Format(user.LevelXP)}/{NumberFormatter.Format(level.TotalXP)}"
            : "";
        var chest = RewardEntry.CreateForChest(0, level.LevelUpReward.GetValidRewards()) with
        {
            Sprite = _makeoverData.ChestSprites.LevelUpChestSprite,
        };
        LevelUpChestView.ShowReward(chest, opensTooltip: true);
    }
}
