namespace RibbonRoom;

/// <summary>Whose pages a testers' popup shows.</summary>
public interface ITesterPageProvider
{
    /// <summary>Seconds until it moves on by itself.</summary>
    long GetRemainingTime();
}

/// <summary>Something that was written down for testers.</summary>
public sealed record TesterLogEntry(string Title, string Log);

/// <summary>Pages that show what a feature is thinking. Its children below <see cref="PageParentsParent"/> are the pages.</summary>
public sealed class TesterPopup : BasePopup
{
    public Node PageParentsParent = null!;
    public Node OptionParent = null!;
    public Label RemainingTime = null!;

    private ITesterPageProvider? _testerHandler;

    public override string GetName() => Node.Name;

    /// <param name="pages">The view.</param>
    public static void Open(string pages, ITesterPageProvider testerHandler) =>
        PopupManager.Open<TesterPopup>(popup => popup.Inject(testerHandler), pages);

    public void Inject(ITesterPageProvider testerHandler) => _testerHandler = testerHandler;

    public void OpenPage(int index)
    {
        foreach (var (place, page) in PageParentsParent.Children.Index())
            page.SetActive(place == index);
    }

    protected override void OnStart()
    {
        base.OnStart();
        foreach (var (index, page) in PageParentsParent.Children.Index())
        {
            var option = Views.Create<Button>("TesterOption", OptionParent);
            option.Content!.GetInChildren<Label>()!.Text = option.Node.Name = page.Name;
            option.Clicked += () => OpenPage(index);
        }
        OpenPage(0);
    }

    protected override void UpdateTick()
    {
        base.UpdateTick();
        RemainingTime.Text = TimeTexts.GetHourMinuteSecondsTokenizedString(Math.Max(0, _testerHandler?.GetRemainingTime() ?? 0));
    }
}

/// <summary>A page that lists titles with a text, and keeps up with what changes.</summary>
public abstract class TesterPage : Component
{
    public Node Rows = null!;

    private List<TesterLogEntry> _shown = [];
    private double _nextLook;

    protected virtual float SecondsBetweenLooks => 1;

    /// <summary>From top to bottom.</summary>
    protected abstract IEnumerable<TesterLogEntry> Items { get; }

    protected override void OnEnable() => _nextLook = 0;

    protected override void Update()
    {
        if (Time.RealNow >= _nextLook)
            Look();
    }

    protected void Look()
    {
        _nextLook = Time.RealNow + SecondsBetweenLooks;
        var items = Items.ToList();
        if (items.SequenceEqual(_shown))
            return;
        _shown = items;
        Rows.DestroyChildren();
        foreach (var item in items)
        {
            var row = Views.Create<MemoryItemView>(nameof(MemoryItemView), Rows);
            (row.Title.Text, row.Log.Text) = (item.Title, item.Log);
        }
    }
}

public sealed class MemoryItemView : Component
{
    public Label Title = null!,
        Log = null!;
}

/// <summary>A page of what was written down. It changes under the reader's eyes only while "repeat" is on.</summary>
public abstract class MemoryPageView : TesterPage
{
    public Picture RepeatImage = null!;

    private bool _isRepeat;

    protected override float SecondsBetweenLooks => _isRepeat ? 10 : float.PositiveInfinity;

    public void SetRepeat()
    {
        _isRepeat = !_isRepeat;
        RepeatImage.Color = Color.Parse(_isRepeat ? "#2E9E33" : "#D63A3A");
        Look();
    }
}
