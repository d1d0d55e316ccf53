namespace Engine;

/// <summary>One line of typed text. A tap begins the edit; Enter or any other button ends it.</summary>
public sealed class TextField : Component
{
    private const float CaretPeriod = 1;

    public Button Button { get; set; } = null!;

    /// <summary>Should fit its width, so that the caret can stand at its end.</summary>
    public Label Label { get; set; } = null!;
    public Node Caret { get; set; } = null!;

    public int MaxLength { get; set; } = 100;
    public bool IsEditing { get; private set; }

    public string Text
    {
        get;
        set => Label.Text = field = value.Length > MaxLength ? value[..MaxLength] : value;
    } = "";

    public event Action? EditBegan;

    /// <summary>She has typed or deleted something.</summary>
    public event Action? Changed;
    public event Action<string>? EditEnded;

    public void BeginEdit()
    {
        if (IsEditing)
            return;
        Keyboard.WantsText = IsEditing = true;
        Button.AnyClicked += EndForOtherButton;
        EditBegan?.Invoke();
    }

    public void EndEdit()
    {
        if (!IsEditing)
            return;
        StopListening();
        EditEnded?.Invoke(Text);
    }

    protected override void OnCreate() => Button.Clicked += BeginEdit;

    protected override void OnDisable()
    {
        if (IsEditing)
            StopListening();
    }

    protected override void Update()
    {
        if (!IsEditing || !Keyboard.Reaches(this))
            return;
        Caret.SetActive(Time.RealNow % CaretPeriod < CaretPeriod * 0.6f);
        var before = Text;
        if (Keyboard.Typed != "")
            Text += string.Concat(Keyboard.Typed.Where(IsTypable));
        if (Keyboard.WentDown(Key.Backspace, this) && Text != "")
            Text = Text[..^1];
        if (Text != before)
            Changed?.Invoke();
        if (Keyboard.WentDown(Key.Enter, this))
            EndEdit();
    }

    // A label would read angle brackets as tags, and half a surrogate pair cannot be drawn.
    private static bool IsTypable(char letter) => !char.IsControl(letter) && !char.IsSurrogate(letter) && letter is not ('<' or '>');

    private void StopListening()
    {
        Keyboard.WantsText = IsEditing = false;
        Caret.SetActive(false);
        Button.AnyClicked -= EndForOtherButton;
    }

    private void EndForOtherButton(Button button)
    {
        if (button != Button)
            EndEdit();
    }
}
