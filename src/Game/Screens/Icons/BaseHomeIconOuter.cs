namespace RibbonRoom;

/// <summary>The part of a two-part icon that keeps its slot while the visible part is hidden.</summary>
public class BaseHomeIconOuter : BaseHomeIcon
{
    public BaseHomeIconInner? InnerParent;

    private bool _disabled;

    public virtual bool IsDisabled() => _disabled;

    public void Disable() => SetDisabled(true);

    protected override void OnCreate()
    {
        base.OnCreate();
        InnerParent?.Initialize(this);
    }

    private void SetDisabled(bool disabled)
    {
        _disabled = disabled;
        InnerParent?.Node.SetActive(!disabled);
    }
}

/// <summary>The visible part of a two-part icon.</summary>
public class BaseHomeIconInner : BaseSubscriber
{
    private BaseHomeIconOuter? _outerParent;

    public void Initialize(BaseHomeIconOuter outer) => _outerParent = outer;

    public void Disable() => _outerParent?.Disable();
}
