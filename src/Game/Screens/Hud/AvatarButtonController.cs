/*
 * Shows the player's portrait, level and experience, and opens the avatar popup on a click. One of
 * the two initialize methods has to run first: without their data, a click does nothing and the
 * portrait stays unchanged. Afterwards, events refresh the portrait and the level text.
 */
namespace RibbonRoom;

/// <summary>The player's portrait with her level and experience bar.</summary>
public partial class AvatarButtonController
    : BaseSubscriber,
        IEventReceiver<TaskEvent.LevelUpDismissed>,
        IEventReceiver<EntityUpdateEvent.OnSelectedAvatarImageChanged>
{
    public Button AvatarButton = null!;
    public Picture AvatarImage = null!;
    public Picture LevelProgressBackgroundImage = null!;
    public ProgressBarFill? LevelProgressFillImage;
    public Label LevelText = null!;

    private BoardEntity? _boardEntity;
    private BoardData? _boardData;

    public void Initialize(LevelItem levelItem, BoardEntity boardEntity, BoardData boardData)
    {
        InitializeWithoutLevel(boardEntity, boardData);
        LevelProgressFillImage?.Initialize(levelItem.TotalXP, boardEntity.User.LevelXP);
        SetLevelText(boardEntity.User.Level.ToString());
    }

    public void InitializeWithoutLevel(BoardEntity boardEntity, BoardData boardData)
    {
        (_boardEntity, _boardData) = (boardEntity, boardData);
        SetAvatarImage();
    }

    public void SetAvatarImage()
    {
        // The pattern fails if any link of the chain or the selected id is null, and the current
        // picture then stays.
        if (_boardEntity?.User.AvatarEntity?.SelectedAvatarIconID is not { } id)
            return;
        // A portrait without a sprite keeps the current picture instead of clearing it.
        AvatarImage.Sprite = MasterController.Instance.AvatarPortraitController.GetCachedPortrait(id).PortraitSprite ?? AvatarImage.Sprite;
    }

    public void OnEvent(EntityUpdateEvent.OnSelectedAvatarImageChanged e) => SetAvatarImage();

    public void SetLevelText(string levelText)
    {
        LevelText.Text = levelText;
        // Longer text gets a smaller font: level 99 is drawn at 42 and level 100 at 35.
        LevelText.FontSize = levelText.Length switch
        {
            <= 1 => 45,
            2 => 42,
            3 => 35,
            4 => 23,
            _ => 20,
        };
    }

    public void OnEvent(TaskEvent.LevelUpDismissed e)
    {
        // A level-up with IsEvent set doesn't change the level shown here.
        if (!e.IsEvent)
            SetLevelText(e.UserEntity.Level.ToString());
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        AvatarButton.Clicked += OnAvatarClick;
    }

    private void OnAvatarClick()
    {
        if (_boardEntity == null || _boardData == null)
            return;
        var step = TutorialController.Instance.ActiveIndex;
        // The second avatar step is finished only if it is active and the first was completed
        // before. Otherwise the click settles both steps: the first is finished if active or else
        // skipped, and the second is skipped. The popup opens in each case.
        if (step == TutorialIndex.AvatarAgain && _boardEntity.IsTutorialStepCompleted(TutorialIndex.Avatar))
        {
            Lessons.Finish(step);
        }
        else
        {
            if (step == TutorialIndex.Avatar)
                Lessons.Finish(step);
            else
                Lessons.Skip(TutorialIndex.Avatar);
            Lessons.Skip(TutorialIndex.AvatarAgain);
        }

        PopupManager.Open<AvatarPopup>(popup => popup.Initialize());
    }
}
