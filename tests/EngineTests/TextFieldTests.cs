/*
 * Checks the life of an edit in a text field: a tap on its button starts it, typed keys change the
 * text, and Enter, a tap elsewhere or hiding the field ends it. The constructor builds the field
 * with its button, label and caret, plus a second button as a place to tap outside. Both events of
 * the field are written into _raisedEvents, so a test can check their order, their number and the
 * final text at once. The assertion helpers expect that "Maeve" was typed before, and they finish
 * with key presses that show whether the field still listens.
 */
namespace Tests.EngineTests;

public sealed class TextFieldTests : EngineTestBase
{
    private readonly Node _screen;
    private readonly Button _fieldButton,
        _buttonOutsideField;
    private readonly Node _caret;
    private readonly TextField _field;
    private readonly List<string> _raisedEvents = [];

    public TextFieldTests()
    {
        _screen = ComponentCallRecorder.CreateScreenRoot();
        (_fieldButton, _buttonOutsideField) = (CreateButton(0), CreateButton(500));
        _caret = new Node("Caret", _fieldButton.Node);
        _caret.SetActive(false);
        // The field has a node of its own beside the button, so hiding the field leaves its
        // button, label and caret in place. The maximum length of 5 is just enough for "Maeve",
        // which many tests type.
        _field = new Node("Field", _screen).AddComponent<TextField>(field =>
        {
            (field.Button, field.Caret, field.MaxLength) = (_fieldButton, _caret, 5);
            field.Label = new Node("Text", _fieldButton.Node).AddComponent<Label>();
        });
        _field.EditStarted += () => _raisedEvents.Add("started");
        _field.EditEnded += text => _raisedEvents.Add($"ended with {text}");
        Engine.RunFrames();
    }

    [Fact]
    public void AFieldAcceptsTextOnlyWhileItIsEdited()
    {
        Type("lost");
        Assert.Equal("", _field.Text);
        // Text typed before the tap must be dropped and not kept for later, so only "Mae" may
        // appear.
        Tap(_fieldButton);
        Type("Mae");
        Assert.Equal("Mae", _field.Text);
        Assert.Equal("Mae", _field.Label.Text);
    }

    [Fact]
    public void AnEditIsInterruptedWhileAPopupTakesAllInput()
    {
        Tap(_fieldButton);
        Type("Mae");
        var nodeOfPopup = _buttonOutsideField.Node;
        Pointer.OnlyNodeReceivingInput = nodeOfPopup;
        Type("lost");
        Assert.Equal("Mae", _field.Text);

        // The edit goes on without another tap, so the popup may only pause it and not end it.
        Pointer.OnlyNodeReceivingInput = null;
        Type("ve");
        Assert.Equal("Maeve", _field.Text);
    }

    [Fact]
    public void BackspaceDeletesTheLastCharacterIfThereIsOne()
    {
        Tap(_fieldButton);
        // The text is still empty here, so there is nothing to delete and the key must do no harm.
        Engine.PressKey(Key.Backspace);
        Assert.Equal("", _field.Text);
        Type("Mx");
        Engine.PressKey(Key.Backspace);
        Assert.Equal("M", _field.Text);
    }

    [Fact]
    public void TagsLineBreaksAndEmojiAreIgnored()
    {
        Tap(_fieldButton);
        // Only the angle brackets are dropped and not what is between them, so the "e" stays.
        Type("Ma<e>\n😀");
        Assert.Equal("Mae", _field.Text);
    }

    [Fact]
    public void LettersBeyondTheMaximumLengthAreIgnored()
    {
        Assert.Equal("Maeve".Length, _field.MaxLength);
        Tap(_fieldButton);
        Type("Mae");
        // Of these five letters, only the first two still fit after "Mae". The input is cut at the
        // limit and not rejected as a whole.
        Type("venna");
        Assert.Equal("Maeve", _field.Text);
    }

    [Fact]
    public void TheTextFieldStaysInEditModeWithoutInput()
    {
        TapFieldAndType("Maeve");
        AssertEditContinues();
    }

    [Fact]
    public void TheTextFieldStaysInEditModeAfterATapOnIt()
    {
        TapFieldAndType("Maeve");
        // The tap that starts an edit must not start a second one or end the current one, so
        // "started" may be in the list only once.
        Tap(_fieldButton);
        AssertEditContinues();
    }

    [Fact]
    public void EnterEndsAnEdit()
    {
        TapFieldAndType("Maeve");
        Engine.PressKey(Key.Enter);
        Assert.Equal(["started", "ended with Maeve"], _raisedEvents);
        AssertEditHasEnded();
    }

    [Fact]
    public void ATapOnAnotherButtonEndsAnEdit()
    {
        TapFieldAndType("Maeve");
        Tap(_buttonOutsideField);
        Assert.Equal(["started", "ended with Maeve"], _raisedEvents);
        AssertEditHasEnded();
    }

    [Fact]
    public void HidingAFieldEndsItsEditWithoutAnEvent()
    {
        TapFieldAndType("Maeve");
        _field.Node.SetActive(false);
        // An "ended" entry would be reported here, so its absence shows that hiding differs from
        // Enter and from a tap elsewhere.
        Assert.Equal(["started"], _raisedEvents);
        AssertEditHasEnded();
    }

    [Fact]
    public void AFieldCanBeEditedAgainAfterEnter()
    {
        TapFieldAndType("Maeve");
        Engine.PressKey(Key.Enter);
        AssertFieldCanBeEditedAgain();
    }

    [Fact]
    public void AFieldCanBeEditedAgainAfterATapOnAnotherButton()
    {
        TapFieldAndType("Maeve");
        Tap(_buttonOutsideField);
        AssertFieldCanBeEditedAgain();
    }

    [Fact]
    public void AFieldCanBeEditedAgainAfterItWasHidden()
    {
        TapFieldAndType("Maeve");
        _field.Node.SetActive(false);
        _field.Node.SetActive(true);
        AssertFieldCanBeEditedAgain();
    }

    [Fact]
    public void TheCaretBlinksOnlyDuringAnEdit()
    {
        TapFieldAndType("Maeve");
        // During the edit, the caret has to be seen both hidden and shown. Sorting puts false
        // before true, so it doesn't matter which was seen first.
        Assert.Equal([false, true], WatchCaret().Distinct().Order());
        Engine.PressKey(Key.Enter);
        Assert.Equal([false], WatchCaret().Distinct());

        List<bool> WatchCaret()
        {
            List<bool> isShown = [];
            // The time advances after each sample, so the 11 samples cover a whole second from 0
            // to 1.0 in steps of 0.1.
            for (var i = 0; i < 11; i++, Engine.RunFor(0.1f))
                isShown.Add(_caret.IsActiveInTree);
            return isShown;
        }
    }

    [Fact]
    public void AnEditCanEndWithAnEmptyText()
    {
        TapFieldAndType("Maeve");
        // The text is replaced from code during the edit, and Enter has to end it even with
        // nothing left in the field.
        _field.Text = "";
        Engine.PressKey(Key.Enter);
        Assert.False(_field.IsEditing);
    }

    private void TapFieldAndType(string text)
    {
        Tap(_fieldButton);
        Type(text);
    }

    private void AssertEditContinues()
    {
        Assert.Equal(["started"], _raisedEvents);
        Assert.Equal("Maeve", _field.Text);
        Assert.Equal("Maeve", _field.Label.Text);
        Assert.True(_field.IsEditing);
        Assert.True(Keyboard.IsTextInputActive);

        // This comes last because it changes the text. It shows that the keys still reach the
        // field.
        Engine.PressKey(Key.Backspace);
        Assert.Equal("Maev", _field.Text);
    }

    private void AssertEditHasEnded()
    {
        Assert.Equal("Maeve", _field.Text);
        Assert.Equal("Maeve", _field.Label.Text);
        Assert.False(_field.IsEditing);
        Assert.False(Keyboard.IsTextInputActive);

        // The same key must have no effect now, as the edit is over.
        Engine.PressKey(Key.Backspace);
        Assert.Equal("Maeve", _field.Text);
    }

    private void AssertFieldCanBeEditedAgain()
    {
        // The events of the first edit are dropped, so that the list holds only those of the
        // second.
        _raisedEvents.Clear();
        Tap(_fieldButton);
        Engine.PressKey(Key.Backspace);
        Tap(_buttonOutsideField);
        // The edit is already over at the second tap, which must not raise another event. The
        // expected "Maev" also shows that the second edit continued with the old text.
        Tap(_buttonOutsideField);
        Assert.Equal(["started", "ended with Maev"], _raisedEvents);
    }

    /// <summary>
    /// The buttons are 100 high and 500 apart, so a tap on the center of one can't hit the other.
    /// </summary>
    private Button CreateButton(float y) =>
        new Node("Button", _screen) { Size = new Vector2(400, 100), Position = new Vector2(0, y) }.AddComponent<Button>();

    /// <summary>
    /// The rectangle of a node is in world units, but a tap needs a position on the screen.
    /// </summary>
    private void Tap(Button button) => Engine.Tap(Camera.WorldToScreen(button.Node.WorldRect.Center));

    private void Type(string text)
    {
        // Queued input is only read when a frame runs, so the text would not have arrived yet
        // without the next line.
        Keyboard.QueueInput(text);
        Engine.RunFrames();
    }
}
