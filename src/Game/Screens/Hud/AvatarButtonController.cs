namespace RibbonRoom;

/// <summary>The player's portrait with her level and experience bar.</summary>
public partial class AvatarButtonController
    : BaseSubscriber,
        IXPProgressHandler,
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

    public bool IsActive => Node.IsActiveInTree;

    public void Initialize(LevelItem levelItem, BoardEntity boardEntity, BoardData boardData)
    {
        InitializeWithoutLevel(boardEntity, boardData);
        OnXpInitialize(levelItem.TotalXP, boardEntity.User.LevelXP);
        SetLevelText(boardEntity.User.Level.ToString());
    }

    public void InitializeWithoutLevel(BoardEntity boardEntity, BoardData boardData)
    {
        (_boardEntity, _boardData) = (boardEntity, boardData);
        SetAvatarImage();
    }

    public void SetAvatarImage()
    {
        if (_boardEntity?.User.AvatarEntity?.SelectedAvatarIconID is not { } id)
            return;
        AvatarImage.Sprite = MasterController.Instance.AvatarPortraitController.GetCachedPortrait(id).PortraitSprite ?? AvatarImage.Sprite;
    }

    public void OnEvent(EntityUpdateEvent.OnSelectedAvatarImageChanged e) => SetAvatarImage();

    public void SetLevelText(string levelText)
    {
        LevelText.Text = levelText;
        LevelText.FontSize = levelText.Length switch
        {
            <= 1 => 45,
            2 => 42,
            3 => 35,
            4 => 23,
            _ => 20,
        };
    }

    public ProgressBarFill? GetXpProgressBarFill() => LevelProgressFillImage;

    public void OnXpInitialize(int totalXp, int currentXp) => LevelProgressFillImage?.Initialize(totalXp, currentXp);

    public void OnXpUpdated(int newXp, ProgressBarFill.Options options) => LevelProgressFillImage?.SetFillAmount(newXp, options);

    public void OnLevelUp(ProgressBarFill.Options options) => LevelProgressFillImage?.IncreaseToMax(options);

    public void OnEvent(TaskEvent.LevelUpDismissed e)
    {
        if (!e.IsEvent)
            SetLevelText(e.UserEntity.Level.ToString());
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        XpProgressRegistry.Register(this);
        AvatarButton.Clicked += OnAvatarClick;
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        XpProgressRegistry.Unregister(this);
    }

    private void OnAvatarClick()
    {
        if (_boardEntity == null || _boardData == null)
            return;
        var step = TutorialController.Instance.ActiveIndex;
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
