namespace RibbonRoom;

/// <summary>The outer part of a two-part home icon. It keeps its position while the visible part is hidden.</summary>
public class HideableHomeIcon : BaseHomeIcon
{
    public HideableHomeIconContent? Content;

    private bool _isContentHidden;

    public virtual bool IsContentHidden() => _isContentHidden;

    public void HideContent() => SetContentHidden(true);

    protected override void OnCreate()
    {
        base.OnCreate();
        Content?.Initialize(this);
    }

    private void SetContentHidden(bool isHidden)
    {
        _isContentHidden = isHidden;
        Content?.Node.SetActive(!isHidden);
    }
}

/// <summary>The visible part of a two-part home icon.</summary>
public class HideableHomeIconContent : GameComponent
{
    private HideableHomeIcon? _homeIcon;

    public void Initialize(HideableHomeIcon homeIcon) => _homeIcon = homeIcon;

    public void HideContent() => _homeIcon?.HideContent();
}
