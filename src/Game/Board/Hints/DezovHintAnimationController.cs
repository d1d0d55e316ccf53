/*
 * Drives idle hints as a small state machine that UpdateTick advances. StartIdleWait enters
 * WaitDezovHint, and when the wait is over BeginPass fills _pass with the current pairs and
 * switches to Active. Each further pause shows the next pair that is still valid. Interrupt goes
 * through Revert back to the idle wait, while Stop ends in DeActive, which lasts until
 * StartIdleWait runs again.
 */
namespace VevazAzovaz.Board;

/// <summary>When the player has been idle for a while, leans one mergeable pair after another together.</summary>
public partial class DezovHintAnimationController : BaseSubscriber
{
    /// <summary>No hint starts so soon after a merge.</summary>
    private const float QuietAfterMerge = 1;

    public float ActivationSecondsForHints = 3;
    public float SecondsForNextHint = 1.6f;

    private readonly Queue<DezovHint> _pass = new();
    private BoardController? _board;
    /// <summary>
    /// Begins as DeActive, the enum's zero value, so ticks show nothing until an idle wait is
    /// started.
    /// </summary>
    private DezovHintState _state;
    private float _wait;
    /// <summary>
    /// Begins at the limit, so that the first hint is not held back by a merge that never happened.
    /// </summary>
    private float _sinceMerge = QuietAfterMerge;

    public bool Animating => _leaning.Count > 0;

    public bool IsActive() => _state == DezovHintState.Active;

    public DezovHintState GetState() => _state;

    private bool IsGameplay => _board?.CameraController?.IsGameplayCameraActive() == true;

    public void Initialize(BoardController board) => _board = board;

    public void DeInitialize()
    {
        _board = null;
        _state = DezovHintState.DeActive;
    }

    /// <summary>Every pair that could be merged, leaving out what a task asks for.</summary>
    public List<DezovHint> GetDezovHints(List<BoardPosition> positions)
    {
        var tasks = _board?.GetBoardTaskController();
        var items = positions
            .Select(position => position.Item)
            .OfType<ItemController>()
            .Where(item => !item.Entity.IsInActiveAndNonMergeableItem() && tasks?.IsItemInTask(item.Entity) != true)
            .ToList();
        var hints = new List<DezovHint>();
        // The inner loop starts behind i, so each pair is listed once. Both directions are tested,
        // because the rule distinguishes the dragged item from its target.
        for (var i = 0; i < items.Count; i++)
        for (var j = i + 1; j < items.Count; j++)
            if (IsWorthHinting(items[i], items[j]) || IsWorthHinting(items[j], items[i]))
                hints.Add(new DezovHint(items[i], items[j]));
        return hints;
    }

    protected override void UpdateTick()
    {
        // Counted before the state check, so the quiet time after a merge also passes while hints
        // are off.
        _sinceMerge += Time.Delta;
        if (_board == null || _state == DezovHintState.DeActive)
            return;
        // Drops entries whose item no longer holds the recorded data; an entry left behind would
        // keep Animating true and block further hints.
        _leaning.RemoveAll(static lean => !lean.Item.Holds(lean.Data));
        if (Animating)
            return;
        if (_state == DezovHintState.Revert)
            StartIdleWait();
        // The wait runs on during the quiet time, so the two overlap: if it ends 0.6 seconds after
        // a merge, the hint comes about 0.4 seconds later, not a full wait later.
        if ((_wait -= Time.Delta) > 0 || _sinceMerge < QuietAfterMerge || IsTutorialState())
            return;

        if (_state == DezovHintState.WaitDezovHint || _pass.Count == 0)
            BeginPass();
        // The board may have changed since the pass was filled, so pairs are checked again and
        // outdated ones skipped within the same tick.
        while (_pass.TryDequeue(out var hint))
        {
            if (!IsItemValid(hint.Item1) || !IsItemValid(hint.Item2))
                continue;
            if (!IsWorthHinting(hint.Item1, hint.Item2) && !IsWorthHinting(hint.Item2, hint.Item1))
                continue;
            AnimateDezovHint(hint);
            break;
        }

        // With nothing to show it looks again after the same pause, not in every frame.
        _wait = SecondsForNextHint;
    }

    /// <summary>Charges that could still be merged into better ones are not hinted onto their machine.</summary>
    private static bool IsWorthHinting(ItemController dragged, ItemController target) =>
        dragged.Board.IsDezovAvailable(dragged, target)
        && (
            dragged.Data is not BoardItemCharge
            || DezovRules.ChargeSetOf(target.Data) == 0
            || dragged.Board.IsSingleItemOnSet(dragged.Data.ToItemInfo())
        );

    private static bool IsItemValid(ItemController item) =>
        item.IsOnBoard
        && !item.PreventDezov()
        && item.ItemRuntimeData is { DragLock: false, ClickDownLock: false, SpawnLock: false, IsTick: false, DezovHintLock: false };

    private void BeginPass()
    {
        _state = DezovHintState.Active;
        var hints = GetDezovHints(_board!.Positions);
        _pass.Clear();
        // Pairs with a jelly item come first; a random key orders the pairs within each group.
        foreach (var hint in hints.OrderByDescending(hint => hint.IsLock).ThenBy(_ => Rng.Cosmetic(0, 1)))
            _pass.Enqueue(hint);
    }

    private void StartIdleWait()
    {
        _state = IsTutorialState() ? DezovHintState.DeActive : DezovHintState.WaitDezovHint;
        _wait = ActivationSecondsForHints;
    }

    /// <summary>Sends the leaning items home; afterwards the idle wait begins anew.</summary>
    private void Interrupt()
    {
        // Without this check, a click while hints are off would set Revert, and the next ticks
        // would start hints again.
        if (_state == DezovHintState.DeActive)
            return;
        GlideHome();
        _state = DezovHintState.Revert;
    }

    private void Stop()
    {
        GlideHome();
        _state = DezovHintState.DeActive;
    }

    /// <summary>
    /// Stops in any case, and starts the idle wait only if it is allowed and the gameplay camera is
    /// active.
    /// </summary>
    private void Run(bool allowed)
    {
        Stop();
        if (allowed && IsGameplay)
            StartIdleWait();
    }
}
