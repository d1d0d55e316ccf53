namespace RibbonRoom;

/// <summary>A popup that is the view of a presenter.</summary>
public abstract class BasePopupMVP<P> : BasePopup, IView
    where P : class, IPresenter
{
    public P Presenter = null!;

    /// <summary>The visible part of the popup; the whole of it when none is named.</summary>
    public Node? PopupParentView;

    private Node Visible => PopupParentView ?? Node;

    public virtual void SubscribeButtons() { }

    public override AnimationController GetAnimationController() => Visible.GetOrAdd<AnimationController>();
}
