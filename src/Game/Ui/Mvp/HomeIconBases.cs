namespace VevazAzovaz.Ui;

/// <summary>The view of a two-part icon of the home screen: its inner part.</summary>
public abstract class ViewHomeIconBase<P> : BaseHomeIconInner, IView
    where P : class, IPresenter
{
    public P Presenter = null!;

    public virtual void SubscribeButtons() { }

    public virtual void ReceiveUIAssets(AssetContainerBase assetContainer) { }

    public void SetActive(bool enable) => Node.SetActive(enable);

    public bool IsActive() => Node.IsActiveInTree;
}

/// <summary>The presenter of a two-part icon of the home screen: its outer part.</summary>
public abstract class PresenterHomeIconBase<V, M> : BaseHomeIconOuter, IPresenter
    where V : BaseHomeIconInner, IView
    where M : class, IModel
{
    public V View = null!;

    public M Model { get; protected set; } = null!;

    public virtual Node GetViewSceneObject() => View.Node;

    protected override void OnCreate()
    {
        InnerParent = View;
        base.OnCreate();
        View.SubscribeButtons();
    }
}
