namespace RibbonRoom;

/// <summary>The entries of the task strip, from left to right. If an entry gets another place, it moves there smoothly.</summary>
public sealed class TaskStripRow(Layout layout, ServingPlace servingPlace)
{
    private readonly List<TaskStripEntry> _entries = [];
    private int _totalAddedEntryCount;

    public IReadOnlyList<TaskStripEntry> Entries => _entries;

    public List<TaskCardController> TaskCards => [.. _entries.OfType<TaskCardController>()];

    public bool IsAnyCustomerReady => _entries.Exists(static entry => entry is TaskCardController { AreGoalsSatisfied: true });

    public bool IsAnyCustomerServed => _entries.Exists(static entry => entry is TaskCardController { IsCompleted: true });

    public void Add(TaskStripEntry entry, AnimationPreset? slide = null)
    {
        // Inserts the entry after others with the same sort order, so that new customers are last.
        int index = _entries.FindLastIndex(other => other.CompareTo(entry) <= 0) + 1;
        _entries.Insert(index, entry);
        _totalAddedEntryCount++;
        entry.InsertionOrder = _totalAddedEntryCount;
        entry.Node.SiblingIndex = index;
        entry.ForgetPlaceBeforeMove();
        MoveEntriesSmoothly(PlaceEntries, entry, slide);
    }

    /// <summary>Returns false if the entry was not in the row. The others keep their places until the row is updated.</summary>
    public bool Remove(TaskStripEntry entry) => _entries.Remove(entry);

    public void Destroy(TaskStripEntry entry)
    {
        entry.OnRemovingFromStrip();
        entry.Node.Destroy();
        UpdatePlaces();
    }

    public void Sort()
    {
        // Elements with the same sort order stay in the order in which they were added, even after a restart.
        var sorted = _entries.Order().ThenBy(item => item.InsertionOrder).ToList();
        _entries.Clear();
        _entries.AddRange(sorted);
        for (int i = 0; i < sorted.Count; i++)
            sorted[i].Node.SiblingIndex = i;
        UpdatePlaces();
    }

    public void UpdatePlaces() => MoveEntriesSmoothly(PlaceEntries);

    /// <summary>Puts the entries side by side at once. Call this only in a change that moves them smoothly.</summary>
    public void PlaceEntries() => layout.PlaceChildren();

    /// <summary>
    /// Changes the layout or the scroll position immediately, so that flying items get the right target. The visible parts of the entries
    /// then move smoothly to their new places. During a tutorial step they jump instead, because the step points at them.
    /// </summary>
    public void MoveEntriesSmoothly(Action change, TaskStripEntry? newEntry = null, AnimationPreset? slide = null)
    {
        var oldPositions = _entries
            .Where(entry => entry != newEntry && entry.TakesSpaceOnStrip)
            .Select(entry => (Entry: entry, entry.Node.WorldPosition))
            .ToList();
        change();
        servingPlace.KeepCalledCustomerHere();
        bool isSlideRequired = slide != null;
        if (Tutorials.IsTutorialActive && !isSlideRequired)
            return;
        foreach (var (entry, oldWorldPosition) in oldPositions)
            entry.SlideFromOldPosition(oldWorldPosition, slide);
    }
}
