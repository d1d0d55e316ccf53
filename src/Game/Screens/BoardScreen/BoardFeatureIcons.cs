namespace RibbonRoom;

/// <summary>The area above the board's home button where features can show an icon.</summary>
public sealed class BoardFeatureIcons : GameComponent
{
    private FeatureIcons<BoardFeatureIcon> _featureIcons = null!;

    protected override void OnCreate()
    {
        base.OnCreate();
        _featureIcons = new(FeatureIconPosition.AboveHomeButton, Node, static _ => { }, static icon => icon.Node.Destroy());
    }

    protected override void UpdateEveryFrame() => _featureIcons.UpdateIconsIfDue();
}

/// <summary>A feature icon above the home button.</summary>
public class BoardFeatureIcon : GameComponent, IFeatureIcon
{
    public IFeatureHandler? Feature { get; set; }
}
