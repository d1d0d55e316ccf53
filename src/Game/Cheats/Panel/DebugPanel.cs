using System.Collections.Concurrent;

namespace RibbonRoom;

/// <summary>The list of options over the running game. While it is open it alone hears pointer and keys, and it lives in real time.</summary>
public sealed class DebugPanel : Component
{
    private const int MostRowsToUnfold = 60,
        MostLetters = 4000;

    public Node Rows = null!;
    public ScrollView Scroll = null!;
    public ScrollView LogScroll = null!;
    public TextField Search = null!;
    public Node SearchHint = null!;
    public Label LastLog = null!;

    private readonly DebugOptions _kept = DebugOptions.Current;
    private readonly List<DebugRow> _rows = [];
    private readonly ConcurrentQueue<string> _heard = new();
    private DebugOption? _openList;
    private bool _isPressing;

    // After any press, typing begins a new search.
    private bool _searchIsDone;

    public void Toggle() => Node.SetActive(_kept.IsPanelOpen = !Node.Active);

    public void Close() => Node.SetActive(_kept.IsPanelOpen = false);

    /// <summary>The player's list of choices folds out below its row, or in again.</summary>
    public void ToggleChoices(DebugOption list)
    {
        _openList = _openList == list ? null : list;
        Build();
    }

    public void ToggleGroup(string group)
    {
        if (!_kept.OpenGroups.Remove(group))
            _kept.OpenGroups.Add(group);
        Build();
    }

    public void Set(DebugOption option, string value) => Do(() => option.Set(value));

    public void Press(DebugOption option)
    {
        _heard.Clear();
        LastLog.Text = "";
        _heard.Enqueue($"{option.Name}:");
        Do(() => DebugController.Press(option));
        LogScroll.Offset = Vector2.Zero;
    }

    /// <summary>The list of options has changed.</summary>
    public void Build()
    {
        if (!Node.IsActiveInTree)
            return;
        Rows.DestroyChildren();
        _rows.Clear();
        var found = DebugController
            .Instance!.Options.GroupBy(option => option.Mark.Group)
            .Select(Find)
            .Where(group => group.Shown.Count > 0);
        var groups = found.ToList();
        var unfolds = _kept.Search != "" && groups.Sum(group => group.Shown.Count) <= MostRowsToUnfold;
        foreach (var (name, shown) in groups)
        {
            var isOpen = unfolds != _kept.OpenGroups.Contains(name);
            Views.Create<DebugGroupRow>("DebugGroupRow", Rows).Show(this, name, shown.Count, isOpen);
            foreach (var option in isOpen ? shown : [])
                Add(option);
        }
        Rows.Get<Layout>()!.Apply();
        Scroll.Offset = Vector2.Min(_kept.Offset, Scroll.Range);
    }

    protected override void OnCreate() => Search.EditEnded += _ => _searchIsDone = true;

    protected override void OnEnable()
    {
        _searchIsDone = true;
        Search.Text = _kept.Search;
        LogManager.Written += Hear;
        Pointer.Monopolist = Node;
        Build();
    }

    protected override void OnDisable()
    {
        LogManager.Written -= Hear;
        Pointer.Monopolist = null;
    }

    protected override void Update()
    {
        if (Keyboard.WentDown(Key.Escape, this))
        {
            Close();
            return;
        }
        // Whatever is typed searches, unless a value is being typed.
        if (!_rows.Exists(row => row.Field is { IsEditing: true }))
            Search.BeginEdit();
        SearchHint.SetActive(Search.Text == "");
        if (Search.Text != _kept.Search)
        {
            if (_searchIsDone && Search.Text.StartsWith(_kept.Search))
                Search.Text = Search.Text[_kept.Search.Length..];
            _searchIsDone = false;
            _kept.Search = Search.Text;
            _kept.OpenGroups.Clear();
            Build();
            Scroll.Offset = Vector2.Zero;
        }
        _kept.Offset = Scroll.Offset;
        _rows.ForEach(row => row.Refresh());
        while (_heard.TryDequeue(out var line))
            if (LastLog.Text.Length < MostLetters)
                LastLog.Text += (LastLog.Text == "" ? "" : "\n") + (line.Length < MostLetters ? line : line[..MostLetters] + "...");
    }

    // A value is of no use without the buttons that read it, nor a button without its values.
    private (string Name, List<DebugOption> Shown) Find(IGrouping<string, DebugOption> group)
    {
        bool Matches(string text) => text.Contains(_kept.Search, StringComparison.OrdinalIgnoreCase);
        if (Matches(group.Key))
            return (group.Key, [.. group]);
        var found = group.Where(option => Matches(option.Name)).ToList();
        var (hasValue, hasButton) = (found.Exists(option => IsInput(option)), found.Exists(option => option.Kind == OptionKind.Action));
        return (
            group.Key,
            [
                .. group.Where(option =>
                    found.Contains(option) || (option.Kind == OptionKind.Action ? hasValue : hasButton && IsInput(option))
                ),
            ]
        );

        static bool IsInput(DebugOption option) => option.Kind is not (OptionKind.Action or OptionKind.Reading);
    }

    private void Add(DebugOption option)
    {
        var view = option.Kind switch
        {
            OptionKind.Number or OptionKind.Fraction or OptionKind.Text => "DebugFieldRow",
            OptionKind.Switch => "DebugSwitchRow",
            OptionKind.List => "DebugListRow",
            OptionKind.Reading => "DebugReadingRow",
            _ => "DebugActionRow",
        };
        var row = Views.Create<DebugRow>(view, Rows);
        row.Show(this, option);
        _rows.Add(row);
        foreach (var choice in option == _openList ? option.Choices.Chunk(2) : [])
            Views.Create<DebugChoiceRow>("DebugChoiceRow", Rows).Show(this, option, choice);
    }

    private void Do(Action step)
    {
        _isPressing = true;
        try
        {
            step();
        }
        catch (Exception refusal) when (refusal is CheatRefusedException or ArgumentException)
        {
            LogManager.LogPanelWarning(refusal.Message);
        }
        catch (Exception failure)
        {
            LogManager.LogPanelWarning(failure.Message);
            Log.Exception(failure);
        }
        _isPressing = false;
    }

    // What an option only begins reports later, and says whose it is. What designers are told would drown the answer.
    private void Hear(string line)
    {
        if ((_isPressing || line.Contains("DP")) && !line.Contains("FirebaseController"))
            _heard.Enqueue(line);
    }
}
