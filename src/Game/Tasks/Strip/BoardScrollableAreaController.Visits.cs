namespace RibbonRoom;

// Things fly to icons that are out of view. Afterwards the player finds the strip as they left it.
public partial class BoardScrollableAreaController
{
    private const float GreetingSeconds = 1;

    private int _visits;
    private IDisposable? _stillForVisits;
    private Vector2? _viewBeforeVisit;

    /// <summary>Brings an element into view and holds the strip still until the visit is ended.</summary>
    public void Visit(Node element)
    {
        _visits++;
        _stillForVisits ??= HoldStill();
        var view = _viewBeforeVisit ?? ScrollView.Offset;
        OnEvent(new TaskEvent.FocusScrollableItem(element));
        _viewBeforeVisit = view;
    }

    public void EndVisit()
    {
        if (--_visits > 0)
            return;
        _stillForVisits?.Dispose();
        _stillForVisits = null;
        ReturnFromVisit().Forget();
    }

    private async Task ReturnFromVisit()
    {
        bool isLeftAlone = await IsLeftAlone();
        if (_visits > 0 || _viewBeforeVisit is not { } view)
            return;
        _viewBeforeVisit = null;
        if (isLeftAlone)
            Scroll(() => ScrollView.Offset = view);
    }

    /// <summary>A newcomer has been seen for a moment; the presents that wait for the player lie at the start.</summary>
    public async Task ReturnToStart()
    {
        // Only then she is being rung in.
        await Async.NextFrame(Life);
        await Async.Until(() => _stillness.Count == 0 && _waitingRefresh == null, Life);
        await Async.NextFrame(Life);
        await Async.NextFrame(Life);
        if (await IsLeftAlone())
            OnEvent(new TaskEvent.FocusScrollableItem());
    }

    /// <summary>Whether the player looks on for a moment without moving the strip.</summary>
    private async Task<bool> IsLeftAlone()
    {
        var seen = ScrollView.Offset;
        await Async.Delay(GreetingSeconds, Life);
        return ScrollView.Offset == seen && !ScrollView.IsDragging && !IsTutorialActive();
    }
}
