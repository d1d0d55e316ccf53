/*
 * Connects the rows of the debug panel with their options. A row shows an option's name and value
 * and sends clicks and entered text to DebugPanel, which sets values, presses buttons and opens
 * groups or choices. Initialize has to come before UpdateValue, which needs the stored option, and
 * should run once per row, because each call adds its event handlers again.
 */
namespace RibbonRoom;

public sealed class DebugOptionRow : Component
{
    public Label CaptionText = null!;
    /// <summary>
    /// The nullable parts may be absent, since a row needs only the controls that suit its kind of
    /// option; the code skips the missing ones.
    /// </summary>
    public Label? ValueText;
    public Button? Button;
    public TextField? InputField;
    public Node? SwitchedOnImage,
        SwitchedOffImage;

    private DebugPanel _panel = null!;
    private DebugOption _option = null!;

    public void Initialize(DebugPanel panel, DebugOption option)
    {
        _panel = panel;
        _option = option;
        Node.Name = option.Name;
        CaptionText.Text = option.Name;
        Button?.Clicked += OnButtonClicked;
        var isText = option.Kind == DebugOptionKind.Text;
        InputField?.EditStarted += () =>
        {
            // Empties a number field when editing starts, so that the tester types a new number
            // instead of adding to the old one.
            if (!isText)
                InputField.Text = "";
        };
        InputField?.EditEnded += text =>
        {
            // For a number, an empty field means that nothing was entered and the value stays. For
            // a text option, empty is a valid entry and is set.
            if (isText || text != "")
                panel.SetOptionValue(option, text);
        };
        UpdateValue();
    }

    /// <summary>Shows the current value, which other code may have changed.</summary>
    public void UpdateValue()
    {
        // Buttons have no value, and a field being edited must not have its text replaced while
        // the tester types.
        if (_option.Kind == DebugOptionKind.Action || InputField is { IsEditing: true })
            return;
        var value = _option.Value;
        ValueText?.Text = value;
        InputField?.Text = value;
        // DebugOption.Value turns a bool into "True" or "False", so comparing with bool.TrueString
        // tells which image to show.
        SwitchedOnImage?.SetActive(value == bool.TrueString);
        SwitchedOffImage?.SetActive(value != bool.TrueString);
    }

    private void OnButtonClicked()
    {
        // A switch sends the opposite of its current value as text: "True" leads to "False". A
        // list opens its choices, and other kinds are pressed.
        if (_option.Kind == DebugOptionKind.Switch)
            _panel.SetOptionValue(_option, (_option.Value != bool.TrueString).ToString());
        else if (_option.Kind == DebugOptionKind.List)
            _panel.ToggleOptionChoices(_option);
        else
            _panel.PressOption(_option);
    }
}

/// <summary>A heading that shows or hides the options of its group.</summary>
public sealed class DebugOptionGroupRow : Component
{
    public Label CaptionText = null!,
        OptionCountText = null!;
    public Node Arrow = null!;
    public Button Button = null!;

    public void Initialize(DebugPanel panel, string groupName, int optionCount, bool isOpen)
    {
        Node.Name = groupName;
        CaptionText.Text = groupName;
        OptionCountText.Text = optionCount.ToString();
        Arrow.Rotation = isOpen ? -90 : 0;
        Button.Clicked += () => panel.ToggleOptionGroup(groupName);
    }
}

/// <summary>A row of buttons, one for each value that testers can choose.</summary>
public sealed class DebugOptionChoicesRow : Component
{
    /// <summary>
    /// Buttons and CaptionTexts belong together by index, so they need the same order and a caption
    /// for each button in use.
    /// </summary>
    public List<Button> Buttons = [];
    public List<Label> CaptionTexts = [];

    public void Initialize(DebugPanel panel, DebugOption option, string[] choices)
    {
        // The row has a fixed set of buttons. With 5 buttons and 3 choices, the first 3 are filled
        // and the last 2 hidden; choices beyond the number of buttons get none.
        for (var i = 0; i < Buttons.Count; i++)
        {
            Buttons[i].Node.SetActive(i < choices.Length);
            if (i >= choices.Length)
                continue;
            // A new variable in each pass gives each click handler its own choice; a handler that
            // used i would see its final value.
            var choice = choices[i];
            CaptionTexts[i].Text = choice;
            Buttons[i].Node.Name = choice;
            Buttons[i].Clicked += () =>
            {
                panel.SetOptionValue(option, choice);
                panel.ToggleOptionChoices(option);
            };
        }
    }
}
