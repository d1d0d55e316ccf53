/*
 * Treats the first SetActive, and the first one after ResetView, as a change even if the node
 * already has the wanted state.
 */
namespace VevazAzovaz.Ui;

/// <summary>A widget's view; it reports whether showing or hiding it changed anything.</summary>
public abstract class ViewBase<P> : BaseSubscriber, IView
    where P : class, IPresenter
{
    public P Presenter = null!;
    private bool _isInitialized;

    public virtual void SubscribeButtons() { }

    public virtual void ReceiveUIAssets(AssetContainerBase assetContainer) { }

    public bool SetActive(bool enable)
    {
        // Must be read before the node is switched, because IsActive asks the live node.
        bool changed = IsActive() != enable || !_isInitialized;
        Node.SetActive(enable);
        _isInitialized = true;
        return changed;
    }

    public void ResetView() => _isInitialized = false;

    public bool IsActive() => Node.IsActiveInTree;
}
