namespace VevazAzovaz.Ui;

/// <summary>Lies beside a button, for code that changes its caption or its face.</summary>
public sealed class ButtonWithText : Component
{
    public Button Button => Node.Get<Button>()!;

    public string text { set => Node.GetInChildren<Label>()?.Text = value; }

    public Sprite? backgroundSprite { set => Node.Get<Picture>()?.Sprite = value; }
}
