namespace RibbonRoom;

/// <summary>
/// Shows merge hints when the player has been idle for some time: one after the other, pairs of mergeable items move towards each other.
/// </summary>
public abstract partial class MergeHintControllerBase : GameComponent
{
    /// <summary>The minimum time between a merge and the next hint.</summary>
    private const float MinSecondsFromMergeToHint = 1;

    public float IdleSecondsBeforeHints = 3;
    public float SecondsBetweenHints = 1.6f;

    /// <summary>The time between two rounds of hints. Each round shows every pair once.</summary>
    public float SecondsBetweenHintRounds = 1.6f;

    private readonly Queue<MergeHint> _pendingHints = new();
    private MergeHintState _hintState;
    private float _secondsUntilNextHint;
    private float _secondsSinceMerge = MinSecondsFromMergeToHint;

    public bool IsHintAnimationPlaying => _hintedItems.Count > 0;

    protected abstract bool IsBoardInitialized { get; }

    /// <summary>The items that can be part of a hint, in the order of their positions.</summary>
    protected abstract IEnumerable<ItemControllerBase> HintCandidates { get; }

    /// <summary>Returns every pair of items that can be merged.</summary>
    protected List<MergeHint> FindHints(IEnumerable<ItemControllerBase> candidates)
    {
        var items = candidates.Where(item => !item.Entity.IsInBubbleOrBox()).ToList();
        var hints = new List<MergeHint>();
        for (var i = 0; i < items.Count; i++)
        for (var j = i + 1; j < items.Count; j++)
            if (ShouldShowMergeHint(items[i], items[j]) || ShouldShowMergeHint(items[j], items[i]))
                hints.Add(new MergeHint(items[i], items[j]));
        return hints;
    }

    protected virtual bool ShouldShowMergeHint(ItemControllerBase dragged, ItemControllerBase target) =>
        dragged.Drag.GetMergeOutcome(target) == MergeOutcome.Merge;

    protected virtual bool CanAnimateHintForItem(ItemControllerBase item) =>
        item.IsOnBoard && !item.IsMergingPrevented() && item.Locks.CanPlayHint && !item.ItemRuntimeData.IsMergeHintPlaying;

    protected override void UpdateEveryFrame()
    {
        _secondsSinceMerge += Time.DeltaSeconds;
        if (!IsBoardInitialized || _hintState == MergeHintState.DeActive)
            return;
        _hintedItems.RemoveAll(static hinted => !hinted.Item.IsStillSameItem(hinted.Data));
        if (IsHintAnimationPlaying)
            return;
        var hasInterruptedHintEnded = _hintState == MergeHintState.Revert;
        if (hasInterruptedHintEnded)
            StartHintDelay();
        _secondsUntilNextHint -= Time.DeltaSeconds;
        var isHintDue = _secondsUntilNextHint <= 0 && _secondsSinceMerge >= MinSecondsFromMergeToHint;
        if (isHintDue && !Tutorials.IsGamePaused)
            ShowNextHint();
    }

    private void ShowNextHint()
    {
        var isFirstHintAfterDelay = _hintState == MergeHintState.WaitMergeHint;
        if (isFirstHintAfterDelay || _pendingHints.Count == 0)
            StartHintRound();
        AnimateNextPendingHint();

        // The time is also set if no hint was found. Otherwise, the search would run in every frame.
        _secondsUntilNextHint = _pendingHints.Count > 0 ? SecondsBetweenHints : SecondsBetweenHintRounds;
    }

    private void AnimateNextPendingHint()
    {
        while (_pendingHints.TryDequeue(out var hint))
        {
            if (!CanAnimateHintForItem(hint.FirstItem) || !CanAnimateHintForItem(hint.SecondItem))
                continue;
            if (!ShouldShowMergeHint(hint.FirstItem, hint.SecondItem) && !ShouldShowMergeHint(hint.SecondItem, hint.FirstItem))
                continue;
            AnimateMergeHint(hint);
            return;
        }
    }

    protected void OnMerged() => _secondsSinceMerge = 0;

    /// <summary>
    /// Restarts the idle time before the next hint. If the scene is in its tutorial state, hints are switched off instead.
    /// </summary>
    protected void StartHintDelay()
    {
        _hintState = Tutorials.IsGamePaused ? MergeHintState.DeActive : MergeHintState.WaitMergeHint;
        _secondsUntilNextHint = IdleSecondsBeforeHints;
    }

    /// <summary>
    /// Restarts the idle time although the scene is still in its tutorial state, because that state ends before the idle time is over.
    /// </summary>
    protected void RestartHintDelayDuringTutorial()
    {
        _hintState = MergeHintState.WaitMergeHint;
        _secondsUntilNextHint = IdleSecondsBeforeHints;
    }

    /// <summary>Ends the current hint. The idle time restarts when the items are back on their cells.</summary>
    protected void InterruptHint()
    {
        if (_hintState == MergeHintState.DeActive)
            return;
        MoveHintedItemsBack();
        _hintState = MergeHintState.Revert;
    }

    protected void StopHints()
    {
        MoveHintedItemsBack();
        _hintState = MergeHintState.DeActive;
    }

    protected void DeactivateHints() => _hintState = MergeHintState.DeActive;

    private void StartHintRound()
    {
        _hintState = MergeHintState.Active;
        _pendingHints.Clear();
        foreach (
            var hint in FindHints(HintCandidates)
                .OrderByDescending(hint => hint.IsAnyItemInJelly)
                .ThenBy(_ => Rng.PickInRangeForVisualEffect(0, 1))
        )
            _pendingHints.Enqueue(hint);
    }
}

public enum MergeHintState
{
    DeActive,
    WaitMergeHint,
    Active,
    Revert,
}

/// <summary>Two items on the board that the game suggests to merge.</summary>
public readonly record struct MergeHint(ItemControllerBase FirstItem, ItemControllerBase SecondItem)
{
    public bool IsAnyItemInJelly => FirstItem.Entity.IsJelly || SecondItem.Entity.IsJelly;
}
