namespace RibbonRoom;

/// <summary>The parent node of popup layers.</summary>
public abstract class PopupContainer : Component, IGameService;

/// <summary>A popup screen that is registered in the service locator.</summary>
public abstract class PopupContainer<TSelf> : PopupContainer
    where TSelf : PopupContainer<TSelf>
{
    protected override void OnCreate() => ServiceLocator.Instance.Register((TSelf)this);

    protected override void OnDestroy() => ServiceLocator.Instance.Unregister<TSelf>();
}

/// <summary>The screen for popups with a dim background.</summary>
public sealed class DefaultPopupContainer : PopupContainer<DefaultPopupContainer>;

/// <summary>The screen for full-height popups and toasts.</summary>
public sealed class HeightScaledPopupContainer : PopupContainer<HeightScaledPopupContainer>
{
    /// <summary>Blocks clicks behind these popups, because they have no dim background.</summary>
    public Node ClickBlocker = null!;
}

/// <summary>The screen for popups that are measured in world units.</summary>
public sealed class WorldUnitPopupContainer : PopupContainer<WorldUnitPopupContainer>
{
    public Vector2 PositionOnHomeScreen = new(0, 30);
    public Vector2 PositionOnBoardScreen;

    public void MoveToBoardOrHomeScreen(bool isBoardShown)
    {
        Node.WorldPosition = isBoardShown ? PositionOnBoardScreen : PositionOnHomeScreen;
        Node.Size = Camera.CurrentVisibleArea.Size;
    }
}
