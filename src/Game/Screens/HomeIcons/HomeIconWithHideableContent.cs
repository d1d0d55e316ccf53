namespace RibbonRoom;

/// <summary>
/// The outer part of a two-part home icon. It keeps the icon's place in the column while the inner, visible part is hidden.
/// </summary>
public class HomeIconWithHideableContent : BaseHomeIcon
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

/// <summary>The inner, visible part of a <see cref="HomeIconWithHideableContent"/>.</summary>
public class HideableHomeIconContent : GameComponent
{
    private HomeIconWithHideableContent? _homeIcon;

    public void Initialize(HomeIconWithHideableContent homeIcon) => _homeIcon = homeIcon;

    public void HideContent() => _homeIcon?.HideContent();
}
