namespace Engine;

/// <summary>A single line of text that the player can edit. A tap starts the edit; Enter or a click on another button ends it.</summary>
public sealed class TextField : Component
{
    private const float CaretBlinkSeconds = 1;

    public Button Button { get; set; } = null!;

    /// <summary>
    /// The label that shows the text. It should have FitWidth set, so that the caret can be placed at the end of the text.
    /// </summary>
    public Label Label { get; set; } = null!;
    public Node Caret { get; set; } = null!;

    public int MaxLength { get; set; } = 100;
    public bool IsEditing { get; private set; }

    public string Text
    {
        get;
        set
        {
            field = value.Length > MaxLength ? value[..MaxLength] : value;
            Label.Text = field;
        }
    } = "";

    public event Action? EditStarted;

    /// <summary>Raised when the player has typed or deleted something.</summary>
    public event Action? TextChanged;
    public event Action<string>? EditEnded;

    public void StartEdit()
    {
        if (IsEditing)
            return;
        IsEditing = true;
        Keyboard.IsTextInputActive = true;
        Button.AnyButtonClicked += OnAnyButtonClicked;
        EditStarted?.Invoke();
    }

    public void EndEdit()
    {
        if (!IsEditing)
            return;
        StopEditWithoutNotifying();
        EditEnded?.Invoke(Text);
    }

    protected override void OnCreate() => Button.Clicked += StartEdit;

    protected override void OnDisable()
    {
        if (IsEditing)
            StopEditWithoutNotifying();
    }

    protected override void Update()
    {
        if (!IsEditing || !Keyboard.CanComponentReceiveKeys(this))
            return;
        var visibleSeconds = CaretBlinkSeconds * 0.6f;
        Caret.SetActive(Time.RealSeconds % CaretBlinkSeconds < visibleSeconds);
        var previousText = Text;
        if (Keyboard.TypedText != "")
            Text += string.Concat(Keyboard.TypedText.Where(IsAllowedLetter));
        if (Keyboard.WasPressed(Key.Backspace, this) && Text != "")
            Text = Text[..^1];
        if (Text != previousText)
            TextChanged?.Invoke();
        if (Keyboard.WasPressed(Key.Enter, this))
            EndEdit();
    }

    // Angle brackets are not allowed because a label would read them as tags, and half of a surrogate pair cannot be drawn.
    private static bool IsAllowedLetter(char letter) => !char.IsControl(letter) && !char.IsSurrogate(letter) && letter is not ('<' or '>');

    private void StopEditWithoutNotifying()
    {
        IsEditing = false;
        Keyboard.IsTextInputActive = false;
        Caret.SetActive(false);
        Button.AnyButtonClicked -= OnAnyButtonClicked;
    }

    private void OnAnyButtonClicked(Button button)
    {
        if (button != Button)
            EndEdit();
    }
}
