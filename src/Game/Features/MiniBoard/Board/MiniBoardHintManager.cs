namespace RibbonRoom;

/// <summary>The pairs that lean together on a small board.</summary>
public sealed class MiniBoardMergeHintController : MergeHintControllerBase
{
    private BaseMiniBoardController? _board;

    protected override bool IsReady => _board is { IsFrozen: false };

    protected override IEnumerable<ItemControllerBase> Candidates => _board!.Items;

    public bool HasAvailableHints => IsReady && FindHints(Candidates).Count > 0;

    public void Initialize(BaseMiniBoardController board)
    {
        _board = board;
        StartIdleWait();
    }

    public void OnTouched(bool isDragging)
    {
        Stop();
        if (!isDragging)
            StartIdleWait();
    }

    /// <summary>Lets go of every item at once.</summary>
    public void Quit() => Stop();
}

/// <summary>
/// Helps a player who pauses. Pairs lean together; where there are none, a hand shows what can be collected, or points to the bubble.
/// </summary>
public sealed class MiniBoardHintManager : BaseSubscriber
{
    public MiniBoardMergeHintController MergeHintController = null!;

    public TutorialHand Hand = null!;

    public float InitialWaitTime = 3;
    public float TimeBetweenHints = 5;

    private BaseMiniBoardController? _board;
    private float _wait;
    private bool _isDragging;

    /// <summary>The bubble, while something waits in it.</summary>
    public Func<Node?> Bubble { get; set; } = () => null;

    public void Initialize(BaseMiniBoardController board)
    {
        _board = board;
        MergeHintController.SecondsForNextPass = TimeBetweenHints;
        MergeHintController.Initialize(board);
        OnTouched();
    }

    /// <summary>The player does something: the help waits again.</summary>
    public void OnTouched(bool isDragging = false)
    {
        _isDragging = isDragging;
        _wait = InitialWaitTime;
        Hand.Hide();
        MergeHintController.OnTouched(isDragging);
    }

    public void Quit()
    {
        _board = null;
        Hand.Hide();
        MergeHintController.Quit();
    }

    protected override void UpdateTick()
    {
        if (PopupManager.GetLastActivePopup<BasePopup>() != Node.GetInParents<BasePopup>())
        {
            if (Hand.Node.Active || _wait < InitialWaitTime)
                OnTouched();
            return;
        }
        if (_board is not { IsFrozen: false } || _isDragging || Hand.Node.Active || IsTutorialActive() || (_wait -= Time.Delta) > 0)
            return;
        _wait = TimeBetweenHints;
        if (MergeHintController.HasAvailableHints)
            return;
        var isFull = _board.FreeNear(default).Count == 0;
        if (FindCollectable(isFull) is { } item)
            Hand.Show(Hand.DoubleTap, item.Node, destination: null);
        else if (!isFull && Bubble() is { } bubble)
            Hand.Show(Hand.Tap, bubble, destination: null);
    }

    /// <summary>Presents first; a full board has no room for what comes out of crates.</summary>
    private MiniBoardItemController? FindCollectable(bool isFull) =>
        _board!
            .Items.Where(item => !item.Entity.IsInactiveItem())
            .Where(item =>
                item.Data is BoardItemCollectable
                || item.Entity.GameMainReward != null
                || (item.Data is BoardItemPerishableSpawner && !isFull)
            )
            .MinBy(item => item.Entity.GameMainReward == null);
}
