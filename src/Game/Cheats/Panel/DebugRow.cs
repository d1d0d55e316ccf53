/*
 * Fills three types of panel rows: an option with its value, a group heading, and a line of
 * choices. Show binds a row to its data and connects its buttons and field to the panel, which
 * carries out the change; values travel as text. Show adds handlers without removing earlier ones,
 * so it is meant to run once per created row.
 */
namespace RibbonRoom;

/// <summary>An option in the panel. Its view has the parts that its kind needs.</summary>
public sealed class DebugRow : Component
{
    public Label Caption = null!;
    /// <summary>
    /// A part that the view lacks is null, and Show and Refresh pass over it.
    /// </summary>
    public Label? Reading;
    public Button? Button;
    public TextField? Field;
    public Node? On,
        Off;

    private DebugPanel _panel = null!;
    private DebugOption _option = null!;

    public void Show(DebugPanel panel, DebugOption option)
    {
        (_panel, _option, Node.Name) = (panel, option, option.Name);
        Caption.Text = option.Name;
        Button?.Clicked += Press;
        // Fields other than text are emptied when editing begins, so that the new value need not
        // be typed over the old one.
        Field?.EditBegan += () => Field.Text = option.Kind == OptionKind.Text ? Field.Text : "";
        Field?.EditEnded += text =>
        {
            // For a number showing 50, typing 75 sets 75, while leaving the field empty sets
            // nothing and the next Refresh shows 50 again. For text, empty is a valid value.
            if (text != "" || option.Kind == OptionKind.Text)
                panel.Set(option, text);
        };
        Refresh();
    }

    /// <summary>What is changed elsewhere shows at once.</summary>
    public void Refresh()
    {
        // An action has no value to show, and writing into a field during editing would erase what
        // is being typed.
        if (_option.Kind == OptionKind.Action || Field is { IsEditing: true })
            return;
        var value = _option.Value;
        Reading?.Text = value;
        Field?.Text = value;
        On?.SetActive(value == bool.TrueString);
        Off?.SetActive(value != bool.TrueString);
    }

    private void Press()
    {
        // A switch sends the opposite of its current value: "True" becomes "False", and anything
        // else becomes "True".
        if (_option.Kind == OptionKind.Switch)
            _panel.Set(_option, (_option.Value != bool.TrueString).ToString());
        else if (_option.Kind == OptionKind.List)
            _panel.ToggleChoices(_option);
        else
            _panel.Press(_option);
    }
}

/// <summary>A heading, which folds its options in and out.</summary>
public sealed class DebugGroupRow : Component
{
    public Label Caption = null!,
        Count = null!;
    public Node Arrow = null!;
    public Button Button = null!;

    public void Show(DebugPanel panel, string group, int count, bool isOpen)
    {
        Node.Name = group;
        (Caption.Text, Count.Text) = (group, count.ToString());
        Arrow.Rotation = isOpen ? -90 : 0;
        Button.Clicked += () => panel.ToggleGroup(group);
    }
}

/// <summary>Some of the values that a list offers.</summary>
public sealed class DebugChoiceRow : Component
{
    public List<Button> Buttons = [];
    public List<Label> Captions = [];

    public void Show(DebugPanel panel, DebugOption list, string[] choices)
    {
        // Runs over the buttons, not the choices, so that a shorter last row hides its unused
        // buttons.
        for (var i = 0; i < Buttons.Count; i++)
        {
            Buttons[i].Node.SetActive(i < choices.Length);
            if (i >= choices.Length)
                continue;
            // Declared inside the loop, so each click handler keeps its own choice.
            var choice = Buttons[i].Node.Name = Captions[i].Text = choices[i];
            Buttons[i].Clicked += () =>
            {
                panel.Set(list, choice);
                // The choices are visible when one is clicked, so toggling folds them after the
                // selection.
                panel.ToggleChoices(list);
            };
        }
    }
}
