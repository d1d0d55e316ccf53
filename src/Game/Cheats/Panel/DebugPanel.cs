using System.Collections.Concurrent;

namespace RibbonRoom;

/// <summary>The list of options over the running game. While it is open it alone hears pointer and keys, and it lives in real time.</summary>
public sealed class DebugPanel : Component
{
    private const int MaxRowsToUnfold = 60,
        MaxLogLength = 4000;

    public Node RowsParent = null!;
    public ScrollView OptionsScroll = null!;
    public ScrollView LogScroll = null!;
    public TextField SearchField = null!;
    public Node SearchHint = null!;
    public Label LastLog = null!;

    private readonly DebugOptions _options = DebugOptions.Current;
    private readonly List<DebugOptionRow> _rows = [];
    private readonly ConcurrentQueue<string> _newLogLines = new();
    private DebugOption? _unfoldedOption;
    private bool _isPressing;

    // After any press, typing begins a new search.
    private bool _replacesSearchText;

    public void Toggle() => Node.SetActive(_options.IsPanelOpen = !Node.Active);

    public void Close() => Node.SetActive(_options.IsPanelOpen = false);

    /// <summary>The player's list of choices folds out below its row, or in again.</summary>
    public void ToggleChoices(DebugOption option)
    {
        _unfoldedOption = _unfoldedOption == option ? null : option;
        RebuildRows();
    }

    public void ToggleGroup(string group)
    {
        if (!_options.OpenGroups.Remove(group))
            _options.OpenGroups.Add(group);
        RebuildRows();
    }

    public void SetOptionValue(DebugOption option, string value) => RunAndLogErrors(() => option.SetValue(value));

    public void PressOption(DebugOption option)
    {
        _newLogLines.Clear();
        LastLog.Text = "";
        _newLogLines.Enqueue($"{option.Name}:");
        RunAndLogErrors(() => DebugController.PressAndReport(option));
        LogScroll.Offset = Vector2.Zero;
    }

    /// <summary>The list of options has changed.</summary>
    public void RebuildRows()
    {
        if (!Node.IsActiveInTree)
            return;
        RowsParent.DestroyChildren();
        _rows.Clear();
        var found = DebugController
            .Instance!.Options.GroupBy(option => option.Attribute.Group)
            .Select(FindMatchingOptions)
            .Where(group => group.Shown.Count > 0);
        var groups = found.ToList();
        var unfolds = _options.SearchText != "" && groups.Sum(group => group.Shown.Count) <= MaxRowsToUnfold;
        foreach (var (name, shown) in groups)
        {
            var isOpen = unfolds != _options.OpenGroups.Contains(name);
            Views.Create<DebugGroupRow>("DebugGroupRow", RowsParent).Initialize(this, name, shown.Count, isOpen);
            foreach (var option in isOpen ? shown : [])
                AddOptionRow(option);
        }
        RowsParent.GetComponent<Layout>()!.PlaceChildren();
        OptionsScroll.Offset = Vector2.Min(_options.ScrollOffset, OptionsScroll.MaxOffset);
    }

    protected override void OnCreate() => SearchField.EditEnded += _ => _replacesSearchText = true;

    protected override void OnEnable()
    {
        _replacesSearchText = true;
        SearchField.Text = _options.SearchText;
        LogManager.LineWritten += OnLogWritten;
        Pointer.ExclusiveNode = Node;
        RebuildRows();
    }

    protected override void OnDisable()
    {
        LogManager.LineWritten -= OnLogWritten;
        Pointer.ExclusiveNode = null;
    }

    protected override void Update()
    {
        if (Keyboard.WasPressed(Key.Escape, this))
        {
            Close();
            return;
        }
        // Whatever is typed searches, unless a value is being typed.
        if (!_rows.Exists(row => row.InputField is { IsEditing: true }))
            SearchField.StartEdit();
        SearchHint.SetActive(SearchField.Text == "");
        if (SearchField.Text != _options.SearchText)
        {
            if (_replacesSearchText && SearchField.Text.StartsWith(_options.SearchText))
                SearchField.Text = SearchField.Text[_options.SearchText.Length..];
            _replacesSearchText = false;
            _options.SearchText = SearchField.Text;
            _options.OpenGroups.Clear();
            RebuildRows();
            OptionsScroll.Offset = Vector2.Zero;
        }
        _options.ScrollOffset = OptionsScroll.Offset;
        _rows.ForEach(row => row.UpdateValue());
        while (_newLogLines.TryDequeue(out var line))
            if (LastLog.Text.Length < MaxLogLength)
                LastLog.Text += (LastLog.Text == "" ? "" : "\n") + (line.Length < MaxLogLength ? line : line[..MaxLogLength] + "...");
    }

    // A value is of no use without the buttons that read it, nor a button without its values.
    private (string Name, List<DebugOption> Shown) FindMatchingOptions(IGrouping<string, DebugOption> group)
    {
        bool Matches(string text) => text.Contains(_options.SearchText, StringComparison.OrdinalIgnoreCase);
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

    private void AddOptionRow(DebugOption option)
    {
        var view = option.Kind switch
        {
            OptionKind.Number or OptionKind.Fraction or OptionKind.Text => "DebugFieldRow",
            OptionKind.Switch => "DebugSwitchRow",
            OptionKind.List => "DebugListRow",
            OptionKind.Reading => "DebugReadingRow",
            _ => "DebugActionRow",
        };
        var row = Views.Create<DebugOptionRow>(view, RowsParent);
        row.Initialize(this, option);
        _rows.Add(row);
        foreach (var choice in option == _unfoldedOption ? option.Choices.Chunk(2) : [])
            Views.Create<DebugChoiceRow>("DebugChoiceRow", RowsParent).Initialize(this, option, choice);
    }

    private void RunAndLogErrors(Action step)
    {
        _isPressing = true;
        try
        {
            step();
        }
        catch (Exception refusal) when (refusal is CheatRefusedException or ArgumentException)
        {
            LogManager.LogDebugPanelWarning(refusal.Message);
        }
        catch (Exception failure)
        {
            LogManager.LogDebugPanelWarning(failure.Message);
            Log.Exception(failure);
        }
        _isPressing = false;
    }

    // What an option only begins reports later, and says whose it is. What designers are told would drown the answer.
    private void OnLogWritten(string line)
    {
        if ((_isPressing || line.Contains("DP")) && !line.Contains("FirebaseController"))
            _newLogLines.Enqueue(line);
    }
}
