namespace RibbonRoom;

/// <summary>When the player has been idle for a while, leans one mergeable pair after another together.</summary>
public abstract partial class MergeHintControllerBase : GameComponent
{
    /// <summary>No hint starts so soon after a merge.</summary>
    private const float MinSecondsAfterMerge = 1;

    public float IdleSecondsBeforeHints = 3;
    public float SecondsBetweenHints = 1.6f;

    /// <summary>When all pairs have had their turn, from the last one to the first.</summary>
    public float SecondsBetweenRounds = 1.6f;

    private readonly Queue<MergeHint> _pendingHints = new();
    private MergeHintState _state;
    private float _secondsUntilNextHint;
    private float _secondsSinceMerge = MinSecondsAfterMerge;

    public bool IsAnimating => _leaningItems.Count > 0;

    /// <summary>The board is there and in play.</summary>
    protected abstract bool IsReady { get; }

    /// <summary>The items that may be hinted at, in position order.</summary>
    protected abstract IEnumerable<ItemControllerBase> HintCandidates { get; }

    /// <summary>Every pair that could be merged.</summary>
    protected List<MergeHint> FindHints(IEnumerable<ItemControllerBase> candidates)
    {
        var items = candidates.Where(item => !item.Entity.IsBubbledOrBoxed()).ToList();
        var hints = new List<MergeHint>();
        for (var i = 0; i < items.Count; i++)
        for (var j = i + 1; j < items.Count; j++)
            if (IsWorthHinting(items[i], items[j]) || IsWorthHinting(items[j], items[i]))
                hints.Add(new MergeHint(items[i], items[j]));
        return hints;
    }

    protected virtual bool IsWorthHinting(ItemControllerBase dragged, ItemControllerBase target) =>
        MergeRules.GetOutcome(dragged, target) == MergeOutcome.Merge;

    protected virtual bool IsItemAvailable(ItemControllerBase item) =>
        item.IsOnBoard
        && !item.IsMergePrevented()
        && item.ItemRuntimeData is { DragLock: false, ClickDownLock: false, SpawnLock: false, IsMergeHintPlaying: false };

    protected override void UpdateTick()
    {
        _secondsSinceMerge += Time.DeltaSeconds;
        if (!IsReady || _state == MergeHintState.DeActive)
            return;
        _leaningItems.RemoveAll(static lean => !lean.Item.IsSameItem(lean.Data));
        if (IsAnimating)
            return;
        if (_state == MergeHintState.Revert)
            StartIdleWait();
        _secondsUntilNextHint -= Time.DeltaSeconds;
        if (_secondsUntilNextHint > 0 || _secondsSinceMerge < MinSecondsAfterMerge || IsSceneInTutorialState())
            return;

        if (_state == MergeHintState.WaitMergeHint || _pendingHints.Count == 0)
            StartHintRound();
        AnimateNextPendingHint();

        // Also set if there was nothing to show, so that the search for hints does not run in every frame.
        _secondsUntilNextHint = _pendingHints.Count > 0 ? SecondsBetweenHints : SecondsBetweenRounds;
    }

    private void AnimateNextPendingHint()
    {
        while (_pendingHints.TryDequeue(out var hint))
        {
            if (!IsItemAvailable(hint.Item1) || !IsItemAvailable(hint.Item2))
                continue;
            if (!IsWorthHinting(hint.Item1, hint.Item2) && !IsWorthHinting(hint.Item2, hint.Item1))
                continue;
            AnimateMergeHint(hint);
            return;
        }
    }

    protected void OnMerged() => _secondsSinceMerge = 0;

    /// <summary>The idle wait begins anew, also where no hint was allowed before.</summary>
    protected void StartIdleWait()
    {
        _state = IsSceneInTutorialState() ? MergeHintState.DeActive : MergeHintState.WaitMergeHint;
        _secondsUntilNextHint = IdleSecondsBeforeHints;
    }

    /// <summary>By the end of the wait the game has left the tutorial's state.</summary>
    protected void WaitForTutorialToEnd()
    {
        _state = MergeHintState.WaitMergeHint;
        _secondsUntilNextHint = IdleSecondsBeforeHints;
    }

    /// <summary>Sends the leaning items home; afterwards the idle wait begins anew.</summary>
    protected void InterruptHint()
    {
        if (_state == MergeHintState.DeActive)
            return;
        ReturnLeaningItems();
        _state = MergeHintState.Revert;
    }

    protected void StopHints()
    {
        ReturnLeaningItems();
        _state = MergeHintState.DeActive;
    }

    protected void MarkHintsInactive() => _state = MergeHintState.DeActive;

    private void StartHintRound()
    {
        _state = MergeHintState.Active;
        _pendingHints.Clear();
        foreach (var hint in FindHints(HintCandidates).OrderByDescending(hint => hint.HasJelly).ThenBy(_ => Rng.PickCosmeticInRange(0, 1)))
            _pendingHints.Enqueue(hint);
    }
}
