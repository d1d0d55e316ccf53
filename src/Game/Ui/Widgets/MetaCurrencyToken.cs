namespace VevazAzovaz.Ui;

/// <summary>The token with a count that drops into a feature's icon.</summary>
public sealed class MetaCurrencyToken : Component
{
    public Label CountText = null!;

    public void Initialize(int count) => CountText.Text = $"x{count}";

    public void SetIcon(Sprite? sprite) => Node.GetOrAdd<Picture>().Sprite = sprite;

    public void SetAlphaToZero() => Node.GetOrAdd<Group>().Alpha = 0;
}
