namespace RibbonRoom;

/// <summary>A parent for popup layers.</summary>
public abstract class PopupScreenController : Component, IGameService;

/// <summary>A popup screen that can be found through the service locator.</summary>
public abstract class PopupScreenController<TSelf> : PopupScreenController
    where TSelf : PopupScreenController<TSelf>
{
    protected override void OnCreate() => ServiceLocator.Instance.Register((TSelf)this);

    protected override void OnDestroy() => ServiceLocator.Instance.Unregister<TSelf>();
}

/// <summary>The screen of the popups that lie over a dim.</summary>
public sealed class DefaultPopupScreenController : PopupScreenController<DefaultPopupScreenController>;

/// <summary>The screen of the full-height popups and of the toasts.</summary>
public sealed class HeightScaledPopupScreenController : PopupScreenController<HeightScaledPopupScreenController>
{
    /// <summary>Keeps taps from what lies behind, as these popups have no dim to do it.</summary>
    public Node Blocker = null!;
}

/// <summary>The screen of the popups that are laid out in world units.</summary>
public sealed class WorldPopupScreenController : PopupScreenController<WorldPopupScreenController>
{
    public Vector2 MetaScreenPos = new(0, 30);
    public Vector2 GameScreenPos;

    public void AdjustSettings(bool isGameplay)
    {
        Node.WorldPosition = isGameplay ? GameScreenPos : MetaScreenPos;
        Node.Size = Camera.CurrentView.Size;
    }
}
