/*
 * Shows testers the state of a feature as a countdown and a set of pages, with one button for each
 * page. Open passes the source of the countdown to the popup, OnStart builds the buttons from the
 * page nodes and shows the first page, and the countdown is then read again in each frame. A
 * TesterPage reads its entries at intervals and rebuilds its rows only if they have changed.
 * TesterLogPage stretches that interval to infinity until the tester switches updates on.
 */
namespace RibbonRoom;

/// <summary>Provides the countdown in a <see cref="FeatureStatePopup"/>: the time until the state of the feature changes next.</summary>
public interface IFeatureStateCountdown
{
    long GetSecondsUntilFeatureStateChanges();
}

/// <summary>
/// Records compare by value, and UpdateRows relies on this to see whether any title or text has
/// changed.
/// </summary>
public sealed record TesterLogEntry(string Title, string LogText);

/// <summary>A popup that shows the internal state of a feature. Its pages are the children of <see cref="PagesParent"/>.</summary>
public sealed class FeatureStatePopup : BasePopup
{
    public Node PagesParent = null!;
    public Node PageButtonsParent = null!;
    public Label FeatureStateCountdownText = null!;

    /// <summary>
    /// While this is null, the countdown shows zero.
    /// </summary>
    private IFeatureStateCountdown? _featureStateCountdown;

    public override string GetNameForAnalytics() => Node.Name;

    public static void Open(string viewName, IFeatureStateCountdown featureStateCountdown) =>
        PopupManager.Open<FeatureStatePopup>(popup => popup.SetFeatureStateCountdown(featureStateCountdown), viewName);

    public void SetFeatureStateCountdown(IFeatureStateCountdown featureStateCountdown) => _featureStateCountdown = featureStateCountdown;

    public void OpenPage(int pageIndex)
    {
        // Exactly the page at this index is shown, so an index outside the range hides them all.
        foreach (var (place, page) in PagesParent.Children.Index())
            page.SetActive(place == pageIndex);
    }

    protected override void OnStart()
    {
        base.OnStart();
        foreach (var (index, page) in PagesParent.Children.Index())
        {
            var option = ViewFactory.Create<Button>("TesterOption", PageButtonsParent);
            option.Node.Name = page.Name;
            option.Content!.GetComponentInChildren<Label>()!.Text = page.Name;
            // The index is a new variable in each round of the loop, so each button opens its own
            // page.
            option.Clicked += () => OpenPage(index);
        }
        OpenPage(0);
    }

    protected override void UpdateEveryFrame()
    {
        base.UpdateEveryFrame();
        FeatureStateCountdownText.Text = TimeFormatter.GetDurationTextWithSpaces(
            Math.Max(0, _featureStateCountdown?.GetSecondsUntilFeatureStateChanges() ?? 0)
        );
    }
}

/// <summary>A page with a list of log entries that updates automatically.</summary>
public abstract class TesterPage : Component
{
    public Node RowsParent = null!;

    private List<TesterLogEntry> _shownLogEntries = [];
    /// <summary>
    /// The time from which the next read is due. OnEnable sets it to 0, so a page that is shown
    /// again is read at its next update.
    /// </summary>
    private double _nextRowUpdateSeconds;

    protected virtual float UpdateIntervalSeconds => 1;

    /// <summary>The entries from top to bottom.</summary>
    protected abstract IEnumerable<TesterLogEntry> LogEntries { get; }

    protected override void OnEnable() => _nextRowUpdateSeconds = 0;

    protected override void Update()
    {
        if (Time.RealSeconds >= _nextRowUpdateSeconds)
            UpdateRows();
    }

    protected void UpdateRows()
    {
        _nextRowUpdateSeconds = Time.RealSeconds + UpdateIntervalSeconds;
        // The copy reads the entries once and keeps them as they are now. Without it, a source
        // that changes its own list would also change the remembered entries, and the comparison
        // would find no difference.
        var entries = LogEntries.ToList();
        if (entries.SequenceEqual(_shownLogEntries))
            return;
        _shownLogEntries = entries;
        RowsParent.DestroyChildren();
        foreach (var entry in entries)
        {
            var row = ViewFactory.Create<TesterLogEntryRow>(nameof(TesterLogEntryRow), RowsParent);
            row.TitleText.Text = entry.Title;
            row.LogText.Text = entry.LogText;
        }
    }
}

public sealed class TesterLogEntryRow : Component
{
    public Label TitleText = null!,
        LogText = null!;
}

/// <summary>A page with log entries, which updates automatically only while the tester has switched this on.</summary>
public abstract class TesterLogPage : TesterPage
{
    public Picture AutoUpdateImage = null!;

    private bool _isAutoUpdateOn;

    /// <summary>
    /// After a read with an infinite interval, the next one is never due: the page is filled once
    /// when it is enabled and then stands still.
    /// </summary>
    protected override float UpdateIntervalSeconds => _isAutoUpdateOn ? 10 : float.PositiveInfinity;

    public void ToggleAutoUpdate()
    {
        _isAutoUpdateOn = !_isAutoUpdateOn;
        AutoUpdateImage.Color = Color.Parse(_isAutoUpdateOn ? "#2E9E33" : "#D63A3A");
        // Needed for switching on: the due time is infinite by then, so Update would not read
        // again by itself. This call sets it to 10 seconds from now. When switching off, it reads
        // one last time.
        UpdateRows();
    }
}
