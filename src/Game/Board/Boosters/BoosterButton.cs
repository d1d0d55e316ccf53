namespace RibbonRoom;

public partial class BoosterButton : GameComponent
{
    private const int SortingOrderWhileChoosingTarget = 20;

    // A second click within this time is ignored, because it would cancel the choice of an item that the first click started.
    private const double DoubleClickBlockSeconds = 0.4;

    public Button Button = null!;
    public Picture Background = null!,
        BoosterItemImage = null!;
    public Sprite UsableBackground = null!,
        LockedBackground = null!;
    public Node LockIcon = null!,
        CountBadge = null!,
        PlusIcon = null!,
        FreeBadge = null!;
    public Label BoosterCountText = null!;
    public Node ButtonParticles = null!;
    public FlyingBoosterTool BoosterTool = null!;

    private PlayerSave _playerSave = null!;
    private BoardWeekEntity? _boardWeekEntity;
    private BoardData _boardData = null!;
    private SortingLayerAndOrder _defaultLayerAndOrder = null!;
    private double _lastClickRealSeconds;

    public BoosterData BoosterData { get; private set; } = null!;

    /// <summary>The player's saved data of the booster. Null until the board is initialized, and on boards without boosters.</summary>
    public BoosterEntity? BoosterEntity { get; private set; }

    public bool IsChoosingTarget { get; private set; }

    public int ID => BoosterData.ID;

    private static BoardController BoardController => CurrentGame.ShownBoard!;

    public void Initialize(BoosterData boosterData, PlayerSave playerSave, BoardWeekEntity? boardWeekEntity, BoardData boardData)
    {
        BoosterData = boosterData;
        _playerSave = playerSave;
        _boardWeekEntity = boardWeekEntity;
        _boardData = boardData;
        BoosterEntity = playerSave.User.Boosters.Find(booster => booster.ID == ID);
        _defaultLayerAndOrder = SortingLayerManager.GetLayerAndOrder(Node);
        BoosterItemImage.Sprite = boosterData.BoosterImageSmall;
        UpdateCountText();
        UpdateUI();
    }

    public List<BoardPositionEntity>? FindTargetPositions(out string reasonKeySuffix) =>
        BoosterData.FindTargetPositions(_playerSave, _boardWeekEntity, _boardData, out reasonKeySuffix);

    public void OnBoosterClicked()
    {
        if (BoosterEntity is not { IsUnlocked: true } || LockIcon.Active)
        {
            ShowLockedWarning();
            return;
        }
        var isDoubleClick = Time.RealSeconds - _lastClickRealSeconds < DoubleClickBlockSeconds;
        _lastClickRealSeconds = Time.RealSeconds;
        if (isDoubleClick)
            return;
        if (IsFirstUseFree)
            GrantBoosterToKeepAfterFreeUse(BoosterEntity);
        if (IsChoosingTarget)
        {
            BoosterTargetPopup.ClosePopup(isBoosterUsed: false);
            return;
        }
        var areAllBoostersInUse = BoosterEntity.BoosterCount <= BoosterTool.PendingUseCount;
        if (areAllBoostersInUse)
        {
            PopupManager.Open<BoosterBuyPopup>(popup => popup.Initialize(BoosterData));
            return;
        }
        SoundEffects.PlaySoundOfButtonPress();
        StartChoosingTarget();
    }

    private static void GrantBoosterToKeepAfterFreeUse(BoosterEntity booster) => booster.BoosterCount = 1;

    private void ShowLockedWarning()
    {
        AnimationPreset.ShakeToShowNodeIsLocked(LockIcon);
        BoardController.WarningTextFactory.ShowWarningOfType(ItemController.BoardWarningType.KEEP_PLAYING_UNLOCKED, Node.WorldPosition);
    }

    public void StartChoosingTarget()
    {
        var targets = FindTargetPositions(out var keySuffix);
        if (targets is { Count: > 0 })
        {
            EventBus<BoardEvents.BoosterTargetingChanged>.Raise(
                new(this, targets, IsChoosingTarget: true, IsBoosterUsed: false, BoosterEntity)
            );
            BoardController.NotifyTutorialThatStepIsDone(BoosterData.ButtonTutorialStep);
            return;
        }
        var isBoardTooFull = targets == null;
        var reason = isBoardTooFull ? Localizer.GetText("key_boosternotenoughspace") : BoosterData.GetNotUsableReason(keySuffix);
        PopupManager.Open<BoosterNotUsablePopup>(popup => popup.Initialize(BoosterData, this, reason));
    }

    public void SetParticlesVisible(bool isShown) => ButtonParticles.SetActive(isShown);

    /// <summary>
    /// During the choice of an item, the button is shown above the popup's dark background, so that a second click can cancel the choice.
    /// </summary>
    public void SetChoosingTarget(bool isChoosing)
    {
        IsChoosingTarget = isChoosing;
        SetParticlesVisible(isChoosing);
        if (isChoosing)
            SortingLayerManager.SetSortingOrder(Node, SortingOrderWhileChoosingTarget);
        else
            SortingLayerManager.SetLayerAndOrder(Node, _defaultLayerAndOrder);
    }

    /// <summary>While the button is shown above a popup, it cannot be clicked.</summary>
    public void SetShownAbovePopup(bool isShownAbove)
    {
        SetParticlesVisible(isShownAbove);
        Button.Enabled = !isShownAbove;
        SortingLayerManager.SetLayerAndOrder(Node, isShownAbove ? new(SortingLayerManager.TopLayer, 0) : _defaultLayerAndOrder);
    }

    /// <summary>Updates the button and starts the booster's tutorial if it is due.</summary>
    /// <param name="item">An item on which the tutorial could show the booster.</param>
    private void UpdateUIAndStartTutorialIfDue(ItemController? item = null)
    {
        if (IsUpdatePaused || BoosterEntity is not { } booster)
            return;
        var isTutorialDue = booster.IsUnlocked && IsTutorialDue(item);
        if (isTutorialDue && ActiveTutorialStepConfig != null)
            return;
        if (isTutorialDue)
            StartTutorial(item);
        UpdateIconsAndBadges(booster, showsAsFree: isTutorialDue);
    }
}
