/*
 * Lists the debug options in groups, filters them by the typed text, runs the chosen one and shows
 * the log lines it causes. RebuildRows recreates the rows from the options of DebugPanelController
 * whenever the search text, a fold state or the option list changes, while Update refreshes the
 * existing rows every frame. Search text, scroll offset, toggled groups and the open state are
 * kept in DebugOptions, and the views are set from there. Log lines take a detour through a queue:
 * OnLogWritten adds them, and Update moves them into the label.
 */
using System.Collections.Concurrent;

namespace RibbonRoom;

/// <summary>
/// The list of debug options. While it is open, only the panel receives pointer and keyboard input. Its speed does not depend on the speed
/// of the game.
/// </summary>
public sealed class DebugPanel : Component
{
    /// <summary>
    /// 60 matches in total still open the groups, 61 leave them folded. The log limit is checked
    /// before a line is added, so the text can exceed 4000 characters by one shortened line.
    /// </summary>
    private const int MaxMatchesToOpenAllGroups = 60,
        MaxLogTextLength = 4000,
        ChoicesPerRow = 2;

    public Node RowsParent = null!;
    public ScrollView OptionsScrollView = null!;
    public ScrollView LogScrollView = null!;
    public TextField SearchField = null!;
    public Node SearchHint = null!;
    public Label LatestLogText = null!;

    private readonly DebugOptions _options = DebugOptions.Current;
    private readonly List<DebugOptionRow> _optionRows = [];
    /// <summary>
    /// The log handler only adds lines here and leaves the label to Update. The queue also accepts
    /// lines from other threads.
    /// </summary>
    private readonly ConcurrentQueue<string> _unshownLogLines = new();
    private DebugOption? _optionWithVisibleChoices;
    /// <summary>
    /// True only while RunAndLogErrors runs its action. Lines that the action causes later, after
    /// it has returned, need the "DP" mark to be shown.
    /// </summary>
    private bool _isCapturingAllLogLines;

    // True if the next typed text replaces the search text instead of extending it.
    private bool _doesTypingReplaceSearchText;

    public void Toggle() => SetPanelOpen(!Node.Active);

    public void Close() => SetPanelOpen(false);

    private void SetPanelOpen(bool isOpen)
    {
        // Stored as well as applied, because DebugPanelController.OnStart reads it to decide
        // whether the panel starts visible.
        _options.IsPanelOpen = isOpen;
        Node.SetActive(isOpen);
    }

    /// <summary>Shows or hides the choices of an option below its row.</summary>
    public void ToggleOptionChoices(DebugOption option)
    {
        // One field holds the option, so opening the choices of a second option folds those of the
        // first.
        _optionWithVisibleChoices = _optionWithVisibleChoices == option ? null : option;
        RebuildRows();
    }

    public void ToggleOptionGroup(string group)
    {
        // Remove returns false if the name was absent, so this flips the membership. The set holds
        // the groups that differ from the default, which is not the same as the open ones: see
        // isOpen in RebuildRows.
        if (!_options.ToggledGroupNames.Remove(group))
            _options.ToggledGroupNames.Add(group);
        RebuildRows();
    }

    public void SetOptionValue(DebugOption option, string value) => RunAndLogErrors(() => option.SetValue(value));

    public void PressOption(DebugOption option)
    {
        // Lines of an earlier press are dropped before the heading is queued, so that the log
        // starts with the name of this option.
        _unshownLogLines.Clear();
        LatestLogText.Text = "";
        _unshownLogLines.Enqueue($"{option.Name}:");
        RunAndLogErrors(() => DebugPanelController.PressOptionAndReportUse(option));
        LogScrollView.ScrollOffset = Vector2.Zero;
    }

    public void RebuildRows()
    {
        // A hidden panel skips the work. Nothing is lost, because OnEnable rebuilds the rows when
        // it opens.
        if (!Node.IsActiveInTree)
            return;
        RowsParent.DestroyChildren();
        // Must go together with destroying the children, or Update would keep calling destroyed
        // rows.
        _optionRows.Clear();
        var groups = DebugPanelController
            .Instance!.Options.GroupBy(option => option.Attribute.Group)
            .Select(FindMatchingOptions)
            .Where(group => group.Shown.Count > 0)
            .ToList();
        // For example, a search with 20, 25 and 15 matches in three groups gives 60 and opens all
        // three; one more match and they start folded.
        var areGroupsOpenByDefault = _options.SearchText != "" && groups.Sum(group => group.Shown.Count) <= MaxMatchesToOpenAllGroups;
        foreach (var (name, options) in groups)
        {
            var isToggled = _options.ToggledGroupNames.Contains(name);
            // A toggle inverts the default, so the same set entry folds a group in a small search
            // result and unfolds it otherwise.
            var isOpen = areGroupsOpenByDefault ? !isToggled : isToggled;
            ViewFactory.Create<DebugOptionGroupRow>("DebugOptionGroupRow", RowsParent).Initialize(this, name, options.Count, isOpen);
            if (isOpen)
                options.ForEach(AddOptionRow);
        }
        // The new rows are laid out before MaxScrollOffset is read. Min then pulls back a stored
        // offset that lies beyond the end of a shorter list.
        RowsParent.GetComponent<Layout>()!.PlaceChildren();
        OptionsScrollView.ScrollOffset = Vector2.Min(_options.ScrollOffset, OptionsScrollView.MaxScrollOffset);
    }

    protected override void OnCreate() => SearchField.EditEnded += _ => _doesTypingReplaceSearchText = true;

    protected override void OnEnable()
    {
        _doesTypingReplaceSearchText = true;
        // Set to the stored text, so that Update does not take the opening of the panel for a new
        // search.
        SearchField.Text = _options.SearchText;
        Log.LineWritten += OnLogWritten;
        Pointer.OnlyNodeReceivingInput = Node;
        RebuildRows();
    }

    protected override void OnDisable()
    {
        // Without this, the next OnEnable would subscribe a second time and each line would appear
        // twice.
        Log.LineWritten -= OnLogWritten;
        Pointer.OnlyNodeReceivingInput = null;
    }

    protected override void Update()
    {
        if (Keyboard.WasPressed(Key.Escape, this))
        {
            Close();
            // Leaves before the search field is put into editing again on a panel that has just
            // closed.
            return;
        }
        // Typed text goes to the search field, unless a value is being edited.
        if (!_optionRows.Exists(row => row.InputField is { IsEditing: true }))
            SearchField.StartEdit();
        SearchHint.SetActive(SearchField.Text == "");
        if (SearchField.Text != _options.SearchText)
            ApplyNewSearchText();
        // Stored after ApplyNewSearchText has scrolled to the top, so a new search also stores the
        // top position.
        _options.ScrollOffset = OptionsScrollView.ScrollOffset;
        _optionRows.ForEach(row => row.UpdateValue());
        ShowNewLogLines();
    }

    private void ApplyNewSearchText()
    {
        // If the stored text is "coin" and "g" is typed, the field holds "coing" and is cut to
        // "g". If a letter was deleted instead, "coi" does not start with "coin" and stays as it
        // is.
        if (_doesTypingReplaceSearchText && SearchField.Text.StartsWith(_options.SearchText))
            SearchField.Text = SearchField.Text[_options.SearchText.Length..];
        // Cleared after the first change, so that further letters extend the new text.
        _doesTypingReplaceSearchText = false;
        _options.SearchText = SearchField.Text;
        // The toggles are relative to a default that depends on the search, so they would mean
        // something else for the new text.
        _options.ToggledGroupNames.Clear();
        RebuildRows();
        // Must follow RebuildRows, which puts back the stored offset of the previous search.
        OptionsScrollView.ScrollOffset = Vector2.Zero;
    }

    private void ShowNewLogLines()
    {
        // The queue is emptied even when the label is full; the surplus lines are dropped, not
        // kept for later.
        while (_unshownLogLines.TryDequeue(out var line))
        {
            if (LatestLogText.Text.Length >= MaxLogTextLength)
                continue;
            var separator = LatestLogText.Text == "" ? "" : "\n";
            var shortenedLine = line.Length < MaxLogTextLength ? line : line[..MaxLogTextLength] + "...";
            LatestLogText.Text += separator + shortenedLine;
        }
    }

    // Returns the options of the group that match the search text. If a value matches, all buttons of the group are returned too, because
    // they may use the value. If a button matches, all values are returned too.
    private (string Name, List<DebugOption> Shown) FindMatchingOptions(IGrouping<string, DebugOption> group)
    {
        if (MatchesSearch(group.Key))
            return (group.Key, [.. group]);
        // Take a group with the value "Amount", the button "Add" and the reading "Total".
        // Searching "amount" or "add" shows the value and the button, while "total" shows only the
        // reading, because readings are neither buttons nor parameters.
        var matches = group.Where(option => MatchesSearch(option.Name)).ToList();
        var showsAllButtons = matches.Exists(IsButtonParameter);
        var showsAllParameters = matches.Exists(IsButton);
        var shown = group.Where(option =>
            matches.Contains(option) || (showsAllButtons && IsButton(option)) || (showsAllParameters && IsButtonParameter(option))
        );
        return (group.Key, [.. shown]);

        bool MatchesSearch(string text) => text.Contains(_options.SearchText, StringComparison.OrdinalIgnoreCase);
        static bool IsButton(DebugOption option) => option.Kind == DebugOptionKind.Action;
        static bool IsButtonParameter(DebugOption option) => option.Kind is not (DebugOptionKind.Action or DebugOptionKind.Reading);
    }

    private void AddOptionRow(DebugOption option)
    {
        var view = option.Kind switch
        {
            DebugOptionKind.Number or DebugOptionKind.Fraction or DebugOptionKind.Text => "DebugFieldRow",
            DebugOptionKind.Switch => "DebugSwitchRow",
            DebugOptionKind.List => "DebugListRow",
            DebugOptionKind.Reading => "DebugReadingRow",
            _ => "DebugActionRow",
        };
        var row = ViewFactory.Create<DebugOptionRow>(view, RowsParent);
        row.Initialize(this, option);
        // Group headings and rows of choices stay out of this list, so Update refreshes only
        // option rows.
        _optionRows.Add(row);
        if (option != _optionWithVisibleChoices)
            return;
        // Created right after the row of the option, so they appear below it. Five choices give
        // rows of two, two and one.
        foreach (var choicesOfRow in option.Choices.Chunk(ChoicesPerRow))
            ViewFactory.Create<DebugOptionChoicesRow>("DebugOptionChoicesRow", RowsParent).Initialize(this, option, choicesOfRow);
    }

    private void RunAndLogErrors(Action action)
    {
        _isCapturingAllLogLines = true;
        try
        {
            action();
        }
        catch (Exception refusal) when (refusal is CheatRefusedException or ArgumentException)
        {
            // A refusal or a bad argument is an expected answer to the tester, so only its message
            // is logged. Other exceptions are also logged in full below.
            LogManager.LogDebugPanelWarning(refusal.Message);
        }
        catch (Exception failure)
        {
            LogManager.LogDebugPanelWarning(failure.Message);
            Log.Exception(failure);
        }
        // Also reached after a failed action, because both catch blocks swallow the exception.
        _isCapturingAllLogLines = false;
    }

    // Shows lines that are logged while a button is pressed. Later lines are shown only if they contain "DP", the mark of the debug panel.
    // Reports to analytics are left out.
    private void OnLogWritten(string line)
    {
        if ((_isCapturingAllLogLines || line.Contains("DP")) && !line.Contains("FirebaseController"))
            _unshownLogLines.Enqueue(line);
    }
}
