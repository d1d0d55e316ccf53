namespace VevazAzovaz.Board;

// Boxes open only on the board of a board event.
public partial class BoardController : IEventReceiver<TaskEvent.LevelUpDismissed>
{
    private const float UnboxDelaySeconds = 2;

    public void OnEvent(TaskEvent.LevelUpDismissed e) => UnboxCellsAfterLevelupDismiss(false).Forget();

    /// <summary>The boxes next to a merge that the event's level allows to open.</summary>
    public List<ItemController> ProcessUnbox(Coordinate targetCoordinate) =>
        [.. OpenableBoxes().Where(item => (item.Entity.BoardIndex - targetCoordinate).GetSqrtMagnitude() == 1)];

    public List<ItemController> ProcessLevelUnbox() => [.. OpenableBoxes().Where(item => item.Entity.UnboxLevel != 0)];

    private IEnumerable<ItemController> OpenableBoxes() =>
        EventEntity is { } boardEvent ? Items.Where(item => item.Entity.IsBoxed && item.Entity.UnboxLevel <= boardEvent.Step) : [];

    private async Task UnboxCellsAfterLevelupDismiss(bool isInit)
    {
        var waiting = ProcessLevelUnbox();
        if (waiting.Count == 0) return;
        ScreenInput.Block();
        try
        {
            if (!isInit) await Async.Delay(UnboxDelaySeconds, Life);
            foreach (var item in waiting)
            {
                item.Unbox(!isInit);
                if (!isInit) await Async.NextFrame(Life);
            }
        }
        finally
        {
            ScreenInput.Release(priority: true);
        }
        EventBusRaiser.BoardItemStatusChange(true);
    }
}
