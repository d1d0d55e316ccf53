/*
 * Runs one booster button: its look, its taps and the way from a tap to the choice of a target.
 * Initialize binds it to the booster's data and saved entity. A tap passes the checks for the
 * lock, a double click and a free first use; then it ends a running choice, offers a purchase, or
 * lets ProcessBooster announce the targets. Redraw and RedrawOrTeach both end in Draw and hold
 * back while IsFrozen. SetInUse sets IsActive, which decides what the next tap does.
 */
namespace RibbonRoom;

/// <summary>One button of the booster tray.</summary>
public partial class BoosterItemController : BaseSubscriber
{
    private const int ActiveSortingOrder = 20;

    // A double click means one: the second would put away what the first has taken up.
    private const double DoubleClickSeconds = 0.4;

    public Button Button = null!;
    public Picture Background = null!,
        BoosterItemImage = null!;
    public Sprite UsableBackground = null!,
        LockedBackground = null!;
    public Node BoosterLockItemParent = null!,
        BoosterItemCountParent = null!,
        BoosterPlusIconParent = null!,
        BoosterFreeParent = null!;
    public Label BoosterCountText = null!;
    public Node BoosterButtonParticle = null!;
    public BoosterTool Tool = null!;

    private BoardEntity _boardEntity = null!;
    private EventEntity? _eventEntity;
    private BoardData _boardData = null!;
    private SortingData _defaultSorting = null!;
    private double _clickedAt;

    public BoosterItemData BoosterItemData { get; private set; } = null!;

    /// <summary>None until the board is built, and on a board without boosters.</summary>
    public BoosterEntity? BoosterEntity { get; private set; }

    /// <summary>The player is choosing this booster's target.</summary>
    public bool IsActive { get; private set; }

    public int ID => BoosterItemData.ID;

    /// <summary>
    /// Looked up anew at each use, so it follows the board that is shown; callers must run while
    /// there is one.
    /// </summary>
    private static BoardController BoardController => CurrentGame.ShownBoard!;

    public void Initialize(BoosterItemData boosterItemData, BoardEntity boardEntity, EventEntity? eventEntity, BoardData boardData)
    {
        (BoosterItemData, _boardEntity, _eventEntity, _boardData) = (boosterItemData, boardEntity, eventEntity, boardData);
        // ID reads BoosterItemData, so the assignment above must come first. Without a match the
        // entity is null: the button is not redrawn, and a tap gets the locked warning.
        BoosterEntity = boardEntity.User.Boosters.Find(booster => booster.ID == ID);
        // Read before anything raises the button, because SetInUse and ArrangeSpotlight later
        // return to this value.
        _defaultSorting = SortingLayerManager.GetSortingData(Node);
        BoosterItemImage.Sprite = boosterItemData.BoosterImageSmall;
        ShowCount();
        Redraw();
    }

    /// <summary>
    /// Null and an empty list differ: ProcessBooster explains null as a lack of space, and an empty
    /// list with the booster's own text, chosen by keySuffix.
    /// </summary>
    public List<BoardPositionEntity>? GetTargets(out string keySuffix) =>
        BoosterItemData.GetAvailablePositions(_boardEntity, _eventEntity, _boardData, out keySuffix);

    public void OnBoosterClicked()
    {
        // The visible lock counts as well as the saved state. While the button is frozen it isn't
        // redrawn, so the lock can still show after the entity was unlocked, and the tap is then
        // refused.
        if (BoosterEntity is not { IsUnlocked: true } || BoosterLockItemParent.Active)
        {
            AnimationLoop.Refuse(BoosterLockItemParent);
            BoardController.WarningTextFactory.ThrowWarningBoard(ItemController.WarningType.KEEP_PLAYING_UNLOCKED, Node.WorldPosition);
            return;
        }
        var isDoubleClick = Time.RealNow - _clickedAt < DoubleClickSeconds;
        // An ignored tap moves the time too. Taps at 10.0, 10.3 and 10.6 seconds count as one,
        // since each comes 0.3 after the last; a tap at 11.1 counts again.
        _clickedAt = Time.RealNow;
        if (isDoubleClick)
            return;
        // Must come before the count is compared below: a count of 0 with nothing underway would
        // give 0 <= 0 and open the purchase instead of the free use.
        if (IsFirstUseFree)
            BoosterEntity.BoosterCount = 1;
        // Checked before the count, so that tapping an active button ends the choice even when no
        // booster is left over.
        if (IsActive)
        {
            BoosterActivePopup.PutAway(isBoosterUsed: false);
        }
        else if (BoosterEntity.BoosterCount <= Tool.Underway)
        {
            // The count drops when BoosterUsed arrives, so uses still underway have to be held
            // against it. With a count of 1 and one underway, 1 <= 1 leads here although the
            // button still shows 1.
            PopupManager.Open<BoosterBuyPopup>(popup => popup.Initialize(BoosterItemData));
        }
        else
        {
            SoundRaiser.RaiseButtonPress();
            ProcessBooster();
        }
    }

    public void ProcessBooster()
    {
        var targets = GetTargets(out var keySuffix);
        if (targets is [_, ..])
        {
            EventBus<BoardEvent.BoosterPanelStatusChange>.Raise(
                new(this, targets, BoosterActive: true, WaitForBoosterAnimation: false, BoosterEntity)
            );
            // Reached when there are targets; otherwise the button's tutorial step stays open and
            // the player gets an explanation.
            BoardController.FinishStep(BoosterItemData.ButtonStep);
            return;
        }
        var reason = targets == null ? Localizer.Text("key_boosternotenoughspace") : BoosterItemData.GetNotUsableText(keySuffix);
        PopupManager.Open<BoosterNotUsablePopup>(popup => popup.Initialize(BoosterItemData, this, reason));
    }

    public void ActivateBoosterParticle(bool isActivate) => BoosterButtonParticle.SetActive(isActivate);

    /// <summary>The active button shines above the panel's dim, where a second tap reaches it.</summary>
    public void SetInUse(bool isInUse)
    {
        IsActive = isInUse;
        ActivateBoosterParticle(isInUse);
        if (isInUse)
            SortingLayerManager.SetObjectSortingOrder(Node, ActiveSortingOrder);
        else
            SortingLayerManager.SetObjectSortingData(Node, _defaultSorting);
    }

    /// <summary>Shows the button, out of reach, above the popup that speaks of it.</summary>
    public void ArrangeSpotlight(bool isLit)
    {
        ActivateBoosterParticle(isLit);
        // Whoever lights the button must call this again with false, or it stays disabled and
        // above the rest.
        Button.Enabled = !isLit;
        SortingLayerManager.SetObjectSortingData(Node, isLit ? new(SortingLayerManager.TopLayer, 0) : _defaultSorting);
    }

    private void Redraw()
    {
        // Passing false doesn't rule out the free badge, because Draw adds IsFirstUseFree itself.
        if (!IsFrozen && BoosterEntity is { } booster)
            Draw(booster, free: false);
    }

    /// <summary>Also opens the booster's lesson when that is due.</summary>
    /// <param name="item">The one that could show what it is for.</param>
    private void RedrawOrTeach(ItemController? item = null)
    {
        if (IsFrozen || BoosterEntity is not { } booster)
            return;
        var isDue = booster.IsUnlocked && IsLessonDue(item);
        // A due lesson can't start while another tutorial step is active. The button is then left
        // as it is, so it doesn't promise a free use before its lesson opens.
        if (isDue && ActiveTutorialStepConfig != null)
            return;
        if (isDue)
            StartLesson(item);
        Draw(booster, free: isDue);
    }

    /// <summary>Unlocks the button for its lesson, which may open a little after its occasion.</summary>
    public void ShowAsFree() => Draw(BoosterEntity!, free: true);

    /// <summary>
    /// ShowAsFree gets here without the IsFrozen check, so it redraws even while the other two
    /// callers hold back.
    /// </summary>
    private void Draw(BoosterEntity entity, bool free)
    {
        var usable = entity.IsUnlocked;
        free |= IsFirstUseFree;
        ShowCount();
        BoosterLockItemParent.SetActive(!usable);
        BoosterFreeParent.SetActive(free);
        // At most one of the three badges shows. Unlocked with a count of 0, it is the free badge
        // if the use is free and the plus if not; with a count of 2 and no free use, it is the
        // number. Locked with 0 and not free, the lock stands alone.
        BoosterPlusIconParent.SetActive(usable && !free && entity.BoosterCount < 1);
        BoosterItemCountParent.SetActive(!free && entity.BoosterCount > 0);
        Background.Sprite = usable ? UsableBackground : LockedBackground;
        (BoosterItemImage.Saturation, BoosterItemImage.Alpha) = usable ? (1, 1) : (0.25f, 0.6f);
    }

    /// <summary>
    /// Without an entity the text is empty rather than 0.
    /// </summary>
    private void ShowCount() => BoosterCountText.Text = $"{BoosterEntity?.BoosterCount}";
}
