/*
 * Plays a whole edit of a text field with simulated taps, keys and typed text. A tap on the
 * field's button begins the edit, typing changes the text, and one of several events may end it.
 * Both edit callbacks write to one list, so its joined text shows which were called, in what order
 * and with what result.
 */
namespace Tests.EngineTests;

public sealed class TextFieldTests : EngineTest
{
    private readonly Node _screen;
    private readonly List<string> _told = [];

    public TextFieldTests() => _screen = Probe.NewScreen();

    /// <summary>An edit ends with Enter, with any other button, and unheard where its popup goes.</summary>
    [Theory]
    [InlineData("nothing", "begun")]
    [InlineData("tapped again", "begun")]
    [InlineData("Enter", "begun Maeve")]
    [InlineData("another button", "begun Maeve")]
    [InlineData("hidden", "begun")]
    public void WhatIsTypedStandsThereUntilTheEditEnds(string end, string told)
    {
        var (field, other) = (ButtonAt(0), ButtonAt(500));
        var caret = new Node("Caret", field.Node);
        caret.SetActive(false);
        var text = new Node("Field", _screen).AddComponent<TextField>(made =>
            (made.Button, made.Label, made.Caret, made.MaxLength) = (field, new Node("Text", field.Node).AddComponent<Label>(), caret, 5)
        );
        text.EditStarted += () => _told.Add("begun");
        text.EditEnded += _told.Add;
        Type("lost");
        Assert.Equal("", text.Text);

        Tap(field);
        // Backspace on an empty text must do no harm.
        Bench.PressKey(Key.Backspace);
        Type("Mx");
        Bench.PressKey(Key.Backspace);
        // After "M", only "ae" is taken from this input: the angle brackets, the line break and
        // the emoji are dropped.
        Type("a<e>\n😀");
        Pointer.ExclusiveNode = other.Node;
        Type("lost");
        Pointer.ExclusiveNode = null;
        // The exclusive node blocked typing without ending the edit. Now "Mae" grows by "ve" only,
        // because the maximum length is 5.
        Type("venna");
        if (end == "tapped again")
            Tap(field);
        else if (end == "Enter")
            Bench.PressKey(Key.Enter);
        else if (end == "another button")
            Tap(other);
        else if (end == "hidden")
            text.Node.SetActive(false);

        var isOver = end is "Enter" or "another button" or "hidden";
        Assert.Equal((told, "Maeve", "Maeve"), (string.Join(' ', _told), text.Text, text.Label.Text));
        Assert.Equal((!isOver, !isOver), (text.IsEditing, Keyboard.IsTextInputActive));
        Bench.PressKey(Key.Backspace);
        // The key still reaches an open edit, but must not change a text whose edit is over.
        Assert.Equal(isOver ? "Maeve" : "Maev", text.Text);
        List<bool> shown = [];
        for (var frame = 0; frame < 11; frame++, Bench.RunFor(0.1f))
            shown.Add(caret.IsActiveInTree);
        // An open edit must show both states of the blinking caret within these 11 samples, which
        // gives 2. After the end, only visible states are counted, so 0 means that the caret
        // stayed hidden.
        Assert.Equal(isOver ? 0 : 2, shown.Distinct().Count(isOn => isOn || !isOver));

        // The second time goes as the first.
        _told.Clear();
        text.Node.SetActive(true);
        Tap(field);
        Bench.PressKey(Key.Backspace);
        Tap(other);
        Tap(other);
        // An ended edit begins anew and loses one letter of "Maeve". An edit that was still open
        // has no second "begun" and goes from "Maev" to "Mae". The second tap on the other button
        // must not report another end.
        Assert.Equal(isOver ? "begun Maev" : "Mae", string.Join(' ', _told));

        // Whoever types nothing is done, too.
        Tap(field);
        text.Text = "";
        Bench.PressKey(Key.Enter);
        Assert.False(text.IsEditing);
    }

    private Button ButtonAt(float y) =>
        new Node("Button", _screen) { Size = new Vector2(400, 100), Position = new Vector2(0, y) }.AddComponent<Button>();

    private void Tap(Button button) => Bench.Tap(Camera.WorldToScreen(button.Node.WorldRect.Center));

    private void Type(string text)
    {
        Keyboard.QueueInput(text);
        Bench.RunFrames();
    }
}
