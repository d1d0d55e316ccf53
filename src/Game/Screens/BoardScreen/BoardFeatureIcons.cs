namespace RibbonRoom;

/// <summary>The spot over the board's Home button where features show an icon for a while.</summary>
public sealed class BoardFeatureIcons : GameComponent
{
    private FeatureIcons<BoardFeatureIcon> _icons = null!;

    protected override void OnCreate()
    {
        base.OnCreate();
        _icons = new(FeatureIconPosition.AboveHomeButton, Node, static _ => { }, static icon => icon.Node.Destroy());
    }

    protected override void UpdateTick() => _icons.UpdateIfDue();
}

/// <summary>An icon in that spot.</summary>
public class BoardFeatureIcon : GameComponent, IFeatureIcon
{
    public IFeatureHandler? Feature { get; set; }
}
