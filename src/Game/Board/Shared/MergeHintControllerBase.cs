namespace RibbonRoom;

/// <summary>When the player has been idle for a while, leans one mergeable pair after another together.</summary>
public abstract partial class MergeHintControllerBase : BaseSubscriber
{
    /// <summary>No hint starts so soon after a merge.</summary>
    private const float QuietAfterMerge = 1;

    public float ActivationSecondsForHints = 3;
    public float SecondsForNextHint = 1.6f;

    /// <summary>When all pairs have had their turn, from the last one to the first.</summary>
    public float SecondsForNextPass = 1.6f;

    private readonly Queue<MergeHint> _pass = new();
    private MergeHintState _state;
    private float _wait;
    private float _sinceMerge = QuietAfterMerge;

    public bool Animating => _leaning.Count > 0;

    /// <summary>The board is there and in play.</summary>
    protected abstract bool IsReady { get; }

    /// <summary>The items that may be hinted at, in position order.</summary>
    protected abstract IEnumerable<ItemControllerBase> Candidates { get; }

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
        MergeRules.Judge(dragged, target) == MergeOutcome.Merge;

    protected virtual bool IsItemValid(ItemControllerBase item) =>
        item.IsOnBoard
        && !item.PreventMerge()
        && item.ItemRuntimeData is { DragLock: false, ClickDownLock: false, SpawnLock: false, MergeHintLock: false };

    protected override void UpdateTick()
    {
        _sinceMerge += Time.Delta;
        if (!IsReady || _state == MergeHintState.DeActive)
            return;
        _leaning.RemoveAll(static lean => !lean.Item.Holds(lean.Data));
        if (Animating)
            return;
        if (_state == MergeHintState.Revert)
            StartIdleWait();
        if ((_wait -= Time.Delta) > 0 || _sinceMerge < QuietAfterMerge || IsTutorialState())
            return;

        if (_state == MergeHintState.WaitMergeHint || _pass.Count == 0)
            BeginPass();
        while (_pass.TryDequeue(out var hint))
        {
            if (!IsItemValid(hint.Item1) || !IsItemValid(hint.Item2))
                continue;
            if (!IsWorthHinting(hint.Item1, hint.Item2) && !IsWorthHinting(hint.Item2, hint.Item1))
                continue;
            AnimateMergeHint(hint);
            break;
        }

        // Also with nothing to show, or it would look in every frame.
        _wait = _pass.Count > 0 ? SecondsForNextHint : SecondsForNextPass;
    }

    protected void OnMerged() => _sinceMerge = 0;

    /// <summary>The idle wait begins anew, also where no hint was allowed before.</summary>
    protected void StartIdleWait()
    {
        _state = IsTutorialState() ? MergeHintState.DeActive : MergeHintState.WaitMergeHint;
        _wait = ActivationSecondsForHints;
    }

    /// <summary>By the end of the wait the game has left the tutorial's state.</summary>
    protected void WaitForTutorialToEnd() => (_state, _wait) = (MergeHintState.WaitMergeHint, ActivationSecondsForHints);

    /// <summary>Sends the leaning items home; afterwards the idle wait begins anew.</summary>
    protected void Interrupt()
    {
        if (_state == MergeHintState.DeActive)
            return;
        GlideHome();
        _state = MergeHintState.Revert;
    }

    protected void Stop()
    {
        GlideHome();
        _state = MergeHintState.DeActive;
    }

    protected void Forget() => _state = MergeHintState.DeActive;

    private void BeginPass()
    {
        _state = MergeHintState.Active;
        _pass.Clear();
        foreach (var hint in FindHints(Candidates).OrderByDescending(hint => hint.IsLock).ThenBy(_ => Rng.Cosmetic(0, 1)))
            _pass.Enqueue(hint);
    }
}
