namespace RibbonRoom;

/// <summary>A booster's button below the board. It shows how many the player has, and starts the choice of an item.</summary>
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

    private BoardController _board = null!;
    private BoosterTutorial _tutorial = null!;
    private SortingLayerAndOrder _defaultLayerAndOrder = null!;
    private double _lastClickRealSeconds;

    public BoosterData BoosterData { get; private set; } = null!;

    /// <summary>The player's saved data of the booster. Null until the board is initialized, and on boards without boosters.</summary>
    public BoosterEntity? BoosterEntity { get; private set; }

    public bool IsChoosingTarget { get; private set; }

    public int ID => BoosterData.ID;

    public void Initialize(BoosterData boosterData, BoardController board)
    {
        BoosterData = boosterData;
        _board = board;
        BoosterEntity = board.PlayerSave.User.Boosters.Find(booster => booster.ID == ID);
        _tutorial = new(boosterData, BoosterEntity, board);
        _defaultLayerAndOrder = SortingLayerManager.GetLayerAndOrder(Node);
        BoosterItemImage.Sprite = boosterData.BoosterImageSmall;
        UpdateCountText();
        UpdateUI();
    }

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
        if (_tutorial.IsFirstUseFree)
            BoosterEntity.BoosterCount = 1;
        if (IsChoosingTarget)
        {
            BoosterTargetPopup.ClosePopup();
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

    private void ShowLockedWarning()
    {
        AnimationPreset.ShakeToShowNodeIsLocked(LockIcon);
        _board.WarningTextPresenter.ShowWarningOfType(BoardWarningType.KEEP_PLAYING_UNLOCKED, Node.WorldPosition);
    }
}
