/*
 * Shows the portrait, level and experience of the save it was given. One of the two initializers
 * must run first: Initialize fills everything, while InitializePortraitOnly leaves the level and
 * the bar as they are. Afterwards the events for a new avatar and a finished level-up refresh the
 * parts they concern, and a click on the portrait opens the profile popup.
 */
namespace RibbonRoom;

/// <summary>The player's portrait, with the level and the experience bar.</summary>
public partial class AvatarButtonController
    : GameComponent,
        IEventReceiver<CustomerTaskEvents.PlayerOrEventLevelUpFinished>,
        IEventReceiver<PlayerDataEvents.SelectedAvatarChanged>
{
    public Button AvatarButton = null!;
    public Picture AvatarImage = null!;
    public Picture XPBarBackground = null!;
    public ClippedProgressBar? XPBarFill;
    public Label PlayerLevelText = null!;

    private PlayerSave? _playerSave;
    private BoardData? _boardData;

    public void Initialize(LevelTableRow levelRow, PlayerSave playerSave, BoardData boardData)
    {
        InitializePortraitOnly(playerSave, boardData);
        XPBarFill?.Initialize(levelRow.TotalXP, playerSave.User.LevelXP);
        SetPlayerLevelText(playerSave.User.Level.ToString());
    }

    public void InitializePortraitOnly(PlayerSave playerSave, BoardData boardData)
    {
        (_playerSave, _boardData) = (playerSave, boardData);
        UpdateAvatarImage();
    }

    public void UpdateAvatarImage()
    {
        // If no save is set yet or no avatar has been selected, the current picture stays.
        if (_playerSave?.User.AvatarEntity?.SelectedAvatarIconID is not { } id)
            return;
        // A portrait without a sprite also keeps the current one, so the image doesn't turn empty.
        AvatarImage.Sprite = GameRoot.Instance.AvatarPortraitController.GetPortrait(id).Sprite ?? AvatarImage.Sprite;
    }

    public void OnEvent(PlayerDataEvents.SelectedAvatarChanged e) => UpdateAvatarImage();

    public void SetPlayerLevelText(string levelText)
    {
        PlayerLevelText.Text = levelText;
        // The font shrinks as the text grows: "9" is drawn at 45, "10" at 42 and "100" at 35.
        PlayerLevelText.FontSize = levelText.Length switch
        {
            <= 1 => 45,
            2 => 42,
            3 => 35,
            4 => 23,
            _ => 20,
        };
    }

    public void OnEvent(CustomerTaskEvents.PlayerOrEventLevelUpFinished e)
    {
        // A level-up on an event board doesn't change the player's own level, which this label
        // shows.
        if (!e.IsOnEventBoard)
            SetPlayerLevelText(e.UserEntity.Level.ToString());
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        AvatarButton.Clicked += OnAvatarClicked;
    }

    private void OnAvatarClicked()
    {
        if (_playerSave == null || _boardData == null)
            return;
        // The steps are also marked as completed if they were never shown.
        foreach (var step in (ReadOnlySpan<TutorialStepId>)[TutorialStepId.Avatar, TutorialStepId.AvatarAgain])
        {
            Tutorials.NotifyOfStepActionDone(step);
            Tutorials.MarkStepCompleted(step);
        }
        PopupManager.Open<PlayerProfilePopup>(popup => popup.Initialize());
    }
}
