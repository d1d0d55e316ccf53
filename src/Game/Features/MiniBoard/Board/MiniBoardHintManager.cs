namespace RibbonRoom;

/// <summary>Shows which items of a mini board can be merged: the two items lean towards each other.</summary>
public sealed class MiniBoardMergeHintController : MergeHintControllerBase
{
    private BaseMiniBoardController? _board;

    protected override bool IsReady => _board is { AreMovesBlocked: false };

    protected override IEnumerable<ItemControllerBase> HintCandidates => _board!.Items;

    public bool HasAvailableHints => IsReady && FindHints(HintCandidates).Count > 0;

    public void Initialize(BaseMiniBoardController board)
    {
        _board = board;
        StartIdleWait();
    }

    public void OnTouched(bool isDragging)
    {
        StopHints();
        if (!isDragging)
            StartIdleWait();
    }

    /// <summary>Stops the hints until the board is initialized again.</summary>
    public void EndHints() => StopHints();
}

/// <summary>
/// Shows hints when the player pauses: items that can be merged or, if there are none, a hand on an item to collect or on the reward
/// bubble.
/// </summary>
public sealed class MiniBoardHintManager : GameComponent
{
    public MiniBoardMergeHintController MergeHintController = null!;

    public TutorialHand Hand = null!;

    public float InitialWaitSeconds = 3;
    public float SecondsBetweenHints = 5;

    private BaseMiniBoardController? _board;
    private float _secondsUntilHint;
    private bool _isDragging;

    /// <summary>Returns the reward bubble, or null while it is empty.</summary>
    public Func<Node?> FindRewardBubble { get; set; } = () => null;

    public void Initialize(BaseMiniBoardController board)
    {
        _board = board;
        MergeHintController.SecondsBetweenRounds = SecondsBetweenHints;
        MergeHintController.Initialize(board);
        OnTouched();
    }

    /// <summary>Restarts the wait for the next hint, because the player has done something.</summary>
    public void OnTouched(bool isDragging = false)
    {
        _isDragging = isDragging;
        _secondsUntilHint = InitialWaitSeconds;
        Hand.Hide();
        MergeHintController.OnTouched(isDragging);
    }

    public void EndHints()
    {
        _board = null;
        Hand.Hide();
        MergeHintController.EndHints();
    }

    protected override void UpdateTick()
    {
        var isCoveredByPopup = PopupManager.FindTopLayerPopup<BasePopup>() != Node.GetComponentInParents<BasePopup>();
        if (isCoveredByPopup)
        {
            var hasWaitBegun = _secondsUntilHint < InitialWaitSeconds;
            if (Hand.Node.Active || hasWaitBegun)
                OnTouched();
            return;
        }
        if (_board is not { AreMovesBlocked: false } || _isDragging || Hand.Node.Active || IsTutorialActive())
            return;
        _secondsUntilHint -= Time.DeltaSeconds;
        if (_secondsUntilHint > 0)
            return;
        _secondsUntilHint = SecondsBetweenHints;
        if (!MergeHintController.HasAvailableHints)
            ShowHand(_board);
    }

    private void ShowHand(BaseMiniBoardController board)
    {
        var isFull = board.GetFreePositionsNear(default).Count == 0;
        var usableItem = FindUsableItem(board, isFull);
        if (usableItem != null)
        {
            Hand.Show(Hand.DoubleTapGesture, usableItem.Node, destination: null);
            return;
        }
        var bubble = isFull ? null : FindRewardBubble();
        if (bubble != null)
            Hand.Show(Hand.TapGesture, bubble, destination: null);
    }

    /// <summary>
    /// Returns an item that a double tap would use, presents first. Crates don't count on a full board, because their items need a free
    /// cell.
    /// </summary>
    private static MiniBoardItemController? FindUsableItem(BaseMiniBoardController board, bool isFull)
    {
        var usableItems = board.Items.Where(item => !item.Entity.IsInactiveItem() && IsUsable(item)).ToList();
        return usableItems.Find(item => item.Entity.GameMainReward != null) ?? usableItems.FirstOrDefault();

        bool IsUsable(MiniBoardItemController item) =>
            item.Data is BoardItemCollectable || item.Entity.GameMainReward != null || (item.Data is BoardItemPerishableSpawner && !isFull);
    }
}
