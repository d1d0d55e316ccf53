namespace RibbonRoom;

/// <summary>A widget's presenter: the view is authored beside it, the model is its own to create.</summary>
public abstract class PresenterBase<V, M> : BaseSubscriber, IPresenter
    where V : Component, IView
    where M : class, IModel
{
    public V View = null!;

    public M Model { get; protected set; } = null!;

    protected override void OnCreate()
    {
        base.OnCreate();
        View.SubscribeButtons();
    }
}
