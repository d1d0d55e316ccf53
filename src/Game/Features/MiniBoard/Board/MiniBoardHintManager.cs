namespace RibbonRoom;

/// <summary>Shows which items of a mini board can be merged: the two items lean towards each other.</summary>
public sealed class MiniBoardMergeHintController : MergeHintControllerBase
{
    private MiniBoardProgressionController? _board;

    protected override bool IsBoardInitialized => _board is { AreItemMovesBlocked: false };

    protected override IEnumerable<ItemControllerBase> HintCandidates => _board!.Grid.Items;

    public bool CanShowMergeHint => IsBoardInitialized && FindHints(HintCandidates).Count > 0;

    public void Initialize(MiniBoardProgressionController board)
    {
        _board = board;
        StartHintDelay();
    }

    public void OnBoardTouched(bool isDragging)
    {
        StopHints();
        if (!isDragging)
            StartHintDelay();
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

    public TutorialHand HintHand = null!;

    public float SecondsBeforeFirstHint = 3;
    public float SecondsBetweenHints = 5;

    private MiniBoardProgressionController? _board;
    private float _secondsUntilHint;
    private bool _isPlayerDraggingItem;

    /// <summary>Returns the reward bubble, or null while it is empty.</summary>
    public Func<Node?> FindRewardBubble { get; set; } = () => null;

    public void Initialize(MiniBoardProgressionController board)
    {
        _board = board;
        MergeHintController.SecondsBetweenHintRounds = SecondsBetweenHints;
        MergeHintController.Initialize(board);
        RestartHintDelay(isDragging: false);
    }

    public void OnBoardTouched(bool isDragging = false) => RestartHintDelay(isDragging);

    private void RestartHintDelay(bool isDragging)
    {
        _isPlayerDraggingItem = isDragging;
        _secondsUntilHint = SecondsBeforeFirstHint;
        HintHand.Hide();
        MergeHintController.OnBoardTouched(isDragging);
    }

    public void EndHints()
    {
        _board = null;
        HintHand.Hide();
        MergeHintController.EndHints();
    }

    protected override void UpdateEveryFrame()
    {
        var isCoveredByPopup = PopupManager.FindPopupInTopLayer<BasePopup>() != Node.GetComponentInParents<BasePopup>();
        if (isCoveredByPopup)
            CancelHintCoveredByPopup();
        else if (_board is { AreItemMovesBlocked: false } && !_isPlayerDraggingItem && !HintHand.Node.Active && !Tutorials.IsTutorialActive)
            CountDownToNextHint(_board);
    }

    private void CancelHintCoveredByPopup()
    {
        var hasHintDelayBegun = _secondsUntilHint < SecondsBeforeFirstHint;
        if (HintHand.Node.Active || hasHintDelayBegun)
            RestartHintDelay(isDragging: false);
    }

    private void CountDownToNextHint(MiniBoardProgressionController board)
    {
        _secondsUntilHint -= Time.DeltaSeconds;
        if (_secondsUntilHint > 0)
            return;
        _secondsUntilHint = SecondsBetweenHints;
        if (!MergeHintController.CanShowMergeHint)
            ShowHintHand(board);
    }

    private void ShowHintHand(MiniBoardProgressionController board)
    {
        var isFull = board.Grid.IsFull;
        var usableItem = FindItemToCollectOrOpen(board, isFull);
        if (usableItem != null)
        {
            HintHand.Show(HintHand.DoubleTapGesture, usableItem.Node, destination: null);
            return;
        }
        var bubble = isFull ? null : FindRewardBubble();
        if (bubble != null)
            HintHand.Show(HintHand.TapGesture, bubble, destination: null);
    }

    /// <summary>
    /// Returns an item that the player can use with a double tap, presents first. Crates are left out while the board is full.
    /// </summary>
    private static MiniBoardItemController? FindItemToCollectOrOpen(MiniBoardProgressionController board, bool isBoardFull)
    {
        var usableItems = board.Grid.Items.Where(item => !item.Entity.IsInJellyOrBubbleOrBox() && IsUsable(item)).ToList();
        return usableItems.Find(item => item.Entity.GameMainReward != null) ?? usableItems.FirstOrDefault();

        bool IsUsable(MiniBoardItemController item) =>
            item.Data is CollectableBoardItem
            || item.Entity.GameMainReward != null
            || (item.Data is PerishableSpawnerBoardItem && !isBoardFull);
    }
}
