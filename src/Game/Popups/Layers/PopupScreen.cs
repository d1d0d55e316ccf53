namespace RibbonRoom;

/// <summary>A parent for popup layers.</summary>
public abstract class PopupScreen : Component, IGameService;

/// <summary>A popup screen that can be found through the service locator.</summary>
public abstract class PopupScreen<TSelf> : PopupScreen
    where TSelf : PopupScreen<TSelf>
{
    protected override void OnCreate() => ServiceLocator.Instance.Register((TSelf)this);

    protected override void OnDestroy() => ServiceLocator.Instance.Unregister<TSelf>();
}

/// <summary>The screen of the popups that lie over a dim.</summary>
public sealed class DefaultPopupScreen : PopupScreen<DefaultPopupScreen>;

/// <summary>The screen of the full-height popups and of the toasts.</summary>
public sealed class HeightScaledPopupScreen : PopupScreen<HeightScaledPopupScreen>
{
    /// <summary>Keeps taps from what lies behind, as these popups have no dim to do it.</summary>
    public Node ClickBlocker = null!;
}

/// <summary>The screen of the popups that are laid out in world units.</summary>
public sealed class WorldPopupScreen : PopupScreen<WorldPopupScreen>
{
    public Vector2 HomeScreenPosition = new(0, 30);
    public Vector2 BoardScreenPosition;

    public void MoveToShownScreen(bool isBoardShown)
    {
        Node.WorldPosition = isBoardShown ? BoardScreenPosition : HomeScreenPosition;
        Node.Size = Camera.CurrentVisibleArea.Size;
    }
}
