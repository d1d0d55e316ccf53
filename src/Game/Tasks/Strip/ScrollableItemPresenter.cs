namespace VevazAzovaz.Tasks;

/// <summary>A feature's icon on the strip, made of presenter, view and model.</summary>
public abstract class ScrollableItemPresenter<V, M> : ScrollableItem, IPresenter where V : Component, IView where M : class, IModel
{
    public V View = null!;

    public M Model { get; protected set; } = null!;

    public void SetView(bool enable) => View.Node.SetActive(enable);

    public virtual Node GetViewSceneObject() => View.Node;

    protected override void OnCreate()
    {
        base.OnCreate();
        View.SubscribeButtons();
    }
}
